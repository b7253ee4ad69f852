import { readFileSync, writeFileSync } from 'node:fs'
import type { Opened } from './startBrowser.ts'
import type { Role } from './shell.ts'

interface Size {
  width: number
  height: number
}

/** A window as its page sees it, on a screen with this much room. */
export interface SeenSize extends Size {
  availWidth: number
  availHeight: number
}

/** At other steps than the browser's own, what a field unfolds shows far from it. */
const ZOOMS = [0.5, 0.75, 0.8, 0.9, 1, 1.1, 1.25, 1.5, 1.75, 2]

/** What a user does to a window by its frame and by the menu's standard items. */
export class Controls {
  private opened: Promise<Opened>
  private zoomFile: string | undefined
  private zoom: number
  private triedSize = ''

  /** The zoom is kept in a file for the next start; a page that is printed has none. */
  constructor(opened: Promise<Opened>, zoomFile?: string) {
    this.opened = opened
    this.zoomFile = zoomFile
    this.zoom = keptZoom(zoomFile)
    if (this.zoom !== 1) this.applyZoom()
  }

  obey(role: Role): void {
    switch (role) {
      case 'undo':
      case 'redo':
      case 'cut':
      case 'copy':
      case 'paste':
      case 'selectAll':
        return this.tellPage('Input.dispatchKeyEvent', { type: 'keyDown', commands: [role] })
      case 'minimize':
        return this.setBounds({ windowState: 'minimized' })
      case 'zoom':
        return this.toggle('maximized')
      case 'togglefullscreen':
        return this.toggle('fullscreen')
      case 'resetzoom':
      case 'zoomin':
      case 'zoomout': {
        const step = { resetzoom: 0, zoomin: 1, zoomout: -1 }[role]
        this.zoom = (step ? ZOOMS[ZOOMS.indexOf(this.zoom) + step] : 1) ?? this.zoom
        this.keepZoom()
        return this.applyZoom()
      }
      case 'toggledevtools':
        return void this.opened
          .then(({ browser, target }) => browser.send('Target.openDevTools', { targetId: target }))
          .catch(() => {})
      // These belong to the page and to the application.
      case 'close':
      case 'about':
      case 'quit':
    }
  }

  restore(): void {
    this.window()
      .then(({ bounds }) => bounds.windowState === 'minimized' && this.setBounds({ windowState: 'normal' }))
      .catch(() => {})
  }

  /** A small screen keeps the window as it is, in whole: its title bar takes some of the height. */
  keepLeastSize({ width, height, availWidth, availHeight }: SeenSize, least: Size): void {
    const minWidth = least.width <= availWidth ? least.width : 0
    const minHeight = least.height + 40 <= availHeight ? least.height : 0
    // Where the system arranges the windows, what did not help once is not tried again.
    const tried = this.triedSize === `${width} ${height}`
    this.triedSize = `${width} ${height}`
    if (tried || (width >= minWidth && height >= minHeight)) return
    this.setBounds({ width: Math.max(width, minWidth), height: Math.max(height, minHeight) })
  }

  /** The page gets as much less room as it is drawn larger, like a window on a smaller screen. */
  private applyZoom(): void {
    const size = { width: 0, height: 0, deviceScaleFactor: 0, mobile: false, scale: this.zoom }
    if (this.zoom === 1) this.tellPage('Emulation.clearDeviceMetricsOverride', {})
    else this.tellPage('Emulation.setDeviceMetricsOverride', size)
  }

  private keepZoom(): void {
    try {
      if (this.zoomFile) writeFileSync(this.zoomFile, String(this.zoom))
    } catch {
      // It lasts until the end, as the window does.
    }
  }

  private toggle(state: 'maximized' | 'fullscreen'): void {
    this.window()
      .then(({ bounds }) => this.setBounds({ windowState: bounds.windowState === state ? 'normal' : state }))
      .catch(() => {})
  }

  private setBounds(bounds: object): void {
    this.window()
      .then(({ browser, windowId }) => browser.send('Browser.setWindowBounds', { windowId, bounds }))
      .catch(() => {})
  }

  private async window(): Promise<Opened & { windowId: number; bounds: { windowState: string } }> {
    const opened = await this.opened
    return { ...opened, ...(await opened.browser.send('Browser.getWindowForTarget', { targetId: opened.target })) }
  }

  private tellPage(method: string, params: object): void {
    this.opened.then(({ browser, session }) => browser.send(method, params, session)).catch(() => {})
  }
}

function keptZoom(file: string | undefined): number {
  try {
    const zoom = file ? Number(readFileSync(file, 'utf8')) : 1
    return ZOOMS.includes(zoom) ? zoom : 1
  } catch {
    return 1
  }
}
