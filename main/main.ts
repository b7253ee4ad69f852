// The application starts here. The window shows first, still empty: it takes the user's browser as long to open it as
// it takes us to load the rest.
import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { bridgeScript } from '../bridge/pageBridge.ts'
import { OWN_FILMS } from '../core/settings.ts'
import { createShell } from '../desktop/desktop.ts'
import packageFile from '../package.json' with { type: 'json' }
import { FILM_HOSTING, PACKAGED } from './build.ts'
import { WINDOW_SIZE } from './start/windowSize.ts'

const selfCheck = process.env.QUILLBEAM_SMOKE === '1'
// However it ends before its verdict, it has checked nothing.
if (selfCheck) process.exitCode = 1

const application = join(import.meta.dirname, '..')
const shell = createShell({
  name: 'Quillbeam',
  version: packageFile.version,
  packaged: PACKAGED,
  updates: PACKAGED && !selfCheck,
  window: (!PACKAGED && process.env.QUILLBEAM_PAGE_SERVER) || join(application, 'dist', 'window'),
  media: { address: FILM_HOSTING || OWN_FILMS, folder: join(application, 'resources', 'tutorial') },
  bridge: bridgeScript,
  folders: { application, resources: join(application, 'resources') },
})

// A version that has just been fetched checks itself while the user works.
const unseen = selfCheck && process.argv.includes('--unseen')
if ((await shell.start({ userData: userData(), debugPort: debugPort(), window: WINDOW_SIZE, unseen })) === 'second') {
  if (selfCheck) console.error('smoke: FAIL — another instance is running on the same data')
  shell.exit(selfCheck ? 1 : 0)
}
const { runApplication } = await import('./start/runApplication.ts')
await shell.commit()
await runApplication(shell, selfCheck)

/** Everything that is kept. What users install takes no other folder, except to check itself. */
function userData(): string | undefined {
  if (PACKAGED && !selfCheck) return undefined
  return process.env.QUILLBEAM_USER_DATA || (selfCheck ? mkdtempSync(join(tmpdir(), 'quillbeam-data-')) : undefined)
}

/** Where a developer's tools reach the window. Whoever reaches them too steers it: what users install has none. */
function debugPort(): number | undefined {
  if (PACKAGED) return undefined
  const given = process.argv.find((argument) => argument.startsWith('--remote-debugging-port'))
  if (given) return Number(given.split('=')[1])
  return process.env.QUILLBEAM_PAGE_SERVER ? 9222 : undefined
}
