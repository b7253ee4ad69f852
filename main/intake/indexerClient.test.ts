import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterEach, expect, test, vi } from 'vitest'
import { indexer } from './indexerClient.ts'
import { type MainPart, startMainPart } from './testing/startIntake.ts'

let main: MainPart
afterEach(() => main.stop())

test('four requests run at a time; when the process ends they fail, and those that waited are served by the next', async () => {
  main = startMainPart()
  await indexer.list(main.home)
  main.readers[0]!.kill('SIGSTOP')
  const files = Array.from({ length: 6 }, (_, at) => main.write(`${at}.txt`))
  const answers = files.map((path) =>
    indexer.read(path, 'fr').then(
      ({ text }) => text,
      (error: Error) => error.message,
    ),
  )
  main.readers[0]!.kill('SIGKILL')
  expect(await Promise.all(answers)).toEqual([...Array(4).fill('indexer_stopped'), '4.txt', '5.txt'])
  expect(main.readers).toHaveLength(2)

  const last = indexer.read(files[0]!, 'fr')
  indexer.stop()
  await expect(last).rejects.toThrow('indexer_stopped')
  expect(await indexer.read(files[0]!, 'fr')).toMatchObject({ text: '0.txt' })
  await expect(indexer.read(join(main.home, 'gone.txt'), 'fr')).rejects.toThrow('ENOENT')
})

test('the last words of the process stand in the journal', async () => {
  main = startMainPart(join(import.meta.dirname, 'testing/failingReader.ts'))
  await expect(indexer.read('/a.pdf', 'fr')).rejects.toThrow('indexer_stopped')
  expect(readFileSync(main.journal, 'utf8')).toMatch(/error indexer: Error: out of words at /)
})

test('a process that has gone silent is given up, and another one reads on', async () => {
  main = startMainPart()
  const path = main.write('a.txt')
  await indexer.read(path, 'fr')
  main.readers[0]!.kill('SIGSTOP')
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const silent = indexer.read(path, 'fr')
  const listing = indexer.list(main.home)
  vi.advanceTimersByTime(5 * 60_000)
  vi.useRealTimers()
  await expect(silent).rejects.toThrow('reading_timeout')
  await expect(listing).rejects.toThrow('indexer_stopped')
  expect(await indexer.read(path, 'fr')).toMatchObject({ text: 'a.txt' })
})

test('a process that has had nothing to do for a while is ended, and none that works', async () => {
  main = startMainPart()
  const path = main.write('a.txt')
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  await indexer.read(path, 'fr')
  const working = indexer.read(path, 'fr')
  vi.advanceTimersByTime(60_000)
  await working
  expect(main.readers[0]!.killed).toBe(false)
  vi.advanceTimersByTime(60_000)
  vi.useRealTimers()
  expect(main.readers[0]!.killed).toBe(true)
  expect(await indexer.read(path, 'fr')).toMatchObject({ text: 'a.txt' })
})
