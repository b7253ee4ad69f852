import { existsSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { resolveLanguage } from '../../core/dates.ts'
import { messageOf } from '../../core/failures.ts'
import { FEEDBACK_ADDRESS } from '../../core/settings.ts'
import { isDamage } from '../app/firstLook.ts'
import { logEntry } from '../app/log.ts'
import { shell } from '../app/platform.ts'
import { setMainLanguage, reasonText, tm } from '../app/texts.ts'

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

/** Whether an empty database would cure the failure. It cures no full disk, and a later version's file needs no cure. */
export function canResetBase(error: Error): boolean {
  return error instanceof BaseStartupError && (error.message.startsWith('database_recovery_') || isDamage(error.cause))
}

const [QUIT, REVEAL, FRESH] = [0, 1, 2]

/** The dialog that stands in for the window. True once the engine runs on an empty database, false for quitting. */
export async function recoverBase(first: Error, startEngine: () => Error | null): Promise<boolean> {
  const path = databasePath()
  try {
    for (let failure: Error | null = first; failure;) {
      const answer = await askWhatToDo(failure, path)
      if (answer === REVEAL) await reveal(existsSync(path) ? path : dirname(path))
      else if (answer === FRESH) failure = (await reset(path)) ?? startEngine()
      else return false
    }
    return true
  } catch (error) {
    logEntry('error', 'engine', `dialogue de récupération indisponible : ${String(error)}`)
    return false
  }
}

function askWhatToDo(failure: Error, path: string): Promise<number> {
  const values = { path, reason: reasonText(failure.message) }
  const buttons = [tm('main.recovery.quit'), tm('main.recovery.reveal')]
  const texts = canResetBase(failure)
    ? {
        message: tm('main.recovery.title'),
        detail: tm('main.recovery.detail', { ...values, address: FEEDBACK_ADDRESS }),
        buttons: [...buttons, tm('main.recovery.fresh')],
      }
    : { message: tm('main.recovery.startupTitle'), detail: tm('main.recovery.startupDetail', values), buttons }
  return shell().desk.ask({ kind: 'error', ...texts, defaultId: QUIT, cancelId: QUIT })
}

/** Answers what went wrong, if anything did. */
async function reset(path: string): Promise<Error | null> {
  try {
    const archive = (await import('./preservation.ts')).preserveAndResetBase(path)
    logEntry('error', 'engine', `base préservée (${archive}), nouvelle base`)
    void reveal(archive)
    return null
  } catch (error) {
    const failure = new BaseStartupError(`database_recovery_failed: ${messageOf(error)}`)
    logEntry('error', 'engine', `récupération interrompue : ${failure.message}`)
    return failure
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
      defaultId: QUIT,
      cancelId: QUIT,
    })
    .catch(() => {})
  return shell().exit(1)
}
