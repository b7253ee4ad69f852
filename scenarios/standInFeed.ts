import { generateKeyPairSync } from 'node:crypto'
import { createReadStream, existsSync, mkdirSync } from 'node:fs'
import { createServer, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import type { Channel } from '../desktop/shell.ts'
import { OWN_TARGET } from '../desktop/updates/updateFeed.ts'
import { publicKeyText, signArchive, writeArchive } from '../scripts/packaging/updateArchive.ts'

/** The maker's side of updates: a folder on a web server of this machine, and a key that is made for the test. */
export async function startFeed(folder: string) {
  mkdirSync(folder, { recursive: true })
  const { privateKey, publicKey } = generateKeyPairSync('ed25519')
  const requests: string[] = []
  /** By file name: what the server does in the place of sending the file. */
  const mishaps = new Map<string, (response: ServerResponse) => void>()
  const server = createServer((request, response) => {
    const name = decodeURIComponent(request.url!.slice('/feed/'.length))
    requests.push(name)
    if (mishaps.has(name)) mishaps.get(name)!(response)
    else if (existsSync(join(folder, name))) createReadStream(join(folder, name)).pipe(response)
    else response.writeHead(404).end()
  })
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  return {
    folder,
    address: `http://127.0.0.1:${(server.address() as AddressInfo).port}/feed/`,
    publicKey: publicKeyText(publicKey),
    privateKey,
    requests,
    mishaps,
    /** Makes a version's folder the newest of a channel, and answers its archive. */
    async publish(version: string, channel: Channel = 'latest'): Promise<string> {
      const archive = await writeArchive(version, OWN_TARGET, folder)
      await signArchive(archive, channel, privateKey)
      return archive
    },
    close(): void {
      server.close()
      server.closeAllConnections()
    },
  }
}

export type LocalFeed = Awaited<ReturnType<typeof startFeed>>
