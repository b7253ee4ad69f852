import { expect, onTestFinished, test, vi } from 'vitest'
import { UnnoticedChanges } from './unnoticedChanges.ts'

test('a folder is compared once it is in step, soon after the system has lost count, and again if it does so meanwhile', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  let finish = (): void => {}
  const compare = vi.fn(() => new Promise<void>((resolve) => (finish = resolve)))
  const changes = new UnnoticedChanges(compare)
  const after = async (ms: number) => {
    await vi.advanceTimersByTimeAsync(ms)
    return compare.mock.calls.length
  }
  changes.lostCount()
  expect(await after(3_600_000)).toBe(0)
  changes.inStep()
  expect(await after(3000)).toBe(1)
  for (const _ of 'many') changes.lostCount()
  expect(await after(3_600_000)).toBe(1)
  finish()
  expect(await after(3000)).toBe(2)
  finish()
  expect(await after(599_000)).toBe(2)
  expect(await after(1000)).toBe(3)
  changes.end()
  finish()
  changes.lostCount()
  expect(await after(3_600_000)).toBe(3)
})
