import { mkdirSync, writeFileSync } from 'node:fs'
import { homedir } from 'node:os'
import { basename, join } from 'node:path'
import { type Browser, findBrowser, isSnap, type Opened, startBrowser } from './browser.ts'
import type { BrowserPage } from './page.ts'
import { EMPTY_PAGE, ORIGIN, type WindowServer } from './server.ts'

export interface Place {
  width: number
  height: number
}

/** The browsers that carry our pages: one with the window, and an unseen one where reports are printed. */
export class Browsers {
  /** The one that has the window, or had it last. */
  showing: Browser | null = null

  private name: string
  private userData: string
  private server: WindowServer
  private pass: string
  private running = new Set<Browser>()
  private printing: Promise<Browser> | null = null
  private printingPages = 0
  private idle: NodeJS.Timeout | undefined

  constructor(options: { name: string; userData: string; server: WindowServer; pass: string }) {
    this.name = options.name
    this.userData = options.userData
    this.pass = options.pass
    this.server = options.server
  }

  /** Opens the window. It asks for its page at once, and gets it when `release` is called. */
  openWindow({ width, height }: Place, unseen: boolean, debugPort?: number): Promise<Opened> {
    const firstPage = this.server.expectFirstPage()
    const browser = this.start('browser', [
      `--app=${ORIGIN}/`,
      `--class=${this.name}`,
      `--window-size=${width},${height}`,
      '--block-new-web-contents',
      ...(unseen ? ['--headless'] : []),
      ...(debugPort === undefined ? [] : [`--remote-debugging-port=${debugPort}`]),
    ])
    this.showing = browser
    const ready = Promise.all([
      browser.send('Browser.setDownloadBehavior', { behavior: 'deny' }),
      browser.send('Target.setAutoAttach', { autoAttach: true, waitForDebuggerOnStart: false, flatten: true }),
      browser.send('Target.setDiscoverTargets', { discover: true }),
      browser.send('Browser.grantPermissions', {
        origin: ORIGIN,
        permissions: ['audioCapture', 'clipboardSanitizedWrite'],
      }),
      this.admit(browser),
    ])
    const admit = () => this.admit(browser)
    const release = () => ready.then(firstPage.release)
    return new Promise((resolve, reject) => {
      ready.catch(reject)
      void browser.ended.then(() => reject(new Error('window_gone')))
      let target = ''
      browser.on(({ method, params }) => {
        if (method === 'Page.frameNavigated') firstPage.arrived()
        if (method !== 'Target.attachedToTarget' || params.targetInfo.type !== 'page') return
        const { targetId } = params.targetInfo
        target ||= targetId
        if (targetId === target) resolve({ browser, session: params.sessionId, target, release, admit })
        // The browser has opened a window of its own, with an address bar and its settings.
        else browser.send('Target.closeTarget', { targetId }).catch(() => {})
      })
    })
  }

  /** Each hidden page has a context of its own, which keeps nothing. */
  async openHidden(page: BrowserPage, { width, height }: Place): Promise<Opened> {
    clearTimeout(this.idle)
    this.printingPages++
    page.on('destroyed', () => this.leavePrinting())
    const browser = await (this.printing ??= this.startPrinting())
    const { browserContextId } = await browser.send('Target.createBrowserContext', { disposeOnDetach: true })
    page.on('destroyed', () => {
      browser.send('Target.disposeBrowserContext', { browserContextId }).catch(() => {})
    })
    await this.admit(browser, browserContextId)
    const target = { url: EMPTY_PAGE, browserContextId, newWindow: true, width, height }
    const { targetId } = await browser.send('Target.createTarget', target)
    const { sessionId } = await browser.send('Target.attachToTarget', { targetId, flatten: true })
    return { browser, session: sessionId, target: targetId, admit: () => this.admit(browser, browserContextId) }
  }

  async close(): Promise<void> {
    await Promise.all([...this.running].map((browser) => browser.close()))
  }

  private async startPrinting(): Promise<Browser> {
    const browser = this.start('printing', ['--headless', 'about:blank'])
    void browser.ended.then(() => (this.printing = null))
    await browser.send('Target.setDiscoverTargets', { discover: true })
    return browser
  }

  /** The next report is often printed soon after; later the memory is worth more. */
  private leavePrinting(): void {
    if (--this.printingPages > 0) return
    this.idle = setTimeout(() => {
      const { printing } = this
      this.printing = null
      void printing?.then((browser) => browser.close()).catch(() => {})
    }, 60_000).unref()
  }

  private start(folder: string, args: string[]): Browser {
    const path = findBrowser()
    if (!path) throw new Error('browser_missing')
    const profile = profileOf(path, this.name, this.userData, folder)
    prepareProfile(profile)
    const proxy = [`--proxy-server=127.0.0.1:${this.server.port}`, '--proxy-bypass-list=<-loopback>']
    const browser = startBrowser(path, profile, [...proxy, ...args])
    this.running.add(browser)
    void browser.ended.then(() => this.running.delete(browser))
    return browser
  }

  /** Gives our own browser what lets it in at our server. */
  private admit(browser: Browser, browserContextId?: string): Promise<unknown> {
    const cookie = { name: 'pass', value: this.pass, url: ORIGIN, httpOnly: true, sameSite: 'Strict' }
    return browser.send('Storage.setCookies', { cookies: [cookie], browserContextId })
  }
}

/** A folder among the user's data; a browser from the snap store writes only in its own. */
export function profileOf(browser: string, name: string, userData: string, folder: string): string {
  if (!isSnap(browser)) return join(userData, folder)
  const data = userData.replace(/[^\w]+/g, '-')
  return join(homedir(), 'snap', 'chromium', 'common', `${basename(name)}${data}-${folder}`)
}

/** What a browser offers its users, and an application's window does not. */
const PREFERENCES = {
  translate: { enabled: false },
  credentials_enable_service: false,
  profile: { password_manager_enabled: false },
  autofill: { profile_enabled: false, credit_card_enabled: false },
  browser: { enable_spellchecking: true },
}

function prepareProfile(profile: string): void {
  const folder = join(profile, 'Default')
  mkdirSync(folder, { recursive: true, mode: 0o700 })
  try {
    writeFileSync(join(folder, 'Preferences'), JSON.stringify(PREFERENCES), { flag: 'wx' })
  } catch {
    // The browser keeps them from its first run on.
  }
}
