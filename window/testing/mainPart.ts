/*
 * Runs the application's main part in the test's process and puts the bridge that a page calls on
 * `window.quillbeam`. A call on the bridge is noted in `asked`, then answered by `instead`, by
 * `own`, or by the handler registered under its name, in that order of preference. Whole documents
 * go through `createDocuments`, whose slices travel by the same `ask`. The database and the sites'
 * folders lie in a temporary folder until `stop` removes it.
 */
import { mkdirSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import {
  type PayloadOf,
  type QuillbeamBridge,
  requests,
  type SliceCalls,
  type SubscriptionName,
  subscriptions,
} from '../../bridge/operations.ts'
import type { CatalogEntry } from '../../bridge/bridgeRecords.ts'
import { createDocuments } from '../../bridge/sendChangedRecords.ts'
import type { SiteState } from '../../core/siteState.ts'
import type { Page, Sender, Shell } from '../../desktop/shell.ts'
import { Base, ENCRYPTION_NONE, ENCRYPTION_REFUSED } from '../../main/app/database.ts'
import { setEngine, setWindow } from '../../main/app/engine.ts'
import { removeEngineRequests, serve } from '../../main/app/gateway.ts'
import { setShell } from '../../main/app/runningShell.ts'
import { settingsRequests } from '../../main/app/storedSettings.ts'
import { siteRequests } from '../../main/app/siteRequests.ts'
import { Sites } from '../../main/app/sites.ts'
import { tutorialRequests } from '../../main/demo/tutorialRequests.ts'

/** The application's own main part and database in this process, behind the object that a page finds. */
export interface MainPart {
  base: Base
  sites: Sites
  /** Every request that came, in order; the slices of a document count as `saveState` and `loadState`. */
  asked: { name: string; args: unknown[] }[]
  /** Put something here to answer a request in another way: slower, or not at all. */
  instead: { [Name in keyof QuillbeamBridge]?: (...args: any[]) => unknown }
  /** Makes a folder and opens it as a site. */
  addSite(name: string): CatalogEntry
  /** Sends an event to the window. */
  tell<Name extends SubscriptionName>(name: Name, payload: PayloadOf<Name>): void
  /**
   * Reads the database directly, without a request, so it adds nothing to `asked`.
   */
  stored(siteId: string): SiteState | null
  saves(): unknown[]
  stop(): void
}

/**
 * The shell, the engine and `window.quillbeam` are shared by the whole process, so a test should
 * stop one main part before it starts another. `keyStore` decides both whether the vault is
 * available and how the database is opened.
 */
export function startMainPart({ keyStore = false } = {}): MainPart {
  localStorage.clear()
  const home = mkdtempSync(join(tmpdir(), 'quillbeam-window-'))
  const channels = new Map<string, (from: Sender, ...args: unknown[]) => unknown>()
  const page = { id: 1, send() {} } as unknown as Page
  mkdirSync(join(home, 'data'))
  setShell({
    locale: 'fr-FR',
    version: '0.6.0',
    folder: (which: string) =>
      which === 'resources' ? join(import.meta.dirname, '../../resources') : join(home, 'data'),
    desk: { vault: { available: () => keyStore }, pick: async () => null },
    // Handlers are kept by channel, where `ask` finds them; the function returned takes the
    // handler away again.
    answer(channel: string, handler: (from: Sender, ...args: unknown[]) => unknown) {
      channels.set(channel, handler)
      return () => channels.delete(channel)
    },
  } as unknown as Shell)
  const base = Base.open(join(home, 'data', 'quillbeam.db'), keyStore ? ENCRYPTION_NONE : ENCRYPTION_REFUSED)
  const sites = new Sites(base, () => {})
  setEngine({ base, sites })
  setWindow(() => page)
  // The two mail and watching requests are merely answered with true; nothing is followed here.
  serve({ ...siteRequests, ...settingsRequests, ...tutorialRequests, trackMail: () => true, stopWatching: () => true })

  const asked: MainPart['asked'] = []
  const instead: MainPart['instead'] = {}
  let stopped = false
  /** What travels is copied, takes its time, and passes the gateway. */
  const ask = async (name: string, ...args: unknown[]): Promise<unknown> => {
    // Copied before the wait, so what the caller changes afterwards does not travel. An argument
    // that cannot be cloned, such as a function, makes the request fail.
    const sent = structuredClone(args)
    await new Promise<void>((resolve) => setImmediate(resolve))
    // A request still waiting when the main part stops never settles, so it neither reaches the
    // closed database nor fails after the test.
    if (stopped) return new Promise(() => {})
    const handler = channels.get(name)
    if (!handler) throw new Error(`Nothing answers ${name}`)
    return structuredClone(await handler({ page, mainFrame: true }, ...sent))
  }
  // The slices call `ask` directly and not the bridge, so they are not noted in `asked` under
  // their own names.
  const documents = createDocuments(
    Object.fromEntries(
      ['openDocument', 'readRecords', 'addRecords', 'saveDocument'].map((name) => [name, ask.bind(null, name)]),
    ) as unknown as SliceCalls,
    { fixed: true },
  )
  const own: Record<string, (...args: any[]) => unknown> = {
    saveState: documents.save,
    loadState: documents.load,
    changeState: documents.change,
    // No indexer process runs here: a test sends the files of a folder itself.
    indexSite: () => ({ total: 0 }),
    info: () => ({ version: '0.6.0', platform: 'linux', journal: null, locale: 'fr-FR' }),
  }
  const bridge: Record<string, unknown> = {}
  for (const name of [...Object.keys(requests), 'changeState']) {
    bridge[name] = async (...args: unknown[]) => {
      // Noted before it is answered, so requests that fail or hang are there too. These are the
      // caller's own arguments, not copies.
      asked.push({ name, args })
      // `instead` is looked up at each call, so a test can put in or remove an answer midway.
      return (instead[name as keyof QuillbeamBridge] ?? own[name] ?? ask.bind(null, name))(...args)
    }
  }
  const listeners = new Map<string, (payload: never) => void>()
  for (const name of Object.keys(subscriptions)) {
    bridge[name] = (listener: (payload: never) => void) => {
      // There is one listener for each name: a later subscription takes the place of the earlier
      // one.
      listeners.set(name, listener)
      return () => listeners.delete(name)
    }
  }
  Object.assign(window, { quillbeam: bridge })

  return {
    base,
    sites,
    asked,
    instead,
    addSite(name) {
      mkdirSync(join(home, name))
      return sites.open(join(home, name))
    },
    tell(name, payload) {
      // An event that nobody listens to is dropped, not kept for later.
      listeners.get(name)?.(structuredClone(payload) as never)
    },
    stored: (siteId) => base.getDoc<SiteState>('state', siteId),
    saves: () => asked.filter(({ name }) => name === 'saveState'),
    stop() {
      // Set first, so that waiting requests are held back before the database closes; the folder
      // goes last, once the database in it is closed.
      stopped = true
      removeEngineRequests()
      setEngine(null)
      base.close()
      rmSync(home, { recursive: true })
    },
  }
}
