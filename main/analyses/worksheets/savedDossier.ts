import type { ReviewContext } from '../../../bridge/bridgeRecords.ts'
import { withoutOffTopic } from '../../../core/offTopicMails.ts'
import { deriveActionView } from '../../../core/register/lateOrDueSoon.ts'
import type { WorksheetContext } from '../../../core/worksheetRecords.ts'
import { SavedLists } from '../../app/readStoredRecords.ts'

/** After so long without a question, the texts of the site are let go. */
const KEEP_MS = 10 * 60_000

let saved: SavedLists | undefined
let forgetting: NodeJS.Timeout | undefined

/** The context that the window sent, with the lists that it left out as they are saved. */
export function wholeContext(ctx: ReviewContext, database: string): WorksheetContext {
  const { pieces, reports, register, emails, today } = ctx
  if (pieces && reports && register && emails) return withoutOffTopic({ ...ctx, pieces, reports, register, emails })
  const { actions, ...lists } = savedLists(ctx.site.id, database)
  return withoutOffTopic({ ...lists, register: actions.map((action) => deriveActionView(action, today)), ...ctx })
}

export function readAhead(siteId: string, database: string): void {
  try {
    savedLists(siteId, database)
  } catch {
    // The site may not be saved yet. A review that needs it tells what is wrong.
  }
}

function savedLists(siteId: string, database: string) {
  if (saved?.path !== database) saved = new SavedLists(database)
  clearTimeout(forgetting)
  forgetting = setTimeout(() => (saved = undefined), KEEP_MS).unref()
  return saved.read(siteId, ['pieces', 'reports', 'actions', 'emails'])
}
