import { join } from 'node:path'
import { MAKER_SITE } from '../../core/makerAddresses.ts'
import type { MenuItem } from '../../desktop/shell.ts'
import { send } from '../app/engine.ts'
import { shell } from '../app/runningShell.ts'
import { mainLanguage, tm } from '../app/lookUpText.ts'
import { reloadMainWindow } from './mainWindow.ts'

const separator: MenuItem = { type: 'separator' }

/** Installs the application menu in the current language. Most of its items only send a command to the window. */
export function buildMenu(): void {
  const development = !shell().packaged
  const edit: MenuItem[] = [
    { label: tm('main.menu.undo'), role: 'undo' },
    { label: tm('main.menu.redo'), role: 'redo' },
    separator,
    { label: tm('main.menu.cut'), role: 'cut' },
    { label: tm('main.menu.copy'), role: 'copy' },
    { label: tm('main.menu.paste'), role: 'paste' },
    { label: tm('main.menu.selectAll'), role: 'selectAll' },
  ]
  const site: MenuItem[] = [
    command(tm('main.menu.openSite'), 'ouvrir-chantier', 'CmdOrCtrl+O'),
    command(tm('main.menu.reindex'), 'reindexer', 'CmdOrCtrl+Shift+I'),
    separator,
    command(tm('main.menu.feedback'), 'feedback'),
    { label: tm('main.menu.thirdPartyNotices'), click: () => void openThirdPartyNotices() },
  ]
  const navigation: MenuItem[] = [
    ...(development ? [...demonstrationScenes(), separator] : []),
    command(tm('tutorial.help'), 'view:tutorial'),
    command(tm('main.menu.literacy'), 'view:literacy'),
    command(tm('main.menu.search'), 'palette', 'CmdOrCtrl+K'),
    command(tm('main.menu.settings'), 'settings', 'CmdOrCtrl+,'),
    ...(development ? [separator, command(tm('main.menu.resetDemo'), 'reset', 'CmdOrCtrl+Shift+R')] : []),
  ]
  const window: MenuItem[] = [
    { label: tm('main.menu.minimise'), role: 'minimize' },
    { label: tm('main.menu.zoom'), role: 'zoom' },
    { label: tm('main.menu.close'), role: 'close' },
  ]
  shell().menu([
    ...(process.platform === 'darwin' ? [applicationItems()] : []),
    { label: tm('main.menu.edit'), submenu: edit },
    { label: tm('main.menu.view'), submenu: viewItems(development) },
    { label: tm('main.menu.site'), submenu: site },
    { label: tm('main.menu.navigation'), submenu: navigation },
    { label: tm('main.menu.window'), submenu: window },
  ])
}

function applicationItems(): MenuItem {
  return {
    label: shell().name,
    submenu: [
      { label: tm('main.menu.about'), role: 'about' },
      separator,
      { label: tm('main.menu.quit'), accelerator: 'CmdOrCtrl+Q', role: 'quit' },
    ],
  }
}

// The developer tools stay out of what users get: their console runs whatever text someone is talked into pasting.
function viewItems(development: boolean): MenuItem[] {
  return [
    { label: tm('main.menu.reload'), accelerator: 'CmdOrCtrl+R', click: () => void reloadMainWindow() },
    ...(development ? [{ label: tm('main.menu.developerTools'), role: 'toggledevtools' } as const] : []),
    separator,
    { label: tm('main.menu.actualSize'), accelerator: 'CmdOrCtrl+0', role: 'resetzoom' },
    { label: tm('main.menu.zoomIn'), accelerator: 'CmdOrCtrl+Plus', role: 'zoomin' },
    { label: tm('main.menu.zoomOut'), accelerator: 'CmdOrCtrl+-', role: 'zoomout' },
    separator,
    { label: tm('main.menu.fullScreen'), accelerator: 'F11', role: 'togglefullscreen' },
  ]
}

function demonstrationScenes(): MenuItem[] {
  const scenes = [
    [tm('main.menu.beatField'), 'field'],
    [tm('main.menu.beatOcrNote'), 'ocr-note'],
    [tm('main.menu.beatOcrSlip'), 'ocr-slip'],
    [tm('main.menu.beatEmail'), 'email'],
    [tm('main.menu.beatPilot'), 'pilot'],
    [tm('main.menu.beatAgent'), 'agent'],
    [tm('main.menu.beatReport'), 'report'],
  ] as const
  return scenes.map(([label, beat], index) => command(label, beat, `CmdOrCtrl+Shift+${index + 1}`))
}

function command(label: string, beat: string, accelerator?: string): MenuItem {
  return { label, accelerator, click: () => send('onBeat', beat) }
}

/** Opens the licences of the components; where the file cannot be opened, the maker's legal notice. */
async function openThirdPartyNotices(): Promise<void> {
  const folder = shell().packaged ? shell().folder('resources') : join(shell().folder('application'), 'build')
  const failure = await shell().desk.openPath(join(folder, 'THIRD-PARTY-NOTICES.txt'))
  if (failure) await shell().desk.openAddress(`${MAKER_SITE}/${mainLanguage()}/legal-notice`)
}
