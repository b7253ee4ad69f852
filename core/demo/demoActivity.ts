// The practice's latest events, newest first: four of the open site, one of each other site.

import type { ActivityEntry } from '../siteRecords.ts'
import { DEMO_SITE_ID } from '../settings.ts'
import { DEMO_EMAILS } from './demoMailbox.ts'
import { SAFETY_POINT } from './demoReports.ts'

/**
 * The order is kept by hand: the ids do not follow the dates, so a new event goes where its date
 * puts it. The companies in the first entry come from DEMO_EMAILS, but the 3 in its label is typed
 * in and must change with that list. The other figures repeat the dossier as well: 31 minutes is
 * the length of the online meeting, 16 the diffusionCount of the reports, and A-101 and A-115 both
 * carry closedInReport 17.
 */
export const DEMO_ACTIVITY: ActivityEntry[] = [
  {
    id: 'act-1',
    siteId: DEMO_SITE_ID,
    kind: 'email-commitments',
    date: '2026-07-13T17:42:00',
    label: '3 emails avec engagements dans la boîte du chantier',
    meta: `${DEMO_EMAILS.map((email) => email.company).join(' · ')} — à trier`,
  },
  {
    id: 'act-4',
    siteId: 'hco',
    kind: 'report-issued',
    date: '2026-07-13T17:10:00',
    label: 'CR HCO-011 diffusé',
    meta: '10 destinataires — réunion de chantier n°11',
  },
  {
    id: 'act-6',
    siteId: 'gpg',
    kind: 'report-issued',
    date: '2026-07-09T17:40:00',
    label: 'CR GPG-008 diffusé',
    meta: '10 destinataires — réunion de chantier n°8',
  },
  {
    id: 'act-2',
    siteId: DEMO_SITE_ID,
    kind: 'teams-report',
    date: '2026-07-09T11:00:00',
    label: 'CR KPR-018 généré depuis la réunion Teams',
    meta: `${SAFETY_POINT} — 31 min, diffusé à 16 destinataires`,
  },
  {
    id: 'act-3',
    siteId: DEMO_SITE_ID,
    kind: 'report-issued',
    date: '2026-07-07T18:20:00',
    label: 'CR KPR-017 diffusé',
    meta: '16 destinataires — réunion de chantier n°17',
  },
  {
    id: 'act-5',
    siteId: DEMO_SITE_ID,
    kind: 'action-closed',
    date: '2026-07-07T10:12:00',
    label: 'A-101 et A-115 soldées en séance',
    meta: 'garde-corps provisoires du R+3 · branchement de l’ascenseur',
  },
]
