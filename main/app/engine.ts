import type { PayloadOf, SubscriptionName } from '../../bridge/operations.ts'
import type { CatalogEntry } from '../../bridge/bridgeRecords.ts'
import type { Page } from '../../desktop/shell.ts'
import type { Base } from './database.ts'
import type { Sites } from './sites.ts'

// What every request handler works on, from the engine's start (main/start/engineStart.ts) until its close.

let running: { base: Base; sites: Sites } | null = null

/** The main window, or null while there is none. */
export let getWin: () => Page | null = () => null

/** The document database. */
export function base(): Base {
  return engine().base
}

/** The site catalogue. */
export function sites(): Sites {
  return engine().sites
}

/** Every site, the most recently written first. */
export function catalog(): CatalogEntry[] {
  return sites().list()
}

export function isEngineRunning(): boolean {
  return running !== null
}

/** Delivers one event to the main window's page, when there is one. */
export function send<Name extends SubscriptionName>(event: Name, payload?: PayloadOf<Name>): void {
  getWin()?.send(event, payload)
}

/** Delivers an event and waits until the page has taken it. Sent all at once, many of them would hold up its answers. */
export async function deliver<Name extends SubscriptionName>(event: Name, payload: PayloadOf<Name>): Promise<void> {
  send(event, payload)
  await getWin()?.taken()
}

export function setWindow(window: () => Page | null): void {
  getWin = window
}

export function setEngine(engine: { base: Base; sites: Sites } | null): void {
  running = engine
}

function engine(): { base: Base; sites: Sites } {
  if (!running) throw new Error('The engine is not running')
  return running
}
