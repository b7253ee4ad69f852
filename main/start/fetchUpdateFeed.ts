import type { Feed } from '../../desktop/shell.ts'
import { exchange, type Incoming } from '../app/network.ts'

const MOST_REDIRECTIONS = 5

/** The feed at an address; none for a build that was given no address or no key. */
export function feedAt(address: string, publicKey: string): Feed | null {
  if (!address || !publicKey) return null
  return {
    publicKey,
    async read(name, signal) {
      const answer = await askFeed(address, name, signal)
      if (answer.status === 200) return answer.pieces()
      answer.discard()
      throw new Error(`HTTP ${answer.status}`)
    },
  }
}

/** Hosts of large files often send their visitors on. The request carries nothing that could be told to a stranger. */
export async function askFeed(address: string, name: string, signal: AbortSignal): Promise<Incoming> {
  let url = new URL(`${address.replace(/\/+$/, '')}/${encodeURIComponent(name)}`)
  for (let followed = 0; ; followed++) {
    const answer = await exchange(url, { headers: { 'cache-control': 'no-cache' }, signal })
    const { location } = answer.headers
    const next = location && answer.status >= 300 && answer.status < 400 ? URL.parse(location, url.href) : null
    if (!next || followed === MOST_REDIRECTIONS || ![url.protocol, 'https:'].includes(next.protocol)) return answer
    answer.discard()
    url = next
  }
}
