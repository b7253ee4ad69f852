import { Worker } from 'node:worker_threads'
import type { ReviewContext } from '../../../bridge/bridgeRecords.ts'
import { failureOf } from '../../../core/failureCodes.ts'
import type { Worksheet } from '../../../core/worksheetRecords.ts'
import { base } from '../../app/engine.ts'
import type { Analysis } from '../runAnalysis.ts'
import type { FromThread, ModelCall, ToThread } from './reviewThread.ts'

// A review searches all the texts of a site and composes its draft anew, so it runs in a thread of its own. Its calls to
// the model come back here, where they are guarded and counted.

interface Review {
  analysis: Analysis
  resolve(worksheet: Worksheet): void
  reject(failure: unknown): void
  /** What the last call failed with. The thread only gets its message. */
  failure?: Error
}

let thread: Worker | undefined
const reviews = new Map<number, Review>()
let sequence = 0

export function review(ctx: ReviewContext, question: string, draft: Worksheet, analysis: Analysis): Promise<Worksheet> {
  const id = ++sequence
  const { transport, judge } = analysis
  const worker = (thread ??= start())
  const answer = new Promise<Worksheet>((resolve, reject) => {
    reviews.set(id, { analysis, resolve, reject })
    const model = { id: transport.id, judgeId: judge.id, calibrated: judge.calibrated }
    post(worker, { type: 'review', id, database: base().path, ctx, question, draft, model })
  })
  return answer.finally(() => reviews.delete(id))
}

/** A question is coming: the thread starts and reads the site meanwhile. Nothing goes to a model. */
export function prepareReview(siteId: string): void {
  post((thread ??= start()), { type: 'prepare', database: base().path, siteId })
}

function start(): Worker {
  const worker = new Worker(new URL('./reviewThread.ts', import.meta.url))
  let failure: unknown = failureOf('review_stopped')
  worker.on('message', (message: FromThread) => hear(worker, message))
  worker.on('error', (error) => (failure = error))
  worker.on('exit', () => {
    thread = undefined
    for (const { reject } of reviews.values()) reject(failure)
  })
  worker.unref()
  return worker
}

function hear(worker: Worker, message: FromThread): void {
  const asked = reviews.get(message.id)
  if (!asked) return
  if (message.type === 'done') return asked.resolve(message.worksheet)
  if (message.type === 'failed') {
    return asked.reject(asked.failure?.message === message.error.message ? asked.failure : message.error)
  }
  const { id } = message
  callModel(message.call, asked.analysis).then(
    (result) => post(worker, { type: 'answer', id, result }),
    (failure: Error) => {
      asked.failure = failure
      post(worker, { type: 'refusal', id, code: failure.message })
    },
  )
}

function callModel(call: ModelCall, { transport, judge, usage }: Analysis): Promise<unknown> {
  if ('messages' in call) return transport.complete(call.messages, { ...call.options, ...usage })
  return judge.decide(call.state, call.questions, { ...call.options, ...usage })
}

function post(worker: Worker, message: ToThread): void {
  worker.postMessage(message)
}
