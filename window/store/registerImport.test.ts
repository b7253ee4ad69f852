/*
 * A workbook goes in through addFiles, and the tests then read the actions, held registers and
 * journal that come out. Each test starts with cleared local storage, a started main part holding
 * one site, and a freshly opened store. The helpers read the shared `store` variable at call time,
 * so they follow a store that a test opens again midway.
 */
import { afterEach, beforeEach, expect, test } from 'vitest'
import type { IndexedFile, RegisterRow } from '../../core/intakeRecords.ts'
import { aFile, aRow } from '../testing/files.ts'
import { type MainPart, startMainPart } from '../testing/mainPart.ts'
import { freshStore } from '../testing/store.ts'

let main: MainPart
let store: Awaited<ReturnType<typeof open>>

/**
 * The spreads run in order: the store modules are imported once freshStore has resolved, and
 * initialize finishes before a test gets the merged object.
 */
async function open() {
  const opened = {
    ...(await freshStore()),
    ...(await import('./intake.ts')),
    ...(await import('./registerImport.ts')),
    ...(await import('./register.ts')),
  }
  await opened.initialize()
  return opened
}

beforeEach(async () => {
  localStorage.clear()
  main = startMainPart()
  main.addSite('Parc')
  store = await open()
})
afterEach(() => main.stop())

function workbook(register: RegisterRow[], file: Partial<IndexedFile> = {}): IndexedFile {
  return aFile('registre.xlsx', { register, ...file })
}
const arrive = (...args: Parameters<typeof workbook>) => store.addFiles([workbook(...args)], 'indexing')
const actions = () => store.getState().actions.map(({ ref, description, deadline }) => [ref, description, deadline])

// Four rows give three actions. The unnumbered second row goes on from A-007 as A-008, the third
// differs from it only in spaces and capitals and adds nothing, and the fourth has another owner,
// so it becomes A-009.
test('rows join the register once, under its own numbers where they have none', () => {
  const rows = [
    aRow('Reprendre l’acrotère', { ref: 'A-007', deadline: '2026-07-20' }),
    aRow('Poser les garde-corps'),
    aRow(' poser  les Garde-corps '),
    aRow('Poser les garde-corps', { owner: 'Baral' }),
  ]
  arrive(rows)
  expect(actions()).toEqual([
    ['A-007', 'Reprendre l’acrotère', '2026-07-20'],
    ['A-008', 'Poser les garde-corps', undefined],
    ['A-009', 'Poser les garde-corps', undefined],
  ])
  expect(store.getState().journal[0]).toMatchObject({
    title: 'Registre importé — 3 actions',
    detail: 'registre.xlsx · 2 actions sans échéance, importées sans date',
  })
  expect(store.getState().stakeholders.map(({ company }) => company)).toEqual(['Rozec', 'Baral'])

  // The user words an action better, and adds a line to the workbook.
  store.updateAction('A-008', { description: 'Poser les garde-corps du R+2', owner: 'Baral' })
  // The added line makes the list a changed one, so its rows are matched one by one. The reworded
  // A-008 must not come back from its old wording: only A-010 is new.
  arrive([...rows, aRow('Nettoyer la cage A')])
  expect(actions().slice(3)).toEqual([['A-010', 'Nettoyer la cage A', undefined]])
})

const AMBIGUOUS = {
  registerDates: { kind: 'undecidable', reason: 'ambiguous', samples: ['03/04/2026'] },
} as const satisfies Partial<IndexedFile>
/**
 * The stored deadline is the month-first reading of the cell, 4 March. Answering day-first must
 * therefore yield 2026-04-03, which shows that the cell is read again.
 */
const ROWS = [aRow('Reprendre l’acrotère', { deadline: '2026-03-04', deadlineCell: '03/04/2026' })]

test('a workbook whose dates can be read two ways waits for the user, also over a restart', async () => {
  const file = { ...AMBIGUOUS, registerDates: { ...AMBIGUOUS.registerDates, samples: ['03/04/2026'] } }
  arrive(ROWS, file)
  expect(actions()).toEqual([])
  // The hold has to be written out before the store is opened again, or the restart would have
  // nothing to restore.
  await store.persistNow()
  store = await open()
  expect(store.getState().heldRegisters).toMatchObject([{ file: 'registre.xlsx', samples: ['03/04/2026'] }])

  expect(store.resolveHeldRegister(workbook(ROWS).path, 'day-first')).toBe(1)
  expect(actions()).toEqual([['A-001', 'Reprendre l’acrotère', '2026-04-03']])
  expect(store.getState().pieces[0]?.text).toMatch(/^Registre d’actions — 1 ligne reprise/)
  // The same rows arrive after the answer: they are neither held again nor imported twice.
  arrive(ROWS, file)
  expect(store.getState()).toMatchObject({ heldRegisters: [], actions: [{ ref: 'A-001' }] })
})

test('a workbook that was set aside stays so until it changes', () => {
  const file = { ...AMBIGUOUS, registerDates: { ...AMBIGUOUS.registerDates, samples: ['03/04/2026'] } }
  arrive(ROWS, file)
  expect(store.resolveHeldRegister(workbook(ROWS).path, null)).toBe(0)
  arrive(ROWS, file)
  expect(store.getState()).toMatchObject({ heldRegisters: [], actions: [] })

  // Setting a workbook aside counts for the rows it had then. One more row brings the question
  // back.
  const changed = [...ROWS, aRow('Nettoyer la cage A')]
  arrive(changed, file)
  expect(store.getState().heldRegisters).toHaveLength(1)
  // Without doubtful dates the same path lifts its hold, and both rows enter.
  arrive(changed)
  expect(store.getState()).toMatchObject({ heldRegisters: [], actions: [{ ref: 'A-001' }, { ref: 'A-002' }] })
})
