import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { lacksSandbox } from './requirePrograms.ts'

test.each([
  // the browser's folder holds    namespaces  lacking
  [['chromium'], false, true],
  [['chromium'], true, false],
  [['chromium', 'chrome-sandbox'], false, false],
  [[], false, false],
])('with %j installed and namespaces %s, the sandbox is lacking: %s', (files, namespaces, lacking) => {
  const folder = mkdtempSync(join(tmpdir(), 'quillbeam-browser-'))
  for (const file of files) writeFileSync(join(folder, file), '')
  // The programs "true" and "false" answer as the system would.
  expect(lacksSandbox(folder, String(namespaces))).toBe(lacking)
  rmSync(folder, { recursive: true })
})
