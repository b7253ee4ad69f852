/*
 * Drives one browser page over the browser's debugging protocol: commands go out through call, and
 * the events that come back pass through receive, which updates address and state and tells the
 * listeners. Commands wait for one promise that attach fulfils and that fail or end rejects, so
 * callers need not know whether the browser is there yet. Messages to the page's own script take a
 * separate road, the line, and queue while there is none. A load or reload ordered here is
 * remembered, so that its request passes without the listeners' veto.
 */
import type { Browser, BrowserEvent } from './browser.ts'
import type { Line, Switchboard } from './messages.ts'
import { ORIGIN } from './server.ts'
import type { Off, Page, Sender, Veto } from './shell.ts'

type Listener = (...args: any[]) => void

export interface PageOptions {
  id: number
  hidden: boolean
  minWidth: number
  minHeight: number
  switchboard: Switchboard
  vouchName: string
  /** Runs in every frame before the frame's first script. */
  script: string
}

/** One page in a browser. It can be used at once: what needs the browser waits until it is there. */
export class BrowserPage implements Page {
  readonly id: number
  address = ''
  state: Page['state'] = 'loading'

  readonly hidden: boolean

  private options: PageOptions
  private listeners = new Map<string, Set<Listener>>()
  /**
   * Execution context id to frame id, for default contexts only. A vouching call names just its
   * context, so this is how its frame is found.
   */
  private frames = new Map<number, string>()
  private attached = Promise.withResolvers<{ browser: Browser; session: string; target: string }>()
  private target = ''
  private line: Line | null = null
  private unsent: [string, unknown][] = []
  private loading: PromiseWithResolvers<void> | null = null
  /** The address of a load that the main part ordered: it asks nobody. */
  private ordered: string | null = null
  private leaving = false

  constructor(options: PageOptions) {
    this.options = options
    this.id = options.id
    this.hidden = options.hidden
    // Nobody may be waiting when this is rejected, and an unhandled rejection could end the
    // process. Whoever awaits the promise later still gets the error.
    this.attached.promise.catch(() => {})
  }

  /** Called once the browser has made the page. */
  async attach(browser: Browser, session: string, target: string): Promise<void> {
    this.target = target
    // Listening starts before the enabling calls, because Runtime.enable reports the contexts that
    // exist already and those events would otherwise be lost.
    browser.on((event) => {
      if (event.sessionId === session) this.receive(event)
      else if (event.method === 'Target.targetDestroyed' && event.params.targetId === target) this.end()
    })
    void browser.ended.then(() => this.end())
    const call = (method: string, params?: object) => browser.send(method, params, session)
    // The promise is fulfilled only when all these calls have answered, so a load that was waiting
    // cannot navigate before the script, the binding and the request interception are in place.
    await Promise.all([
      call('Page.enable'),
      call('Runtime.enable'),
      call('Runtime.addBinding', { name: this.options.vouchName }),
      call('Page.addScriptToEvaluateOnNewDocument', { source: this.options.script }),
      call('Fetch.enable', { patterns: [{ resourceType: 'Document' }] }),
    ])
    this.attached.resolve({ browser, session, target })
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
    // The local copy matters: the load event may call becomeReady and clear the field before
    // Page.navigate has answered.
    const loading = (this.loading = Promise.withResolvers<void>())
    loading.promise.catch(() => {})
    const answer = await this.call('Page.navigate', { url: whole })
    if (answer.errorText) {
      this.loading = null
      throw new Error(answer.errorText)
    }
    // A move to another fragment, say from /a#x to /a#y, loads nothing: the answer has no loaderId
    // and no load event follows, so the page is declared ready here.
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
      paperWidth: 8.27,
      paperHeight: 11.69,
      printBackground: options.background,
      preferCSSPageSize: options.cssPageSize,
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

  /** The page's main frame has opened its road to us. */
  connect(line: Line, from: Sender): void {
    if (!from.mainFrame) return
    this.line = line
    // Queued messages go out in order before 'connected' is told, so what a listener sends then
    // comes after them.
    for (const [channel, payload] of this.unsent) line.send(channel, payload)
    this.unsent = []
    this.emit('connected')
  }

  show(): void {
    this.focus()
  }

  restore(): void {
    this.bounds({ windowState: 'normal' }).catch(() => {})
  }

  focus(): void {
    this.call('Page.bringToFront').catch(() => {})
  }

  reload(): void {
    // Marked as ordered like a load, but without a loading promise: run does not wait for it, and
    // the state alone makes the load event count.
    this.ordered = withoutFragment(this.address)
    this.state = 'loading'
    this.call('Page.reload').catch(() => {})
  }

  destroy(): void {
    this.leaving = true
    this.attached.promise
      .then(({ browser, target }) => browser.send('Target.closeTarget', { targetId: target }))
      .catch(() => this.end())
  }

  on(event: string, listener: Listener): Off {
    const all = this.listeners.get(event) ?? new Set()
    this.listeners.set(event, all.add(listener))
    return () => void all.delete(listener)
  }

  emit(event: string, ...args: unknown[]): void {
    // The copy lets listeners add or remove others during the call without changing this round.
    for (const listener of [...(this.listeners.get(event) ?? [])]) listener(...args)
  }

  /** True when some listener calls it off. */
  vetoed(event: 'close' | 'navigate', ...args: unknown[]): boolean {
    // A veto does not stop the remaining listeners. The answer is read as soon as they return, so
    // a prevent after an await comes too late.
    let prevented = false
    const veto: Veto = { prevent: () => void (prevented = true) }
    this.emit(event, ...args, veto)
    return prevented
  }

  async call(method: string, params?: object): Promise<any> {
    const { browser, session } = await this.attached.promise
    return browser.send(method, params, session)
  }

  async bounds(bounds: object): Promise<void> {
    const { browser, target } = await this.attached.promise
    const { windowId } = await browser.send('Browser.getWindowForTarget', { targetId: target })
    await browser.send('Browser.setWindowBounds', { windowId, bounds })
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
        return this.options.switchboard.vouch(params.payload, { page: this, mainFrame: frame === this.target })
      }
      case 'Page.frameNavigated':
        if (params.frame.parentId) return
        if (params.frame.url.startsWith(ORIGIN)) this.address = params.frame.url + (params.frame.urlFragment ?? '')
        // The former document took its line with it; messages queue until the new main frame
        // connects.
        this.line = null
        return this.emit('navigated')
      case 'Page.navigatedWithinDocument':
        if (params.frameId === this.target) this.address = params.url
        return
      case 'Page.loadEventFired':
        if (this.loading || this.state === 'loading') this.becomeReady()
        return
      case 'Page.javascriptDialogOpening':
        if (params.type === 'beforeunload') this.answerLeaving()
        return
      case 'Fetch.requestPaused':
        return this.answerNavigation(params)
      case 'Inspector.targetCrashed':
        this.state = 'gone'
        return this.emit('gone', 'crashed')
    }
  }

  private becomeReady(): void {
    this.state = 'ready'
    // The browser asks before it closes a page only when the page was touched once.
    if (!this.hidden) this.call('Runtime.evaluate', { expression: '0', userGesture: true }).catch(() => {})
    this.loading?.resolve()
    this.loading = null
    this.emit('ready')
  }

  private answerLeaving(): void {
    // The order spares the listeners: they are asked only when neither destroy nor an ordered load
    // is the cause.
    const accept = this.leaving || this.ordered !== null || !this.vetoed('close')
    this.call('Page.handleJavaScriptDialog', { accept }).catch(() => {})
  }

  private answerNavigation({ requestId, request, frameId }: BrowserEvent['params']): void {
    const address = request.url + (request.urlFragment ?? '')
    // Protocol request urls carry no fragment, which is why ordered is kept without one:
    // load('/a#b') stores the address of /a and matches its request. The mark is used up at the
    // first match.
    const ordered = this.ordered === request.url
    if (ordered) this.ordered = null
    const refused = !ordered && frameId === this.target && this.vetoed('navigate', address)
    const answer = refused ? ['Fetch.failRequest', { errorReason: 'Aborted' }] : ['Fetch.continueRequest', {}]
    this.call(answer[0] as string, { requestId, ...(answer[1] as object) }).catch(() => {})
  }

  private end(): void {
    // The destroyed target, the ended browser and a failed closing can each arrive here; only the
    // first counts.
    if (this.state === 'destroyed') return
    this.state = 'destroyed'
    this.line = null
    this.loading?.reject(new Error('window_gone'))
    // Without effect once attached is fulfilled; before that it releases every waiting call.
    this.attached.reject(new Error('window_gone'))
    this.emit('destroyed')
  }
}

export function withoutFragment(address: string): string {
  return address.split('#', 1)[0] as string
}
