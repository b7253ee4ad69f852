/*
 * Fetches the notices, checks them and keeps the last accepted list both in memory and in a cache
 * file. Text from the feed goes through download and the strict parser; text from the cache goes
 * through the lenient one, so one bad entry there does not cost the others. Both rest on
 * parseBulletin, which rebuilds an entry from known fields. A listener hears of a list only if it
 * differs from the one held.
 */
import { readFileSync } from 'node:fs'
import type { Bulletin } from '../../bridge/bridgeRecords.ts'
import { MAKER_SITE } from '../../core/makerAddresses.ts'
import { replaceFile } from '../app/replaceFile.ts'
import { logEntry } from '../app/log.ts'
import { askFeed } from './fetchUpdateFeed.ts'

// Notices about versions with a known problem. The last list that was accepted is kept for starts without a network.

/** In characters. */
const LARGEST_FILE = 65_536

export class Bulletins {
  list: Bulletin[]
  private readonly cache: string
  private readonly changed: (list: Bulletin[]) => void

  /**
   * Reads the cache at once, so the list can be asked for before any fetch.
   */
  constructor(cache: string, changed: (list: Bulletin[]) => void) {
    this.cache = cache
    this.changed = changed
    this.list = loadCachedBulletins(cache)
  }

  /**
   * Failures end in the log, so a caller need not wait for the promise or catch it.
   */
  async fetchBulletins(feed: string): Promise<void> {
    try {
      const text = await download(feed)
      if (text === null) return
      const list = parseBulletinFeed(text)
      if (!list) throw new Error('invalid feed; keeping cached notices')
      // Comparing text works because parseBulletin builds its fields in a fixed order. A mere
      // change in the order of the entries counts as a difference.
      if (JSON.stringify(list) === JSON.stringify(this.list)) return
      // Set before the wait below: a second fetch under way then finds the same list and stops,
      // instead of writing and announcing it again.
      this.list = list
      await replaceFile(this.cache, JSON.stringify({ bulletins: list }))
      this.changed(this.list)
    } catch (error) {
      logEntry('error', 'maj', `bulletins: ${(error as Error).message}`)
    }
  }
}

/** Null where there is no such file, or one that is too large. */
async function download(feed: string): Promise<string | null> {
  // The same signal serves each redirection, so they share the ten seconds.
  const answer = await askFeed(feed, 'bulletins.json', AbortSignal.timeout(10_000))
  const isSuccess = answer.status >= 200 && answer.status < 300
  // A missing length gives NaN, which is not greater than the limit; the count in the loop below
  // then decides.
  if (!isSuccess || Number(answer.headers['content-length']) > LARGEST_FILE) {
    answer.discard()
    if (isSuccess || answer.status === 404) return null
    throw new Error(`HTTP ${answer.status}`)
  }
  const decoder = new TextDecoder()
  let text = ''
  for await (const piece of answer.pieces()) {
    // In stream mode the decoder holds back a character cut between two pieces until its remaining
    // bytes arrive.
    text += decoder.decode(piece, { stream: true })
    if (text.length > LARGEST_FILE) return null
  }
  return text
}

function loadCachedBulletins(cache: string): Bulletin[] {
  try {
    return parseBulletins(readFileSync(cache, 'utf8'))
  } catch {
    return []
  }
}

/** For what comes from the network: one entry that breaks a rule refuses them all. */
export function parseBulletinFeed(text: string): Bulletin[] | null {
  // A duplicate id does not refuse the feed, and an empty array passes as an empty list.
  return entriesOf(text)?.every(parseBulletin) ? parseBulletins(text) : null
}

/** The valid entries; of two with one id, the first. */
export function parseBulletins(text: string): Bulletin[] {
  const valid = (entriesOf(text) ?? []).flatMap((entry) => parseBulletin(entry) ?? [])
  return valid.filter(({ id }, place) => valid.findIndex((other) => other.id === id) === place)
}

function entriesOf(text: string): unknown[] | null {
  try {
    // Length is tested before parsing. Too long gives false, which is no array and so ends as
    // null.
    const entries = text.length <= LARGEST_FILE && (JSON.parse(text) as { bulletins?: unknown }).bulletins
    return Array.isArray(entries) ? entries : null
  } catch {
    return null
  }
}

function parseBulletin(entry: unknown): Bulletin | null {
  // With null, a number or a string as entry, the fields come out undefined and the id check
  // refuses it.
  const { id, date, affects, fr, en, actionFr, actionEn, url } = (entry ?? {}) as Record<string, unknown>
  // One character and 3 to 39 more make an id of 4 to 40. The date is checked for its shape.
  if (!fits(id, /^[a-z\d][a-z\d-]{3,39}$/) || !fits(date, /^\d{4}-\d\d-\d\d$/)) return null
  if (!fits(affects, /^[<>=~^\d. ]{1,40}$/)) return null
  if (!isSentence(fr) || !isSentence(en) || !isSentence(actionFr) || !isSentence(actionEn)) return null
  const bulletin = { id, date, affects, fr, en, actionFr, actionEn }
  if (url === undefined) return bulletin
  return isMakersPage(url) ? { ...bulletin, url } : null
}

function fits(value: unknown, pattern: RegExp): value is string {
  return typeof value === 'string' && pattern.test(value)
}

function isSentence(value: unknown): value is string {
  return typeof value === 'string' && value.trim() !== '' && value.length <= 400
}

/** Another host's name may begin with the maker's. */
function isMakersPage(url: unknown): url is string {
  // The origin refuses a longer host name or another port. The prefix refuses a user name put
  // before the host, which leaves the origin unchanged.
  return typeof url === 'string' && url.startsWith(MAKER_SITE) && URL.parse(url)?.origin === new URL(MAKER_SITE).origin
}
