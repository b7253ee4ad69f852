import type { ProbeResult } from '../../bridge/bridgeRecords.ts'
import { messageOf, refuse } from '../../core/failureCodes.ts'
import { recordOf } from '../../core/json.ts'
import { isCloudOllamaModel, isLoopback, OLLAMA_BASE } from '../../core/models/modelsOnThisMachine.ts'
import { isLocalOnly, operation, usageOptionsFor } from './callModel.ts'
import { createTransport, type ModelConfig, type ModelMessage } from './askProvider.ts'
import { turnsOn } from './modelTurns.ts'
import { structuredAnswer } from './wire/readModelAnswer.ts'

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
    if (!staysHere && isLocalOnly()) refuse('traitement_local_uniquement')
  }
  const counted = usageOptionsFor('connection_test', operation(guard, undefined, { signal }))
  const started = performance.now()
  const outcome = await turnsOn(config)
    .first(() => transport.complete(PING, { ...PING_OPTIONS, ...counted }))
    .then(readPing, (failure) => ({ ok: false, error: messageOf(failure) }))
  return { ...outcome, id: transport.id, ms: Math.round(performance.now() - started) }
}

function readPing(answer: string): Pick<ProbeResult, 'ok' | 'error'> {
  const said = structuredAnswer(answer)
  return said === undefined ? { ok: false, error: 'model_empty_response' } : { ok: Boolean(recordOf(said).ok) }
}
