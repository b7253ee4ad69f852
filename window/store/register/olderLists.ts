import type { ActionEntry } from '../../../core/records.ts'
import type { SiteState } from '../../../core/siteState.ts'

/** What earlier versions stored of workbooks: each action had its line, and the user's answers stood by themselves. */
interface Older {
  actions: (ActionEntry & { fromRow?: { path: string; ref: string; description: string; owner: string } })[]
  listAnswers?: { list: string; isRegister: boolean }[]
  registerDecisions?: { path: string; answer: 'imported' | 'dismissed' }[]
}

/**
 * The folder's lists out of an older document, as far as it tells them. Its workbooks are read once more, and find their lines
 * there.
 */
export function olderLists(saved: SiteState): Pick<SiteState, 'folderLists' | 'actions' | 'pieces'> {
  const { actions, listAnswers = [], registerDecisions = [] } = saved as Older
  const byFile = Map.groupBy(
    actions.filter(({ fromRow }) => fromRow),
    ({ fromRow }) => fromRow!.path,
  )
  const file = (path: string) => [{ path, sheet: '', savedAt: '' }]
  const common = { headings: '', kind: 'actions' as const }
  const kept = Array.from(byFile, ([path, theirs]) => ({
    ...{ ...common, files: file(path), isIn: true },
    lines: theirs.map(({ ref: action, fromRow, status, tradeCode }) => {
      const { ref, description, owner } = fromRow!
      const taken = { description, owner, status }
      return { ref, description, owner, status, tradeCode, deadline: '', savedAt: '', action, taken }
    }),
  }))
  const dismissed = registerDecisions.filter(({ path, answer }) => answer === 'dismissed' && !byFile.has(path))
  const left = dismissed.map(({ path }) => ({
    ...common,
    files: file(path),
    lines: [],
    isIn: false,
    answered: true as const,
  }))
  const answers = listAnswers.map(({ list, isRegister }) => {
    return { ...common, headings: list, files: [], lines: [], isIn: isRegister, answered: true as const }
  })
  return {
    folderLists: [...kept, ...left, ...answers].map((list, at) => ({ id: `l-${at + 1}`, ...list })),
    actions: actions.map(({ fromRow: _, ...action }) => action),
    pieces: saved.pieces.map((piece) => {
      const { revision: _, ...unread } = piece
      return /\.xlsx$/i.test(piece.href ?? '') ? unread : piece
    }),
  }
}
