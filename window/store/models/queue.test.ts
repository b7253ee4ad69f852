/*
 * Drives the queue with tasks that the test ends by hand, then with a fake clock for pauses. The
 * names in `begun` show the order in which tasks start.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { createModelQueue } from './queue.ts'

test('two tasks run at a time: arrivals in their order, then the backlog from its newest piece', async () => {
  const queue = createModelQueue(2)
  const begun: string[] = []
  const ends: (() => void)[] = []
  const add = (name: string, date: string | null) =>
    queue.add(() => {
      begun.push(name)
      return new Promise<void>((resolve) => ends.push(resolve))
    }, date)
  const endFirst = async () => {
    ends.shift()?.()
    // The queue frees a slot in promise callbacks; a timer's turn lets them finish, so the next
    // task has begun.
    await new Promise((resolve) => setTimeout(resolve))
  }

  add('first', null)
  add('second', null)
  add('May', '2026-05-02')
  add('June', '2026-06-01')
  add('third', null)
  expect(begun).toEqual(['first', 'second'])
  for (let turn = 0; turn < 2; turn++) await endFirst()
  expect(begun.slice(2)).toEqual(['third', 'June'])
  expect(queue.holds('2026-07-01')).toBe(true)

  queue.clear()
  add('after', '2026-01-01')
  await endFirst()
  expect(begun.slice(4)).toEqual(['after'])
  // June still runs and counts from its own day on, but not from the day after.
  expect(['2026-06-01', '2026-06-02'].map(queue.holds)).toEqual([true, false])
})

test('after a pause the queue goes on by itself, and at once when it was cleared', () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const queue = createModelQueue(2)
  const task = vi.fn(async () => {})
  queue.pause(1000)
  queue.add(task, null)
  expect(task).not.toHaveBeenCalled()
  vi.advanceTimersByTime(1000)
  expect(task).toHaveBeenCalledOnce()
  queue.pause(1000)
  queue.clear()
  // The first task still holds a slot, since this test never awaits; the second slot lets this one
  // begin at once.
  queue.add(task, null)
  expect(task).toHaveBeenCalledTimes(2)
})
