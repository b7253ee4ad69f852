import { messageOf } from '../../core/failureCodes.ts'
import type { IndexedFile } from '../../core/intakeRecords.ts'
import type { Language } from '../../core/siteRecords.ts'
import { logEntry } from '../app/log.ts'
import { documentLanguage } from '../app/storedSettings.ts'
import { indexer } from './indexerClient.ts'

// One file on its way into the dossier. A pass over the folder and the watch may read it at the same time: what counts is
// the reading that began last.

const readSeq = new Map<string, number>()
let readCounter = 0

/** Null when the file cannot be read, when a later reading of it has begun, or when nobody wants it any more. */
export async function readForDossier(
  siteId: string | null,
  path: string,
  stillWanted: () => boolean,
  language?: Language,
): Promise<IndexedFile | null> {
  const number = startRead(siteId, path)
  try {
    const file = await askTwice(() => indexer.read(path, language ?? documentLanguage()), stillWanted)
    if (!stillWanted() || !readIsLatest(siteId, path, number)) return null
    if (file.error) journalUnread(path, file.error)
    return file
  } catch (error) {
    if (stillWanted()) journalUnread(path, messageOf(error))
    return null
  } finally {
    if (readIsLatest(siteId, path, number)) readSeq.delete(keyOf(siteId, path))
  }
}

function startRead(siteId: string | null, path: string): number {
  readSeq.set(keyOf(siteId, path), ++readCounter)
  return readCounter
}

function readIsLatest(siteId: string | null, path: string, number: number): boolean {
  return readSeq.get(keyOf(siteId, path)) === number
}

function keyOf(siteId: string | null, path: string): string {
  return `${siteId ?? ''}|${path}`
}

let secondChances: Promise<unknown> = Promise.resolve()

/**
 * A file that ends the process takes those along that were read beside it. Each gets a second chance, one after the other, so
 * that only the guilty one is lost.
 */
export async function askTwice<T>(ask: () => Promise<T>, stillWanted: () => boolean): Promise<T> {
  try {
    return await ask()
  } catch (error) {
    if ((error as Error).message !== 'indexer_stopped' || !stillWanted()) throw error
    const again = secondChances.then(() => {
      if (!stillWanted()) throw error
      return ask()
    })
    secondChances = again.catch(() => {})
    return again
  }
}

function journalUnread(path: string, reason: string): void {
  logEntry('error', 'indexer', `fichier non lu : ${path} : ${reason}`)
}
