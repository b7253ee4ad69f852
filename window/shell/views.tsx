import { memo } from 'react'
import { ConnectModelView } from '../connect/ConnectModel.tsx'
import { TutorialView } from '../demo/Tutorial.tsx'
import { ReportPrint } from '../reports/ReportPrint.tsx'
import { LiteracyView } from '../settings/Literacy.tsx'
import { SettingsView } from '../settings/Settings.tsx'
import { ArchiveView } from '../views/archive/ArchivedSite.tsx'
import { DossierView } from '../views/dossier/Dossier.tsx'
import { InboxView } from '../views/inbox/Inbox.tsx'
import { JournalView } from '../views/journal/Journal.tsx'
import { RegisterView } from '../views/register/Register.tsx'
import { ReportsView } from '../views/reports/Reports.tsx'

/**
 * The screens that the root shows. What each one receives is its own properties' type; the root fills them in. All come
 * with the window: a screen fetched at its first opening would show late, and not at all once a newer build took its place.
 */
export const views = {
  dossier: memo(DossierView),
  reports: memo(ReportsView),
  register: memo(RegisterView),
  inbox: memo(InboxView),
  journal: memo(JournalView),
  archive: memo(ArchiveView),
  settings: memo(SettingsView),
  literacy: memo(LiteracyView),
  tutorial: memo(TutorialView),
  connect: memo(ConnectModelView),
  reportPrint: memo(ReportPrint),
}
