import { lazy, memo } from 'react'
import { DossierView } from '../views/dossier/Dossier.tsx'
import { ReportsView } from '../views/reports/Reports.tsx'

/**
 * The screens that the root shows. What each one receives is its own properties' type; the root fills them in. The two
 * that stay mounted come with the window, the others when they are first opened.
 */
export const views = {
  dossier: memo(DossierView),
  reports: memo(ReportsView),
  register: lazy(async () => ({ default: (await import('../views/register/Register.tsx')).RegisterView })),
  inbox: lazy(async () => ({ default: (await import('../views/inbox/Inbox.tsx')).InboxView })),
  journal: lazy(async () => ({ default: (await import('../views/journal/Journal.tsx')).JournalView })),
  archive: lazy(async () => ({ default: (await import('../views/archive/ArchivedSite.tsx')).ArchiveView })),
  settings: lazy(async () => ({ default: (await import('../settings/Settings.tsx')).SettingsView })),
  literacy: lazy(async () => ({ default: (await import('../settings/Literacy.tsx')).LiteracyView })),
  tutorial: lazy(async () => ({ default: (await import('../demo/Tutorial.tsx')).TutorialView })),
  connect: lazy(async () => ({ default: (await import('../connect/ConnectModel.tsx')).ConnectModelView })),
  reportPrint: lazy(async () => ({ default: (await import('../reports/ReportPrint.tsx')).ReportPrint })),
}
