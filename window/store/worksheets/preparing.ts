import { quoteAhead } from '../../../core/worksheets/quotingAhead.ts'
import { bridge } from '../bridge.ts'
import { context } from '../journal.ts'
import { treatmentPossible } from '../models/status.ts'
import { getState } from '../state.ts'

/** So long may passages be looked up at a stretch: nobody notices it while they type. */
const STRETCH_MS = 12

let timer: ReturnType<typeof setTimeout> | undefined

/** The user is about to ask: the window and the main part get ready meanwhile. Nothing goes to a model. */
export function prepareAnswer(): void {
  const state = getState()
  if (state.frozen) return
  const steps = quoteAhead(context(state))
  const goOn = (): void => {
    const end = performance.now() + STRETCH_MS
    while (performance.now() < end) if (steps.next().done) return
    timer = setTimeout(goOn)
  }
  clearTimeout(timer)
  timer = setTimeout(goOn)

  if (!treatmentPossible(state.settings, 'worksheet')) return
  bridge()
    .prepareReview(state.site.id)
    .catch(() => {})
}
