/*
 * Drives the queue by hand to check in which order pieces begin. Each question stays open until
 * the test answers it, and a treatment's connection stays out of order until the test mends it.
 * `begun` records the names as their questions start, and the expectations compare it after each
 * step.
 */
import { expect, test } from 'vitest'
import { createModelQueue } from './modelQueueOrder.ts'
import type { Treatment } from './treatments.ts'

/** A queue whose questions are answered, and whose connections are mended, when the test says so. */
function aQueue() {
  const begun: string[] = []
  const running: ((answer?: 'pending') => void)[] = []
  const turns: (() => void)[] = []
  const queue = createModelQueue(2, () => new Promise<void>((resolve) => turns.push(resolve)))
  // A timer fires after the pending promise callbacks, so the queue has already begun its next
  // piece when this resolves.
  const come = () => new Promise((resolve) => setTimeout(resolve))
  return {
    queue,
    begun,
    add(name: string, date: string | null, treatment: Treatment = 'commitment_extraction') {
      const question = () => {
        begun.push(name)
        return new Promise((resolve) => running.push(resolve))
      }
      queue.add(question, { name, date, treatment })
    },
    async endFirst(answer?: 'pending') {
      running.shift()?.(answer)
      await come()
    },
    async mend() {
      for (const turn of turns.splice(0)) turn()
      await come()
    },
  }
}

test('two pieces are asked about at a time: arrivals in their order, then the backlog from its newest piece', async () => {
  const { queue, begun, add, endFirst } = aQueue()
  add('first', null)
  add('second', null)
  add('May', '2026-05-02')
  add('June', '2026-06-01')
  add('third', null)
  // Dropped, since a piece named "June" already waits; otherwise it would come as an arrival.
  add('June', null)
  expect(begun).toEqual(['first', 'second'])
  for (let turn = 0; turn < 2; turn++) await endFirst()
  expect(begun.slice(2)).toEqual(['third', 'June'])
  // "third" is still running and, as an arrival, ranks as "9999", so it satisfies both dates.
  expect(['2026-05-02', '2026-06-02'].map(queue.holds)).toEqual([true, true])
  await endFirst()
  expect(['2026-06-01', '2026-06-02'].map(queue.holds)).toEqual([true, false])

  queue.clear()
  add('after', '2026-01-01')
  // "June" was begun before `clear`, so its "pending" does not put it back, and its place goes to
  // "after".
  await endFirst('pending')
  expect(begun.slice(4)).toEqual(['May', 'after'])
})

test('what has to be asked again keeps its place, but another piece is tried first, and other models go on', async () => {
  const { begun, add, endFirst, mend } = aQueue()
  for (const [at, name] of ['a', 'b', 'c', 'd'].entries()) add(name, `2026-01-0${9 - at}`)
  add('scan', '2025-01-01', 'document_reading')
  // "a" closes its treatment, so "scan", of another one, overtakes "c" and "d".
  await endFirst('pending')
  await endFirst('pending')
  expect(begun.splice(0)).toEqual(['a', 'b', 'scan'])
  // One place is free. "a" and "b" are newer but were put back, so "c" goes first.
  await mend()
  expect(begun.splice(0)).toEqual(['c'])
  await endFirst()
  expect(begun.splice(0)).toEqual(['d'])
  // The answer to "c" lifts the setback of "a" and "b", which then follow by date.
  for (let turn = 0; turn < 2; turn++) await endFirst()
  expect(begun).toEqual(['a', 'b'])
})

test('a paused queue begins nothing until its time has come, or it was cleared', async () => {
  const { queue, begun, add, mend } = aQueue()
  const pause = Promise.withResolvers<void>()
  queue.pause(pause.promise)
  add('late', null)
  // `goOn` reopens connections but does not end a pause.
  queue.goOn()
  await mend()
  expect(begun).toEqual([])
  pause.resolve()
  await mend()
  expect(begun).toEqual(['late'])
  queue.pause(new Promise(() => {}))
  queue.clear()
  add('later', null)
  expect(begun).toEqual(['late', 'later'])
})
