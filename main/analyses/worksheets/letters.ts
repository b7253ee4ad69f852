import type { ActionView, Stakeholder } from '../../../core/records.ts'
import { delaysOf } from '../../../core/register/register.ts'
import { normalize } from '../../../core/search/search.ts'
import { statementOf } from '../../../core/search/ownWords.ts'
import { passages } from '../../../core/search/sentences.ts'
import type { WorksheetContext } from '../../../core/worksheetRecords.ts'
import { mayBeTheirWords } from '../../../core/worksheets/discretion.ts'
import { saysSomething } from './excerpts.ts'

// Whether a letter that a model wrote may stand. It leaves under the user's name, and its reader knows the facts.

const PUT_OFF = /\b(?:report(?:ee?|ees)|repouss\w+|decale\w*|differee?s?|postponed|put off|pushed back|delayed)\b/g

/** It calls nothing postponed that was not, and holds up no sentence to its reader that they wrote themselves. */
export function isTrueTo(
  ctx: WorksheetContext,
  body: string,
  reader: Stakeholder,
  actions: readonly ActionView[],
): boolean {
  const letter = actions.reduce((text, { description }) => text.replaceAll(normalize(description), ''), normalize(body))
  const putOff = actions.filter((action) => delaysOf(action).length > 0)
  if ((letter.match(PUT_OFF) ?? []).length > putOff.length) return false
  return !ctx.pieces.some(
    (piece) =>
      mayBeTheirWords(reader, ctx, piece) &&
      passages(statementOf(piece))
        .map(normalize)
        .some((sentence) => saysSomething(sentence) && letter.includes(sentence)),
  )
}
