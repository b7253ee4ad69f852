import { refuse } from '../core/failureCodes.ts'
import { isCurrentState, type SiteState } from '../core/siteState.ts'
import { isMark, isRecord, itemsOf, mapItems, readDocument, writeDocument } from './recordMarks.ts'
import type { SliceCalls } from './operations.ts'
import { type ChangeOutcome, tryChange } from './partialDocument.ts'
import { copyOf, fix, isFixed, isSame, type Plain } from './copyAndCompare.ts'

// A site is one document with all its texts, and it is saved after almost every click. So only the records that changed
// travel: in the document's lists, one that the main part has is named by its number, [12], and a new one is its JSON
// text, ["{…}"]. Callers save and load whole documents, and may change their records in place; those that are frozen need
// no comparing, which is nearly all that a save of a large site would cost.

export interface Documents {
  /** What is saved is fixed at the call, not when its turn comes. */
  save(siteId: string, document: Plain<SiteState>): Promise<boolean>
  /**
   * The document as it was saved, whatever its version; null when there is none. Where the main part has changed it (a
   * site reconnected to a moved folder), load it before the next save: that would put the old one back.
   */
  load(siteId: string): Promise<SiteState | null>
  /** Changes the stored document of a site that is not open. Only the lists that `change` looks at are read. */
  change(siteId: string, change: (site: SiteState) => void): Promise<ChangeOutcome>
}

interface Options {
  /** Records are frozen as they are read: the first save then has none of them to compare. */
  fixed?: boolean
  /** Awaited between two long steps of a save. */
  pause?: () => Promise<void>
}

export function createDocuments(calls: SliceCalls, options: Options = {}): Documents {
  const sites = new Map<string, SiteDocument>()
  let open: SiteDocument | undefined
  function siteOf(siteId: string): SiteDocument {
    const site = sites.get(siteId) ?? new SiteDocument(siteId, calls, options)
    sites.set(siteId, site)
    return site
  }
  function opened(siteId: string): SiteDocument {
    const site = siteOf(siteId)
    if (open !== site) open?.forget()
    return (open = site)
  }
  return {
    save: (siteId, document) => opened(siteId).save(document),
    load: (siteId) => opened(siteId).load(),
    change: (siteId, change) =>
      siteOf(siteId)
        .change(change)
        .finally(() => open === siteOf(siteId) || siteOf(siteId).forget()),
  }
}

/** A record as it was last handed over, and its number once the main part has it. */
class Stored {
  copy: object
  number: number | null
  constructor(copy: object, number: number | null) {
    this.copy = copy
    this.number = number
  }
}

/** A document at the moment of a save: each record in its lists is replaced by what is known of it. */
type Taken = object

/** What travels at once: about half a megabyte, and no more rows than the main part writes in a moment. */
const SLICE = { characters: 500_000, records: 300 }

/** More characters of new records than these do not travel in the document, where their text is written out once more. */
const ALONG = 50_000

/** A document that changes under every attempt is not worth more of them. */
const ATTEMPTS = 5

class SiteDocument {
  private readonly siteId: string
  private readonly calls: SliceCalls
  private readonly fixed: boolean
  private readonly pause: Options['pause']
  /** What is known of each record. Its copy shares the texts, so that comparing it costs next to nothing. */
  private readonly known = new WeakMap<object, Stored>()
  /** The same by the records' ids, for those that come back as new objects that say the same. */
  private readonly byId = new Map<unknown, Stored>()
  /** Ends when all that was asked before has been saved or refused. */
  private queue: Promise<unknown> = Promise.resolve()

  constructor(siteId: string, calls: SliceCalls, { fixed = false, pause }: Options) {
    this.siteId = siteId
    this.calls = calls
    this.fixed = fixed
    this.pause = pause
  }

  save(document: object): Promise<boolean> {
    const taken = this.take(document)
    return this.inTurn(() => this.store(taken))
  }

  async load(): Promise<SiteState | null> {
    const records = new Map<number, object>()
    for (let previous: string | null = null; ;) {
      const { queue } = this
      await queue
      const json = await this.calls.openDocument(this.siteId)
      if (json === null) return null
      const document = readDocument(json) as SiteState
      if (!isCurrentState(document)) return document
      // Taking it apart stores it, over whatever was saved while it travelled.
      if (holdsRecords(document) && this.queue !== queue) continue
      if (holdsRecords(document)) return this.takeApart(document)
      if (await this.fetch(document, records)) return this.putTogether(document, records)
      // It was saved meanwhile, and little is missing now. Where it was not, a record is lost.
      if (json === previous) refuse('state_incomplete')
      previous = json
    }
  }

  change(change: (site: SiteState) => void): Promise<ChangeOutcome> {
    return this.inTurn(async () => {
      const json = await this.calls.openDocument(this.siteId)
      const stored: unknown = json && readDocument(json)
      if (!isCurrentState(stored)) return { made: false }
      const records = new Map<number, object>()
      const lists: Record<string, unknown> = {}
      for (;;) {
        let changed: SiteState | string
        try {
          changed = tryChange(copyOf({ ...stored, ...lists }), change)
        } catch (thrown) {
          return { thrown }
        }
        if (typeof changed !== 'string') return { made: await this.store(this.take(changed, marksIn(changed)), 1) }
        const list = { [changed]: stored[changed as keyof SiteState] }
        if (!(await this.fetch(list, records))) refuse('state_incomplete')
        Object.assign(lists, this.putTogether(list, records))
        // Copies would no longer be known as the records that are stored.
        for (const record of records.values()) fix(record)
      }
    })
  }

  /** Another site is open now: nothing here may hold on to this one's texts. */
  forget(): void {
    this.byId.clear()
  }

  private inTurn<Result>(job: () => Promise<Result>): Promise<Result> {
    const result = this.queue.then(job)
    this.queue = result.catch(() => {})
    return result
  }

  private take(document: object, unread = new Set<unknown>()): Taken {
    const taken = mapItems(
      document,
      (item) => (isRecord(item) && !unread.has(item) ? this.recognise(item) : item),
      copyOf,
    )
    const records = storedIn(taken)
    if (this.byId.size > 2 * records.length) {
      this.byId.clear()
      for (const stored of records) this.byId.set(idOf(stored.copy), stored)
    }
    return taken
  }

  /** A record that says what was last handed over is still that one, or its twin; any other is new. */
  private recognise(record: object): Stored {
    const known = this.known.get(record)
    if (known && isSame(known.copy, record)) {
      if (known.copy !== record && isFixed(record)) known.copy = record
      return known
    }
    const twin = this.byId.get(idOf(record))
    const copy = copyOf(record)
    if (!twin || !isSame(twin.copy, record)) return this.remember(record, new Stored(copy, null))
    twin.copy = copy
    return this.remember(record, twin)
  }

  private remember(record: object, stored: Stored): Stored {
    this.known.set(record, stored)
    this.byId.set(idOf(record), stored)
    return stored
  }

  private async store(taken: Taken, attempts = ATTEMPTS): Promise<boolean> {
    for (let attempt = 0; attempt < attempts; attempt++) {
      const texts = await this.sendAhead(taken)
      const added: Stored[] = []
      const document = mapItems(taken, (item) => {
        if (!(item instanceof Stored)) return item
        if (item.number !== null) return [item.number]
        added.push(item)
        return [texts.get(item)]
      })
      const answer = await this.calls.saveDocument(this.siteId, writeDocument(document))
      if ('added' in answer) {
        number(added, answer.added)
        return true
      }
      // The document was deleted or rewritten since: what is gone is handed over once more.
      const missing = new Set<number | null>(answer.missing)
      for (const stored of storedIn(taken)) if (missing.has(stored.number)) stored.number = null
    }
    refuse('state_save_failed')
  }

  /** Sends new records in slices, all but a short last one: that travels in the document, so that most saves are one message. */
  private async sendAhead(taken: Taken): Promise<Map<Stored, string>> {
    let slice = new Map<Stored, string>()
    let characters = 0
    for (const stored of storedIn(taken)) {
      if (stored.number !== null || slice.has(stored)) continue
      const json = JSON.stringify(stored.copy)
      if (slice.size === SLICE.records || (slice.size > 0 && characters + json.length > SLICE.characters)) {
        await this.send(slice)
        slice = new Map()
        characters = 0
      }
      slice.set(stored, json)
      characters += json.length
    }
    if (characters <= ALONG) return slice
    // Writing out a large site's worksheet and sending it would be felt, at a stretch.
    await this.pause?.()
    await this.send(slice)
    return new Map()
  }

  private async send(slice: Map<Stored, string>): Promise<void> {
    number([...slice.keys()], await this.calls.addRecords(this.siteId, [...slice.values()]))
  }

  /** Reads the records that are not there yet, one slice after the other, and tells whether all of them were found. */
  private async fetch(document: object, records: Map<number, object>): Promise<boolean> {
    const wanted = [...new Set(itemsOf(document).filter(isMark).flat())].filter((number) => !records.has(number))
    for (let from = 0; from < wanted.length;) {
      const asked = wanted.slice(from, from + SLICE.records)
      const texts = await this.calls.readRecords(this.siteId, asked)
      for (const [index, number] of asked.slice(0, texts.length).entries()) {
        const text = texts[index]
        if (typeof text !== 'string') return false
        const record = JSON.parse(text) as object
        if (this.fixed) fix(record)
        records.set(number, record)
        this.remember(record, new Stored(this.fixed ? record : copyOf(record), number))
      }
      from += texts.length
    }
    return true
  }

  private putTogether(document: object, records: Map<number, object>): SiteState {
    const used = new Set<number>()
    return mapItems(document, (item) => {
      if (!isMark(item)) return item
      const [number] = item
      const record = records.get(number) as object
      if (!used.has(number)) {
        used.add(number)
        return record
      }
      // It stands in two lists: a change of one must not be a change of the other.
      const twin = copyOf(record)
      this.remember(twin, new Stored(copyOf(record), number))
      return twin
    }) as SiteState
  }

  /**
   * A document of an earlier version holds its records itself. Saving it once, as it is, gives them their places now and
   * not while the user waits for a first save. It gives way to whatever else happens to the site, or may not be saved.
   */
  private takeApart(document: SiteState): SiteState {
    const taken = this.take(document)
    this.inTurn(() => this.store(taken, 1)).catch(() => {})
    return document
  }
}

function number(records: Stored[], numbers: number[]): void {
  for (const [index, stored] of records.entries()) stored.number = numbers[index] ?? null
}

function storedIn(taken: Taken): Stored[] {
  return itemsOf(taken).filter((item) => item instanceof Stored)
}

function marksIn(document: object): Set<unknown> {
  return new Set(itemsOf(document).filter(isMark))
}

function holdsRecords(document: object): boolean {
  return itemsOf(document).some((item) => isRecord(item) && !isMark(item))
}

function idOf(record: object): unknown {
  return 'id' in record ? record.id : record
}
