/*
 * Exercises the storage of a site's document as separate records, from the window's side down to a
 * real SQLite file. A test saves or changes a site through `documents`, which talks to the main
 * part through `calls`, and then compares the result with the JSON text of the site it holds.
 * `opened` does this comparison with a reader that remembers nothing, and `rows` counts the
 * records left in the table. The folder, database, engine and `documents` are made anew before
 * each test, so record numbers and remembered records do not leak between tests. Replacing a
 * method of `calls` lets a test listen to the traffic or slip a save into the middle of it.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { SliceCalls } from '../../bridge/operations.ts'
import { fix } from '../../bridge/copyAndCompare.ts'
import { createDocuments, type Documents } from '../../bridge/sendChangedRecords.ts'
import { largeSite } from '../../core/demo/largeSite.ts'
import type { SiteState } from '../../core/siteState.ts'
import { Base, ENCRYPTION_REFUSED } from './database.ts'
import { documentRequests } from './documentRequests.ts'
import { requireWritableState } from './storeSiteDocument.ts'
import { setEngine } from './engine.ts'
import { Sites } from './sites.ts'
import { directSlices } from './testing/slices.ts'

let home: string
let base: Base
let calls: SliceCalls
let documents: Documents

beforeEach(() => {
  home = mkdtempSync(join(tmpdir(), 'quillbeam-documents-'))
  // A file instead of an in-memory database, because `rows` opens the same path over a second
  // connection.
  base = Base.open(join(home, 'quillbeam.db'), ENCRYPTION_REFUSED)
  setEngine({ base, sites: new Sites(base, () => {}) })
  calls = directSlices()
  documents = createDocuments(calls)
})

afterEach(() => {
  setEngine(null)
  // Closing comes before the removal of the folder, since Windows refuses to delete a file that is
  // still open.
  base.close()
  rmSync(home, { recursive: true })
})

/** A site whose first save takes several slices. */
function aSite(siteId = 'gqu'): SiteState {
  const site = largeSite({ pieces: 400, length: 3000, actions: 30, journal: 40 }, siteId)
  // The round trip drops undefined members and gives each place its own object, so the site holds
  // just what JSON can store and no two lists share a record by accident.
  return JSON.parse(JSON.stringify(site)) as SiteState
}

/** What another page finds, and what the main part reads: both must be what was saved, to the letter. */
async function opened(siteId = 'gqu'): Promise<string> {
  // A new `createDocuments` has no records in memory, so this text can come only from what is
  // stored.
  const text = JSON.stringify(await createDocuments(directSlices()).load(siteId))
  expect(JSON.stringify(base.getDoc('state', siteId))).toBe(text)
  return text
}

/**
 * Reads over its own connection and so counts committed rows only. A site without records yields
 * no entry at all, not a count of zero.
 */
function rows(): { site: string; count: number }[] {
  const db = new DatabaseSync(join(home, 'quillbeam.db'), { readOnly: true })
  const found = db.prepare('SELECT site_id AS site, count(*) AS count FROM records GROUP BY site_id').all()
  db.close()
  return found.map((row) => ({ ...row })) as { site: string; count: number }[]
}

/**
 * Counts the objects in the top-level lists; plain texts in a list are left out. An object that
 * stands in two places counts twice, so the number matches the table only where no record is
 * shared.
 */
function recordsOf(document: SiteState): number {
  return Object.values(document)
    .filter(Array.isArray)
    .flat()
    .filter((item) => typeof item === 'object').length
}

test('records may be changed in place, and only what changed travels', async () => {
  const site = aSite()
  await documents.save('gqu', site)
  const sent: string[] = []
  // The originals are taken out before they are replaced, so that the listeners below can pass
  // each call on without calling themselves.
  const { saveDocument, addRecords } = calls
  calls.saveDocument = (id, document) => (sent.push(document), saveDocument(id, document))
  calls.addRecords = (id, records) => (sent.push(...records), addRecords(id, records))

  site.actions[3]!.status = 'closed'
  site.actions[4]!.postponements.push({ report: 12, reason: 'intempéries' })
  delete site.pieces[7]!.author
  // JSON leaves an undefined member out, so this piece reads as before and must not travel.
  site.pieces[8]!.inProgress = undefined
  site.pieces[9]!.refs.push('A-999')
  // The firm is not a list: its change travels in the document itself and adds no record.
  site.firm.branding.name = 'Cabinet Morel'
  // A folder that is read again makes every piece anew, most of them as they were.
  site.pieces = site.pieces.map((piece) => structuredClone(piece))
  await documents.save('gqu', site)

  expect(await opened()).toBe(JSON.stringify(site))
  expect(sent).toHaveLength(1)
  // A new record travels as JSON text in brackets of its own, a stored one as part of a pair of
  // numbers. The four matches are actions 3 and 4 and pieces 7 and 9.
  expect(sent[0]!.match(/\["\{/g)).toHaveLength(4)
  expect(rows()).toEqual([{ site: 'gqu', count: recordsOf(site) }])
})

test('what cannot change is replaced, and the document itself stays small', async () => {
  const site = aSite()
  fix(site)
  await documents.save('gqu', site)
  const loaded = (await documents.load('gqu'))!
  fix(loaded)
  const closed = { ...loaded.actions[7]!, status: 'closed' as const }
  // `with` and `toSpliced` build new lists around the same record objects, so one action is new
  // and the remaining pieces are still the loaded ones.
  const next = { ...loaded, actions: loaded.actions.with(7, closed), pieces: loaded.pieces.toSpliced(20, 1) }
  await documents.save('gqu', next)
  expect(await opened()).toBe(JSON.stringify(next))
  const { pieces } = JSON.parse(base.getText('state', 'gqu')!) as { pieces: [first: number, last: number][] }
  // The stored list holds runs of record numbers, both ends included. Taking the piece at index 20
  // out of 400 splits one run into indexes 0 to 19 and 21 to 399, which gives 20 and 379 records.
  expect(pieces.map(([first, last]) => last - first + 1)).toEqual([20, 379])
})

test('saves asked at once land in their order, each as it stood at its call', async () => {
  const site = aSite()
  // Not awaited, so that the site changes and the second save is asked while this one is still
  // under way.
  const large = documents.save('gqu', site)
  site.actions[0]!.description = 'Déposer l’échafaudage'
  site.pieces.length = 5
  const expected = JSON.stringify(site)
  const small = documents.save('gqu', site)
  // Comes after the second call and must not reach the database, although neither save has been
  // awaited yet.
  site.actions[0]!.description = 'saved by nobody'
  expect(await Promise.all([large, small])).toEqual([true, true])
  expect(await opened()).toBe(expected)
})

test('a long record travels ahead after a pause, and a save asked meanwhile lands after it', async () => {
  const site = aSite()
  // A variable, so that the first save pauses without effect and the hook can be set once the site
  // is stored.
  let onPause = (): void => {}
  const pausing = createDocuments(calls, { pause: async () => onPause() })
  await pausing.save('gqu', site)
  let later: Promise<boolean> | undefined
  onPause = () => {
    site.actions[0]!.description = 'Déposer l’échafaudage'
    later = pausing.save('gqu', site)
  }
  // 21 characters repeated 5000 times make 105,000, long enough for the record to be sent ahead of
  // its document.
  site.pieces[0]!.text = 'Visite de la cage C. '.repeat(5000)
  await pausing.save('gqu', site)
  // Also proves that the pause took place: without it `later` would still be undefined.
  expect(await later).toBe(true)
  expect(await opened()).toBe(JSON.stringify(site))
  expect(rows()).toEqual([{ site: 'gqu', count: recordsOf(site) }])
})

test('a site that is saved while it loads opens as one of the saved states', async () => {
  const site = aSite()
  await documents.save('gqu', site)
  const states = [JSON.stringify(site)]
  const loading = createDocuments(directSlices()).load('gqu')
  for (let click = 0; click < 6; click++) {
    site.pieces[399 - click]!.text = `lue ${click} fois`
    states.push(JSON.stringify(site))
    await documents.save('gqu', site)
  }
  // Seven states are allowed, the first and one for each click. A mixture of records from two
  // saves would equal none of them.
  expect(states).toContain(JSON.stringify(await loading))
})

test('one record may stand in two lists and in two sites, one of which is deleted', async () => {
  const [site, other] = [aSite(), aSite('autre')]
  site.pieces.push(site.pieces[0]!)
  // Both sites now hold the same array, so the title changed further down changes in `site` as
  // well.
  other.pieces = site.pieces
  await documents.save('gqu', site)
  await documents.save('autre', other)
  expect(await opened()).toBe(JSON.stringify(site))

  documentRequests.deleteState('gqu')
  expect(rows().map((row) => row.site)).toEqual(['autre'])
  other.pieces[0]!.title = 'Autre titre'
  await documents.save('autre', other)
  expect(await opened('autre')).toBe(JSON.stringify(other))

  // The window still knows the numbers of the deleted records.
  await documents.save('gqu', site)
  // The save names numbers that are gone. `saveSlicedState` then returns what is missing before it
  // writes the document, and the records have to be sent again for this comparison to hold.
  expect(await opened()).toBe(JSON.stringify(site))

  const loaded = (await documents.load('gqu'))!
  loaded.pieces[0]!.title = 'Une fois'
  // Loading gives each place its own object even where the same record stood twice, so changing
  // the first leaves the last alone.
  expect(loaded.pieces.at(-1)!.title).toBe('Autre titre')
})

test('a document of an earlier version opens as it is and is taken apart on the way', async () => {
  const site = aSite()
  // Stores the text with its lists written out in full, which leaves the records table empty until
  // the document is taken apart.
  base.putText('state', 'gqu', 'gqu', JSON.stringify(site))
  const loaded = await documents.load('gqu')
  expect(JSON.stringify(loaded)).toBe(JSON.stringify(site))
  loaded!.seq++
  await documents.save('gqu', loaded!)
  expect(await opened()).toBe(JSON.stringify(loaded))
  expect(rows()).toEqual([{ site: 'gqu', count: recordsOf(site) }])
  expect(base.getText('state', 'gqu')).not.toContain(site.pieces[0]!.title)
})

// Only the number 3 is current. The text '3' does not count as it, and undefined disappears in
// JSON, which leaves a document without a version.
test.each([4, 2, '3', undefined])('a document of version %s is handed out and never touched', async (version) => {
  // The lists look like runs of record numbers on purpose: under another version they must come
  // back as they are and not be looked up.
  const foreign = JSON.stringify({ version, actions: [[12], { ref: 'A-001' }], suite: [[1]] })
  base.putText('state', 'gqu', 'gqu', foreign)
  expect(await opened()).toBe(foreign)
  expect(base.getDocField('state', 'gqu', 'actions')).toBe('[[12],{"ref":"A-001"}]')
  const refused = 'state_version_unsupported'
  await expect(documents.save('gqu', aSite())).rejects.toThrow(refused)
  expect(await documents.change('gqu', () => {})).toEqual({ made: false })
  for (const attempt of [
    () => documentRequests.saveState('gqu', aSite()),
    () => documentRequests.deleteState('gqu'),
    () => requireWritableState(base, 'gqu'),
  ]) {
    expect(attempt).toThrow(refused)
  }
  expect(base.getText('state', 'gqu')).toBe(foreign)
  expect(rows()).toEqual([])
})

test('a document of another version is refused, and so is a record that is none', async () => {
  await expect(documents.save('gqu', { ...aSite(), version: 4 })).rejects.toThrow('state_version_unsupported')
  // The run ends before it starts, so it can name no records.
  expect(() => documentRequests.saveDocument('gqu', '{"version":3,"actions":[[13,12]]}')).toThrow('requete_invalide')
  expect(() => documentRequests.saveDocument('gqu', '{"version":3,"actions":[["{"]]}')).toThrow()
  expect(documentRequests.loadState('gqu')).toBeNull()
  expect(documentRequests.deleteState('gqu')).toBe(true)
})

test('a full disk costs the save and nothing else, and the next one goes through', async () => {
  const site = aSite()
  await documents.save('gqu', site)
  const before = JSON.stringify(site)
  const size = Number(base['db'].prepare('PRAGMA page_count').get()!.page_count)
  // Leaves room for 150 more pages. The loop below changes all 400 pieces, and their new records
  // do not fit.
  base['db'].exec(`PRAGMA max_page_count = ${size + 150}`)
  for (const piece of site.pieces) piece.text += ' Relu.'
  await expect(documents.save('gqu', site)).rejects.toThrow('full')
  expect(await opened()).toBe(before)

  base['db'].exec('PRAGMA max_page_count = 1000000')
  // Succeeds only if the records of the failed save are not taken for stored ones.
  await documents.save('gqu', site)
  expect(await opened()).toBe(JSON.stringify(site))
  expect(rows()).toEqual([{ site: 'gqu', count: recordsOf(site) }])
})

test('a lost record is told, not asked for again and again', async () => {
  await documents.save('gqu', aSite())
  base['db'].exec('DELETE FROM records WHERE number = 20')
  await expect(createDocuments(directSlices()).load('gqu')).rejects.toThrow('state_incomplete')
  expect(() => documentRequests.loadState('gqu')).toThrow('state_incomplete')
})

test('a change of a site that is not open reads the lists that it looks at, and sends what it changed', async () => {
  const site = aSite()
  expect(await documents.change('gqu', () => {})).toEqual({ made: false })
  // Saved through another instance, so that `documents` knows none of the records and each one it
  // needs shows up in the spy.
  await createDocuments(directSlices()).save('gqu', site)
  const read = vi.spyOn(calls, 'readRecords')
  const sent = vi.spyOn(calls, 'saveDocument')
  const change = (changed: SiteState) => {
    changed.seq += 1
    changed.reportDraft = { id: 'd-1', pastedText: 'Réunion du 15' } as SiteState['reportDraft']
    changed.journal = [{ ...changed.journal[0]!, id: 'j-new' }, ...changed.journal]
    changed.actions = changed.actions.map((action, at) => (at === 3 ? { ...action, owner: 'Rozec' } : action))
  }
  expect(await documents.change('gqu', change)).toEqual({ made: true })
  // The change touches the journal and the actions, so just these two lists are read; the pieces
  // stay where they are.
  expect(read.mock.calls.flatMap(([, numbers]) => numbers)).toHaveLength(site.journal.length + site.actions.length)
  // Two records are new, the journal entry and action 3. The draft is no list and travels inside
  // the document.
  expect(await sent.mock.results[0]!.value).toEqual({ added: [expect.any(Number), expect.any(Number)] })
  change(site)
  expect(await opened()).toBe(JSON.stringify(site))
  expect(rows()).toEqual([{ site: 'gqu', count: recordsOf(site) }])
})

test('a save that is made while a document of the earlier layout travels is what stays', async () => {
  base.putText('state', 'gqu', 'gqu', JSON.stringify(aSite()))
  const saved = { ...aSite(), seq: 999 }
  const { openDocument } = directSlices()
  // The old text is read first and handed over only after a newer save has landed, so the load
  // goes on with an outdated answer.
  vi.spyOn(calls, 'openDocument').mockImplementationOnce(async (siteId) => {
    const json = await openDocument(siteId)
    await documents.save(siteId, saved)
    return json
  })
  expect((await documents.load('gqu'))?.seq).toBe(999)
  await documents.load('gqu')
  expect(await opened()).toBe(JSON.stringify(saved))
})

test('a member named __proto__ is one like any other', async () => {
  const site = aSite()
  const [action] = site.actions
  // `JSON.parse` and the spread both make `__proto__` an ordinary own member; written in a
  // literal, it would set the prototype instead.
  site.actions = [{ ...action!, ...JSON.parse('{"__proto__":{}}') }]
  await documents.save('gqu', site)
  // The number of members stays the same, and reading `__proto__` here gives the inherited
  // prototype, which looks as empty as the `{}` before. Only a comparison of own members notices
  // the change.
  site.actions = [{ ...action!, ...JSON.parse('{"note":"à revoir"}') }]
  await documents.save('gqu', site)
  expect(await opened()).toBe(JSON.stringify(site))
})

test('the main part reads members, and writes a document whole', async () => {
  const site = aSite()
  await documents.save('gqu', site)
  expect(base.getDocField('state', 'gqu', 'version')).toBe(3)
  // A list comes back as JSON text with its records put in again, not as the runs of numbers that
  // are stored.
  expect(base.getDocField('state', 'gqu', 'reports')).toBe(JSON.stringify(site.reports))
  expect(base.getDocField('state', 'gqu', 'reminded')).toBe('[]')
  expect(base.getDocField('state', 'gqu', 'absent')).toBeNull()
  expect(base.listDocs('state').map(({ value }) => JSON.stringify(value))).toEqual([JSON.stringify(site)])

  const moved = { ...site, localFolder: '/ailleurs' }
  base.putDoc('state', 'gqu', 'gqu', moved)
  expect(await opened()).toBe(JSON.stringify(moved))
  // Writing the document whole replaces the site's records and leaves no second set behind.
  expect(rows()).toEqual([{ site: 'gqu', count: recordsOf(site) }])
})
