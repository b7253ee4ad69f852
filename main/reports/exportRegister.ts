import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import type { Handlers } from '../../bridge/operations.ts'
import type { CatalogEntry, RegisterExportRow } from '../../bridge/bridgeRecords.ts'
import { refuse } from '../../core/failureCodes.ts'
import { REPORTS_FOLDER } from '../../core/siteFolderNames.ts'
import type { ActionEntry, Language } from '../../core/siteRecords.ts'
import { delaysOf } from '../../core/register/postponedActions.ts'
import type { Page } from '../../desktop/shell.ts'
import { base, catalog, getWin } from '../app/engine.ts'
import { replaceFile } from '../app/replaceFile.ts'
import { requireExportDestination, requireMutableDestination } from '../app/allowedPaths.ts'
import { fileNameOn } from '../app/safeFileName.ts'
import { shell } from '../app/runningShell.ts'
import { isWithin, canonical } from '../app/realPaths.ts'
import { documentLanguage } from '../app/storedSettings.ts'
import { tm } from '../app/lookUpText.ts'
import { storedActions, storedReport } from './storedReports.ts'

// What leaves a site as a file of the user's choosing: its register as a workbook, and the reports of an archived site.

export const exportRequests = {
  exportRegister: (rows, name) => exportRows(rows, name),

  exportArchivedRegister(id) {
    const { code } = archivedSite(id)
    return exportRows(storedActions(base(), id).map(exportRow), code, true)
  },

  async exportArchivedReport(id, reportId) {
    const { dir } = archivedSite(id)
    const report = storedReport(base(), id, reportId)
    const parent = getWin()
    if (!dir || !report || !parent) refuse('site_unknown')
    const name = `${fileNameOn(report.reference)}.pdf`
    const source = canonical(join(dir, REPORTS_FOLDER, name))
    if (!isWithin(source, canonical(dir))) refuse('chemin_non_autorise')

    const path = await askWhereToSave(parent, { path: name, filter: 'PDF', extension: 'pdf' })
    if (!path) return null
    requireExportDestination(path)
    await replaceFile(path, await readFile(source))
    return path
  },
} satisfies Partial<Handlers>

/** Writes the register where the user wants it. Null when no place was chosen. */
export async function exportRows(rows: RegisterExportRow[], name: string, archived = false): Promise<string | null> {
  const parent = getWin()
  if (!parent) return null
  const language = documentLanguage()
  const path = await askWhereToSave(parent, {
    title: tm('main.dialog.exportRegisterTitle'),
    path: fileNameOn(tm('main.dialog.exportRegisterFile', { name, lng: language })),
    filter: tm('main.dialog.excelFilter'),
    extension: 'xlsx',
  })
  if (!path) return null
  if (archived) requireExportDestination(path)
  else requireMutableDestination(path)
  await replaceFile(path, await registerWorkbook(rows, language))
  return path
}

interface Proposal {
  title?: string
  path: string
  filter: string
  extension: string
}

function askWhereToSave(parent: Page, { title, path, filter, extension }: Proposal): Promise<string | null> {
  const filters = [{ name: filter, extensions: [extension] }]
  return shell().desk.save({ parent, path, filters, ...(title && { title }) })
}

async function registerWorkbook(rows: RegisterExportRow[], lng: Language): Promise<Uint8Array> {
  const { writeWorkbook } = await import('../../indexer/writeWorkbook.ts')
  return writeWorkbook({
    sheet: tm('main.export.sheet', { lng }),
    columns: [
      { header: tm('main.export.ref', { lng }), width: 9 },
      { header: tm('main.export.description', { lng }), width: 60 },
      { header: tm('main.export.trade', { lng }), width: 7 },
      { header: tm('main.export.owner', { lng }), width: 28 },
      { header: tm('main.export.deadline', { lng }), width: 12 },
      { header: tm('main.export.status', { lng }), width: 10 },
      { header: tm('main.export.openedInReport', { lng }), width: 13 },
      { header: tm('main.export.postponements', { lng }), width: 8 },
    ],
    rows: rows.map((row) => [
      row.ref,
      // A row is one line high, and would hide the others.
      row.description.replace(/\s*\n\s*/g, ' '),
      row.tradeCode,
      row.owner,
      row.deadline,
      tm(row.status === 'closed' ? 'labels.actionStatus.closed' : 'labels.actionStatus.open', { lng }),
      row.openedInReport,
      row.postponements,
    ]),
  })
}

function archivedSite(id: string): CatalogEntry {
  const site = catalog().find((entry) => entry.id === id)
  if (!site?.archivedAt || !base().hasDoc('state', id)) refuse('site_unknown')
  return site
}

function exportRow(action: ActionEntry): RegisterExportRow {
  return { ...action, postponements: delaysOf(action).length }
}
