import { spawn } from 'node:child_process'
import { createHash } from 'node:crypto'
import { createReadStream } from 'node:fs'
import { mkdir, open, readdir, rename, rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { createZstdDecompress } from 'node:zlib'
import { extract } from 'tar'
import { FLUSH_MODE, syncFolder } from '../flushToDisk.ts'
import type { Feed } from '../shell.ts'
import type { Release } from './updateFeed.ts'
import type { Installation } from './installation.ts'

/** How long a download may stand still. */
const STALL_MS = 60_000
/** A little more than the self-check gives itself. */
const CHECK_MS = 200_000
/** What ends a process from outside, such as the end of the user's session. Any other signal is a crash. */
const INTERRUPTIONS = ['SIGKILL', 'SIGTERM', 'SIGINT', 'SIGHUP']
/** Windows names no signal, and tells an end from outside by the status that a program may also choose itself. */
const ENDED_ON_WINDOWS = 1
const INTERRUPTED_AT_MOST = 2
const LAST_LINES = 6

/** Brings a signed release in, up to the mark `ready`. Wherever this is cut off, no mark names what it left. */
export async function bringIn(installation: Installation, feed: Feed, release: Release, stall = STALL_MS) {
  const { incoming } = installation
  const [archive, unpacked] = [join(incoming, 'archive'), join(incoming, 'unpacked')]
  const folder = join(installation.versions, release.version)
  await remove(incoming)
  try {
    await mkdir(unpacked, { recursive: true })
    await writeFile(archive, checkedBytes(feed, release, stall))
    await unpack(archive, unpacked)
    await flush(unpacked)
    await remove(folder)
    // On Windows a virus scanner may still be reading.
    await retried(() => rename(unpacked, folder))
    syncFolder(installation.versions)
    const fault = await faultOf(installation, release.version)
    installation.write(fault === null ? 'ready' : 'refused', release.version)
    if (fault !== null) throw new Error('update_version_refused', { cause: fault })
  } finally {
    await remove(incoming).catch(() => {})
  }
}

export function remove(path: string): Promise<void> {
  return rm(path, { recursive: true, force: true, maxRetries: 5 })
}

/** Fails at its end unless these were the very bytes that the feed names. */
async function* checkedBytes(feed: Feed, release: Release, stall: number): AsyncGenerator<Uint8Array> {
  const stop = new AbortController()
  const timer = setTimeout(() => stop.abort(new Error('update_download_timeout')), stall)
  const hash = createHash('sha256')
  let size = 0
  try {
    for await (const piece of await feed.read(release.file, stop.signal)) {
      timer.refresh()
      if ((size += piece.length) > release.size) break
      hash.update(piece)
      yield piece
    }
  } finally {
    clearTimeout(timer)
  }
  if (size !== release.size || hash.digest('hex') !== release.sha256) throw new Error('update_digest_mismatch')
}

/** Inflated apart from the thread that answers the window; the archive's own reader would do it on that one. */
function unpack(archive: string, folder: string): Promise<void> {
  return new Promise((resolve, reject) => {
    const files = extract({ cwd: folder, strict: true, preserveOwner: false })
    files.on('close', resolve).on('error', reject)
    createReadStream(archive).on('error', reject).pipe(createZstdDecompress()).on('error', reject).pipe(files)
  })
}

async function flush(folder: string): Promise<void> {
  const entries = await readdir(folder, { recursive: true, withFileTypes: true })
  const files = entries.filter((entry) => entry.isFile() || process.platform !== 'win32')
  const waiting = [folder, ...files.map((entry) => join(entry.parentPath, entry.name))]
  const work = async (): Promise<void> => {
    for (let path = waiting.pop(); path; path = waiting.pop()) {
      if (path === folder && process.platform === 'win32') continue
      const file = await open(path, FLUSH_MODE)
      await file.sync().finally(() => file.close())
    }
  }
  // Two of the runtime's four threads for files: the others serve the user.
  await Promise.all([work(), work()])
}

async function retried(work: () => Promise<void>): Promise<void> {
  for (let attempt = 1; attempt < 5; attempt++) {
    try {
      return await work()
    } catch {
      await new Promise((resolve) => setTimeout(resolve, attempt * 500))
    }
  }
  return work()
}

/**
 * The version checks itself, unseen and on empty data. Answers why it may not be installed, or null. One that was
 * interrupted has not been judged, which fails.
 */
async function faultOf(installation: Installation, version: string): Promise<string | null> {
  const { said, status, signal } = await runSelfCheck(installation, version)
  const verdict = /^smoke: (?:OK|FAIL).*$/m.exec(said)?.[0]
  if (status === 0 && verdict === `smoke: OK ${version}`) return null
  if (verdict) return verdict
  const isInterrupted = signal
    ? INTERRUPTIONS.includes(signal)
    : status === ENDED_ON_WINDOWS && installation.countInterruption(version) <= INTERRUPTED_AT_MOST
  if (isInterrupted) throw new Error('update_check_interrupted')
  return `smoke: no verdict, ${signal ?? `status ${status}`}\n${said.split('\n').slice(-LAST_LINES).join('\n')}`.trim()
}

interface Outcome {
  said: string
  status: number | null
  signal: NodeJS.Signals | null
}

function runSelfCheck(installation: Installation, version: string): Promise<Outcome> {
  const check = spawn(...installation.command(version, ['--unseen']), {
    env: { ...process.env, QUILLBEAM_SMOKE: '1', QUILLBEAM_USER_DATA: join(installation.incoming, 'data') },
    stdio: ['ignore', 'pipe', 'pipe'],
    windowsHide: true,
    timeout: CHECK_MS,
    killSignal: 'SIGKILL',
  })
  const stop = (): void => void check.kill('SIGKILL')
  process.on('exit', stop)
  let said = ''
  for (const output of [check.stdout, check.stderr])
    output.setEncoding('utf8').on('data', (text: string) => (said += text))
  return new Promise<Outcome>((resolve, reject) => {
    check.on('error', reject).on('close', (status, signal) => resolve({ said, status, signal }))
  }).finally(() => process.off('exit', stop))
}
