import { afterEach, beforeEach, expect, test } from 'vitest'
import type { IndexedFile } from '../../../core/intakeRecords.ts'
import { type MainPart, startMainPart } from '../../testing/mainPart.ts'
import { startedStore } from '../../testing/freshStore.ts'
import { aRow, aWorkbook } from '../../testing/sampleFiles.ts'

let main: MainPart
let store: Awaited<ReturnType<typeof open>>

const open = () =>
  startedStore(
    async () => ({ ...(await import('../pieces/addFiles.ts')), ...(await import('../pieces/afterFolderReading.ts')) }),
    async () => ({
      ...(await import('./chooseLists.ts')),
      ...(await import('./furtherLists.ts')),
      ...(await import('./describeLists.ts')),
    }),
    async () => ({
      ...(await import('./changeActions.ts')),
      ...(await import('../mail/sendReminder.ts')),
      ...(await import('../worksheets/askQuestion.ts')),
      ...(await import('../worksheets/reviewWorksheet.ts')),
    }),
  )

beforeEach(async () => {
  main = startMainPart()
  main.addSite('Parc')
  store = await open()
})
afterEach(() => main.stop())

/** A list with lines of its own. */
function aList(path: string, headings = 'action | qui'): IndexedFile {
  const name = path.replace(/.*\//, '')
  const owner = /Baral/.exec(path)?.[0] ?? 'Rozec'
  const rows = ['Semer', 'Vernir'].map((verb) => aRow(`${verb} ${path}`, { owner, deadline: '2026-01-05' }))
  return aWorkbook(name, rows, { path: `/chantiers/Parc/${path}`, list: { headings } })
}
/** Those of one step arrive together. */
function arrive(...steps: string[][]): void {
  for (const [at, files] of steps.entries()) {
    const source = at === 0 ? 'indexing' : 'local-folder'
    store.addFiles(
      files.map((path) => aList(path, /^Réserves/.test(path) ? 'réserve | qui' : undefined)),
      source,
    )
    if (at === 0) store.indexingDone(files.length, [])
  }
}
const asked = () =>
  store
    .furtherLists(store.getState())
    .map(([list]) => list!.files.at(-1)!.path.replace('/chantiers/Parc/', '').replace('.xlsx', ''))
    .toSorted()

test.each([
  ['one that comes first and alone', [['Suivi.xlsx']], []],
  ['… beside defects', [['Suivi.xlsx', 'Réserves.xlsx']], []],
  ['several that come at once', [['Suivi.xlsx', 'Points archi.xlsx']], ['Points archi', 'Suivi']],
  ['a further one', [['Suivi.xlsx'], ['Points archi.xlsx']], ['Points archi']],
  ['one after defects', [['Réserves.xlsx'], ['Suivi.xlsx']], ['Suivi']],
  ['further defects', [['Suivi.xlsx'], ['Réserves.xlsx']], []],
  ['that of the next meeting', [['CR 36.xlsx'], ['CR 37.xlsx']], []],
  ['that of the next building', [['Bât A/Suivi.xlsx'], ['Bât B/Suivi.xlsx']], []],
  ['one of the same name in another folder', [['A faire.xlsx'], ['Corlay/A faire.xlsx']], ['Corlay/A faire']],
])('of the lists in a folder, %s is asked about as it should', (_, steps, expected) => {
  arrive(...steps)
  expect(asked()).toEqual(expected)
  // Each start reads all files again.
  store.addFiles(
    steps.flat().map((path) => aList(path, /^Réserves/.test(path) ? 'réserve | qui' : undefined)),
    'indexing',
  )
  expect(asked()).toEqual(expected)
})

test('a list is asked about beside what was typed here, and once: its next files and sheets come in as it did', () => {
  store.addAction({ description: 'Appeler le maire', owner: 'Rozec', deadline: '2026-07-20' })
  arrive([], ['CR 36.xlsx'])
  expect(asked()).toEqual(['CR 36'])
  store.keepFurther(store.getState().folderLists[0]!.id)
  const [next, sheet] = [aList('CR 37.xlsx'), aList('Cage B').lists![0]!]
  store.addFiles([{ ...next, lists: [...next.lists!, { ...sheet, sheet: 'Cage B' }] }], 'local-folder')
  expect([asked(), store.getState().actions.length]).toEqual([[], 5])
})

test('a list that lies with the reports is asked about once, even alone, and brings nothing before', () => {
  const doubtful = () => store.shownLists(store.getState().folderLists).doubtful
  arrive(['Comptes-rendus/CR 36.xlsx'], ['Comptes-rendus/CR 37.xlsx'])
  expect([doubtful().length, store.getState().actions]).toEqual([1, []])
  store.leaveOut(doubtful()[0]!.id)
  arrive([], ['Comptes-rendus/CR 38.xlsx'])
  expect([doubtful(), store.getState().actions]).toEqual([[], []])
})

test.each([
  ['Points mairie R+2.xlsx', 'Points mairie R+3.xlsx', 0],
  ['Actions Rozec.xlsx', 'Suivi Rozec.xlsx', 0],
  ['Actions Rozec.xlsx', 'Suivi Baral.xlsx', 1],
  ['Points mairie R+2.xlsx', 'Actions lot 3.xlsx', 1],
])('who keeps %s and has %s is asked about %i more', (one, other, more) => {
  arrive([one, other])
  expect(asked()).toHaveLength(2)
  store.keepFurther(store.getState().folderLists[0]!.id)
  expect(asked()).toHaveLength(more)
})

test.each([
  ['another day', { deadline: '2026-08-03' }, ['Suivi']],
  ['the same day', { deadline: '2026-07-20' }, []],
  ['no day', { deadline: '' }, []],
  ['the same firm in other words', { deadline: '2026-07-20', owner: 'Rozec SARL' }, []],
])('a list that only has %s for an action of this site is asked about as it should', (_, said, expected) => {
  store.addAction({ description: 'Semer Suivi.xlsx', owner: 'Rozec', deadline: '2026-07-20' })
  const file = aList('Suivi.xlsx')
  const [list] = file.lists!
  const rows = [{ ...list!.rows[0]!, owner: 'Rozec', ...said }, aRow('Vernir', { owner: 'Baral', status: 'closed' })]
  store.addFiles([{ ...file, savedAt: '2099-01-01T08:00:00', lists: [{ ...list!, rows }] }], 'local-folder')
  expect(asked()).toEqual(expected)
})

test('nothing leaves with the lines of a list before the user has said that it stays', async () => {
  arrive(['Suivi.xlsx'], ['Points archi.xlsx'])
  store.set((state) => {
    state.stakeholders = state.stakeholders.map((one) => ({ ...one, email: 'lea@rozec.example', receives: 'all' }))
  })
  const sheet = store.ask('Relances', 'scheduled', 'reminders')!
  const letter = () => {
    const proposals = store.getState().worksheets.find(({ id }) => id === sheet.id)!.proposals
    return proposals.find((proposal) => proposal.kind === 'reminder')!
  }
  const send = () => store.sendReminder(sheet.id, letter().id, { subject: 'Relance', body: 'Bonjour' })
  expect(letter().refs).toEqual(['A-001', 'A-002', 'A-003', 'A-004'])
  expect(send()).toBeNull()
  expect(store.getState().toasts.at(-1)).toMatchObject({
    title: 'Relance non envoyée',
    detail: 'Dites d’abord quelles listes vous gardez',
  })

  // The sheet that nobody has touched doesn't ask for them any more.
  store.takeOut(store.getState().folderLists[1]!.id)
  await expect.poll(() => letter().refs).toEqual(['A-001', 'A-002'])
  expect(letter().body).not.toContain('archi')
  expect(send()).toMatch(/Rozec/)
})

test('a letter that the user has begun to edit stays as it is when its list leaves', async () => {
  arrive(['Suivi.xlsx'], ['Points archi.xlsx'])
  const sheet = store.ask('Relances', 'scheduled', 'reminders')!
  store.protectWorksheet(sheet.id)
  store.takeOut(store.getState().folderLists[1]!.id)
  await new Promise((resolve) => setTimeout(resolve, 50))
  expect(store.getState().worksheets[0]).toBe(sheet)
})
