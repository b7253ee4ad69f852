import { foldPiece } from '../search/searchablePieces.ts'
import { resolveWorkflow } from './questionKeywords.ts'
import type { WorkflowId, WorksheetContext } from '../worksheetRecords.ts'
import { passageOf } from './citeCommitments.ts'
import { normalizeQuestion } from './questionLength.ts'
import { openDossier } from './indexDossier.ts'
import { scheduleSays } from './commitmentInconsistencies.ts'
import { actionsToRemind } from './dueReminders.ts'
import { folderSays } from './quotedPassages.ts'
import { MOST_HITS, searchDossier } from './answerQuestion.ts'

const QUOTING_ACTIONS: readonly WorkflowId[] = ['delta', 'prepare', 'outstanding', 'reminders']

/**
 * Looks up, one at each step, what the answer to a question will search and quote; without one, what any answer may quote.
 * It is remembered, and on a large site finding it is nearly all the time that a worksheet takes.
 */
export function* quoteAhead(ctx: WorksheetContext, question?: string, chosen?: WorkflowId): Generator<unknown> {
  const workflow = chosen ?? (question === undefined ? undefined : resolveWorkflow(question))
  const dossier = openDossier(ctx)
  yield dossier
  if (workflow === 'compare') return
  for (const pending of dossier.pending) {
    yield passageOf(pending)
    const target = dossier.actionByRef.get(pending.commitment.actionRef ?? '')
    if (target) yield scheduleSays(dossier, target)
  }
  if (!workflow || QUOTING_ACTIONS.includes(workflow)) {
    for (const action of dossier.openActions) yield folderSays(dossier, action)
  }
  if (workflow === 'inconsistencies') for (const action of actionsToRemind(dossier)) yield folderSays(dossier, action)
  if (workflow !== 'question' || !question) return
  for (const piece of [...ctx.pieces, ...(ctx.offTopic ?? [])]) yield foldPiece(piece)
  const found = searchDossier(dossier, normalizeQuestion(question))
  yield found
  for (const hit of found.slice(0, MOST_HITS)) yield hit.excerpt
}
