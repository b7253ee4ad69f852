// What people promised in writing or on site, and what the register doesn't know yet.

import type { Piece } from '../siteRecords.ts'
import { comparable } from '../search/withoutAccents.ts'
import type { CommitmentSource } from '../wording/worksheets.ts'
import type { InlineRun, WorksheetBlock, WorksheetContext } from '../worksheetRecords.ts'
import type { Dossier } from './indexDossier.ts'
import { bestSentence, isRegisterWorkbook } from './quotedPassages.ts'
import type { PendingCommitment } from '../register/pendingCommitments.ts'
import type { Rewrite } from './worksheetBuilder.ts'

/** Cites the sentence that a commitment was read in. */
export function citeCommitment(builder: Rewrite, pending: PendingCommitment): number {
  return builder.cite(pending.piece, passageOf(pending))
}

/** A description may be in another language than its piece. What a model quoted helps to find the piece's own words. */
export function passageOf({ piece, commitment: { description, citation = '' } }: PendingCommitment): string {
  return bestSentence(piece, `${description} ${citation}`)
}

export function sourceOf(piece: Piece): CommitmentSource {
  return piece.kind === 'email' ? 'email' : 'visit'
}

/** Who wrote a piece; what it is called, where nobody stands behind it. */
export function writerOf({ author, file, title }: Piece): string {
  return author || file || title
}

/** The pending commitments, one line each, or why there is none; then whether some pieces are still unread. */
export function commitmentBlocks(
  dossier: Dossier,
  lineOf: (pending: PendingCommitment) => InlineRun[],
): WorksheetBlock[] {
  const { pending } = dossier
  const block: WorksheetBlock =
    pending.length > 0 ? { kind: 'list', items: pending.map(lineOf) } : noCommitments(dossier)
  return [block, ...partialCommitments(dossier)]
}

/** The written commitments as a meeting hears them: the action that they answer, who promised, and what. */
export function receivedCommitments(dossier: Dossier, builder: Rewrite): WorksheetBlock[] {
  return commitmentBlocks(dossier, (pending) => heard(dossier, builder, pending))
}

/** What the coordinator's own lists say to be done, and the register doesn't yet. */
export function listedAsDone(dossier: Dossier, builder: Rewrite): InlineRun[][] {
  const listed = dossier.pending.filter(({ piece }) => isRegisterWorkbook(piece))
  return listed.map((pending) => heard(dossier, builder, pending))
}

function heard(dossier: Dossier, builder: Rewrite, pending: PendingCommitment): InlineRun[] {
  const { actionRef, owner, description } = pending.commitment
  const writer = writerOf(pending.piece)
  const isTheirs = comparable(writer).includes(comparable(owner))
  return [
    ...(actionRef ? [{ ref: actionRef }, ' — '] : []),
    `${dossier.words.register.ownerSays(owner, description)}${isTheirs ? '' : ` (${writer})`}`,
    { cite: citeCommitment(builder, pending) },
  ]
}

export function noCommitments(dossier: Dossier): WorksheetBlock {
  const { empty } = dossier.words.commitments
  const { total, read } = commitmentCoverage(dossier)
  if (dossier.pieces.length === 0) return { kind: 'empty', text: empty.noPieces }
  if (total === 0) return { kind: 'empty', text: empty.noneCarry }
  return { kind: 'empty', text: read === 0 ? empty.noResult : empty.nonePending }
}

/** How many pieces can carry commitments, and how many of them were read for some. */
function commitmentCoverage(ctx: Pick<WorksheetContext, 'pieces'>): { total: number; read: number } {
  const readable = ctx.pieces.filter((piece) => piece.kind !== 'worksheet' && piece.kind !== 'reminder')
  return { total: readable.length, read: readable.filter((piece) => piece.commitments).length }
}

function partialCommitments(dossier: Dossier): WorksheetBlock[] {
  const { total, read } = commitmentCoverage(dossier)
  return read > 0 && read < total ? [{ kind: 'empty', text: dossier.words.commitments.partialResult }] : []
}

/** What a comparison with the register could not cover. */
export function coverageCaveat(dossier: Dossier): WorksheetBlock[] {
  const { caveat } = dossier.words.commitments
  const { total, read } = commitmentCoverage(dossier)
  if (read === total) return []
  return [{ kind: 'empty', text: read === 0 ? caveat.noResult : caveat.partial }]
}
