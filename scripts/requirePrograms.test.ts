import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, expect, test, vi } from 'vitest'
import { lacksSandbox, requirePrograms } from './requirePrograms.ts'

afterEach(() => {
  vi.unstubAllEnvs()
  vi.restoreAllMocks()
})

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

test.runIf(process.platform === 'linux').each([
  ['from lists that are up to date', 0],
  ['from the old lists where there are no new ones', 100],
])('programs are installed %s', (_, status) => {
  const folder = mkdtempSync(join(tmpdir(), 'quillbeam-apt-'))
  const program = (name: string, script: string) =>
    writeFileSync(join(folder, name), `#!/bin/sh\n${script}\n`, { mode: 0o755 })
  program('sudo', 'shift; "$@"')
  program('apt-get', `echo $1 >> ${folder}/asked; [ $1 = install ] || exit ${status}`)
  vi.stubEnv('PATH', folder)
  vi.spyOn(console, 'log').mockReturnValue()
  requirePrograms('open')
  expect(readFileSync(join(folder, 'asked'), 'utf8')).toBe('update\ninstall\n')
  rmSync(folder, { recursive: true })
})
