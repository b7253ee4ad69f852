import { isCloudOllamaModel, isLoopback } from '../../../core/places.ts'
import { recordOf, recordsOf, textOf } from '../json.ts'
import { send } from './http.ts'

const LIMIT_MS = 15_000

/**
 * The user is told "on this machine" by a model's name, but a hosted model can be copied under any name, at any time.
 * Only the server's list tells. A server that gives no list is taken at its word.
 */
export async function refuseHostedCopy(base: string, model: string, signal?: AbortSignal): Promise<void> {
  if (!isLoopback(base, base) || isCloudOllamaModel(model)) return
  const listed = await send(`${base}/api/tags`, { method: 'GET', headers: {}, limitMs: LIMIT_MS, signal })
    .then((answer) => recordsOf(recordOf(answer.json()).models))
    .catch(() => [])
  const bare = (name: string): string => name.toLowerCase().replace(/:latest$/, '')
  if (listed.some(({ name, remote_host }) => remote_host && bare(textOf(name)) === bare(model))) {
    throw new Error('modele_non_pris_en_charge')
  }
}
