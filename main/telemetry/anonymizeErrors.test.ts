/*
 * Checks that an error report keeps places in the application's own code and drops names and
 * messages. The frames are resolved against a real temporary folder, because CodeFiles accepts
 * only files that exist. The same folder is named both as a plain path and as a file URL.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { afterAll, expect, test } from 'vitest'
import { CodeFiles } from './codeFiles.ts'
import { fingerprintOf, sanitizeError, toRaw } from './anonymizeErrors.ts'

/**
 * The space and bracket in this name also occur inside a frame's path, so the parser must split
 * the function from the file at the first ' ('.
 */
const root = mkdtempSync(join(tmpdir(), 'Quillbeam (été) '))
const RELEASE = '0b5c1c0e-55aa-4c3e-9d0e-3f6b1a2c4d5e'
mkdirSync(join(root, 'main'))
writeFileSync(join(root, 'main/app.js'), `void 0\n//# releaseId=${RELEASE}\n`)
afterAll(() => rmSync(root, { recursive: true }))

const files = new CodeFiles(root)
const own = pathToFileURL(join(root, 'main/app.js')).href
const sanitized = (raw: Parameters<typeof sanitizeError>[0]) =>
  sanitizeError(raw, { files, platform: 'node:javascript' }, { handled: true, type: 'generic' })

test('of forty calls the thirty innermost are kept, the innermost last', () => {
  const calls = Array.from({ length: 38 }, (_, at) => `    at async Sites.work (${own}:${at + 3}:7)`)
  const stack = ['TypeError: x', `    at Société (${root}/main/app.js:1:5)`, `    at async ${own}:2:6`, ...calls].join(
    '\n',
  )
  const exception = sanitized({ name: ' TypeError ', message: 'EACCES: /home/claire', stack })
  const { frames } = exception.stacktrace
  expect(frames).toHaveLength(30)
  expect(frames.slice(-3).map((frame) => frame.function)).toEqual(['async Sites.work', '<anonymous>', '<anonymous>'])
  expect(frames[0]).toMatchObject({ filename: 'main/app.js', lineno: 30, colno: 7, chunk_id: RELEASE })
  expect(fingerprintOf(exception)).toBe('TypeError:filesystem:main/app.js:1')
})

test('nothing of a message gets out, not even what looks like a frame', () => {
  // The second line has the form of a frame in an existing file. Were the message not cut from the
  // stack first, the fingerprint would end in main/app.js:12000.
  const message = `Habitat 35\n    at Habitat35 (${own}:12000:1)`
  const exception = sanitized({
    name: 'Habitat 35',
    message,
    stack: `Error: ${message}\n    at Array.map (<anonymous>)`,
  })
  expect(fingerprintOf(exception)).toBe('Error:unknown:no-frame')
  expect(fingerprintOf(sanitized(toRaw('site_busy')))).toBe('Error:site_busy:no-frame')
})
