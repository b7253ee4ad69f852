import type { IndexedFile } from '../../../core/intakeRecords.ts'
import type { Commitment } from '../../../core/siteRecords.ts'
import type { KnownList, ListLine } from '../../../core/siteState.ts'
import { doneInCopy } from '../../../core/workbook/following/copies.ts'
import { standingLines } from '../../../core/workbook/following/listStates.ts'
import { formatDateShort } from '../interfaceDates.ts'
import { t } from '../interfaceLanguage.ts'
import type { DeskState } from '../state.ts'
import { withFound } from './mergePromises.ts'

// What a workbook has as done, or no longer has, waits for the user like any promise: what is closed can't be opened again.

/** What some lists or copies have as done, or no longer have, as far as it is open here and nobody has told it yet. */
export function closingsOf(
  { actions, pieces, folderLists }: DeskState,
  lists: readonly KnownList[],
  { date, savedAt = date }: Pick<IndexedFile, 'date' | 'savedAt'>,
): Commitment[] {
  const open = new Set(actions.flatMap(({ ref, status }) => (status === 'open' ? ref : [])))
  // It may stand there in other words by now.
  const standing = new Set(lists.flatMap(standingLines).flatMap(({ action }) => action ?? []))
  const isOver = ({ status, isGone, action = '' }: ListLine) => status === 'closed' || (isGone && !standing.has(action))
  const over = lists.flatMap((list) => {
    const lines = list.copyOf ? doneInCopy(list, folderLists) : list.lines.filter(isOver)
    return lines.flatMap((line) => (open.has(line.action ?? '') ? { ...line, isCopied: !!list.copyOf } : []))
  })
  if (over.length === 0) return []
  const pathsOf = (some: readonly KnownList[]) => new Set(some.flatMap(({ files }) => files.map(({ path }) => path)))
  const [all, own] = [lists, lists.filter(({ copyOf }) => !copyOf)].map(pathsOf)
  const told = pieces.flatMap(({ href = '', commitments = [] }) =>
    commitments.flatMap((one) => (all!.has(href) && one.disposition === 'close-action' ? { ...one, href } : [])),
  )
  // A firm's tick that the user has set aside says nothing of the one in the list itself.
  const isTold = (closing: Commitment, isCopied: boolean) =>
    told.some((one) => said(one) === said(closing) && (isCopied || !one.processed || own!.has(one.href)))
  return over.flatMap(
    ({ isCopied, action, owner, tradeCode, status, statusCell = t('labels.actionStatus.closed') }) => {
      const isGone = status === 'open'
      const closing = {
        ...{ disposition: 'close-action' as const, actionRef: action!, owner, tradeCode, saidAt: savedAt },
        // A cell's day comes as "2026-12-18".
        description: isGone ? t('store.reason.goneFromList') : statusCell.replace(/^\d{4}-\d\d-\d\d$/, formatDateShort),
        ...(isGone && { isGone }),
      }
      return isTold(closing, isCopied) ? [] : closing
    },
  )
}

/** Whoever has said no to "gone" is asked anew when the list says "done". */
function said({ actionRef, isGone }: Pick<Commitment, 'actionRef' | 'isGone'>): string {
  return `${actionRef} ${isGone ?? false}`
}

/** What a workbook says to be done is a promise of its piece. Part of a write. */
export function propose(state: DeskState, path: string, commitments: Commitment[]): void {
  if (commitments.length === 0) return
  const done = new Set(commitments.flatMap(({ isGone, actionRef }) => (isGone ? [] : actionRef)))
  state.pieces = state.pieces.map((piece) => {
    if (piece.href !== path) return piece
    const known = piece.commitments?.filter(({ isGone, actionRef }) => !isGone || !done.has(actionRef))
    return withFound(state, known ? { ...piece, commitments: known } : piece, commitments)
  })
}

/** What a list has still to be done isn't done, whatever its earlier files and its copies said. Part of a write. */
export function withdrawClosings(state: DeskState, lists: readonly KnownList[]): void {
  const ids = new Set(lists.map(({ id }) => id))
  const theirs = state.folderLists.filter(({ id, copyOf = '' }) => ids.has(id) || ids.has(copyOf))
  const paths = new Set(theirs.flatMap(({ files }) => files.map(({ path }) => path)))
  const open = new Set(lists.flatMap(standingLines).flatMap(({ status, action }) => (status === 'open' ? action : [])))
  const isOpen = ({ disposition, actionRef }: Commitment) => disposition === 'close-action' && open.has(actionRef)
  if (!state.pieces.some(({ href = '', commitments = [] }) => paths.has(href) && commitments.some(isOpen))) return
  state.pieces = state.pieces.map((piece) => {
    if (!paths.has(piece.href ?? '') || !piece.commitments?.some(isOpen)) return piece
    return { ...piece, commitments: piece.commitments.filter((one) => !isOpen(one)) }
  })
}
