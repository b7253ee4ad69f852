/*
 * Plays the main part's folder events into a started store and checks when and in what order the
 * site takes them. Events wait in a queue of the module, and a timer takes them out in lots, so a
 * test tells events, moves the faked clock and then looks at the state. Workbooks are the special
 * case: they wait for each other, because several may be states of one list. The last tests look
 * at what the user is told of new files and of a lost folder.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { CatalogEntry } from '../../../bridge/bridgeRecords.ts'
import { revisionOf } from '../../../core/fileRevision.ts'
import { aFile, aRow, aWorkbook } from '../../testing/sampleFiles.ts'
import { type MainPart, startMainPart } from '../../testing/mainPart.ts'
import { startedStore, type Store } from '../../testing/freshStore.ts'

let main: MainPart
let parc: CatalogEntry
let store: Store & typeof import('./folderEvents.ts') & typeof import('../site/folderProgress.ts')
let unfollow: () => void

beforeEach(async () => {
  main = startMainPart()
  parc = main.addSite('Parc')
  store = await startedStore(
    () => import('./folderEvents.ts'),
    () => import('../site/folderProgress.ts'),
  )
  // The queue's timer must be a faked one, so this comes before any event is told. Nothing but
  // these two functions is replaced.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  unfollow = store.followFolders()
})
afterEach(() => {
  // Unfollowing also takes whatever still waits, so the queue ends up empty.
  unfollow()
  vi.useRealTimers()
  main.stop()
})

test('a folder of 5,000 files comes whole, in lots, with its verdicts and its end behind it', () => {
  const files = Array.from({ length: 5000 }, (_, at) => aFile(`${at}.txt`, { path: `${parc.dir}/${at}.txt` }))
  const total = files.length
  files.forEach((file, at) => {
    main.tell('onIndexed', { siteId: parc.id, file, rank: at + 1, total })
    const verdict = { siteId: parc.id, path: file.path, revision: revisionOf(file) }
    // Told right after its own file, the verdict must stay behind it in the queue: it can only
    // change a piece that is there.
    if (at === 4999) main.tell('onJudged', { ...verdict, patch: { kind: 'plan' } })
  })
  main.tell('onIndexingDone', { siteId: parc.id, total, paths: files.map(({ path }) => path) })
  vi.advanceTimersByTime(100)
  const { pieces, indexing } = store.getState()
  // The first lot is due after 100 ms and holds at most 200 files. The next one needs a timer of
  // its own, so the bound of 1000 is a generous one.
  expect(pieces.length).toBeLessThan(1000)
  // Progress counts the files taken in, not the events told, which are all 5000 by now.
  expect(indexing).toMatchObject({ rank: pieces.length, total })

  vi.runAllTimers()
  // At 200 files a lot this takes at least 25 lots, then the verdict, then the end that clears the
  // progress.
  expect(store.getState()).toMatchObject({ indexing: null, pieces: { length: 5000 } })
  expect(store.getState().pieces.filter(({ kind }) => kind === 'plan')).toHaveLength(1)
  expect(store.getState().journal[0]?.detail).toMatch(/^5000 nouvelles pièces/)
})

test('what a model says of a workbook waits for the others of its pass, and for nothing else', () => {
  const lines = ['Poser les stores', 'Trier la benne', 'Vernir la rampe', 'Laver les vitres'].map((text) => aRow(text))
  const files = [2, 3, 4].map((count) => {
    const savedAt = `2026-12-0${count}T08:00:00`
    return aWorkbook(`Suivi v${count}.xlsx`, lines.slice(0, count), {
      path: `${parc.dir}/Suivi v${count}.xlsx`,
      savedAt,
    })
  })
  const judged = (file: (typeof files)[0]) =>
    main.tell('onJudged', { siteId: parc.id, path: file.path, revision: revisionOf(file), patch: { kind: 'plan' } })
  for (const file of files) {
    main.tell('onIndexed', { siteId: parc.id, file, rank: 1, total: 4 })
    judged(file)
    // Longer than the 100 ms of gathering: the timer does fire, but finds indexed workbooks with
    // nothing but verdicts behind them, and takes nothing.
    vi.advanceTimersByTime(200)
    expect(store.getState().pieces).toEqual([])
  }
  // The end is the first arrival that is not a verdict, which makes the workbooks due. The queue
  // is then v2, v3, v4, their three verdicts and the end, since a later workbook is put in front
  // of waiting verdicts.
  main.tell('onIndexingDone', { siteId: parc.id, total: 3, paths: files.map(({ path }) => path) })
  vi.runAllTimers()
  const { pieces, folderLists } = store.getState()
  expect(pieces.map(({ kind }) => kind)).toEqual(['plan', 'plan', 'plan'])
  // Three files, but one list, with the four lines of v4.
  expect(folderLists.filter(({ isIn }) => isIn).map(({ lines: { length } }) => length)).toEqual([4])

  // The kinds are set back so that the next verdict has something to change. With no workbook
  // waiting, it is due after the usual 100 ms.
  store.set((state) => void (state.pieces = state.pieces.map((piece) => ({ ...piece, kind: 'note' }))))
  judged(files[0]!)
  vi.advanceTimersByTime(100)
  expect(store.getState().pieces[0]!.kind).toBe('plan')
})

const HOUR = 3_600_000

// Two different reasons to wait. At 900 ms apart, each saved workbook restarts the 1000 ms before
// they run out; an hour apart the timer does run out, but catching up holds the workbooks back.
test.each([
  ['moved in while the window is open', 900, () => {}],
  ['read slowly after a start', HOUR, () => store.noteCatchingUp()],
])('older states of a list that are %s are taken together', (_when, pause, begin) => {
  const lines = ['Poser les stores', 'Trier la benne', 'Vernir la rampe', 'Laver les vitres'].map((text) => aRow(text))
  begin()
  // The newest state comes first, so the order of arrival would let older ones follow it; they
  // must be put into reading order.
  for (const count of [4, 2, 3]) {
    const name = `Suivi v${count}.xlsx`
    const file = aWorkbook(name, lines.slice(0, count), { savedAt: `2026-12-0${count}T08:00:00` })
    main.tell('onFile', { siteId: parc.id, file })
    vi.advanceTimersByTime(pause)
    expect(store.getState().pieces).toEqual([])
  }
  // Another file behind the workbooks ends their waiting, even before the event that says the site
  // has caught up.
  main.tell('onFile', { siteId: parc.id, file: aFile('Plan.pdf') })
  main.tell('onCaughtUp', { siteId: parc.id })
  vi.advanceTimersByTime(1000)
  const { pieces, folderLists } = store.getState()
  expect(pieces.map(({ file }) => file)).toEqual(['Suivi v2.xlsx', 'Suivi v3.xlsx', 'Suivi v4.xlsx', 'Plan.pdf'])
  expect(folderLists.map(({ lines: { length } }) => length)).toEqual([4])
})

test('files that change one after the other do not cover the window with notices', () => {
  for (let at = 0; at < 40; at++) {
    main.tell('onFile', { siteId: parc.id, file: aFile(`${at}.txt`) })
    vi.advanceTimersByTime(100)
  }
  // This event is for a site that is not open and is dropped on arrival: the count below stays at
  // 40.
  main.tell('onFile', { siteId: 'gare', file: aFile('ailleurs.txt') })
  vi.advanceTimersByTime(1100)
  expect(store.getState().pieces).toHaveLength(40)
  // The first file is announced by name at once, the other 39 together in one notice.
  expect(store.getState().toasts).toMatchObject([
    { title: 'Dossier', detail: '0.txt — indexée NT-01' },
    { title: 'Dossier relu — 39 fichiers' },
  ])
})

test('a fetched mail is announced by its subject, and a sender without a name by the plain address', () => {
  // The brackets go from the author, and an address without a name makes no stakeholder.
  const file = aFile('message.eml', { kind: 'email', subject: 'Terrasse nord', author: '<sonia@armor.example>' })
  main.tell('onFile', { siteId: parc.id, file })
  vi.advanceTimersByTime(100)
  expect(store.getState()).toMatchObject({
    toasts: [{ detail: 'Terrasse nord — indexée EM-01' }],
    pieces: [{ author: 'sonia@armor.example' }],
    stakeholders: [],
  })
})

test('the user hears that the folder of the open site has left its place', () => {
  // Not the open site, so this loss leaves no notice; the single toast below comes from the third
  // event.
  main.tell('onWatched', { siteId: 'gare', path: '/Gare', gone: true })
  main.tell('onWatched', { siteId: parc.id, path: '/Chantiers/Parc' })
  main.tell('onWatched', { siteId: parc.id, path: '/Chantiers/Parc', gone: true })
  expect(store.getState().toasts).toMatchObject([{ title: 'Dossier du chantier illisible' }])
  // The journal gets the last two names of the path, and ENOENT in the user's words.
  expect(store.getState()).toMatchObject({
    folderLost: true,
    journal: [{ detail: 'Chantiers/Parc · introuvable' }],
  })
  // The folder's return alone clears the flag.
  main.tell('onWatched', { siteId: parc.id, path: '/Chantiers/Parc' })
  expect(store.getState().folderLost).toBe(false)
})
