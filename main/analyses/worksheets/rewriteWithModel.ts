import { refuse } from '../../../core/failureCodes.ts'
import { REVIEW_MS } from '../../../core/models/modelTimeLimits.ts'
import type { WorkflowId, Worksheet, WorksheetContext } from '../../../core/worksheetRecords.ts'
import type { Transport } from '../../models/askProvider.ts'
import { tokensOf } from '../../models/wire/providerMessages.ts'
import { parseAnswer, type Usage } from '../answerSchema.ts'
import type { Judge } from '../judges.ts'
import { checkCitations } from './citationChecks.ts'
import { hidesLateActions } from './hiddenLateActions.ts'
import { promisesCutIn } from './longPromises.ts'
import { asksForAllLate } from './questionScope.ts'
import { improveDraft } from './recomposeWithFacts.ts'
import { prepareRewrite } from './worksheetPrompt.ts'
import { asAnswer, WORKSHEET_RESPONSE_SCHEMA } from './worksheetSchema.ts'

const WORKSHEET_OPTIONS = {
  name: 'FeuilleDeTravail',
  schema: WORKSHEET_RESPONSE_SCHEMA,
  timeoutMs: REVIEW_MS,
  maxTokens: 16_000,
}

/** A draft in a model's words. With a judge its facts are judged before, and its citations checked after. */
export async function rewriteWithModel(
  ctx: WorksheetContext,
  question: string,
  draft: Worksheet,
  transport: Pick<Transport, 'id' | 'complete'>,
  usage: Usage,
  { judge, chosen }: { judge?: Judge; chosen?: WorkflowId } = {},
): Promise<Worksheet> {
  const { cut, restore } = promisesCutIn(ctx)
  if (!isWritable(cut(draft))) refuse('worksheet_too_long')
  const judged = judge ? await improveDraft(ctx, question, draft, judge, chosen, usage) : draft
  const improved = isWritable(cut(judged)) ? judged : draft
  const answer = await transport.complete(prepareRewrite(ctx, question, cut(improved)), {
    ...WORKSHEET_OPTIONS,
    ...usage,
  })
  // Its validator takes longer to load than all the rest, and the first request should not wait for that.
  const { repairWorksheet } = await import('./repairWorksheet.ts')
  const repaired = repairWorksheet(restore(parseAnswer(answer, 'worksheet_unrepairable')), ctx, improved, transport.id)
  if (!repaired) refuse('worksheet_unrepairable')
  const isStandard = draft.workflowChosen || draft.origin === 'scheduled'
  const isForAll = isStandard || asksForAllLate(draft, ctx, improved.workflow)
  if (isForAll && hidesLateActions(repaired, draft, ctx)) refuse('worksheet_incomplete')
  return judge ? checkCitations(repaired, ctx, judge, usage) : repaired
}

/** Whether a model can give a draft back whole. Else its answer would be cut, and paid for. */
function isWritable(draft: Worksheet): boolean {
  return tokensOf(JSON.stringify(asAnswer(draft))) <= WORKSHEET_OPTIONS.maxTokens
}
