// Which promises, read in mails and on site, still wait for the user. Sheets, letters, the inbox and the numbers on the
// rail all ask here, so that what is settled in one of them is settled in all.

import type { ActionEntry, ActionView, Commitment, IsoDay, Moment, Piece, Report } from '../records.ts'
import { coverage, OFF_TOPIC, terms } from '../search/search.ts'
import type { ProposalContent, WorksheetContext } from '../worksheetRecords.ts'
import { firmInCharge, nameKey } from './people.ts'
import { dayAfter } from './register.ts'

export interface PendingCommitment {
  piece: Piece
  commitment: Commitment
  /** The mailbox e-mail that it came from. */
  emailId?: string
}

/** What the rule reads of a site. */
export type PromisesContext = Pick<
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
    const { commitment, piece, emailId } = promise
    const { actionRef, disposition } = commitment
    const waits =
      !isAnswered(ctx, promise) &&
      (disposition === 'new-action' ||
        (asksOf(actions.get(actionRef ?? ''), promise, ctx) &&
          !aboutAction.get(actionRef)?.some((other) => replaces(ctx, other, promise))))
    return waits ? [{ piece, commitment, ...(emailId && { emailId }) }] : []
  })
}

/** All that was promised about this site, answered or not. */
function promisesOf({ pieces, emails }: PromisesContext): PendingCommitment[] {
  const mailbox = new Map(emails.map((email) => [email.id, email]))
  return pieces.flatMap((piece): PendingCommitment[] => {
    if (!piece.commitments?.length || (piece.aboutSite ?? 1) < OFF_TOPIC) return []
    const email = piece.kind === 'email' ? mailbox.get(piece.id) : undefined
    const promises = (email ?? piece).commitments!.filter(isPromise)
    return promises.map((commitment) => ({ piece, commitment, ...(email && { emailId: email.id }) }))
  })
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
  return !daysSince(action, since, reports).includes(deadline) && !meetingSetDay(action, since, reports)
}

/** The days that the register has given an action since a moment, today's included. */
function daysSince(action: ActionEntry, since: IsoDay | Moment, reports: readonly Report[]): (IsoDay | undefined)[] {
  const moved = action.postponements.filter(({ at, report, afterReport }) =>
    isLater(at ?? (afterReport ? undefined : dayOf(report, reports)), since),
  )
  return [action.deadline, ...moved.map(({ previousDeadline }) => previousDeadline)]
}

/** Whether a meeting has set the action's day since, be it to the one that it had. */
function meetingSetDay(action: ActionEntry, since: IsoDay | Moment, reports: readonly Report[]): boolean {
  const moves = action.postponements.filter(
    ({ previousDeadline, afterReport }, i) => !afterReport && dayAfter(action, i) !== previousDeadline,
  )
  const meetings = [...moves.map(({ report }) => report), action.dayNamedInReport]
  return meetings.some((number) => isLater(dayOf(number, reports), since))
}

function dayOf(number: number | undefined, reports: readonly Report[]): IsoDay | undefined {
  return reports.find((report) => report.number === number && report.status !== 'draft')?.date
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
  const firm = ({ commitment: { owner, tradeCode } }: PendingCommitment) =>
    nameKey(firmInCharge(ctx, owner, tradeCode)?.company ?? owner)
  return firm(one) === firm(other)
}

function saidAt({ piece, commitment }: PendingCommitment): IsoDay | Moment {
  return commitment.saidAt ?? piece.date
}

/** Of two on one day, of which one has no time, neither is later. */
function isLater(one: IsoDay | Moment | undefined, other: IsoDay | Moment): boolean {
  if (!one) return false
  const length = Math.min(one.length, other.length)
  return one.slice(0, length) > other.slice(0, length)
}

/** The share of its words that a model's new action has in common with the promise that it rewords, at least. */
const REWORDED = 0.6

/** Whether one description says another one in other words. */
export function isReworded(description: string, other: string): boolean {
  return likeness(description, other) >= REWORDED
}

function likeness(description: string, other: string): number {
  return coverage(description, other) / terms(description).length
}

/** Those of a piece's promises that a proposal came of. */
export function promisesBehind(proposal: ProposalContent, commitments: readonly Commitment[]): Commitment[] {
  if (proposal.kind === 'postpone' || proposal.kind === 'close') {
    const asked = proposal.kind === 'close' ? 'close-action' : 'postpone-deadline'
    return commitments.filter(({ disposition, actionRef }) => disposition === asked && actionRef === proposal.ref)
  }
  if (proposal.kind !== 'create') return []
  const promised = commitments.filter(({ disposition }) => disposition === 'new-action')
  const same = promised.filter(({ description }) => description === proposal.description)
  if (same.length > 0) return same
  const alike = ({ description }: Commitment) => likeness(proposal.description, description)
  return promised
    .filter(({ description }) => isReworded(proposal.description, description))
    .toSorted((a, b) => alike(b) - alike(a))
    .slice(0, 1)
}
