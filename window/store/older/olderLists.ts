import type { ActionEntry, Piece } from '../../../core/siteRecords.ts'
import { type KnownList, LIST_ID, type ListFile, type ListLine, type SiteState } from '../../../core/siteState.ts'
import { continuedLines } from '../../../core/register/continuedLines.ts'
import { compareFiles } from '../../../core/workbook/following/comparedNames.ts'
import { countWords } from '../../../core/workbook/following/copyNames.ts'

/** What earlier versions stored of workbooks, each in its own way. */
interface OlderLists {
  folderLists?: OlderList[]
  /** Each action had its line, and the user's answers stood by themselves. */
  listAnswers?: { list: string; isRegister: boolean }[]
  registerDecisions?: { path: string; answer: 'imported' | 'dismissed' }[]
}

type OlderList = Omit<KnownList, 'lines'> & { lines: OlderListLine[] }

/** It told in which of the list's files it stood last. */
type OlderListLine = ListLine & { savedAt?: string }

/** Whether an earlier version has put a document's lists together, by other rules than ours. */
export function hasOlderLists({ folderLists }: OlderLists): boolean {
  return !folderLists || folderLists.some(({ id }) => !id.startsWith('l-0'))
}

/**
 * A document of an earlier version keeps what the user has said of the folder's lists. The lists themselves are read anew, and
 * the actions find their lines there.
 */
export function olderLists(saved: SiteState): Pick<SiteState, 'folderLists' | 'actions' | 'pieces' | 'lastIndexing'> {
  const { folderLists = [], listAnswers = [], registerDecisions = [] } = saved as OlderLists
  const common = { headings: '', kind: 'actions' as const, lines: [], answered: true as const, fresh: true as const }
  const dismissed = registerDecisions.filter(({ answer }) => answer === 'dismissed')
  const told = [
    ...dismissed.map(({ path }) => ({ ...common, files: [{ path, sheet: '', savedAt: '' }], isIn: false })),
    ...listAnswers.map(({ list, isRegister }) => ({ ...common, headings: list, files: [], isIn: isRegister })),
  ]
  const lines = new Map(
    folderLists.flatMap((list) =>
      list.isExport ? [] : list.lines.flatMap((line) => (line.action ? [[line.action, { list, line }]] : [])),
    ),
  )
  // The first versions noted nothing of where an action came from.
  const isNoted = folderLists.length > 0 || saved.actions.some(({ fromRow }) => fromRow)
  return {
    folderLists:
      folderLists.length > 0
        ? toldLists(folderLists)
        : told.map((list, at) => ({ ...list, id: `${LIST_ID}${at + 1}` })),
    actions: saved.actions.map((action) => {
      const from = lines.get(action.ref)
      if (from) return { ...action, ...olderLine(action, from.list.files, from.line) }
      const { ref, description, owner, source, openedInReport, openedAfterReport } = action
      const isImported = source === 'meeting' && openedInReport === 0 && !openedAfterReport
      return isNoted || !isImported ? action : { ...action, fromRow: { path: '', ref, description, owner } }
    }),
    pieces: withUnreadWorkbooks(saved.pieces),
    lastIndexing: null,
  }
}

/** The line that an action came of. Earlier versions took some for others: then only its first words tell, if any do. */
function olderLine(action: ActionEntry, files: readonly ListFile[], line: OlderListLine): Pick<ActionEntry, 'fromRow'> {
  const { taken, savedAt } = line
  const path = (files.findLast((file) => file.savedAt === savedAt) ?? files.at(-1))?.path ?? ''
  const sheets = files.flatMap((file) => (file.path === path ? file.sheet : []))
  const first = { ref: '', description: (taken ?? action).description, owner: (taken ?? action).owner }
  const isItsLine = continuedLines([line], [first], { anyFirm: true })[0] === 0
  if (!isItsLine) return taken ? { fromRow: { path, sheets, ...first } } : {}
  const { ref, description, owner, place } = line
  return { fromRow: { path, sheets, ref, description, owner, ...(place && { place }) } }
}

/**
 * What is known of the lists but for their lines: what the user has said of them, and which files that are called otherwise
 * were taken for one. Of these the one with the fewest words speaks for the list; the others are copies until the user says
 * more.
 */
function toldLists(lists: readonly OlderList[]): KnownList[] {
  const told: KnownList[] = []
  for (const { files, headings, kind, isIn, removed, isExport, answered, convention } of lists) {
    const paths = [...new Set(files.map(({ path }) => path))]
    const [first, ...others] = paths.toSorted((one, other) => countWords(one) - countWords(other))
    const renamed = others.filter((path) => compareFiles(path, first!) === 'other')
    if (!first || isExport || !(answered || renamed.length > 0)) continue
    const common = { headings, kind, lines: [], fresh: true as const }
    // Earlier versions took the sheets of several places for one list.
    for (const sheet of new Set(files.flatMap((file) => (file.path === first ? file.sheet : [])))) {
      const id = `${LIST_ID}${told.length + 1}`
      told.push({
        ...{ ...common, id, files: [{ path: first, sheet, savedAt: '' }], isIn },
        ...(answered && { answered }),
        ...(convention && { convention }),
        ...(removed && !told.some((list) => list.removed === removed) && { removed }),
      })
      for (const path of renamed) {
        const copy = `${LIST_ID}${told.length + 1}`
        told.push({ ...common, id: copy, files: [{ path, sheet, savedAt: '' }], isIn: false, copyOf: id })
      }
    }
  }
  return told
}

function withUnreadWorkbooks(pieces: readonly Piece[]): Piece[] {
  return pieces.map((piece) => {
    const { revision: _, ...unread } = piece
    return /\.xlsx$/i.test(piece.href ?? '') ? unread : piece
  })
}
