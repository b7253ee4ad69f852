import type { WorkflowId } from '../../../core/worksheetRecords.ts'
import { quoteAhead } from '../../../core/worksheets/searchAhead.ts'
import { bridge } from '../bridge.ts'
import { treatmentPossible } from '../models/modelStatus.ts'
import { context } from '../siteContext.ts'
import { type DeskState, getState } from '../state.ts'
import { answerByRule } from './askQuestion.ts'

// On a large site an answer takes longer than the window may stand still. It is therefore got ready in short stretches,
// and `ask` finds it done.

/** So long may the work go on at a stretch: nobody notices it while they type. */
const STRETCH_MS = 6

type Stop = () => void

let stopQuoting: Stop | undefined

/** The user is about to ask: the window and the main part get ready meanwhile. Nothing goes to a model. */
export function prepareAnswer(): void {
  const state = getState()
  if (state.frozen) return
  stopQuoting?.()
  stopQuoting = inStretches([quoteAhead(context(state))])
  prepareReview(state)
}

/** Composes the answer to a question without keeping it, and tells when `ask` has nothing left to work out. */
export function composeAhead(
  question: string,
  workflow: WorkflowId | undefined,
  onReady: () => void,
  ref?: string,
): Stop {
  stopQuoting?.()
  function* composing(): Generator<unknown> {
    yield answerByRule(question, workflow, ref)
  }
  const state = getState()
  if (state.frozen) return inStretches([], onReady)
  prepareReview(state)
  return inStretches([quoteAhead(context(state), question, workflow), composing()], onReady)
}

/** The main part reads the saved site before a review needs it. */
function prepareReview(state: DeskState): void {
  if (!treatmentPossible(state.settings, 'worksheet')) return
  bridge()
    .prepareReview(state.site.id)
    .catch(() => {})
}

/** Does works one after the other. Each begins with a stretch of its own, and so does `onDone`. */
function inStretches(works: Iterator<unknown>[], onDone?: () => void): Stop {
  let timer = setTimeout(function goOn() {
    const [work] = works
    if (!work) return onDone?.()
    timer = setTimeout(goOn)
    const end = performance.now() + STRETCH_MS
    // A step that fails ends its work, and the rest goes on.
    while (!work.next().done) if (performance.now() >= end) return
    works.shift()
  })
  return () => {
    clearTimeout(timer)
    // Whoever keeps this function must not keep the whole dossier.
    works.length = 0
  }
}
