import { messageOf } from '../../core/failures.ts'
import type { Treatment } from '../../core/models/routing.ts'
import { journalCode, logEntry } from '../app/log.ts'
import { shutdownWork } from '../app/shutdown.ts'
import { type ModelAtWork, routeOrRefuse, withModel } from '../models/operation.ts'
import { type Judge, judgeFor } from './judges.ts'
import { noteFailure, recentRefusal } from './refusedKeys.ts'

export interface Analysis extends ModelAtWork {
  judge: Judge
}

/** Runs work with a treatment's model, unless that has just refused our key. Closing ends it. */
export function analyse<Result>(
  treatment: Treatment,
  work: (analysis: Analysis) => Promise<Result>,
  siteId: string | null = null,
): Promise<Result> {
  return shutdownWork.untilClosing((signal) => {
    const config = routeOrRefuse(treatment)
    const refusal = recentRefusal(treatment, config)
    if (refusal) throw new Error(refusal)
    const analysed = (model: ModelAtWork): Promise<Result> =>
      work({ ...model, judge: journalled(judgeFor(model.transport)) })
    return withModel(treatment, siteId, analysed, { signal }).catch((error: unknown) => {
      noteFailure(treatment, config, codeOf(error))
      throw error
    })
  })
}

/** Whoever asks a judge goes on without the answer, so the journal is the only place where a failure shows. */
function journalled(judge: Judge): Judge {
  return {
    ...judge,
    async decide(state, questions, options) {
      try {
        return await judge.decide(state, questions, options)
      } catch (error) {
        if (!options.signal?.aborted) logEntry('error', 'jugement', `${options.name} : ${codeOf(error)}`)
        throw error
      }
    },
  }
}

/** Our own failures are codes. Of any other message only its class is kept. */
export function codeOf(error: unknown): string {
  const message = messageOf(error)
  return /^[a-z]+_[\w:*]+$/.test(message) ? message : journalCode(message)
}
