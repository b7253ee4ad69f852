import { act, createElement } from 'react'
import { beforeEach, expect, test, vi } from 'vitest'
import { PERSISTED } from '../../core/siteState.ts'
import { journal } from './writeJournal.ts'
import { seed } from './initialState.ts'
import { serialize } from './site/serializeSite.ts'
import { restore } from './opening/restoreDocument.ts'
import { registerCtx } from './siteContext.ts'
import { nextRef } from './pieces/addPiece.ts'
import { getState, registerOf, replaceState, set, useDesk } from './state.ts'
import { render } from '../testing/render.tsx'

beforeEach(() => replaceState({ ...seed(), ready: true }))

test('a write that throws leaves nothing half changed, and the ones behind it still run', () => {
  const before = getState()
  expect(() =>
    set((state) => {
      set((next) => void (next.seq = 7))
      state.pieces = []
      throw new Error('no')
    }),
  ).toThrow('no')
  expect(getState()).toEqual({ ...before, seq: 7 })
  expect(() => set((state) => void (state.actions[0]!.status = 'closed'))).toThrow(TypeError)
  expect(getState().actions).toBe(before.actions)
})

test('a read-only site keeps its records, but still shows notices', () => {
  set((state) => void (state.frozen = 'archived'), false)
  const change = vi.fn()
  set(change)
  expect(change).not.toHaveBeenCalled()
  set((state) => void (state.indexing = { rank: 0, total: 1, added: 0, imported: 0 }), false)
  expect(getState().indexing).toBeTruthy()
})

test('a component is drawn again only when what it reads changes', async () => {
  const drawn = vi.fn()
  function List() {
    drawn(useDesk((state) => state.actions).length)
    return null
  }
  render(createElement(List))
  await act(() => set((state) => void (state.toasts = []), false))
  expect(drawn).toHaveBeenCalledTimes(1)
  await act(() => set((state) => void (state.actions = state.actions.slice(1))))
  expect(drawn).toHaveBeenCalledTimes(2)
})

test('the register derives anew only what changed', () => {
  const before = registerOf(getState())
  set((state) => {
    const { actions } = registerCtx(state)
    actions[0] = { ...actions[0]!, status: 'closed' }
  })
  const after = registerOf(getState())
  expect(after[0]).toMatchObject({ urgency: 'closed' })
  expect(after[1]).toBe(before[1])
})

test('the stored document holds the site and nothing of the window, and comes back', () => {
  const document = serialize(getState())
  expect(Object.keys(document)).toEqual([...PERSISTED, 'version', 'localFolder'])
  const { kindPending: _, reportDraft: __, folderLists: ___, ...older } = document
  const opened = restore(seed(), { ...older, today: '2026-08-01' } as typeof document, true)
  expect(opened).toMatchObject({ today: '2026-08-01', kindPending: [], folderLists: [], reportDraft: null })
  expect(restore(seed(), { ...document, today: '2026-08-01' }, false).today).toBe('2026-07-15')
})

test('references and journal entries go on counting', () => {
  const pieces = ['PH-07', 'PH-7b', 'PH-x', 'PHO-30'].map((ref) => ({ ...getState().pieces[0]!, ref }))
  expect(nextRef({ pieces }, 'PH')).toBe('PH-08')
  expect(nextRef({ pieces: [] }, 'PH')).toBe('PH-01')
  set((state) => {
    state.seq = 5
    journal(state, { kind: 'dossier', title: 'a' })
    journal(state, { kind: 'dossier', title: 'b' })
  })
  expect(getState().journal.map(({ id }) => id)).toEqual(['j-6', 'j-5'])
})
