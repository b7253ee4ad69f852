import { expect, test } from 'vitest'
import { ShutdownWork } from './shutdownWork.ts'

test('closing lets in only what saves, and waits for all that runs', async () => {
  const work = new ShutdownWork()
  const done: string[] = []
  const task = (name: string, ms: number) => async () => {
    await new Promise((resolve) => setTimeout(resolve, ms))
    done.push(name)
  }
  void work.run(false, task('running', 20))
  work.begin()
  await expect(work.run(false, task('late', 0))).rejects.toThrow('app_closing')
  // A save that comes in while the others are being waited for is waited for as well.
  setTimeout(() => void work.run(true, task('saving', 20)), 10)
  await work.settle()
  expect(done).toEqual(['running', 'saving'])
  work.cancel()
  expect(await work.run(false, () => 'served again')).toBe('served again')
})

test('a task that fails at once fails its caller alone', async () => {
  const work = new ShutdownWork()
  const failed = work.run(false, () => {
    throw new Error('site_unknown')
  })
  await expect(failed).rejects.toThrow('site_unknown')
  await work.settle()
})
