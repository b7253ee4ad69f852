import type { DatabaseSync } from 'node:sqlite'
import { isMark, readDocument, writeDocument } from '../../bridge/recordMarks.ts'
import type { CatalogEntry } from '../../bridge/bridgeRecords.ts'
import { DEMO_SITE_ID } from '../../core/settings.ts'
import { isCurrentState, type SiteState, STATE_VERSION } from '../../core/siteState.ts'

// After damage, some of a site's rows may be gone: its place in the catalogue, its document, records that the document
// names. What is left is put together again, and what is missing is noted, to be told.

/** The lists of a site's document, each with a member that only its records have. */
const LISTS = {
  sites: 'meetingCadence',
  stakeholders: 'summoned',
  actions: 'postponements',
  reports: 'attendees',
  emails: 'excerpt',
  teams: 'botStatus',
  pieces: 'refs',
  worksheets: 'workflow',
  activity: 'label',
  journal: 'title',
  folderLists: 'headings',
} as const satisfies { [Name in keyof SiteState]?: SiteState[Name] extends (infer Item)[] ? keyof Item : never }
export type ListName = keyof typeof LISTS
const LIST_NAMES = Object.keys(LISTS) as ListName[]

const NEWEST_FIRST: ListName[] = ['reports', 'pieces', 'worksheets', 'activity', 'journal']

/** The name of a document in an inventory. */
export const DOCUMENT = `kind || ' ' || id`

/** What a database held, by the names of its rows; null where not even these could be read. */
export interface Inventory {
  documents: Set<string> | null
  secrets: Set<string> | null
  /** Whatever is not named was not there. */
  isSound: boolean
}

/** What could not be read any more. */
export interface Losses {
  /** The folder of the whole copy. */
  archive: string
  /** Not even the names of what it held could be read: "all" where nothing else could either. */
  unnamed?: 'some' | 'all'
  settings: boolean
  /** Keys of models, and the sign-in to the mailbox. */
  secrets: boolean
  /** What was noted about issued reports. */
  issues: boolean
  sites: SiteLosses[]
}

export interface SiteLosses {
  id: string
  /** Empty where that is gone too. */
  name: string
  /** How many records of each list. */
  records: Partial<Record<ListName, number>>
  /** With the site's document goes what stands in no list, such as a report in preparation. */
  document?: 'rebuilt' | 'gone'
  /** With its place in the catalogue goes the way to its folder and its mail. */
  entry?: 'rebuilt' | 'gone'
}

/** Makes the sites of a database whole that was filled with what another one still held. Answers what is missing. */
export function mendSites(db: DatabaseSync, inventory: Inventory, archive: string): Losses {
  const names = (query: string): string[] => Array.from(db.prepare(query).iterate(), (row) => row.name as string)
  leaveGapInNumbers(db)
  const missing = without(inventory.documents, names(`SELECT ${DOCUMENT} AS name FROM documents`))
  const secrets = without(inventory.secrets, names('SELECT id AS name FROM secrets'))
  // What was deleted may still lie about on pages that are no longer in use.
  if (inventory.isSound) {
    keepOnly(db, 'documents', DOCUMENT, inventory.documents)
    keepOnly(db, 'secrets', 'id', inventory.secrets)
  }
  const documents = names(`SELECT ${DOCUMENT} AS name FROM documents`)
  const sites = [...documents, ...missing].flatMap((name) => /^(?:site|state) (.+)/s.exec(name)?.[1] ?? [])
  const withRows = names('SELECT DISTINCT site_id AS name FROM records')
  const known = withRows.filter((id) => inventory.documents?.has(`state ${id}`) ?? true)
  return {
    archive,
    ...(!(inventory.documents && inventory.secrets) && {
      unnamed: documents.length + withRows.length > 0 ? 'some' : 'all',
    }),
    settings: missing.includes('settings app'),
    secrets: secrets.length > 0,
    issues: missing.some((name) => name.startsWith('cr_issued ')),
    sites: [...new Set([...sites, ...known])].flatMap((id) => mendSite(db, id, missing) ?? []),
  }
}

function keepOnly(db: DatabaseSync, table: string, name: string, inventory: Set<string> | null): void {
  if (!inventory) return
  db.prepare(`DELETE FROM ${table} WHERE ${name} NOT IN (SELECT value FROM json_each(?))`).run(
    JSON.stringify([...inventory]),
  )
}

function without(all: Set<string> | null, found: string[]): string[] {
  const there = new Set(found)
  return [...(all ?? [])].filter((name) => !there.has(name))
}

/** A window that is open may know numbers of rows that are gone. They must never name others. */
function leaveGapInNumbers(db: DatabaseSync): void {
  db.exec(`
    INSERT INTO records SELECT coalesce(max(number), 0) + 1000000, '', 'null' FROM records;
    DELETE FROM records WHERE site_id = '';
  `)
}

/** Answers what the site lacks, if anything. */
function mendSite(db: DatabaseSync, id: string, missing: string[]): SiteLosses | null {
  const losses: SiteLosses = { id, name: '', records: {} }
  const stored = read(db, 'state', id)
  let entry = read(db, 'site', id) as CatalogEntry | null
  const document = isCurrentState(stored)
    ? withoutMissing(db, id, stored, losses.records)
    : (stored ?? rebuilt(db, id, entry))
  if (document && document !== stored) write(db, 'state', id, writeDocument(document))
  if (!stored && (document || missing.includes(`state ${id}`))) losses.document = document ? 'rebuilt' : 'gone'

  if (!entry && id !== DEMO_SITE_ID) {
    entry = entryOf(id, document)
    if (entry) write(db, 'site', id, JSON.stringify(entry))
    losses.entry = entry ? 'rebuilt' : 'gone'
  }
  losses.name = entry?.name ?? ''
  return losses.document || losses.entry || Object.keys(losses.records).length > 0 ? losses : null
}

/** The document without the records that are gone, which are counted. For pieces, the site's folder is read anew. */
function withoutMissing(db: DatabaseSync, id: string, document: SiteState, lost: SiteLosses['records']): SiteState {
  const rows = db.prepare('SELECT number FROM records WHERE site_id = ?').all(id)
  const numbers = new Set(rows.map((row) => row.number))
  const kept = Object.entries(document).map(([name, value]: [string, unknown]) => {
    if (!Array.isArray(value)) return [name, value]
    const items = value.filter((item) => !isMark(item) || numbers.has(item[0]))
    if (items.length < value.length) lost[name as ListName] = value.length - items.length
    return [name, items]
  })
  if (Object.keys(lost).length === 0) return document
  const mended = { ...Object.fromEntries(kept), ...(lost.pieces && { lastIndexing: null }) } as Record<string, unknown>
  if (!lost.sites) return mended as unknown as SiteState
  // The document says once more what stood there.
  delete lost.sites
  const sheet = db.prepare('INSERT INTO records (site_id, json) VALUES (?, ?)').run(id, JSON.stringify(document.site))
  return { ...mended, sites: [[Number(sheet.lastInsertRowid)]] } as unknown as SiteState
}

/** A document that names the rows which are there, each in the list that it is made for; null where there are none. */
function rebuilt(db: DatabaseSync, id: string, entry: CatalogEntry | null): object | null {
  // The demonstration begins again instead.
  if (id === DEMO_SITE_ID) return null
  const found = new Map<string, { list: ListName; number: number; date: string }>()
  let site: object | undefined
  let seq = 1
  for (const row of db.prepare('SELECT number, json FROM records WHERE site_id = ? ORDER BY number').iterate(id)) {
    const number = row.number as number
    const record = JSON.parse(row.json as string) as Record<string, unknown>
    const list = LIST_NAMES.find((name) => LISTS[name] in record)
    if (!list) continue
    // Earlier versions left the site's first name there.
    if (list === 'sites' && record.id === id) site = { ...record, ...(entry && { name: entry.name, code: entry.code }) }
    if (list === 'journal') seq = Math.max(seq, Number(/^j-(\d+)$/.exec(String(record.id))?.[1] ?? 0) + 1)
    // A changed record has a new row, and the one before may still be there.
    found.set(`${list} ${String(record.id ?? number)}`, { list, number, date: String(record.date ?? record.createdAt) })
  }
  if (found.size === 0) return null
  const lists = LIST_NAMES.map((name) => {
    const items = [...found.values()].filter(({ list }) => list === name)
    if (NEWEST_FIRST.includes(name)) items.sort((a, b) => (a.date === b.date ? 0 : a.date < b.date ? 1 : -1))
    return [name, items.map(({ number }) => [number])]
  })
  return { ...(site && { site }), ...Object.fromEntries(lists), seq, version: STATE_VERSION }
}

/** The site as its own sheet calls it. The user links it to its folder again. */
function entryOf(id: string, document: unknown): CatalogEntry | null {
  const { name, code } = (document as Partial<SiteState> | null)?.site ?? {}
  return name && code ? { id, name, code, dir: null, createdAt: new Date().toISOString() } : null
}

function read(db: DatabaseSync, kind: string, id: string): unknown {
  const row = db.prepare('SELECT json FROM documents WHERE kind = ? AND id = ?').get(kind, id)
  return row ? readDocument(row.json as string) : null
}

function write(db: DatabaseSync, kind: string, id: string, json: string): void {
  const at = new Date().toISOString()
  db.prepare('INSERT OR REPLACE INTO documents VALUES (?, ?, ?, ?, ?)').run(kind, id, id, json, at)
}
