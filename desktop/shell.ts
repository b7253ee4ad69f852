import type { Question } from './page/drawDialog.ts'
import type { ChildProcess } from 'node:child_process'

// The layer under the window, as the rest of the system sees it. Nobody outside this folder knows what a browser is.

/** Ends a subscription. */
export type Off = () => void

/** Handed to listeners that may call something off. */
export interface Veto {
  prevent(): void
}

/** Who asks: found by this layer, never told by the page. */
export interface Sender {
  page: Page
  mainFrame: boolean
}

export interface Filter {
  name: string
  extensions: string[]
}

/** What the operating system does for the user. */
export interface Desk {
  pick(options: {
    what: 'file' | 'folder'
    parent?: Page
    title?: string
    message?: string
    create?: boolean
    filters?: Filter[]
  }): Promise<string | null>
  save(options: { parent?: Page; title?: string; path?: string; filters?: Filter[] }): Promise<string | null>
  /** The number of the button that was pressed; `cancelId` when the dialog was closed. */
  ask(question: Question & { kind: 'error' | 'warning' | 'question'; parent?: Page }): Promise<number>
  /** Closes every open dialog, as if the user had. */
  dismiss(): void
  /** Empty on success, else the system's error text. */
  openPath(path: string): Promise<string>
  /** Rejects when nothing took the address. */
  openAddress(address: string): Promise<void>
  reveal(path: string): Promise<void>
  microphone(): Promise<boolean>
  vault: Vault
}

/** Encryption with a key that the system's key store keeps. Without a key store there is none, and callers say so. */
export interface Vault {
  available(): boolean
  encrypt(text: string): Uint8Array
  decrypt(secret: Uint8Array): string
}

export interface Page {
  readonly id: number
  readonly address: string
  readonly state: 'loading' | 'ready' | 'hung' | 'gone' | 'destroyed'
  load(address: string): Promise<void>
  run<T>(script: string): Promise<T>
  pdf(options: { format: 'A4'; background: boolean; margin: number; cssPageSize: boolean }): Promise<Uint8Array>
  send(channel: string, payload?: unknown): void
  /** Ends when the page has taken all that it was sent. */
  taken(): Promise<void>
  show(): void
  restore(): void
  focus(): void
  reload(): void
  destroy(): void
  on(event: 'close', listener: (veto: Veto) => void): Off
  on(event: 'navigate', listener: (address: string, veto: Veto) => void): Off
  /** A new window was asked for; it is always refused. */
  on(event: 'new-window', listener: (address: string) => void): Off
  /** Files were dropped on the page; folders too. */
  on(event: 'drop', listener: (paths: string[]) => void): Off
  /** The page's process is gone; the reason is "crashed", "killed", "oom" or another word of the browser's. */
  on(event: 'gone', listener: (end: { reason: string; exitCode: number }) => void): Off
  on(event: 'ready' | 'navigated' | 'focus' | 'hung' | 'gone' | 'destroyed', listener: () => void): Off
}

/** What the platform does by itself. */
export type Role =
  | 'about'
  | 'quit'
  | 'undo'
  | 'redo'
  | 'cut'
  | 'copy'
  | 'paste'
  | 'selectAll'
  | 'toggledevtools'
  | 'resetzoom'
  | 'zoomin'
  | 'zoomout'
  | 'togglefullscreen'
  | 'minimize'
  | 'zoom'
  | 'close'

export interface MenuItem {
  label?: string
  /** For example "CmdOrCtrl+Shift+I". */
  accelerator?: string
  type?: 'normal' | 'separator'
  role?: Role
  enabled?: boolean
  submenu?: MenuItem[]
  click?: () => void
}

export type Channel = 'latest' | 'beta'

/** Where the maker publishes new versions. */
export interface Feed {
  /** Ed25519, as the Base64 of its DER form. */
  publicKey: string
  /** One of its files, as it arrives. */
  read(name: string, signal: AbortSignal): Promise<AsyncIterable<Uint8Array>>
}

export type UpdateEvent =
  | { type: 'checking' | 'not-available' }
  | { type: 'available' | 'downloaded'; version: string }
  | { type: 'error'; message: string }
  | { type: 'warning'; message: string }

/** Fetches new versions by itself, never an older one, and installs them when the application quits. */
export interface Updater {
  /** Ends when the feed has answered; failures come as events. */
  check(channel: Channel): Promise<void>
  /** Quits, and starts again as the version that was downloaded. */
  quitAndInstall(): void
}

export interface WindowFrame {
  width: number
  height: number
}

export interface Shell {
  readonly name: string
  readonly version: string
  readonly packaged: boolean
  /** The operating system's locale, for example "fr-FR". */
  readonly locale: string
  readonly desk: Desk
  folder(which: 'userData' | 'resources' | 'application' | 'documents' | 'temporary'): string
  /**
   * One instance for each user-data folder: the second one calls the first and is told so. With `window`, an empty
   * window shows at once, and the first page that opens fills it.
   */
  start(options: {
    userData?: string
    debugPort?: number
    window?: WindowFrame
    unseen?: boolean
  }): Promise<'first' | 'second'>
  /**
   * Called when the code is loaded and none of the user's data has been touched. Until then, a version that starts for the
   * first time may still be given up for the one before it.
   */
  commit(): Promise<void>
  /** Null where nothing is installed that could be updated. */
  startUpdater(feed: Feed | null, tell: (event: UpdateEvent) => void): Updater | null
  /** Opens a page on an address within the window's files, for example "/". Without one it stays empty until `load`. */
  open(options: {
    address?: string
    hidden?: boolean
    width: number
    height: number
    minWidth?: number
    minHeight?: number
    background?: string
  }): Page
  /** Answers a request of a page; what is thrown reaches the page as a rejection with the same message. */
  answer(channel: string, handler: (from: Sender, ...args: unknown[]) => unknown): Off
  listen(channel: string, handler: (from: Sender, payload: unknown) => void): Off
  /** Starts a process of our own that exchanges structured-clone messages. */
  service(name: string, file: string): ChildProcess
  /** The application menu, drawn in the page, with its accelerators. */
  menu(items: MenuItem[]): void
  quit(): void
  exit(code: number): never
  on(event: 'second' | 'all-closed' | 'will-quit' | 'resume', listener: () => void): Off
  on(event: 'quit', listener: (veto: Veto) => void): Off
  /** The user's session ends in a few seconds. Whoever prevents the quit at once has to quit after it. */
  on(event: 'shutdown', listener: (veto: Veto) => void): Off
  /** In the place of "all-closed", when the window could not be opened or has ended with all that carried it. */
  on(event: 'window-failed', listener: (reason: string) => void): Off
  /** A dialog could not be shown, or the browser does not answer. The user is told; this is for the journal. */
  on(event: 'trouble', listener: (reason: string) => void): Off
  on(event: 'page', listener: (page: Page) => void): Off
  on(event: 'gone', listener: (end: { type: string; name?: string; reason: string; exitCode: number }) => void): Off
}
