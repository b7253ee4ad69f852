import type { ConnectResult, ProbeResult, TestedConnection } from '../../bridge/bridgeRecords.ts'
import { failureCode, messageOf, refuse } from '../../core/failureCodes.ts'
import { isRecord, textOf } from '../../core/json.ts'
import { isModelKind, type ModelKind } from '../../core/models/providers.ts'
import { isLoopback, OLLAMA_BASE } from '../../core/models/modelsOnThisMachine.ts'
import type { Pasted } from '../../core/models/readPastedKey.ts'
import { secretRefFor } from '../../core/models/treatments.ts'
import type { ModelRecord } from '../../core/settings.ts'
import { base } from '../app/engine.ts'
import { track } from '../app/tellFeatures.ts'
import { journalCode, logEntry } from '../app/log.ts'
import { shell } from '../app/runningShell.ts'
import { shutdownWork } from '../app/quitApplication.ts'
import { hasUsableRouting } from '../app/storedSettings.ts'
import { tm } from '../app/lookUpText.ts'
import { applyActivation, planActivation } from './saveNewConnection.ts'
import { readRouting } from './allowTreatment.ts'
import { connect, missingModels, saysModelMissing, type Discovered } from './findProviderModels.ts'
import { probe } from './testModel.ts'
import { planTyped } from './saveTypedModel.ts'
import { isLocalOnly } from './callModel.ts'
import { signInWithOpenRouter } from './router/openRouterSignIn.ts'

// Connecting a model, by a pasted key or address or by the router's sign-in. Nothing is kept unless its test passed.
// Neither holds up a quit: closing ends what they wait for.

const CANCELLED = { ok: false, error: 'annule' } as const

export async function connectModel(text: unknown, endpoint: unknown, expected: unknown): Promise<ConnectResult> {
  track('model_connection_started')
  let provider: ModelKind | 'unknown' = 'unknown'
  const failed = (error: string, code = failureCode(error)): ConnectResult => {
    track('model_connection_failed', { provider, code })
    return { ok: false, error }
  }
  const isText = typeof text === 'string' && (endpoint == null || typeof endpoint === 'string')
  if (!isText || !(expected == null || isModelKind(expected))) return failed('requete_invalide', 'configuration')
  const { signal } = shutdownWork
  const pasted: Pasted = { text, endpoint: endpoint ?? '', expectedProvider: expected ?? undefined }
  try {
    const discovered = await discover(pasted, signal)
    provider = discovered.config.kind
    const result = await testAndSave(discovered, signal)
    return 'refusedAt' in result ? failed(result.code, 'configuration') : reported(result)
  } catch (failure) {
    return signal.aborted ? CANCELLED : failed(messageOf(failure))
  }
}

let runningSignIn: AbortController | undefined

export function cancelSignIn(): void {
  runningSignIn?.abort()
}

export async function signInModel(): Promise<ConnectResult> {
  track('model_connection_started')
  const note = (step: string, code: string): void => logEntry('error', 'connexion', `${step}:${code}`)
  const failed = (error: string, code = failureCode(error)): ConnectResult => {
    track('model_connection_failed', { provider: 'openrouter', code })
    return { ok: false, error }
  }
  // Known beforehand, these would only leave a key in the user's account that nobody can keep.
  readRouting(base())
  const obstacle = isLocalOnly() ? 'traitement_local_uniquement' : !encrypts() && 'coffre_indisponible'
  if (obstacle) {
    note('signin_refuse', obstacle)
    return obstacle === 'coffre_indisponible' ? failed(obstacle) : { ok: false, error: obstacle }
  }
  cancelSignIn()
  runningSignIn = new AbortController()
  const signal = AbortSignal.any([runningSignIn.signal, shutdownWork.signal])
  if (signal.aborted) return CANCELLED
  const { done, cancel } = signInWithOpenRouter({
    openBrowser: (address) => shell().desk.openAddress(address),
    allowed: () => !isLocalOnly(),
  })
  signal.addEventListener('abort', cancel)
  const signedIn = await done
  signal.removeEventListener('abort', cancel)
  if (signal.aborted) return CANCELLED
  if (!signedIn.ok) {
    note('signin_refuse', signedIn.code)
    return failed(signedIn.code, 'auth')
  }
  try {
    const discovered = await discover({ text: signedIn.key, expectedProvider: 'openrouter' }, signal)
    const result = await testAndSave(discovered, signal)
    if ('refusedAt' in result) {
      note(result.refusedAt === 'plan' ? 'signin_plan_refuse' : 'signin_ecriture_refusee', result.code)
      return failed(result.code)
    }
    if (!result.ok) note('signin_essai_refuse', journalCode(result.test.error))
    return reported(result)
  } catch (failure) {
    if (signal.aborted) return CANCELLED
    note('signin_apres_echange', journalCode(messageOf(failure)))
    return failed(messageOf(failure))
  }
}

function discover(pasted: Pasted, signal: AbortSignal): Promise<Discovered> {
  return connect({ ...pasted, localOnly: isLocalOnly() }, signal)
}

type Refused = { refusedAt: 'plan' | 'commit'; code: string }

async function testAndSave(discovered: Discovered, signal: AbortSignal): Promise<TestedConnection | Refused> {
  signal.throwIfAborted()
  const now = new Date().toISOString()
  const plan = planActivation(base(), discovered, encrypts(), now)
  if (!plan.ok) return { refusedAt: 'plan', code: plan.code }
  if (!plan.probe) refuse('no_model')
  const test = await probe(plan.probe, signal)
  signal.throwIfAborted()
  const next = discovered.next && anotherFor(test, discovered.next)
  if (next) return testAndSave(next, signal)
  const { connection, proposed, unavailable, kept } = plan.outcome
  const { kind, model: name, audioModel } = discovered.config
  const model = { kind, endpoint: connection.endpoint, model: name, ...(audioModel && { audioModel }) }
  const tested = { model, models: discovered.models, unavailable, kept, test }
  if (!test.ok) return { ...tested, ok: false, proposed: [], error: test.error ?? tm('main.model.unexpectedAnswer') }
  const applied = stored(() => applyActivation(base(), plan, now, encrypts()))
  return applied.ok ? { ...tested, ok: true, proposed } : { refusedAt: 'commit', code: applied.code }
}

/** The model to try after one that doesn't answer. Where none is left, a reason that the provider gave is worth more. */
function anotherFor(test: ProbeResult, next: () => Discovered): Discovered | null {
  const hasReason = /:(?:out_of_memory|no_endpoints)$/.test(test.error ?? '')
  if (!hasReason && !saysModelMissing(test)) return null
  try {
    return next()
  } catch (failure) {
    if (hasReason) return null
    throw failure
  }
}

/** What fails here fails on this machine: the provider has answered, and the disk takes nothing more. */
function stored<Outcome>(write: () => Outcome): Outcome {
  try {
    return write()
  } catch (cause) {
    logEntry('error', 'connexion', `connexion_non_enregistree: ${messageOf(cause)}`)
    refuse('connexion_non_enregistree', { cause })
  }
}

/** Before a connection that was typed by hand is saved: the name in it that its provider doesn't have, or null. */
export async function missingModel(typed: unknown, key: unknown): Promise<string | null> {
  if (!isRecord(typed) || !(key == null || typeof key === 'string')) refuse('requete_invalide')
  if (!hasUsableRouting()) return null
  const plan = planTyped(typed as unknown as ModelRecord, key ?? undefined, encrypts())
  // What is refused on this machine is told by the save, and nothing leaves for it.
  if (!plan.ok || !plan.probe) return null
  const { probe: config, outcome } = plan
  const isServer = config.kind === 'ollama'
  if (isLocalOnly() && !(isServer && isLoopback(config.endpoint, OLLAMA_BASE))) return null
  const usedKey = config.key ?? base().getSecret(secretRefFor(outcome.connection.id)) ?? undefined
  if (!isServer && !usedKey) return null
  // An audio model that was saved earlier and that the form doesn't show is no reason to refuse what it does show.
  const audioModel = textOf(typed.audioModel).trim()
  const [missing] = await missingModels({ ...config, key: usedKey, audioModel }, shutdownWork.signal)
  return missing ?? null
}

function reported(result: TestedConnection): TestedConnection {
  const provider = result.model.kind
  if (result.ok) track('model_connection_completed', { provider })
  else track('model_connection_failed', { provider, code: failureCode(result.test.error) })
  return result
}

function encrypts(): boolean {
  return shell().desk.vault.available()
}
