import { type ChildProcess, spawn, spawnSync } from 'node:child_process'
import { existsSync, readFileSync, readlinkSync, realpathSync, rmSync, statSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import type { Duplex } from 'node:stream'
import { listenTo } from './lastErrorOutput.ts'
import { LINUX_BROWSERS, MACOS_BROWSERS, WINDOWS_BROWSERS } from './supportedBrowsers.ts'

// The user's own Chromium-family browser: found, started and steered over two pipes, without an open port.

/** An event of the browser, or of one of its pages when it names a session. */
export interface BrowserEvent {
  method: string
  params: any
  sessionId?: string
}

export interface Browser {
  send(method: string, params?: object, sessionId?: string): Promise<any>
  on(listener: (event: BrowserEvent) => void): void
  /** Settles with the exit status once the process has ended. */
  readonly ended: Promise<number | null>
  /** Once it has ended, unasked and not in order: how, and its last words. */
  failure: Promise<string> | null
  close(): Promise<void>
  kill(): void
}

/** A page that a browser has made, and how it is spoken to. */
export interface Opened {
  browser: Browser
  session: string
  target: string
  /** Gives the page's browser its pass again. */
  admit: () => Promise<unknown>
  /** Lets the window's first page load, which has been asked for already. */
  release?: () => Promise<void>
}

/** The path of a browser that can carry the window, or null. */
export function findBrowser(platform = process.platform, env = process.env): string | null {
  return findBrowsers(platform, env)[0] ?? null
}

/** All of them, the preferred first. */
export function findBrowsers(platform = process.platform, env = process.env): string[] {
  const found = new Map<string, string>()
  for (const path of candidates(platform, env).filter((one) => existsSync(one))) {
    // One browser may have several names.
    const real = realpathSync(path)
    if (!found.has(real)) found.set(real, path)
  }
  // A browser from the snap store may not write to hidden folders: any other is better.
  return [...found.values()].toSorted((one, other) => Number(isSnap(one)) - Number(isSnap(other)))
}

function candidates(platform: NodeJS.Platform, env: NodeJS.ProcessEnv): string[] {
  if (platform === 'darwin') return MACOS_BROWSERS.map((name) => `/Applications/${name}.app/Contents/MacOS/${name}`)
  if (platform === 'win32') {
    const roots = [env['ProgramFiles'], env['ProgramFiles(x86)'], env['LocalAppData'] ?? env['LOCALAPPDATA']]
    return WINDOWS_BROWSERS.flatMap((path) => roots.flatMap((root) => (root ? [join(root, path)] : [])))
  }
  const folders = (env['PATH'] ?? '').split(delimiter).filter(Boolean)
  return LINUX_BROWSERS.flatMap((name) => folders.map((folder) => join(folder, name)))
}

export function isSnap(path: string): boolean {
  try {
    // Either a link to the store's own starter, or a short script that calls it.
    if (realpathSync(path).endsWith('/snap') || path.startsWith('/snap/')) return true
    return statSync(path).size < 10_000 && readFileSync(path, 'utf8').includes('/snap/')
  } catch {
    return false
  }
}

const QUIET = [
  '--no-first-run',
  '--no-default-browser-check',
  '--no-pings',
  '--webrtc-ip-handling-policy=disable_non_proxied_udp',
  '--disable-background-networking',
  '--disable-client-side-phishing-detection',
  '--disable-component-extensions-with-background-pages',
  '--disable-component-update',
  '--disable-default-apps',
  '--disable-domain-reliability',
  '--disable-extensions',
  '--disable-sync',
  '--disable-breakpad',
  '--disable-session-crashed-bubble',
  '--hide-crash-restore-bubble',
  '--disable-features=Translate,MediaRouter,OptimizationHints',
  // The browser's own passwords are never used: it must not ask the user to unlock a key store for them.
  '--password-store=basic',
  '--use-mock-keychain',
  // A covered or minimised window still saves on time.
  '--disable-background-timer-throttling',
  '--disable-backgrounding-occluded-windows',
  '--disable-renderer-backgrounding',
]

export function startBrowser(path: string, profile: string, args: string[]): Browser {
  endLeftOver(profile)
  // It refuses to start as root with its sandbox, and warns on every page without it.
  const root = process.getuid?.() === 0 ? ['--no-sandbox', '--test-type'] : []
  const process_ = spawn(
    path,
    [...QUIET, ...root, '--remote-debugging-pipe', `--user-data-dir=${profile}`, ...args],
    // In a group of its own: Ctrl+C in a terminal must reach the main part alone, which closes the window in order.
    {
      stdio: ['ignore', 'ignore', 'pipe', 'pipe', 'pipe'],
      detached: process.platform !== 'win32',
      env: { ...process.env, ...accentedNames(), ...OUT_OF_SHUTDOWNS },
    },
  )
  return steer(process_)
}

/**
 * Linux tells of a shutdown over its system bus. A browser that heard of it would end before its page has saved; the main
 * part hears of it, and closes the window in order.
 */
const OUT_OF_SHUTDOWNS = { DBUS_SYSTEM_BUS_ADDRESS: 'unix:path=/dev/null' }

/**
 * Under a locale that is not installed, or not UTF-8, the browser loses files whose names have accents, its own in such a
 * folder too.
 */
function accentedNames(): object {
  if (process.platform !== 'linux') return {}
  const { stdout } = spawnSync('locale', ['charmap'], { encoding: 'utf8' })
  return stdout?.trim() === 'UTF-8' ? {} : { LC_ALL: 'C.UTF-8' }
}

function steer(child: ChildProcess): Browser {
  const writer = child.stdio[3] as Duplex
  const reader = child.stdio[4] as Duplex
  const waiting = new Map<number, { resolve: (value: unknown) => void; reject: (error: Error) => void }>()
  const listeners = new Set<(event: BrowserEvent) => void>()
  let lastId = 0
  let gone = false
  let hasAnswered = false
  let isClosing = false
  const lastWords = listenTo(child)

  const ended = new Promise<number | null>((resolve) => {
    const end = (code: number | null, how: string) => {
      // A white window that the user has closed: the browser obeys somebody else.
      if (!gone && !isClosing && !hasAnswered && code === 0) browser.failure = Promise.resolve('browser_silent')
      else if (!gone && !isClosing && code !== 0) browser.failure = lastWords(how)
      gone = true
      process.off('exit', browser.kill)
      for (const { reject } of waiting.values()) reject(new Error('window_gone'))
      waiting.clear()
      resolve(code)
    }
    child.once('exit', (code, signal) => end(code, signal ?? `status ${code}`))
    child.once('error', (error) => end(null, error.message))
  })
  writer.on('error', () => {})
  reader.on('error', () => {})

  let pieces: Buffer[] = []
  reader.on('data', (chunk: Buffer) => {
    let from = 0
    for (let end = chunk.indexOf(0); end >= 0; end = chunk.indexOf(0, from)) {
      pieces.push(chunk.subarray(from, end))
      receive(Buffer.concat(pieces).toString('utf8'))
      pieces = []
      from = end + 1
    }
    if (from < chunk.length) pieces.push(chunk.subarray(from))
  })

  function receive(text: string): void {
    const message = JSON.parse(text)
    hasAnswered = true
    if (message.id === undefined) {
      for (const listener of listeners) listener(message)
      return
    }
    const call = waiting.get(message.id)
    waiting.delete(message.id)
    if (message.error) call?.reject(new Error(message.error.message))
    else call?.resolve(message.result)
  }

  const browser: Browser = {
    ended,
    failure: null,
    on: (listener) => void listeners.add(listener),
    send(method, params = {}, sessionId) {
      if (gone) return Promise.reject(new Error('window_gone'))
      const id = ++lastId
      writer.write(`${JSON.stringify({ id, method, params, sessionId })}\0`)
      return new Promise((resolve, reject) => waiting.set(id, { resolve, reject }))
    },
    async close() {
      isClosing = true
      browser.send('Browser.close').catch(() => {})
      const timer = setTimeout(browser.kill, 3000)
      await ended
      clearTimeout(timer)
    },
    kill() {
      if (!gone) end(child.pid)
    },
  }
  process.on('exit', browser.kill)
  return browser
}

/**
 * A browser may outlive a killed main part for a moment, or leave its mark in the profile when the machine went down.
 * Whoever starts one holds the lock on the user's data, so nothing else can be using this profile.
 */
export function endLeftOver(profile: string, platform = process.platform): void {
  if (platform === 'win32') return
  try {
    const pid = Number(readlinkSync(join(profile, 'SingletonLock')).split('-').at(-1))
    // The number may have been given to another program since.
    if (commandOf(pid, platform).includes(`--user-data-dir=${profile}`)) end(pid)
  } catch {
    // Nothing was left, the usual case.
  }
  for (const name of ['SingletonLock', 'SingletonCookie', 'SingletonSocket'])
    rmSync(join(profile, name), { force: true })
}

function commandOf(pid: number, platform: NodeJS.Platform): string {
  if (platform === 'linux') return readFileSync(`/proc/${pid}/cmdline`, 'utf8')
  return spawnSync('ps', ['-ww', '-p', String(pid), '-o', 'command='], { encoding: 'utf8' }).stdout ?? ''
}

function end(pid: number | undefined): void {
  try {
    if (pid) process.kill(pid, 'SIGKILL')
  } catch {
    // It had ended by itself.
  }
}
