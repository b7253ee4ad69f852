/*
 * Derives from the settings how a treatment stands and what is known of its cost. Both answers are
 * computed anew on each call and nothing is stored, so they follow the settings they are given.
 */
import { MEASURED_ON, observedTranscription, productionObservation } from '../../core/models/transcriptionCost.ts'
import { profileAt, profileById } from '../../core/models/providerProfiles.ts'
import type { Treatment } from '../../core/models/treatments.ts'
import type { Settings } from '../../core/settings.ts'
import type { Translate } from '../../locales/text.ts'
import { treatmentPlace, treatmentPossible } from '../store/models/modelStatus.ts'
import { carrierOf } from '../store/models/describeConnection.ts'
import { usd } from '../store/models/formatCost.ts'

type Routed = Pick<Settings, 'routing' | 'localOnly'>

type TreatmentState =
  | 'unconfigured'
  | 'accessRemoved'
  | 'notWithThisAccess'
  | 'off'
  | 'proposed'
  | 'active'
  | 'blockedLocalOnly'

export function treatmentState(settings: Routed, treatment: Treatment): TreatmentState {
  const assignment = settings.routing?.assignments[treatment]
  // The stored assignment stays active while the settings forbid its use, so blocked exists only
  // in this derived state and ends by itself when the treatment is possible again.
  if (assignment?.state === 'active') return treatmentPossible(settings, treatment) ? 'active' : 'blockedLocalOnly'
  if (assignment && assignment.state !== 'unconfigured') return assignment.state
  if (assignment?.reason === 'connection-removed') return 'accessRemoved'
  // Reached when nothing was assigned and no connection was removed; what is left is whether an
  // existing connection could do the work.
  return anyAccessCouldCarry(settings, treatment) ? 'unconfigured' : 'notWithThisAccess'
}

export function cost(t: Translate, settings: Routed, treatment: Treatment): string {
  if (treatmentPlace(settings, treatment)?.kind === 'this-device') return t('treatments.costOnThisDevice')
  const route = carrierOf(settings, treatment)?.route
  const measured = observedTranscription()
  // An amount is shown only for the measured model reached through OpenRouter. The same model
  // elsewhere counts as unmeasured.
  if (route?.profile.id !== 'openrouter' || route.requestedModel !== measured.model)
    return t('treatments.costUnmeasured')
  return t('treatments.costObserved', { amount: usd(productionObservation(measured).usdPerHour), date: MEASURED_ON })
}

function anyAccessCouldCarry({ routing }: Routed, treatment: Treatment): boolean {
  const profiles = Object.values(routing?.connections ?? {}).map(
    ({ profile }) => profileAt(profile) ?? profileById(profile.id),
  )
  // No connections at all counts as yes, so that a fresh start reads as unconfigured and does not
  // blame an access.
  return (
    profiles.length === 0 ||
    profiles.some((profile) => profile?.configurations.some((one) => one.treatment === treatment))
  )
}
