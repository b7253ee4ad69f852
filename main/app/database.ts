import { DatabaseSync } from 'node:sqlite'
import { readDocument, writeDocument } from '../../bridge/recordMarks.ts'
import { refuse } from '../../core/failureCodes.ts'
import { isCurrentState, STATE_VERSION } from '../../core/siteState.ts'
import { damage, lookWithoutWriting } from './checkDatabase.ts'
import { migrate, requireKnownSchema, SCHEMA_VERSION, schemaOf } from './migrations.ts'
import { Records } from './storeRecords.ts'
import { assertNoPendingRecovery } from './recoveryMarker.ts'
import { Statements } from './sqlStatements.ts'

// The one document database: JSON documents by kind and id, and secrets under the key of the system's key store. Every
// call returns when SQLite has done the work.

/** How secrets are written; both ways may fail. */
export interface Encryption {
  encrypt(text: string): Uint8Array
  decrypt(secret: Uint8Array): string
}

/** Without a key store no secret is written, and a stored one reads as absent. */
export const ENCRYPTION_REFUSED: Encryption = { encrypt: noKeyStore, decrypt: noKeyStore }

/** For a run that checks the application itself and keeps no secret. */
export const ENCRYPTION_NONE: Encryption = {
  encrypt: (text) => new TextEncoder().encode(text),
  decrypt: (secret) => new TextDecoder().decode(secret),
}

interface StoredDocument<Value> {
  id: string
  siteId: string | null
  value: Value
  updatedAt: string
}

type Scalar = string | number | null

export class Base {
  /** The records of the site documents, which lie in rows of their own. */
  readonly records: Records
  private readonly db: DatabaseSync
  private readonly sql: Statements
  private readonly encryption: Encryption
  private readonly stateVersions = new Map<string, Scalar>()
  private closed = false

  private constructor(db: DatabaseSync, encryption: Encryption) {
    this.db = db
    this.sql = new Statements(db)
    this.records = new Records(db, this.sql)
    this.encryption = encryption
  }

  static open(path: string, encryption: Encryption): Base {
    if (path !== ':memory:') {
      assertNoPendingRecovery(path)
      lookWithoutWriting(path)
    }
    // An instance that is just quitting may still hold the file for a moment.
    const db = new DatabaseSync(path, { timeout: 3000 })
    try {
      requireKnownSchema(db)
      db.exec(`
        PRAGMA journal_mode = WAL;
        PRAGMA synchronous = FULL;
        CREATE TABLE IF NOT EXISTS meta (key TEXT PRIMARY KEY, value TEXT NOT NULL);
        CREATE TABLE IF NOT EXISTS documents (
          kind TEXT NOT NULL, id TEXT NOT NULL, site_id TEXT, json TEXT NOT NULL, updated_at TEXT NOT NULL,
          PRIMARY KEY (kind, id));
        CREATE TABLE IF NOT EXISTS secrets (id TEXT PRIMARY KEY, blob BLOB NOT NULL, updated_at TEXT NOT NULL);
        INSERT OR IGNORE INTO meta VALUES ('schema', '${SCHEMA_VERSION}');
      `)
      migrate(db, path)
      return new Base(db, encryption)
    } catch (error) {
      db.close()
      throw error
    }
  }

  /** The file, for a thread that reads it over a connection of its own. */
  get path(): string {
    return this.db.location() ?? ':memory:'
  }

  get version(): string {
    return schemaOf(this.db) ?? SCHEMA_VERSION
  }

  /** Runs the function; what it writes lands together or not at all. Transactions do not nest. */
  transaction<Result>(fn: () => Result): Result {
    this.db.exec('BEGIN IMMEDIATE')
    try {
      const result = fn()
      this.db.exec('COMMIT')
      return result
    } catch (error) {
      this.records.forgetNumbers()
      // On a full disk SQLite ends the transaction itself; a blind ROLLBACK would then hide the real error.
      if (this.db.isTransaction) this.db.exec('ROLLBACK')
      throw error
    }
  }

  getDoc<Value = unknown>(kind: string, id: string): Value | null {
    const json = this.getText(kind, id)
    if (json === null) return null
    return this.whole(kind, id, json) as Value
  }

  /** A document's text as it lies in its own row: a site's document names its records there. */
  getText(kind: string, id: string): string | null {
    const row = this.sql.get`SELECT json FROM documents WHERE kind = ${kind} AND id = ${id}`
    return row ? (row.json as string) : null
  }

  /** One member of a document, without parsing the others: a scalar as it stands, a list or an object as JSON text. */
  getDocField(kind: string, id: string, field: string): Scalar {
    const path = `$.${field}`
    const row = this.sql.get`
      SELECT json_extract(json, ${path}) AS value, json_type(json, ${path}) AS type, json_extract(json, '$.version') AS version
      FROM documents WHERE kind = ${kind} AND id = ${id}`
    if (!row) return null
    const value = row.value as Scalar
    const holdsMarks = kind === 'state' && row.type === 'array' && row.version === STATE_VERSION
    return holdsMarks ? this.records.putBackList(id, value as string) : value
  }

  /** The version of a site's document; to tell it, the whole text of one whose records have no rows is read, once. */
  stateVersion(siteId: string): Scalar {
    const known = this.stateVersions.get(siteId)
    if (known !== undefined) return known
    const version = this.getDocField('state', siteId, 'version')
    this.stateVersions.set(siteId, version)
    return version
  }

  hasDoc(kind: string, id: string): boolean {
    return this.sql.get`SELECT 1 FROM documents WHERE kind = ${kind} AND id = ${id}` !== undefined
  }

  siteOf(kind: string, id: string): string | null {
    const row = this.sql.get`SELECT site_id FROM documents WHERE kind = ${kind} AND id = ${id}`
    return (row?.site_id ?? null) as string | null
  }

  /** When a document was last written; empty where there is none. */
  writtenAt(kind: string, id: string): string {
    const row = this.sql.get`SELECT updated_at FROM documents WHERE kind = ${kind} AND id = ${id}`
    return (row?.updated_at ?? '') as string
  }

  putDoc(kind: string, id: string, siteId: string | null, value: unknown): void {
    this.together(() => {
      if (kind === 'state') this.records.remove(id)
      const isSite = kind === 'state' && isCurrentState(value)
      this.putText(kind, id, siteId, isSite ? writeDocument(this.records.takeApart(id, value)) : JSON.stringify(value))
    })
  }

  /** Stores a document's text as it stands. */
  putText(kind: string, id: string, siteId: string | null, json: string): void {
    // A current document is only ever replaced by another one.
    if (this.stateVersions.get(id) !== STATE_VERSION) this.stateVersions.delete(id)
    this.sql.run`
      INSERT INTO documents VALUES (${kind}, ${id}, ${siteId}, ${json}, ${now()})
      ON CONFLICT (kind, id) DO UPDATE
      SET site_id = excluded.site_id, json = excluded.json, updated_at = excluded.updated_at`
  }

  /** The most recently written first. */
  listDocs<Value = unknown>(kind: string): StoredDocument<Value>[] {
    const rows = this.sql.all`
      SELECT id, site_id, json, updated_at FROM documents WHERE kind = ${kind} ORDER BY updated_at DESC`
    return rows.map((row) => {
      const id = row.id as string
      return {
        id,
        siteId: row.site_id as string | null,
        value: this.whole(kind, id, row.json as string) as Value,
        updatedAt: row.updated_at as string,
      }
    })
  }

  /** How the ids of a kind go on that begin with `beginning`. */
  idsAfter(kind: string, beginning: string): string[] {
    const rows = this.sql.all`
      SELECT id FROM documents WHERE kind = ${kind} AND id >= ${beginning} AND id < ${`${beginning}\u{10ffff}`}`
    return rows.map(({ id }) => (id as string).slice(beginning.length))
  }

  /** Deletes all documents of a kind that belong to a site. */
  delDocsOf(siteId: string, kind: string): void {
    this.sql.run`DELETE FROM documents WHERE kind = ${kind} AND site_id = ${siteId}`
  }

  /** Gives all documents of a kind whose ids begin with `from` another beginning. */
  renameDocs(kind: string, from: string, to: string): void {
    this.sql.run`
      UPDATE OR REPLACE documents SET id = ${to} || substr(id, ${Array.from(from).length + 1})
      WHERE kind = ${kind} AND id >= ${from} AND id < ${`${from}\u{10ffff}`}`
  }

  delDoc(kind: string, id: string): void {
    this.stateVersions.delete(id)
    this.together(() => {
      this.sql.run`DELETE FROM documents WHERE kind = ${kind} AND id = ${id}`
      if (kind === 'state') this.records.remove(id)
    })
  }

  /** Null also when this machine cannot read the secret. */
  getSecret(id: string): string | null {
    const row = this.sql.get`SELECT blob FROM secrets WHERE id = ${id}`
    try {
      return row ? this.encryption.decrypt(row.blob as Uint8Array) : null
    } catch {
      return null
    }
  }

  hasSecret(id: string): boolean {
    return this.sql.get`SELECT 1 FROM secrets WHERE id = ${id}` !== undefined
  }

  /** An empty value deletes the secret. */
  putSecret(id: string, value: string | null): void {
    if (!value) {
      this.sql.run`DELETE FROM secrets WHERE id = ${id}`
      return
    }
    const blob = this.encryption.encrypt(value)
    this.sql.run`
      INSERT INTO secrets VALUES (${id}, ${blob}, ${now()})
      ON CONFLICT (id) DO UPDATE SET blob = excluded.blob, updated_at = excluded.updated_at`
  }

  close(): void {
    if (!this.closed) this.db.close()
    this.closed = true
  }

  /** A site's document names its records by their numbers; one of another version is left as it stands. */
  private whole(kind: string, id: string, json: string): unknown {
    try {
      if (kind !== 'state') return JSON.parse(json)
      const document = readDocument(json)
      return isCurrentState(document) ? this.records.putBack(id, document) : document
    } catch (error) {
      throw error instanceof SyntaxError ? damage() : error
    }
  }

  /** A transaction of its own, or a part of the one that is running. */
  private together(fn: () => void): void {
    if (this.db.isTransaction) fn()
    else this.transaction(fn)
  }
}

function now(): string {
  return new Date().toISOString()
}

function noKeyStore(): never {
  refuse('coffre_indisponible')
}
