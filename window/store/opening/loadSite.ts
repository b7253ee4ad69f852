import { refuse } from '../../../core/failureCodes.ts'
import { DEMO_SITE_ID } from '../../../core/settings.ts'
import { isCurrentState, type SiteState } from '../../../core/siteState.ts'
import { bridge } from '../bridge.ts'
import { t } from '../interfaceLanguage.ts'
import { reopenInterruptedReminders } from '../mail/reminderDelivery.ts'
import { followMail, followNoMail } from '../mail/followSiteMail.ts'
import { modelQueue } from '../models/modelQueue.ts'
import { resumeModelWork } from '../pieces/askModels.ts'
import { remember } from '../remembered.ts'
import { draftOf } from '../reports/reportDrafts.ts'
import { hasUnsavedChanges, saveOpenSite } from '../autosave.ts'
import { DEMO_CATALOG, seed, seedReal } from '../initialState.ts'
import { firmFor } from '../firmAndCoordinator.ts'
import { getState, replaceState, set } from '../state.ts'
import { toast } from '../showNotices.ts'
import { holdChanges, makeOwedChanges } from '../site/changeSite.ts'
import { restore } from './restoreDocument.ts'
import { entryOf } from '../site/catalogEntry.ts'
import { followFolder } from '../pieces/rereadFolder.ts'
import { loadNumber, nextLoadNumber } from '../site/loadNumber.ts'
import { mendOldDocument } from '../older/mendOldDocuments.ts'
import { startRound } from '../worksheets/dailyWorksheets.ts'

/** The load that is under way, and its end. */
let loading: { id: string; ended: Promise<void> } | null = null
/** Another one each time that a site is shown. It is outdated once the main part has changed the site's document. */
let shown = { outdated: false }

interface LoadOptions {
  /** Begins the site again: its stored document is deleted. */
  reset?: boolean
}

/** Shows a site of the catalogue, or the open one anew. Everything of the open one is saved first. */
export async function loadSite(id: string, options: LoadOptions = {}): Promise<void> {
  const mine = nextLoadNumber()
  const work = holdChanges(id, () => load(id, options, mine))
  const underWay = { id, ended: work.catch(() => {}) }
  loading = underWay
  try {
    await work
  } catch (error) {
    // Nobody waits any more for a site that the user has turned away from.
    if (loadNumber === mine) throw error
  } finally {
    if (loading === underWay) {
      loading = null
      // Also for a site that has stayed open: its work was dropped when the load began.
      resumeModelWork()
    }
  }
}

/** The user would rather stay on the open site. */
export function cancelLoad(): void {
  if (loading && loading.id !== getState().site.id) nextLoadNumber()
}

/** The open site has to be loaded anew before anybody can work on it. */
export function isOutdated(): boolean {
  return shown.outdated
}

async function load(id: string, options: LoadOptions, mine: number): Promise<void> {
  modelQueue.clear()
  await saveOpenSite()
  let saved = await bridge().loadState(id)
  if (loadNumber !== mine) return
  if (options.reset && (saved === null || isCurrentState(saved))) {
    await deleteDocument(id)
    saved = null
    if (loadNumber !== mine) return
  }
  // The user went on working while the new site was read.
  while (hasUnsavedChanges()) {
    await saveOpenSite()
    if (loadNumber !== mine) return
  }
  show(id, saved)
  makeOwedChanges(id)
  if (getState().frozen) {
    followNoMail()
    tellFrozen()
  } else followOutside()
}

/** The main part would refuse a late save of what it deletes, so the open site stands still meanwhile. */
async function deleteDocument(id: string): Promise<void> {
  await standStill(id, async () => {
    const deleted = await bridge().deleteState(id)
    if (!deleted && bridge().native) refuse('state_save_failed')
    return true
  })
}

/** The sites of which the main part is changing what is stored. */
const changing = new Set<string>()

/**
 * Lets the main part change what is stored of a site. While it is open, also if it is opened meanwhile, nothing of it is
 * written or saved until it is loaded again, or until `work` has changed nothing and answers false.
 */
export async function standStill(id: string, work: () => Promise<boolean>): Promise<void> {
  const isOpen = () => getState().site.id === id
  changing.add(id)
  if (isOpen()) set((state) => void (state.frozen ??= 'changing'), false)
  await holdChanges(id, async () => {
    let changed = false
    try {
      changed = await work()
    } finally {
      changing.delete(id)
      if (isOpen() && changed) shown.outdated = true
      else if (isOpen()) set((state) => void (state.frozen = state.frozen === 'changing' ? null : state.frozen), false)
    }
  })
}

/** Takes up again what the open site has missed while it stood still. */
export function catchUp(): void {
  if (getState().frozen) return
  followFolder()
  resumeModelWork()
}

function show(id: string, saved: SiteState | null): void {
  const before = getState()
  const { catalog } = before
  // The linked folder comes from the site's own document.
  const settings = { ...before.settings, localFolder: null }
  const entry = catalog.find((site) => site.id === id) ?? DEMO_CATALOG
  const demo = id === DEMO_SITE_ID
  const base = demo ? { ...seed(), settings } : seedReal(entry, settings)
  const restored = restore(base, saved, demo)
  if (!demo) restored.firm = firmFor(entry, settings)
  mendOldDocument(restored)
  shown = { outdated: false }
  replaceState({
    ...restored,
    frozen: restored.frozen ?? (entry.archivedAt ? 'archived' : changing.has(id) ? 'changing' : null),
    catalog,
    microsoftAccount: before.microsoftAccount,
    firstIssued: before.firstIssued,
    reportDraft: draftOf(id, restored.reportDraft),
    ready: true,
  })
  remember('quillbeam:site', id)
}

export function tellFrozen(): void {
  const { frozen } = getState()
  if (frozen) toast(t('store.frozen.title'), t(`store.frozen.${frozen}`))
}

/** Keeps step with what happens outside: the site's mail, its folder, the day. */
function followOutside(): void {
  reopenInterruptedReminders()
  const state = getState()
  const entry = entryOf(state)
  const real = state.mode === 'real' && !entry?.tutorial
  if (real) startRoundLater()
  if (state.mode === 'real') void bridge().stopWatching()
  if (real) void followMail()
  else followNoMail()
  followFolder()
}

/** A round reads through all the texts of the site, which is drawn and can be used first. */
function startRoundLater(): void {
  const asked = loadNumber
  setTimeout(() => {
    if (loadNumber === asked) startRound()
  }, 300)
}
