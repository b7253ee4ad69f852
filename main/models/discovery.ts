import type { ProbeResult } from '../../bridge/records.ts'
import { isSafeModelName, pickAudioModel, pickModel } from '../../core/models/names.ts'
import { planConnection, type Detection, type Pasted } from '../../core/models/planning.ts'
import { isCloudOllamaModel, isLoopback, OLLAMA_BASE } from '../../core/places.ts'
import { recordOf, recordsOf, textOf } from './json.ts'
import { isLocalOnly, operation, usageOptionsFor } from './operation.ts'
import { baseOf, createTransport, keyHeaders, type ModelConfig, type ModelMessage } from './transport.ts'
import { messageOf, upstream } from './wire/failures.ts'
import { isRedirect, isSuccess, send } from './wire/http.ts'

// From what the user pasted to a model that answers.

export interface Discovered {
  config: ModelConfig
  /** All that the provider offers, in its order. */
  models: string[]
  /** The model server says that the text model reads no images. */
  blind?: boolean
}

interface Offered {
  id: string
  /** For Azure the model behind a deployment, else the id. */
  model: string
  /** A model server hands its work on to another computer. */
  hosted?: boolean
  capabilities?: unknown[]
}

const LIST_LIMIT_MS = 15_000

/** Asks the provider for its models and picks those to use. Throws a code. */
export async function connect(pasted: Pasted, signal?: AbortSignal): Promise<Discovered> {
  const plan = planConnection(pasted)
  if (!plan.ok) throw new Error(plan.code)
  const { detection } = plan
  const offered = await listModels(detection, signal)
  const models = offered.map(({ id }) => id)
  if (detection.kind === 'ollama') {
    const { id, capabilities } = pickServerModel(offered, pasted.localOnly ?? false)
    return { config: { ...detection, model: id }, models, blind: capabilities && !capabilities.includes('vision') }
  }
  const pick = (among: typeof pickModel): string | undefined => {
    if (detection.kind !== 'azure') return among(detection.kind, models) ?? undefined
    const deployments = offered.filter(({ id }) => isSafeModelName(id))
    const names = deployments.map(({ model }) => model)
    return deployments.find(({ model }) => model === among('azure', names))?.id
  }
  const [model, audioModel] = [pick(pickModel), pick(pickAudioModel)]
  if (!model) throw new Error('no_model')
  return { config: { ...detection, model, ...(audioModel && { audioModel }) }, models }
}

function pickServerModel(offered: Offered[], localOnly: boolean): Offered {
  const writers = offered.filter(({ capabilities }) => !capabilities || capabilities.includes('completion'))
  // Later only its name tells that a model is hosted. A copy under another name would pass as "on this machine".
  const honest = writers.filter(({ id, hosted }) => !hosted || (isCloudOllamaModel(id) && !localOnly))
  const local = honest.filter(({ id }) => !isCloudOllamaModel(id))
  for (const candidates of localOnly ? [local, honest] : [honest]) {
    const ids = candidates.map(({ id }) => id)
    const picked = candidates[ids.indexOf(pickModel('ollama', ids) ?? '')]
    if (picked) return picked
  }
  throw new Error('no_model')
}

export async function listModels(config: Detection, signal?: AbortSignal): Promise<Offered[]> {
  const list = async (path: string, member = 'data'): Promise<Record<string, unknown>[]> =>
    recordsOf(recordOf(await json(baseOf(config) + path, keyHeaders(config), signal))[member])
  const named = (entries: Record<string, unknown>[]): Offered[] =>
    entries.flatMap(({ id }) => (typeof id === 'string' ? { id, model: id } : []))
  switch (config.kind) {
    case 'azure':
      return (await list('/openai/deployments?api-version=2023-03-15-preview')).flatMap(({ id, model }) =>
        typeof id === 'string' ? { id, model: textOf(model) || id } : [],
      )
    case 'anthropic':
      return named(await list('/v1/models?limit=100'))
    case 'openrouter':
      return named((await Promise.all([list('/v1/models'), list('/v1/models?output_modalities=transcription')])).flat())
    case 'ollama':
      return (await list('/api/tags', 'models')).flatMap(({ name, remote_host, capabilities }) =>
        typeof name === 'string'
          ? {
              id: name,
              model: name,
              hosted: Boolean(remote_host),
              ...(Array.isArray(capabilities) && { capabilities }),
            }
          : [],
      )
    case 'openai':
    case 'mistral':
      // A model that was shut down may stay in the list.
      return named((await list('/v1/models')).filter((one) => !(Date.parse(textOf(one.shutdown_date)) <= Date.now())))
  }
}

async function json(address: string, headers: Record<string, string>, signal?: AbortSignal): Promise<unknown> {
  const answer = await send(address, { method: 'GET', headers, limitMs: LIST_LIMIT_MS, signal })
  if (isRedirect(answer)) throw new Error('redirection_refusee')
  if (answer.status === 401 || answer.status === 403) throw new Error('cle_refusee')
  if (!isSuccess(answer)) throw upstream(answer.status)
  return answer.json()
}

const PING: ModelMessage[] = [
  { role: 'system', content: 'Réponds uniquement par le JSON demandé.' },
  { role: 'user', content: 'Réponds {"ok": true}.' },
]

const PING_OPTIONS = {
  name: 'Ping',
  schema: { type: 'object', additionalProperties: false, required: ['ok'], properties: { ok: { type: 'boolean' } } },
  timeoutMs: 20_000,
  // A model server may have to load the model first, and some models think before the shortest answer.
  serverTimeoutMs: 120_000,
  maxTokens: 2000,
}

/** The connection test: one small call that holds nothing of any site. */
export async function probe(config: ModelConfig, signal?: AbortSignal): Promise<ProbeResult> {
  const transport = createTransport(config)
  const staysHere =
    config.kind === 'ollama' && isLoopback(config.endpoint, OLLAMA_BASE) && !isCloudOllamaModel(config.model)
  const guard = (): void => {
    if (!staysHere && isLocalOnly()) throw new Error('traitement_local_uniquement')
  }
  const counted = usageOptionsFor('connection_test', operation(guard, undefined, { signal }))
  const started = performance.now()
  const outcome = await transport
    .complete(PING, { ...PING_OPTIONS, ...counted })
    .then(readPing, (failure) => ({ ok: false, error: messageOf(failure) }))
  return { ...outcome, id: transport.id, ms: Math.round(performance.now() - started) }
}

function readPing(answer: string): Pick<ProbeResult, 'ok' | 'error'> {
  try {
    return { ok: Boolean(recordOf(JSON.parse(answer)).ok) }
  } catch {
    return { ok: false, error: 'model_empty_response' }
  }
}
