// The dossier of the demonstration site, on its fixed day. It is shared and never written to: take a structured copy.

import { deriveRegister } from '../register/register.ts'
import type { SiteState } from '../siteState.ts'
import { DEMO_ACTIONS } from './demoActions.ts'
import { DEMO_ACTIVITY } from './demoActivity.ts'
import { DEMO_EMAILS, DEMO_MEETINGS } from './demoMailbox.ts'
import { DEMO_FIRM, DEMO_STAKEHOLDERS } from './demoPeople.ts'
import { demoPieces } from './demoPieces.ts'
import { demoReports } from './demoReports.ts'
import { DEMO_SITE, DEMO_SITES } from './demoSites.ts'
import { type DemoWorksheets, demoWorksheets } from './demoWorksheets.ts'

type DemoDossier = Pick<
  SiteState,
  | 'today'
  | 'firm'
  | 'sites'
  | 'site'
  | 'stakeholders'
  | 'actions'
  | 'reports'
  | 'emails'
  | 'teams'
  | 'pieces'
  | 'activity'
>

const TODAY = '2026-07-15'
const register = deriveRegister(DEMO_ACTIONS, TODAY)
const reports = demoReports(register)

export const DOSSIER: DemoDossier = {
  today: TODAY,
  firm: DEMO_FIRM,
  sites: DEMO_SITES,
  site: DEMO_SITE,
  stakeholders: DEMO_STAKEHOLDERS,
  actions: DEMO_ACTIONS,
  reports,
  emails: DEMO_EMAILS,
  teams: DEMO_MEETINGS,
  pieces: demoPieces(register, reports, DEMO_EMAILS, DEMO_MEETINGS),
  activity: DEMO_ACTIVITY,
}

let worksheets: DemoWorksheets | undefined
const written = (): DemoWorksheets =>
  (worksheets ??= demoWorksheets({ ...DOSSIER, language: 'fr', register, processed: new Set() }))

/** The worksheets that the agent's scene hands over. Written when first read, so that no start waits for them. */
export const WORKSHEETS: DemoWorksheets = {
  get prepare() {
    return written().prepare
  },
  get reminders() {
    return written().reminders
  },
}
