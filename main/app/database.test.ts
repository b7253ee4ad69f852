/*
 * Tests Base through its public calls: documents, transactions, secrets and refused files. Most
 * tests work on a real file in a fresh folder, so that they can close the database and open it
 * again, which shows what was stored rather than what an instance remembers. The choice of
 * encryption stands in for a machine with or without a key store.
 */
import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { Base, ENCRYPTION_NONE, ENCRYPTION_REFUSED } from './database.ts'

let home: string
let path: string
beforeEach(() => {
  home = mkdtempSync(join(tmpdir(), 'quillbeam-database-'))
  path = join(home, 'quillbeam.db')
})
afterEach(() => rmSync(home, { recursive: true }))

test('a document is replaced whole, and the one written last comes first', () => {
  // `listDocs` sorts by a time in whole milliseconds. With the real clock two writes could share
  // one and their order would be open, so the clock is moved on by hand after each write in the
  // loop.
  vi.useFakeTimers({ toFake: ['Date'] })
  onTestFinished(() => void vi.useRealTimers())
  const base = Base.open(path, ENCRYPTION_REFUSED)
  expect(base.version).toBe('4')
  expect(base.listDocs('site')).toEqual([])
  for (const id of ['a', 'b', 'a']) {
    base.putDoc('site', id, 's', { name: id, left: undefined, nested: { deep: [1] } })
    vi.advanceTimersByTime(1)
  }
  base.putDoc('site', 'a', null, { name: 'changed' })
  base.close()
  // A second close must do nothing; the `closed` flag keeps it from SQLite's handle, which throws
  // when it is not open.
  base.close()
  expect(readdirSync(home)).toEqual(['quillbeam.db'])

  const again = Base.open(path, ENCRYPTION_REFUSED)
  expect(again.listDocs('site')).toMatchObject([
    { id: 'a', siteId: null, value: { name: 'changed' } },
    { id: 'b', siteId: 's', value: { name: 'b', nested: { deep: [1] } } },
  ])
  expect(again.getDocField('site', 'b', 'name')).toBe('b')
  expect(again.getDocField('site', 'b', 'nested')).toBe('{"deep":[1]}')
  // JSON.stringify drops an undefined member, so `left` reads as null, just as a field of a
  // missing document does.
  expect([again.getDocField('site', 'b', 'left'), again.getDocField('site', 'c', 'name')]).toEqual([null, null])
  again.delDoc('site', 'b')
  again.delDoc('site', 'b')
  expect([again.hasDoc('site', 'a'), again.hasDoc('site', 'b')]).toEqual([true, false])
  again.close()
})

test('a transaction that fails leaves nothing of its writes', () => {
  const base = Base.open(':memory:', ENCRYPTION_REFUSED)
  const attempt = (): void =>
    base.transaction(() => {
      base.putDoc('site', 'a', 'a', {})
      base.putDoc('state', 'a', 'a', { version: 3, actions: [{ ref: 'A-001' }] })
      throw new Error('site_conflict')
    })
  expect(attempt).toThrow('site_conflict')
  expect([base.hasDoc('site', 'a'), base.hasDoc('state', 'a')]).toEqual([false, false])
  // Works only if the failed transaction was ended, for a second BEGIN inside it would throw.
  expect(base.transaction(() => 'next')).toBe('next')
})

test('secrets need the key store to be written and read, not to be known or deleted', () => {
  const open = Base.open(path, ENCRYPTION_NONE)
  open.putSecret('model-key:a', 'sk-1')
  open.putSecret('model-key:a', 'sk-2')
  expect(open.getSecret('model-key:a')).toBe('sk-2')
  open.close()

  const base = Base.open(path, ENCRYPTION_REFUSED)
  expect([base.getSecret('model-key:a'), base.hasSecret('model-key:a')]).toEqual([null, true])
  // `putSecret` encrypts before it touches the table, so the refusal leaves no row behind.
  expect(() => base.putSecret('model-key:b', 'sk-3')).toThrow('coffre_indisponible')
  expect(base.hasSecret('model-key:b')).toBe(false)
  // Deleting returns before encryption is reached, and so needs no key store.
  base.putSecret('model-key:a', '')
  expect(base.hasSecret('model-key:a')).toBe(false)
  base.close()
})

test('a file that cannot be opened is told by its code and left as it was', () => {
  const newer = new DatabaseSync(path)
  newer.exec(`CREATE TABLE meta (key TEXT PRIMARY KEY, value TEXT); INSERT INTO meta VALUES ('schema', '5')`)
  newer.close()
  const before = readFileSync(path)
  expect(() => Base.open(path, ENCRYPTION_REFUSED)).toThrow('database_version_unsupported')
  expect(readFileSync(path).equals(before)).toBe(true)

  const other = join(home, 'other.db')
  writeFileSync(other, 'This is no database, but long enough to be one. '.repeat(30))
  expect(() => Base.open(other, ENCRYPTION_REFUSED)).toThrow(expect.objectContaining({ errcode: 26 }))

  // The marker is looked for before the file is read, so the same file now fails with this code
  // instead of 26.
  writeFileSync(`${other}.recovery.json`, '{}')
  expect(() => Base.open(other, ENCRYPTION_REFUSED)).toThrow('database_recovery_pending')
})
