import type { CatalogEntry } from '../../../bridge/bridgeRecords.ts'
import { DEMO_SITE_ID } from '../../../core/settings.ts'
import { bridge } from '../bridge.ts'
import { followLanguage, setSystemLocale } from '../interfaceLanguage.ts'
import { remembered } from '../remembered.ts'
import { tellNotLoaded } from './openArchiveOrDeleteSite.ts'
import { firstIssuedInvitation } from '../settings/firstStepsState.ts'
import { loadSite } from './loadSite.ts'
import { inSideBarOrder } from '../site/siteCatalog.ts'
import { set } from '../state.ts'

let started: Promise<void> | undefined

/** Reads the settings and opens the site of the last time. */
export function initialize(): Promise<void> {
  started ??= start()
  return started
}

async function start(): Promise<void> {
  const [stored, sites, info] = await Promise.all([bridge().loadSettings(), bridge().listSites(), bridge().info()])
  setSystemLocale(info.locale)
  followLanguage(stored.language)
  const settings = { ...stored, localFolder: null }
  const catalog = inSideBarOrder(sites)
  // The settings and the side bar show even when no site can be loaded.
  set((state) => Object.assign(state, { settings, catalog, firstIssued: firstIssuedInvitation() }), false)
  const site = siteToOpen(catalog, sites)
  try {
    await loadSite(site.id)
  } catch {
    if (!site.demo) await loadSite(DEMO_SITE_ID).catch(() => {})
    tellNotLoaded(site)
  }
}

/** The last one; in the application the demonstration gives way to the site of the user's own that was written last. */
function siteToOpen(catalog: CatalogEntry[], lastWritten: CatalogEntry[]): CatalogEntry {
  const last = remembered('quillbeam:site') ?? remembered('quillbeam:chantier')
  const known = catalog.find((entry) => entry.id === last)
  const own = bridge().native ? lastWritten.find((entry) => !entry.demo) : undefined
  return (known?.demo ? undefined : known) ?? own ?? (catalog[0] as CatalogEntry)
}
