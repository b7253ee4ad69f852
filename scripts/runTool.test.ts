/*
 * Runs a small shell script as an installed tool through both of runTool's routes, with a shell
 * and without.
 */
import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { runTool } from './runTool.ts'

test.each(['linux', 'win32'] as const)('on %s a tool runs in a folder with a blank, on a file with one', (platform) => {
  const root = mkdtempSync(join(tmpdir(), 'quillbeam Mes projets-'))
  const bin = join(root, 'node_modules', '.bin')
  mkdirSync(bin, { recursive: true })
  // Each argument is written with a bar after it, so one cut at its blank would show an extra bar.
  writeFileSync(join(bin, 'checker'), `#!/bin/sh\nprintf '%s|' "$@" > asked\nexit 3`, { mode: 0o755 })
  expect(runTool(root, 'checker', ['run', 'Mes essais/a.test.ts'], platform)).toBe(3)
  expect(readFileSync(join(root, 'asked'), 'utf8')).toBe('run|Mes essais/a.test.ts|')
  rmSync(root, { recursive: true })
})
