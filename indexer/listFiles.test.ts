/*
 * Runs listFiles on a real temporary folder, first with its entries shown as links, then with
 * lstat failing for some of them. What each helper returns is called when the test ends.
 */
import { mkdirSync, mkdtempSync, rmSync, symlinkSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { listFiles } from './listFiles.ts'
import { answerFor, listAsLinks } from './testing/otherDisks.ts'

test('what Windows calls a link is listed as the file or folder that it is, and a real link is not', async () => {
  const home = mkdtempSync(join(tmpdir(), 'quillbeam-links-'))
  onTestFinished(() => rmSync(home, { recursive: true }))
  const dir = join(home, 'Parc')
  mkdirSync(join(dir, 'Lot 1'), { recursive: true })
  for (const name of ['Lot 1/plan.pdf', 'CR 1.docx', 'CR 2.docx']) writeFileSync(join(dir, name), '')
  writeFileSync(join(home, 'secret.pdf'), '')
  // Leads back to the parent of the listed folder. Followed, it would find Parc inside itself
  // again.
  symlinkSync(home, join(dir, 'back'))
  symlinkSync(join(home, 'secret.pdf'), join(dir, 'secret.pdf'))
  onTestFinished(listAsLinks())
  const paths = ['CR 1.docx', 'CR 2.docx', 'Lot 1/plan.pdf'].map((name) => join(dir, name))
  expect(await listFiles(dir)).toEqual({ paths, unread: [] })

  // The pieces of a folder stay in the dossier while some of it cannot be asked what it is.
  const isAway = (path: string) => path.includes('CR')
  onTestFinished(answerFor('lstat', (lstat, path) => (isAway(path) ? Promise.reject(new Error('EIO')) : lstat(path))))
  // Both CR files fail, yet their folder is named once, and the plan in the folder below is still
  // listed. EIO counts as unread, where ENOENT would count as gone.
  expect(await listFiles(dir)).toEqual({ paths: paths.slice(2), unread: [dir] })
})
