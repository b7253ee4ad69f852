import { isWorkbookPath } from '../../../core/acceptedFiles.ts'
import { ERROR_TOO_HEAVY, MAX_INDEXING_SIZE } from '../../../core/fileSizeLimits.ts'
import type { FileSource, IndexedFile } from '../../../core/intakeRecords.ts'
import type { Piece } from '../../../core/siteRecords.ts'
import { t } from '../interfaceLanguage.ts'
import { detectAnswer } from './answeredReminders.ts'
import { inReadingOrder } from '../../../core/workbook/following/readingOrder.ts'
import { propose } from '../register/proposeClosings.ts'
import { settleLists, takeWorkbook } from '../register/takeWorkbooks.ts'
import { isTutorial } from '../site/catalogEntry.ts'
import { type DeskState, edit, getState } from '../state.ts'
import { toast } from '../showNotices.ts'
import { readableLimit } from './formatFileSize.ts'
import { pieceFromFile, put, shelve, unshelve } from './pieceFromFile.ts'
import { askModels } from './askModels.ts'
import { bringBack } from './followMovedFiles.ts'

// How files become pieces of the open site. What happens in folders comes through `followFolders`, many dropped files
// through `addGradually` (both in folderEvents.ts).

/** The most files that one call takes. */
const MAX_FILES_PER_BATCH = 2000

interface Arrival {
  file: IndexedFile
  piece: Piece
  /** Absent for a file that is new to the dossier. */
  before: Piece | undefined
}

/**
 * Adds files to the open site, unless that is no longer `siteId`. Answers the pieces that they became. Further workbooks of
 * the folder follow, among them newer states of the same lists.
 */
export function addFiles(
  files: IndexedFile[],
  source: FileSource,
  siteId?: string,
  toCome: readonly IndexedFile[] = [],
): Piece[] {
  if (siteId !== undefined && siteId !== getState().site.id) return []
  const taken = files.slice(0, MAX_FILES_PER_BATCH)
  const result = edit((state) => take(state, taken, source, toCome))
  if (!result) return []

  const { arrivals, imported, followed } = result
  if (files.length > taken.length) {
    const count = files.length - taken.length
    toast(t('store.toast.tooManyFiles'), t('store.toast.tooManyFilesDetail', { count, limit: MAX_FILES_PER_BATCH }))
  }
  const isTooHeavy = ({ file }: Arrival) => file.error === ERROR_TOO_HEAVY
  for (const { piece, before } of arrivals.filter(isTooHeavy)) if (piece !== before) tellTooHeavy(piece)
  askModels(
    arrivals.filter((arrival) => !isTooHeavy(arrival)).map(({ piece }) => piece),
    source === 'indexing' ? 'backlog' : 'arrival',
  )
  // What a pass over the folder brings is said at its end.
  if (!(source === 'indexing' && getState().indexing)) {
    if (imported > 0) {
      toast(t('store.toast.registerImported'), t('store.toast.registerImportedDetail', { count: imported }), 'ok')
    }
    tellFollowed(followed)
  }
  return arrivals.map(({ piece }) => piece)
}

function take(state: DeskState, files: IndexedFile[], source: FileSource, toCome: readonly IndexedFile[]) {
  // Registers come first, so that the pieces find the actions that they name.
  const workbooks = inReadingOrder(files.filter(({ path }) => isWorkbookPath(path)))
  const taken = workbooks.map((file) => takeWorkbook(state, file, source))
  if (toCome.length === 0) taken.push(settleLists(state))
  const imported = taken.reduce((sum, { added }) => sum + added, 0)
  const followed = taken.flatMap((workbook) => workbook.followed)

  bringBack(
    state,
    files.map(({ path }) => path),
  )
  const shelf = shelve(state)
  const arrivals = files.map((file): Arrival => {
    const before = shelf.byPath.get(file.path)
    const piece = pieceFromFile(state, file, source, shelf)
    if (piece !== before) put(shelf, piece)
    return { file, piece, before }
  })
  unshelve(state, shelf)
  for (const { closings } of taken) for (const [path, some] of closings) propose(state, path, some)

  const fresh = arrivals.filter(({ before }) => !before)
  // A notice of absence is no answer.
  for (const { file, piece } of fresh) if (piece.kind === 'email' && !file.automatic) detectAnswer(state, piece)
  if (source === 'indexing' && state.indexing) {
    const { rank, total, added, imported: before, followed: known = [] } = state.indexing
    state.indexing = {
      total,
      rank: Math.min(total, rank + files.length),
      added: added + fresh.length,
      imported: before + imported,
      followed: [...known, ...followed],
    }
  }
  return { arrivals, imported, followed }
}

/** The coordinator's own list has given these another day or another firm. */
export function tellFollowed(followed: readonly string[]): void {
  if (followed.length === 0) return
  const refs = [...new Set(followed)].toSorted().join(', ')
  toast(t('store.toast.listFollowed'), t('store.toast.listFollowedDetail', { refs }), 'ok')
}

function tellTooHeavy(piece: Piece): void {
  if (isTutorial(getState())) return
  const values = { name: piece.file ?? piece.title, limit: readableLimit(MAX_INDEXING_SIZE) }
  toast(t('store.toast.pieceNotRead'), t('store.toast.pieceTooHeavyIndexing', values))
}
