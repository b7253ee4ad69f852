import { spawn } from 'node:child_process'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { createDocuments } from '../../bridge/sendChangedRecords.ts'
import { Base, ENCRYPTION_REFUSED } from './database.ts'
import { setEngine } from './engine.ts'
import { Sites } from './sites.ts'
import { directSlices } from './testing/slices.ts'
import { firstState, SITE, step } from './testing/steadySaving.ts'

/** More of them by hand: KILLS=60. */
const KILLS = Number(process.env.KILLS ?? 10)
const AT_ONCE = 5

test(
  'what opens after a kill is one of the saved states, none older than the last one told to be safe',
  async () => {
    const home = mkdtempSync(join(tmpdir(), 'quillbeam-killed-'))
    try {
      for (let kills = 0; kills < KILLS; kills += AT_ONCE) {
        const paths = Array.from({ length: AT_ONCE }, (_, rank) => join(home, `${kills + rank}.db`))
        const safe = await Promise.all(paths.map((path, rank) => killedAfter(path, (kills + rank) * 2)))
        for (const [rank, path] of paths.entries()) await expectWhole(path, safe[rank]!)
      }
    } finally {
      rmSync(home, { recursive: true })
    }
  },
  KILLS * 12_000,
)

/** Returns the number of the last state that the process called safe. */
async function killedAfter(path: string, saves: number): Promise<number> {
  const program = join(import.meta.dirname, 'testing', 'steadySaving.ts')
  const child = spawn(process.execPath, ['--disable-warning=ExperimentalWarning', program, path])
  let said = ''
  let complaint = ''
  let kill: NodeJS.Timeout | undefined
  const lastSafe = () => Number(said.split('\n').at(-2) ?? -1)
  child.stdout.on('data', (data) => {
    said += data
    // Somewhere within the saves that follow. The first is the longest.
    if (lastSafe() >= saves) kill ??= setTimeout(() => child.kill('SIGKILL'), Math.random() * 50)
  })
  child.stderr.on('data', (data) => (complaint += data))
  await new Promise((resolve) => child.on('close', resolve))
  expect(complaint).toBe('')
  return lastSafe()
}

async function expectWhole(path: string, safe: number): Promise<void> {
  const base = Base.open(path, ENCRYPTION_REFUSED)
  setEngine({ base, sites: new Sites(base, () => {}) })
  const opened = await createDocuments(directSlices()).load(SITE)
  setEngine(null)
  base.close()
  const found = opened?.seq ?? 0
  expect([safe, safe + 1]).toContain(found)
  const expected = firstState()
  for (let number = 1; number <= found; number++) step(expected, number)
  if (opened) expect(JSON.stringify(opened) === JSON.stringify(expected)).toBe(true)
}
