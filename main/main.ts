// The application starts here. The order matters: the data folder is settled before the journal, the journal runs before
// the engine, whose failure it records, and the engine's requests stand before the window asks its first.
import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { bridgeScript } from '../bridge/page.ts'
import { createShell } from '../desktop/desktop.ts'
import type { Page } from '../desktop/shell.ts'
import packageFile from '../package.json' with { type: 'json' }
import { serve } from './app/gateway.ts'
import { startJournal } from './app/journal.ts'
import { buildMenu } from './app/menu.ts'
import { setShell } from './app/platform.ts'
import { explainFailedStart, explainMissingJournal } from './app/recovery.ts'
import { startShutdown } from './app/shutdown.ts'
import { startEngineSafely, startTelemetryOnEngine } from './app/start.ts'
import { applicationRequests } from './app/systemRequests.ts'
import { onLanguageChange } from './app/texts.ts'
import { startUpdates } from './app/updates.ts'
import { holdOnItsDocument, openMainWindow } from './app/window.ts'
import { PACKAGED } from './build.ts'
import { stopAll } from './intake/watches.ts'
import { stopUsage } from './models/usage.ts'

const selfCheck = process.env.QUILLBEAM_SMOKE === '1'
let win: Page | null = null
const window = (): Page | null => win

const application = join(import.meta.dirname, '..')
const shell = createShell({
  name: 'Quillbeam',
  version: packageFile.version,
  packaged: PACKAGED,
  window: (!PACKAGED && process.env.QUILLBEAM_PAGE_SERVER) || join(application, 'dist', 'window'),
  bridge: bridgeScript,
  folders: { application, resources: join(application, 'resources') },
})
setShell(shell)

if ((await shell.start({ userData: userData(), debugPort: debugPort() })) === 'second') {
  if (selfCheck) console.error('smoke: FAIL — another instance is running on the same data')
  shell.exit(selfCheck ? 1 : 0)
}

shell.on('second', () => {
  win?.restore()
  win?.focus()
})
shell.on('will-quit', stopUsage)
shell.on('page', holdOnItsDocument)
shell.on('all-closed', () => {
  stopAll()
  if (process.platform !== 'darwin') shell.quit()
})
serve(applicationRequests)
onLanguageChange(buildMenu)
await ready()

async function ready(): Promise<void> {
  startShutdown(window)
  try {
    startJournal(join(shell.folder('userData'), 'logs'))
  } catch (error) {
    await explainMissingJournal(error)
  }
  const failure = startEngineSafely(window)
  if (!failure) startTelemetryOnEngine(window)
  startUpdates()
  buildMenu()
  if (failure) {
    if (selfCheck) (await import('./app/selfCheck.ts')).fail(failure.message)
    return explainFailedStart(failure)
  }
  win = openMainWindow()
  shell.on('activate', () => {
    if (!win || win.state === 'destroyed') win = openMainWindow()
  })
  if (selfCheck) void (await import('./app/selfCheck.ts')).runSelfCheck(win)
}

/** Everything that is kept. What users install takes no other folder, except to check itself. */
function userData(): string | undefined {
  if (PACKAGED && !selfCheck) return undefined
  return process.env.QUILLBEAM_USER_DATA || (selfCheck ? mkdtempSync(join(tmpdir(), 'quillbeam-data-')) : undefined)
}

/** Where a developer's tools reach the window. */
function debugPort(): number | undefined {
  const given = process.argv.find((argument) => argument.startsWith('--remote-debugging-port'))
  if (given) return Number(given.split('=')[1])
  return PACKAGED ? undefined : 9223
}
