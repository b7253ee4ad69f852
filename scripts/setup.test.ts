/*
 * Runs the setup script in a temporary folder that holds little else, under a pretended Node.js
 * version. A tiny npm prints its first argument and ends with status 3, so nothing is really
 * installed. An accepted version is known by that status and by "npm ci" in the output; a refused
 * one ends with 1 before npm is called.
 */
import { spawnSync } from 'node:child_process'
import { cpSync, existsSync, mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'

test.each([
  ['18.20.8', false],
  ['20.18.3', false],
  ['20.19.0', true],
  ['21.7.3', false],
  ['22.11.0', false],
  ['22.12.0', true],
  ['24.0.0', true],
])('under Node.js %s a fresh clone is installed: %s', (version, isInstalled) => {
  const clone = mkdtempSync(join(tmpdir(), 'quillbeam-clone-'))
  onTestFinished(() => rmSync(clone, { recursive: true }))
  mkdirSync(join(clone, 'scripts'))
  cpSync(join(import.meta.dirname, 'setup.js'), join(clone, 'scripts', 'setup.js'))
  writeFileSync(join(clone, 'package.json'), '{"type": "module"}')
  writeFileSync(join(clone, 'npm.cjs'), 'console.log("npm", process.argv[2]); process.exit(3)')
  // Loaded with --import, this runs before the setup script reads the version. A plain assignment
  // would not change it, as the property is read-only.
  const disguise = `Object.defineProperty(process, 'versions', { value: { ...process.versions, node: '${version}' } })`
  const { status, stdout, stderr } = spawnSync(
    process.execPath,
    ['--import', `data:text/javascript,${encodeURIComponent(disguise)}`, join(clone, 'scripts', 'setup.js'), 'open'],
    { encoding: 'utf8', env: { ...process.env, npm_execpath: join(clone, 'npm.cjs') } },
  )
  expect([status, stdout.includes('npm ci')]).toEqual(isInstalled ? [3, true] : [1, false])
  if (isInstalled) return
  expect(stderr).toContain(`This is ${version}`)
  // The version is checked before the lock is taken, so a refusal leaves no lock file.
  expect(existsSync(join(clone, '.setup.lock'))).toBe(false)
})
