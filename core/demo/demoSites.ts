// The three sites of the demonstration's practice. The dossier is that of the first.

import type { SiteRecord } from '../siteRecords.ts'
import { DEMO_SITE_ID } from '../settings.ts'
import { COMPANIES } from './demoPeople.ts'

/**
 * Kept apart from the list below, which reuses this same object as its first entry, so an edit
 * here shows in both. The id comes from the settings because the dossier test compares the open
 * site's id with DEMO_SITE_ID. The client and designer come from COMPANIES, so a change made there
 * reaches the site too.
 */
export const DEMO_SITE: SiteRecord = {
  id: DEMO_SITE_ID,
  code: 'KPR',
  name: 'Résidence Kerprigent',
  commune: 'Saint-Évran (56)',
  description: '34 logements et deux commerces en pied d’immeuble, R+4 sur un niveau de sous-sol',
  client: COMPANIES.client,
  designer: COMPANIES.designer,
  phase: 'secondary-trades',
  progress: 62,
  meetingCadence: 'Tous les mardis à 9h00',
  coordinatorReferentId: 'helene-kerdraon',
  expectedDelivery: '2027-03-31',
}

/**
 * The dossier test expects the open site at index 0 of the dossier's sites. The other two entries
 * write out their client and designer as plain text.
 */
export const DEMO_SITES: SiteRecord[] = [
  DEMO_SITE,
  {
    id: 'gpg',
    code: 'GPG',
    name: 'Groupe scolaire du Pré-Guérin',
    commune: 'Lanvégan (56)',
    description: 'Extension de huit classes et restructuration de la cantine',
    client: 'Commune de Lanvégan',
    designer: 'Atelier des Marnes architectes',
    phase: 'structural-work',
    progress: 28,
    meetingCadence: 'Tous les jeudis à 14h00',
    coordinatorReferentId: 'bertrand-autret',
    expectedDelivery: '2027-08-20',
  },
  {
    id: 'hco',
    code: 'HCO',
    name: 'Halle des Corderies',
    commune: 'Port-Trévenn (29)',
    description: 'Reconversion d’une halle industrielle en bureaux et ateliers',
    client: 'Foncière des Corderies',
    designer: 'Studio Embrun architecture',
    phase: 'weathertight',
    progress: 45,
    meetingCadence: 'Tous les lundis à 11h00',
    coordinatorReferentId: 'ines-marchal',
    expectedDelivery: '2027-01-15',
  },
]
