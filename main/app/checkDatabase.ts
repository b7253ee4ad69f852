import { existsSync, statSync } from 'node:fs'
import { DatabaseSync } from 'node:sqlite'
import { pathToFileURL } from 'node:url'
import { requireKnownSchema, SCHEMA_VERSION, schemaOf } from './migrations.ts'

// SQLite writes as soon as it has a file open: it folds the log into it, or throws the log away. A file that is damaged,
// or that a later version wrote, must stay as it is, so it is read first in a way that cannot write.

const CORRUPT = 11
const NOT_A_DATABASE = 26

/** A row that is not there although another one names it, and a text that SQLite finds to be no JSON. */
const FOUND_LATER = ['state_incomplete', 'malformed JSON']

/** Whether the database has failed on a damaged file, or on one that is no database. */
export function isDamage(error: unknown): boolean {
  const { errcode, message } = (error ?? {}) as { errcode?: unknown; message?: string }
  if (FOUND_LATER.includes(message ?? '')) return true
  return typeof errcode === 'number' && [CORRUPT, NOT_A_DATABASE].includes(errcode & 0xff)
}

/**
 * Refuses a file in which something is damaged that every site needs. Damage within one site shows when that is opened:
 * to look for it here, all would have to be read.
 */
export function lookWithoutWriting(path: string): void {
  const size = sizeOf(path)
  // SQLite would take it for a new file, and delete the log, which is all that is left.
  if (size === 0 && sizeOf(`${path}-wal`) > 0) throw damage()
  if (size === 0) return
  let db: DatabaseSync | undefined
  try {
    db = new DatabaseSync(readOnlyAddress(path), { readOnly: true, timeout: 3000 })
    requireKnownSchema(db)
    readWhatTheStartNeeds(db)
  } catch (error) {
    // Anything else is for the real opening to mend, such as a write that was cut off, or to report.
    if (isDamage(error) || (error as Error).message === 'database_version_unsupported') throw error
  } finally {
    db?.close()
  }
}

/** Even a reader makes a log where there is none, and writes the log's index anew. */
function readOnlyAddress(path: string): URL {
  const address = pathToFileURL(path)
  if (sizeOf(`${path}-wal`) + sizeOf(`${path}-journal`) === 0) address.search = 'immutable=1'
  else if (existsSync(`${path}-shm`)) address.search = 'readonly_shm=1'
  return address
}

function readWhatTheStartNeeds(db: DatabaseSync): void {
  const schema = schemaOf(db)
  if (schema === undefined) return
  // A migration goes through every document.
  const needed = schema === SCHEMA_VERSION ? `kind IN ('settings', 'site')` : 'true'
  if (db.prepare(`SELECT 1 FROM documents WHERE ${needed} AND NOT json_valid(json)`).get()) throw damage()
  db.prepare('SELECT blob FROM secrets').all()
  if (schema !== SCHEMA_VERSION) return
  // What each save goes through: the last page of a table, where rows are added, and its small companions. With one of
  // these damaged every site would open, none could be saved, and the application not quit.
  for (const query of WAYS_OF_A_SAVE) db.prepare(query).get()
}

const WAYS_OF_A_SAVE = [
  'SELECT max(number) FROM records',
  'SELECT count(*) FROM records INDEXED BY records_site',
  'SELECT max(seq) FROM sqlite_sequence',
  'SELECT max(rowid) FROM documents',
  'SELECT count(*) FROM documents INDEXED BY sqlite_autoindex_documents_1',
]

function sizeOf(path: string): number {
  return statSync(path, { throwIfNoEntry: false })?.size ?? 0
}

/** Damage that SQLite does not notice, told as it tells its own. */
export function damage(): Error {
  return Object.assign(new Error('database disk image is malformed'), { errcode: CORRUPT })
}
