import { existsSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { resolveLanguage } from '../../core/chosenLanguage.ts'
import { messageOf } from '../../core/failureCodes.ts'
import { FEEDBACK_ADDRESS } from '../../core/makerAddresses.ts'
import type { Page } from '../../desktop/shell.ts'
import { isEngineRunning } from '../app/engine.ts'
import { isDamage } from '../app/checkDatabase.ts'
import { logEntry } from '../app/log.ts'
import { shell } from '../app/runningShell.ts'
import { setMainLanguage, reasonText, tm } from '../app/lookUpText.ts'

/** The document database could not be opened, or failed while the engine started on it. */
export class BaseStartupError extends Error {
  override name = 'BaseStartupError'

  constructor(cause: unknown) {
    super(messageOf(cause), { cause })
  }
}

export function databasePath(): string {
  return join(shell().folder('userData'), 'quillbeam.db')
}

/** Whether a fresh database would cure the failure. It cures no full disk, and a later version's file needs no cure. */
export function canResetBase(error: Error): boolean {
  return error instanceof BaseStartupError && (error.message.startsWith('database_recovery_') || isDamage(error.cause))
}

/** The engine as the repair of its database needs it. */
export interface Engine {
  /** Lets go of the database. */
  close(): void
  /** Answers why it did not start, if it did not. */
  start(): Error | null
}

const [LEAVE, REVEAL, FRESH] = [0, 1, 2]

/**
 * The dialog that stands in for the window at a start, or before the open one when damage shows later. True once the engine
 * runs on a repaired database, false when the user leaves it as it is.
 */
export async function recoverBase(first: Error, engine: Engine, parent?: Page): Promise<boolean> {
  const path = databasePath()
  try {
    for (let failure: Error | null = first; failure;) {
      const answer = await askWhatToDo(failure, path, parent)
      if (answer === REVEAL) await reveal(existsSync(path) ? path : dirname(path))
      else if (answer === FRESH) failure = await reset(path, engine)
      else return false
    }
    return true
  } catch (error) {
    logEntry('error', 'engine', `dialogue de récupération indisponible : ${String(error)}`)
    return false
  }
}

/** One click, or one save that is tried again, comes upon the same damage several times. */
const QUIET_MS = 10_000
let quietUntil = 0

/** Offers the repair when a request has come upon damage, unless the user has just left it for later. */
export async function offerRepair(cause: unknown, engine: Engine, window: Page): Promise<boolean> {
  if (Date.now() < quietUntil) return false
  quietUntil = Infinity
  try {
    return await recoverBase(new BaseStartupError(cause), engine, window)
  } finally {
    quietUntil = Date.now() + QUIET_MS
  }
}

function askWhatToDo(failure: Error, path: string, parent?: Page): Promise<number> {
  const values = { path, reason: reasonText(failure.message) }
  const works = isEngineRunning()
  const buttons = [tm(works ? 'main.recovery.later' : 'main.recovery.quit'), tm('main.recovery.reveal')]
  const texts = canResetBase(failure)
    ? {
        message: tm(works ? 'main.recovery.damaged' : 'main.recovery.title'),
        detail: tm('main.recovery.detail', { ...values, address: FEEDBACK_ADDRESS }),
        buttons: [...buttons, tm('main.recovery.fresh')],
      }
    : { message: tm('main.recovery.startupTitle'), detail: tm('main.recovery.startupDetail', values), buttons }
  return shell().desk.ask({ kind: 'error', parent, ...texts, defaultId: LEAVE, cancelId: LEAVE })
}

/** Answers what went wrong, if anything did. The engine goes on if it ran before, whether or not the repair succeeds. */
async function reset(path: string, engine: Engine): Promise<Error | null> {
  const { preserveAndResetBase } = await import('./replaceDamagedDatabase.ts')
  const works = isEngineRunning()
  if (works) engine.close()
  try {
    const archive = preserveAndResetBase(path)
    logEntry('error', 'engine', `base préservée (${archive}), nouvelle base`)
    void reveal(archive)
    return engine.start()
  } catch (error) {
    const failure = new BaseStartupError(`database_recovery_failed: ${messageOf(error)}`)
    logEntry('error', 'engine', `récupération interrompue : ${failure.message}`)
    return (works && engine.start()) || failure
  }
}

/** A machine without a file manager can be recovered all the same. */
function reveal(path: string): Promise<void> {
  return shell()
    .desk.reveal(path)
    .catch((error) => logEntry('error', 'engine', `affichage impossible : ${messageOf(error)}`))
}

/** Without a journal folder there is no place for the rest either: says so and ends with a failure. */
export async function explainMissingJournal(error: unknown): Promise<never> {
  const reason = messageOf(error)
  console.error(reason)
  // The engine, which would have set it, has not started.
  setMainLanguage(resolveLanguage(null, shell().locale))
  await shell()
    .desk.ask({
      kind: 'error',
      message: tm('main.recovery.startupTitle'),
      detail: tm('main.recovery.startupDetail', { path: databasePath(), reason: reasonText(reason) }),
      buttons: [tm('main.recovery.quit')],
      defaultId: 0,
      cancelId: 0,
    })
    .catch(() => {})
  return shell().exit(1)
}
