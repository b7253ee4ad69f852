import { randomUUID } from 'node:crypto'
import { existsSync, renameSync, rmSync } from 'node:fs'
import { dirname } from 'node:path'
import type { DatabaseSync } from 'node:sqlite'
import { syncFile, syncFolder } from '../../desktop/flushToDisk.ts'

/** Copies the database beside itself, under its name and the label. The copy of an earlier attempt stays. */
export function snapshotBefore(db: DatabaseSync, path: string, label: string): void {
  backup(db, path, existsSync(`${path}.${label}`) ? `${label}-${randomUUID()}` : label)
}

/** A copy gets its name once it is whole. Unlike a copy of the file, it holds what is still in the write-ahead log. */
function backup(db: DatabaseSync, path: string, suffix: string): void {
  const partial = `${path}.partial-copy`
  const dropPartial = (): void => [partial, `${partial}-journal`].forEach((file) => rmSync(file, { force: true }))
  dropPartial()
  try {
    db.prepare('VACUUM INTO ?').run(partial)
    syncFile(partial)
    renameSync(partial, `${path}.${suffix}`)
  } catch (error) {
    dropPartial()
    throw error
  }
  syncFolder(dirname(path))
}
