import { messageOf } from '../../core/failures.ts'
import type { Treatment } from '../../core/models/routing.ts'
import { journalCode, logEntry } from '../app/log.ts'
import { shutdownWork } from '../app/shutdown.ts'
import {
  guardFor,
  operation,
  provenanceFor,
  routeOrRefuse,
  settledWhole,
  usageOptionsFor,
} from '../models/operation.ts'
import { createTransport, type Transport } from '../models/transport.ts'
import type { Usage } from './answers.ts'
import { type Judge, judgeFor } from './judges.ts'
import { noteFailure, recentRefusal } from './refusedKeys.ts'

/** A treatment's model, for the length of one operation. */
export interface Analysis {
  transport: Transport
  judge: Judge
  usage: Usage
  operationId: string
}

/** Runs work as one guarded operation of a treatment, or refuses with the route's code. Closing ends it. */
export function analyse<Result>(
  treatment: Treatment,
  work: (analysis: Analysis) => Promise<Result>,
  siteId: string | null = null,
): Promise<Result> {
  return shutdownWork.untilClosing((signal) => {
    const config = routeOrRefuse(treatment)
    const refusal = recentRefusal(treatment, config)
    if (refusal) throw new Error(refusal)
    const transport = createTransport(config)
    const handle = operation(guardFor(treatment), provenanceFor(treatment, siteId), { settledByCaller: true, signal })
    const judge = journalled(judgeFor(transport))
    const usage = usageOptionsFor(treatment, handle)
    return settledWhole(handle, () => work({ transport, judge, usage, operationId: handle.operationId })).catch(
      (error: unknown) => {
        noteFailure(treatment, config, codeOf(error))
        throw error
      },
    )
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
