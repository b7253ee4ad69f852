import type { CatalogEntry } from '../../../bridge/bridgeRecords.ts'
import { DEMO_SITE_ID } from '../../../core/settings.ts'
import { bridge } from '../bridge.ts'
import { DEMO_CATALOG } from '../initialState.ts'
import { getState } from '../state.ts'

/** The sites that the side bar and the settings show: in the application the demonstration has no place there. */
export function sitesInSideBar(catalog: CatalogEntry[]): CatalogEntry[] {
  return bridge().native ? catalog.filter((entry) => !entry.demo) : catalog
}

/**
 * The main part's sites, after the demonstration, as the side bar shows them. It lists the last written first, which is
 * their order when the window opens. From then on each keeps its place: every fetch of mail writes its site, and the
 * buttons would keep shifting.
 */
export function inSideBarOrder(sites: CatalogEntry[]): CatalogEntry[] {
  const shown = getState().catalog.map(({ id }) => id)
  const rank = ({ id }: CatalogEntry) => (shown.includes(id) ? shown.indexOf(id) : shown.length)
  return [DEMO_CATALOG, ...sites.filter(({ id }) => id !== DEMO_SITE_ID)].toSorted((a, b) => rank(a) - rank(b))
}
