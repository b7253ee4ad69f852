import { lazy, memo } from 'react'
import { DossierView } from '../views/dossier/Dossier.tsx'
import { InboxView } from '../views/inbox/Inbox.tsx'
import { JournalView } from '../views/journal/Journal.tsx'
import { RegisterView } from '../views/register/Register.tsx'
import { ReportsView } from '../views/reports/Reports.tsx'

/**
 * The screens that the root shows. What each one receives is its own properties' type; the root fills them in. Those of a
 * day's work come with the window: a screen that is fetched when it is first opened takes 300 ms to show, by design of
 * the library that draws it.
 */
export const views = {
  dossier: memo(DossierView),
  reports: memo(ReportsView),
  register: memo(RegisterView),
  inbox: memo(InboxView),
  journal: memo(JournalView),
  archive: lazy(async () => ({ default: (await import('../views/archive/ArchivedSite.tsx')).ArchiveView })),
  settings: lazy(async () => ({ default: (await import('../settings/Settings.tsx')).SettingsView })),
  literacy: lazy(async () => ({ default: (await import('../settings/Literacy.tsx')).LiteracyView })),
  tutorial: lazy(async () => ({ default: (await import('../demo/Tutorial.tsx')).TutorialView })),
  connect: lazy(async () => ({ default: (await import('../connect/ConnectModel.tsx')).ConnectModelView })),
  reportPrint: lazy(async () => ({ default: (await import('../reports/ReportPrint.tsx')).ReportPrint })),
}
