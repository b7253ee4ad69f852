import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { Worksheet, WorksheetProposal } from '../../../core/worksheetRecords.ts'
import { followLanguage } from '../interfaceLanguage.ts'
import { seed } from '../initialState.ts'
import { type DeskState, getState, replaceState, set } from '../state.ts'
import { archiveWorksheet, ask } from './askQuestion.ts'
import { composeAhead } from './prepareAnswer.ts'
import { validateProposal } from './validateProposals.ts'
import { protectWorksheet, replaceWorksheet, worksheetRewritable } from './reviewWorksheet.ts'

beforeEach(() => {
  followLanguage('fr')
  vi.useFakeTimers({ now: new Date('2026-12-26T09:00:00') })
  open()
})
afterEach(() => vi.useRealTimers())

function open(parts: Partial<DeskState> = {}): void {
  replaceState({ ...seed(), ready: true, ...parts })
}

const sheet = (id: string) => getState().worksheets.find((entry) => entry.id === id)!

/** A worksheet with the proposals that a test is about; each cites the mail em-kpr-2. */
function propose(...contents: Record<string, unknown>[]): Worksheet {
  const worksheet: Worksheet = {
    ...ask('Quels points traînent ?')!,
    citations: [{ n: 1, pieceId: 'em-kpr-2', excerpts: [] }],
    proposals: contents.map((content, index) => {
      return { cites: [1], status: 'proposed', id: `p${index}`, ...content } as unknown as WorksheetProposal
    }),
  }
  set((state) => void (state.worksheets = [worksheet]))
  return worksheet
}

test('questions are numbered, listed from the newest and journalled', () => {
  expect(ask('Quels points traînent ?')).toMatchObject({ ref: 'F-001', workflow: 'outstanding' })
  const second = ask('Et la cage C ?', 'scheduled', 'delta')!
  expect(second).toMatchObject({ ref: 'F-002', workflow: 'delta', origin: 'scheduled', workflowChosen: true })
  expect(getState().worksheets.map(({ ref }) => ref)).toEqual(['F-002', 'F-001'])
  expect(getState().journal[0]).toMatchObject({ kind: 'agent', link: { type: 'worksheet', id: second.id } })
  expect(() => ask('  ')).toThrow('question_vide')
  open({ frozen: 'archived' })
  expect(ask('Et la cage C ?')).toBeNull()
  expect(getState()).toMatchObject({ worksheets: [], journal: [] })
})

test('a model’s version takes the place of the first one until the user has worked with that', () => {
  const { id, createdAt } = propose({ kind: 'close', ref: 'A-124', reason: '' })
  const since = Date.now()
  set((state) => void (state.rewrites = { [id]: { state: 'in-progress', since } }))
  expect(worksheetRewritable(getState(), id)).toBe(false)
  vi.advanceTimersByTime(300)
  replaceWorksheet(id, { ...sheet(id), title: 'Relu', createdAt: '2020-01-01T00:00:00', model: 'gpt' })
  expect(sheet(id)).toMatchObject({ title: 'Relu', createdAt })
  expect(getState().rewrites[id]).toEqual({ state: 'rewritten', since, duration: 1, model: 'gpt' })
  expect(worksheetRewritable(getState(), id)).toBe(true)

  const reasons = [() => validateProposal(id, 'p0'), () => protectWorksheet(id), () => archiveWorksheet(id)].map(
    (work) => {
      work()
      replaceWorksheet(id, { ...sheet(id), title: 'Relu encore' })
      return getState().rewrites[id]?.reason
    },
  )
  expect(reasons).toEqual([
    'vous aviez déjà traité une proposition',
    'vous aviez modifié un brouillon',
    'vous l’aviez classée au dossier',
  ])
  expect(sheet(id).title).toBe('Relu')
})

test('an answer that was composed ahead is not given once the site has changed, nor to another question', () => {
  const ahead = (question: string) => {
    const onReady = vi.fn()
    composeAhead(question, undefined, onReady)
    vi.advanceTimersByTime(100)
    expect(onReady).toHaveBeenCalledOnce()
  }
  ahead('A-098')
  expect(getState().worksheets).toEqual([])
  expect(ask('A-124')).toMatchObject({ ref: 'F-001', question: 'A-124' })
  ahead('A-098')
  set((state) => void (state.pieces = []))
  expect(ask('A-098')).toMatchObject({ ref: 'F-002', citations: [] })
})
