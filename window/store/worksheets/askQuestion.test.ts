/*
 * Checks on the demo site how questions become numbered worksheets, and when an answer composed
 * ahead may still be given. Each case asks through the real store and then looks at what the state
 * holds.
 */
import { expect, test, vi } from 'vitest'
import { beginWithDemo, openDemo } from '../../testing/openSites.ts'
import { getState, set } from '../state.ts'
import { ask } from './askQuestion.ts'
import { composeAhead } from './prepareAnswer.ts'

beginWithDemo()

test('questions are numbered, listed from the newest and journalled', () => {
  expect(ask('Quels points traînent ?')).toMatchObject({ ref: 'F-001', workflow: 'outstanding' })
  const second = ask('Et la cage C ?', 'scheduled', 'delta')!
  expect(second).toMatchObject({ ref: 'F-002', workflow: 'delta', origin: 'scheduled', workflowChosen: true })
  expect(getState().worksheets.map(({ ref }) => ref)).toEqual(['F-002', 'F-001'])
  expect(getState().journal[0]).toMatchObject({ kind: 'agent', link: { type: 'worksheet', id: second.id } })
  // The error rises inside the write, which is dropped whole, and `set` throws it again once its
  // queue is empty.
  expect(() => ask('  ')).toThrow('question_vide')
  openDemo({ frozen: 'archived' })
  expect(ask('Et la cage C ?')).toBeNull()
  expect(getState()).toMatchObject({ worksheets: [], journal: [] })
})

test('an answer that was composed ahead is not given once the site has changed, nor to another question', () => {
  const ahead = (question: string) => {
    const onReady = vi.fn()
    composeAhead(question, undefined, onReady)
    vi.advanceTimersByTime(100)
    expect(onReady).toHaveBeenCalledOnce()
  }
  // Composing ahead only remembers an answer: the state gets no worksheet from it.
  ahead('A-098')
  expect(getState().worksheets).toEqual([])
  expect(ask('A-124')).toMatchObject({ ref: 'F-001', question: 'A-124' })
  ahead('A-098')
  // This write replaces the state object under which the answer was remembered. Without pieces a
  // fresh answer cites nothing, which tells it from the old one.
  set((state) => void (state.pieces = []))
  expect(ask('A-098')).toMatchObject({ ref: 'F-002', citations: [] })
})
