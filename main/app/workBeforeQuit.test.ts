import { setImmediate as turn } from 'node:timers/promises'
import { expect, test } from 'vitest'
import { ShutdownWork } from './workBeforeQuit.ts'

test('closing lets in only what saves, and waits for all that runs', async () => {
  const work = new ShutdownWork()
  const done: string[] = []
  const [running, saving] = [Promise.withResolvers<void>(), Promise.withResolvers<void>()]
  void work.run('waits', () => running.promise.then(() => done.push('running')))
  work.begin()
  await expect(work.run('waits', () => done.push('late'))).rejects.toThrow('app_closing')
  const settled = work.settle().then(() => done.push('settled'))
  await turn()
  // A save that comes in while the others are being waited for is waited for as well.
  void work.run('admits', () => saving.promise.then(() => done.push('saving')))
  running.resolve()
  await turn()
  saving.resolve()
  await settled
  expect(done).toEqual(['running', 'saving', 'settled'])
  work.cancel()
  expect(await work.run('waits', () => 'served again')).toBe('served again')
})

test('a task that fails at once fails its caller alone', async () => {
  const work = new ShutdownWork()
  const failed = work.run('waits', () => {
    throw new Error('site_unknown')
  })
  await expect(failed).rejects.toThrow('site_unknown')
  await work.settle()
})
