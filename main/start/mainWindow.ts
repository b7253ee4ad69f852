import { resolve } from 'node:path'
import type { Page } from '../../desktop/shell.ts'
import { getWin, isEngineRunning, sites } from '../app/engine.ts'
import { logEntry } from '../app/log.ts'
import { allowedPaths } from '../app/allowedPaths.ts'
import { shell } from '../app/runningShell.ts'
import { guardWindowClose, prepareWindow } from '../app/quitApplication.ts'
import { reasonText, tm } from '../app/lookUpText.ts'
import { LEAST_WINDOW_SIZE, WINDOW_SIZE } from './windowSize.ts'

/** Opens the main window on the interface. */
export function createWindow(): Page {
  const window = shell().open({
    address: '/',
    ...WINDOW_SIZE,
    ...LEAST_WINDOW_SIZE,
    background: '#fbfaf7',
  })
  window.on('navigated', releaseRecordingSessions)
  window.on('gone', releaseRecordingSessions)
  window.on('destroyed', releaseRecordingSessions)
  window.on('hung', () => void offerNewWindow(window))
  window.on('new-window', openOutside)
  window.on('drop', (paths) => {
    for (const path of paths) allowedPaths.add(resolve(path))
  })
  guardWindowClose(window)
  return window
}

/** Loads the page anew once it has saved; refused while a recording or another long work runs. */
export async function reloadMainWindow(): Promise<void> {
  const window = getWin()
  if (!window) return
  try {
    await prepareWindow(window)
    window.reload()
  } catch {
    window.send('onShutdownCancelled')
    await shell().desk.ask({
      kind: 'warning',
      parent: window,
      message: tm('main.reload.title'),
      detail: tm('main.reload.detail'),
      buttons: [tm('main.shutdown.back')],
      defaultId: 0,
      cancelId: 0,
    })
  }
}

/** Whoever looks at a window that hangs can neither use nor close it. */
async function offerNewWindow(window: Page): Promise<void> {
  if (window.state !== 'hung') return
  const answer = await shell().desk.ask({
    kind: 'warning',
    parent: window,
    message: tm('main.hung.title'),
    detail: tm('main.hung.detail'),
    buttons: [tm('main.hung.wait'), tm('main.hung.reload')],
    defaultId: 0,
    cancelId: 0,
  })
  if (answer === 0) setTimeout(() => void offerNewWindow(window), 30_000)
  else if (window.state === 'hung') window.reload()
}

/** A page whose process has died leaves an empty window behind. */
export function tellWhenGone(window: Page): void {
  window.on('gone', ({ reason, exitCode }) => {
    logEntry('error', 'window', `page arrêtée : ${reason} (${exitCode})`)
    // One that hung was ended on purpose, and is loading again by then.
    setImmediate(() => void offerReload(window))
  })
}

async function offerReload(window: Page): Promise<void> {
  if (window.state !== 'gone') return
  const answer = await shell().desk.ask({
    kind: 'error',
    parent: window,
    message: tm('main.gone.title'),
    detail: tm('main.gone.detail'),
    buttons: [tm('main.hung.reload'), tm('main.recovery.quit')],
    defaultId: 0,
    cancelId: 1,
  })
  if (window.state !== 'gone') return
  if (answer === 0) window.reload()
  else shell().quit()
}

/** The browser did not start, or was ended from outside. Says what it said, and ends with a failure. */
export async function explainFailedWindow(reason: string): Promise<never> {
  logEntry('error', 'window', `navigateur arrêté : ${reason}`)
  await shell().desk.ask({
    kind: 'error',
    message: tm('main.gone.title'),
    detail: tm('main.gone.browserDetail', { reason: reasonText(reason) }),
    buttons: [tm('main.recovery.quit')],
    defaultId: 0,
    cancelId: 0,
  })
  return shell().exit(1)
}

/** A recording that the page can no longer stop must not keep its site busy. */
function releaseRecordingSessions(): void {
  if (isEngineRunning()) sites().clearRecordings()
}

/** Keeps a page on the document that it loaded; what it leads to opens outside. */
export function holdOnItsDocument(page: Page): void {
  page.on('navigate', (address, veto) => {
    if (page.address && sameDocument(address, page.address)) return
    veto.prevent()
    logEntry('error', 'window', `navigation refusée : ${address}`)
    openOutside(address)
  })
}

/** Whether two addresses differ in nothing but their fragment. */
function sameDocument(target: string, current: string): boolean {
  const [a, b] = [withoutFragment(target), withoutFragment(current)]
  return a !== null && a === b
}

function withoutFragment(address: string): string | null {
  const url = URL.parse(address)
  if (!url) return null
  url.hash = ''
  return url.href
}

function isExternalUrlAllowed(address: string): boolean {
  return ['http:', 'https:', 'mailto:'].includes(URL.parse(address)?.protocol ?? '')
}

/** Hands an address to the system's browser or mail client, if it is one for them. */
function openOutside(address: string): void {
  if (!isExternalUrlAllowed(address)) return
  shell()
    .desk.openAddress(address)
    .catch(async (error: Error) => {
      logEntry('error', 'window', `ouverture impossible : ${address} : ${error.message}`)
      const recipient = address.startsWith('mailto:') && decodeURIComponent(new URL(address).pathname)
      if (recipient) await tellAddress(recipient)
    })
    .catch((error: Error) => logEntry('error', 'window', error.message))
}

/** Who reads their mail in a browser can still write. */
async function tellAddress(recipient: string): Promise<void> {
  await shell().desk.ask({
    kind: 'warning',
    message: tm('main.noMailProgram.title'),
    detail: tm('main.noMailProgram.detail', { recipient }),
    buttons: [tm('main.noMailProgram.ok')],
    defaultId: 0,
    cancelId: 0,
  })
}
