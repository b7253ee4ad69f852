import type { IndexedFile } from '../../../core/intakeRecords.ts'
import type { Piece } from '../../../core/siteRecords.ts'
import { amongParticulars } from '../inEitherLanguage.ts'
import { isOutOfReach } from '../../../core/outOfReach.ts'

const UNREAD = amongParticulars('store.piece.stateUnreadable', 'store.piece.stateNotRead')

/** Whether a piece only says that its file was not read. */
export function isUnread({ meta }: Pick<Piece, 'meta'>): boolean {
  return UNREAD.test(meta)
}

/** Whether a file has given no text, and has no page images either from which one could be read. */
export function isUnreadable({ toRead, kind, ext, error = '' }: IndexedFile): boolean {
  if (!toRead) return false
  if (isOutOfReach(error) || /^pdf_(?:password|damaged)$/.test(error)) return true
  return /^\.tiff?$/.test(ext) || (kind !== 'photos' && ext !== '.pdf')
}
