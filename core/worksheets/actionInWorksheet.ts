import { proseDate } from '../dates.ts'
import type { ActionView, IsoDay } from '../siteRecords.ts'
import { delaysOf } from '../register/postponedActions.ts'
import { tradeLabel } from '../register/trades.ts'
import type { InlineRun } from '../worksheetRecords.ts'
import type { Dossier } from './indexDossier.ts'
import { folderSays } from './quotedPassages.ts'
import type { Rewrite } from './worksheetBuilder.ts'

/** The line of an action, with what the dossier says of it unless told otherwise. */
export function actionRow(dossier: Dossier, builder: Rewrite, action: ActionView, withFolder = true): InlineRun[] {
  const { register } = dossier.words
  const times = delaysOf(action).length
  const row: InlineRun[] = [
    { ref: action.ref },
    ` — ${action.description} · `,
    { em: action.owner },
    register.rowTail(tradeLabel(action.tradeCode), dateOrNull(dossier, action.deadline), delay(dossier, action)),
  ]
  if (times > 0) row.push(register.postponedTimes(times))
  const quote = withFolder && folderSays(dossier, action)
  if (quote) row.push(register.folderSays(quote.sentence), { cite: builder.cite(quote.piece, quote.sentence) })
  return row
}

/** When an action is due, in words: "en retard de 5 j". */
export function delay(dossier: Dossier, action: ActionView): string {
  return dossier.words.register.dueStatus(action)
}

/** A deadline in running text, or the word for an undated action. */
export function dueDate(dossier: Dossier, deadline: IsoDay | undefined): string {
  return deadline ? proseDate(deadline, dossier.language) : dossier.words.register.noDeadline
}

/** A deadline for a line that says nothing of the date of an undated action. */
export function dateOrNull(dossier: Dossier, deadline: IsoDay | undefined): string | null {
  return deadline ? proseDate(deadline, dossier.language) : null
}
