import { memo } from 'react'
import { ReportPrint } from '../reports/ReportPdf.tsx'
import { ArchiveView } from '../views/archive/ArchivedSite.tsx'
import { DossierView } from '../views/dossier/Dossier.tsx'
import { InboxView } from '../views/inbox/Inbox.tsx'
import { JournalView } from '../views/journal/Journal.tsx'
import { RegisterView } from '../views/register/Register.tsx'
import { ReportsView } from '../views/reports/Reports.tsx'
import { loadWhenOpened } from './loadWhenOpened.tsx'

/**
 * The screens that the root shows. What each one receives is its own properties' type; the root fills them in. Those of
 * every day come with the window, the others when they are first opened.
 */
export const views = {
  dossier: memo(DossierView),
  reports: memo(ReportsView),
  register: memo(RegisterView),
  inbox: memo(InboxView),
  journal: memo(JournalView),
  archive: memo(ArchiveView),
  settings: loadWhenOpened(async () => (await import('../settings/Settings.tsx')).SettingsView),
  literacy: loadWhenOpened(async () => (await import('../settings/ModelMistakesPage.tsx')).LiteracyView),
  tutorial: loadWhenOpened(async () => (await import('../demo/Tutorial.tsx')).TutorialView),
  connect: loadWhenOpened(async () => (await import('../connect/ConnectModel.tsx')).ConnectModelView),
  reportPdf: memo(ReportPrint),
}
