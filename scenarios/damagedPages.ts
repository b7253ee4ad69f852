import { cpSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import { DatabaseSync } from 'node:sqlite'
import { largeSite } from '../core/demo/largeSite.ts'
import type { SiteState } from '../core/siteState.ts'
import { Base, ENCRYPTION_REFUSED } from '../main/app/database.ts'
import { lookWithoutWriting } from '../main/app/checkDatabase.ts'
import { damagePage } from '../main/app/testing/olderDatabases.ts'
import { addSite, type Application, attach, launch, newHome, openView } from './scenarioApplication.ts'
import { Desk } from './answerDialogs.ts'

// Three sites whose database loses one page, and a user who repairs it where that is offered, works on each of the sites
// and closes the window.

const PAGE = 4096
const SITES = ['Parc', 'Gymnase', 'Quai']
const REPAIR = 'Réparer la base'
const PATIENCE_MS = 120_000

export class DamagedPages {
  private readonly home = newHome()
  private readonly file: Buffer
  private readonly records: Map<string, string>[]

  constructor() {
    for (const name of SITES) {
      const id = name.toLowerCase()
      const document = largeSite({ pieces: 8, length: 1500, actions: 30, journal: 20 }, id)
      const site = { ...document.site, name, code: name.slice(0, 3).toUpperCase() }
      addSite(this.home, { ...document, site, sites: [site] })
    }
    const path = databaseOf(this.home)
    this.records = recordsIn(path)
    this.file = readFileSync(path)
  }

  get count(): number {
    return this.file.length / PAGE
  }

  /** The page on which a text stands. The first one of a table that has grown still holds what it once did, unused. */
  pageOf(text: string): number {
    return Math.floor(this.file.lastIndexOf(text) / PAGE) + 1
  }

  /** The first page of a table or an index. */
  rootOf(name: string): number {
    const db = new DatabaseSync(databaseOf(this.home))
    const row = db.prepare('SELECT rootpage FROM sqlite_schema WHERE name = ?').get(name)
    db.close()
    return row?.rootpage as number
  }

  /** What the user finds after this page, counted from 1, has become rubbish. Fails where something is wrong with it. */
  async use(page: number): Promise<string> {
    const home = newHome({ newcomer: true })
    cpSync(join(this.home, 'data'), join(home, 'data'), { recursive: true })
    damagePage(databaseOf(home), page)

    new Desk(home).answer('zenity', REPAIR, 1)
    const app = await launch({ home })
    // The window that showed at the start has made way for the dialog.
    if (isRefused(home)) await until(() => app.journal().includes('base préservée'), 'a repair')
    await attach(app)
    for (const name of SITES) await workOn(app, name)
    await app.close()
    const status = await Promise.race([app.ended, sleep(PATIENCE_MS, 'open', { ref: false })])
    if (status !== 0) throw new Error(`The window did not close: ${status}\n${dialogsOf(app).join('\n')}`)
    return this.compare(app, page)
  }

  private compare(app: Application, page: number): string {
    const lost = this.file.subarray((page - 1) * PAGE, page * PAGE)
    const told = dialogsOf(app).find((text) => text.includes('La base est réparée')) ?? ''
    const found = recordsIn(databaseOf(app.home))
    let count = 0
    for (const [at, records] of this.records.entries()) {
      const missing = [...records].filter(([name]) => !found[at]!.has(name))
      const elsewhere = missing.find(([, json]) => !standsOn(lost, json))
      if (elsewhere) throw new Error(`Missing although it stood on another page: ${elsewhere[0]}`)
      if (missing.length > 0 && !told.includes(`• ${SITES[at]} : `)) throw new Error(`Not told: ${missing.join()}`)
      count += missing.length
    }
    return told ? `repaired, ${count} records missing` : 'no harm met'
  }
}

/** Opens a site and closes an action. Both may come upon the damage; the window is then there again after the repair. */
async function workOn(app: Application, name: string): Promise<void> {
  const { page } = app
  const closed = async (): Promise<number> => {
    const document = await app.ask('loadState', name.toLowerCase())
    return document?.actions.filter(({ status }) => status === 'closed').length ?? 0
  }
  await until(async () => {
    // With the settings gone, the terms and the measures are asked about again.
    for (const answer of ['J’accepte ces conditions', 'Continuer sans partager']) {
      const button = page.getByText(answer)
      if (await button.isVisible()) await button.click({ timeout: 5000 })
    }
    await page
      .getByRole('navigation')
      .getByText(name.slice(0, 3).toUpperCase(), { exact: true })
      .click({ timeout: 5000 })
    await page.getByRole('banner').getByText(name, { exact: true }).waitFor({ timeout: 5000 })
    await openView(page, 'Registre')
    const before = await closed()
    for (const button of ['Modifier', 'Solder']) {
      await page.getByText(button, { exact: true }).first().dispatchEvent('click', undefined, { timeout: 5000 })
    }
    await until(async () => (await closed()) === before + 1, 'the save', 8000)
    return true
  }, `work on ${name}`)
}

async function until(condition: () => boolean | Promise<boolean>, what: string, patience = PATIENCE_MS): Promise<void> {
  let reason: unknown
  for (const end = Date.now() + patience; Date.now() < end; await sleep(100)) {
    try {
      if (await condition()) return
    } catch (error) {
      reason = error
    }
  }
  throw new Error(`Waited in vain for ${what}`, { cause: reason })
}

function isRefused(home: string): boolean {
  try {
    lookWithoutWriting(databaseOf(home))
    return false
  } catch {
    return true
  }
}

function databaseOf(home: string): string {
  return join(home, 'data', 'quillbeam.db')
}

function dialogsOf(app: Application): string[] {
  return app.desk.calls().flatMap(({ program, args }) => (program === 'zenity' ? args.join('\n') : []))
}

/** The records of each site by their list and id, as they are stored. */
function recordsIn(path: string): Map<string, string>[] {
  const base = Base.open(path, ENCRYPTION_REFUSED)
  const sites = SITES.map((name) => {
    const lists = Object.entries(base.getDoc<SiteState>('state', name.toLowerCase())!)
    const records = lists.flatMap(([list, items]: [string, unknown]) =>
      Array.isArray(items) ? items.map((item) => [`${list} ${item.id}`, JSON.stringify(item)] as const) : [],
    )
    return new Map(records)
  })
  base.close()
  return sites
}

/** A long record begins on one page and goes on over others, where its text follows a number of four bytes. */
function standsOn(page: Buffer, json: string): boolean {
  return page.includes(json.slice(0, 60)) || Buffer.from(json).includes(page.subarray(4, 64))
}
