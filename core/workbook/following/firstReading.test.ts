import { expect, test } from 'vitest'
import type { IndexedFile } from '../../intakeRecords.ts'
import type { KnownList } from '../../siteState.ts'
import { askedCopies } from './copies.ts'
import { withWorkbook } from './followedLists.ts'
import { inReadingOrder } from './readingOrder.ts'

const WORKS = [
  'Semer le gazon',
  'Caler la borne',
  'Vernir la rampe',
  'Laver les vitres',
  'Trier la benne',
  'Poser un banc',
  'Tailler la haie',
  'Souder le portail',
]
const ROWS = WORKS.map((description, at) => {
  const owner = ['Rozec', 'Baral Fluides', 'Le Du'][at % 3]!
  return { ref: '', description, owner, tradeCode: 'TCE', deadline: '', status: 'open' as const }
})

/** "Suivi 1-6 20" has the first six lines, and was saved on 20 December. "RE Suivi 1-6 20 Rozec" has other days for him. */
function aState(written: string): IndexedFile {
  const [, name, first, last, day, firm] = /^(.+) (\d)-(\d) (\d\d) ?(\w*)$/.exec(written)!
  const file = { name: name!, path: `/s/${name}.xlsx`, size: 0, date: `2026-12-${day}T08:00:00`, ext: '.xlsx' }
  const rows = ROWS.slice(Number(first) - 1, Number(last)).map((row) =>
    firm && row.owner.startsWith(firm) ? { ...row, deadline: '2027-02-01' } : row,
  )
  const lists = [{ sheet: 'Feuil1', headings: 'action | qui', kind: 'actions' as const, rows }]
  return { ...file, kind: 'note', text: '', pages: 1, toRead: false, lists }
}

function readFirst(files: (string | IndexedFile)[], known: KnownList[] = []): KnownList[] {
  const workbooks = inReadingOrder(files.map((file) => (typeof file === 'string' ? aState(file) : file)))
  return workbooks.reduce((lists, file) => withWorkbook(lists, file, { isOfFirstReading: true }), known)
}
const speaking = (lists: KnownList[]) =>
  lists.filter(({ isIn }) => isIn).map(({ files }) => files.at(-1)!.path.slice(3, -5))

test.each([
  // an extract
  [['Points de la semaine 2-4 12', 'Tableau de suivi 1-6 18'], 'Tableau de suivi'],
  [['Tableau de suivi 1-6 12', 'Points de la semaine 2-4 18'], 'Tableau de suivi'],
  // the same lines under another name
  [['Copie client 1-6 12', 'Suivi 1-6 18'], 'Suivi'],
  // what a firm was sent or has returned, also after the list was saved last
  [['Envois/Baral 1-6 18', 'Tableau de suivi 1-6 12'], 'Tableau de suivi'],
  [['RE CR 8 1-6 18', 'Listes/CR 8 1-6 12'], 'Listes/CR 8'],
  [['Suivi S50 1-5 12', 'Suivi S51 1-6 18', 'RE Suivi S50 1-6 20'], 'Suivi S51'],
  [['Retour Baral 1-6 12', 'Suivi 2-6 18'], 'Suivi'],
  [['Retour Baral 1-6 12', 'Suivi 4-6 18'], 'Suivi'],
  [['Baral 1-6 12', 'Suivi 2-6 18', 'Extrait Rozec 4-4 19'], 'Suivi'],
  // older states
  [['Archives/Suivi 1-6 12', 'Listes/Suivi 3-6 18'], 'Listes/Suivi'],
  [['Archives/Suivi 1-6 18', 'Listes/Suivi 1-6 18'], 'Listes/Suivi'],
  [['Archives/Suivi novembre 1-6 12', 'Suivi 5-6 18'], 'Suivi'],
  [['Relevé 2-5 12', 'Suivi 2-6 18'], 'Suivi'],
  [['Archives/Suivi 02-12 1-4 12', 'Suivi 1-6 18', 'Archives/Suivi 18-12 1-6 19'], 'Suivi'],
  [['Archives/Relevé 12-12 1-6 12', 'Suivi 2-8 18'], 'Suivi'],
  [['Archives/Suivi 12-12 1-6 12', 'Suivi des actions 1-8 18'], 'Suivi des actions'],
  // whatever it was called then, and however its firms' files are
  [['Suivi 1-5 01', 'Suivi v2 1-6 08', 'Suivi v3 1-8 28'], 'Suivi v3'],
  [['Entreprises/Baral/Suivi 2-4 12', 'Suivi chantier 1-8 18'], 'Suivi chantier'],
  [['Suivi 1-6 01', 'RE Suivi 1-6 28 Rozec'], 'Suivi'],
  [['Suivi 1-5 01', 'Corlay/Liste 5-6 20', 'Suivi OPC 1-8 28'], 'Suivi OPC'],
  [['Suivi 1-1 12', 'Suivi chantier 1-2 18'], 'Suivi chantier'],
  [['Tableau de suivi 1-6 12', 'Points 2-5 18'], 'Tableau de suivi'],
  [['Suivi 1-6 12', 'Envois/Liste au client 1-6 18'], 'Suivi'],
  [['Archives/Suivi 1-4 06', 'Suivi S51 1-5 15', 'Suivi S52 1-6 22', 'RE Suivi 1-6 28 Rozec'], 'Suivi S52'],
  // how things were at the meetings
  [['Comptes-rendus/CR 8 1-5 12', 'Points 1-6 18', 'Comptes-rendus/CR 9 1-6 19'], 'Points'],
  // its next file
  [['Suivi S48 1-4 01', 'Corlay/Liste 5-6 12', 'Suivi S50 1-8 14'], 'Suivi S50'],
  [['Suivi S50 1-5 12', 'Archives/Suivi S50 1-5 12', 'Suivi S51 1-6 18'], 'Suivi S51'],
])('of %j, “%s” speaks for the list, whichever name is shorter', (files, expected) => {
  for (const some of [files, files.toReversed()]) {
    const lists = readFirst(some)
    expect(speaking(lists)).toEqual([expected])
    expect(lists.flatMap(({ copyOf }) => copyOf ?? [])).toHaveLength(lists.length - 1)
    expect(askedCopies(lists)).toEqual([])
  }
})

test('a dated list gives way to none that was made of it and lies deeper', () => {
  expect(speaking(readFirst(['Suivi S51 1-6 12', 'Reçus/RE Suivi 1-8 18']))).toEqual(['Suivi S51'])
})

test('an extract of two lists speaks for neither', () => {
  const lists = readFirst(['Chantier 1-3 12', 'Relevé 4-6 12', 'Points 2-5 18'])
  expect(speaking(lists)).toEqual(['Chantier', 'Relevé'])
})

test.each([
  [['Relevé 1-5 12', 'Suivi 3-6 18'], WORKS.slice(0, 2)],
  [['Suivi 1-7 12', 'Points 6-8 18'], WORKS.slice(7)],
  [['Suivi 1-6 12', 'RE Suivi 1-8 18'], WORKS.slice(6)],
  [['Suivi 1-6 01', 'Retour Baral 1-8 28'], WORKS.slice(6)],
  [['Suivi 1-6 01', 'Comptes-rendus/CR 9 1-8 28'], WORKS.slice(6)],
])('of %j, “Suivi” speaks, and what only the other one has is asked about', (files, expected) => {
  const lists = readFirst(files)
  expect(speaking(lists)).toEqual(['Suivi'])
  expect(askedCopies(lists).map(({ lines }) => lines.map(({ description }) => description))).toEqual([expected])
})

/** A state with these of its lines on sheets, each of which may give other days. */
function withSheets(state: IndexedFile, sheets: Record<string, [number, number, string?]>): IndexedFile {
  const [table] = state.lists!
  const lists = Object.entries(sheets).map(([sheet, [from, to, deadline = '']]) => {
    return { ...table!, sheet, rows: ROWS.slice(from, to).map((row) => ({ ...row, deadline })) }
  })
  return { ...state, lists }
}

test('with a sheet for each meeting only the last one tells whether a workbook says anything new', () => {
  const files = ['Suivi 1-6 12', 'Envois/Liste au client 1-6 18'].map((name) =>
    withSheets(aState(name), { 'CR 8': [0, 6, '2026-12-20'], 'CR 9': [0, 6, '2027-01-08'] }),
  )
  expect(speaking(readFirst(files))).toEqual(['Suivi'])
})

test('an extract of a later sheet is one of its workbook', () => {
  const extract = withSheets(aState('Envois/Liste 1-4 12'), { 'Bât B': [4, 8] })
  const own = withSheets(aState('Suivi 1-8 18'), { 'Bât A': [0, 4], 'Bât B': [4, 8] })
  expect(speaking(readFirst([extract, own]))).toEqual(['Suivi', 'Suivi'])
})

test('the register’s own export speaks for no list', () => {
  const file = aState('Registre 1-6 18')
  const lists = readFirst([
    'Suivi 1-6 12',
    { ...file, lists: file.lists!.map((list) => ({ ...list, isExport: true })) },
  ])
  expect(speaking(lists)).toEqual(['Suivi'])
})

test('the file that the user has named to an earlier version speaks, whatever is read before and after it', () => {
  const files = [{ path: '/s/Suivi.xlsx', sheet: 'Feuil1', savedAt: '', said: '' }]
  const { headings, kind } = aState('Suivi 1-6 15').lists![0]!
  const told: KnownList = { id: 'l-001', files, headings, kind, lines: [], isIn: true, answered: true, fresh: true }
  expect(speaking(readFirst(['Relevé 1-6 12', 'Suivi 1-3 15', 'Points 1-7 18'], [told]))).toEqual(['Suivi'])
})

test('a line that a list has lost is said to be gone, unless that was before anybody read the list', () => {
  const states = ['Suivi S50 1-6 12', 'Suivi S51 1-5 18']
  const followed = states.map(aState).reduce<KnownList[]>((lists, file) => withWorkbook(lists, file), [])
  const lost = [followed, readFirst(states)].map(([list]) => list!.lines.map(({ isGone = false }) => isGone).at(-1))
  expect(lost).toEqual([true, false])
})

test('a list goes on under new headings also where most of its lines have left it', () => {
  const later = aState('Suivi 5-8 18')
  const lists = later.lists!.map((list) => ({ ...list, headings: 'action | qui | remarques' }))
  const known = withWorkbook(withWorkbook([], aState('Suivi 1-6 12')), { ...later, lists })
  expect(known.map((list) => list.lines.length)).toEqual([8])
})

test('a file that says what it said before says nothing new, whatever its list looks like by now', () => {
  const older = aState('Suivi S50 1-4 12')
  const newer = aState('Suivi S51 4-6 18')
  const [list] = newer.lists!
  const renamed = { ...newer, lists: [{ ...list!, headings: 'action | qui | remarques' }] }
  const known = [older, renamed].reduce<KnownList[]>((lists, file) => withWorkbook(lists, file), [])
  expect(withWorkbook(known, older)).toEqual(known)
})
