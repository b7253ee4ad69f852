import { createReadStream } from 'node:fs'

/** The main part gives the process up that answers nothing for five minutes. */
const PATIENCE_MS = 3 * 60_000

/** Has the system bring a file that lies only in the cloud, so that its reader's time is left for reading. */
export async function fetchFromCloud(path: string): Promise<void> {
  const { promise: tooLate, reject } = Promise.withResolvers<never>()
  const timer = setTimeout(() => reject(new Error('ETIMEDOUT: the cloud has not sent the file')), PATIENCE_MS)
  await Promise.race([readThrough(path), tooLate]).finally(() => clearTimeout(timer))
}

async function readThrough(path: string): Promise<void> {
  for await (const _ of createReadStream(path));
}
