import type { FailureCode } from '../../../core/failureCodes.ts'
import type { ActionEntry, Commitment, IsoDay } from '../../../core/siteRecords.ts'
import type { KnownList, ListLine } from '../../../core/siteState.ts'
import { standingLines } from '../../../core/workbook/following/listStates.ts'
import { isRegisterWorkbook } from '../../../core/worksheets/quotedPassages.ts'
import { meetingsOn, movedSince } from '../../../core/register/daysGivenSince.ts'
import { nameKey } from '../../../core/register/firmNames.ts'
import { isSamePromise, promisesBehind, saidAt } from '../../../core/register/pendingCommitments.ts'
import { lineSaidAgain } from '../../../core/register/continuedLines.ts'
import type { Worksheet, WorksheetProposal } from '../../../core/worksheetRecords.ts'
import { formatDateShort } from '../interfaceDates.ts'
import { t } from '../interfaceLanguage.ts'
import { fileOf } from '../register/tellLeftOut.ts'
import type { DeskState } from '../state.ts'
import { citedPieces } from './answeredCommitments.ts'

// A worksheet lies around for days. What it proposes may have been settled since, on another one or in a meeting.

type Inputs = Pick<DeskState, 'actions' | 'folderLists' | 'pieces' | 'reports' | 'worksheets'>
type Creation = Extract<WorksheetProposal, { kind: 'create' }>
type Closing = Extract<WorksheetProposal, { kind: 'close' }>

export const REFUSALS = [
  'action_existante',
  'action_soldee',
  'action_unknown',
  'echeance_inchangee',
] as const satisfies FailureCode[]

/** Why the register doesn't take a proposal, with the action that it is about; undefined where it does. */
export function refusalOf(
  state: Inputs,
  worksheet: Worksheet,
  proposal: WorksheetProposal,
): { code: (typeof REFUSALS)[number]; ref: string } | undefined {
  if (proposal.kind === 'create') {
    const opened = alreadyOpened(state, worksheet, proposal)
    return opened && { code: 'action_existante', ref: opened.ref }
  }
  if (proposal.kind !== 'postpone' && proposal.kind !== 'close') return undefined
  const { ref } = proposal
  const action = state.actions.find((entry) => entry.ref === ref)
  if (!action) return { code: 'action_unknown', ref }
  if (action.status === 'closed') return { code: 'action_soldee', ref }
  const isThatDay = proposal.kind === 'postpone' && proposal.newDeadline === action.deadline
  return isThatDay ? { code: 'echeance_inchangee', ref } : undefined
}

/** What has overtaken a proposal that the register would still take; empty for one that holds. */
export function overtakenBy(state: Inputs, worksheet: Worksheet, proposal: WorksheetProposal): string {
  if (proposal.kind === 'create')
    return openedInstead(state, worksheet, proposal)?.result ?? openedElsewhere(state, proposal)
  if (proposal.kind !== 'postpone' && proposal.kind !== 'close') return ''
  const { ref } = proposal
  const list = proposal.kind === 'close' && openAgainIn(state, worksheet, proposal)
  if (list) return t('store.proposal.openAgain', { ref, name: fileOf(list) })
  const action = state.actions.find((entry) => entry.ref === ref)
  if (!action?.deadline) return ''

  const date = formatDateShort(action.deadline)
  const said = saidOn(state, worksheet, proposal)
  const meeting = meetingsOn(action, state.reports).find(
    (report) => (said && report.date >= said) || (report.diffusedAt ?? '') > worksheet.createdAt,
  )
  if (meeting) return t('store.proposal.meetingSince', { ref, date, number: meeting.number })
  const moved = movedSince(action, worksheet.createdAt, state.reports)
  return moved ? t('store.proposal.movedSince', { ref, date, reason: moved.reason ?? '' }) : ''
}

/** The list that has an action open again, where only lists had called it done and none does any more. */
function openAgainIn({ folderLists, pieces }: Inputs, worksheet: Worksheet, closing: Closing): KnownList | undefined {
  const { ref } = closing
  const sources = citedPieces(worksheet, closing)
  const callsDone = ({ disposition, actionRef }: Commitment) => disposition === 'close-action' && actionRef === ref
  const isStillSaid = pieces.some((piece) => piece.commitments?.some(callsDone) && isRegisterWorkbook(piece))
  const isFromElsewhere = pieces.some((piece) => sources.includes(piece.id) && !isRegisterWorkbook(piece))
  if (isStillSaid || isFromElsewhere) return undefined
  const isOpen = ({ action, status }: ListLine) => action === ref && status === 'open'
  return folderLists.find((list) => list.isIn && standingLines(list).some(isOpen))
}

/** A meeting or the user's own list may have opened it, in other words: the same firm has the same to do on the same day. */
function openedElsewhere({ actions }: Inputs, { description, owner, deadline }: Creation): string {
  const said = { disposition: 'new-action', description } as const
  const action = actions.find(
    (entry) =>
      entry.status === 'open' &&
      entry.deadline === deadline &&
      nameKey(entry.owner) === nameKey(owner) &&
      isSamePromise(said, { ...said, description: entry.description }),
  )
  return action ? t('store.proposal.opened', { ref: action.ref, date: formatDateShort(deadline).slice(0, 5) }) : ''
}

/** The day on which a proposal's promise was made; empty without one. */
export function saidOn({ actions, pieces }: Inputs, worksheet: Worksheet, proposal: WorksheetProposal): IsoDay | '' {
  const sources = citedPieces(worksheet, proposal)
  const days = pieces.flatMap((piece) => {
    const behind = sources.includes(piece.id) ? promisesBehind(proposal, piece.commitments ?? [], actions) : []
    return behind.map((commitment) => saidAt({ piece, commitment }).slice(0, 10))
  })
  return days.toSorted().at(-1) ?? ''
}

/**
 * What is open in the same words for the same firm is that action, whatever its day. A closed one is it only for the same
 * day, or where two worksheets propose what has none: each of them counts it from its own.
 */
function alreadyOpened(state: Inputs, worksheet: Worksheet, proposal: Creation): ActionEntry | undefined {
  const { description, owner, deadline } = proposal
  const open = state.actions.filter(({ status }) => status === 'open')
  const again = lineSaidAgain(proposal, open)
  if (again) return again
  const wasValidated = openedInstead(state, worksheet, proposal)?.description === description
  const undated = deadline === worksheet.createdAt.slice(0, 10)
  return state.actions.find(
    (action) =>
      action.description === description &&
      action.owner === owner &&
      (action.deadline === deadline || (wasValidated && undated)),
  )
}

/** What was validated of the same promise, in the same words or in others. */
function openedInstead({ pieces, worksheets }: Inputs, worksheet: Worksheet, proposal: Creation): Creation | undefined {
  const sources = citedPieces(worksheet, proposal)
  const validated = validatedIn(worksheets).filter((other) => other.sources.some((id) => sources.includes(id)))
  if (validated.length === 0) return undefined
  const promises = pieces.flatMap(({ id, commitments = [] }) => (sources.includes(id) ? commitments : []))
  const behind = promisesBehind(proposal, promises)
  const isExact = (other: Creation): boolean => other.description === proposal.description
  const opened = validated.flatMap(({ creation }) =>
    isExact(creation) || promisesBehind(creation, promises).some((promise) => behind.includes(promise)) ? creation : [],
  )
  return opened.find(isExact) ?? opened[0]
}

interface Validated {
  creation: Creation
  /** The pieces that it was made of. */
  sources: string[]
}

/** Every row of a worksheet asks for them, at each change. */
const validated = new WeakMap<readonly Worksheet[], Validated[]>()

function validatedIn(worksheets: readonly Worksheet[]): Validated[] {
  const found =
    validated.get(worksheets) ??
    worksheets.flatMap((sheet) =>
      sheet.proposals.flatMap((one) =>
        one.kind === 'create' && one.status === 'validated' ? { creation: one, sources: citedPieces(sheet, one) } : [],
      ),
    )
  validated.set(worksheets, found)
  return found
}
