/*
 * Shows the lists found in the folder's workbooks, grouped by the answer they still need, with
 * buttons that bring them into the register or take them out. The groups are worked out from
 * `folderLists` and the actions in the store, so an answer that changes these moves a list from
 * one group to another. Most answers go through `take` or `leave`, which check for read-only, call
 * the store and tell the result. The rows of the questions and of the answered lists all end in
 * ListRow, which shows a few lines and, for a list in the register, where the two differ.
 */
import { type ReactNode, useEffect, useMemo, useState } from 'react'
import type { ReadColumns } from '../../../core/intakeRecords.ts'
import type { ActionEntry } from '../../../core/siteRecords.ts'
import type { KnownList, ListLine } from '../../../core/siteState.ts'
import { type CopiesAsked, pathOf } from '../../../core/workbook/following/copies.ts'
import { Button } from '../../look/Button.tsx'
import { handOnFocus } from '../../look/handOnFocus.ts'
import { leadTo } from '../../look/leadTo.ts'
import { typeset } from '../../look/typeset.tsx'
import { useFocusAfter } from '../../look/useFocusAfter.ts'
import type { ListsFocus } from '../../shell/screenRequests.ts'
import { formatDate } from '../../store/interfaceDates.ts'
import { t, useText } from '../../store/interfaceLanguage.ts'
import { tellFollowed } from '../../store/pieces/addFiles.ts'
import { listWith, takenFrom } from '../../store/register/actionsFromLists.ts'
import { bringIn, goOnIn, leaveOut, takeNew, takeOut } from '../../store/register/chooseLists.ts'
import { changedRefs, titleOf, linesToShow, shownLists } from '../../store/register/describeLists.ts'
import { furtherLists, keepFurther, openLinesSaid } from '../../store/register/furtherLists.ts'
import { fileOf } from '../../store/register/tellLeftOut.ts'
import { useClosings } from '../../store/register/usePendingCommitments.ts'
import { toast } from '../../store/showNotices.ts'
import { folderOf } from '../../store/site/catalogEntry.ts'
import { useDesk } from '../../store/state.ts'
import { HeldDates } from './HeldDates.tsx'
import { ListedAsDone } from './ListedAsDone.tsx'
import { isReadOnly } from './refuseChange.ts'
import './WorkbookLists.css'

/**
 * The lists of the folder's workbooks: which of them are in the register, and a click to put that right. What may be a list
 * of actions takes a line until the user has answered.
 */
export function WorkbookLists({ focus }: { focus: ListsFocus | null }) {
  const all = useDesk((state) => state.folderLists)
  const actions = useDesk((state) => state.actions)
  const { held, copies, doubtful, answered, telling } = useMemo(() => shownLists(all), [all])
  // Whose a list is waits until the user has said in which file it goes on.
  const further = useMemo(() => {
    // Holds the files whose copies are still being asked about. Once that question is answered,
    // `copies` no longer names the file and its lists can appear here. Only the first list of each
    // group is compared, so a group has to come from one file.
    const asked = new Set(copies.map(({ original }) => pathOf(original)))
    return furtherLists({ folderLists: all, actions }).filter(([list]) => !asked.has(pathOf(list!)))
  }, [all, actions, copies])
  useEffect(() => {
    if (focus) leadTo(QUESTIONS, 'button')
  }, [focus])
  // Stands after the hooks, which must run in the same order on each render. `answered` is tested
  // before the further lists are taken out of it, so the section can stand even if `settled` is
  // empty.
  if (held.length + copies.length + doubtful.length + answered.length === 0) return null
  // A single question is unfolded from the start; with two or more, all are folded. One copy and
  // one doubtful list make 2, so both stay closed. Answered lists don't count.
  const isAlone = held.length + further.length + copies.length + doubtful.length === 1
  // A list that came in by itself can be among the answered ones too. It is left out there by
  // identity, so that it doesn't appear twice.
  const isAsked = new Set(further.flat())
  const settled = answered.filter((list) => !isAsked.has(list))
  return (
    <section className="folder-lists" id={QUESTIONS} aria-live="polite">
      {held.map((lists) => (
        <HeldDates key={lists[0]!.id} lists={lists} />
      ))}
      {copies.map((asked) => (
        <AskedCopies key={asked.original.id} asked={asked} open={isAlone} />
      ))}
      {further.length > 0 && <FurtherLists workbooks={further} open={isAlone} />}
      {doubtful.length > 0 && <DoubtfulLists lists={doubtful} all={all} open={isAlone} />}
      <div className="folder-list-closings">
        {(['done', 'gone'] as const).map((as) =>
          telling.map((lists) => <ListedAsDone key={`${as} ${lists[0]!.id}`} lists={lists} as={as} />),
        )}
      </div>
      {settled.length > 0 && <AnsweredLists lists={settled} all={all} />}
    </section>
  )
}

/**
 * The `id` of the section and the target of a focus request.
 */
const QUESTIONS = 'folder-lists'

/** Lists that came in by themselves beside others. There is no answer for all: it would let out what nobody has looked at. */
function FurtherLists({ workbooks, open }: { workbooks: KnownList[][]; open: boolean }) {
  const t = useText()
  const dir = useDesk(folderOf)
  const actions = useDesk((state) => state.actions)
  const question = t('register.lists.further', { count: workbooks.length })
  return (
    <div role="group" aria-label={question}>
      <h2 className="folder-lists-question">{typeset(question)}</h2>
      {workbooks.map((lists) => {
        // The first list gives the group its key and name, and its id is what `keepFurther`
        // receives. Taking out hands over all the lists of the group.
        const [list] = lists
        const name = nameInFolder(list!, dir)
        // The lines of all the group's lists together. The row quotes the first of them, so a
        // group needs at least one open line to be shown.
        const lines = lists.flatMap((each) => openLines(each, actions))
        return (
          <ListRow
            key={list!.id}
            title={name}
            counts={[
              t('register.lists.open', { count: lines.length }),
              t('common.quote', { text: lines[0]!.description }),
            ]}
            list={{ ...list!, place: '' }}
            lines={lines}
            open={open}
          >
            <Button small about={name} onClick={() => isReadOnly() || tellFollowed(keepFurther(list!.id))}>
              {t('register.lists.keep')}
            </Button>
            <Button small about={name} kind="plain" onClick={() => leave(lists)}>
              {t('register.lists.takeOut')}
            </Button>
          </ListRow>
        )
      })}
    </div>
  )
}

/** What they have brought or would move, as the register words it. */
function openLines(list: KnownList, actions: ActionEntry[]): ListLine[] {
  return openLinesSaid(list, actions).map((line) => {
    // The description is worded here, while each line is still paired with its own list. ListRow
    // calls `takenFrom` once more on the merged lines, so the place is dropped here and blanked on
    // the list that FurtherLists passes, to keep it from being applied again.
    const { place: _, ...rest } = line
    return { ...rest, description: takenFrom(list, line).description }
  })
}

/** "Corlay/A faire.xlsx": in many folders there is a list of that name. */
function nameInFolder({ files }: KnownList, dir: string | null): string {
  // The last entry of `files` is the one that counts, and there must be at least one.
  const { path } = files.at(-1)!
  // With the folder "C:\Site", the path "C:\Site\Lots\Corlay\A faire.xlsx" becomes "\Lots\Corlay\A
  // faire.xlsx" and then "Corlay/A faire.xlsx". Cutting the folder off first means that a file
  // directly in it shows its name alone, without the folder's. A path from elsewhere still gives
  // its last two parts.
  const inside = dir && path.startsWith(dir) ? path.slice(dir.length) : path
  return inside
    .split(/[/\\]+/)
    .filter(Boolean)
    .slice(-2)
    .join('/')
}

/** What is new in the copies of a list, or whether it goes on in one of them. */
function AskedCopies({ asked, open }: { asked: CopiesAsked; open: boolean }) {
  const t = useText()
  // `next` is the copy that the row is about: its name is shown, and all four answers act on its
  // id.
  const { original, next, copies, lines, laterDays, isProbable } = asked
  const name = fileOf(next)
  // Entries that don't apply are `false`, and ListRow filters them out.
  const news = [
    lines.length > 0 && t('register.lists.newLines', { count: lines.length }),
    laterDays > 0 && t('register.lists.laterDays', { count: laterDays }),
    next.goesOn === true && t('register.lists.savedSince'),
  ]
  // `false` when the copy has no new lines, as there would be nothing to take from it.
  const takeLines = lines.length > 0 && (
    <Button
      small
      about={name}
      kind={isProbable ? 'plain' : 'ordinary'}
      onClick={() => void take(name, () => takeNew(next.id))}
    >
      {t('register.lists.isCopy')}
    </Button>
  )
  // `isProbable` settles both emphasis and order. If it is set, this button is the ordinary one
  // and comes first; otherwise it is plain and follows the one for new lines.
  const goOn = (
    <Button
      small
      about={name}
      kind={isProbable ? 'ordinary' : 'plain'}
      onClick={() => void take(name, () => goOnIn(next.id))}
    >
      {t('register.lists.goesOn')}
    </Button>
  )
  // The title names one copy and counts the others, so three copies give the name and a count of
  // 2.
  return (
    <ListRow
      title={copies.length > 1 ? t('register.lists.copies', { name, count: copies.length - 1 }) : name}
      counts={[t('register.lists.copyOf', { list: fileOf(original) }), ...news]}
      list={next}
      lines={lines}
      open={open}
    >
      {isProbable && goOn}
      {takeLines}
      {!isProbable && goOn}
      <Button small about={name} kind="plain" onClick={() => void take(name, () => bringIn(next.id))}>
        {t('register.lists.isOwn')}
      </Button>
      <Button small about={name} kind="plain" onClick={() => isReadOnly() || leaveOut(next.id)}>
        {t('register.lists.leaveOut')}
      </Button>
    </ListRow>
  )
}

interface ListsProps {
  lists: KnownList[]
  all: KnownList[]
}

function DoubtfulLists({ lists, all, open }: ListsProps & { open: boolean }) {
  const t = useText()
  // Counts files and not lists: three doubtful lists, two of them in one workbook, are announced
  // as 2.
  const count = new Set(lists.map(({ files }) => files.at(-1)!.path)).size
  const question = t('register.lists.question', { count })
  return (
    <div role="group" aria-label={question}>
      <h2 className="folder-lists-question">{typeset(question)}</h2>
      {lists.map((list) => (
        <KnownListRow key={list.id} list={list} all={all} open={open}>
          <BringIn list={list} all={all} kind="ordinary" />
          <Button small about={titleOf(list, all)} kind="plain" onClick={() => isReadOnly() || leaveOut(list.id)}>
            {t('register.lists.leaveOut')}
          </Button>
        </KnownListRow>
      ))}
    </div>
  )
}

/** Those in the register come first. One that is taken out stays under the pointer until the fold is opened again. */
function AnsweredLists({ lists, all }: ListsProps) {
  const t = useText()
  const isIn = lists.filter((list) => list.isIn).map(({ id }) => id)
  // The order follows this snapshot and not the current state, so a click changes a row's button
  // without moving the row.
  const [first, setFirst] = useState(isIn)
  // 0 for a list that was in the register at the snapshot, 1 for the others. With a, b and c of
  // which b was in, the ranks are 1, 0, 1 and the order is b, a, c, because the sort keeps equals
  // in place.
  const rank = ({ id }: KnownList) => Number(!first.includes(id))
  // Fires on opening and on closing, so the order is up to date each time the fold opens.
  return (
    <details onToggle={() => setFirst(isIn)}>
      <summary className="second-line">
        {t('register.lists.count', { isIn: isIn.length, out: lists.length - isIn.length })}
      </summary>
      {lists
        .toSorted((one, other) => rank(one) - rank(other))
        .map((list) => (
          <KnownListRow key={list.id} list={list} all={all}>
            {list.isIn ? (
              <Button small about={titleOf(list, all)} kind="plain" onClick={() => leave([list])}>
                {t('register.lists.takeOut')}
              </Button>
            ) : (
              <BringIn list={list} all={all} kind="plain" />
            )}
          </KnownListRow>
        ))}
    </details>
  )
}

/** A copy may be the file in which its list goes on, or a list of its own after all. */
function BringIn({ list, all, kind }: { list: KnownList; all: KnownList[]; kind: 'ordinary' | 'plain' }) {
  const t = useText()
  const name = titleOf(list, all)
  // The label depends on `copyOf` and the action on `isExport`, independently of each other. An
  // export goes through `takeNew`, even where the button calls it a list of its own.
  return (
    <>
      {list.copyOf && (
        <Button small about={name} kind={kind} onClick={() => void take(name, () => goOnIn(list.id))}>
          {t('register.lists.goesOn')}
        </Button>
      )}
      <Button
        small
        about={name}
        kind={kind}
        onClick={() => void take(name, () => (list.isExport ? takeNew(list.id) : bringIn(list.id)))}
      >
        {t(list.copyOf ? 'register.lists.isOwn' : 'register.lists.bringIn')}
      </Button>
    </>
  )
}

/**
 * `act` is passed as a function so that nothing has started when the register turns out to be
 * read-only. It may answer at once or with a promise; `await` takes both.
 */
async function take(name: string, act: () => number | null | Promise<number | null>): Promise<void> {
  if (isReadOnly()) return
  const count = await act()
  // Compared with `null` and not tested for falsiness: 0 is a valid count and is reported as taken
  // in, while `null` means that the list could not be read.
  if (count === null) return toast(t('register.lists.unread'), t('register.lists.unreadDetail', { name }))
  toast(t('register.lists.takenIn'), `${name} · ${t('register.held.imported', { count })}`, 'ok')
}

function leave(lists: KnownList[]): void {
  if (isReadOnly()) return
  // All ids go in one call, so a group of several lists gets one result and one notice.
  const left = takeOut(...lists.map(({ id }) => id))
  // Without a result there is nothing to tell, and the notice is left out.
  if (!left) return
  const { removed, kept } = left
  // Names the actions that stay although their list goes. With 5 removed and two kept, the notice
  // has two sentences; with none kept, this is `false` and the second one drops out.
  const stay = kept.length > 0 && t('register.lists.kept', { refs: kept.join(', ') })
  const told = [t('register.lists.removed', { count: removed }), stay].filter(Boolean).join(' ')
  toast(t('register.lists.takenOut'), told, 'ok')
}

interface RowProps {
  list: KnownList
  open?: boolean
  /** The answers. */
  children: ReactNode
}

function KnownListRow({ list, all, open, children }: RowProps & { all: KnownList[] }) {
  const t = useText()
  const lines = linesToShow(list)
  // The number of lines that the list has beyond those in `lines`. Their status can't be looked up
  // here.
  const { more = 0 } = list
  const count = lines.length + more
  // The lines beyond are counted as open. With 10 lines, 7 of them open, and 5 more, the row says
  // 15 lines and 12 open. If both figures are equal, the second is left out.
  const openLines = lines.filter(({ status }) => status === 'open').length + more
  // Stays undefined for a list that isn't a copy, and for a copy whose original is no longer among
  // the lists. Both then show their counts of lines.
  const original = all.find(({ id }) => id === list.copyOf)
  const counts = original
    ? [t('register.lists.copyOf', { list: fileOf(original) })]
    : [t('register.lists.lines', { count }), openLines < count && t('register.lists.open', { count: openLines })]
  return (
    <ListRow title={titleOf(list, all)} counts={counts} list={list} lines={lines} more={more} open={open}>
      {children}
    </ListRow>
  )
}

/** Enough to tell defects from deliveries. */
const LINES_SHOWN = 4

function ListRow({
  title,
  counts,
  list,
  lines,
  more = 0,
  open,
  children,
}: RowProps & { title: string; counts: (string | false)[]; lines: ListLine[]; more?: number | undefined }) {
  const t = useText()
  // With 10 lines and 5 more, 4 are shown and 11 announced as hidden. Up to 4 lines give zero or
  // less, and the sentence is left out.
  const hidden = lines.length + more - LINES_SHOWN
  // Whoever takes a list out can bring it back, and the other way round.
  const answers = useFocusAfter<HTMLDivElement>(list.isIn)
  // Answered rows pass no `open` and start folded. The buttons stand outside the `details`, so an
  // answer can be given without unfolding the lines.
  return (
    <div className="folder-list" ref={handOnFocus}>
      <details open={open}>
        <summary>
          {title} <span className="second-line">{counts.filter(Boolean).join(', ')}</span>
        </summary>
        <ul>
          {lines.slice(0, LINES_SHOWN).map((line, at) => {
            // Goes through `takenFrom` rather than showing the raw line, so that the user sees the
            // wording and the owner that an action from it would have.
            const { description, owner, deadline, status } = takenFrom(list, line)
            // Only a closed line names its status. An absent owner or deadline drops out along
            // with its separator.
            const state = status === 'closed' && t('labels.actionStatus.closed')
            return (
              <li key={at}>
                {description}
                <span>{[owner, deadline && formatDate(deadline), state].filter(Boolean).join(' · ')}</span>
              </li>
            )
          })}
          {hidden > 0 && <li className="second-line">{t('register.lists.more', { count: hidden })}</li>}
        </ul>
        {list.columns && !list.copyOf && <p className="second-line">{typeset(columnsRead(list.columns, t))}</p>}
      </details>
      <div className="folder-list-answers" ref={answers}>
        {children}
      </div>
      {list.isIn && <Differences list={list} />}
    </div>
  )
}

/** Whoever sees that a column isn't read gives it another heading. */
function columnsRead(columns: ReadColumns, t: ReturnType<typeof useText>): string {
  // The defaults are spread first and the headings that were read replace them. If only `what` and
  // `who` were found, the deadline and the state are reported as having no column. A field that
  // wasn't read must be absent: one present as `undefined` would override its default.
  const none = t('register.lists.noColumn')
  return t('register.lists.columns', { ...{ what: none, who: none, deadline: none, state: none }, ...columns })
}

/** Which lines the newest file has otherwise than the register. What it has as done is offered above. */
function Differences({ list: shown }: { list: KnownList }) {
  const t = useText()
  // A row of several sheets has their places in its lines.
  const list = useDesk((state) => listWith(state, shown.id)) ?? shown
  const actions = useDesk((state) => state.actions)
  // The actions that this list has as closed. They are subtracted below, because ListedAsDone
  // already asks about them: of the differing 3, 7 and 9, with 7 among these, the sentence names 3
  // and 9.
  const closings = useClosings(list.files).refs
  const others = useMemo(() => changedRefs({ actions }, list), [actions, list])
  const refs = others.filter((ref) => !closings.includes(ref))
  const { length: count } = refs
  // The comparison gives `false` when nothing differs, which renders as nothing; `count` by itself
  // would print a 0.
  return (
    count > 0 && <p className="second-line">{typeset(t('register.lists.changed', { count, refs: refs.join(', ') }))}</p>
  )
}
