import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import type { Handlers } from '../../bridge/operations.ts'
import type { CatalogEntry } from '../../bridge/bridgeRecords.ts'
import { refuse } from '../../core/failureCodes.ts'
import { REPORTS_FOLDER } from '../../core/siteFolderNames.ts'
import type { Language } from '../../core/siteRecords.ts'
import { exportRow, type RegisterExportRow } from '../../core/register/registerExport.ts'
import type { Page } from '../../desktop/shell.ts'
import { base, catalog, getWin } from '../app/engine.ts'
import { replaceFile } from '../app/replaceFile.ts'
import { requireExportDestination, requireMutableDestination } from '../app/allowedPaths.ts'
import { folderAnswers } from '../app/lookAtFolder.ts'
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
    await folderAnswers(dir)
    const name = `${fileNameOn(report.reference)}.pdf`
    const source = canonical(join(dir, REPORTS_FOLDER, name))
    if (!isWithin(source, canonical(dir))) refuse('chemin_non_autorise')

    const path = await askWhereToSave(parent, { path: name, filter: 'PDF', extension: 'pdf' })
    if (!path) return null
    await requireExportDestination(path)
    await replaceFile(path, await readFile(source))
    return path
  },
} satisfies Partial<Handlers>

/** Writes the register where the user wants it. Null when no place was chosen. */
async function exportRows(rows: RegisterExportRow[], name: string, archived = false): Promise<string | null> {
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
  await (archived ? requireExportDestination(path) : requireMutableDestination(path))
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

/** The columns of the workbook, from left to right: the key of its heading, and its width. */
const COLUMNS = {
  ref: ['main.export.ref', 9],
  description: ['main.export.description', 60],
  tradeCode: ['main.export.trade', 7],
  owner: ['main.export.owner', 28],
  deadline: ['main.export.deadline', 12],
  status: ['main.export.status', 10],
  openedInReport: ['main.export.openedInReport', 13],
  postponements: ['main.export.postponements', 8],
} as const satisfies Record<keyof RegisterExportRow, readonly [heading: string, width: number]>

async function registerWorkbook(rows: RegisterExportRow[], lng: Language): Promise<Uint8Array> {
  const { writeWorkbook } = await import('../../indexer/writeWorkbook.ts')
  const fields = Object.keys(COLUMNS) as (keyof RegisterExportRow)[]
  return writeWorkbook({
    sheet: tm('main.export.sheet', { lng }),
    columns: Object.values(COLUMNS).map(([heading, width]) => ({ header: tm(heading, { lng }), width })),
    rows: rows.map((row) => {
      const shown = {
        ...row,
        // A row is one line high, and would hide the others.
        description: row.description.replace(/\s*\n\s*/g, ' '),
        status: tm(row.status === 'closed' ? 'labels.actionStatus.closed' : 'labels.actionStatus.open', { lng }),
      }
      return fields.map((field) => shown[field])
    }),
  })
}

function archivedSite(id: string): CatalogEntry {
  const site = catalog().find((entry) => entry.id === id)
  if (!site?.archivedAt || !base().hasDoc('state', id)) refuse('site_unknown')
  return site
}
