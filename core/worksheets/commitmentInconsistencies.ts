// Where a commitment contradicts the register: another date, or an action declared done that is still open.

import { proseDate } from '../dates.ts'
import type { ActionView, Commitment, IsoDay } from '../siteRecords.ts'
import type { InlineRun, JudgedFacts } from '../worksheetRecords.ts'
import { citeCommitment, sourceOf } from './citeCommitments.ts'
import { action, type Dossier, piecesNaming } from './indexDossier.ts'
import { bestSentence, isEvidence, type PieceQuote } from './quotedPassages.ts'
import type { PendingCommitment } from '../register/pendingCommitments.ts'
import { delay, dueDate } from './actionInWorksheet.ts'
import type { Rewrite } from './worksheetBuilder.ts'

/** One line for each gap, of all actions or of those named. */
export function commitmentGaps(
  dossier: Dossier,
  builder: Rewrite,
  refs?: readonly string[],
  facts?: JudgedFacts,
): InlineRun[][] {
  // Each pending commitment gives at most one line, because its single disposition makes it either
  // a new date or a closing.
  return dossier.pending.flatMap((pending) => {
    const target = action(dossier, pending.commitment.actionRef)
    // Leaving refs out means all actions, whereas an empty list means none.
    if (!target || pending.commitment.isGone || (refs && !refs.includes(target.ref))) return []
    const cite = { cite: citeCommitment(builder, pending) }
    const committed = otherDeadline(pending.commitment, target)
    if (committed) return [dateGap(dossier, builder, pending, target, committed, cite, facts)]
    return declaresDone(pending.commitment, target) ? [doneGap(dossier, builder, target, cite)] : []
  })
}

/** The date that a commitment gives, when the register has another one or none. */
function otherDeadline({ disposition, deadline }: Commitment, target: ActionView): IsoDay | undefined {
  // With 2025-03-20 in the register and 2025-03-27 promised, this returns the 27th. Equal dates
  // give undefined, and so does a postponement without a date.
  return disposition === 'postpone-deadline' && deadline !== target.deadline ? deadline : undefined
}

/** What a list merely no longer has, nobody has called done. */
function declaresDone({ disposition, isGone }: Commitment, target: ActionView): boolean {
  // The isGone test matters to gapSentence, which doesn't filter such commitments beforehand as
  // commitmentGaps does. An action already closed agrees with the declaration, so there is no gap.
  return disposition === 'close-action' && !isGone && target.status === 'open'
}

/**
 * Builds the line in up to three steps: the two dates, then what a schedule says, then the open
 * action for updating that schedule. The last step is reached only when a schedule speaks of the
 * action.
 */
function dateGap(
  dossier: Dossier,
  builder: Rewrite,
  { piece }: PendingCommitment,
  target: ActionView,
  committed: IsoDay,
  cite: InlineRun,
  facts?: JudgedFacts,
): InlineRun[] {
  const words = dossier.words.sheet.gaps
  const registerDate = dueDate(dossier, target.deadline)
  const line: InlineRun[] = [
    { ref: target.ref },
    words.dateMismatch(registerDate, sourceOf(piece), proseDate(committed, dossier.language)),
    cite,
  ]
  const schedule = scheduleSays(dossier, target)
  if (!schedule) return line

  // The sentence shown is also the passage cited, so a reader finds the same words in the piece.
  line.push(words.scheduleSays(schedule.sentence), { cite: builder.cite(schedule.piece, schedule.sentence) })
  // The reference may be null or absent, and both become undefined for the lookup. Once that
  // action is closed, nothing more is said of it.
  const update = action(dossier, facts?.scheduleUpdateRef ?? undefined)
  if (update?.status === 'open') {
    line.push(words.scheduleToUpdate, { ref: update.ref }, ` (${delay(dossier, update)})`)
  }
  return line
}

/** What the first schedule that names an action says of it. */
export function scheduleSays(dossier: Dossier, { ref, description }: ActionView): PieceQuote | undefined {
  // The order of the dossier's pieces decides which schedule is used. One that names the action
  // but yields no sentence is passed over, and the search goes on.
  for (const piece of dossier.pieces) {
    if (piece.kind !== 'schedule' || !piece.refs.includes(ref) || !isEvidence(piece)) continue
    const sentence = bestSentence(piece, description, ref)
    if (sentence) return { piece, sentence }
  }
  return undefined
}

function doneGap(dossier: Dossier, builder: Rewrite, target: ActionView, cite: InlineRun): InlineRun[] {
  const words = dossier.words.sheet.gaps
  const line: InlineRun[] = [{ ref: target.ref }, words.declaredDone(delay(dossier, target)), cite]
  // The first plan, pv or doe piece that names the action and counts as evidence is enough.
  // Without one, the line simply ends after the declaration.
  const evidence = piecesNaming(dossier, target.ref).find(
    (piece) => ['plan', 'pv', 'doe'].includes(piece.kind) && isEvidence(piece),
  )
  if (evidence) {
    // A piece's date may carry a time, so only its first ten characters, the day, are put into
    // words.
    const day = proseDate(evidence.date.slice(0, 10), dossier.language)
    line.push(words.evidenceOnFile(evidence.ref, day), { cite: builder.cite(evidence) })
  }
  return line
}

/** The gap about one action as a sentence of an answer. */
export function gapSentence(dossier: Dossier, builder: Rewrite, about: ActionView): InlineRun[] | undefined {
  const words = dossier.words.sheet.answer
  // The first gap found ends the search. A commitment about this action that agrees with the
  // register does not, so a later one can still supply the sentence.
  for (const pending of dossier.pending) {
    const { piece, commitment } = pending
    if (commitment.actionRef !== about.ref) continue
    const cite = { cite: citeCommitment(builder, pending) }
    const committed = otherDeadline(commitment, about)
    if (committed) {
      const { before, after, proposal } = words.dateGap(sourceOf(piece), dueDate(dossier, about.deadline))
      return [before, { strong: proseDate(committed, dossier.language) }, after, cite, proposal]
    }
    // Reached only when no other date was promised. Both cases return the citation between the
    // statement and the proposal, so that it follows what it supports.
    if (declaresDone(commitment, about)) {
      const { sentence, proposal } = words.doneGap(sourceOf(piece))
      return [sentence, cite, proposal]
    }
  }
  return undefined
}
