import {
  closeSync,
  copyFileSync,
  existsSync,
  fstatSync,
  mkdirSync,
  openSync,
  readFileSync,
  readSync,
  rmSync,
  statSync,
  truncateSync,
  writeFileSync,
  writeSync,
} from 'node:fs'
import { dirname, join } from 'node:path'
import { DatabaseSync, type SQLOutputValue } from 'node:sqlite'
import { Base, ENCRYPTION_REFUSED } from '../app/database.ts'
import { isDamage } from '../app/checkDatabase.ts'
import { DOCUMENT, type Inventory, mendSites } from './mendedSites.ts'

// Carries what can still be read of a damaged database into a fresh one. A table is a tree of pages, and SQLite loses all
// that hangs on a damaged one. But the rows lie in the leaves, and each leaf can be read as a table of its own once the
// schema, on the first page, names it as one. So damage costs the rows that lie in it, and no others.

/** The first page of the file also tells where its parts lie, which is the same in every database. */
const PAGE = 4096
const TABLE_LEAF = 13
const CORRUPT = 11
const CONSTRAINT = 19

/** To which table a row belongs shows in the types of its values. */
const TABLES = {
  'text text text text text': 'documents',
  'text text null text text': 'documents',
  'null text text null null': 'records',
  'text blob text null null': 'secrets',
  'text text null null null': 'meta',
}

const INSERTS = {
  // A row that was written again may lie about in its former state.
  documents: `
    INSERT INTO documents SELECT :a, :b, :c, :d, :e WHERE json_valid(:d) ON CONFLICT (kind, id) DO UPDATE
    SET site_id = excluded.site_id, json = excluded.json, updated_at = excluded.updated_at
    WHERE excluded.updated_at > updated_at`,
  records: 'INSERT OR IGNORE INTO records VALUES (:number, :b, :c)',
  secrets: 'INSERT OR REPLACE INTO secrets VALUES (:a, :b, :c)',
  meta: 'INSERT OR REPLACE INTO meta VALUES (:a, :b)',
}

/**
 * Reads the copy of a database with those of its companions, all of which stay as they are, and writes what they hold into
 * a new database in `workshop`, a folder that is made anew. Answers its path. What is missing is noted in it.
 */
export function salvage(copy: string, suffixes: string[], workshop: string): string {
  rmSync(workshop, { recursive: true, force: true })
  mkdirSync(workshop, { mode: 0o700 })
  const damaged = join(workshop, 'damaged')
  const fresh = join(workshop, 'fresh')
  const bring = (wanted: string[]): void => {
    writeFileSync(damaged, '')
    for (const suffix of wanted) if (suffixes.includes(suffix)) copyFileSync(copy + suffix, damaged + suffix)
  }
  Base.open(fresh, ENCRYPTION_REFUSED).close()
  const firstPage = readFileSync(fresh).subarray(0, PAGE)
  foldLogIn(damaged, bring, firstPage)
  const inventory = takeInventory(damaged)
  const leaves = leavesOf(damaged)
  layFirstPage(damaged, firstPage)
  carryOver(damaged, leaves, fresh)
  // What an earlier version wrote is first carried forward.
  Base.open(fresh, ENCRYPTION_REFUSED).close()
  rmSync(damaged)
  noteLosses(fresh, inventory, dirname(copy))
  return fresh
}

function noteLosses(fresh: string, inventory: Inventory, archive: string): void {
  const db = new DatabaseSync(fresh)
  try {
    // One whole file, with no log beside it.
    db.exec('PRAGMA journal_mode = DELETE; BEGIN')
    const losses = mendSites(db, inventory, archive)
    db.prepare(`INSERT OR REPLACE INTO documents VALUES ('settings', 'losses', NULL, ?, ?)`).run(
      JSON.stringify(losses),
      new Date().toISOString(),
    )
    db.exec('COMMIT')
  } finally {
    db.close()
  }
}

/** The log may hold a sound version of the very page that is damaged. */
function foldLogIn(path: string, bring: (suffixes: string[]) => void, firstPage: Buffer): void {
  const whole = ['', '-journal', '-wal']
  const attempts = [
    () => bring(whole),
    // Without a first page, or with much of the file gone, SQLite would not look at the log.
    () => {
      bring(whole)
      const least = firstPage.readUInt32BE(28) * PAGE
      truncateSync(path, Math.max(statSync(path).size, sizeInLog(`${path}-wal`), least))
      layFirstPage(path, firstPage)
    },
  ]
  for (const attempt of attempts) {
    attempt()
    if (statSync(path).size > 0 && opens(path)) return
  }
  bring([''])
}

/** How large the log says that the database is, in each of the 24 bytes before a page. */
function sizeInLog(path: string): number {
  const log = existsSync(path) ? readFileSync(path) : Buffer.alloc(0)
  let pages = 0
  for (let frame = 32; frame + 24 + PAGE <= log.length; frame += 24 + PAGE) {
    pages = Math.max(pages, log.readUInt32BE(frame + 4))
  }
  return pages * PAGE
}

function opens(path: string): boolean {
  const db = new DatabaseSync(path)
  try {
    db.exec('SELECT count(*) FROM sqlite_schema; PRAGMA wal_checkpoint(TRUNCATE)')
    return true
  } catch (error) {
    // On a full disk the log has to stay.
    if (!isDamage(error)) throw error
    return false
  } finally {
    db.close()
  }
}

/** The names that the first versions gave to the kinds. */
const FRENCH = { etat: 'state', chantier: 'site', reglages: 'settings' }

/** Both a table and its index name every row. One of them is enough, if it can be read to its end. */
function takeInventory(path: string): Inventory {
  const db = new DatabaseSync(path)
  let isSound = true
  const names = (table: string, name: string): Set<string> | null => {
    const found = new Set<string>()
    let isWhole = false
    for (const way of [`INDEXED BY sqlite_autoindex_${table}_1`, 'NOT INDEXED']) {
      try {
        for (const row of db.prepare(`SELECT ${name} AS name FROM ${table} ${way}`).iterate())
          found.add(row.name as string)
        isWhole = true
      } catch {
        // What came before the damage counts.
        isSound = false
      }
    }
    return isWhole ? found : null
  }
  const documents = names('documents', DOCUMENT)
  const secrets = names('secrets', 'id')
  db.close()
  const translated = [...(documents ?? [])].map((name) => {
    const [kind = ''] = name.split(' ', 1)
    return kind in FRENCH ? FRENCH[kind as keyof typeof FRENCH] + name.slice(kind.length) : name
  })
  if (secrets?.delete('modele-cle')) secrets.add('model-key')
  return { documents: documents && new Set(translated), secrets, isSound }
}

/** The numbers of the pages on which rows lie. Those of pages that are no longer in use are old. */
function leavesOf(path: string): number[] {
  const file = openSync(path, 'r')
  const count = Math.floor(fstatSync(file).size / PAGE)
  const read = (page: number, at: number, length: number): Buffer => {
    const bytes = Buffer.alloc(length)
    readSync(file, bytes, 0, length, (page - 1) * PAGE + at)
    return bytes
  }
  const unused = new Set<number>()
  // Each page of this list names the next one, then how many it lists, then those.
  for (let page = read(1, 32, 4).readUInt32BE(); page > 0 && page <= count && !unused.has(page);) {
    unused.add(page)
    const list = read(page, 0, PAGE)
    const listed = Math.min(list.readUInt32BE(4), PAGE / 4 - 2)
    for (let at = 0; at < listed; at++) unused.add(list.readUInt32BE(8 + 4 * at))
    page = list.readUInt32BE()
  }
  const leaves = []
  for (let page = 2; page <= count; page++) {
    if (!unused.has(page) && read(page, 0, 1)[0] === TABLE_LEAF) leaves.push(page)
  }
  closeSync(file)
  return leaves
}

/** Puts the first page of a new database over that of the file. It knows of no pages that are out of use. */
function layFirstPage(path: string, firstPage: Buffer): void {
  const page = Buffer.from(firstPage)
  const file = openSync(path, 'r+')
  page.writeUInt32BE(Math.max(1, Math.floor(fstatSync(file).size / PAGE)), 28)
  writeSync(file, page, 0, PAGE, 0)
  closeSync(file)
}

function carryOver(damaged: string, leaves: number[], fresh: string): void {
  const from = new DatabaseSync(damaged)
  const to = new DatabaseSync(fresh)
  try {
    nameLeaves(from, leaves)
    // Nobody needs half of it, and a log would take as much room again.
    to.exec('PRAGMA journal_mode = MEMORY; PRAGMA synchronous = OFF; BEGIN')
    const inserts = Object.fromEntries(
      Object.entries(INSERTS).map(([table, insert]) => {
        const statement = to.prepare(insert)
        statement.setAllowUnknownNamedParameters(true)
        return [table, statement]
      }),
    )
    for (const row of rowsOf(from, leaves)) {
      const { types, ...values } = row
      const table = TABLES[types as keyof typeof TABLES]
      // A text whose end is rubbish is no JSON, and refused.
      if (table) unless(CONSTRAINT, () => inserts[table]!.run(values))
    }
    // Its version may be lost, and the first one is known by its French names.
    to.exec(`UPDATE meta SET value = '1' WHERE EXISTS (SELECT 1 FROM documents WHERE kind = 'etat'); COMMIT`)
  } finally {
    from.close()
    to.close()
  }
}

/** Makes a table of each leaf. */
function nameLeaves(db: DatabaseSync, leaves: number[]): void {
  db.enableDefensive(false)
  db.exec('PRAGMA writable_schema = ON; BEGIN; DELETE FROM sqlite_schema')
  const name = db.prepare(`
    INSERT INTO sqlite_schema VALUES ('table', ?1, ?1, ?2, 'CREATE TABLE ' || ?1 || ' (a, b, c, d, e)')`)
  for (const page of leaves) name.run(`leaf${page}`, page)
  db.exec('COMMIT; PRAGMA writable_schema = RESET')
}

function* rowsOf(db: DatabaseSync, leaves: number[]): Generator<Record<string, SQLOutputValue>> {
  const types = ['a', 'b', 'c', 'd', 'e'].map((column) => `typeof(${column})`).join(` || ' ' || `)
  for (const page of leaves) {
    const numbers = unless(CORRUPT, () => db.prepare(`SELECT rowid AS number FROM leaf${page}`).all()) ?? []
    const row = db.prepare(`SELECT rowid AS number, a, b, c, d, e, ${types} AS types FROM leaf${page} WHERE rowid = ?`)
    for (const { number } of numbers) {
      const found = unless(CORRUPT, () => row.get(number as number))
      if (found) yield found
    }
  }
}

/** Nothing where SQLite fails in this one way. A full disk is no damage. */
function unless<Result>(code: number, fn: () => Result): Result | undefined {
  try {
    return fn()
  } catch (error) {
    if (((error as { errcode?: number }).errcode ?? 0) % 256 === code) return undefined
    throw error
  }
}
