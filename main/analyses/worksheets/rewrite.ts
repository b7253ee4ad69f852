import { refuse } from '../../../core/failures.ts'
import type { WorkflowId, Worksheet, WorksheetContext } from '../../../core/worksheetRecords.ts'
import type { Transport } from '../../models/transport.ts'
import { parseAnswer, type Usage } from '../answers.ts'
import type { Judge } from '../judges.ts'
import { checkCitations } from './citationChecks.ts'
import { improveDraft } from './improvement.ts'
import { prepareRewrite } from './prompt.ts'
import { WORKSHEET_RESPONSE_SCHEMA } from './schema.ts'

export const WORKSHEET_OPTIONS = {
  name: 'FeuilleDeTravail',
  schema: WORKSHEET_RESPONSE_SCHEMA,
  timeoutMs: 60_000,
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
  const improved = judge ? await improveDraft(ctx, question, draft, judge, chosen, usage) : draft
  const answer = await transport.complete(prepareRewrite(ctx, question, improved), { ...WORKSHEET_OPTIONS, ...usage })
  // Its validator takes longer to load than all the rest, and the first request should not wait for that.
  const { hidesLateActions, repairWorksheet } = await import('./repair.ts')
  const repaired = repairWorksheet(parseAnswer(answer, 'worksheet_unrepairable'), ctx, improved, transport.id)
  if (!repaired) refuse('worksheet_unrepairable')
  const isStandard = draft.workflowChosen || draft.origin === 'scheduled'
  if (isStandard && hidesLateActions(repaired, draft, ctx)) refuse('worksheet_incomplete')
  return judge ? checkCitations(repaired, ctx, judge, usage) : repaired
}
