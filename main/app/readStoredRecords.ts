import { DatabaseSync } from 'node:sqlite'
import { isMark, readDocument } from '../../bridge/recordMarks.ts'
import { refuse } from '../../core/failureCodes.ts'
import { isCurrentState, type SiteState } from '../../core/siteState.ts'

type ListName = { [Name in keyof SiteState]-?: SiteState[Name] extends object[] ? Name : never }[keyof SiteState]

/** So many texts are read at a stretch. */
const TEXTS_AT_ONCE = 20

/**
 * Reads lists of a site's document from another thread, over a connection of its own. A record never changes under its
 * number (storeRecords.ts), so only those that came since the last reading are read. Their texts, which are nearly all of the
 * size, are read when they are first looked at, and else bit by bit while the thread has nothing to do.
 */
export class SavedLists {
  readonly path: string
  private known = new Map<number, object>()

  constructor(path: string) {
    this.path = path
  }

  read<Name extends ListName>(siteId: string, names: readonly Name[]): Pick<SiteState, Name> {
    const snapshot = new Snapshot(this.path, siteId)
    try {
      const document = snapshot.document()
      const current = new Map<number, object>()
      const record = (number: number): object => {
        const value = this.known.get(number) ?? snapshot.record(number)
        current.set(number, value)
        return value
      }
      const lists = names.map((name) => {
        return [name, (document[name] as unknown[]).map((item) => (isMark(item) ? record(item[0]) : item))]
      })
      this.known = current
      return Object.fromEntries(lists) as Pick<SiteState, Name>
    } finally {
      setImmediate(() => snapshot.finish())
    }
  }
}

/** A site as it is at one moment, whatever is saved meanwhile. */
class Snapshot {
  private readonly db: DatabaseSync
  private readonly siteId: string
  private readonly selectRecord
  private readonly selectText
  private readonly unread: (() => string)[] = []

  constructor(path: string, siteId: string) {
    this.db = new DatabaseSync(path, { readOnly: true, timeout: 3000 })
    this.siteId = siteId
    this.db.exec('BEGIN')
    this.selectRecord = this.db.prepare(
      `SELECT json_replace(json, '$.text', '') AS json FROM records WHERE number = ? AND site_id = ?`,
    )
    this.selectText = this.db.prepare(`SELECT json ->> '$.text' AS text FROM records WHERE number = ?`)
  }

  document(): SiteState {
    const row = this.db.prepare(`SELECT json FROM documents WHERE kind = 'state' AND id = ?`).get(this.siteId)
    const document = row && readDocument(row.json as string)
    if (!isCurrentState(document)) refuse('site_unknown')
    return document
  }

  record(number: number): object {
    const row = this.selectRecord.get(number, this.siteId)
    if (!row) refuse('state_incomplete')
    const record = JSON.parse(row.json as string) as object
    if (!('text' in record)) return record
    let text: string | undefined
    const get = (): string => (text ??= this.selectText.get(number)!.text as string)
    this.unread.push(get)
    return Object.defineProperty(record, 'text', { get, enumerable: true })
  }

  /** Reads the texts that nobody has looked at yet, and lets go of the database. */
  finish(): void {
    for (const read of this.unread.splice(0, TEXTS_AT_ONCE)) read()
    if (this.unread.length > 0) setImmediate(() => this.finish())
    else this.db.close()
  }
}
