/*
 * Starts a real process with a `--user-data-dir` in its command line and plants a lock that names
 * it. The signal that ends it shows whether endLeftOver took it for the browser of this profile;
 * the lock must go either way.
 */
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, readdirSync, rmSync, symlinkSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { endLeftOver } from './startBrowser.ts'

test.each([
  // system   the profile is its own   ended by
  ['linux', true, 'SIGKILL'],
  ['linux', false, 'SIGTERM'],
  ['darwin', true, 'SIGKILL'],
  ['darwin', false, 'SIGTERM'],
] as const)(
  'on %s the process that a stale lock names is ended only if it is ours: %s',
  async (platform, own, signal) => {
    const profile = mkdtempSync(join(tmpdir(), 'quillbeam profile-'))
    const args = [
      '-e',
      'console.log("runs"); setInterval(() => {}, 1000)',
      '--',
      `--user-data-dir=${own ? profile : '/elsewhere'}`,
    ]
    const named = spawn(process.execPath, args)
    // One that has only just been started has no command line yet.
    await once(named.stdout, 'data')
    symlinkSync(`portable-${named.pid}`, join(profile, 'SingletonLock'))
    endLeftOver(profile, platform)
    // Where endLeftOver has sent SIGKILL already, this comes too late to change the exit signal;
    // otherwise it is what ends the process.
    named.kill('SIGTERM')
    expect(await once(named, 'exit')).toEqual([null, signal])
    expect(readdirSync(profile)).toEqual([])
    rmSync(profile, { recursive: true })
  },
)
