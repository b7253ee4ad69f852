import { isOwnWriting } from '../../../core/search/dropQuotesAndSignatures.ts'
import type { Piece } from '../../../core/siteRecords.ts'
import type { Worksheet, WorksheetContext } from '../../../core/worksheetRecords.ts'
import { searchDossier } from '../../../core/worksheets/answerQuestion.ts'

const MAX_PIECES = 60
/** On a large site a question's words stand in hundreds, and the newest mails have to be read, too. */
const MAX_FOUND = 40

/** What a model reads of the dossier for one draft: what that cites, what a free question finds, then the newest pieces. */
export function piecesShown(ctx: Pick<WorksheetContext, 'pieces'>, draft: Worksheet): Piece[] {
  const ids = new Set(draft.citations.map(({ pieceId }) => pieceId))
  const cited = ctx.pieces.filter(({ id }) => ids.has(id))
  const hits = isFreeQuestion(draft) ? searchDossier(ctx, draft.question).slice(0, MAX_FOUND) : []
  const found = hits.map(({ item }) => item)
  const newest = ctx.pieces.filter((piece) => !isOwnWriting(piece))
  return [...new Set([...cited, ...found, ...newest])].slice(0, MAX_PIECES)
}

/** The standard questions ask about the register, and the words of one would match anywhere. */
export function isFreeQuestion({ workflow }: Pick<Worksheet, 'workflow'>): boolean {
  return workflow === 'question'
}
