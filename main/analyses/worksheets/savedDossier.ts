import type { ReviewContext } from '../../../bridge/records.ts'
import type { WorksheetContext } from '../../../core/worksheetRecords.ts'
import { SavedLists } from '../../app/savedLists.ts'

/** After so long without a question, the texts of the site are let go. */
const KEEP_MS = 10 * 60_000

let saved: SavedLists | undefined
let forgetting: NodeJS.Timeout | undefined

/** The context that the window sent, with the lists that it left out as they are saved. */
export function wholeContext(ctx: ReviewContext, database: string): WorksheetContext {
  const { pieces, reports } = ctx
  if (pieces && reports) return { ...ctx, pieces, reports }
  if (saved?.path !== database) saved = new SavedLists(database)
  clearTimeout(forgetting)
  forgetting = setTimeout(() => (saved = undefined), KEEP_MS).unref()
  const lists = saved.read(ctx.site.id, ['pieces', 'reports'])
  return { ...ctx, pieces: pieces ?? lists.pieces, reports: reports ?? lists.reports }
}
