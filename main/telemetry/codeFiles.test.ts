/*
 * Checks which frame addresses CodeFiles maps to a path below the root and which it refuses. The
 * files are really created, since a path counts only if it exists.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { afterAll, expect, test } from 'vitest'
import { CodeFiles } from './codeFiles.ts'

const root = mkdtempSync(join(tmpdir(), 'Quillbeam (été) '))
// The last two exist as well, so they are refused for their folder and not for being absent.
for (const file of ['main/app.js', 'dist/window/assets/index-a1.js', 'node_modules/ws/index.js', 'Habitat/devis.js']) {
  mkdirSync(dirname(join(root, file)), { recursive: true })
  writeFileSync(join(root, file), '')
}
afterAll(() => rmSync(root, { recursive: true }))

const files = new CodeFiles(root)
const own = pathToFileURL(join(root, 'main/app.js')).href

// Dots are resolved before the folder is judged, so main/../Habitat counts as Habitat. The lone
// %E9 is no valid UTF-8: decoding fails and yields no path.
test.each([
  [`${own}?t=1`, 'main/app.js'],
  [`${root}/main/app.js`, 'main/app.js'],
  ['http://quillbeam.localhost/assets/index-a1.js', 'dist/window/assets/index-a1.js'],
  ['http://LOCALHOST:5173/main/app.js', 'main/app.js'],
  ['http://localhost/main/Habitat35.js', undefined],
  ['http://elsewhere.example/main/app.js', undefined],
  [`${root}/main/../Habitat/devis.js`, undefined],
  [`${root}/main/../../claire/main/app.js`, undefined],
  [`${root}/node_modules/ws/index.js`, undefined],
  [`${root}x/main/app.js`, undefined],
  ['file:///%E9', undefined],
  ['node:internal/timers', undefined],
])('a frame in %s is one of %s', (file, relative) => {
  expect(files.relativeInApp(file)).toBe(relative)
})

test('on Windows the root is known in any letter case and with either slash', () => {
  // Only the root is put in capitals: the part below it is compared with its letter case kept,
  // even on Windows.
  const file = `${root.toUpperCase().replaceAll('/', '\\')}\\main\\app.js`
  expect([new CodeFiles(root, 'win32'), files].map((one) => one.relativeInApp(file))).toEqual([
    'main/app.js',
    undefined,
  ])
})
