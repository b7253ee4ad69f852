import type { Treatment } from '../../core/models/treatments.ts'
import { codeOf, logEntry } from '../app/log.ts'
import { shutdownWork } from '../app/quitApplication.ts'
import { forTreatment, type ModelAtWork, withModel, type WorkOptions } from '../models/callModel.ts'
import { type Asked, somethingChanges, type Turns, turnsOn } from '../models/modelTurns.ts'
import { endOf } from '../models/retryLater.ts'
import { type Judge, judgeFor } from './judges.ts'

export interface Analysis extends ModelAtWork {
  judge: Judge
}

type Work<Result> = (analysis: Analysis) => Promise<Result>
/** Journals what a judgment of this name failed with. */
type Tell = (failure: unknown, name: string) => void

/** Runs work with a treatment's model. Closing ends it. */
export function analyse<Result>(
  treatment: Treatment,
  work: Work<Result>,
  { unasked }: Pick<WorkOptions, 'unasked'> = {},
): Promise<Result> {
  const tell: Tell = (failure, name) => logEntry('error', 'jugement', `${name} : ${codeOf(failure)}`)
  return shutdownWork.untilClosing((signal) => {
    return withModel(treatment, null, judged(work, tell), { signal, ...(unasked && { unasked }) })
  })
}

/**
 * Asks a treatment's model about one piece for which nobody waits. `piece` names the state in which it is: one that fails
 * again and again is given up. Who gets "pending" waits for `turnOf` and asks again.
 */
export async function analyseInTurn<Result>(
  treatment: Treatment,
  piece: string,
  work: Work<Result>,
  siteId: string | null = null,
): Promise<Asked<Result>> {
  const turns = turnsFor(treatment)
  if (!turns) return 'pending'
  const tell: Tell = (failure) => turns.tell(failure)
  return shutdownWork.untilClosing((signal) => {
    return turns.ask(`${treatment} ${piece}`, () => withModel(treatment, siteId, judged(work, tell), { signal }))
  })
}

/** A key store may be opened, or the use of a model allowed again, without a word to us. */
const LOOK_AGAIN_MS = 60_000

/** Settles when pieces may be asked about: not while a connection that has failed them waits, nor without a model. */
export function turnOf(treatment: Treatment): Promise<void> {
  return shutdownWork.untilClosing(async (signal) => {
    // Scans are read on this machine where no model may.
    const isOpen = (): boolean => {
      const turns = turnsFor(treatment)
      return turns ? !turns.isWaiting : treatment === 'document_reading'
    }
    while (!isOpen() && !signal.aborted) await somethingChanges(LOOK_AGAIN_MS)
  })
}

function turnsFor(treatment: Treatment): Turns | undefined {
  try {
    const config = forTreatment(treatment)
    return config ? turnsOn(config) : undefined
  } catch (error) {
    if (endOf(error) !== 'passing') throw error
    return undefined
  }
}

/** Whoever asks a judge goes on without the answer, so the journal is the only place where a failure shows. */
function judged<Result>(work: Work<Result>, tell: Tell): (model: ModelAtWork) => Promise<Result> {
  return (model) => {
    const judge = judgeFor(model.transport)
    const decide: Judge['decide'] = async (state, questions, options) => {
      try {
        return await judge.decide(state, questions, options)
      } catch (error) {
        if (!options.signal?.aborted) tell(error, options.name)
        throw error
      }
    }
    return work({ ...model, judge: { ...judge, decide } })
  }
}
