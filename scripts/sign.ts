// Signs archives of `npm run package` for the feed, or makes the key for that and prints its public half.
import { createPrivateKey, generateKeyPairSync } from 'node:crypto'
import { readFileSync, realpathSync, writeFileSync } from 'node:fs'
import { dirname, join, resolve, sep } from 'node:path'
import { parseArgs } from 'node:util'
import { publicKeyText, signArchive } from './packaging/updateArchive.ts'

const USAGE = `npm run sign -- --new-key FILE
npm run sign -- --key FILE [--channel beta] ARCHIVE…`

const { positionals: archives, values } = parseArgs({
  allowPositionals: true,
  options: { key: { type: 'string' }, 'new-key': { type: 'string' }, channel: { type: 'string', default: 'latest' } },
})
const { key, 'new-key': newKey, channel } = values

try {
  if (newKey) {
    const { privateKey, publicKey } = generateKeyPairSync('ed25519')
    writeFileSync(keyFile(newKey), privateKey.export({ format: 'pem', type: 'pkcs8' }), { flag: 'wx', mode: 0o600 })
    console.log(`QUILLBEAM_FEED_PUBLIC_KEY=${publicKeyText(publicKey)}`)
  } else if (key && archives.length > 0 && (channel === 'latest' || channel === 'beta')) {
    const privateKey = createPrivateKey(readFileSync(keyFile(key)))
    for (const archive of archives) console.log(await signArchive(given(archive), channel, privateKey))
  } else throw new Error(USAGE)
} catch (error) {
  console.error((error as Error).message)
  process.exit(1)
}

/** Whoever has the key can run anything on every user's machine. */
function keyFile(name: string): string {
  const inside = (path: string): string => realpathSync(path) + sep
  if (inside(dirname(given(name))).startsWith(inside(join(import.meta.dirname, '..')))) {
    throw new Error('Keep the key outside the repository.')
  }
  return given(name)
}

/** npm runs its scripts in the project's folder, wherever it was called. */
function given(path: string): string {
  return resolve(process.env.INIT_CWD ?? '', path)
}
