import type { ActionEntry, Stakeholder } from '../../../core/siteRecords.ts'
import { firmInCharge, isUnassignedOwner } from '../../../core/register/firmInCharge.ts'
import type { DateConvention } from '../../../core/intakeRecords.ts'
import { type KnownList, LIST_ID, type SiteState } from '../../../core/siteState.ts'
import { evidenceOf, workbookDate } from '../../../core/workbook/workbookDates.ts'
import { wordingFor } from '../../../core/wording/wording.ts'
import { fingerprint } from '../fingerprint.ts'
import { documentLanguage } from '../interfaceLanguage.ts'
import { remindersOf } from '../mail/reminderDelivery.ts'
import { peopleIn } from '../register/usePeople.ts'
import { stakeholderFor } from '../register/changeStakeholders.ts'
import type { DeskState } from '../state.ts'
import { type Answerable, citedPieces, markAnswered } from '../worksheets/answeredCommitments.ts'
import { inEitherLanguage } from '../inEitherLanguage.ts'

// What earlier versions stored otherwise, or forgot. All of it is mended at every load; the document's version stays the same.

/** Part of a load: what the rest of the store relies on, whichever version wrote the document. */
export function mendOldDocument(state: DeskState): void {
  if (state.mode !== 'demo') {
    nameNobody(state)
    linkStakeholders(state)
    recallAnswers(state)
  }
  recallWords(state)
}

/** Earlier versions gave work to "Your name (Settings)" while the coordinator had not given theirs. */
function nameNobody(state: DeskState): void {
  const placeholders = inEitherLanguage('store.defaultCoordinatorName')
  if (!state.actions.some(({ owner }) => placeholders.includes(owner))) return
  const owner = state.firm.members[0]?.name || wordingFor(documentLanguage(state.settings)).register.unassignedOwner
  state.stakeholders = state.stakeholders.filter(({ company }) => !placeholders.includes(company))
  state.actions = state.actions.map((action) => {
    if (!placeholders.includes(action.owner)) return action
    const { stakeholderId: _, ...theirs } = action
    return { ...theirs, owner }
  })
}

/** Every action with an owner names its stakeholder, but nobody comes back whom the user has removed. */
function linkStakeholders(state: DeskState): void {
  const known = new Set(state.stakeholders.map((stakeholder) => stakeholder.id))
  const link = (action: ActionEntry): ActionEntry => {
    const { stakeholderId: before, owner, tradeCode } = action
    // Earlier versions gave an action of nobody's to the first stakeholder without a trade, whoever that was.
    const isStray = isUnassignedOwner(owner) && tradeCode === 'TCE'
    if (before && known.has(before) && !isStray) return action
    const isNamed = !isUnassignedOwner(owner)
    const firm =
      before === ''
        ? isNamed && firmInCharge(peopleIn(state), owner, tradeCode, true)?.stakeholder
        : stakeholderFor(state, owner, tradeCode)
    const stakeholderId = firm ? firm.id : before === '' ? before : undefined
    return stakeholderId === before ? action : { ...action, stakeholderId }
  }
  state.actions = state.actions.map(link)
}

/** Earlier versions forgot that a proposal was ignored. Their worksheets tell. */
export function recallAnswers(state: Answerable): void {
  const waiting = state.pieces.filter(({ commitments }) => commitments?.some(({ processed }) => !processed))
  const ids = new Set(waiting.map(({ id }) => id))
  if (ids.size === 0) return
  for (const worksheet of state.worksheets) {
    for (const proposal of worksheet.proposals) {
      const isAnswered = proposal.status === 'ignored' || proposal.status === 'validated'
      if (isAnswered && citedPieces(worksheet, proposal).some((id) => ids.has(id))) {
        markAnswered(state, worksheet, proposal, worksheet.createdAt)
      }
    }
  }
}

type OlderPerson = Stakeholder & { getsReports?: boolean }

/**
 * Earlier versions kept the addresses that a mail had brought among those that the user had typed. The user's hand counts,
 * and a letter that left; all others are asked about on the next report's sheet.
 */
export function recallWords(state: Pick<DeskState, 'mode' | 'stakeholders' | 'worksheets'>): void {
  if (state.stakeholders.every(({ receives }) => receives)) return
  const letters = remindersOf(state.worksheets).filter(({ status }) => status === 'sent')
  const written = new Set(letters.map(({ to }) => to.toLowerCase()))
  state.stakeholders = state.stakeholders.map((one: OlderPerson) => {
    const { getsReports, ...kept } = one
    if (kept.receives) return one
    const email = kept.email.trim().toLowerCase()
    // Somebody who was known by a mail alone bears its address in the id.
    const isTyped = getsReports === true && (kept.summoned || !kept.id.includes(`-${fingerprint(email)}`))
    if (state.mode === 'demo' || isTyped || written.has(email)) return { ...kept, receives: 'all' }
    return getsReports === false ? { ...kept, receives: 'nothing' } : getsReports === undefined ? one : kept
  })
}

/** What earlier versions stored of workbooks, each in its own way. */
interface OlderLists {
  folderLists?: KnownList[]
  /** Each action had its line, and the user's answers stood by themselves. */
  listAnswers?: { list: string; isRegister: boolean }[]
  registerDecisions?: { path: string; answer: 'imported' | 'dismissed' }[]
}

/** Whether an earlier version has put a document's lists together, by other rules than ours. */
export function hasOlderLists({ folderLists }: OlderLists): boolean {
  return !folderLists || folderLists.some(({ id }) => !id.startsWith(LIST_ID))
}

/**
 * A document of an earlier version keeps what the user has said of the folder's lists. The lists themselves are read anew, and
 * the actions find their lines there.
 */
export function olderLists(saved: SiteState): Pick<SiteState, 'folderLists' | 'actions' | 'pieces'> {
  const { folderLists = [], listAnswers = [], registerDecisions = [] } = saved as OlderLists
  const lines = new Map(
    folderLists.flatMap((list) => list.lines.flatMap((line) => (line.taken ? [[line.action!, { list, line }]] : []))),
  )
  const common = { headings: '', kind: 'actions' as const, lines: [], answered: true as const }
  const dismissed = registerDecisions.filter(({ answer }) => answer === 'dismissed')
  const told = [
    ...folderLists.filter(({ answered }) => answered).flatMap(answersOf),
    ...dismissed.map(({ path }) => ({ ...common, files: [{ path, sheet: '', savedAt: '' }], isIn: false })),
    ...listAnswers.map(({ list, isRegister }) => ({ ...common, headings: list, files: [], isIn: isRegister })),
  ]
  return {
    folderLists: told.map((list, at) => ({ ...list, id: `${LIST_ID}${at + 1}` })),
    actions: saved.actions.map((action) => {
      const from = lines.get(action.ref)
      if (!from) return action
      const { ref, description, owner } = from.line
      return { ...action, fromRow: { path: from.list.files.at(-1)?.path ?? '', ref, description, owner } }
    }),
    pieces: saved.pieces.map((piece) => {
      const { revision: _, ...unread } = piece
      return /\.xlsx$/i.test(piece.href ?? '') ? unread : piece
    }),
  }
}

/** What the user has said of a list. Its newest workbook stands for it. */
function answersOf(list: KnownList): KnownList[] {
  const { files, headings, kind, isIn, removed, isExport } = list
  const newest = files.filter(({ path }) => path === files.at(-1)!.path).map((file) => ({ ...file, savedAt: '' }))
  const convention = conventionOf(list)
  // What comes in by itself needs no answer.
  if (isIn && kind === 'actions' && !convention && !isExport) return []
  return [
    {
      ...{ id: '', files: newest, headings, kind, lines: [], isIn, answered: true },
      ...(convention && { convention }),
      ...(removed && { removed }),
      ...(isExport && { isExport }),
    },
  ]
}

/** How the user has said that a list writes its dates: by a day that can be read two ways. */
function conventionOf({ lines, dates }: KnownList): DateConvention | undefined {
  const read = lines.find(({ deadlineCell = '', deadline }) => deadline && evidenceOf(deadlineCell) === 'ambiguous')
  if (!read || dates) return undefined
  return workbookDate(read.deadlineCell!, 'day-first') === read.deadline ? 'day-first' : 'month-first'
}
