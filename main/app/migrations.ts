import type { DatabaseSync } from 'node:sqlite'
import { refuse } from '../../core/failureCodes.ts'
import { migrateFromFrench } from './frenchNames.ts'
import { snapshotBefore } from './backUpDatabase.ts'

// An older file is carried forward one step at a time. Each step lands together with its version, after a copy of the
// file as it was. Two versions of the application meet the same file around an update, so every change of its layout
// needs a new schema and a step here.

export const SCHEMA_VERSION = '4'
const KNOWN_SCHEMAS = ['1', '2', '3', SCHEMA_VERSION]

const STEPS = [
  { from: '1', to: '2', label: 'before-english', change: translateNames },
  { from: '2', to: '3', label: 'before-site-column', change: renameSiteColumn },
  { from: '3', to: '4', label: 'before-schema-4' },
]

export function migrate(db: DatabaseSync, path: string): void {
  for (const { from, to, label, change } of STEPS) {
    if (schemaOf(db) !== from) continue
    snapshotBefore(db, path, label)
    db.exec('BEGIN IMMEDIATE')
    try {
      change?.(db)
      db.prepare(`UPDATE meta SET value = ? WHERE key = 'schema'`).run(to)
      db.exec('COMMIT')
    } finally {
      if (db.isTransaction) db.exec('ROLLBACK')
    }
  }
}

/** Nothing for a file that has no version yet. */
export function schemaOf(db: DatabaseSync): string | undefined {
  if (!db.prepare(`SELECT 1 FROM sqlite_master WHERE type = 'table' AND name = 'meta'`).get()) return undefined
  return db.prepare(`SELECT value FROM meta WHERE key = 'schema'`).get()?.value as string | undefined
}

export function requireKnownSchema(db: DatabaseSync): void {
  if (!KNOWN_SCHEMAS.includes(schemaOf(db) ?? SCHEMA_VERSION)) refuse('database_version_unsupported')
}

/** On the text as it lies: a document keeps its date, and a site's is taken apart by its first save. */
function translateNames(db: DatabaseSync): void {
  db.exec(`
    UPDATE documents SET kind = 'state' WHERE kind = 'etat';
    UPDATE documents SET kind = 'site' WHERE kind = 'chantier';
    UPDATE documents SET kind = 'settings' WHERE kind = 'reglages';
    UPDATE secrets SET id = 'model-key' WHERE id = 'modele-cle';
  `)
  const read = db.prepare('SELECT json FROM documents WHERE kind = ? AND id = ?')
  const write = db.prepare('UPDATE documents SET json = ? WHERE kind = ? AND id = ?')
  // One at a time: each may hold all the texts of a site.
  for (const { kind, id } of db.prepare('SELECT kind, id FROM documents').all() as { kind: string; id: string }[]) {
    const value = migrateFromFrench(JSON.parse(read.get(kind, id)?.json as string))
    if (kind === 'state') raiseState(value as TranslatedState)
    write.run(JSON.stringify(value), kind, id)
  }
}

type TranslatedState = { version?: unknown; reportDraft?: { phase?: unknown } | null } | null

function raiseState(state: TranslatedState): void {
  if (state?.version !== 2) return
  state.version = 3
  // "Feuille" was also the sheet on which a report in preparation is reviewed.
  if (state.reportDraft?.phase === 'worksheet') state.reportDraft.phase = 'sheet'
}

function renameSiteColumn(db: DatabaseSync): void {
  const columns = db.prepare(`SELECT name FROM pragma_table_info('documents')`).all()
  const has = (column: string): boolean => columns.some(({ name }) => name === column)
  if (has('chantier_id') && !has('site_id')) db.exec('ALTER TABLE documents RENAME COLUMN chantier_id TO site_id')
}
