/*
 * Checks how the progress of a guide is read from `localStorage` and written back. Reading has to
 * turn damaged or foreign text into usable progress; writing must spare the other guides and still
 * return a result when storage fails.
 */
import { expect, test, vi } from 'vitest'
import { readProgress, started, writeProgress } from './guideProgress.ts'

const KEY = 'quillbeam:model-guide'
const EMPTY = { done: [], open: null, cap: null, at: null }

test.each([
  ['{', EMPTY],
  ['[1]', EMPTY],
  ['{"mistral":3}', EMPTY],
  [
    '{"mistral":{"done":["key",4,"nap","account","key"],"open":"nap","cap":"x","at":1}}',
    { ...EMPTY, done: ['key', 'account'] },
  ],
  [
    '{"mistral":{"cap":{"amount":"12345678901234567890","currency":7,"scope":"all"}}}',
    { ...EMPTY, cap: { amount: '1234567890123456', currency: '', scope: 'unknown' } },
  ],
])('the stored text %s is read with care', (stored, progress) => {
  localStorage.setItem(KEY, stored)
  // In the fourth row 'key' and 'account' remain: the number, the unknown 'nap' and the second
  // 'key' are dropped.
  expect(readProgress('mistral')).toEqual(progress)
  // Compared by reference: only the rows that reuse `EMPTY` itself expect a guide that was not
  // started.
  expect(started(readProgress('mistral'))).toBe(progress !== EMPTY)
})

test('a write leaves the other guides as they lie, and holds for the screen even when the storage is full', () => {
  localStorage.setItem(KEY, '{"openai":{"done":["later-step"]}}')
  const written = writeProgress('mistral', { ...EMPTY, open: 'key' })
  expect(JSON.parse(localStorage.getItem(KEY)!)).toEqual({ openai: { done: ['later-step'] }, mistral: written })

  // Without the global, any access to the storage throws, yet the written progress must still be
  // returned.
  vi.stubGlobal('localStorage', undefined)
  expect(writeProgress('mistral', { ...EMPTY, open: 'test' })).toMatchObject({ open: 'test', at: expect.any(String) })
  vi.unstubAllGlobals()
})
