import { randomUUID } from 'node:crypto'
import { readdirSync, statSync } from 'node:fs'
import { basename, isAbsolute, join, relative, sep } from 'node:path'
import type { CatalogEntry, MailLink } from '../../bridge/bridgeRecords.ts'
import { refuse } from '../../core/failureCodes.ts'
import { TUTORIAL_SITE } from '../../core/demo/tutorialMeeting.ts'
import { DEMO_SITE_ID } from '../../core/settings.ts'
import { codeInReports } from '../../core/reports/reportNumbering.ts'
import { codeOf, freeCode } from '../../core/siteCode.ts'
import { REPORTS_FOLDER } from '../../core/siteFolderNames.ts'
import type { Base } from './database.ts'
import { requireWritableState } from './storeSiteDocument.ts'
import { canonical, overlapping, resolvedPath, sameFolder } from './realPaths.ts'

/** The sites: folders on the user's disk. It counts the work on each, so that none changes its place under a request. */
export class Sites {
  private readonly base: Base
  private readonly stop: (siteId: string) => void
  private readonly pending = new Map<string, number>()
  private readonly recording = new Set<string>()

  /** `stop` ends what goes on in a site's folder and mailbox. */
  constructor(base: Base, stop: (siteId: string) => void) {
    this.base = base
    this.stop = stop
  }

  /** The most recently written first. */
  list(): CatalogEntry[] {
    return this.base.listDocs<CatalogEntry>('site').map((document) => document.value)
  }

  get(id: string): CatalogEntry {
    const site = this.base.getDoc<CatalogEntry>('site', id)
    if (!site) refuse('site_unknown')
    return site
  }

  /** Refuses a site that requests may not change. The demonstration site needs no entry. */
  writable(id: string): void {
    if (id !== DEMO_SITE_ID && this.get(id).archivedAt) refuse('site_archived')
    requireWritableState(this.base, id)
  }

  /** Runs work on a site, which keeps its place until that has settled. */
  async work<Result>(id: string, fn: () => Result | Promise<Result>): Promise<Result> {
    this.writable(id)
    this.pending.set(id, (this.pending.get(id) ?? 0) + 1)
    try {
      return await fn()
    } finally {
      this.pending.set(id, (this.pending.get(id) ?? 1) - 1)
    }
  }

  record(id: string, active: boolean): void {
    if (!active) {
      this.recording.delete(id)
      return
    }
    this.writable(id)
    this.recording.add(id)
  }

  clearRecordings(): void {
    this.recording.clear()
  }

  /** Refuses a site on which work or a recording is running. */
  idle(id: string): void {
    if ((this.pending.get(id) ?? 0) > 0 || this.recording.has(id)) refuse('site_busy')
  }

  /** The site of a folder: the one that it already is, else a new one. */
  open(path: string, tutorial = false): CatalogEntry {
    const dir = canonical(path)
    if (!statSync(dir).isDirectory()) refuse('site_unknown')
    return this.base.transaction(() => {
      const known = this.list()
      const same = known.find((site) => site.dir && sameFolder(site.dir, dir))
      if (same) return same
      if (known.some((site) => site.dir && overlapping(resolvedPath(site.dir), dir))) refuse('site_conflict')
      const name = basename(dir)
      const taken = known.map(({ code }) => code)
      return this.put({
        id: randomUUID(),
        name,
        // Its own reports go on under their code, even where another site has taken that since.
        code: codeInReports(filesIn(join(dir, REPORTS_FOLDER))) ?? freeCode(codeOf(name), taken),
        dir,
        createdAt: new Date().toISOString(),
        ...(tutorial && { tutorial, name: `${TUTORIAL_SITE} — Exemple`, code: 'EX' }),
      })
    })
  }

  archive(id: string, archived: boolean): CatalogEntry {
    this.idle(id)
    const site = this.get(id)
    requireWritableState(this.base, id)
    if (site.tutorial || site.demo) refuse('site_unknown')
    if (Boolean(site.archivedAt) === archived) return site
    return this.base.transaction(() => {
      const { archivedAt: _, ...active } = site
      this.stop(id)
      return this.put(archived ? { ...active, archivedAt: new Date().toISOString() } : active)
    })
  }

  /** Links the site to the folder that its own was moved to, and moves every path that is kept about it. */
  reconnect(id: string, path: string): CatalogEntry {
    this.idle(id)
    this.writable(id)
    const site = this.get(id)
    const from = site.dir
    if (site.tutorial || site.demo) refuse('site_unsupported')
    const dir = canonical(path)
    const others = this.list().flatMap((other) => (other.id !== id && other.dir ? resolvedPath(other.dir) : []))
    if (!statSync(dir).isDirectory() || others.some((other) => overlapping(other, dir))) refuse('site_conflict')
    this.stop(id)
    return this.base.transaction(() => {
      // The folder of a site may have been forgotten with its place in the catalogue. It has not moved then.
      if (!from) return this.put({ ...site, dir })
      const state = this.base.getDoc('state', id)
      if (state) this.base.putDoc('state', id, id, relocatePaths(state, from, dir))
      // What was judged of a file, or is still to be, is kept under its path.
      for (const kind of ['judgment', 'judgment_owed']) {
        this.base.renameDocs(kind, `${id}|${join(from, sep)}`, `${id}|${join(dir, sep)}`)
      }
      for (const kind of ['cr_issued', 'judgment_owed']) {
        for (const { id: name, siteId, value } of this.base.listDocs(kind)) {
          if (siteId === id) this.base.putDoc(kind, name, id, relocatePaths(value, from, dir))
        }
      }
      return this.put({ ...site, dir, previousDir: from })
    })
  }

  /** Changes how the site is called; false when there is none. */
  rename(id: string, { code, name }: { code: string; name: string }): boolean {
    if (typeof code !== 'string' || typeof name !== 'string') refuse('requete_invalide')
    const site = this.base.getDoc<CatalogEntry>('site', id)
    if (site) this.put({ ...site, code, name })
    return site !== null
  }

  /** Stores where the site's mail comes from; false when there is no such site. */
  linkMail(id: string, mail: MailLink | null): boolean {
    const site = this.base.getDoc<CatalogEntry>('site', id)
    if (site) this.put({ ...site, mail })
    return site !== null
  }

  /** Forgets the site and what is kept about it; its folder stays, and so do the records of reports that were issued. */
  delete(id: string): void {
    this.idle(id)
    this.writable(id)
    this.stop(id)
    this.base.transaction(() => {
      this.base.delDoc('site', id)
      this.base.delDoc('state', id)
      for (const kind of ['judgment', 'judgment_owed', 'execution', 'provenance', 'cr_pdf', 'mail'])
        this.base.delDocsOf(id, kind)
    })
  }

  private put(site: CatalogEntry): CatalogEntry {
    this.base.putDoc('site', site.id, site.id, site)
    return site
  }
}

function filesIn(folder: string): string[] {
  try {
    return readdirSync(folder)
  } catch {
    return []
  }
}

const PATH_KEYS = new Set('path paths dir localPath pdfPath sourcePath href pdf revision former'.split(' '))

/** A copy of a stored document whose paths have moved with their folder. */
export function relocatePaths<Value>(value: Value, from: string, to: string, key = ''): Value {
  if (typeof value === 'string') {
    return (PATH_KEYS.has(key) ? relocated(value, from, to) : value) as Value
  }
  if (Array.isArray(value)) return value.map((item) => relocatePaths(item, from, to, key)) as Value
  if (typeof value !== 'object' || value === null) return value
  const members = Object.entries(value).map(([name, member]) => [name, relocatePaths(member, from, to, name)])
  return Object.fromEntries(members) as Value
}

function relocated(path: string, from: string, to: string): string {
  if (!isAbsolute(path)) return path
  const inside = relative(from, path)
  return isAbsolute(inside) || inside === '..' || inside.startsWith(`..${sep}`) ? path : join(to, inside)
}
