import { spawn } from 'node:child_process'
import { setTimeout as wait } from 'node:timers/promises'
import type { Installation } from './installation.ts'

// The launcher always starts the version that is known to work. That one starts the next and watches it: the new one
// renames `next` to `current` once it stands, or the old one renames it to `refused`. Whoever comes first decides.

const PATIENCE_MS = 90_000
const RELAUNCH = '--relaunch'

/** How a version on trial ends when Quillbeam is running already. That is no fault of its own. */
const ALREADY_RUNNING = 75

/** Before anything else. Ends this process where the next version has taken its place. */
export async function giveWay(installation: Installation, patience = PATIENCE_MS): Promise<void> {
  // The process that asked for this one holds the lock on the user's data until it ends, and this input with it.
  if (process.argv.includes(RELAUNCH)) await new Promise((ended) => process.stdin.on('close', ended).resume())
  // In a folder that cannot be written, no mark moves on either.
  await dropOvertaken(installation).catch(() => {})
  const next = installation.read('next')
  if (!next || next === installation.running) return
  const trial = spawn(...installation.command(next, ownArguments()), {
    stdio: ['ignore', 'inherit', 'inherit'],
    // Windows would end it together with this process.
    detached: process.platform === 'win32',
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
    if (installation.read('current') === next) process.exit(0)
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
  const command = installation.command(installation.running, [...ownArguments(), RELAUNCH])
  spawn(...command, { stdio: ['pipe', 'ignore', 'ignore'], detached: true, windowsHide: true }).on('error', () => {})
}

function ownArguments(): string[] {
  return process.argv.slice(2).filter((argument) => argument !== RELAUNCH)
}
