import { join } from 'node:path'
import { logEntry } from './journal.ts'
import { shell } from './platform.ts'
import { tm } from './texts.ts'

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
  try {
    await shell().desk.ask({
      kind: 'error',
      message: failure instanceof BaseStartupError ? tm('main.recovery.title') : tm('main.recovery.startupTitle'),
      detail: tm('main.recovery.startupDetail', { path: databasePath(), reason: failure.message }),
      buttons: [tm('main.recovery.quit')],
      defaultId: 0,
      cancelId: 0,
    })
  } catch (error) {
    logEntry('error', 'engine', `dialogue de récupération indisponible : ${String(error)}`)
  }
  shell().quit()
}

/** Without a journal folder there is no place for the rest either: says so and ends with a failure. */
export async function explainMissingJournal(error: unknown): Promise<never> {
  const reason = error instanceof Error ? error.message : String(error)
  console.error(reason)
  await shell()
    .desk.ask({
      kind: 'error',
      message: tm('main.recovery.startupTitle'),
      detail: tm('main.recovery.startupDetail', { path: databasePath(), reason }),
      buttons: [tm('main.recovery.quit')],
      defaultId: 0,
      cancelId: 0,
    })
    .catch(() => {})
  return shell().exit(1)
}
