import { existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { homedir, tmpdir } from 'node:os'
import { basename, join } from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import { type Browser, findBrowser, findBrowsers, isSnap, type Opened, startBrowser } from './startBrowser.ts'
import type { BrowserPage } from './browserPage.ts'
import { EMPTY_PAGE, ORIGIN, type WindowServer } from './serveWindow.ts'

/** How long a browser may take to answer before the next one is tried. */
const PATIENCE_MS = 20_000
/** Nobody should look at an empty window for longer without a word. */
export const SILENCE_MS = 28_000

interface Notice {
  title: string
  text: string
}

interface Place {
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
  private patience: number

  constructor(options: { name: string; userData: string; server: WindowServer; pass: string; patience?: number }) {
    this.patience = options.patience ?? PATIENCE_MS
    this.name = options.name
    this.userData = options.userData
    this.pass = options.pass
    this.server = options.server
  }

  /**
   * Opens the window. It asks for its page at once, and gets it when `release` is called. A browser may be slow, or its
   * company may have forbidden that anybody steers it: after a while, or once it has failed, the next one is tried too, and
   * whichever answers first has the window.
   */
  async openWindow({ width, height }: Place, unseen: boolean, debugPort?: number): Promise<Opened> {
    const firstPage = this.server.expectFirstPage()
    const args = [
      `--app=${ORIGIN}/`,
      `--class=${this.name}`,
      `--window-size=${width},${height}`,
      '--block-new-web-contents',
      ...(unseen ? ['--headless'] : []),
      ...(debugPort === undefined ? [] : [`--remote-debugging-port=${debugPort}`]),
    ]
    const waiting = this.inOrder()
    const running = new Map<Browser, string>()
    const first = Promise.withResolvers<Opened>()
    let timer: NodeJS.Timeout | undefined
    /** Answers whether there was one. */
    const startNext = (patience: number): boolean => {
      clearTimeout(timer)
      const path = waiting.shift()
      if (!path) return false
      const browser = this.start(path, 'browser', args)
      this.showing = browser
      running.set(browser, path)
      this.firstAnswer(browser, firstPage).then(first.resolve, (error) => {
        running.delete(browser)
        if (running.size > 0) return
        // One that has ended in order was closed by its user, or by us.
        if (!browser.failure || !startNext(this.patience)) first.reject(error)
      })
      timer = setTimeout(startNext, patience, this.patience / 5)
      return true
    }
    startNext(this.patience)
    const opened = await first.promise.finally(() => clearTimeout(timer))
    for (const browser of running.keys()) if (browser !== opened.browser) browser.kill()
    this.showing = opened.browser
    this.prefer(running.get(opened.browser)!)
    return opened
  }

  /** The page that a browser has opened. Fails when the browser ends before. */
  private firstAnswer(browser: Browser, firstPage: ReturnType<WindowServer['expectFirstPage']>): Promise<Opened> {
    const ready = Promise.all([
      browser.send('Browser.setDownloadBehavior', { behavior: 'deny' }),
      browser.send('Target.setAutoAttach', { autoAttach: true, waitForDebuggerOnStart: false, flatten: true }),
      browser.send('Target.setDiscoverTargets', { discover: true }),
      browser.send('Browser.grantPermissions', {
        origin: ORIGIN,
        permissions: ['audioCapture', 'clipboardSanitizedWrite', 'wakeLockScreen'],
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

  /**
   * Runs a script in a small window of its own, apart from all else that is kept. Ends when its user closes it, too. A
   * browser that nobody may steer shows the text alone.
   */
  async askApart({ title, text }: Notice, script: string, signal: AbortSignal): Promise<unknown> {
    const folder = mkdtempSync(join(tmpdir(), 'quillbeam-question-'))
    const style = 'margin: 28px 32px; white-space: pre-wrap; font: 16px/23px system-ui, sans-serif'
    const sheet = `<title>${escaped(title)}</title><body style="${style}">${escaped(text)}</body>`
    const page = `data:text/html;charset=utf-8,${encodeURIComponent(sheet)}`
    const args = [`--app=${page}`, `--class=${this.name}`, '--window-size=620,440']
    const browser = this.start(this.inOrder()[0]!, 'question', args, folder)
    signal.addEventListener('abort', browser.kill)
    try {
      const { sessionId } = await new Promise<{ sessionId: string }>((resolve, reject) => {
        void browser.ended.then(() => reject(new Error('window_gone')))
        browser.on(({ method, params }) => {
          if (method === 'Target.attachedToTarget' && params.targetInfo.type === 'page') resolve(params)
        })
        const attach = { autoAttach: true, waitForDebuggerOnStart: false, flatten: true }
        browser.send('Target.setAutoAttach', attach).catch(reject)
      })
      const run = async (expression: string): Promise<unknown> =>
        (await browser.send('Runtime.evaluate', { expression, awaitPromise: true, returnByValue: true }, sessionId))
          .result.value
      // What is asked of the empty sheet that comes before the page goes with it.
      const isThere = `location.protocol === 'data:' && document.readyState === 'complete'`
      while (!(await run(isThere).catch(() => !this.running.has(browser)))) await sleep(30)
      return await run(`document.body.replaceChildren(), ${script}`)
    } finally {
      await browser.close()
      rmSync(folder, { recursive: true, force: true, maxRetries: 5, retryDelay: 100 })
    }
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
    const browser = this.start(this.inOrder()[0]!, 'printing', ['--headless', 'about:blank'])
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

  /** The one that had the window last comes first. */
  private inOrder(): string[] {
    const found = findBrowsers()
    if (found.length === 0) throw new Error('browser_missing')
    const preferred = readOr(this.preference, '')
    return found.toSorted((one, other) => Number(other === preferred) - Number(one === preferred))
  }

  /** Kept only where it is not the usual one, so that nobody waits for that again. */
  private prefer(path: string): void {
    if (path === this.inOrder()[0]) return
    if (path === findBrowser()) rmSync(this.preference, { force: true })
    else writeFileSync(this.preference, path)
  }

  private get preference(): string {
    return join(this.userData, 'preferred-browser')
  }

  private start(path: string, folder: string, args: string[], userData = this.userData): Browser {
    // Two browsers cannot share a profile.
    const own = path === findBrowser() ? folder : `${folder}-${basename(path, '.exe')}`
    const profile = profileOf(path, this.name, userData, own)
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

function escaped(text: string): string {
  return text.replaceAll('&', '&amp;').replaceAll('<', '&lt;')
}

function readOr(path: string, otherwise: string): string {
  return existsSync(path) ? readFileSync(path, 'utf8') : otherwise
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
