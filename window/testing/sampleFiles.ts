import type { IndexedFile, RegisterRow, WorkbookList } from '../../core/intakeRecords.ts'

/** A letter of the site's folder as the indexer reads it. A test names only what matters to it. */
export function aFile(name: string, file: Partial<IndexedFile> = {}): IndexedFile {
  return {
    name,
    path: `/chantiers/Parc/${name}`,
    size: 2048,
    date: '2026-07-14T08:00:00',
    ext: /\.\w+$/.exec(name)?.[0] ?? '',
    kind: 'note',
    text: `Le texte de ${name}, assez long pour qu’un modèle y cherche des engagements.`,
    pages: 1,
    toRead: false,
    ...file,
  }
}

export function aScan(name: string, file: Partial<IndexedFile> = {}): IndexedFile {
  return aFile(name, { kind: 'photos', text: '', toRead: true, ...file })
}

export function aRow(description: string, row: Partial<RegisterRow> = {}): RegisterRow {
  return { ref: '', description, tradeCode: 'GO', owner: 'Rozec', deadline: '', status: 'open', ...row }
}

/** A workbook with one list of actions. */
export function aWorkbook(
  name: string,
  rows: RegisterRow[],
  { list, ...file }: Partial<IndexedFile> & { list?: Partial<WorkbookList> } = {},
): IndexedFile {
  const table = { sheet: 'Feuil1', headings: 'n° | action | entreprise', kind: 'actions' as const, rows, ...list }
  return aFile(name, { ...(rows.length > 0 && { lists: [table] }), ...file })
}
