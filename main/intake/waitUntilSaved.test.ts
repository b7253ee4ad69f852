import { afterEach, expect, test, vi } from 'vitest'
import { QuietFiles } from './waitUntilSaved.ts'

afterEach(() => vi.useRealTimers())

test('a file that is written in several goes is read once, 1.5 s after the last', () => {
  vi.useFakeTimers()
  const read: string[] = []
  const files = new QuietFiles(async (path) => void read.push(path))
  for (let go = 0; go < 3; go++) {
    files.changed('CR 1.txt')
    vi.advanceTimersByTime(1499)
  }
  expect(read).toEqual([])
  vi.advanceTimersByTime(1)
  expect([read, vi.getTimerCount()]).toEqual([['CR 1.txt'], 0])
})

test('of files that come at one blow the workbooks are read one right after the other', async () => {
  vi.useFakeTimers()
  const read: string[] = []
  const files = new QuietFiles((path) => {
    read.push(path)
    return new Promise((resolve) => setTimeout(resolve, 100))
  })
  for (const path of ['A.pdf', 'B.pdf', 'C.pdf', 'Suivi S40.xlsx', 'D.pdf', 'Suivi S41.XLSX']) files.changed(path)
  await vi.advanceTimersByTimeAsync(2000)
  expect(read).toEqual(['A.pdf', 'B.pdf', 'Suivi S40.xlsx', 'Suivi S41.XLSX', 'C.pdf', 'D.pdf'])
})
