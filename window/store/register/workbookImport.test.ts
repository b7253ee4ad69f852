/*
 * Sends workbooks through a started store and checks which actions, journal entries, toasts and
 * piece texts come out. Each test starts with a new main part that has one site, and a newly
 * opened store; what is persisted matters where a test opens the store again. Rows travel through
 * `arrive` into `addFiles`, and `actions` reads the result back in register order. State builds up
 * within a test, so the order of arrivals is part of what is checked.
 */
import { afterEach, beforeEach, expect, test } from 'vitest'
import type { IndexedFile, RegisterRow } from '../../../core/intakeRecords.ts'
import { mapRegisterSheets } from '../../../core/workbook/registerSheet.ts'
import { aFile, aRow } from '../../testing/files.ts'
import { type MainPart, startMainPart } from '../../testing/mainPart.ts'
import { startedStore } from '../../testing/store.ts'

let main: MainPart
/**
 * Tests that act out a restart assign this anew, so the helpers below look it up at each call and
 * must not keep a copy.
 */
let store: Awaited<ReturnType<typeof open>>

const open = () =>
  startedStore(
    () => import('../pieces/intake.ts'),
    () => import('./workbookImport.ts'),
    () => import('./actions.ts'),
  )

beforeEach(async () => {
  main = startMainPart()
  main.addSite('Parc')
  store = await open()
})
afterEach(() => main.stop())

/**
 * `file` is spread last and wins over the defaults. A test that means a second workbook gives both
 * `name` and `path`, otherwise it sends the first one again.
 */
function workbook(register: RegisterRow[], file: Partial<IndexedFile> = {}): IndexedFile {
  return aFile('registre.xlsx', { register, ...file })
}
/**
 * With 'indexing' as source and no `lastIndexing`, an arrival counts as part of the folder's first
 * reading. The test on unnumbered lists turns on that.
 */
const arrive = (...args: Parameters<typeof workbook>) => store.addFiles([workbook(...args)], 'indexing')
const actions = () => store.getState().actions.map(({ ref, description, deadline }) => [ref, description, deadline])

test('rows join the register once, under its own numbers where they have none', () => {
  const rows = [
    aRow('Reprendre l’acrotère', { ref: 'A-007', deadline: '2026-07-20' }),
    aRow('Poser les garde-corps'),
    aRow('Poser les garde-corps', { owner: 'Baral' }),
  ]
  // Numbering goes on from the highest one given: after A-007 come A-008 and A-009. The last two
  // rows share their text but not their owner, and both enter.
  arrive(rows)
  expect(actions()).toEqual([
    ['A-007', 'Reprendre l’acrotère', '2026-07-20'],
    ['A-008', 'Poser les garde-corps', undefined],
    ['A-009', 'Poser les garde-corps', undefined],
  ])
  // The latest journal entry stands first, whereas the latest toast stands last.
  expect(store.getState().journal[0]).toMatchObject({
    title: 'Registre importé — 3 actions',
    detail: 'registre.xlsx · 2 actions sans échéance, importées sans date',
  })
  expect(store.getState().stakeholders.map(({ company }) => company)).toEqual(['Rozec', 'Baral'])

  // The user words an action better, and adds a line to the workbook.
  store.updateAction('A-008', { description: 'Poser les garde-corps du R+2', owner: 'Baral' })
  // A-008 no longer has the words of its row. The row must still be known as taken over, or two
  // actions would be added here instead of one.
  arrive([...rows, aRow('Nettoyer la cage A')])
  expect(actions().slice(3)).toEqual([['A-010', 'Nettoyer la cage A', undefined]])
  // This copy lacks the line about cage A, yet its action stays: a missing row removes nothing.
  arrive(rows, { name: 'registre 2.xlsx', path: '/chantiers/Parc/registre 2.xlsx' })
  expect(actions()).toHaveLength(4)
})

test('a list that says the same thing several times keeps every line, and brings each of them once', () => {
  const door = aRow('Porte qui frotte')
  // Four lines that say the same once spaces and case are levelled out; just the third has a
  // number.
  const doors = [door, aRow(' porte  qui Frotte '), aRow('Porte qui frotte', { ref: 'A-050' }), door]
  const read = (rows: RegisterRow[], name = 'réserves.xlsx') => {
    const before = actions().length
    arrive(rows, { name, path: `/chantiers/Parc/${name}` })
    return actions().length - before
  }
  store.addAction({ description: 'Porte qui frotte', owner: 'Rozec', deadline: '2026-07-24' })
  // The action entered by hand accounts for one of the four lines, so three are added. The
  // unnumbered ones get A-051 and A-052, past the A-050 that the list itself gives.
  expect(read(doors)).toBe(3)
  expect(actions().map(([ref]) => ref)).toEqual(['A-001', 'A-051', 'A-050', 'A-052'])

  store.updateAction('A-051', { description: 'Raboter la porte du local vélos' })
  expect(read(doors)).toBe(0)
  expect(read(doors, 'réserves (copie).xlsx')).toBe(0)
  // Occurrences are counted, not mere presence: six lines against four known ones bring two. The
  // five lines read next are fewer than six and bring none.
  expect(read([...doors, door, door])).toBe(2)
  expect(read([door, door, door, door, door])).toBe(0)
})

test('a row without a number takes none that the workbook gives further down', () => {
  // After A-001 the next number would be A-002, but the third row bears it, so the second row gets
  // A-003.
  arrive([aRow('Poser', { ref: 'A-001' }), aRow('Trier'), aRow('Peindre', { ref: 'A-002' })])
  expect(actions().map(([ref, text]) => `${ref} ${text}`)).toEqual(['A-001 Poser', 'A-003 Trier', 'A-002 Peindre'])
  expect(store.getState().pieces[0]?.text).toBe('Registre d’actions — 3 lignes importées : A-001, A-003, A-002.')

  // The workbook knows nothing of that, and goes on counting.
  const rows = [aRow('Poser', { ref: 'A-001' }), aRow('Trier'), aRow('Peindre', { ref: 'A-002' })]
  // The workbook's A-003 is another action than the register's A-003, which is « Trier ». The
  // newcomer has to move to A-004, and the journal says so.
  arrive([...rows, aRow('Livrer', { ref: 'A-003' })])
  expect(actions().slice(3)).toEqual([['A-004', 'Livrer', undefined]])
  expect(store.getState().journal[0]?.detail).toContain('A-003, déjà prise, devient A-004')
  expect(store.getState().toasts.at(-1)?.detail).toBe('1 action lue depuis le classeur.')
})

test.each([
  ['while the folder is first read, gives its number up', null, ['A-003 Trier', 'A-001 Poser', 'A-002 Peindre']],
  ['on an earlier day, keeps its number', '2026-07-01T08:00:00Z', ['A-001 Trier', 'A-003 Poser', 'A-002 Peindre']],
])('an unnumbered list that came before the register, %s', (_, lastIndexing, expected) => {
  store.set((state) => void (state.lastIndexing = lastIndexing))
  arrive([aRow('Trier')], { name: 'réserves.xlsx', path: '/chantiers/Parc/réserves.xlsx' })
  // The visit note cites A-002 before any action bears that number. Its reference must be there
  // once the workbook has arrived, whichever way the other numbers fall.
  store.addFiles([aFile('visite.txt', { text: 'A-002 : rien de fait.' })], 'indexing')
  arrive([aRow('Poser', { ref: 'A-001' }), aRow('Peindre', { ref: 'A-002' })])
  expect(actions().map(([ref, text]) => `${ref} ${text}`)).toEqual(expected)
  expect(store.getState().pieces.find(({ file }) => file === 'visite.txt')?.refs).toEqual(['A-002'])
})

// A cell such as 12.3 does not become the action's reference, but the text must still tell such a
// row from one with no number at all.
test.each([
  [undefined, 'Registre d’actions — 1 ligne reprise ; le classeur ne les numérote pas.'],
  ['12.3', 'Registre d’actions — 1 ligne reprise, sous une référence du registre.'],
])('a workbook whose row is numbered %s is described as such', (refCell, text) => {
  arrive([aRow('Poser', { refCell })])
  expect(store.getState().pieces[0]?.text).toBe(text)
})

const AMBIGUOUS: Partial<IndexedFile> = {
  registerDates: { kind: 'undecidable', reason: 'ambiguous', samples: ['03/04/2026'] },
}
/**
 * `deadline` holds the month-first reading, 4 March, and `deadlineCell` what the cell shows.
 * Answering 'day-first' below therefore has to turn it into 3 April.
 */
const ROWS = [aRow('Reprendre l’acrotère', { ref: 'A-007', deadline: '2026-03-04', deadlineCell: '03/04/2026' })]

test('a workbook whose dates can be read two ways waits for the user, also over a restart', async () => {
  arrive(ROWS, AMBIGUOUS)
  expect(actions()).toEqual([])
  await store.persistNow()
  store = await open()
  // A spreadsheet program has it open.
  arrive([], { text: '', toRead: true, error: 'EBUSY' })
  expect(store.getState().heldRegisters).toMatchObject([{ file: 'registre.xlsx', samples: ['03/04/2026'] }])

  store.addAction({ description: 'Trier la benne', deadline: '2026-07-24' })
  expect(store.resolveHeldRegister(workbook(ROWS).path, 'day-first')).toBe(1)
  expect(actions()[1]).toEqual(['A-007', 'Reprendre l’acrotère', '2026-04-03'])
  expect(store.getState().pieces).toMatchObject([
    { text: 'Registre d’actions — 1 ligne importée : A-007.', refs: ['A-007'] },
  ])
  // The same ambiguous file comes again after the answer: it neither asks anew nor adds its action
  // twice.
  arrive(ROWS, AMBIGUOUS)
  expect(store.getState()).toMatchObject({ heldRegisters: [], actions: [{ ref: 'A-001' }, { ref: 'A-007' }] })
})

test('a workbook that was set aside stays so until it changes', () => {
  arrive(ROWS, AMBIGUOUS)
  expect(store.resolveHeldRegister(workbook(ROWS).path, null)).toBe(0)
  arrive(ROWS, AMBIGUOUS)
  expect(store.getState()).toMatchObject({ heldRegisters: [], actions: [] })

  const changed = [...ROWS, aRow('Nettoyer la cage A')]
  arrive(changed, AMBIGUOUS)
  expect(store.getState().heldRegisters).toHaveLength(1)
  // The same rows without the doubt about dates enter unasked, and the waiting question goes.
  arrive(changed)
  expect(store.getState()).toMatchObject({ heldRegisters: [], actions: [{ ref: 'A-007' }, { ref: 'A-008' }] })
})

test('of the states of a list that come with one reading of the folder, the newest holds; then the register’s own does', () => {
  const week = (number: number, status: 'open' | 'closed', deadline: string) =>
    arrive([aRow('Poser la porte', { status, deadline }), aRow('Peindre le hall', { deadline })], {
      name: `Suivi S${number}.xlsx`,
      path: `/chantiers/Parc/Suivi S${number}.xlsx`,
    })
  const states = () => store.getState().actions.map(({ status, deadline }) => `${status} ${deadline}`)
  week(26, 'open', '2026-07-20')
  store.postponeManually('A-002', '2026-07-31')
  week(27, 'closed', '2026-07-27')
  // Week 25 comes last but is the oldest, so it sets nothing back. A-001 follows week 27, while
  // A-002 keeps the day the user gave it.
  week(25, 'open', '2026-07-13')
  expect(states()).toEqual(['closed 2026-07-27', 'open 2026-07-31'])

  // Once the reading is over, week 28 can neither reopen A-001 nor move its day.
  store.indexingDone(3, [])
  week(28, 'open', '2026-08-03')
  expect(states()).toEqual(['closed 2026-07-27', 'open 2026-07-31'])
})

test('the flats of an acceptance list stay apart, from week to week and file to file', () => {
  const headings = ['N°', 'Description', 'Entreprise', 'État']
  const defects = ['Joint silicone manquant', 'Porte qui frotte', 'Plinthe décollée']
  function save(name: string, flats: Record<string, string[]>): number {
    const sheets = Object.values(flats).map((texts) => [
      headings,
      ...texts.map((text, at) => [`R-0${at + 1}`, text, 'Roy', 'À lever']),
    ])
    const register = mapRegisterSheets(sheets, 'fr', 'day-first', { sheetNames: Object.keys(flats) })!
    arrive(register, { name, path: `/chantiers/Parc/${name}` })
    return actions().length
  }
  const more = [...defects, 'Vitre rayée']
  // Totals, not additions: three flats of three make 9, one more defect in two flats 11, the new
  // flat 18 makes 14, flat 20 makes 17 and its second version 18. Flats that a later file leaves
  // out keep their actions.
  expect([
    save('Réserves S24.xlsx', { 'Appt 12': defects, 'Appt 14': defects, 'Appt 16': defects }),
    save('Réserves S25.xlsx', { 'Appt 12': more, 'Appt 14': more, 'Appt 16': defects }),
    save('Réserves S26.xlsx', { 'Appt 14': more.toReversed(), 'Appt 18': defects }),
    save('Réserves appt 20.xlsx', { Feuil1: defects }),
    save('Réserves appt 20 v2.xlsx', { Feuil1: more }),
  ]).toEqual([9, 11, 14, 17, 18])
})

test('a doubtful list is asked about once, and the answer holds for it wherever it comes again', async () => {
  const save = (name: string, list: string, ...texts: string[]) => {
    const rows = texts.map((text) => aRow(text, { list, doubtful: true }))
    arrive([], { name, path: `/chantiers/Parc/${name}`, doubtful: rows })
  }
  save('courriers.xlsx', 'objet | action', 'Baliser')
  save('courriers 2.xlsx', 'objet | action', 'Baliser', 'Nettoyer la rue')
  save('visas.xlsx', 'objet | visa', 'Plan B')
  expect([actions(), store.getState().heldRegisters.length]).toEqual([[], 3])
  await store.persistNow()
  store = await open()

  // Both waiting files with these headings are answered at once. « Baliser » stands in both and
  // enters once, hence 2.
  expect(store.answerList('objet | action', true)).toBe(2)
  expect(store.answerList('objet | visa', false)).toBe(0)
  save('courriers 3.xlsx', 'objet | action', 'Baliser', 'Nettoyer la rue', 'Déplacer la grue')
  save('visas 2.xlsx', 'objet | visa', 'Plan B', 'Plan C')
  // Its lines may speak more plainly by now.
  arrive([aRow('Plan D', { list: 'objet | visa' })], { name: 'visas 3.xlsx', path: '/chantiers/Parc/visas 3.xlsx' })
  expect(actions().map(([, text]) => text)).toEqual(['Baliser', 'Nettoyer la rue', 'Déplacer la grue'])
  expect(store.getState().heldRegisters).toEqual([])
})

test('the register leaves as rows that read back the same', async () => {
  arrive([aRow('Reprendre l’acrotère', { deadline: '2026-07-20' }), aRow('Poser les garde-corps')])
  store.postponeManually('A-001', '2026-07-24')
  // The main part answers with a full path, of which the toast shows the file name alone.
  main.instead.exportRegister = () => 'C:\\Chantiers\\Registre PARC.xlsx'
  await store.exportRegister()
  const [, rows] = main.asked.find(({ name }) => name === 'exportRegister')!.args
  const common = { tradeCode: 'GO', owner: 'Rozec', status: 'open', openedInReport: 0 }
  // The exported deadline is the postponed one, with the postponement counted.
  expect(rows).toEqual([
    { ...common, ref: 'A-001', description: 'Reprendre l’acrotère', deadline: '2026-07-24', postponements: 1 },
    { ...common, ref: 'A-002', description: 'Poser les garde-corps', postponements: 0 },
  ])
  expect(store.getState().toasts.at(-1)).toMatchObject({ title: 'Registre exporté', detail: 'Registre PARC.xlsx' })
})
