import type { Commitment, Piece } from '../../../core/siteRecords.ts'
import { isSameFirmName } from '../../../core/register/firmNames.ts'
import { fateOf } from '../../../core/register/correctedNotes.ts'
import { isSamePromise } from '../../../core/register/pendingCommitments.ts'
import { normalize } from '../../../core/search/withoutAccents.ts'
import type { DeskState } from '../state.ts'

// Which promises a piece holds once something was found in it, or its text has changed.

/**
 * A piece with what was found in it, beside what it holds and still says. `before` is the text that was searched last.
 * Part of a write.
 */
export function withFound(
  state: DeskState,
  piece: Piece,
  found: readonly Commitment[],
  before = piece.text,
): Piece & { commitments: Commitment[] } {
  const { text, commitments: said = [] } = piece
  const commitments = said.filter(
    (known) => !isTakenBack(known, before, text) && !found.some((now) => isGivenAnotherDay(known, now, before, text)),
  )
  const added = found.filter((commitment) => !commitments.some((known) => isReadAgain(known, commitment, before, text)))
  if (added.length === 0) return { ...piece, commitments }
  return {
    ...piece,
    commitments: [...eachAnswered(state, { ...piece, commitments }), ...added],
    commitmentsProcessed: false,
  }
}

/** Whether a promise that nobody has answered yet was given another day, and the line that it was read in is gone. */
function isGivenAnotherDay(known: Commitment, now: Commitment, before: string, text: string): boolean {
  return (
    !known.processed &&
    now.deadline !== undefined &&
    known.deadline !== now.deadline &&
    isSamePromise(known, now) &&
    isSameFirmName(known.owner, now.owner) &&
    fateOf(known.citation, before, text) !== 'stands'
  )
}

/** Whether a model only found anew what the piece holds. What stands in two lines was said twice. */
function isReadAgain(known: Commitment, found: Commitment, before: string, text: string): boolean {
  const [line, citation] = [known.citation ?? '', found.citation ?? ''].map(normalize)
  if (known.deadline !== found.deadline || known.disposition !== found.disposition) return false
  if (line && line === citation) return true
  const isOther = line && citation && known.description !== found.description && fateOf(line, before, text) === 'stands'
  return isSamePromise(known, found) && !isOther
}

/** A promise that nobody answered goes with its line. */
export function isTakenBack({ processed, citation }: Commitment, before: string, text: string): boolean {
  return !processed && fateOf(citation, before, text) === 'corrected'
}

/**
 * What a piece holds, each with its own answer. Earlier versions marked a piece whole once it was dealt with: that spoke of
 * what was known then. Part of a write.
 */
export function eachAnswered(state: DeskState, { id, commitments = [], commitmentsProcessed }: Piece): Commitment[] {
  if (!commitmentsProcessed && !state.commitmentsProcessed.includes(id)) return commitments
  state.commitmentsProcessed = state.commitmentsProcessed.filter((entry) => entry !== id)
  return commitments.map((commitment) => ({ ...commitment, processed: true }))
}
