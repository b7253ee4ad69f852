import { createHash, type KeyObject } from 'node:crypto'
import { createReadStream, createWriteStream, readdirSync, statSync, writeFileSync } from 'node:fs'
import { basename, dirname, join } from 'node:path'
import { pipeline } from 'node:stream/promises'
import { createZstdCompress } from 'node:zlib'
import { create } from 'tar'
import type { Channel } from '../../desktop/shell.ts'
import { feedFileName, signedFeed } from '../../desktop/updates/updateFeed.ts'

// An archive holds one version's folder: it is what an installed Quillbeam fetches.

/** Answers the archive's path. */
export async function writeArchive(versionFolder: string, target: string, destination: string): Promise<string> {
  const path = join(destination, `Quillbeam-${basename(versionFolder)}-${target}.tar.zst`)
  const files = create({ cwd: versionFolder, portable: true }, readdirSync(versionFolder))
  await pipeline(files, createZstdCompress(), createWriteStream(path))
  return path
}

/** Writes, beside an archive, the file that makes it the newest version of a channel. Answers its path. */
export async function signArchive(archive: string, channel: Channel, privateKey: KeyObject): Promise<string> {
  const file = basename(archive)
  const [, version, target] = /^Quillbeam-(.+)-(\w+-\w+)\.tar\.zst$/.exec(file) ?? []
  if (!version || !target) throw new Error(`${file} is no archive of "npm run package".`)
  const hash = createHash('sha256')
  for await (const piece of createReadStream(archive)) hash.update(piece as Buffer)
  const release = { channel, target, version, file, size: statSync(archive).size, sha256: hash.digest('hex') }
  const path = join(dirname(archive), feedFileName(channel, target))
  writeFileSync(path, signedFeed(release, privateKey))
  return path
}

/** As the setting FEED_PUBLIC_KEY holds it. */
export function publicKeyText(publicKey: KeyObject): string {
  return publicKey.export({ format: 'der', type: 'spki' }).toString('base64')
}
