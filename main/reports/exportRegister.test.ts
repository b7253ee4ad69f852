/*
 * Runs the export requests against a temporary home folder, an in-memory base and a save dialog
 * that answers with whatever chosen holds. The requests find the base, the sites, the window and
 * the shell in settings shared by the whole process, so these are installed before each test. The
 * engine and the window are reset afterwards and the folder is deleted. A test sets chosen before
 * it asks, and null means that the user cancelled.
 */
import {
  existsSync,
  mkdirSync,
  mkdtempSync,
  readFileSync,
  realpathSync,
  rmSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import type { RegisterExportRow } from '../../core/register/registerExport.ts'
import { largeSite } from '../../core/demo/largeSite.ts'
import type { Page, Shell } from '../../desktop/shell.ts'
import { readRegisterWorkbook, readXlsx } from '../../indexer/readers/workbookReader.ts'
import { Base, ENCRYPTION_REFUSED } from '../app/database.ts'
import { base, setEngine, setWindow } from '../app/engine.ts'
import { setShell } from '../app/runningShell.ts'
import { Sites } from '../app/sites.ts'
import { setMainLanguage } from '../app/lookUpText.ts'
import { exportRequests } from './exportRegister.ts'

let home: string
let sites: Sites
/** Where the user saves in the next dialogs. */
let chosen: string | null
let asked: { title?: string; path?: string; filters?: unknown }[]

beforeEach(() => {
  // On some systems, such as macOS, the temporary folder lies behind a link. Resolving it first
  // keeps the paths built here equal to the resolved ones.
  home = realpathSync(mkdtempSync(join(tmpdir(), 'quillbeam-exports-')))
  for (const folder of ['data', 'Parc/Comptes-rendus', 'Gare', 'Bureau'])
    mkdirSync(join(home, folder), { recursive: true })
  chosen = null
  asked = []
  // Notes what the dialog was asked, then answers with the value that chosen has at that moment.
  const save = async (options: (typeof asked)[0]) => (asked.push(options), chosen)
  setShell({
    locale: 'fr-FR',
    desk: { save, vault: { available: () => false } },
    folder: () => join(home, 'data'),
  } as unknown as Shell)
  // The sites and the engine must share this base, or what a test stores would not be found by the
  // requests.
  const opened = Base.open(':memory:', ENCRYPTION_REFUSED)
  sites = new Sites(opened, () => {})
  setEngine({ base: opened, sites })
  setWindow(() => ({ id: 1 }) as Page)
  setMainLanguage('fr')
})
afterEach(() => {
  base().close()
  setEngine(null)
  setWindow(() => null)
  rmSync(home, { recursive: true })
})

/**
 * The ampersand and the line break test how texts are written into the workbook. The second row
 * has no deadline, and zeros that must come out as "0" and not as blanks.
 */
const ROWS: RegisterExportRow[] = [
  {
    ref: 'A-104',
    description: 'Remettre le DOE & les plans',
    tradeCode: 'GO',
    owner: 'Moussa Diarra',
    deadline: '2026-07-10',
    status: 'open',
    openedInReport: 12,
    postponements: 1,
  },
  {
    ref: 'A-105',
    description: 'Trier\nla benne',
    tradeCode: 'TCE',
    owner: 'À affecter',
    status: 'closed',
    openedInReport: 0,
    postponements: 0,
  },
]

/** A site that was worked on, then archived, with one of its reports in its folder. */
function archivedSite(): { id: string; report: string; state: ReturnType<typeof largeSite> } {
  const { id } = sites.open(join(home, 'Parc'))
  // The state is built with the id that open has just given, since it is stored and looked up
  // under that id.
  const state = largeSite({ pieces: 12, length: 100, actions: 5, journal: 0 }, id)
  base().putDoc('state', id, id, state)
  sites.archive(id, true)
  const { id: report, reference } = state.reports[0]!
  // Only the first report gets a file. The second is left without one, for the tests of a missing
  // file and of a link.
  writeFileSync(join(home, 'Parc', 'Comptes-rendus', `${reference}.pdf`), 'the PDF')
  return { id, report, state }
}

test('the register is a workbook in the documents’ language, and reads back as it was', async () => {
  // Nothing is chosen yet, so the request returns null, but the dialog was opened and is the first
  // entry in asked.
  expect(await exportRequests.exportRegister(ROWS, 'KPR')).toBeNull()
  // The file name follows the documents' language and changes from "Registre" to "Register", while
  // the dialog's title stays in the language of the application.
  base().putDoc('settings', 'app', null, { documentLanguage: 'en' })
  chosen = join(home, 'Bureau', 'registre.xlsx')
  // A file that is already there must be replaced by the export.
  writeFileSync(chosen, 'the one of last week')
  expect(await exportRequests.exportRegister(ROWS, 'KPR')).toBe(chosen)
  expect(asked).toMatchObject([
    { title: 'Exporter le registre', path: 'Registre KPR.xlsx' },
    { title: 'Exporter le registre', path: 'Register KPR.xlsx', filters: [{ extensions: ['xlsx'] }] },
  ])

  const written = readFileSync(chosen)
  // The line break within "Trier la benne" has become a space, and the missing deadline an empty
  // cell.
  expect(readXlsx(written).rows).toEqual([
    ['No.', 'Action', 'Trade', 'Contractor', 'Deadline', 'Status', 'Opened in report', 'Postponed'],
    ['A-104', 'Remettre le DOE & les plans', 'GO', 'Moussa Diarra', '2026-07-10', 'Open', '12', '1'],
    ['A-105', 'Trier la benne', 'TCE', 'À affecter', '', 'Closed', '0', '0'],
  ])
  // The reader has to recognise its own export and turn the displayed "Open" and "Closed" back
  // into the status codes.
  expect(
    readRegisterWorkbook(written, { language: 'en', name: 'Register KPR', today: '2026-07-17' }).lists,
  ).toMatchObject([
    {
      isExport: true,
      rows: [
        { ref: 'A-104', tradeCode: 'GO', owner: 'Moussa Diarra', deadline: '2026-07-10', status: 'open' },
        { ref: 'A-105', deadline: '', status: 'closed' },
      ],
    },
  ])
})

test('an archived site hands out its register and its reports', async () => {
  const { id, report, state } = archivedSite()
  chosen = join(home, 'Bureau', 'registre.xlsx')
  expect(await exportRequests.exportArchivedRegister(id)).toBe(chosen)
  expect(
    readXlsx(readFileSync(chosen))
      .rows.slice(1)
      .map(([ref]) => ref),
  ).toEqual(state.actions.map(({ ref }) => ref))

  // The dialog answers with a new path here, so the report does not overwrite the register saved
  // above.
  chosen = join(home, 'Bureau', 'CR.pdf')
  expect(await exportRequests.exportArchivedReport(id, report)).toBe(chosen)
  expect(readFileSync(chosen, 'utf8')).toBe('the PDF')

  await expect(exportRequests.exportArchivedReport(id, 'cr-unknown')).rejects.toThrow('site_unknown')
  // The report is known to the site but its file is not in the folder, so the failure is that of
  // the file system.
  await expect(exportRequests.exportArchivedReport(id, state.reports[1]!.id)).rejects.toThrow('ENOENT')
  const { id: active } = sites.open(join(home, 'Gare'))
  // The refusal for an active site is thrown at once and not through a promise, hence the function
  // given to expect.
  expect(() => exportRequests.exportArchivedRegister(active)).toThrow('site_unknown')
})

test('a report that is a link out of the site’s folder stays where it is', async () => {
  const { id, state } = archivedSite()
  const { id: report, reference } = state.reports[1]!
  writeFileSync(join(home, 'Bureau', 'contrat.pdf'), 'private')
  // The link's own path lies within the site's folder and only its target lies outside, so
  // comparing the path as written would not be enough to refuse it.
  symlinkSync(join(home, 'Bureau', 'contrat.pdf'), join(home, 'Parc', 'Comptes-rendus', `${reference}.pdf`))
  await expect(exportRequests.exportArchivedReport(id, report)).rejects.toThrow('chemin_non_autorise')
})

// An archived register may go only where no site and no application data live, here Bureau. A
// register of an active site may also go into the folder of an active site, Gare, but not into
// that of the archived one.
test.each([
  // place, register of an active site, register of an archived one
  ['data', false, false],
  ['Parc', false, false],
  ['Gare', true, false],
  ['Bureau', true, true],
])('saving into %s: active site %s, archived site %s', async (place, active, archived) => {
  const { id } = archivedSite()
  sites.open(join(home, 'Gare'))
  chosen = join(home, place, 'registre.xlsx')
  const refused = 'archive_export_outside_dossier'
  // The async wrapper around the archived export turns a refusal thrown at once into a rejection,
  // so both requests can be awaited alike.
  for (const [ask, allowed] of [
    [() => exportRequests.exportRegister(ROWS, 'KPR'), active],
    [async () => exportRequests.exportArchivedRegister(id), archived],
  ] as const) {
    // Clears what the pass before may have saved, so that the check for the file speaks of this
    // request alone.
    rmSync(chosen, { force: true })
    if (allowed) await ask()
    else await expect(ask()).rejects.toThrow(refused)
    // A refusal must also leave no file behind.
    expect(existsSync(chosen)).toBe(allowed)
  }
})
