import type { TestedConnection } from '../../bridge/bridgeRecords.ts'
import { connectionIdFor } from '../../core/models/acceptedModelAddresses.ts'
import { connectionOf } from '../../core/models/routeTreatments.ts'
import type { Connection } from '../../core/models/treatments.ts'
import type { ModelRecord, Settings } from '../../core/settings.ts'
import { bridge, failureText } from '../store/bridge.ts'
import { reasonWithCode } from '../store/explainFailure.ts'
import { t } from '../store/interfaceLanguage.ts'
import { modelIdentity, modelPossible, noteModelCall } from '../store/models/modelStatus.ts'
import { setSettings } from '../store/settings/saveSettings.ts'
import { getState } from '../store/state.ts'
import { toast } from '../store/showNotices.ts'
import { type Review, reviewOf } from './reviewActivation.ts'

/** A connection that was made on this page. */
export interface ConnectionProof {
  kind: string
  id: string
}

export function proofOf(model: ModelRecord): ConnectionProof {
  return { kind: model.kind, id: modelIdentity(model) }
}

/** The saved connection through which a model is reached. */
export function connectionFor({ routing }: Pick<Settings, 'routing'>, model: ModelRecord): Connection | undefined {
  return routing?.connections[connectionIdFor(model.kind, model.endpoint)]
}

export function sameSeat(one: ModelRecord, other: ModelRecord | null): boolean {
  return other !== null && connectionIdFor(one.kind, one.endpoint) === connectionIdFor(other.kind, other.endpoint)
}

/**
 * Takes over a connection that the main part has just saved. Its test counts as the last call, unless another model is in
 * service. A test that failed never counts: nothing was saved, and what is in service may work as well as before.
 */
export async function takeOver({ model }: TestedConnection): Promise<void> {
  await setSettings({})
  const inService = getState().settings.model
  if (!inService || sameSeat(model, inService)) noteModelCall(true)
}

/** Says that a connection was saved, and what may leave this machine by now. */
export function announceProposed(): void {
  const detail = modelPossible(getState().settings) ? 'modelProposedBesideDetail' : 'modelProposedDetail'
  toast(t('settings.toast.modelProposed'), t(`settings.toast.${detail}`), 'ok')
}

/** What a saved connection would carry, once it is proposed for all that is within its reach. */
export async function proposedTo(connectionId: string): Promise<Review | undefined> {
  const answer = await bridge()
    .proposeConnection(connectionId)
    .catch((error: unknown) => ({ ok: false, error: failureText(error) }))
  await setSettings({})
  const { routing } = getState().settings
  const connection = routing && connectionOf(routing, connectionId)
  if (!answer.ok) toast(t('connect.activation.failed', { error: reasonWithCode(answer.error) }))
  return answer.ok && connection ? reviewOf(routing, connection) : undefined
}
