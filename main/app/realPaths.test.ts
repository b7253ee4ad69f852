/*
 * Checks on real folders and links where isUnderRoot and canonicalDestination place a path. The
 * tests share one temporary folder that is removed after the last of them, so each creates names
 * of its own. A refused path shows as false from isUnderRoot, which catches the failure, and as
 * chemin_non_autorise from canonicalDestination.
 */
import { mkdirSync, mkdtempSync, realpathSync, rmSync, symlinkSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, onTestFinished, test, vi } from 'vitest'
import { canonicalDestination, isUnderRoot } from './realPaths.ts'

/**
 * The system's temporary folder may itself lie behind a link, and the results are compared with
 * home as a real path.
 */
const home = realpathSync(mkdtempSync(join(tmpdir(), 'quillbeam-paths-')))
afterAll(() => rmSync(home, { recursive: true }))

test('a path is under a root when its real path is', () => {
  mkdirSync(join(home, 'b/plans'), { recursive: true })
  mkdirSync(join(home, 'bc'))
  writeFileSync(join(home, 'secret.txt'), '')
  symlinkSync(join(home, 'secret.txt'), join(home, 'b/lien.txt'))
  // Its target does not exist, so existsSync denies the link too; only reading the link shows that
  // it leads out of b.
  symlinkSync(join(home, 'bc/later.txt'), join(home, 'b/dangling.txt'))
  symlinkSync(join(home, 'b'), join(home, 'shortcut'))
  const under = (path: string, root = 'b'): boolean => isUnderRoot(join(home, path), [join(home, root)])
  expect(under('b/plans/new.pdf')).toBe(true)
  expect(under('shortcut/plans')).toBe(true)
  expect(under('b/plans', 'shortcut/')).toBe(true)
  // "bc" begins like "b" but is not in it: isWithin compares with the separator added.
  for (const path of ['bc', 'b/../secret.txt', 'b/lien.txt', 'b/dangling.txt']) expect(under(path)).toBe(false)
  expect(isUnderRoot(home, ['/'])).toBe(true)
})

test('a folder that may be away is not asked where it leads while another one holds the path', () => {
  const asked = vi.spyOn(realpathSync, 'native')
  onTestFinished(() => asked.mockRestore())
  expect(isUnderRoot(join(home, 'new.pdf'), ['/mnt/share/Gare', home])).toBe(true)
  expect(asked.mock.calls.filter(([path]) => String(path).startsWith('/mnt'))).toEqual([])
})

test('a path that climbs out of a link is refused: it leads elsewhere than it reads', () => {
  for (const folder of ['site/plans', 'outside/deep']) mkdirSync(join(home, folder), { recursive: true })
  for (const file of ['site/x.pdf', 'outside/x.pdf']) writeFileSync(join(home, file), '')
  symlinkSync(join(home, 'outside/deep'), join(home, 'site/link'))
  // Put together as text, since join would shorten link/../x.pdf to x.pdf and hide the climb.
  const under = (path: string): boolean => isUnderRoot(`${home}/site/${path}`, [join(home, 'site')])
  // In the second path, what stands before "/.." is site/link/., which resolves to the link
  // itself.
  expect(['link/../x.pdf', 'link/./../x.pdf', 'plans/../link//../new.pdf'].filter(under)).toEqual([])
  expect(under('plans/../x.pdf')).toBe(true)
})

test('a place that does not exist yet is judged by its nearest parent, at most 64 levels up', () => {
  const below = (levels: number): string => join(home, 'x/'.repeat(levels))
  // Home is reached at step 64, the last one allowed; one level more makes it 65. The slice takes
  // off the slash that join keeps at the end.
  expect(canonicalDestination(below(64))).toBe(join(home, 'x/'.repeat(64)).slice(0, -1))
  expect(() => canonicalDestination(below(65))).toThrow('chemin_non_autorise')
  symlinkSync(join(home, 'loop2'), join(home, 'loop1'))
  symlinkSync(join(home, 'loop1'), join(home, 'loop2'))
  // Neither link ever reaches a file, so the count of steps is what ends the recursion.
  expect(() => canonicalDestination(join(home, 'loop1'))).toThrow('chemin_non_autorise')
})
