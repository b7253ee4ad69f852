import { type ChildProcess, execFileSync, spawn } from 'node:child_process'
import {
  closeSync,
  existsSync,
  mkdirSync,
  openSync,
  readdirSync,
  readFileSync,
  renameSync,
  writeFileSync,
} from 'node:fs'
import { userInfo } from 'node:os'
import { join } from 'node:path'
import { ownDisplay } from '../../scenarios/display.ts'
import { startRelay } from './relay.ts'

// A Windows of its own under Wine, with stand-ins for what Wine lacks (standIns.c).

const SYSTEM = 'windows/system32'
const STAND_INS = {
  [`Program Files (x86)/Microsoft/Edge/Application/msedge.exe`]: ['-DBROWSER', '-mwindows', '-lws2_32'],
  [`${SYSTEM}/WindowsPowerShell/v1.0/powershell.exe`]: ['-DPOWERSHELL'],
  [`${SYSTEM}/bcryptprimitives.dll`]: ['-DRANDOM', '-shared', '-ladvapi32'],
}

interface StartOptions {
  cwd?: string
  env?: NodeJS.ProcessEnv
  said?: string
}

export async function windowsMachine(home: string) {
  const drive = join(home, 'wine', 'drive_c')
  /** Where a path of that Windows lies on this machine. */
  const here = (path: string): string =>
    path.replaceAll('\\', '/').replace(/^([a-z]):/i, (_all, letter: string) => (/c/i.test(letter) ? drive : ''))
  const env: NodeJS.ProcessEnv = {
    HOME: home,
    PATH: process.env.PATH,
    DISPLAY: await ownDisplay(),
    WINEPREFIX: join(home, 'wine'),
    WINEARCH: 'win64',
    WINEDEBUG: '-all',
    // Neither offers to install what a real Windows has, nor a debugger. A fresh one has no runtime library of Visual C++.
    WINEDLLOVERRIDES: 'mscoree=;mshtml=;winedbg.exe=;vcruntime140=;vcruntime140_1=',
    // Under a locale that is not installed, names lose their accents.
    LC_ALL: 'C.UTF-8',
    LANG: 'fr_FR.UTF-8',
  }
  const wine = (...args: string[]): Buffer => execFileSync('wine', args, { env, stdio: 'ignore' })
  execFileSync('wineboot', ['--init'], { env, stdio: 'ignore' })
  wine('reg', 'add', 'HKCU\\Software\\Wine', '/v', 'Version', '/d', 'win10', '/f')
  mkdirSync(join(drive, 'desk'))
  for (const [path, options] of Object.entries(STAND_INS)) {
    const program = join(drive, path)
    mkdirSync(join(program, '..'), { recursive: true })
    const source = join(import.meta.dirname, 'standIns.c')
    execFileSync('x86_64-w64-mingw32-gcc', ['-O1', '-s', '-o', program, source, ...options])
  }
  env.BROWSER_RELAY = String(await startRelay(env, here))

  return {
    drive,
    /** The user's application data. */
    data: join(drive, 'users', userInfo().username, 'AppData', 'Roaming', 'Quillbeam'),
    here,
    /** Starts a program. What it says goes to a file: Node.js under Wine cannot write to a pipe of this side. */
    start(program: string, args: string[] = [], options: StartOptions = {}): ChildProcess {
      const output = openSync(options.said ?? '/dev/null', 'a')
      const child = spawn('wine', [program, ...args], {
        cwd: options.cwd,
        env: { ...env, ...options.env },
        stdio: ['ignore', output, output],
      })
      closeSync(output)
      return child
    },
    /** The numbers of the processes that run a program, by its name. */
    processes(name: string): string[] {
      return readdirSync('/proc').filter((id) => {
        try {
          return (
            /^\d+$/.test(id) &&
            readFileSync(`/proc/${id}/cmdline`, 'utf8').split('\0')[0]!.endsWith(`\\${name}`) &&
            readFileSync(`/proc/${id}/environ`, 'utf8').includes(env.WINEPREFIX!)
          )
        } catch {
          return false
        }
      })
    },
    /** Answers the dialog that is open, or the next. */
    answer(text: string): void {
      writeFileSync(join(drive, 'desk', 'given'), `${text}\r\n`)
      renameSync(join(drive, 'desk', 'given'), join(drive, 'desk', 'answer'))
    },
    /** What PowerShell was asked to show or to open, the oldest first. */
    asked(): Record<string, string>[] {
      const path = join(drive, 'desk', 'asked')
      if (!existsSync(path)) return []
      const lines = readFileSync(path, 'utf8').split('\n').slice(0, -1)
      return lines.map((line) => JSON.parse(line))
    },
    /** The titles of the console windows that the user sees. */
    consoles(): string[] {
      const windows = execFileSync('xwininfo', ['-root', '-tree'], { env, encoding: 'utf8' })
      return windows.split('\n').filter((line) => line.includes('conhost'))
    },
    /** Ends everything that runs on it. */
    end(): void {
      execFileSync('wineserver', ['--kill'], { env, stdio: 'ignore' })
    },
  }
}
