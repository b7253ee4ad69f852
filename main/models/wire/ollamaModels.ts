import { refuse } from '../../../core/failureCodes.ts'
import { recordOf, recordsOf, textOf } from '../../../core/json.ts'
import { isCloudOllamaModel, isLoopback } from '../../../core/models/modelsOnThisMachine.ts'
import { imagesIn, type ModelMessage, textIn, tokensOf } from './providerMessages.ts'
import { send } from './sendToProvider.ts'

// What a model server tells of its models, and how large a context it must give them. A name can be typed in, or given to
// another model, at any time.

export interface ServerModel {
  id: string
  /** The server hands its work on to another computer. */
  hosted: boolean
  /** Older servers do not tell what a model can do: it is then taken to see and to write. */
  sees: boolean
  writes: boolean
}

const LIMIT_MS = 15_000

/** Reads the answer of "/api/tags". */
export function serverModelsOf(body: unknown): ServerModel[] {
  return recordsOf(recordOf(body).models).flatMap(({ name, remote_host, capabilities }) => {
    const can = (what: string): boolean => !Array.isArray(capabilities) || capabilities.includes(what)
    const id = textOf(name)
    return id ? { id, hosted: Boolean(remote_host), sees: can('vision'), writes: can('completion') } : []
  })
}

/**
 * Refuses a hosted model whose name made us tell the user "on this machine", and images for a model that sees none.
 * A server that gives no list is taken at its word.
 */
export async function refuseUnfitModel(
  base: string,
  model: string,
  withImages: boolean,
  signal?: AbortSignal,
): Promise<void> {
  const passesAsLocal = isLoopback(base, base) && !isCloudOllamaModel(model)
  if (!passesAsLocal && !withImages) return
  const listed = await send(`${base}/api/tags`, { method: 'GET', headers: {}, limitMs: LIMIT_MS, signal })
    .then((answer) => serverModelsOf(answer.json()))
    .catch(() => [])
  const bare = (name: string): string => name.toLowerCase().replace(/:latest$/, '')
  const isUnfit = ({ hosted, sees }: ServerModel): boolean => (passesAsLocal && hosted) || (withImages && !sees)
  if (listed.some((one) => bare(one.id) === bare(model) && isUnfit(one))) refuse('modele_non_pris_en_charge')
}

/**
 * The tokens that a local server must hold for a call. Unasked it holds 4,096. The sizes are few, because each new one
 * loads the model again.
 */
export function contextSize(messages: ModelMessage[], maxTokens: number): number {
  const read = messages.reduce((sum, one) => sum + tokensOf(textIn(one)) + imagesIn(one).length * 2000, 0)
  return Math.max(16_384, 2 ** Math.ceil(Math.log2(read + Math.min(maxTokens, 6000))))
}
