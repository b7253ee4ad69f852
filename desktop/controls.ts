import type { Opened } from './browsers.ts'
import type { Role } from './menu.ts'

interface Size {
  width: number
  height: number
}

/** What a user does to a window by its frame and by the menu's standard items. */
export class Controls {
  private opened: Promise<Opened>
  private zoom = 0
  private triedSize = ''

  constructor(opened: Promise<Opened>) {
    this.opened = opened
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
        const step = { resetzoom: -this.zoom, zoomin: 1, zoomout: -1 }[role]
        this.zoom = Math.max(-5, Math.min(8, this.zoom + step))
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

  /** A page that was loaded anew has forgotten it. */
  applyZoom(): void {
    this.tellPage('Runtime.evaluate', { expression: `document.documentElement.style.zoom = ${1.1 ** this.zoom}` })
  }

  restore(): void {
    this.window()
      .then(({ bounds }) => bounds.windowState === 'minimized' && this.setBounds({ windowState: 'normal' }))
      .catch(() => {})
  }

  keepLeastSize({ width, height }: Size, { width: minWidth, height: minHeight }: Size): void {
    // A screen may be smaller than that: what did not help once is not tried again.
    const tried = this.triedSize === `${width} ${height}`
    this.triedSize = `${width} ${height}`
    if (tried || (width >= minWidth && height >= minHeight)) return
    this.setBounds({ width: Math.max(width, minWidth), height: Math.max(height, minHeight) })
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
