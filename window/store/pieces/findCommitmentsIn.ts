import { addDaysIso } from '../../../core/dates.ts'
import { LEAST_PROMISE, MINUTES_DAYS } from '../../../core/register/commitmentSearchLimits.ts'
import { isOwnWriting, ownText } from '../../../core/search/dropQuotesAndSignatures.ts'
import type { Piece } from '../../../core/siteRecords.ts'
import type { Treatment } from '../../../core/models/treatments.ts'
import { bridge } from '../bridge.ts'
import { treatmentPossible } from '../models/modelStatus.ts'
import { modelOf } from '../models/describeConnection.ts'
import type { DeskState } from '../state.ts'

/** The least that a line says which was added to a text: "Rozec : le 12/09". */
const MIN_ADDITION = 12

/** Whether a model should be asked for a piece's commitments: once for each text, and for each addition to it. */
export function wantsCommitments({ settings, today }: Pick<DeskState, 'settings' | 'today'>, piece: Piece): boolean {
  if (!bridge().native || !treatmentPossible(settings, 'commitment_extraction')) return false
  if (isOwnWriting(piece) || piece.inProgress) return false
  if (piece.kind === 'report' && piece.date < addDaysIso(today, -MINUTES_DAYS)) return false
  if (isAskedInVain(settings, 'commitment_extraction', piece)) return false
  if (!piece.commitments) return piece.text.trim().length >= LEAST_PROMISE
  return piece.searchedText !== undefined && unsearchedText(piece).length >= MIN_ADDITION
}

/** What a piece says that no model was asked about. */
export function unsearchedText(piece: Piece): string {
  const text = ownText(piece)
  return piece.searchedText === undefined ? text : additions(piece.searchedText, text)
}

/** The lines that a text did not have before. */
export function additions(before: string, text: string): string {
  const lines = (of: string): string[] => of.split('\n').map((line) => line.trim())
  const known = new Set(['', ...lines(before)])
  return lines(text)
    .filter((line) => !known.has(line))
    .join('\n')
}

/** Whether a treatment's model could do nothing with a piece as it is. Another one may. */
export function isAskedInVain(
  settings: Pick<DeskState['settings'], 'routing'>,
  treatment: Treatment,
  { askedInVain }: Piece,
): boolean {
  return askedInVain !== undefined && askedInVain === modelOf(settings, treatment)
}
