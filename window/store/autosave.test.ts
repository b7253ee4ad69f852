/*
 * Tests how the open site is saved, switched, frozen, deleted and reopened, with a new main part
 * and store for each test. Timers and the date are faked, so `pass` moves the clock by hand and
 * then lets pending promises settle. Tests put their own operations into `main.instead` to delay
 * or fail an answer, and read the outcome from the store and from what the main part holds. They
 * start with Parc as the open site.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { CatalogEntry } from '../../bridge/bridgeRecords.ts'
import type { SiteState } from '../../core/siteState.ts'
import { type MainPart, startMainPart } from '../testing/mainPart.ts'
import { startedStore, type Store } from '../testing/freshStore.ts'

let main: MainPart
let parc: CatalogEntry
let gare: CatalogEntry
let store: Store

beforeEach(async () => {
  // `setImmediate` is left out on purpose: `pass` awaits it, and would hang if it were faked too.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date'] })
  vi.setSystemTime('2026-12-26T09:00:00')
  main = startMainPart()
  gare = main.addSite('Gare')
  vi.advanceTimersByTime(1000)
  parc = main.addSite('Parc')
  store = await startedStore()
  // Forgets what the start asked for, so that a test sees its own requests alone.
  main.asked.length = 0
})

afterEach(() => {
  vi.useRealTimers()
  main.stop()
})

/** Lets the clock run, and everything that waits for the main part. */
async function pass(ms: number): Promise<void> {
  await vi.advanceTimersByTimeAsync(ms)
  // Advancing the clock does not finish work that needs further turns of the event loop; thirty
  // turns give chains of promises room to end.
  for (let turn = 0; turn < 30; turn++) await new Promise<void>((resolve) => setImmediate(resolve))
}

function write(commune: string): void {
  store.set((state) => {
    state.site = { ...state.site, commune }
  })
}

/** An answer that comes when the test says so. */
function later<Answer>(): { promise: Promise<Answer>; resolve: (answer: Answer) => void } {
  // The promise runs its callback at once, so the empty function is replaced before `later`
  // returns.
  let resolve: (answer: Answer) => void = () => {}
  const promise = new Promise<Answer>((settle) => (resolve = settle))
  return { promise, resolve }
}

/**
 * Undefined when the main part holds no document for the site.
 */
const communeOf = (site: CatalogEntry) => (main.stored(site.id) as SiteState | null)?.site.commune

test('changes that come together are saved once, and none waits for the user to rest', async () => {
  // Three writes 49 ms apart end at 147 ms, just short of the 150 ms that count from the first of
  // them. The 3 ms after that bring the single save, with the last value.
  for (const commune of ['Vannes', 'Auray', 'Lorient']) {
    write(commune)
    await pass(49)
  }
  expect(main.saves()).toHaveLength(0)
  await pass(3)
  expect(main.saves()).toHaveLength(1)
  expect(communeOf(parc)).toBe('Lorient')
  // A delay that began anew with every write would never run out here, as the writes come every
  // 100 ms. Counted from the first unsaved change, it keeps the stored value at most 200 behind;
  // "Lorient" is no number and counts as 0.
  for (let at = 0; at < 3000; at += 100) {
    write(`${at}`)
    await pass(100)
    expect(Number(communeOf(parc)) || 0).toBeGreaterThanOrEqual(at - 200)
  }
})

test('a clock that is set back holds up no save', async () => {
  write('Vannes')
  // The first change is now an hour in the future. Unless it is moved back to the present, the
  // second write would wait an hour and 150 ms.
  vi.setSystemTime('2026-12-26T08:00:00')
  write('Auray')
  await pass(200)
  expect(communeOf(parc)).toBe('Auray')
})

test('a slow disk gathers no saves, and the last one has all that came meanwhile', async () => {
  const { promise, resolve } = later<boolean>()
  const { saveState } = main.instead
  // The first save hangs, so the timers of the later writes find one under way and start none. Its
  // answer then sets off a single save for everything that came since.
  main.instead.saveState = () => promise
  for (const commune of ['Vannes', 'Auray', 'Lorient']) {
    write(commune)
    await pass(1000)
  }
  expect(main.saves()).toHaveLength(1)
  main.instead.saveState = saveState
  resolve(true)
  await pass(200)
  expect(main.saves()).toHaveLength(2)
  expect(communeOf(parc)).toBe('Lorient')
})

test('a save that fails is said, and tried again until it succeeds', async () => {
  main.instead.saveState = () => Promise.reject(new Error('filesystem'))
  write('Vannes')
  await pass(400)
  expect(store.getState().toasts).toMatchObject([{ title: 'Enregistrement impossible' }])
  // A retry comes 5 s after each failure: the attempts at 150 and 5150 ms fail, and the one at
  // 10150 ms finds the normal operation back.
  await pass(5000)
  delete main.instead.saveState
  expect(communeOf(parc)).toBeUndefined()
  await pass(5000)
  expect(communeOf(parc)).toBe('Vannes')
})

test('another site opens when all of the first is saved, also what was changed meanwhile', async () => {
  write('Vannes')
  const { promise, resolve } = later<null>()
  main.instead.loadState = () => promise
  const opening = store.openSite(gare.id)
  // The clock stands still here and below, so it is the switch that saves both values, not the 150
  // ms timer.
  await pass(0)
  expect(communeOf(parc)).toBe('Vannes')
  write('Auray')
  resolve(null)
  await pass(0)
  await opening
  expect(store.getState().site.id).toBe(gare.id)
  expect(communeOf(parc)).toBe('Auray')
})

test('of two sites that load slowly only the last one opens, and clicking the open one stays there', async () => {
  // Keeping the answers by site lets the test settle them in any order; Gare, asked for first,
  // answers last and must not replace kpr.
  const answers = new Map<string, (document: null) => void>()
  main.instead.loadState = (id: string) => new Promise((resolve) => answers.set(id, resolve))
  const first = store.openSite(gare.id)
  const second = store.openSite('kpr')
  await pass(0)
  answers.get('kpr')!(null)
  answers.get(gare.id)!(null)
  await Promise.all([first, second])
  expect(store.getState().site.id).toBe('kpr')

  const third = store.openSite(parc.id)
  await pass(0)
  // Nothing answers a second load of kpr, so this would hang if clicking the open site waited for
  // one.
  await store.openSite('kpr')
  answers.get(parc.id)!(null)
  await third
  expect(store.getState().site.id).toBe('kpr')
})

test('a switch that fails says so and keeps the site with its changes', async () => {
  main.instead.saveState = () => false
  await store.openSite(gare.id)
  expect(store.getState()).toMatchObject({ site: { id: parc.id }, toasts: [{ title: 'Enregistrement impossible' }] })
  write('Vannes')
  delete main.instead.saveState
  // Saving works again and only the load fails, so "Vannes" is stored although the switch does not
  // take place.
  main.instead.loadState = () => Promise.reject(new Error('state_incomplete'))
  await store.openSite(gare.id)
  expect(store.getState().toasts.at(-1)).toMatchObject({ title: 'Chantier non ouvert' })
  expect(communeOf(parc)).toBe('Vannes')
})

// The string "3" is not the number 3 and counts as newer.
test.each([
  [2, 'older'],
  [4, 'newer'],
  ['3', 'newer'],
])('a document of version %j opens read-only and stays as it is', async (version, frozen) => {
  main.base.putText('state', gare.id, gare.id, JSON.stringify({ version, site: { commune: 'Brest' }, pieces: [[1]] }))
  const before = main.base.getText('state', gare.id)
  await store.openSite(gare.id)
  expect(store.getState()).toMatchObject({ frozen, site: { name: 'Gare', commune: '' }, pieces: [] })
  write('Vannes')
  await pass(6000)
  await store.reset()
  await store.openSite(parc.id)
  // Compares the raw text, so that even a rewrite would show after the waiting, the reset and the
  // switch.
  expect(main.base.getText('state', gare.id)).toBe(before)
})

test('an archived site opens read-only, and writable again afterwards', async () => {
  write('Vannes')
  await store.changeSiteLifecycle(parc.id, 'archive')
  expect(store.getState()).toMatchObject({ frozen: 'archived', site: { commune: 'Vannes' } })
  // A frozen site takes no change at all: the store itself keeps "Vannes".
  write('Auray')
  expect(store.getState().site.commune).toBe('Vannes')
  await store.changeSiteLifecycle(parc.id, 'activate')
  write('Lorient')
  await pass(400)
  expect(communeOf(parc)).toBe('Lorient')
})

test.each(['open', 'opened meanwhile'])(
  'no late save puts the old paths back of a reconnected site that is %s',
  async (when) => {
    const { promise, resolve } = later<object>()
    main.instead.reconnectSite = () => promise
    if (when !== 'open') await store.openSite(gare.id)
    const changing = store.changeSiteLifecycle(parc.id, 'reconnect')
    await pass(0)
    if (when !== 'open') await store.openSite(parc.id)
    expect(store.getState().frozen).toBe('changing')
    const saves = main.saves().length
    write('Vannes')
    // Six seconds outlast both the 150 ms delay and the 5 s retry, so a save left waiting would
    // show.
    await pass(6000)
    expect(main.saves()).toHaveLength(saves)
    resolve({ ok: false, reason: 'cancelled' })
    await changing
    expect(store.getState()).toMatchObject({ frozen: null, toasts: [] })
    write('Auray')
    await pass(400)
    expect(communeOf(parc)).toBe('Auray')
  },
)

test('a change of the open site is shown, however impatiently it is clicked meanwhile', async () => {
  await store.changeSiteLifecycle(parc.id, 'archive')
  const { promise, resolve } = later<null>()
  // One promise answers every load, so the activation and both clicks are under way together when
  // it resolves.
  main.instead.loadState = () => promise
  const activating = store.changeSiteLifecycle(parc.id, 'activate')
  await pass(0)
  const away = store.openSite(gare.id)
  const back = store.openSite(parc.id)
  resolve(null)
  await Promise.all([activating, away, back])
  expect(store.getState()).toMatchObject({ site: { id: parc.id }, frozen: null })
})

test('a reconnection that is called off leaves the site writable, also after a glance at another one', async () => {
  const { promise, resolve } = later<object>()
  main.instead.reconnectSite = () => promise
  const changing = store.changeSiteLifecycle(parc.id, 'reconnect')
  await pass(0)
  // Gare never finishes loading, so going back to Parc has to drop that switch instead of waiting
  // for it.
  main.instead.loadState = () => new Promise(() => {})
  void store.openSite(gare.id)
  await store.openSite(parc.id)
  resolve({ ok: false, reason: 'cancelled' })
  await changing
  expect(store.getState()).toMatchObject({ site: { id: parc.id }, frozen: null })
})

test('a site that is deleted is never saved again, and the demonstration opens', async () => {
  // This change is still waiting for its save when the site is deleted; the six seconds show that
  // its timer writes nothing afterwards.
  write('Vannes')
  await store.deleteSite(parc.id)
  await pass(6000)
  expect(main.stored(parc.id)).toBeNull()
  expect(store.getState()).toMatchObject({ site: { id: 'kpr' }, frozen: null })
  expect(store.getState().catalog.map(({ id }) => id)).toEqual(['kpr', gare.id])
})

test('a site that begins anew loses its document', async () => {
  write('Vannes')
  await store.reset()
  expect(store.getState()).toMatchObject({ site: { id: parc.id, commune: '' }, frozen: null })
  expect(main.stored(parc.id)).toBeNull()
})

test('a start shows the site of the last time, and another one when that cannot be read', async () => {
  localStorage.setItem('quillbeam:site', gare.id)
  store = await startedStore()
  expect(store.getState().site.id).toBe(gare.id)

  // The version is the current one, so the document is not merely frozen: its content cannot be
  // read, and the demonstration opens instead.
  main.base.putText('state', gare.id, gare.id, '{"version":3,"pieces":[[99]]}')
  store = await startedStore()
  expect(store.getState()).toMatchObject({
    ready: true,
    site: { id: 'kpr' },
    toasts: [{ title: 'Chantier non ouvert' }],
  })
  expect(store.getState().catalog).toHaveLength(3)
  expect(store.getState().settings.routing).toBeDefined()
})

const HALF_READ = { id: 'l-001', files: [], headings: '', kind: 'actions', lines: [], isIn: true, fresh: true } as const

// The clock stands at 09:00, so 04:01 is just under five hours ago and the folder is only watched,
// while 02:59 is just over six and it is read again. A list left half read forces the reading
// however recent the last one was.
test.each([
  ['2026-12-26T04:01:00', 'watchSite', []],
  ['2026-12-26T02:59:00', 'indexSite', []],
  // The application was closed while workbooks were read.
  ['2026-12-26T04:01:00', 'indexSite', [HALF_READ]],
])('a folder read at %s: %s', async (lastIndexing, asked, folderLists) => {
  store.set((state) => void Object.assign(state, { lastIndexing: new Date(lastIndexing).toISOString(), folderLists }))
  // Leaving and coming back makes the store open Parc anew, which is when it chooses between the
  // two requests.
  await store.openSite(gare.id)
  main.asked.length = 0
  await store.openSite(parc.id)
  expect(main.asked.filter(({ args }) => args[0] === parc.id).map(({ name }) => name)).toContain(asked)
})

test('every action of a real site gets the stakeholder of its owner', async () => {
  const { actions } = await import('../../core/demo/demoDossier.ts').then(({ DOSSIER }) => DOSSIER)
  store.set((state) => {
    state.actions = ['Rozec Construction', 'rozec construction', 'À affecter'].map((owner, i) => ({
      ...actions[i]!,
      owner,
      stakeholderId: 'gone',
    }))
  })
  // Reopening does the linking: both spellings of the company share one stakeholder, the owner
  // still to be assigned gets none, and the outdated id disappears.
  await store.openSite(gare.id)
  await store.openSite(parc.id)
  const { stakeholders, actions: linked } = store.getState()
  expect(stakeholders).toMatchObject([{ company: 'Rozec Construction' }])
  const id = stakeholders[0]!.id
  expect(linked.map(({ stakeholderId }) => stakeholderId)).toEqual([id, id, undefined])
})
