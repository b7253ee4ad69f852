import { TREATMENTS } from '../../../core/models/treatments.ts'
import type { Settings } from '../../../core/settings.ts'
import { treatmentPlace, treatmentPossible } from '../../store/models/modelStatus.ts'

/** Whether a model works, and every treatment that can run does so on this machine. */
export function worksHere(settings: Settings): boolean {
  const running = TREATMENTS.filter((treatment) => treatmentPossible(settings, treatment))
  return running.length > 0 && running.every((treatment) => treatmentPlace(settings, treatment)?.kind === 'this-device')
}
