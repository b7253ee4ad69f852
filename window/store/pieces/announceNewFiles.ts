import { MESSAGE_FILE } from '../../../core/siteFolderNames.ts'
import type { Piece } from '../../../core/siteRecords.ts'
import { t } from '../interfaceLanguage.ts'
import { getState } from '../state.ts'
import { toast } from '../showNotices.ts'
import { isUnread } from './unreadableFiles.ts'

/** Between two notices about a folder that keeps changing. */
const NOTICE_MS = 5000

let untold: Piece[] = []
/** Runs while the next notice has to wait. */
let quiet: ReturnType<typeof setTimeout> | undefined

/** Names a file that came alone; of those that follow closely only their number is said. */
export function announceNewFiles(pieces: Piece[]): void {
  untold.push(...pieces)
  if (!quiet) announceNow()
}

function announceNow(): void {
  quiet = undefined
  const arrived = untold.filter((piece) => piece.siteId === getState().site.id)
  untold = []
  const [piece] = arrived
  if (!piece) return
  quiet = setTimeout(announceNow, NOTICE_MS)
  const count = arrived.filter((each) => each.outOfReach || isUnread(each)).length
  if (arrived.length > 1) {
    const title = t('store.journal.folderReread', { count: arrived.length })
    return count > 0 ? toast(title, t('dossier.view.unread', { count })) : toast(title, undefined, 'ok')
  }
  const name = piece.file === MESSAGE_FILE ? piece.title : (piece.file ?? piece.title)
  const values = { name, ref: piece.ref }
  if (count > 0) return toast(t('store.toast.pieceNotRead'), t('shell.toast.fileNotRead', values))
  toast(
    t('shell.toast.folder'),
    t(piece.inProgress ? 'shell.toast.fileToRead' : 'shell.toast.fileIndexed', values),
    'ok',
  )
}
