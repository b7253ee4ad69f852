/*
 * Tries the rules for notices on plain text first, then drives a Bulletins object against a local
 * feed with a temporary cache and a journal. The steps of that last test share one list, one cache
 * file and one journal, so each starts from what the step before left behind and their order
 * matters.
 */
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import type { Bulletin } from '../../bridge/bridgeRecords.ts'
import { MAKER_SITE } from '../../core/makerAddresses.ts'
import { startFeed } from '../../scenarios/standInFeed.ts'
import { startJournal } from '../app/log.ts'
import { Bulletins, parseBulletinFeed, parseBulletins } from './bulletins.ts'

/**
 * Valid as it stands, with the shortest id that passes: four characters.
 */
const bulletin = {
  id: 'ab-c',
  date: '2026-12-01',
  affects: '>=0.6.0 <0.7.0',
  fr: 'Avis',
  en: 'Notice',
  actionFr: 'Faire',
  actionEn: 'Do',
}
const file = (...bulletins: unknown[]): string => JSON.stringify({ bulletins })

// Each row breaks one rule. An undefined field is left out by JSON.stringify, so that row tests a
// missing one, while a null url stays in the text and is refused. The last three begin with the
// maker's address but have another origin, through a longer host name, a user name before the real
// host, or a port.
test.each([
  { id: 'abc' },
  { id: '-abc' },
  { id: 'Abcd' },
  { id: 'abcd\n' },
  { date: '1/12/2026' },
  { affects: '0.6.x' },
  { fr: 'x'.repeat(401) },
  { actionEn: '  ' },
  { en: undefined },
  { url: null },
  { url: 'https://elsewhere.example/' },
  { url: `${MAKER_SITE}.elsewhere.example/` },
  { url: `${MAKER_SITE}@elsewhere.example/` },
  { url: `${MAKER_SITE}:8443/` },
])('%j refuses a whole feed, and costs the cache only that entry', (fault) => {
  // The id differs from the first entry's, so the second is dropped for its fault and not as a
  // duplicate. The fault is spread last to win over it.
  const text = file(bulletin, { ...bulletin, id: 'other', ...fault })
  expect([parseBulletinFeed(text), parseBulletins(text)]).toEqual([null, [bulletin]])
})

test('unknown fields are dropped, and the second of one id', () => {
  const linked = { ...bulletin, fr: 'x'.repeat(400), url: `${MAKER_SITE}/avis` }
  expect(parseBulletinFeed(file({ ...linked, script: 'x' }, bulletin))).toEqual([linked])
  // Reading a property of null throws, which counts as unreadable text just as HTML does.
  for (const text of ['null', '[]', '{"bulletins":{}}', '<html>', file(null)])
    expect(parseBulletinFeed(text)).toBeNull()
})

test('the list changes only for a valid feed that differs, and is there at the next start', async () => {
  const home = mkdtempSync(join(tmpdir(), 'quillbeam-bulletins-'))
  const journal = startJournal(join(home, 'logs'))
  const feed = await startFeed(join(home, 'feed'))
  const cache = join(home, 'bulletins.json')
  const sent: Bulletin[][] = []
  const bulletins = new Bulletins(cache, (list) => sent.push(list))
  async function served(text: string): Promise<void> {
    writeFileSync(join(feed.folder, 'bulletins.json'), text)
    // Two fetches at once must announce a new list a single time.
    await Promise.all([bulletins.fetchBulletins(feed.address), bulletins.fetchBulletins(feed.address)])
  }

  await bulletins.fetchBulletins(feed.address)
  // Exactly at the limit, padded with spaces that JSON ignores. One character more, below, is
  // passed over without a word in the journal.
  await served(file(bulletin).padEnd(65_536))
  await served(file().padEnd(65_537))
  await served(file({ id: 'half' }))
  feed.mishaps.set('bulletins.json', (response) => response.writeHead(503).end())
  await served(file())
  expect([sent, new Bulletins(cache, () => {}).list]).toEqual([[[bulletin]], [bulletin]])
  feed.mishaps.clear()
  // An empty list is a valid feed and withdraws the notices.
  await served(file())
  expect(sent.at(-1)).toEqual([])
  feed.close()
  await bulletins.fetchBulletins(feed.address)
  // Two fetches run per step, so the Set folds repeated messages into one.
  expect([...new Set(readFileSync(journal, 'utf8').match(/(?<=maj: bulletins: ).*/g))]).toEqual([
    'invalid feed; keeping cached notices',
    'HTTP 503',
    'fetch failed',
  ])
  rmSync(home, { recursive: true })
})
