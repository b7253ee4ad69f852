import { spawnSync } from 'node:child_process'
import { mkdtempSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { journalCode, journalRow, MAX_SIZE, notify, onError, runRound } from './log.ts'

let home: string
beforeAll(() => (home = mkdtempSync(join(tmpdir(), 'quillbeam-journal-'))))
afterAll(() => rmSync(home, { recursive: true }))

test('a line is one line, and no longer than it may be', () => {
  const date = new Date('2026-07-15T08:05:09.007Z')
  expect(journalRow(date, 'info', 'main', ' Quillbeam\n\tdémarre ')).toBe(
    '2026-07-15T08:05:09.007Z info  main: Quillbeam démarre\n',
  )
  expect(journalRow(date, 'error', 'maj', 'x'.repeat(5000))).toHaveLength(24 + 1 + 5 + 1 + 'maj: '.length + 2000 + 1)
})

test('a file that has reached its size becomes the older generation', () => {
  const file = join(home, 'round.log')
  writeFileSync(join(home, 'round.1.log'), 'older still')
  writeFileSync(file, 'x'.repeat(MAX_SIZE - 1))
  expect(runRound(file)).toBe(false)
  writeFileSync(file, 'x'.repeat(MAX_SIZE))
  expect(runRound(file)).toBe(true)
  expect(statSync(join(home, 'round.1.log')).size).toBe(MAX_SIZE)
  expect(runRound(file)).toBe(false)
})

test('a process that fails somewhere goes on, and its journal says what happened', () => {
  const program = `
    import { rmSync } from 'node:fs'
    import { journalPath, journalUncaught, logEntry, logWindowEntry, onError, startJournal, withJournal } from '${join(import.meta.dirname, 'log.ts')}'
    logEntry('error', 'main', 'before the start')
    const path = startJournal('${home}/new/logs')
    journalUncaught()
    onError((source, error, handled) => console.log(source, error.message, handled))
    setTimeout(() => { throw new Error('uncaught') })
    void Promise.reject(new Error('rejected'))
    await withJournal('deleteSite', async () => { throw new Error('site_busy') })().catch((error) => console.log(error.message))
    logWindowEntry('a\\nb'.padEnd(300, 'c'), 'boundary')
    setTimeout(() => console.log(path === journalPath()), 20)`
  const done = spawnSync(process.execPath, ['--input-type=module', '--eval', program], { encoding: 'utf8' })
  expect(done.status).toBe(0)
  expect(done.stdout.split('\n').sort()).toEqual(
    [
      '',
      'deleteSite site_busy true',
      'main uncaught false',
      'main:promesse rejected false',
      'site_busy',
      'true',
    ].sort(),
  )
  const lines = readFileSync(join(home, 'new', 'logs', 'quillbeam.log'), 'utf8').split('\n')
  expect(lines[0]).toMatch(/ info {2}main: Quillbeam démarre$/)
  const said = lines.slice(1).map((line) => line.slice(25).replace(/( at .*)/, ''))
  expect(said.sort()).toEqual([
    '',
    'error deleteSite: Error: site_busy',
    'error main: Error: uncaught',
    'error main:promesse: Error: rejected',
    `error renderer:a b${'c'.repeat(97)}: boundary`,
  ])
})

test('a listener that fails or leaves does not disturb the others', () => {
  const heard: string[] = []
  const leave = onError(() => heard.push('first'))
  const offs = [
    onError(() => {
      throw new Error('listener')
    }),
    onError((source) => heard.push(source)),
  ]
  notify('maj', new Error(), true)
  leave()
  leave()
  notify('window', new Error(), true)
  for (const off of offs) off()
  expect(heard).toEqual(['first', 'maj', 'window'])
})

test.each([
  ['model_upstream_429: insufficient_quota', 'rate_limit'],
  [' model_upstream_429:insufficient_quota ', 'model_upstream_429:insufficient_quota'],
  ['model_upstream_400:dossier_of_mrs_martin', 'model_upstream_400'],
  ['site_busy', 'site_busy'],
  ['connect ECONNREFUSED 10.0.0.1:443', 'network'],
  [undefined, 'unknown'],
])('a failure that says %o is journalled as %s', (message, code) => {
  expect(journalCode(message)).toBe(code)
})
