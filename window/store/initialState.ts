/*
 * Builds the full starting state of a site in one of two ways: the demonstration from a copy of
 * the ready-made dossier, a catalogued site from its entry and the user's settings. Both are laid
 * over the same empty base, whose return type leaves out the day, firm, sites, site and mode, so
 * each builder has to supply those itself.
 */
import type { CatalogEntry } from '../../bridge/bridgeRecords.ts'
import { DOSSIER } from '../../core/demo/demoDossier.ts'
import type { SiteRecord } from '../../core/siteRecords.ts'
import { DEMO_SITE_ID } from '../../core/settings.ts'
import { DEFAULT_SETTINGS } from '../../core/defaultSettings.ts'
import { TUTORIAL_DATE } from '../../core/demo/tutorialMeeting.ts'
import { localToday } from './interfaceDates.ts'
import type { DeskSettings, DeskState } from './deskState.ts'
import { remembered } from './remembered.ts'
import { firmFor } from './firmAndCoordinator.ts'

// The state that a site starts from, before its document is read.

export const DEMO_CATALOG: CatalogEntry = {
  id: DEMO_SITE_ID,
  code: DOSSIER.site.code,
  name: DOSSIER.site.name,
  dir: null,
  createdAt: DOSSIER.today,
  demo: true,
}

export function defaultSettings(): DeskSettings {
  return { ...DEFAULT_SETTINGS, localFolder: null }
}

/** The demonstration site. */
export function seed(): DeskState {
  // Later spreads win, so the dossier's content replaces the empty lists. The clone keeps changes
  // to the state from reaching the shared `DOSSIER` constant.
  return { ...emptyState(defaultSettings()), ...structuredClone(DOSSIER), mode: 'demo' }
}

/** A real or a tutorial site. */
export function seedReal(entry: CatalogEntry, settings: DeskSettings): DeskState {
  const site = siteRecord(entry)
  // `sites` and `site` hold the same record object, and `ready` overrides the false of the base.
  return {
    ...emptyState(settings),
    today: entry.tutorial ? TUTORIAL_DATE : localToday(),
    firm: firmFor(entry, settings),
    sites: [site],
    site,
    mode: 'real',
    ready: true,
  }
}

function emptyState(settings: DeskSettings): Omit<DeskState, 'today' | 'firm' | 'sites' | 'site' | 'mode'> {
  // `seq` numbers the journal: at 1, the first line gets the id "j-1" and leaves 2 for the next.
  return {
    stakeholders: [],
    actions: [],
    reports: [],
    emails: [],
    teams: [],
    pieces: [],
    worksheets: [],
    activity: [],
    journal: [],
    commitmentsProcessed: [],
    kindPending: [],
    reminded: [],
    seq: 1,
    lastRound: null,
    lastIndexing: null,
    reportDraft: null,
    folderLists: [],
    settings,
    toasts: [],
    catalog: [DEMO_CATALOG],
    indexing: null,
    folderLost: false,
    rewrites: {},
    protected: [],
    ready: false,
    frozen: null,
    microsoftAccount: null,
    filedReports: [],
    modelDeclined: remembered('quillbeam:model-declined') === '1',
    firstIssued: null,
  }
}

/**
 * Takes only the id, code and name from the catalogue; the rest are neutral starting values.
 */
function siteRecord({ id, code, name }: CatalogEntry): SiteRecord {
  return {
    id,
    code,
    name,
    commune: '',
    description: '',
    client: '',
    designer: '',
    phase: 'structural-work',
    progress: 0,
    meetingCadence: '',
    coordinatorReferentId: 'opc',
    expectedDelivery: '',
  }
}
