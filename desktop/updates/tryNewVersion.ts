import { spawn } from 'node:child_process'
import { setTimeout as wait } from 'node:timers/promises'
import type { Installation } from './installation.ts'

// The launcher always starts the version that is known to work. That one starts the next and watches it: the new one
// renames `next` to `current` once it stands, or the old one renames it to `refused`. Whoever comes first decides.

const PATIENCE_MS = 90_000
const RELAUNCH = '--relaunch'
const windows = process.platform === 'win32'

/** How a version on trial ends when Quillbeam is running already. That is no fault of its own. */
const ALREADY_RUNNING = 75

/** Before anything else. Ends this process where the next version has taken its place. */
export async function giveWay(installation: Installation, patience = PATIENCE_MS): Promise<void> {
  await endOfCaller()
  // In a folder that cannot be written, no mark moves on either.
  await dropOvertaken(installation).catch(() => {})
  const next = installation.read('next')
  if (!next || next === installation.running) return
  const trial = spawn(...installation.command(next, ownArguments()), {
    // On Windows it shares the console of this process, which nobody sees. Detached or with this output it would have
    // none, and each program that it starts would show one of its own.
    stdio: windows ? 'ignore' : ['ignore', 'inherit', 'inherit'],
    windowsHide: true,
  })
  let isOver = false
  const ended = new Promise((end) => trial.on('exit', end).on('error', end)).then(() => (isOver = true))
  const isUndecided = (): boolean => installation.read('next') === next
  for (let waited = 0; waited < patience && !isOver && isUndecided(); waited += 50) await wait(50)
  if (trial.exitCode === ALREADY_RUNNING) process.exit(0)
  try {
    installation.move('next', 'refused')
  } catch {
    if (installation.read('current') === next) {
      // Windows would end it together with this process, which holds nothing yet and only waits.
      if (windows) await ended
      process.exit(0)
    }
  }
  trial.kill('SIGKILL')
  await ended
}

/**
 * A package that the user has unpacked over the folder finds the marks of the version before it. They must neither refuse
 * it nor bring back an older version, which may not open its database.
 */
async function dropOvertaken(installation: Installation): Promise<void> {
  if (installation.read('current') !== installation.running) return
  for (const mark of ['ready', 'next', 'refused'] as const) {
    const version = installation.read(mark)
    if (!version) continue
    const { default: gt } = await import('semver/functions/gt.js')
    if (!gt(version, installation.running)) installation.drop(mark)
  }
}

export function isOnTrial(installation: Installation): boolean {
  if (installation.read('current') === installation.running) return false
  return [installation.read('next'), installation.read('refused')].includes(installation.running)
}

/** Makes the version on trial the one that the launcher starts. Fails when it has been given up meanwhile. */
export function takeOver(installation: Installation): void {
  if (installation.read('next') !== installation.running) throw new Error('update_version_refused')
  installation.move('next', 'current')
}

/** Ends a version on trial that has found another instance, which has shown its window. */
export function withdraw(): never {
  return process.exit(ALREADY_RUNNING)
}

/** Starts the application again once this process has ended. */
export function relaunch(installation: Installation): void {
  const args = [...ownArguments(), `${RELAUNCH}=${process.pid}`]
  // On Windows the launcher alone can start it with a console that nobody sees, and outside the reach of this process.
  const [program, given] = windows ? [installation.launcher, args] : installation.command(installation.running, args)
  spawn(program, given, { stdio: ['pipe', 'ignore', 'ignore'], detached: true }).on('error', () => {})
}

/** The process that asked for this one holds the lock on the user's data until it ends, and its input with it. */
async function endOfCaller(): Promise<void> {
  const caller = process.argv.find((argument) => argument.startsWith(RELAUNCH))?.split('=')[1]
  if (!caller) return
  if (!windows) return void (await new Promise((ended) => process.stdin.on('close', ended).resume()))
  // The launcher hands on no input. Another process may be given the number later.
  for (let waited = 0; waited < PATIENCE_MS && isRunning(Number(caller)); waited += 50) await wait(50)
}

function isRunning(pid: number): boolean {
  try {
    return process.kill(pid, 0)
  } catch {
    return false
  }
}

function ownArguments(): string[] {
  return process.argv.slice(2).filter((argument) => !argument.startsWith(RELAUNCH))
}
