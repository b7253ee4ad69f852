import { mkdirSync, readdirSync, readFileSync, readlinkSync, renameSync, symlinkSync, writeFileSync } from 'node:fs'
import { delimiter, dirname, join } from 'node:path'
import { findBrowser } from '../desktop/startBrowser.ts'
import { Application } from './scenarioApplication.ts'
import { Desk } from './answerDialogs.ts'
import { ownDisplay } from './display.ts'

/**
 * A user's machine for a packaged build: every program but Node.js, and the data where the build looks for them. The build
 * opens no debugging port, so the browser that it finds here adds one for the test.
 */
export async function usersMachine(home: string) {
  const display = await ownDisplay()
  const programs = join(home, 'programs')
  mkdirSync(programs)
  for (const name of readdirSync('/usr/bin')) {
    if (!/^(node|nodejs|npm|npx|chromium)$/.test(name)) symlinkSync(join('/usr/bin', name), join(programs, name))
  }
  const browser = `#!/bin/sh
printf '%s\\n' "$*" >> '${join(home, 'browsers')}'
case "$*" in *--headless*) ;; *) set -- "$@" --remote-debugging-port=0 ;; esac
exec '${findBrowser()}' "$@"
`
  writeFileSync(join(programs, 'chromium'), browser, { mode: 0o755 })
  mkdirSync(join(home, '.config'))
  symlinkSync(join(home, 'data'), join(home, '.config', 'Quillbeam'))
  const session = {
    HOME: home,
    TMPDIR: home,
    DISPLAY: display,
    LANG: 'fr_FR.UTF-8',
    PATH: [join(new Desk(home).folder, 'bin'), programs].join(delimiter),
    DBUS_SESSION_BUS_ADDRESS: 'unix:path=/nowhere',
  }
  return {
    /** With the arguments that each browser was started with, a line each. */
    browsersFile: join(home, 'browsers'),
    launch(launcher: string, env?: NodeJS.ProcessEnv, args: string[] = []): Application {
      return new Application(home, launcher, args, { cwd: home, env: { ...session, ...env } })
    },
  }
}

export const EARLIER = '0.0.1'

/** Gives a package that was just made an earlier number: its own archive is then an update to it. */
export function makeEarlier(launcher: string): void {
  const current = join(dirname(launcher), 'current')
  const folderOf = (version: string): string => join(dirname(launcher), 'versions', version)
  renameSync(folderOf(readFileSync(current, 'utf8').trim()), folderOf(EARLIER))
  writeFileSync(join(folderOf(EARLIER), 'package.json'), JSON.stringify({ type: 'module', version: EARLIER }))
  writeFileSync(current, EARLIER)
}

/** The processes that run on a runtime of this folder: after an update they are no longer the test's children. */
export function processesIn(folder: string): number[] {
  const runsThere = (id: string): boolean => {
    try {
      return readlinkSync(`/proc/${id}/exe`).startsWith(`${folder}/`)
    } catch {
      return false
    }
  }
  return readdirSync('/proc')
    .filter((name) => /^\d+$/.test(name) && runsThere(name))
    .map(Number)
}
