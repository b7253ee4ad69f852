import { rename as renameNow } from 'node:fs/promises'
import { setTimeout as sleep } from 'node:timers/promises'

const HELD: unknown[] = ['EPERM', 'EACCES', 'EBUSY']
const TRIES = 10

/**
 * Gives a new file or folder its name, within three seconds. On Windows a virus scanner, the search or OneDrive holds each of
 * them for a moment.
 */
export async function rename(from: string, to: string): Promise<void> {
  for (let tried = 1; tried < TRIES; tried++) {
    try {
      return await renameNow(from, to)
    } catch (error) {
      if (!HELD.includes((error as NodeJS.ErrnoException).code)) throw error
      await sleep(tried * 65)
    }
  }
  return renameNow(from, to)
}
