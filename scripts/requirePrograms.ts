import { spawnSync } from 'node:child_process'
import { accessSync, constants, existsSync, mkdirSync, mkdtempSync, readFileSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { delimiter, join } from 'node:path'
import { LINUX_BROWSERS } from '../desktop/supportedBrowsers.ts'

interface Need {
  /** Any one of these programs will do. */
  programs: string[]
  /** Debian's package that brings it. */
  apt: string
  /** Tells whether it is lacking, where its program is not one on PATH. */
  isLacking?: () => boolean
}

const browser: Need = {
  programs: LINUX_BROWSERS,
  // With its translations: what the browser says by itself is in the user's language. Debian packs its sandbox apart, and
  // without one it does not start where users may make no namespaces.
  apt: 'chromium chromium-l10n chromium-sandbox',
}
/** Root runs the browser without one. */
const sandbox: Need = {
  programs: [],
  apt: 'chromium-sandbox',
  isLacking: () => process.getuid?.() !== 0 && lacksSandbox(),
}
/** The second package tells which window is the user's, so that a dialog stays in front of it. */
const dialogs: Need = { programs: ['zenity'], apt: 'zenity x11-utils' }
const opener: Need = { programs: ['xdg-open'], apt: 'xdg-utils' }
const display: Need = { programs: ['Xvfb'], apt: 'xvfb' }
const windows: Need = { programs: ['openbox'], apt: 'openbox' }
const keyStore: Need = { programs: ['gnome-keyring-daemon'], apt: 'gnome-keyring dbus' }
/** What an application asks to hear of a shutdown, and what stands in for the one who answers. */
const shutdownLock: Need = { programs: ['systemd-inhibit'], apt: 'systemd' }
const shutdownNotice: Need = { programs: ['gdbus'], apt: 'libglib2.0-bin' }
const sessionKeeper: Need = {
  programs: [],
  apt: 'python3-dbusmock dbus-daemon',
  isLacking: () => !existsSync('/usr/lib/python3/dist-packages/dbusmock'),
}
const certificates: Need = { programs: ['openssl'], apt: 'openssl' }
const pdfTools: Need = { programs: ['pdftotext'], apt: 'poppler-utils' }
const ocr: Need = { programs: ['tesseract'], apt: 'tesseract-ocr tesseract-ocr-fra tesseract-ocr-eng' }
const camera: Need = { programs: ['ffmpeg'], apt: 'ffmpeg' }
const pointer: Need = { programs: ['xdotool'], apt: 'xdotool' }
/** In Debian's non-free part: its licence is free, but its voices come without their source. */
const voice: Need = { programs: ['pico2wave'], apt: 'libttspico-utils' }

/** Makes the launcher of the package for Windows. */
const windowsCompiler: Need = { programs: ['x86_64-w64-mingw32-gcc'], apt: 'gcc-mingw-w64-x86-64-win32' }
/** Runs that package. With a list of windows, in which a console would show. */
const wine: Need = { programs: ['wine'], apt: 'wine wine64' }
const windowList: Need = { programs: ['xwininfo'], apt: 'x11-utils' }

const needs = {
  open: [browser, dialogs, opener],
  test: [
    browser,
    display,
    windows,
    keyStore,
    shutdownLock,
    shutdownNotice,
    sessionKeeper,
    certificates,
    pdfTools,
    windowsCompiler,
  ],
  windowsPackage: [windowsCompiler],
  windows: [browser, display, windows, windowsCompiler, wine, windowList],
  films: [browser, display, windows, keyStore, camera, pointer, voice],
  bench: [browser, display, pdfTools, ocr, keyStore, certificates],
}

/** Installs the system's programs that a task needs, where this user may; elsewhere names the command to run. */
export function requirePrograms(task: keyof typeof needs): void {
  if (process.platform !== 'linux') return
  const missing = needs[task]
    .flatMap((need) => (need === browser ? [browser, sandbox] : need))
    .filter((need) => need.isLacking?.() ?? !need.programs.some(onPath))
  if (missing.length === 0) return
  const packages = missing.flatMap((need) => need.apt.split(' '))
  const command = ['apt-get', 'install', '-y', '--no-install-recommends', '-o', 'DPkg::Lock::Timeout=300', ...packages]
  const prefix = process.getuid?.() === 0 ? [] : spawnSync('sudo', ['-n', 'true']).status === 0 ? ['sudo', '-n'] : null
  if (prefix && onPath('apt-get')) {
    console.log(`Installing ${packages.join(', ')}…`)
    const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' }
    const run = (args: string[]): boolean => {
      const [program = '', ...rest] = [...prefix, ...args]
      return spawnSync(program, rest, { env, stdio: ['ignore', 'ignore', 'inherit'] }).status === 0
    }
    const sources = missing.includes(voice) ? withNonFree() : []
    // An old list brings an old browser. Where it cannot be brought up to date, it has to do.
    run(['apt-get', 'update', ...sources])
    if (run([...command, ...sources])) return
  }
  console.error(
    `Quillbeam needs programs that this system lacks. Install them with:\n  sudo apt-get update && sudo apt-get install -y ${packages.join(' ')}`,
  )
  // Without a dialog program the application still opens; without a browser there is nothing to open.
  if (task !== 'open' || missing.includes(browser)) process.exit(1)
}

/** Whether Debian's browser is there without its sandbox, for a user who cannot do without: one who may make no namespaces. */
export function lacksSandbox(folder = '/usr/lib/chromium', probe = 'unshare'): boolean {
  if (!existsSync(join(folder, 'chromium')) || existsSync(join(folder, 'chrome-sandbox'))) return false
  return spawnSync(probe, ['--user', 'true']).status !== 0
}

/** Options that let apt see Debian's non-free part, and leave the system's own lists as they are. */
function withNonFree(): string[] {
  const own = '/etc/apt/sources.list.d/debian.sources'
  if (!existsSync(own)) return []
  const folder = mkdtempSync(join(tmpdir(), 'quillbeam-apt-'))
  mkdirSync(join(folder, 'lists', 'partial'), { recursive: true })
  const sources = readFileSync(own, 'utf8').replace(/^Components:.*$/gm, 'Components: main non-free')
  writeFileSync(join(folder, 'debian.sources'), sources)
  const options = [
    'Dir::Etc::SourceList=/dev/null',
    `Dir::Etc::SourceParts=${folder}`,
    `Dir::State::Lists=${folder}/lists`,
  ]
  return options.flatMap((option) => ['-o', option])
}

function onPath(program: string): boolean {
  return (process.env.PATH ?? '').split(delimiter).some((folder) => {
    try {
      accessSync(join(folder, program), constants.X_OK)
      return true
    } catch {
      return false
    }
  })
}
