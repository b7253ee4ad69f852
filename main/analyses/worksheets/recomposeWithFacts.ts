import { refsIn } from '../../../core/search/findReferences.ts'
import type { JudgedFacts, WorkflowId, Worksheet, WorksheetContext } from '../../../core/worksheetRecords.ts'
import { compose } from '../../../core/worksheets/composeWorksheet.ts'
import { searchDossier } from '../../../core/worksheets/answerQuestion.ts'
import type { Usage } from '../answerSchema.ts'
import { ask, type Judge, JUDGE_TIMEOUT_MS, type JudgeOptions } from '../judges.ts'
import { openActions } from '../judgments/judgmentQuestions.ts'
import { intentJudgment, readIntent, readRerank, rerankJudgment } from '../judgments/questionJudgments.ts'
import { hasFacts, judgeFacts } from './judgeFacts.ts'

// Before a model writes, it judges: it decides the facts that take reading, and the rules write the draft again with them.

/** The search hits among which the judge picks the one that answers. */
const SHORTLIST = 10

/** These say how much was compared, so their text changes even where nothing was found. */
const READ_CHANGES_TEXT: readonly WorkflowId[] = ['inconsistencies', 'prepare']

/** The draft itself when nothing was learnt. A judgment that fails only leaves its own step without effect. */
export async function improveDraft(
  ctx: WorksheetContext,
  question: string,
  draft: Worksheet,
  judge: Judge,
  chosen: WorkflowId | undefined,
  usage: Usage,
): Promise<Worksheet> {
  const options = { name: 'Jugement', timeoutMs: JUDGE_TIMEOUT_MS, ...usage }
  const intent = chosen ? null : await ask(judge, intentJudgment(question), options).then(readIntent, () => null)
  const workflow = intent?.workflow ?? draft.workflow
  const answering = workflow === 'question' ? await rerank(ctx, question, judge, options) : null

  const judged = await judgeFacts(ctx, workflow, judge, options)
  const counts = hasFacts(judged) || (READ_CHANGES_TEXT.includes(workflow) && !!judged.read)
  const facts: JudgedFacts = {
    ...(answering?.actionRef && { actionRef: answering.actionRef }),
    ...(counts && judged),
  }
  const hints = {
    ...(answering?.best && { preferredPieceId: answering.best }),
    ...(Object.keys(facts).length > 0 && { facts }),
  }
  // It may be older than the judgment on a mail that it cites.
  const offTopic = new Set(ctx.offTopic?.map(({ id }) => id))
  const isFit = workflow === draft.workflow && !draft.citations.some(({ pieceId }) => offTopic.has(pieceId))
  if (isFit && Object.keys(hints).length === 0) return draft

  const { id, ref, createdAt, origin, workflowChosen } = draft
  return {
    ...compose(ctx, question, ref, createdAt.slice(11), workflow, hints),
    id,
    createdAt,
    ...(origin && { origin }),
    ...(workflowChosen && { workflowChosen }),
  }
}

/** Which piece answers a question, and which action it is about. One that names an action needs neither. */
async function rerank(ctx: WorksheetContext, question: string, judge: Judge, options: JudgeOptions) {
  const known = ctx.register.map(({ ref }) => ref)
  if (refsIn(question, known).some((ref) => known.includes(ref))) return null
  const hits = searchDossier(ctx, question).slice(0, SHORTLIST)
  if (hits.length <= 1) return null
  const candidates = hits.map(({ item: { id, ref, kind, title, date }, excerpt }) => {
    return { id, ref, kind, title, date: date.slice(0, 10), excerpt }
  })
  const verdicts = await ask(judge, rerankJudgment(question, candidates, openActions(ctx)), options).catch(() => null)
  return verdicts && readRerank(verdicts, candidates)
}
