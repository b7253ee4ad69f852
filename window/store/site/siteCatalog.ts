import type { CatalogEntry } from '../../../bridge/bridgeRecords.ts'
import { DEMO_SITE_ID } from '../../../core/settings.ts'
import { bridge } from '../bridge.ts'
import { DEMO_CATALOG } from '../initialState.ts'
import { getState, set } from '../state.ts'

/** The sites that the side bar and the settings show: in the application the demonstration has no place there. */
export function sitesInSideBar(catalog: CatalogEntry[]): CatalogEntry[] {
  return bridge().native ? catalog.filter((entry) => !entry.demo) : catalog
}

/**
 * The main part's sites, after the demonstration, as the side bar shows them: each where it came in. The main part lists the
 * last written first, and every fetch of mail writes its site.
 */
export function inSideBarOrder(sites: CatalogEntry[]): CatalogEntry[] {
  const own = sites
    .filter(({ id }) => id !== DEMO_SITE_ID)
    .sort((a, b) => Number(a.createdAt > b.createdAt) - Number(a.createdAt < b.createdAt))
  return [DEMO_CATALOG, ...own]
}

export function addToCatalog(site: CatalogEntry): void {
  const { catalog } = getState()
  if (!catalog.some(({ id }) => id === site.id)) setCatalog([...catalog, site])
}

export function setCatalog(catalog: CatalogEntry[]): void {
  set((state) => {
    state.catalog = catalog
  }, false)
}

export async function refreshCatalog(): Promise<void> {
  const sites = await bridge().listSites()
  if (sites.length > 0) setCatalog(inSideBarOrder(sites))
}
