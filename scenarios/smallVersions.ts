import { spawn } from 'node:child_process'
import { mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { basename, dirname, join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { writeLauncher } from '../scripts/packaging/launcher.ts'

// Versions of a few lines, to try updates on without the weight of the application. They start as it does, with the real
// hand-over, and then say who they are.

const source = (file: string): string => JSON.stringify(pathToFileURL(join(import.meta.dirname, '..', file)))

interface Manners {
  /** Lines that it runs in the place of passing its self-check. */
  check?: string
  /** Lines that it runs before it takes over. */
  start?: string
  /** Lines that it runs once it stands. They know `installation`, and `load`, which imports a file of the project. */
  work?: string
}

export function writeSmallVersion(folder: string, { check, start = '', work = '' }: Manners = {}): string {
  const version = basename(folder)
  const program = `
    import * as handover from ${source('desktop/updates/tryNewVersion.ts')}
    import { Installation } from ${source('desktop/updates/installation.ts')}
    const load = (file) => import(new URL(file, ${source('package.json')}))
    if (process.env.QUILLBEAM_SMOKE) {
      ${check ?? `console.log('smoke: OK ${version}')`}
    } else {
      const installation = new Installation(import.meta.dirname.slice(0, -'/main'.length), '${version}')
      await handover.giveWay(installation, Number(process.env.PATIENCE) || undefined);
      ${start}
      if (handover.isOnTrial(installation)) handover.takeOver(installation)
      console.log('${version} runs');
      ${work}
    }`
  mkdirSync(join(folder, 'main'), { recursive: true })
  writeFileSync(join(folder, 'node'), `#!/bin/sh\nexec '${process.execPath}' "$@"\n`, { mode: 0o755 })
  writeFileSync(join(folder, 'package.json'), '{"type":"module"}')
  writeFileSync(join(folder, 'main', 'main.js'), program)
  return folder
}

/** Installs version 1.0.0 in a folder, and answers the launcher. */
export function installSmallVersion(folder: string, manners?: Manners): string {
  writeSmallVersion(join(folder, 'versions', '1.0.0'), manners)
  writeFileSync(join(folder, 'current'), '1.0.0\n')
  return writeLauncher(folder, 'linux-x64')
}

/** Starts a launcher in a process group of its own. `said` ends with the last process that it led to. */
export function startLauncher(launcher: string, env?: NodeJS.ProcessEnv): { said: Promise<string>; killAll(): void } {
  const child = spawn(launcher, {
    env: { ...process.env, ...env },
    detached: true,
    stdio: ['ignore', 'pipe', 'ignore'],
  })
  let said = ''
  child.stdout.on('data', (text) => (said += text))
  return {
    said: new Promise((resolve) => child.on('close', () => resolve(said.trim()))),
    killAll: () => void process.kill(-child.pid!, 'SIGKILL'),
  }
}

/** Which version each mark beside a launcher names. */
export function marksOf(launcher: string): Record<string, string> {
  const folder = dirname(launcher)
  const marks = readdirSync(folder).filter((name) => ['ready', 'next', 'current', 'refused'].includes(name))
  return Object.fromEntries(marks.map((mark) => [mark, readFileSync(join(folder, mark), 'utf8').trim()]))
}
