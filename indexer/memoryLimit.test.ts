/*
 * Checks how Room admits waiting tasks while its condition is true and after it turns false.
 */
import { setImmediate as turn } from 'node:timers/promises'
import { expect, test } from 'vitest'
import { Room } from './memoryLimit.ts'

test('in a crowded room tasks run one after the other, also after one that fails', async () => {
  let crowded = true
  const room = new Room(() => crowded)
  const begun: PromiseWithResolvers<void>[] = []
  // push returns the new length, so one less is the index of the promise just added, and begun
  // counts the started tasks.
  const task = () => begun[begun.push(Promise.withResolvers()) - 1]!.promise
  const all = Promise.allSettled([1, 2, 3, 4].map(() => room.run(task)))
  await turn()
  expect(begun).toHaveLength(1)
  begun[0]!.reject(new Error('pdf_damaged'))
  await turn()
  expect(begun).toHaveLength(2)
  crowded = false
  // Changing crowded admits nobody by itself. The end of this task does, and both waiting ones
  // begin.
  begun[1]!.resolve()
  await turn()
  expect(begun).toHaveLength(4)
  for (const { resolve } of begun) resolve()
  await all
})
