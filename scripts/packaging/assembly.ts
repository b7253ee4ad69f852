import { copyFileSync, cpSync, existsSync, mkdirSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { readPublicKey } from '../../desktop/updates/updateFeed.ts'
import packageFile from '../../package.json' with { type: 'json' }
import { NOTICES } from '../thirdPartyNotices.ts'
import { writeCode, writeWindow } from './packagedCode.ts'
import { writeLauncher } from './launcher.ts'
import { Libraries, type Target } from './packagedLibraries.ts'

const root = join(import.meta.dirname, '..', '..')

/** Makes the folder that users get, from the sources and the built window. */
export function assemble(folder: string, target: Target, settings: NodeJS.ProcessEnv) {
  requireUsableFeed(settings)
  const { name, version, type } = packageFile
  const application = join(folder, 'versions', version)
  rmSync(folder, { recursive: true, force: true })
  mkdirSync(application, { recursive: true })
  writeFileSync(join(application, 'package.json'), JSON.stringify({ name, version, type }))
  writeWindow(root, application)
  const libraries = new Libraries(root, target)
  libraries.copyUsedBy(writeCode(root, application, settings), application)
  libraries.copyRuntime(application)
  writeResources(join(application, 'resources'), libraries.notices())
  writeFileSync(join(folder, 'current'), `${version}\n`)
  return { application, launcher: writeLauncher(folder, target) }
}

/** A build that was given a wrong key could never be mended by an update. */
function requireUsableFeed({ QUILLBEAM_FEED_URL: address, QUILLBEAM_FEED_PUBLIC_KEY: key }: NodeJS.ProcessEnv): void {
  if (!address && !key) return
  if (!/^https?:$/.test(URL.parse(address ?? '')?.protocol ?? '')) {
    throw new Error('QUILLBEAM_FEED_URL must be the web address of the feed.')
  }
  try {
    if (readPublicKey(key ?? '').asymmetricKeyType === 'ed25519') return
  } catch {
    // Said below.
  }
  throw new Error('QUILLBEAM_FEED_PUBLIC_KEY must be what "npm run sign -- --new-key" has printed.')
}

function writeResources(folder: string, notices: string): void {
  mkdirSync(join(folder, 'tessdata'), { recursive: true })
  if (existsSync(join(root, 'resources'))) cpSync(join(root, 'resources'), folder, { recursive: true })
  writeFileSync(join(folder, NOTICES), notices)
  for (const language of ['fra', 'eng']) {
    const file = `${language}.traineddata.gz`
    const data = join(root, 'node_modules', '@tesseract.js-data', language, '4.0.0_best_int', file)
    copyFileSync(data, join(folder, 'tessdata', file))
  }
}
