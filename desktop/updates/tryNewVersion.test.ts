/*
 * Starts a real launcher on a temporary installation and judges each trial by what the started
 * version says and by the marks left in the folder. Before each test 1.0.0 is current and `next`
 * names 1.1.0; the test then chooses through `next(start)` what 1.1.0 does while it starts.
 */
import { existsSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { installSmallVersion, marksOf, startLauncher, writeSmallVersion } from '../../scenarios/smallVersions.ts'

/**
 * The interval keeps the event loop alive; with a pending promise alone Node would exit instead of
 * hanging.
 */
const HANG = 'await new Promise(() => setInterval(() => {}, 1000))'

let home: string
let launcher: string
beforeEach(() => {
  home = mkdtempSync(join(tmpdir(), 'quillbeam été-'))
  launcher = installSmallVersion(home)
  writeFileSync(join(home, 'next'), '1.1.0\n')
})
afterEach(() => rmSync(home, { recursive: true }))

const next = (start: string): string => writeSmallVersion(join(home, 'versions', '1.1.0'), { start })

test('the next version takes over, and from then on the launcher starts it', async () => {
  next('')
  expect(await startLauncher(launcher).said).toBe('1.1.0 runs')
  expect(marksOf(launcher)).toEqual({ current: '1.1.0' })
  // With 1.0.0 gone, the second start can succeed only if the launcher goes straight to 1.1.0.
  rmSync(join(home, 'versions', '1.0.0'), { recursive: true })
  expect(await startLauncher(launcher).said).toBe('1.1.0 runs')
})

// Only the hanging version needs a shorter PATIENCE: the others end by themselves, while this one
// is given up only when the wait runs out, by default after 90 seconds.
test.each([
  ['crashes', () => next(`throw new Error('broken')`), {}],
  ['ends without a word', () => next('process.exit(0)'), {}],
  ['hangs', () => next(HANG), { PATIENCE: '500' }],
  ['is not there', () => {}, {}],
])('one that %s is refused, and the old one runs in the same start', async (_how, install, env) => {
  install()
  expect(await startLauncher(launcher, env).said).toBe('1.0.0 runs')
  expect(marksOf(launcher)).toEqual({ current: '1.0.0', refused: '1.1.0' })
})

test('one that was given up a moment before it stood does not run', async () => {
  next(`installation.move('next', 'refused')`)
  expect(await startLauncher(launcher).said).toBe('1.0.0 runs')
})

test.each([
  ['refused', '1.2.0'],
  ['ready', '1.1.0'],
  ['next', '1.1.0'],
])('a package unpacked by hand over a folder whose mark "%s" says %s runs, and stays', async (mark, version) => {
  next('')
  rmSync(join(home, 'next'))
  writeFileSync(join(home, mark), `${version}\n`)
  writeSmallVersion(join(home, 'versions', '1.2.0'), {})
  // 1.2.0 is now the running version, and a mark survives only if its version is greater: 1.2.0 is
  // equal and 1.1.0 lower, so both are dropped.
  writeFileSync(join(home, 'current'), '1.2.0\n')
  expect([await startLauncher(launcher).said, marksOf(launcher)]).toEqual(['1.2.0 runs', { current: '1.2.0' }])
})

test('one that finds the application running, or whose first start is killed, is tried again', async () => {
  next('handover.withdraw()')
  expect(await startLauncher(launcher).said).toBe('')

  const begun = join(home, 'begun')
  next(`(await import('node:fs')).writeFileSync(${JSON.stringify(begun)}, ''); ${HANG}`)
  const start = startLauncher(launcher)
  // Killing before the trial has begun would prove nothing, so the file that 1.1.0 writes is
  // awaited first.
  await expect.poll(() => existsSync(begun)).toBe(true)
  start.killAll()
  expect([await start.said, marksOf(launcher)]).toEqual(['', { current: '1.0.0', next: '1.1.0' }])

  next('')
  expect(await startLauncher(launcher).said).toBe('1.1.0 runs')
})
