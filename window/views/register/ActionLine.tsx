/*
 * Draws one row of the register: reference, text, origin marks, owner and deadline, with the
 * editor beneath it while `edit` is not null. The row keeps no state; the list passes the edit in
 * and gets changes back through the callbacks, so the memo saves a redraw only while those props
 * keep their identity. The edit button depends on the status, the editor on `edit` alone, so an
 * editor that is open stays when its action is closed elsewhere.
 */
import { CornerUpLeft, Pencil } from 'lucide-react'
import { memo } from 'react'
import type { ActionView } from '../../../core/siteRecords.ts'
import { delaysOf } from '../../../core/register/postponedActions.ts'
import { formatReportRef } from '../../../core/reports/reportNumbering.ts'
import { classes } from '../../look/classes.ts'
import { Marked } from '../../look/Dot.tsx'
import { Icon } from '../../look/Icon.tsx'
import { Ref, Tag } from '../../look/Tag.tsx'
import { typeset } from '../../look/typeset.tsx'
import { ask } from '../../shell/openScreen.ts'
import { formatDeadlineShort } from '../../store/interfaceDates.ts'
import { useText } from '../../store/interfaceLanguage.ts'
import { ActionEditor, type ActionEdit } from './ActionEditor.tsx'
import './ActionLine.css'

interface ActionLineProps {
  action: ActionView
  siteCode: string
  /** A link led here. */
  found: boolean
  /** What its editor holds, while it is open. */
  edit: ActionEdit | null
  /**
   * Called on each click of the edit button, whether the editor is open or not; the list turns a
   * second click into closing it.
   */
  onEdit: (action: ActionView) => void
  onChange: (edit: ActionEdit) => void
  /**
   * Takes the ref, so that one stable function can serve all rows.
   */
  onClose: (ref: string) => void
}

/** An action of the register, with its editor below while it is open. */
export const ActionLine = memo(function ActionLine(props: ActionLineProps) {
  const { action, siteCode, found, edit, onEdit, onChange, onClose } = props
  const t = useText()
  const { ref, description, owner, deadline, urgency, status } = action
  return (
    <li
      id={rowId(ref)}
      className={classes(
        'action',
        urgency === 'late' && 'is-late',
        status === 'closed' && 'closed',
        found && 'is-found',
      )}
    >
      <div className="action-line">
        <Ref title={t('dossier.worksheet.askAbout', { ref })} onClick={() => ask(ref)}>
          {ref}
        </Ref>
        <div>
          <p className="action-text">{typeset(description)}</p>
          <Marks action={action} siteCode={siteCode} />
        </div>
        <p className="action-owner">{owner}</p>
        <div className="action-due">
          <p className={classes(urgency === 'late' && 'late')}>{formatDeadlineShort(deadline)}</p>
          <Marked kind={urgency}>{t(`labels.urgency.${urgency}`)}</Marked>
        </div>
        {status === 'open' && (
          <button
            type="button"
            className="action-edit"
            title={t('register.edit.title')}
            aria-label={`${t('common.edit')} ${ref}`}
            aria-expanded={edit !== null}
            onClick={() => onEdit(action)}
          >
            <Icon of={Pencil} />
            {t('common.edit')}
          </button>
        )}
      </div>
      {edit && <ActionEditor action={action} edit={edit} onChange={onChange} onClose={() => onClose(ref)} />}
    </li>
  )
})

/**
 * The list looks rows up in the document by this id to scroll, to focus and to find the editor's
 * form; 'A-003' gives 'action-A-003'. The tests cut the prefix off again, so it can't change here
 * alone.
 */
export function rowId(ref: string): string {
  return `action-${ref}`
}

/** Where the action comes from, and what has become of it since. */
function Marks({ action, siteCode }: { action: ActionView; siteCode: string }) {
  const t = useText()
  // Without a closing report the number is 0, and the closing mark below, which needs more than 0,
  // stays away.
  const { tradeCode, source, openedInReport, closedInReport = 0, status } = action
  const { length: postponed } = delaysOf(action)
  const report = (number: number) => ({ ref: formatReportRef(siteCode, number) })
  // Above 0 the report is named, as opened in it or after it. At 0 the action counts as imported,
  // unless `openedAfterReport` is set: then this is false and no origin is drawn.
  const openedIn =
    openedInReport > 0
      ? t(action.openedAfterReport ? 'register.openedAfter' : 'register.openedIn', report(openedInReport))
      : !action.openedAfterReport && t('register.imported')
  // A manual action says so whatever its report number is. One that came by email keeps the origin
  // worked out above and gets its own mark at the end.
  const origin = source === 'manual' ? t('register.openedManually') : openedIn
  return (
    <p className="action-marks">
      <Tag>{tradeCode}</Tag>
      {origin && <span>{origin}</span>}
      {postponed > 0 && (
        <span className="action-postponed">
          <Icon of={CornerUpLeft} size={14} />
          {t('register.postponedTimes', { n: postponed })}
        </span>
      )}
      {status === 'closed' && closedInReport > 0 && (
        <span>
          {t(action.closedAfterReport ? 'register.closedAfter' : 'register.closedIn', report(closedInReport))}
        </span>
      )}
      {source === 'email' && <span className="action-source">{t('register.viaEmail')}</span>}
    </p>
  )
}
