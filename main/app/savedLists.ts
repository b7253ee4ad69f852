import { DatabaseSync } from 'node:sqlite'
import { isMark, readDocument } from '../../bridge/marks.ts'
import { isCurrentState, type SiteState } from '../../core/siteState.ts'

type ListName = { [Name in keyof SiteState]-?: SiteState[Name] extends object[] ? Name : never }[keyof SiteState]

/**
 * Reads lists of a site's document from another thread, over a connection of its own. A record never changes under its
 * number (records.ts), so only those that came since the last reading are read.
 */
export class SavedLists {
  readonly path: string
  private known = new Map<number, unknown>()

  constructor(path: string) {
    this.path = path
  }

  read<Name extends ListName>(siteId: string, names: readonly Name[]): Pick<SiteState, Name> {
    const db = new DatabaseSync(this.path, { readOnly: true, timeout: 3000 })
    try {
      // The document and its records as they are at one moment, whatever is saved meanwhile.
      db.exec('BEGIN')
      const stored = db.prepare(`SELECT json FROM documents WHERE kind = 'state' AND id = ?`).get(siteId)
      const document = stored && readDocument(stored.json as string)
      if (!isCurrentState(document)) throw new Error('site_unknown')

      const select = db.prepare('SELECT json FROM records WHERE number = ? AND site_id = ?')
      const current = new Map<number, unknown>()
      const record = (number: number): unknown => {
        const value = this.known.get(number) ?? parsed(select.get(number, siteId))
        current.set(number, value)
        return value
      }
      const lists = names.map((name) => {
        return [name, (document[name] as unknown[]).map((item) => (isMark(item) ? record(item[0]) : item))]
      })
      this.known = current
      return Object.fromEntries(lists) as Pick<SiteState, Name>
    } finally {
      db.close()
    }
  }
}

function parsed(row: { json?: unknown } | undefined): unknown {
  if (!row) throw new Error('state_incomplete')
  return JSON.parse(row.json as string)
}
