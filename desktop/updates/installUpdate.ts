import type { Channel, Feed, Shell, UpdateEvent, Updater } from '../shell.ts'
import type { UpdateClient } from './findUpdate.ts'
import { relaunch } from './tryNewVersion.ts'
import type { Installation } from './installation.ts'

interface UpdaterOptions {
  shell: Pick<Shell, 'on' | 'quit'>
  installation: Installation
  feed: Feed | null
  /** The folder of what the runtime has compiled. */
  compiled: string
  tell: (event: UpdateEvent) => void
}

/** From here on a version that is ready installs when the application quits. What fetches one is loaded at the first check. */
export function startUpdater({ shell, installation, feed, compiled, tell }: UpdaterOptions): Updater {
  let client: UpdateClient | undefined
  const install = (): void => {
    if (installation.read('ready')) installation.move('ready', 'next')
  }
  shell.on('will-quit', () => {
    try {
      install()
    } catch (error) {
      tell({ type: 'error', message: (error as Error).message })
    }
  })
  // An earlier run has fetched it, and did not end in order.
  const ready = installation.read('ready')
  if (ready) tell({ type: 'downloaded', version: ready })

  return {
    async check(channel: Channel) {
      tell({ type: 'checking' })
      if (!feed) return tell({ type: 'error', message: 'update_configuration_missing' })
      const { UpdateClient } = await import('./findUpdate.ts')
      client ??= new UpdateClient(installation, feed, compiled, tell)
      await client.check(channel).catch((error: Error) => tell({ type: 'error', message: error.message }))
    },

    quitAndInstall() {
      install()
      shell.on('will-quit', () => relaunch(installation))
      shell.quit()
    },
  }
}
