/*
 * Fills the right column with actions, either those late and due this week or those that an open
 * piece names. Both cases hand their lists to Actions, which sets a title with a count over the
 * rows, or a sentence where there are none. RightColumn and ColumnTitle form the frame and serve a
 * worksheet's citations as well. A click on a row goes up through onAsk.
 */
import { type ReactNode, useDeferredValue, useMemo } from 'react'
import type { ActionView, Piece } from '../../../core/siteRecords.ts'
import { sortOpen } from '../../../core/register/register.ts'
import { ONE_STOP } from '../../look/listArrowKeys.ts'
import { typeset } from '../../look/typeset.tsx'
import { useText } from '../../store/interfaceLanguage.ts'
import { useFirstRows } from '../shared/firstRows.ts'
import { ActionRow } from './DueActionRow.tsx'
import type { OnAsk } from './dossierNavigation.ts'
import './DueActions.css'

/** What is late and what is due this week, beside the page. */
export function DueActions({ register, onAsk }: { register: ActionView[]; onAsk: OnAsk }) {
  const t = useText()
  // A new day changes every row at once.
  const actions = useDeferredValue(register)
  // Sorts the deferred list, so an urgent render keeps the earlier result. Both lists below are
  // filtered from it and keep its order; an open action with any other urgency stands in neither.
  const open = useMemo(() => sortOpen(actions), [actions])
  // Kept apart because the title turns red only when there is at least one late action.
  const late = open.filter(({ urgency }) => urgency === 'late')
  return (
    <RightColumn label={t('shell.rail.register')}>
      <Actions
        title={t('register.stats.late')}
        red={late.length > 0}
        actions={late}
        none={t('dossier.citations.noneLate')}
        onAsk={onAsk}
      />
      <Actions
        title={t('dossier.citations.dueThisWeek')}
        actions={open.filter(({ urgency }) => urgency === 'due-this-week')}
        none={t('dossier.citations.noneThisWeek')}
        onAsk={onAsk}
      />
    </RightColumn>
  )
}

/** The actions that a piece names, in the same place. */
export function LinkedActions({ piece, register, onAsk }: { piece: Piece; register: ActionView[]; onAsk: OnAsk }) {
  const t = useText()
  // Rows follow the order of the register, not that of the piece's refs. A ref that the register
  // lacks gives no row: a piece naming one known and one unknown action shows a count of 1.
  const actions = register.filter(({ ref }) => piece.refs.includes(ref))
  return (
    <RightColumn label={t('dossier.citations.linkedRegister')}>
      <Actions
        title={t('dossier.citations.inRegister')}
        actions={actions}
        none={t('dossier.citations.noAction')}
        onAsk={onAsk}
      />
    </RightColumn>
  )
}

interface ActionsProps {
  title: string
  red?: boolean
  actions: ActionView[]
  /** Said where there are none. */
  none: string
  onAsk: OnAsk
}

function Actions({ title, red, actions, none, onAsk }: ActionsProps) {
  // Only the rows come from this shortened list. The count and the empty sentence go by all
  // actions, so the title is right even while fewer rows are drawn.
  const shown = useFirstRows(actions)
  return (
    <section className="rail-actions">
      <ColumnTitle red={red} count={actions.length}>
        {title}
      </ColumnTitle>
      {actions.length === 0 && <p className="rail-empty">{typeset(none)}</p>}
      <ul {...ONE_STOP}>
        {shown.map((action) => (
          <li key={action.ref}>
            <ActionRow action={action} onAsk={onAsk} />
          </li>
        ))}
      </ul>
    </section>
  )
}

/** The column beside the page, also for a worksheet's citations. */
export function RightColumn({ label, children }: { label: string; children: ReactNode }) {
  return (
    <aside className="citations" aria-label={label}>
      {children}
    </aside>
  )
}

/**
 * The count is given by the caller and may exceed the rows below it, as when a cited piece is
 * gone.
 */
export function ColumnTitle({ count, red, children }: { count: number; red?: boolean; children: string }) {
  return (
    <div className={red ? 'rail-title red' : 'rail-title'}>
      <h2>{children}</h2>
      <span>{count}</span>
    </div>
  )
}
