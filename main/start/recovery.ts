import { join } from 'node:path'
import { resolveLanguage } from '../../core/dates.ts'
import { logEntry } from '../app/journal.ts'
import { shell } from '../app/platform.ts'
import { setMainLanguage, tm } from '../app/texts.ts'

/** The document database could not be opened, or failed while the engine started on it. */
export class BaseStartupError extends Error {
  constructor(cause: unknown) {
    super(cause instanceof Error ? cause.message : String(cause), { cause })
  }
}

export function databasePath(): string {
  return join(shell().folder('userData'), 'quillbeam.db')
}

/** Says why there is no window, then ends the application. Nothing on the disk is touched. */
export async function explainFailedStart(failure: Error): Promise<void> {
  const isDatabase = failure instanceof BaseStartupError
  try {
    await tell(isDatabase ? tm('main.recovery.title') : tm('main.recovery.startupTitle'), failure.message)
  } catch (error) {
    logEntry('error', 'engine', `dialogue de récupération indisponible : ${String(error)}`)
  }
  shell().quit()
}

/** Without a journal folder there is no place for the rest either: says so and ends with a failure. */
export async function explainMissingJournal(error: unknown): Promise<never> {
  const reason = error instanceof Error ? error.message : String(error)
  console.error(reason)
  // The engine, which would have set it, has not started.
  setMainLanguage(resolveLanguage(null, shell().locale))
  await tell(tm('main.recovery.startupTitle'), reason).catch(() => {})
  return shell().exit(1)
}

function tell(message: string, reason: string): Promise<number> {
  return shell().desk.ask({
    kind: 'error',
    message,
    detail: tm('main.recovery.startupDetail', { path: databasePath(), reason }),
    buttons: [tm('main.recovery.quit')],
    defaultId: 0,
    cancelId: 0,
  })
}
