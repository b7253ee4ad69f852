/*
 * Tests the look that Base.open takes at a file before it may write: a refused file must keep its
 * bytes, and damage inside one site must not stop the rest from opening. `database` builds a
 * filled database and returns either the folder that was closed properly or a copy taken while a
 * connection was still open. A test spoils that file, and `expectUntouched` hashes the folder
 * before and after the refusal.
 */
import { hash } from 'node:crypto'
import { cpSync, mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, truncateSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { afterEach, beforeEach, describe, expect, test } from 'vitest'
import { Base, ENCRYPTION_NONE } from './database.ts'
import { damagePageOf, damageRootOf, LATER_RECORDS, writeFrenchFile } from './testing/olderDatabases.ts'

let home: string
beforeEach(() => {
  // The odd characters are deliberate: the check opens the file by URL, where an unescaped `?`,
  // `#` or `%` would change the path.
  home = mkdtempSync(join(tmpdir(), 'quillbeam é?#%-'))
})
afterEach(() => rmSync(home, { recursive: true }))

describe.each(['closed', 'killed'] as const)('a database that was %s', (end) => {
  test.each([
    ['rubbish', 26, (path: string) => writeFileSync(path, 'This is no database. '.repeat(500))],
    ['a damaged page of the catalogue', 11, (path: string) => damagePageOf(path, 'Résidence du Parc')],
    ['a damaged end of the settings', 11, (path: string) => damagePageOf(path, 'Cabinet Roche')],
    ['no sound place for the next record', 11, (path: string) => damagePageOf(path, 'Le dernier')],
    ['no sound index of its records', 11, (path: string) => damageRootOf(path, 'records_site')],
    ['no sound count of its records', 11, (path: string) => damageRootOf(path, 'sqlite_sequence')],
    ['its second half lost', 11, (path: string) => truncateSync(path, 8192)],
  ])('and has %s is refused, and stays as it is', (_what, errcode, spoil) => {
    const path = database(end)
    spoil(path)
    expectUntouched(path, { errcode })
  })

  test('by a later version stays as it is', () => {
    // In the killed copy the version 5 stands only in the log, so the check has to read the log as
    // well as the file.
    expectUntouched(database(end, '5'), { message: 'database_version_unsupported' })
  })
})

test('an emptied file does not cost the log beside it', () => {
  const path = database('killed')
  truncateSync(path)
  expectUntouched(path, { errcode: 11 })
})

test('a damaged file is not migrated', () => {
  const path = join(home, 'quillbeam.db')
  writeFrenchFile(path, home)
  damagePageOf(path, 'derniereTournee')
  expectUntouched(path, { errcode: 11 })
})

test('what was only in the log comes back, and damage within one site keeps no other closed', () => {
  const path = database('killed')
  damagePageOf(path, 'acrotères')
  const base = Base.open(path, ENCRYPTION_NONE)
  // The secret was written after the last fold of the log, so reading `word` proves that the log
  // was used.
  expect([base.getSecret('last'), base.listDocs('site').length]).toEqual(['word', 1])
  expect(() => base.getDoc('state', 'parc')).toThrow('malformed')
  base.close()
})

/** A killed application leaves its last writes in the log. */
function database(end: 'closed' | 'killed', schema = '4'): string {
  mkdirSync(join(home, 'closed'))
  const path = join(home, 'closed', 'quillbeam.db')
  const base = Base.open(path, ENCRYPTION_NONE)
  base.putDoc('site', 'parc', 'parc', { name: 'Résidence du Parc' })
  // The 9000 characters outgrow a page of SQLite's default 4096 bytes, so `firmName`, serialised
  // after them, lies on a later page than the row's start.
  base.putDoc('settings', 'app', null, { filling: '.'.repeat(9000), firmName: 'Cabinet Roche' })
  base.putDoc('state', 'parc', 'parc', { version: 3, actions: [{ description: 'Reprendre les acrotères' }] })
  base.putDoc('state', 'gym', 'gym', { version: 3, pieces: [...LATER_RECORDS, { text: 'Le dernier' }] })
  base.close()
  const db = new DatabaseSync(path)
  db.exec(`INSERT INTO secrets VALUES ('last', CAST('word' AS BLOB), '')`)
  if (schema !== '4') db.prepare('UPDATE meta SET value = ?').run(schema)
  // Copied before `db.close()`, which folds the log into the file and removes it.
  cpSync(join(home, 'closed'), join(home, 'killed'), { recursive: true })
  db.close()
  return join(home, end, 'quillbeam.db')
}

function expectUntouched(path: string, failure: object): void {
  const folder = join(path, '..')
  // Names are compared along with contents, so a log that appears or vanishes fails the test too.
  const files = () => readdirSync(folder).map((name) => [name, hash('sha256', readFileSync(join(folder, name)))])
  const before = files()
  expect(() => Base.open(path, ENCRYPTION_NONE)).toThrow(expect.objectContaining(failure))
  expect(files()).toEqual(before)
}
