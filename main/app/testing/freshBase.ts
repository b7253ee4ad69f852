import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { onTestFinished } from 'vitest'
import { Base, ENCRYPTION_REFUSED } from '../database.ts'

/** An empty database in a file of its own, which goes with the test. */
export function freshBase(): Base {
  const home = mkdtempSync(join(tmpdir(), 'quillbeam-base-'))
  const base = Base.open(join(home, 'quillbeam.db'), ENCRYPTION_REFUSED)
  onTestFinished(() => {
    base.close()
    rmSync(home, { recursive: true })
  })
  return base
}
