import type { CatalogEntry, SiteRefusal, SiteResult } from '../../../bridge/bridgeRecords.ts'
import { codeIn } from '../../../core/failureCodes.ts'
import { DEMO_SITE_ID } from '../../../core/settings.ts'
import { bridge, failureText } from '../bridge.ts'
import { t } from '../interfaceLanguage.ts'
import { modelQueue } from '../models/modelQueue.ts'
import { clearReportDraft, forgetReportDraft } from '../reports/reportDrafts.ts'
import { deskBusy } from '../reports/keepFromQuitting.ts'
import { hasUnsavedChanges, persist, persistNow } from '../autosave.ts'
import { seed } from '../initialState.ts'
import { getState, replaceState } from '../state.ts'
import { toast } from '../showNotices.ts'
import { cancelLoad, catchUp, isOutdated, loadSite, standStill, tellFrozen } from './loadSite.ts'
import { addToCatalog, inSideBarOrder, setCatalog } from '../site/siteCatalog.ts'

// What the user does with whole sites: open, begin anew, archive, reconnect, delete.

/** Shows a site of the catalogue. When that fails, the open one stays and the user is told. */
export async function openSite(id: string): Promise<void> {
  const { site, ready, catalog } = getState()
  if (ready && site.id === id && !isOutdated()) return cancelLoad()
  try {
    await loadSite(id)
  } catch {
    if (hasUnsavedChanges()) tellNotSaved()
    else tellNotLoaded(catalog.find((entry) => entry.id === id))
  }
}

export function tellNotLoaded(site: CatalogEntry | undefined): void {
  toast(t('store.siteNotLoaded.title'), t('store.siteNotLoaded.detail', { name: site?.name ?? '' }))
}

/** Lets the user choose a folder and opens it as a site. Null when none was opened; the user then knows why. */
export async function newSite(): Promise<CatalogEntry | null> {
  try {
    await persistNow()
  } catch {
    return tellNotSaved()
  }
  const result = await bridge().openSite()
  if (!result) return null
  if (!result.ok) return tellRefusal(result.reason)
  const { site } = result
  addToCatalog(site)
  await openSite(site.id)
  return getState().site.id === site.id ? site : null
}

function tellNotSaved(): null {
  toast(t('store.saveFailed.title'), t('store.saveFailed.detail'))
  return null
}

function tellRefusal(reason: SiteRefusal): null {
  if (reason !== 'cancelled') toast(t('lifecycle.failed'), t(`lifecycle.errors.${reason}`))
  return null
}

/** Takes a site out of the catalogue with its document; its folder stays as it is. */
export async function deleteSite(id: string): Promise<void> {
  if (id === DEMO_SITE_ID) return
  try {
    await standStill(id, () => bridge().deleteSite(id))
  } catch (error) {
    if (codeIn(failureText(error)) === 'site_busy') letSettle(id)
    throw error
  }
  forgetReportDraft(id)
  setCatalog(getState().catalog.filter((entry) => entry.id !== id))
  await loadSite(DEMO_SITE_ID)
}

/** Longer than a model may take over one piece. */
const SETTLE_MS = 3 * 60_000

/** A backlog of readings keeps a site busy for hours. It waits a while, so that the user's next attempt goes through. */
function letSettle(id: string): void {
  if (getState().site.id === id) modelQueue.pause(new Promise((resolve) => setTimeout(resolve, SETTLE_MS)))
}

/** Begins the open site again: a real one from its folder, the demonstration from its first day. */
export async function reset(): Promise<void> {
  const { frozen, site, mode, catalog, settings, firstIssued, microsoftAccount } = getState()
  if (frozen) return tellFrozen()
  modelQueue.clear()
  clearReportDraft(site.id)
  if (mode === 'real') return loadSite(site.id, { reset: true })
  replaceState({ ...seed(), settings, catalog, firstIssued, microsoftAccount, ready: true })
  persist()
}

/** Archives a site, opens it for work again, or links it to the place that its folder has moved to. */
export async function changeSiteLifecycle(id: string, action: 'archive' | 'activate' | 'reconnect'): Promise<void> {
  if (deskBusy()) return void tellRefusal('busy')
  do await persistNow()
  while (hasUnsavedChanges())
  const isOpen = () => getState().site.id === id
  if (isOpen()) modelQueue.clear()
  let result: SiteResult | undefined
  try {
    await standStill(id, async () => {
      result = await (action === 'reconnect'
        ? bridge().reconnectSite(id)
        : bridge().archiveSite(id, action === 'archive'))
      return result.ok
    })
  } finally {
    if (result?.ok === false && result.reason === 'busy') letSettle(id)
    if (!result?.ok && isOpen()) catchUp()
  }
  if (!result?.ok) return void tellRefusal(result?.reason ?? 'unavailable')
  if (action === 'reconnect') forgetReportDraft(id)
  setCatalog(inSideBarOrder(await bridge().listSites()))
  if (isOpen()) await loadSite(id)
}
