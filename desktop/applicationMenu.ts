import type { DrawnItem } from './page/drawMenu.ts'
import type { BrowserPage } from './browserPage.ts'
import type { Desk, MenuItem, Role } from './shell.ts'

/** The keys that go with what the platform does by itself. */
const ROLE_KEYS: Partial<Record<Role, string>> = {
  undo: 'CmdOrCtrl+Z',
  redo: process.platform === 'darwin' ? 'CmdOrCtrl+Shift+Z' : 'CmdOrCtrl+Y',
  cut: 'CmdOrCtrl+X',
  copy: 'CmdOrCtrl+C',
  paste: 'CmdOrCtrl+V',
  selectAll: 'CmdOrCtrl+A',
  minimize: 'CmdOrCtrl+M',
  close: 'CmdOrCtrl+W',
  toggledevtools: 'F12',
}

const NATIVE: (Role | undefined)[] = ['undo', 'redo', 'cut', 'copy', 'paste', 'selectAll', 'toggledevtools']

interface Application {
  readonly name: string
  readonly version: string
  readonly desk: Desk
  quit(): void
}

/** The menu as the application gave it. The page draws it and tells the number of what was chosen. */
export class ApplicationMenu {
  private application: Application
  private drawn: DrawnItem[] = []
  private items = new Map<number, MenuItem>()
  private lastId = 0

  constructor(application: Application) {
    this.application = application
  }

  set(items: MenuItem[]): void {
    this.items.clear()
    this.drawn = items.map((item) => this.number(item))
  }

  show(page: BrowserPage): void {
    if (!page.hidden) page.send('desktop:menu', this.drawn)
  }

  choose(page: BrowserPage, id: number): void {
    const item = this.items.get(id)
    if (!item || item.enabled === false) return
    if (item.click) item.click()
    else if (item.role === 'quit') this.application.quit()
    else if (item.role === 'about') void this.tellVersion()
    else if (item.role === 'close') page.close()
    else if (item.role) page.controls.obey(item.role)
  }

  /** Numbers are never used twice: a click on the menu of a moment ago does nothing else. */
  private number(item: MenuItem): DrawnItem {
    const id = ++this.lastId
    this.items.set(id, item)
    return {
      id,
      label: item.label ?? '',
      accelerator: item.accelerator ?? (item.role && ROLE_KEYS[item.role]) ?? '',
      native: !item.click && NATIVE.includes(item.role),
      separator: item.type === 'separator',
      enabled: item.enabled ?? true,
      items: (item.submenu ?? []).map((inner) => this.number(inner)),
    }
  }

  private tellVersion(): Promise<number> {
    const { name, version, desk } = this.application
    return desk.ask({ kind: 'question', message: name, detail: version, buttons: ['OK'], defaultId: 0, cancelId: 0 })
  }
}
