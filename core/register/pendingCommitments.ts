// Which promises, read in mails and on site, still wait for the user. Sheets, letters, the inbox and the numbers in the
// side bar all ask here, so that what is settled in one of them is settled in all.

import { offTopicIn } from '../offTopicMails.ts'
import { liesWithMail } from '../siteFolderNames.ts'
import type { ActionEntry, ActionView, Commitment, IsoDay, Moment, Piece } from '../siteRecords.ts'
import { coverage, terms } from '../search/search.ts'
import { normalize } from '../search/withoutAccents.ts'
import { lineSaidAgain } from './continuedLines.ts'
import type { ProposalContent, WorksheetContext } from '../worksheetRecords.ts'
import { hadDaySince, isLater, meetingSetDay } from './daysGivenSince.ts'
import { companyOfAction, readerOfAction } from './firmOfAction.ts'
import { nameKey } from './firmNames.ts'
import { sayTheSame } from './sayTheSame.ts'

export interface PendingCommitment {
  piece: Piece
  commitment: Commitment
  /** As its piece has it, where that knew nothing yet of the action that it is about. */
  asRead?: Commitment
  /** The mailbox e-mail that it came from. */
  emailId?: string
}

/** What the rule reads of a site. */
type PromisesContext = Pick<
  WorksheetContext,
  'today' | 'site' | 'firm' | 'pieces' | 'register' | 'reports' | 'emails' | 'stakeholders' | 'processed'
>

/** A check on a promise that finds it less probable than this denies it. */
export const STATED = 0.5

/** A model may read a promise where there is none. One that the check on it denies is nobody's word. */
export function isPromise({ verified = 1 }: Commitment): boolean {
  return verified >= STATED
}

/**
 * The promises that still wait for the register, in the order of the dossier. One of something new or of something done
 * waits until the user answers it; one of another day also until the register, a meeting or the firm itself has moved on.
 */
export function pendingCommitments(ctx: PromisesContext): PendingCommitment[] {
  const said = promisesOf(ctx)
  const aboutAction = Map.groupBy(said, ({ commitment }) => commitment.actionRef)
  const actions = new Map(ctx.register.toReversed().map((action) => [action.ref, action]))
  return said.flatMap((promise) => {
    const { commitment } = promise
    const { actionRef, disposition } = commitment
    const waits =
      !isAnswered(ctx, promise) &&
      (disposition === 'new-action' ||
        (asksOf(actions.get(actionRef ?? ''), promise, ctx) &&
          !aboutAction.get(actionRef)?.some((other) => replaces(ctx, other, promise))))
    return waits ? [promise] : []
  })
}

/** The actions of which a firm has itself promised the day that they have. */
export function confirmedRefs(ctx: PromisesContext): Set<string> {
  const { register, stakeholders, today } = ctx
  const said = promisesOf(ctx)
  const open = register.filter(({ status, deadline = '' }) => status === 'open' && deadline >= today)
  const confirmed = open.filter((action) => {
    const theirs = said.filter(({ commitment }) => commitment.actionRef === action.ref)
    const firm = nameKey(readerOfAction(stakeholders, action)?.company ?? '')
    return theirs.some(
      (promise) =>
        promise.commitment.disposition === 'postpone-deadline' &&
        promise.commitment.deadline === action.deadline &&
        firmOf(ctx, promise) === firm &&
        !theirs.some((other) => replaces(ctx, other, promise)),
    )
  })
  return new Set(confirmed.map(({ ref }) => ref))
}

/** All that was promised about this site, answered or not, and each once. */
function promisesOf(ctx: PromisesContext): PendingCommitment[] {
  const { pieces, emails } = ctx
  const open = ctx.register.filter(({ status }) => status === 'open')
  const mailbox = new Map(emails.map((email) => [email.id, email]))
  const offTopic = new Set(offTopicIn(ctx))
  const said = pieces.flatMap((piece): PendingCommitment[] => {
    if (!piece.commitments?.length || offTopic.has(piece)) return []
    const email = piece.kind === 'email' ? mailbox.get(piece.id) : undefined
    const promises = (email ?? piece).commitments!.filter(isPromise)
    return promises.map((promise) => ({
      piece,
      ...asItStands(ctx, promise, open),
      ...(email && { emailId: email.id }),
    }))
  })
  // The user's answer to either holds.
  const again = new Set(saidTwice(said).map(([fetched, dragged]) => (isAnswered(ctx, fetched) ? dragged : fetched)))
  return said.filter((promise) => !again.has(promise))
}

/**
 * What both copies of a mail promise: one that was dragged into the folder comes again once its mailbox is linked. Two that the
 * mailbox brought are two, since platforms send several in one second.
 */
export function saidTwice<Promised extends Pick<PendingCommitment, 'piece' | 'commitment'>>(
  said: readonly Promised[],
): [fetched: Promised, dragged: Promised][] {
  const inMails = said.filter(({ piece }) => piece.kind === 'email')
  const mails = Map.groupBy(inMails, ({ piece: { date, author, title } }) => [date, author, title].join('\n'))
  const pairs: [Promised, Promised][] = []
  for (const promises of mails.values()) {
    if (promises.length < 2) continue
    const isFetched = ({ piece }: Promised): boolean => liesWithMail(piece.href ?? '')
    const fetched = new Set(promises.filter(isFetched))
    const dragged = new Set(promises.filter((promise) => !isFetched(promise)))
    for (const isSame of [isSamePromise, isSameLine]) {
      for (const one of fetched) {
        const other = [...dragged].find(({ commitment }) => isSame(one.commitment, commitment))
        if (!other) continue
        pairs.push([one, other])
        fetched.delete(one)
        dragged.delete(other)
      }
    }
  }
  return pairs
}

/** Whether a model read both out of the same words. The register may have moved on in between. */
function isSameLine(one: Commitment, other: Commitment): boolean {
  const line = normalize(one.citation ?? '')
  return line !== '' && line === normalize(other.citation ?? '') && one.deadline === other.deadline
}

/** What was read as something new gives an action its new day, once that is open in the same words. */
function asItStands(
  ctx: PromisesContext,
  commitment: Commitment,
  open: readonly ActionView[],
): Pick<PendingCommitment, 'commitment' | 'asRead'> {
  if (commitment.disposition !== 'new-action') return { commitment }
  const action = lineSaidAgain(commitment, open, (line) => companyOfAction(ctx, line))
  if (!action) return { commitment }
  return {
    commitment: { ...commitment, disposition: 'postpone-deadline', actionRef: action.ref },
    asRead: commitment,
  }
}

function isAnswered(
  { emails, processed }: PromisesContext,
  { piece, commitment, emailId }: PendingCommitment,
): boolean {
  if (commitment.processed) return true
  if (emailId) return emails.find(({ id }) => id === emailId)!.status !== 'to-sort'
  return !!piece.commitmentsProcessed || processed.has(piece.id)
}

/** Whether the register could still take it. */
function asksOf(
  action: ActionView | undefined,
  promise: PendingCommitment,
  { today, reports }: PromisesContext,
): boolean {
  const { disposition, deadline } = promise.commitment
  if (action?.status !== 'open') return false
  if (disposition === 'close-action') return true
  if (!deadline || deadline < today) return false
  const since = saidAt(promise)
  return !hadDaySince(action, deadline, since, reports) && !meetingSetDay(action, since, reports)
}

/** Whether the same firm has since said something else of the same action. */
function replaces(ctx: PromisesContext, other: PendingCommitment, promise: PendingCommitment): boolean {
  const { disposition, deadline } = other.commitment
  if (disposition === 'new-action' || (disposition === 'postpone-deadline' && !deadline)) return false
  return isLater(saidAt(other), saidAt(promise)) && isSameFirm(ctx, other, promise)
}

function isSameFirm(ctx: PromisesContext, one: PendingCommitment, other: PendingCommitment): boolean {
  const author = one.piece.kind === 'email' && one.piece.author
  if (author && author === other.piece.author) return true
  return firmOf(ctx, one) === firmOf(ctx, other)
}

function firmOf(ctx: PromisesContext, { commitment }: PendingCommitment): string {
  return nameKey(companyOfAction(ctx, commitment))
}

export function saidAt({ piece, commitment }: PendingCommitment): IsoDay | Moment {
  return commitment.saidAt ?? piece.date
}

type Said = Pick<Commitment, 'disposition' | 'actionRef' | 'description'>

/** Whether two are one promise: of the same action, be it for another day; or of something new, in whatever words. */
export function isSamePromise(one: Said, other: Said): boolean {
  if (one.disposition !== other.disposition) return false
  if (one.disposition !== 'new-action') return one.actionRef === other.actionRef
  return one.description === other.description || sayTheSame(one.description, other.description)
}

/**
 * Those of a piece's promises that a proposal came of. A model may have worded it anew, and the register may have opened
 * since what was promised as something new.
 */
export function promisesBehind(
  proposal: ProposalContent,
  commitments: readonly Commitment[],
  register: readonly ActionEntry[] = [],
): Commitment[] {
  const asked = askedBy(proposal)
  if (!asked) return []
  const moved = register.filter(({ ref }) => proposal.kind === 'postpone' && proposal.ref === ref)
  const isOpenBy = (said: Commitment) => said.disposition === 'new-action' && !!lineSaidAgain(said, moved, () => '')
  const same = commitments.filter((commitment) => isSamePromise(commitment, asked) || isOpenBy(commitment))
  if (proposal.kind !== 'create') return same
  const { description: words } = proposal
  const alike = ({ description }: Commitment) =>
    description === words ? Infinity : coverage(words, description) / terms(description).length
  const [best] = same.toSorted((a, b) => alike(b) - alike(a))
  return same.filter(({ description }) => description === best?.description)
}

function askedBy(proposal: ProposalContent): Said | undefined {
  if (proposal.kind === 'create') return { disposition: 'new-action', description: proposal.description }
  if (proposal.kind !== 'postpone' && proposal.kind !== 'close') return undefined
  const disposition = proposal.kind === 'close' ? 'close-action' : 'postpone-deadline'
  return { disposition, actionRef: proposal.ref, description: '' }
}
