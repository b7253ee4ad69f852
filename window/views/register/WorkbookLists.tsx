import { type ReactNode, useMemo, useState } from 'react'
import { workbookDate } from '../../../core/workbook/reading/workbookDates.ts'
import type { DateConvention, ReadColumns } from '../../../core/intakeRecords.ts'
import type { KnownList, ListFile, ListLine } from '../../../core/siteState.ts'
import { isBeside } from '../../../core/workbook/following/answeredCopies.ts'
import { isSheetOfStates } from '../../../core/workbook/following/listNames.ts'
import { heldWorkbooks, standingLines } from '../../../core/workbook/following/listVersions.ts'
import { Button } from '../../look/Button.tsx'
import { handOnFocus } from '../../look/handOnFocus.ts'
import { Panel } from '../../look/Page.tsx'
import { typeset } from '../../look/typeset.tsx'
import { formatDate } from '../../store/interfaceDates.ts'
import { t, useText } from '../../store/interfaceLanguage.ts'
import { mailsWaiting } from '../../store/pieces/askModels.ts'
import {
  bringIn,
  closeAsListed,
  joinLike,
  leaveOut,
  resolveHeldRegister,
  takeOut,
} from '../../store/register/chooseLists.ts'
import { fileOf } from '../../store/register/tellLeftOut.ts'
import { contentOf, isUntouched } from '../../store/register/actionsFromLists.ts'
import { useClosings } from '../../store/register/usePendingCommitments.ts'
import { useDesk } from '../../store/state.ts'
import { toast } from '../../store/showNotices.ts'
import { isReadOnly } from './refuseChange.ts'
import './WorkbookLists.css'

/**
 * The lists of the folder's workbooks: which of them are in the register, and a click to put that right. What may be a list
 * of actions takes a line until the user has answered.
 */
export function WorkbookLists() {
  const all = useDesk((state) => state.folderLists)
  const lists = all.filter((list) => list.files.length > 0 && !(list.isExport && shownLines(list).length === 0))
  if (lists.length === 0) return null
  const waiting = heldWorkbooks(lists)
  const held = waiting.flat()
  const asking = lists.filter((list) => !held.includes(list) && asks(list))
  const others = lists.filter((list) => !held.includes(list) && !asking.includes(list))
  const workbooks = [
    ...Map.groupBy(
      lists.filter(({ isIn }) => isIn),
      ({ files }) => files.at(-1)!.path,
    ).values(),
  ]
  const isAlone = waiting.length + asking.length === 1
  const copies = asking.filter((list) => likeOf(list, lists))
  const doubtful = asking.filter((list) => !copies.includes(list))
  return (
    <section className="folder-lists" aria-live="polite">
      {waiting.map((some) => (
        <HeldDates key={some[0]!.id} lists={some} />
      ))}
      {copies.map((list) => (
        <AskedList key={list.id} list={list} all={lists} open={isAlone} />
      ))}
      {doubtful.length > 0 && <DoubtfulLists lists={doubtful} all={lists} open={isAlone} />}
      <div className="folder-list-closings">
        {(['done', 'gone'] as const).map((as) =>
          workbooks.flatMap((some) =>
            ownAndAnswers(some).map((files) => (
              <ListedAsDone key={`${some[0]!.id} ${files[0]!.path}`} lists={some} files={files} as={as} />
            )),
          ),
        )}
      </div>
      {others.length > 0 && <AnsweredLists lists={others} all={lists} />}
    </section>
  )
}

function asks(list: KnownList): boolean {
  if (list.isExport) return !list.answered && shownLines(list).length > 0
  return !list.answered && !list.isIn && list.kind !== 'other' && !list.like?.isExtract
}

/** Of the register's own exports only what it doesn't hold. */
function shownLines(list: KnownList): ListLine[] {
  return list.isExport ? list.lines.filter(({ action }) => !action) : standingLines(list)
}

/** What it shares with another list that is in the register. */
function likeOf({ isIn, like }: KnownList, all: KnownList[]): KnownList['like'] {
  return !isIn && all.some((other) => other.isIn && other.id === like?.list) ? like : undefined
}

function DoubtfulLists({ lists, all, open }: { lists: KnownList[]; all: KnownList[]; open: boolean }) {
  const t = useText()
  const count = new Set(lists.map(({ files }) => files.at(-1)!.path)).size
  const question = t('register.lists.question', { count })
  return (
    <div role="group" aria-label={question}>
      <h2 className="folder-lists-question">{typeset(question)}</h2>
      {lists.map((list) => (
        <AskedList key={list.id} list={list} all={all} open={open} />
      ))}
    </div>
  )
}

/** Those in the register come first. One that is taken out stays under the pointer until the fold is opened again. */
function AnsweredLists({ lists, all }: { lists: KnownList[]; all: KnownList[] }) {
  const t = useText()
  const isIn = lists.filter((list) => list.isIn).map(({ id }) => id)
  const [first, setFirst] = useState(isIn)
  const rank = ({ id }: KnownList) => Number(!first.includes(id))
  return (
    <details onToggle={() => setFirst(isIn)}>
      <summary className="second-line">
        {t('register.lists.count', { isIn: isIn.length, out: lists.length - isIn.length })}
      </summary>
      {lists
        .toSorted((one, other) => rank(one) - rank(other))
        .map((list) => (
          <AnsweredList key={list.id} list={list} all={all} />
        ))}
    </details>
  )
}

interface ListProps {
  list: KnownList
  all: KnownList[]
}

function AskedList({ list, all, open }: ListProps & { open: boolean }) {
  const t = useText()
  const name = nameOf(list, all)
  return (
    <ListRow list={list} all={all} open={open}>
      <BringIn list={list} all={all} kind="ordinary" />
      <Button small about={name} kind="plain" onClick={() => isReadOnly() || leaveOut(list.id)}>
        {t('register.lists.leaveOut')}
      </Button>
    </ListRow>
  )
}

/** A list that is like one in the register comes in as a copy of that, or by itself. */
function BringIn({ list, all, kind }: ListProps & { kind: 'ordinary' | 'plain' }) {
  const t = useText()
  const name = nameOf(list, all)
  const isLike = likeOf(list, all) !== undefined
  return (
    <>
      {isLike && (
        <Button small about={name} kind={kind} onClick={() => void take(name, () => joinLike(list.id))}>
          {t('register.lists.isCopy')}
        </Button>
      )}
      <Button small about={name} kind={isLike ? 'plain' : kind} onClick={() => void take(name, () => bringIn(list.id))}>
        {t(isLike ? 'register.lists.isOwn' : 'register.lists.bringIn')}
      </Button>
    </>
  )
}

function AnsweredList({ list, all }: ListProps) {
  const t = useText()
  const name = nameOf(list, all)
  const isWhole = list.isIn && !(list.isExport && shownLines(list).length > 0)
  return (
    <ListRow list={list} all={all}>
      {isWhole ? (
        <Button small about={name} kind="plain" onClick={() => leave(list)}>
          {t('register.lists.takeOut')}
        </Button>
      ) : (
        <BringIn list={list} all={all} kind="plain" />
      )}
    </ListRow>
  )
}

async function take(name: string, act: () => number | Promise<number>): Promise<void> {
  if (isReadOnly()) return
  const count = await act()
  toast(t('register.lists.takenIn'), `${name} · ${t('register.held.imported', { count })}`, 'ok')
}

function leave({ id }: KnownList): void {
  if (isReadOnly()) return
  const left = takeOut(id)
  if (!left) return
  const { removed, kept } = left
  const stay = kept.length > 0 && t('register.lists.kept', { refs: kept.join(', ') })
  const told = [t('register.lists.removed', { count: removed }), stay].filter(Boolean).join(' ')
  toast(t('register.lists.takenOut'), told, 'ok')
}

/** Enough to tell defects from deliveries. */
const LINES_SHOWN = 4

function ListRow({ list, all, open, children }: ListProps & { open?: boolean; children: ReactNode }) {
  const t = useText()
  const lines = shownLines(list)
  const count = lines.length + (list.more ?? 0)
  const openLines = lines.filter(({ status }) => status === 'open').length + (list.more ?? 0)
  const counts = [
    t('register.lists.lines', { count }),
    openLines < count && t('register.lists.open', { count: openLines }),
  ]
  const like = likeOf(list, all)
  return (
    <div className="folder-list" ref={handOnFocus}>
      <details open={open}>
        <summary>
          {nameOf(list, all)} <span className="second-line">{counts.filter(Boolean).join(', ')}</span>
        </summary>
        <ul>
          {lines.slice(0, LINES_SHOWN).map((line, at) => {
            const { description, owner, deadline, status } = contentOf(list, line)
            const state = status === 'closed' && t('labels.actionStatus.closed')
            return (
              <li key={at}>
                {description}
                <span>{[owner, deadline && formatDate(deadline), state].filter(Boolean).join(' · ')}</span>
              </li>
            )
          })}
          {count > LINES_SHOWN && (
            <li className="second-line">{t('register.lists.more', { count: count - LINES_SHOWN })}</li>
          )}
        </ul>
        {list.columns && <p className="second-line">{typeset(columnsRead(list.columns, t))}</p>}
      </details>
      <div className="folder-list-answers">{children}</div>
      {like && <p className="second-line">{typeset(t('register.lists.like', { known: like.lines, count }))}</p>}
      {list.isIn && <Differences list={list} />}
    </div>
  )
}

/** Whoever sees that a column isn't read gives it another heading. */
function columnsRead(columns: ReadColumns, t: ReturnType<typeof useText>): string {
  const none = t('register.lists.noColumn')
  return t('register.lists.columns', { ...{ what: none, who: none, deadline: none, state: none }, ...columns })
}

/** Which lines the newest file has otherwise than the register. What it has as done is offered above. */
function Differences({ list }: { list: KnownList }) {
  const t = useText()
  const actions = useDesk((state) => state.actions)
  const closings = useClosings(list).refs
  const others = useMemo(() => {
    const byRef = new Map(actions.map((action) => [action.ref, action]))
    return standingLines(list).flatMap((line) => {
      const action = line.taken && byRef.get(line.action!)
      return action && !isUntouched({ ...action, postponements: [] }, contentOf(list, line)) ? action.ref : []
    })
  }, [actions, list])
  const refs = others.filter((ref) => !closings.includes(ref))
  const { length: count } = refs
  return (
    count > 0 && <p className="second-line">{typeset(t('register.lists.changed', { count, refs: refs.join(', ') }))}</p>
  )
}

/** What is said to be done in a copy of a list is another word than the coordinator's. */
function ownAndAnswers(lists: KnownList[]): ListFile[][] {
  const { own = [], answers = [] } = Object.groupBy(
    lists.flatMap(({ files }) => files),
    (file) => (isBeside(file) ? 'answers' : 'own'),
  )
  return [own, answers].filter(({ length }) => length > 0)
}

/**
 * What the lists of a workbook have as done, or no longer have, waits for one click. It can't be taken back, so their own words
 * are there.
 */
function ListedAsDone({ lists, files, as }: { lists: KnownList[]; files: ListFile[]; as: 'done' | 'gone' }) {
  const t = useText()
  const all = { files, lines: lists.flatMap(({ lines }) => lines) }
  const { refs, names } = useClosings(all, as)
  const actions = useDesk((state) => state.actions)
  if (refs.length === 0) return null
  const said = new Map(
    all.lines.flatMap(({ action, status, statusCell }) => (status === 'closed' ? [[action, statusCell]] : [])),
  )
  function agree(): void {
    if (!isReadOnly()) for (const { id } of lists) closeAsListed(id, as, files)
  }
  return (
    <div className="folder-list" ref={handOnFocus}>
      <details>
        <summary>
          {typeset(t(`register.lists.${as}`, { count: refs.length, refs: refs.join(', '), name: names.join(', ') }))}
        </summary>
        <ul>
          {actions.map(
            ({ ref, description, owner }) =>
              refs.includes(ref) && (
                <li key={ref}>
                  {`${ref} · ${description}`}
                  <span>{[owner, as === 'done' && said.get(ref)].filter(Boolean).join(' · ')}</span>
                </li>
              ),
          )}
        </ul>
      </details>
      <div>
        <Button small about={refs.join(', ')} onClick={agree}>
          {t('register.lists.agree')}
        </Button>
      </div>
    </div>
  )
}

/** By its newest file, and its sheet where a file holds several lists. */
function nameOf({ files }: KnownList, all: KnownList[]): string {
  const newest = files.at(-1)
  const stem = (file: ListFile) => fileOf({ files: [file] }).replace(/\.\w+$/, '')
  // "Suivi - Copie" is "Suivi" as long as both say the same.
  const isOriginal = (file: ListFile) => file.said && file.said === newest?.said && stem(newest).startsWith(stem(file))
  const { path = '' } = files.find(isOriginal) ?? newest ?? {}
  // Beside the lines that are still open those that are done may have a sheet of their own.
  const sheets = files.flatMap((file) => (file.path === path ? file.sheet : []))
  const sheet = sheets.findLast((name) => !isSheetOfStates(name)) ?? sheets.at(-1)
  const isAlone = all.filter((list) => list.files.some((file) => file.path === path)).length < 2
  const name = fileOf({ files: [{ path }] })
  return isAlone ? name : `${name} · ${sheet}`
}

/** Nobody but the user can tell how this workbook writes its dates. Nothing of it is in the register before the answer. */
function HeldDates({ lists }: { lists: KnownList[] }) {
  const t = useText()
  const list = lists[0]!
  const { reason, samples } = list.dates!
  const [first = '', second = ''] = samples
  const file = nameOf(list, [list])
  const count = lists.flatMap(({ lines }) => lines).length
  const mails = useDesk(mailsWaiting)

  function answer(convention: DateConvention | null): void {
    if (isReadOnly()) return
    const imported = resolveHeldRegister(list.id, convention)
    if (convention) toast(t('register.held.imported', { count: imported }), file, 'ok')
  }

  function example(convention: DateConvention): { example: string } {
    const day = workbookDate(first, convention)
    return { example: day ? formatDate(day) : first }
  }

  const dismiss = (
    <Button kind={reason === 'conflicting' ? 'ordinary' : 'plain'} onClick={() => void answer(null)}>
      {t('register.held.dismiss')}
    </Button>
  )
  const withMails = (text: string) => (mails > 0 ? `${text} ${t('register.held.mails', { count: mails })}` : text)
  if (reason === 'conflicting') {
    const text = withMails(t('register.held.conflicting', { file, first, second, count }))
    return (
      <Panel title={t('register.held.title')} text={text}>
        {dismiss}
      </Panel>
    )
  }
  const text = withMails(t('register.held.ambiguous', { file, sample: first, count }))
  return (
    <Panel title={t('register.held.title')} text={text}>
      <Button onClick={() => void answer('day-first')}>{t('register.held.dayFirst', example('day-first'))}</Button>
      <Button onClick={() => void answer('month-first')}>
        {t('register.held.monthFirst', example('month-first'))}
      </Button>
      {dismiss}
    </Panel>
  )
}
