import type { DatabaseSync } from 'node:sqlite'
import { isMark, isRecord, itemsOf, mapItems, partMarks } from '../../bridge/recordMarks.ts'
import { refuse } from '../../core/failureCodes.ts'
import type { Statements } from './sqlStatements.ts'

// A site's document is large, and each save changes one or two of its records. So every record that stands in one of its
// lists has a row of its own, which is written once and never changes, and the document names it there by its number:
//
//   documents   {"today":"2026-12-26","actions":[[12],[57]],"pieces":[[13],[14]],…,"version":3}
//   records     12   {"ref":"A-001",…}
//
// A save adds rows for what is new, removes the rows that the document no longer names, and stores the document.

/** About what one answer carries, in characters. */
const SLICE = 500_000

export class Records {
  private readonly sql: Statements
  /** The rows of the site that was saved last: to ask for them at each click would cost more than the rest of it. */
  private last: { siteId: string; numbers: Set<number> } | null = null

  constructor(db: DatabaseSync, sql: Statements) {
    db.exec(`
      CREATE TABLE IF NOT EXISTS records (
        number INTEGER PRIMARY KEY AUTOINCREMENT, site_id TEXT NOT NULL, json TEXT NOT NULL CHECK (json_valid(json)));
      CREATE INDEX IF NOT EXISTS records_site ON records (site_id);
    `)
    this.sql = sql
  }

  /** Adds a record. Its number is never given to another one, not even after a deletion. */
  add(siteId: string, json: string): number {
    const added = this.sql.run`INSERT INTO records (site_id, json) VALUES (${siteId}, ${json})`
    const number = Number(added.lastInsertRowid)
    if (this.last?.siteId === siteId) this.last.numbers.add(number)
    return number
  }

  /** The texts of as many of these records, from the first on, as one answer carries; null for one that is gone. */
  read(siteId: string, numbers: number[]): (string | null)[] {
    const texts: (string | null)[] = []
    let size = 0
    for (const number of numbers) {
      const text = this.text(siteId, number)
      texts.push(text)
      size += text?.length ?? 0
      if (size > SLICE) break
    }
    return texts
  }

  /**
   * Takes a document whose lists hold marks, [12] for a record that is stored and ["{…}"] for a new one. Adds the new
   * ones and removes those that it no longer names, also what a save that never ended left behind. Where it names some
   * that are gone, nothing changes.
   */
  take(siteId: string, sent: object): { document: object; added: number[] } | { missing: number[] } {
    const stored = this.last?.siteId === siteId ? this.last.numbers : this.numbers(siteId)
    const named = new Set(namedIn(sent))
    const missing = [...named].filter((number) => !stored.has(number))
    if (missing.length > 0) return { missing }
    for (const number of stored) {
      if (!named.has(number)) this.sql.run`DELETE FROM records WHERE number = ${number}`
    }
    this.last = { siteId, numbers: named }
    const added: number[] = []
    const place = (item: unknown): unknown => {
      if (!isNew(item)) return item
      const number = this.add(siteId, item[0])
      added.push(number)
      return [number]
    }
    const document = mapItems(sent, place)
    return { document, added }
  }

  /** The whole document in marks, each of its records in a row of its own. */
  takeApart(siteId: string, document: object): object {
    const place = (item: unknown): unknown => (isRecord(item) ? [this.add(siteId, JSON.stringify(item))] : item)
    return mapItems(document, place)
  }

  /** The whole document again. One that was stored before records had rows is whole as it stands. */
  putBack(siteId: string, document: object): object {
    const read = (item: unknown): unknown => (isMark(item) ? JSON.parse(this.require(siteId, item[0])) : item)
    return mapItems(document, read)
  }

  /** The same for the JSON text of one list, whose records need no parsing. */
  putBackList(siteId: string, list: string): string {
    const read = (item: unknown): string => (isMark(item) ? this.require(siteId, item[0]) : JSON.stringify(item))
    return `[${partMarks(JSON.parse(list) as unknown[])
      .map(read)
      .join(',')}]`
  }

  remove(siteId: string): void {
    this.forgetNumbers()
    this.sql.run`DELETE FROM records WHERE site_id = ${siteId}`
  }

  /** After writes that were taken back. */
  forgetNumbers(): void {
    this.last = null
  }

  private numbers(siteId: string): Set<number> {
    const row = this.sql.get`SELECT json_group_array(number) AS numbers FROM records WHERE site_id = ${siteId}`
    return new Set(JSON.parse(row?.numbers as string) as number[])
  }

  private text(siteId: string, number: number): string | null {
    const row = this.sql.get`SELECT json FROM records WHERE number = ${number} AND site_id = ${siteId}`
    return row ? (row.json as string) : null
  }

  private require(siteId: string, number: number): string {
    const text = this.text(siteId, number)
    if (text === null) refuse('state_incomplete')
    return text
  }
}

function isNew(item: unknown): item is [json: string] {
  return Array.isArray(item) && item.length === 1 && typeof item[0] === 'string'
}

function namedIn(sent: object): number[] {
  const items = itemsOf(sent)
  if (items.some((item) => isRecord(item) && !isMark(item) && !isNew(item))) refuse('requete_invalide')
  return items.filter(isMark).map(([number]) => number)
}
