import { OLLAMA_PROFILE } from '../../../core/models/providerProfiles.ts'
import { connectionOf } from '../../../core/models/routeTreatments.ts'
import type { Connection, Destination, ProposedTreatment, Route, Treatment } from '../../../core/models/treatments.ts'
import type { Settings } from '../../../core/settings.ts'
import type { Translate } from '../../../locales/text.ts'
import { callLabel, type ModelStatus } from './modelStatus.ts'

// How the settings and the connection page speak of connections.

/** What carries a treatment, in service or only proposed. */
export function carrierOf(
  { routing }: Pick<Settings, 'routing'>,
  treatment: Treatment,
): { connection: Connection; route: Route } | null {
  const assignment = routing?.assignments[treatment]
  if (!routing || !assignment || !('route' in assignment)) return null
  const connection = connectionOf(routing, assignment.route.connectionId)
  return connection ? { connection, route: assignment.route } : null
}

/** The model that serves a treatment, by its connection's id and its own name. */
export function modelOf(settings: Pick<Settings, 'routing'>, treatment: Treatment): string | undefined {
  const carrier = carrierOf(settings, treatment)
  return carrier ? `${carrier.connection.id}:${carrier.route.requestedModel}` : undefined
}

/** A connection's stored label is its provider's name. That of a model server is a French phrase. */
export function accessName(t: Translate, label: string): string {
  return label === OLLAMA_PROFILE.label ? t('treatments.ownServer') : label
}

export function placeLabel(t: Translate, place: Destination): string {
  if (place.kind === 'this-device') return t('treatments.place.device')
  if (place.kind === 'declared-eu') return t('treatments.place.declaredEu', { by: place.declaredBy })
  return t('treatments.place.unknown')
}

/** "Mistral · mistral-medium-latest · Union européenne, déclarée par Mistral AI" */
export function routeLine(
  t: Translate,
  { accessLabel, requestedModel, place, voicesUnavailable }: ProposedTreatment,
): string {
  const voices = voicesUnavailable ? [t('treatments.voicesUnavailable')] : []
  return [accessName(t, accessLabel), requestedModel, placeLabel(t, place), ...voices].join(' · ')
}

export function lastCallLine(t: Translate, status: ModelStatus): string {
  if (status.state === 'reachable') return t('settings.model.lastCallOk', { when: callLabel(status.a) })
  if (status.state === 'failed') return t('settings.model.lastCallFailed', { when: callLabel(status.a) })
  return t('settings.model.neverCalled')
}
