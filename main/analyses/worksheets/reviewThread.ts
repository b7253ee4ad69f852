// The thread in which worksheets are reviewed (runReviews.ts).

import { parentPort } from 'node:worker_threads'
import type { ReviewContext } from '../../../bridge/bridgeRecords.ts'
import type { Worksheet } from '../../../core/worksheetRecords.ts'
import type { CallOptions, ModelMessage, Transport } from '../../models/askProvider.ts'
import type { Judge, JudgeOptions, Judgment, Verdicts } from '../judges.ts'
import { rewriteWithModel } from './rewriteWithModel.ts'
import { readAhead, wholeContext } from './savedDossier.ts'

/**
 * What the thread needs to know of an analysis. Its transport and judge are functions, which a
 * message between threads cannot carry, so only their ids and the calibrated flag come along.
 */
interface ReviewOrder {
  id: number
  database: string
  ctx: ReviewContext
  question: string
  draft: Worksheet
  model: { id: string; judgeId: string; calibrated: boolean }
}

/**
 * The other side tells the two shapes apart by the presence of "messages", so a judgment must have
 * no field of that name.
 */
export type ModelCall = { messages: ModelMessage[]; options: CallOptions } | (Judgment & { options: JudgeOptions })

export type ToThread =
  | ({ type: 'review' } & ReviewOrder)
  | { type: 'prepare'; database: string; siteId: string }
  | { type: 'answer'; id: number; result: unknown }
  | { type: 'refusal'; id: number; code: string }

/**
 * The id is that of the review, not of a call, and goes back unchanged with the answer or refusal.
 */
export type FromThread =
  | { type: 'call'; id: number; call: ModelCall }
  | { type: 'done'; id: number; worksheet: Worksheet }
  | { type: 'failed'; id: number; error: Error }

/** The call that each review waits for; it makes one at a time. */
const calls = new Map<number, PromiseWithResolvers<unknown>>()

parentPort?.on('message', (message: ToThread) => {
  if (message.type === 'prepare') return readAhead(message.siteId, message.database)
  const { id } = message
  if (message.type === 'answer') return calls.get(id)?.resolve(message.result)
  if (message.type === 'refusal') return calls.get(id)?.reject(new Error(message.code))
  run(message).then(
    (worksheet) => post({ type: 'done', id, worksheet }),
    (error: Error) => post({ type: 'failed', id, error }),
  )
})

async function run({ id, database, ctx, question, draft, model }: ReviewOrder): Promise<Worksheet> {
  // The empty usage passed on below is filled in by runReviews.ts, which adds the real one to each
  // call it makes.
  const transport: Pick<Transport, 'id' | 'complete'> = {
    id: model.id,
    complete: (messages, options) => callModel<string>(id, { messages, options }),
  }
  const judge: Judge = {
    id: model.judgeId,
    calibrated: model.calibrated,
    decide: (state, questions, options) => callModel<Verdicts>(id, { state, questions, options }),
  }
  const chosen = draft.workflowChosen && draft.workflow
  return rewriteWithModel(wholeContext(ctx, database), question, draft, transport, {}, { judge, chosen })
}

/**
 * The resolver is stored before the call is posted, under the id of the review. A second call made
 * before the first is answered would replace that resolver and leave the first pending for good.
 * The entry is deleted before the returned promise settles, so the next call's entry is never the
 * one removed.
 */
function callModel<Result>(id: number, call: ModelCall): Promise<Result> {
  const answer = Promise.withResolvers<unknown>()
  calls.set(id, answer)
  post({ type: 'call', id, call })
  return answer.promise.finally(() => calls.delete(id)) as Promise<Result>
}

function post(message: FromThread): void {
  parentPort?.postMessage(message)
}
