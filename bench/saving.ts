import { closeSync, fsyncSync, mkdtempSync, openSync, renameSync, rmSync, writeSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fix } from '../bridge/copyAndCompare.ts'
import { createDocuments } from '../bridge/sendChangedRecords.ts'
import { largeSite } from '../core/demo/largeSite.ts'
import { Base, ENCRYPTION_REFUSED } from '../main/app/database.ts'
import { setEngine } from '../main/app/engine.ts'
import { Sites } from '../main/app/sites.ts'
import { directSlices } from '../main/app/testing/slices.ts'
import { longestBlock, median, report } from './tools/measure.ts'

/** One action closed on a site of 40 MB, until it is safely stored, against the plain write of that action. */
export async function run(): Promise<void> {
  const home = mkdtempSync(join(tmpdir(), 'quillbeam-bench-'))
  const base = Base.open(join(home, 'quillbeam.db'), ENCRYPTION_REFUSED)
  setEngine({ base, sites: new Sites(base, () => {}) })
  try {
    const site = largeSite({ pieces: 2000, length: 20_000, actions: 600, journal: 5000 })
    // As in the window, records are frozen and the lists are not.
    Object.values(site).flat().forEach(fix)
    const documents = createDocuments(directSlices())
    const first = await longestBlock(() => documents.save('gqu', site))
    let clicks = 0
    const close = (): Promise<boolean> => {
      const rank = clicks++ % site.actions.length
      site.actions[rank] = { ...site.actions[rank]!, status: clicks % 2 === 0 ? 'open' : 'closed' }
      fix(site.actions[rank])
      return documents.save('gqu', site)
    }
    const stored = await median(40, close)
    const plain = await median(40, () => writePlainly(home, JSON.stringify(site.actions[clicks % 600])))
    report('one action closed on a site of 40 MB, stored', stored, 'one plain write and flush of it', plain, 10)
    const blocked = await longestBlock(close)
    console.log(`  longest freeze: ${blocked.toFixed(0)} ms, and ${first.toFixed(0)} ms in the first save of all`)
  } finally {
    setEngine(null)
    base.close()
    rmSync(home, { recursive: true })
  }
}

/** Written beside, flushed, renamed, and the folder flushed: what it takes for a change to be safe. */
function writePlainly(folder: string, text: string): void {
  const path = join(folder, 'action.json')
  const file = openSync(`${path}.tmp`, 'w')
  writeSync(file, text)
  fsyncSync(file)
  closeSync(file)
  renameSync(`${path}.tmp`, path)
  if (process.platform === 'win32') return
  const directory = openSync(folder, 'r')
  fsyncSync(directory)
  closeSync(directory)
}
