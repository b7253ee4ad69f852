/*
 * Builds small tables out of six defects and checks what `listOf`, `inOrder` and `placeByName`
 * make of them. Most cases run the same way: `sheet` cuts a table, `withState` turns it into a
 * known list, and the next table is looked up against that list under another name. Headings and
 * status are the same in each table, so names, shared lines and the other tables of the workbook
 * decide. Nothing is shared between cases but constants, so their order is free.
 */
import { expect, test } from 'vitest'
import type { KnownList } from '../../siteState.ts'
import { inOrder, listOf, placeByName } from './knownLists.ts'
import { withState } from './listVersions.ts'

const DEFECTS = ['Porte voilée', 'Joint absent', 'Prise muette', 'Vitre fêlée', 'Plinthe cassée', 'Seuil descellé']

/** A sheet of the defects from the first to the last of these numbers. */
function sheet(name: string, [first, last]: readonly [number, number]) {
  // The second number is excluded, as in `slice`: [0, 5] gives the defects 0 to 4.
  const rows = DEFECTS.slice(first, last).map((description, at) => {
    // Counted from the defect's place in `DEFECTS`, not in the sheet, so that a defect keeps its
    // firm in any range: number 1 is Rozec's both in [0, 5] and in [1, 6].
    const owner = ['Baral', 'Rozec'][(first + at) % 2]!
    return { ref: '', description, owner, tradeCode: 'TCE', deadline: '', status: 'open' as const }
  })
  return { sheet: name, headings: 'n° | réserve', kind: 'actions' as const, rows }
}

const FRESH: KnownList = { id: 'l-1', files: [], headings: 'n° | réserve', kind: 'actions', lines: [], isIn: true }
/**
 * Shares the defects 1 to 4 with a list of [0, 5]. Four of five is more than half, but defect 0 is
 * lacking, so the table is no full copy.
 */
const MOST = [1, 6] as const
/**
 * Shares defect 4 alone. One of five is too few for `goesOn`, and one of these two rows is not
 * more than half either, so `likeOf` doesn't ask.
 */
const ONE = [4, 6] as const

/** What the second name is taken for, after a list of five lines under the first one. */
function taken([one, other]: [string, string], lines: readonly [number, number], isOneFile: boolean): string {
  const place = (name: string) =>
    isOneFile ? { path: '/s/Est/Classeur.xlsx', sheet: name } : { path: `/s/Est/${name}.xlsx`, sheet: 'Feuil1' }
  const [first, second] = [sheet(place(one).sheet, [0, 5]), sheet(place(other).sheet, lines)]
  const known = withState(FRESH, first, { ...place(one), savedAt: '1' })
  // In one workbook both sheets have to be given, or `isAmong` would miss the first and the second
  // might pass for the same sheet renamed.
  const workbook = { lists: isOneFile ? [first, second] : [second] }
  const { list, like } = listOf([known], second, { ...place(other), savedAt: '2' }, workbook)
  return list ? 'one' : like ? 'asked' : 'two'
}

// With equal headings, names that count as the same settle it whatever the lines say: "one",
// "one". "S1" and "S2" are only perhaps the same, so more than half of the open lines must go on:
// 4 × 2 > 5 holds, 1 × 2 > 5 doesn't.
test.each([
  // sheets of one workbook       most lines alike, one line alike
  ['Palier 2', 'Palier 3', 'two', 'two'],
  ['301', '302', 'two', 'two'],
  ['Lot 14', 'Lot 15 S20', 'two', 'two'],
  ['Aile est', 'Aile ouest', 'two', 'two'],
  ['Loge', 'Buanderie', 'two', 'two'],
  ['Feuil1', 'Feuil2', 'two', 'two'],
  ['CR 8', 'Loge', 'two', 'two'],
  ['CR 8', 'CR 9', 'one', 'one'],
  ['Lundi 7 sept', 'Lundi 14 sept', 'one', 'one'],
  ['En cours', 'Soldées', 'one', 'one'],
  ['Points', 'Terminés', 'one', 'one'],
  ['S1', 'S2', 'one', 'two'],
])(
  'of two sheets, “%s” and “%s”, most lines of the first one in the second make %s, one line %s',
  (a, b, most, one) => {
    expect([taken([a, b], MOST, true), taken([a, b], ONE, true)]).toEqual([most, one])
  },
)

// "asked" needs names that tell nothing either way, and most lines alike. Where names are "apart",
// even four shared lines raise no question, hence "two", "two".
test.each([
  ['Réserves logements S20', 'Réserves logements S21', 'one', 'one'],
  ['Réserves logements 11-12', 'Réserves logements 18-12', 'one', 'one'],
  ['260904_Relances', '260911_Relances', 'one', 'one'],
  ['Relances', 'Relances - vu KB', 'one', 'one'],
  ['Archives/Relances', 'Relances', 'one', 'one'],
  ['Relances new', 'Relances new new', 'one', 'one'],
  ['Relances 16th', 'Relances 23rd', 'one', 'two'],
  ['Relances 7', 'Relances 8', 'one', 'two'],
  ['Relances r4', 'Relances r5', 'one', 'two'],
  ['LB_Relances_R07', 'LB_Relances_R08', 'one', 'two'],
  ['Relances réunion 22-12', 'Relances réunion 05-01', 'one', 'one'],
  ['Relances rpt 18 - Hall', 'Relances rpt 19 - Hall', 'one', 'one'],
  ['Relances 2026-12', 'Relances 2027-01', 'one', 'one'],
  ['Relances n°14 - hall', 'Relances n°15 - hall', 'one', 'two'],
  ['Relances P03', 'Relances P04', 'one', 'two'],
  ['Relances rev 8', 'Current/Relances rev 9', 'one', 'one'],
  ['Réserves RDC-R+1 04-12', 'Réserves RDC-R+2 19-01', 'one', 'one'],
  ['Réserves R+1-R+2', 'Réserves R+3-R+4', 'two', 'two'],
  ['Réserves tour 1', 'Réserves tour 2', 'two', 'two'],
  ['Réserves A12', 'Réserves A13', 'two', 'two'],
  ['Réserves logements 1-6', 'Réserves logements 7-12', 'one', 'two'],
  ['Réserves hall 04-09', 'Réserves hall 11-09', 'one', 'two'],
  ['Réserves appt 7', 'Réserves appt 8', 'two', 'two'],
  ['Bât C/Réserves', 'Bât D/Réserves', 'two', 'two'],
  ['01 Listes/Relances', '04 Reçus/Relances', 'asked', 'two'],
  ['Escalier sud', 'Escalier nord', 'two', 'two'],
  ['Réserves Ambre', 'Réserves Onyx', 'asked', 'two'],
])('of two files, “%s” and “%s”, most lines of the first one in the second make %s, one line %s', (a, b, most, one) => {
  expect([taken([a, b], MOST, false), taken([a, b], ONE, false)]).toEqual([most, one])
})

test('a list of several floors goes on without the one that is finished, whatever it was called before', () => {
  // The name serves as the time of saving too: as strings, the three sort in the order in which
  // they are read.
  const here = (name: string) => ({ path: `/s/Réserves ${name}.xlsx`, sheet: 'Feuil1', savedAt: name })
  const before = withState(FRESH, sheet('Feuil1', [0, 3]), here('R+1'))
  const list = withState(before, sheet('Feuil1', [0, 5]), here('R+1 R+2 R+3'))
  const next = sheet('Feuil1', MOST)
  // Four of the five open lines go on, so the user is asked. Were an older name to make the two
  // "apart", `likeOf` would drop the list and nothing would come back.
  expect(listOf([list], next, here('R+2 R+3'), { lists: [next] })).toEqual({ like: { list: 'l-1', lines: 4 } })
})

test('a new sheet of the next workbook is none of the sheets that this one has itself', () => {
  // Each table is looked up among the lists that the tables before it have left. One that is found
  // is replaced in place, by identity; else a new one is added, and a mere likeness is ignored.
  const save = (lists: KnownList[], path: string, names: string[]) => {
    const tables = names.map((name) => sheet(name, [0, 5]))
    return tables.reduce((known, table) => {
      const here = { path, sheet: table.sheet, savedAt: path }
      const { list = { ...FRESH, id: `l-${known.length + 1}` } } = listOf(known, table, here, { lists: tables })
      const now = withState(list, table, here)
      return known.includes(list) ? known.map((one) => (one === list ? now : one)) : [...known, now]
    }, lists)
  }
  const first = save([], '/s/Locaux S20.xlsx', ['Loge', 'Buanderie'])
  // All sheets hold the same five lines, so lines can't tell them apart. "Atelier" comes first and
  // must not take the list of "Loge": two lists and a new one make three.
  expect(save(first, '/s/Locaux S21.xlsx', ['Atelier', 'Loge', 'Buanderie'])).toHaveLength(3)
})

// "S52" before "S01" is not turned, as 52 − 1 is not below 40. "CR 9" before "CR 8" is, and one
// turned pair out of one reverses the sheets.
test.each([
  [
    ['CR 9', 'CR 8'],
    ['CR 8', 'CR 9'],
  ],
  [
    ['S51', 'S52', 'S01'],
    ['S51', 'S52', 'S01'],
  ],
  [
    ['Mars', 'Avril'],
    ['Mars', 'Avril'],
  ],
  [
    ['Janvier', 'Décembre'],
    ['Décembre', 'Janvier'],
  ],
])('the sheets %j are read as %j, the oldest first', (names, expected) => {
  const lists = names.map((name) => sheet(name, ONE))
  // The date gives month names their year: near 18 December 2026, "Janvier" is the next one and
  // comes after "Décembre".
  const file = { name: '', path: '/s/a.xlsx', size: 0, date: '2026-12-18', ext: '.xlsx', kind: 'note' as const }
  const ordered = inOrder({ ...file, text: '', pages: 1, toRead: false, lists })
  expect(ordered.map((table) => table.sheet)).toEqual(expected)
})

test.each([
  ['a.xlsx|Palier 2', 'a.xlsx|Palier 3', 'Palier 2'],
  ['a.xlsx|Aile est', 'a.xlsx|Aile ouest', 'Aile est'],
  ['a.xlsx|Bât C S20', 'a.xlsx|Bât D S20', 'Bât C'],
  ['Bât C/Réserves.xlsx|Feuil1', 'Bât D/Réserves.xlsx|Feuil1', 'Bât C'],
  ['Réserves aile est.xlsx|Feuil1', 'Réserves aile ouest.xlsx|Feuil1', 'aile est'],
  ['Réserves Ambre au 04-12.xlsx|Feuil1', 'Réserves Onyx.xlsx|Feuil1', 'Ambre'],
  ['Réserves logements S20.xlsx|Feuil1', 'Actions S20.xlsx|Feuil1', ''],
])('the actions of %s, beside %s, are called “%s”', (one, other, expected) => {
  // Each name is a path and a sheet, split at the bar. The ids must differ, since `placeByName`
  // skips a list with the id of its own.
  const [list, another] = [one, other].map((name, at) => {
    const [path, own] = name.split('|')
    return withState({ ...FRESH, id: `l-${at}` }, sheet(own!, ONE), { path: `/s/${path}`, sheet: own!, savedAt: '' })
  })
  expect(placeByName(list!, [list!, another!])).toBe(expected)
})

test('the initials of whoever has read a copy are no place', () => {
  const save = (list: KnownList, name: string) =>
    withState(list, sheet('Feuil1', ONE), { path: `/s/${name}.xlsx`, sheet: 'Feuil1', savedAt: name })
  // The signed copy is the newest file, yet the name is taken from the last one that isn't signed.
  const hall = save(save(FRESH, 'Réserves RDC'), 'Réserves RDC_LT')
  const other = save({ ...FRESH, id: 'l-2' }, 'Réserves R+1')
  expect(placeByName(hall, [hall, other])).toBe('RDC')
})

test('a copy of a workbook is one sheet by sheet, though its first one has been read', () => {
  const [first, second] = [sheet('CR 8', [0, 5]), sheet('CR 9', MOST)]
  const add = (list: KnownList, table: typeof first, path: string, savedAt: string) =>
    withState(list, table, { path, sheet: table.sheet, savedAt })
  const own = add(add(FRESH, first, '/s/Suivi.xlsx', '1'), second, '/s/Suivi.xlsx', '1+')
  // The list now has a file of the copy, but under "CR 8". Looking up "CR 9" there finds no file
  // with that path and sheet, so the list must be found by other means.
  const known = add(own, first, '/s/Suivi de Baral.xlsx', '0')
  const here = { path: '/s/Suivi de Baral.xlsx', sheet: 'CR 9', savedAt: '2' }
  expect(listOf([known], second, here, { lists: [first, second] }).list).toBe(known)
})

test('a list goes on where its next file has a sheet of what is to be done and one of what is done', () => {
  const known = withState(FRESH, sheet('Actions', [0, 5]), {
    path: '/s/Relances 21-01.xlsx',
    sheet: 'Actions',
    savedAt: '1',
  })
  // "Fait" has two of the five lines, too few for `goesOn` by itself; both sheets together have
  // all five.
  const lists = [sheet('À faire', [0, 3]), sheet('Fait', [3, 5])]
  const here = { path: '/s/Relances 28-01.xlsx', savedAt: '2' }
  const found = lists.map((table) => listOf([known], table, { ...here, sheet: table.sheet }, { lists }).list)
  expect(found).toEqual([known, known])
})
