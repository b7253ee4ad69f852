/*
 * Derives the firm and its single member, the coordinator, from the settings. Tutorial and real
 * sites share the same construction, the tutorial merely overriding the two names first. Names
 * still equal to their placeholder are treated as missing, and each use then picks its own
 * fallback.
 */
import type { CatalogEntry } from '../../bridge/bridgeRecords.ts'
import { DOSSIER } from '../../core/demo/demoDossier.ts'
import type { Firm, Language } from '../../core/siteRecords.ts'
import type { Settings } from '../../core/settings.ts'
import { DEFAULT_SETTINGS } from '../../core/defaultSettings.ts'
import { TUTORIAL_PEOPLE } from '../../core/demo/tutorialMeeting.ts'
import { translator } from '../../locales/text.ts'
import { documentLanguage, t } from './interfaceLanguage.ts'

/** They stand in the settings until the user gives their own. */
export const DEFAULT_FIRM_NAME = DEFAULT_SETTINGS.firmName
export const DEFAULT_COORDINATOR_NAME = DEFAULT_SETTINGS.coordinatorName

/** The practice of a real site, built anew from the settings at every load; a tutorial site has a made-up one. */
export function firmFor(entry: Pick<CatalogEntry, 'tutorial'>, settings: Settings): Firm {
  // The spread keeps the user's other settings for a tutorial, the coordinator's title among them.
  if (!entry.tutorial) return firmOf(settings)
  const coordinatorName = `${TUTORIAL_PEOPLE.coordinator} Exemple`
  return firmOf({ ...settings, firmName: 'Cabinet Exemple (fictif)', coordinatorName })
}

function firmOf(settings: Settings): Firm {
  const name = definedName(settings.firmName, DEFAULT_FIRM_NAME) || t('store.defaultFirmName')
  // Unlike the firm's name, this one may stay empty; the initials are then taken from the title.
  const coordinator = definedName(settings.coordinatorName, DEFAULT_COORDINATOR_NAME)
  // The title follows the language of the documents, which is passed on explicitly.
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
  // Only the given name is trimmed, so the placeholder must be passed without outer blanks.
  const given = name.trim()
  return given === placeholder ? '' : given
}

export function coordinatorTitle(settings: Pick<Settings, 'coordinatorTitle'>, language: Language): string {
  return settings.coordinatorTitle.trim() || translator(language)('labels.coordinatorTitle')
}

export function initials(name: string): string {
  // Outer blanks yield empty words that add no letter: '  bureau chantier équipe ' gives '', B, C,
  // É and '', cut to BC. An empty name leaves nothing and becomes OP.
  const letters = name.split(/\s+/).map((word) => word.charAt(0).toUpperCase())
  return letters.join('').slice(0, 2) || 'OP'
}
