import { setTimeout as sleep } from 'node:timers/promises'
import type { BrowserEvent, Opened } from './startBrowser.ts'
import { Controls } from './zoomAndFullScreen.ts'
import { Emitter } from './emitter.ts'
import type { Line } from './pageSocket.ts'
import { ORIGIN } from './serveWindow.ts'
import type { Page, Sender } from './shell.ts'

const PULSE_MS = 5000
/** The browser refuses these by itself, before the page hears of them. */
const NEVER_OPENED = /^(?:file|data|chrome|view-source|filesystem):/

interface PageOptions {
  id: number
  hidden: boolean
  zoomFile?: string
  /** For example "#fbfaf7": seen until the page paints. */
  background?: string
  /** The name under which a frame finds how to prove itself, and who hears the proof. */
  vouchName: string
  vouch: (word: string, from: Sender) => void
  filesName: string
  /** Runs in every frame before the frame's first script. */
  script: Promise<string>
}

/** One page in a browser. It can be used at once: what needs the browser waits until it is there. */
export class BrowserPage extends Emitter implements Page {
  readonly id: number
  address = ''
  state: Page['state'] = 'loading'
  readonly hidden: boolean
  readonly controls: Controls
  /** It may close without asking. */
  leaving = false

  private options: PageOptions
  private frames = new Map<number, string>()
  private attached = Promise.withResolvers<Opened>()
  private target = ''
  private line: Line | null = null
  private unsent: [string, unknown][] = []
  private loading: PromiseWithResolvers<void> | null = null
  /** The address of a load that the main part ordered: it asks nobody. */
  private ordered: string | null = null
  /** A hidden page begins as an empty sheet, whose end of loading is not that of this address. */
  private awaited: string | null = null
  private dialogs = 0
  /** The page is about to load something by itself: what asks then whether it may go is no closing. */
  private led = false
  private emptied = false

  constructor(options: PageOptions) {
    super()
    this.options = options
    this.id = options.id
    this.hidden = options.hidden
    this.attached.promise.catch(() => {})
    this.controls = new Controls(this.attached.promise, options.zoomFile)
  }

  /** Called once the browser has made the page. */
  async attach(opened: Opened): Promise<void> {
    const { browser, session, target } = opened
    this.target = target
    browser.on((event) => {
      if (event.sessionId === session) this.receive(event)
      else if (event.params.targetId !== target) return
      else if (event.method === 'Target.targetDestroyed') this.end()
      else if (event.method === 'Target.targetCrashed') this.die(event.params.status, event.params.errorCode)
    })
    void browser.ended.then(() => this.end())
    const call = (method: string, params?: object) => browser.send(method, params, session)
    await Promise.all([
      call('Page.enable'),
      call('Runtime.enable'),
      call('Runtime.addBinding', { name: this.options.vouchName }),
      this.options.script.then((source) => call('Page.addScriptToEvaluateOnNewDocument', { source })),
      call('Fetch.enable', { patterns: [{ resourceType: 'Document' }] }),
    ])
    const [r, g, b] = (this.options.background?.match(/\w\w/g) ?? []).map((part) => parseInt(part, 16))
    if (b !== undefined)
      void call('Emulation.setDefaultBackgroundColorOverride', { color: { r, g, b } }).catch(() => {})
    if (this.hidden) await this.emptySheetLoaded(call)
    this.watchPulse()
    this.attached.resolve(opened)
  }

  /** Of an address that is loaded while the empty sheet still arrives, the browser may never say that it has come. */
  private async emptySheetLoaded(call: (method: string, params: object) => Promise<any>): Promise<void> {
    const expression = `location.href !== 'about:blank' && document.readyState === 'complete'`
    while (this.state !== 'destroyed') {
      const answer = await call('Runtime.evaluate', { expression }).catch(() => null)
      if (answer?.result.value) return
      await sleep(10)
    }
  }

  fail(error: Error): void {
    this.attached.reject(error)
    this.end()
  }

  async load(address: string): Promise<void> {
    const whole = new URL(address, `${ORIGIN}/`).href
    const sameDocument = this.address !== '' && withoutFragment(whole) === withoutFragment(this.address)
    this.address = whole
    this.state = 'loading'
    this.ordered = withoutFragment(whole)
    if (this.hidden && !sameDocument) this.awaited = this.ordered
    const loading = (this.loading = Promise.withResolvers<void>())
    loading.promise.catch(() => {})
    const opened = await this.attached.promise
    const { release } = opened
    opened.release = undefined
    if (release && whole === `${ORIGIN}/`) {
      await release()
      return loading.promise
    }
    const answer = await this.call('Page.navigate', { url: whole })
    void release?.()
    if (answer.errorText) {
      this.loading = null
      throw new Error(answer.errorText)
    }
    if (sameDocument && !answer.loaderId) this.becomeReady()
    return loading.promise
  }

  async run<T>(script: string): Promise<T> {
    await this.loading?.promise
    const answer = await this.call('Runtime.evaluate', { expression: script, awaitPromise: true, returnByValue: true })
    if (answer.exceptionDetails) {
      const { exception, text } = answer.exceptionDetails
      throw new Error(exception?.description ?? text)
    }
    return answer.result.value
  }

  async pdf(options: Parameters<Page['pdf']>[0]): Promise<Uint8Array> {
    const { margin } = options
    const { data } = await this.call('Page.printToPDF', {
      paperWidth: 210 / 25.4,
      paperHeight: 297 / 25.4,
      printBackground: options.background,
      preferCSSPageSize: options.cssPageSize,
      // Tags would be thousands of objects in a long report, and double the time until it is filed.
      generateTaggedPDF: false,
      marginTop: margin,
      marginBottom: margin,
      marginLeft: margin,
      marginRight: margin,
    })
    return Buffer.from(data, 'base64')
  }

  send(channel: string, payload?: unknown): void {
    if (this.line) this.line.send(channel, payload)
    else this.unsent.push([channel, payload])
  }

  async taken(): Promise<void> {
    await this.line?.taken()
  }

  /** The page's main frame has opened its road to us. */
  connect(line: Line): void {
    this.line = line
    for (const [channel, payload] of this.unsent) line.send(channel, payload)
    this.unsent = []
  }

  show(): void {
    this.focus()
  }

  restore(): void {
    this.controls.restore()
  }

  focus(): void {
    this.tell('Page.bringToFront')
  }

  reload(): void {
    if (this.state === 'hung') return this.startAnew()
    if (this.state === 'gone') return void this.load(this.address).catch(() => {})
    this.ordered = withoutFragment(this.address)
    this.line = null
    this.state = 'loading'
    this.tell('Page.reload')
  }

  destroy(): void {
    this.leaving = true
    this.attached.promise
      .then(({ browser, target }) => browser.send('Target.closeTarget', { targetId: target }))
      .catch(() => this.end())
  }

  /** A link or a script leads away from the page. */
  follow(address: string, newWindow: boolean): void {
    if (newWindow) this.emit('new-window', address)
    else if (!this.vetoed('navigate', address) && address.startsWith(`${ORIGIN}/`)) this.load(address).catch(() => {})
  }

  /** The paths on the disk of the files that the page holds for a moment. */
  async droppedPaths(count: number): Promise<string[]> {
    const files = `globalThis[${JSON.stringify(this.options.filesName)}]`
    const paths = Array.from({ length: count }, async (_, index) => {
      const { result } = await this.call('Runtime.evaluate', { expression: `${files}[${index}]` })
      const { path } = await this.call('DOM.getFileInfo', { objectId: result.objectId })
      return path as string
    })
    const found = await Promise.all(paths)
    this.emit('drop', found.filter(Boolean))
    return found
  }

  /** The user closes the page by the menu. */
  close(): void {
    if (!this.vetoed('close')) this.destroy()
  }

  /** A page that hangs hears nothing any more: its process has to end first. */
  private startAnew(): void {
    const off = this.on('gone', () => {
      off()
      this.load(this.address).catch(() => {})
    })
    this.tell('Page.crash')
  }

  private tell(method: string, params?: object): void {
    this.call(method, params).catch(() => {})
  }

  async call(method: string, params?: object): Promise<any> {
    const { browser, session } = await this.attached.promise
    return browser.send(method, params, session)
  }

  private receive({ method, params }: BrowserEvent): void {
    switch (method) {
      case 'Runtime.executionContextsCleared':
        return this.frames.clear()
      case 'Runtime.executionContextCreated':
        if (params.context.auxData?.isDefault) this.frames.set(params.context.id, params.context.auxData.frameId)
        return
      case 'Runtime.bindingCalled': {
        const frame = this.frames.get(params.executionContextId)
        if (params.name !== this.options.vouchName || !frame) return
        // A browser whose network has started anew has forgotten its pass, along with its sockets.
        this.attached.promise.then(({ admit }) => admit()).catch(() => {})
        return this.options.vouch(params.payload, { page: this, mainFrame: frame === this.target })
      }
      case 'Page.frameNavigated':
        if (params.frame.parentId || (this.awaited && params.frame.url !== this.awaited)) return
        this.awaited = null
        // The one address that a page can go to without asking.
        if (params.frame.url === 'about:blank') return void (this.emptied = true)
        if (params.frame.url.startsWith(ORIGIN)) this.address = params.frame.url + (params.frame.urlFragment ?? '')
        this.state = 'loading'
        this.line = null
        this.ordered = null
        this.led = false
        return this.emit('navigated')
      case 'Page.navigatedWithinDocument':
        if (params.frameId !== this.target) return
        this.address = params.url
        this.ordered = null
        return
      case 'Page.loadEventFired':
        if (this.awaited) return
        if (!this.emptied) return this.becomeReady()
        // Not before it is there: the browser forgets what it is told to load while it still empties the page.
        this.emptied = false
        return void this.load(this.address).catch(() => {})
      case 'Page.windowOpen':
        return this.emit('new-window', params.url)
      case 'Page.frameScheduledNavigation':
      case 'Page.frameClearedScheduledNavigation':
        if (params.frameId !== this.target) return
        this.led = method === 'Page.frameScheduledNavigation'
        if (this.led && NEVER_OPENED.test(params.url)) this.vetoed('navigate', params.url)
        return
      case 'Page.frameStartedNavigating':
        // Of a move within the document, or to another program's address, no end is told.
        if (params.frameId !== this.target || /sameDocument/i.test(params.navigationType)) return
        this.led = /^(?:https?|about):/.test(params.url)
        return
      case 'Page.javascriptDialogOpening':
        this.dialogs++
        if (params.type === 'beforeunload') this.answerLeaving()
        return
      case 'Page.javascriptDialogClosed':
        this.dialogs--
        return
      case 'Fetch.requestPaused':
        return this.answerNavigation(params)
    }
  }

  private becomeReady(): void {
    this.state = 'ready'
    // The browser asks before it closes a page only when the page was touched once.
    if (!this.hidden) this.tell('Runtime.evaluate', { expression: '0', userGesture: true })
    this.loading?.resolve()
    this.loading = null
    this.emit('ready')
  }

  /** A page that is busy with itself for three beats hangs. One that shows a dialog only waits for its user. */
  private watchPulse(): void {
    let missed = 0
    const timer = setInterval(() => {
      if (this.state === 'destroyed') return clearInterval(timer)
      if (missed === 0) {
        const answered = () => {
          missed = 0
          if (this.state === 'hung') this.state = 'ready'
        }
        this.call('Runtime.evaluate', { expression: '0' }).then(answered, answered)
      }
      if (this.state !== 'ready' || this.dialogs > 0 || missed++ < 3) return
      this.state = 'hung'
      this.emit('hung')
    }, PULSE_MS).unref()
  }

  private answerLeaving(): void {
    const accept = this.leaving || this.led || this.ordered !== null || !this.vetoed('close')
    this.led = false
    this.tell('Page.handleJavaScriptDialog', { accept })
  }

  private answerNavigation({ requestId, request, frameId }: BrowserEvent['params']): void {
    const address = request.url + (request.urlFragment ?? '')
    this.led = false
    const ordered = this.ordered === request.url
    if (ordered) this.ordered = null
    const refused = !ordered && frameId === this.target && this.vetoed('navigate', address)
    const answer = refused ? ['Fetch.failRequest', { errorReason: 'Aborted' }] : ['Fetch.continueRequest', {}]
    this.call(answer[0] as string, { requestId, ...(answer[1] as object) }).catch(() => {})
  }

  private die(reason: string, exitCode: number): void {
    this.state = 'gone'
    this.line = null
    this.emit('gone', { reason, exitCode })
  }

  private end(): void {
    if (this.state === 'destroyed') return
    this.state = 'destroyed'
    this.line = null
    this.loading?.reject(new Error('window_gone'))
    this.attached.reject(new Error('window_gone'))
    this.emit('destroyed')
  }
}

function withoutFragment(address: string): string {
  return address.split('#', 1)[0] as string
}
