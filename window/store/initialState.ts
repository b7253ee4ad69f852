import type { CatalogEntry } from '../../bridge/bridgeRecords.ts'
import { DOSSIER } from '../../core/demo/demoDossier.ts'
import type { Firm, Language, SiteRecord } from '../../core/siteRecords.ts'
import { DEMO_SITE_ID, type Settings } from '../../core/settings.ts'
import { DEFAULT_SETTINGS } from '../../core/defaultSettings.ts'
import { TUTORIAL_DATE, TUTORIAL_PEOPLE } from '../../core/demo/tutorialMeeting.ts'
import { translator } from '../../locales/text.ts'
import { localToday } from './interfaceDates.ts'
import type { DeskSettings, DeskState } from './deskState.ts'
import { documentLanguage, t } from './interfaceLanguage.ts'
import { remembered } from './remembered.ts'

// The state that a site starts from, before its document is read.

export const DEMO_CATALOG: CatalogEntry = {
  id: DEMO_SITE_ID,
  code: DOSSIER.site.code,
  name: DOSSIER.site.name,
  dir: null,
  createdAt: DOSSIER.today,
  demo: true,
}

export const DEFAULT_FIRM_NAME = DEFAULT_SETTINGS.firmName
export const DEFAULT_COORDINATOR_NAME = DEFAULT_SETTINGS.coordinatorName

export function defaultSettings(): DeskSettings {
  return { ...DEFAULT_SETTINGS, localFolder: null }
}

/** The demonstration site. */
export function seed(): DeskState {
  return { ...emptyState(defaultSettings()), ...structuredClone(DOSSIER), mode: 'demo' }
}

/** A real or a tutorial site. */
export function seedReal(entry: CatalogEntry, settings: DeskSettings): DeskState {
  const site = siteRecord(entry)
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

/** The practice of a real site, built anew from the settings at every load; a tutorial site has a made-up one. */
export function firmFor(entry: Pick<CatalogEntry, 'tutorial'>, settings: Settings): Firm {
  if (!entry.tutorial) return firmOf(settings)
  const coordinatorName = `${TUTORIAL_PEOPLE.coordinator} Exemple`
  return firmOf({ ...settings, firmName: 'Cabinet Exemple (fictif)', coordinatorName })
}

function firmOf(settings: Settings): Firm {
  const name = definedName(settings.firmName, DEFAULT_FIRM_NAME) || t('store.defaultFirmName')
  const coordinator = definedName(settings.coordinatorName, DEFAULT_COORDINATOR_NAME)
  const title = coordinatorTitle(settings, documentLanguage(settings))
  return {
    id: 'cabinet-local',
    branding: { name, accent: DOSSIER.firm.branding.accent, footerLine: name, whiteLabel: false },
    members: [
      {
        id: 'opc',
        name: coordinator,
        role: title,
        initials: initials(coordinator || title),
        accessRole: 'owner',
      },
    ],
  }
}

/** The name, or '' while it still is its placeholder. */
export function definedName(name: string, placeholder: string): string {
  const given = name.trim()
  return given === placeholder ? '' : given
}

export function coordinatorTitle(settings: Pick<Settings, 'coordinatorTitle'>, language: Language): string {
  return settings.coordinatorTitle.trim() || translator(language)('labels.coordinatorTitle')
}

export function initials(name: string): string {
  const letters = name.split(/\s+/).map((word) => word.charAt(0).toUpperCase())
  return letters.join('').slice(0, 2) || 'OP'
}
