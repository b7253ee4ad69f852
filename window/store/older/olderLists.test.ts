import { afterEach, beforeEach, expect, test } from 'vitest'
import type { ActionEntry } from '../../../core/siteRecords.ts'
import type { SiteState } from '../../../core/siteState.ts'
import { askedCopies } from '../../../core/workbook/following/copies.ts'
import { withWorkbook } from '../../../core/workbook/following/followedLists.ts'
import { startedStore } from '../../testing/freshStore.ts'
import { type MainPart, startMainPart } from '../../testing/mainPart.ts'
import { aFile, aRow } from '../../testing/sampleFiles.ts'

let main: MainPart
let store: Awaited<ReturnType<typeof open>>

const open = () =>
  startedStore(
    async () => ({ ...(await import('../pieces/addFiles.ts')), ...(await import('../pieces/afterFolderReading.ts')) }),
    async () => ({ ...(await import('../opening/restoreDocument.ts')), ...(await import('../site/serializeSite.ts')) }),
  )

beforeEach(async () => {
  main = startMainPart()
  main.addSite('Parc')
  store = await open()
})
afterEach(() => main.stop())

// Two flats with the same defect, and a list that has moved a day since.
const headings = 'réserve | entreprise | délai'
const aSheet = (sheet: string, rows: ReturnType<typeof aRow>[]) => ({ sheet, headings, kind: 'actions' as const, rows })
const flats = [
  aSheet('Appt 12', [aRow('Porte rayée', { deadline: '2026-07-31' }), aRow('Plinthe à recoller')]),
  aSheet('Appt 14', [aRow('Porte rayée', { deadline: '2026-08-07' }), aRow('Vitre fêlée', { deadline: '2026-08-07' })]),
]
const FLATS = aFile('Réserves.xlsx', { lists: flats })
const works = [aRow('Poser les garde-corps'), aRow('Fournir le plan des réseaux')]
const WORKS = aFile('Suivi.xlsx', { lists: [{ ...aSheet('Feuil1', works), headings: 'action | qui' }] })

const anAction = (ref: string, description: string, more: Partial<ActionEntry> = {}): ActionEntry => ({
  ...{ id: ref, siteId: 'parc', ref, description, tradeCode: 'GO', owner: 'Rozec', openedInReport: 0 },
  ...{ status: 'open', postponements: [], source: 'meeting', ...more },
})
const moved = { deadline: '2026-09-01', postponements: [{ report: 0, previousDeadline: '2026-08-07', reason: '' }] }
const actions = [
  anAction('A-001', 'Réserves — Porte rayée', { deadline: '2026-07-24' }),
  anAction('A-002', 'Réserves — Porte rayée', moved),
  anAction('A-003', 'Réserves — Vitre fêlée', { status: 'closed', closedInReport: 1, deadline: '2026-08-07' }),
  anAction('A-004', 'Garde-corps provisoires du R+2'),
]
/** Where each came from: its file, its sheet, its words there. */
const origins = [
  [FLATS, 'Appt 12', 'Porte rayée'],
  [FLATS, 'Appt 14', 'Porte rayée'],
  [FLATS, 'Appt 14', 'Vitre fêlée'],
  [WORKS, 'Feuil1', 'Poser les garde-corps'],
] as const

const savedAt = '2026-07-14T08:00 Réserves'
const documents = {
  'whose lists were put together by other rules': () => ({
    actions,
    folderLists: origins.map(([{ path }, sheet, words], at) => {
      const { ref, description, owner, status } = actions[at]!
      // The last one was worded anew here since.
      const taken = { description: description.endsWith(words) ? description : words, owner, status }
      const line = { ...aRow(words), savedAt, action: ref, taken }
      return { id: `l-${at}`, files: [{ path, sheet, savedAt }], headings, kind: 'actions', isIn: true, lines: [line] }
    }),
  }),
  'whose actions had their lines': () => ({
    actions: actions.map((action, at) => {
      const [{ path }, sheet, description] = origins[at]!
      const places = path === FLATS.path ? { places: [sheet.toLowerCase().replace('appt', 'app')] } : {}
      return { ...action, fromRow: { path, ref: '', description, owner: 'Rozec', ...places } }
    }),
    folderLists: undefined,
  }),
}

function reopen(saved: object): void {
  store.replaceState(store.restore(store.getState(), JSON.parse(JSON.stringify(saved)) as SiteState, false))
}
const read = (...files: (typeof FLATS)[]) => store.addFiles(files, 'indexing')
const paths = [FLATS.path, WORKS.path]

test('a list that has changed its name stays one, though most of its lines are new', () => {
  const older = ['Poser la porte', 'Peindre le hall', 'Trier la benne', 'Vernir la rampe']
  const newer = ['Poser la porte', 'Fournir le plan', 'Régler les stores', 'Laver les vitres']
  const files = [
    aFile('Remarques.xlsx', {
      lists: [
        aSheet(
          'Liste',
          older.map((text) => aRow(text)),
        ),
      ],
      date: '2026-07-07T08:00:00',
    }),
    aFile('Points MOE.xlsx', {
      lists: [
        aSheet(
          'Liste',
          newer.map((text) => aRow(text)),
        ),
      ],
      date: '2026-07-14T08:00:00',
    }),
  ]
  const texts = [...new Set([...older, ...newer])]
  const lines = texts.map((text, at) => {
    const taken = { description: text, owner: 'Rozec', status: 'open' }
    return { ...aRow(text), savedAt: newer.includes(text) ? '2' : '1', action: `A-00${at + 1}`, taken }
  })
  const known = files.map(({ path }, at) => ({ path, sheet: 'Liste', savedAt: String(at + 1) }))
  const folderLists = [{ id: 'l-1', files: known, headings, kind: 'actions', isIn: true, lines }]
  const saved = texts.map((text, at) => anAction(`A-00${at + 1}`, text))
  reopen({ ...store.serialize(store.getState()), actions: saved, folderLists, lastIndexing: '2026-07-14T08:00:00' })
  read(...files)
  store.indexingDone(
    2,
    files.map(({ path }) => path),
  )
  expect(store.getState().actions.map(({ description }) => description)).toEqual(texts)
})

const TEXTS = ['Poser la porte', 'Peindre le hall', 'Trier la benne', 'Vernir la rampe', 'Laver les vitres']
const ROWS = TEXTS.map((text, at) => aRow(text, { owner: ['Rozec', 'Baral'][at % 2]!, deadline: '2026-07-24' }))

/** The last version's document, in which each of these files had a list: who spoke, who was a copy of it. */
function reopenLast(lists: { file: typeof FLATS; more: object }[]): void {
  const folderLists = lists.map(({ file, more }, at) => {
    const { files } = withWorkbook([], file)[0]!
    const lines = file.lists![0]!.rows.map((row, nth) => {
      const { description, owner, status, deadline } = row
      return { ...row, action: `A-00${nth + 1}`, taken: { description, owner, status, deadline } }
    })
    const isIn = !('copyOf' in more || 'isExport' in more)
    return { id: `l-0${at + 1}`, headings, kind: 'actions', files, isIn, lines: isIn ? lines : [], ...more }
  })
  const spoken = lists[0]!.file.lists![0]!.rows
  const saved = spoken.map((row, at) =>
    anAction(`A-00${at + 1}`, row.description, { deadline: row.deadline, owner: row.owner }),
  )
  reopen({ ...store.serialize(store.getState()), actions: saved, folderLists, lastIndexing: '2026-07-14T08:00:00' })
  const files = lists.map(({ file }) => file)
  read(...files)
  store.indexingDone(
    files.length,
    files.map(({ path }) => path),
  )
}
const speaking = () => store.getState().folderLists.flatMap(({ isIn, files }) => (isIn ? files.at(-1)!.path : []))
const aListIn = (name: string, rows: typeof ROWS, day: string, list = {}) =>
  aFile(name, { lists: [{ ...aSheet('Liste', rows), ...list }], date: `2026-07-${day}T08:00:00` })

test('the lists of the last version stay as they are; where an extract spoke, the next save of the list is asked about', () => {
  const [extract, whole] = [aListIn('Extrait Rozec.xlsx', ROWS.slice(0, 1), '09'), aListIn('Suivi.xlsx', ROWS, '07')]
  reopenLast([
    { file: extract, more: {} },
    { file: whole, more: { copyOf: 'l-01' } },
  ])
  const asked = () => askedCopies(store.getState().folderLists).map(({ lines }) => lines.length)
  expect([speaking(), store.getState().actions.length, asked()]).toEqual([[extract.path], 1, []])
  store.addFiles([aListIn('Suivi.xlsx', [...ROWS, aRow('Semer le gazon')], '15')], 'local-folder')
  expect([speaking(), asked()]).toEqual([[extract.path], [5]])
})

test('a list goes on in the file that the user has named to an earlier version, and its exports ask nothing', () => {
  const exported = aListIn('Registre.xlsx', [aRow('Semer le gazon')], '08', { isExport: true })
  const [next, before] = [aListIn('Suivi 06-07.xlsx', ROWS, '06'), aListIn('Suivi.xlsx', ROWS.slice(1), '07')]
  const leftOut = { ...aRow('Semer le gazon'), isOver: true }
  reopenLast([
    { file: next, more: { former: before.path } },
    { file: before, more: { copyOf: 'l-01' } },
    { file: exported, more: { isExport: true, lines: [leftOut] } },
  ])
  expect(speaking()).toEqual([next.path])
  expect(store.getState().actions).toHaveLength(5)
  expect(store.getState().folderLists.find(({ isExport }) => isExport)?.lines).toMatchObject([{ isOver: true }])
})

test('a line that an earlier version took for another one comes in', () => {
  const [door, ramp] = ['Reprendre la note de calcul du hall', 'Remplacer la note de calcul de la cage']
  const file = aFile('Suivi.xlsx', { lists: [aSheet('Liste', [aRow(door!)])] })
  const taken = { description: ramp, owner: 'Rozec', status: 'open' }
  const lines = [{ ...aRow(door!), savedAt, action: 'A-001', taken }]
  const folderLists = [
    { id: 'l-1', files: [{ path: file.path, sheet: 'Liste', savedAt }], headings, isIn: true, lines },
  ]
  const older = { actions: [anAction('A-001', ramp!)], folderLists, lastIndexing: '2026-07-14T08:00:00' }
  reopen({ ...store.serialize(store.getState()), ...older })
  read(file)
  store.indexingDone(1, [file.path])
  expect(store.getState().actions.map(({ description }) => description)).toEqual([ramp, door])
})

test.each(
  Object.entries(documents).flatMap(([which, make]) => [
    [which, 'in one go', make, () => read(FLATS, WORKS)] as const,
    [
      which,
      'after a reading that never ended',
      make,
      () => {
        read(FLATS)
        reopen(store.serialize(store.getState()))
        read(WORKS)
      },
    ] as const,
    [
      which,
      'once its folder is within reach',
      make,
      () => {
        store.indexingDone(0, [])
        read(WORKS, FLATS)
      },
    ] as const,
    [
      which,
      'once nobody has its workbook open',
      make,
      () => {
        read({ ...FLATS, lists: [], text: '', toRead: true, error: 'EBUSY' }, WORKS)
        store.indexingDone(2, paths)
        read(FLATS)
      },
    ] as const,
  ]),
)('a document %s keeps its actions, each under its own flat’s name: read %s', (_which, _how, make, readFolder) => {
  reopen({ ...store.serialize(store.getState()), ...make(), lastIndexing: '2026-07-14T08:00:00' })
  readFolder()
  store.indexingDone(2, paths)

  const now = () => store.getState().actions.map(({ description, status, deadline }) => [description, status, deadline])
  const whole = [
    ['Appt 12 — Porte rayée', 'open', '2026-07-31'],
    ['Appt 14 — Porte rayée', 'open', '2026-09-01'],
    ['Appt 14 — Vitre fêlée', 'closed', '2026-08-07'],
    ['Garde-corps provisoires du R+2', 'open', undefined],
    // The earlier version had taken these for others.
    ['Appt 12 — Plinthe à recoller', 'open', undefined],
    ['Fournir le plan des réseaux', 'open', undefined],
  ]
  expect(now().slice(0, 4)).toEqual(whole.slice(0, 4))
  expect(now().slice(4).toSorted()).toEqual(whole.slice(4))

  // What was moved here stays so when the list is saved again.
  reopen(store.serialize(store.getState()))
  read({ ...FLATS, date: '2026-07-16T08:00:00' })
  store.indexingDone(2, paths)
  expect(now().slice(0, 4)).toEqual(whole.slice(0, 4))
  expect(now()).toHaveLength(6)
})
