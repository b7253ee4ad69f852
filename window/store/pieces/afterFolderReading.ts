/*
 * Closes a pass over the site's folder. During the pass `addFiles` gathers its counts in
 * `state.indexing` and holds its notices back. Here one write clears those counts, settles the
 * workbook lists if none are waited for, and compares the dossier with the listed paths. The
 * notices follow after that write, and last the round goes on.
 */
import { journal } from '../writeJournal.ts'
import { t } from '../interfaceLanguage.ts'
import { waitForWorkbooks } from '../register/findOlderActions.ts'
import { propose } from '../register/proposeClosings.ts'
import { settleLists } from '../register/takeWorkbooks.ts'
import { folderOf } from '../site/catalogEntry.ts'
import { shortPath } from './folderUnreachable.ts'
import { tellFollowed } from './addFiles.ts'
// oxlint-disable-next-line no-restricted-imports -- Upwards: once the folder is read, the morning's questions can be asked.
import { goOnWithRound } from '../worksheets/dailyWorksheets.ts'
import { getState, set } from '../state.ts'
import { toast, withdrawToast } from '../showNotices.ts'
import { takeOut } from './followMovedFiles.ts'

/**
 * A pass over the site's folder has ended: pieces whose files are gone leave the dossier. Nothing is known of the files
 * in `unread` folders.
 */
export function indexingDone(total: number, paths: string[], unread: string[] = []): void {
  // Read before the write below, which sets `indexing` to null and would lose both values.
  const { imported = 0, followed = [] } = getState().indexing ?? {}
  const dated: string[] = []
  set((state) => {
    const folder = folderOf(state) ?? ''
    const added = state.indexing?.added ?? 0
    state.indexing = null
    // While workbooks are waited for, `lastIndexing` keeps its former value and the lists stay
    // unsettled; missing files are still dealt with below.
    if (!waitForWorkbooks(state, paths)) {
      state.lastIndexing = new Date().toISOString()
      const taken = settleLists(state)
      for (const [path, some] of taken.closings) propose(state, path, some)
      dated.push(...taken.followed)
    }

    const entry = { kind: 'dossier' as const, tools: ['Indexeur'] }
    const listed = new Set(paths)
    // A piece without a path gets an empty `href`, which lies in no folder, so it is never counted
    // as gone.
    const gone = state.pieces.filter(({ href = '' }) => {
      return isWithin(href, folder) && !listed.has(href) && !unread.some((place) => isWithin(href, place))
    })
    if (total === 0 && paths.length === 0 && gone.length > 0) {
      const detail = [t('store.journal.folderAnsweredEmptyDetail'), shortPath(folder)].join(' · ')
      journal(state, { ...entry, title: t('store.journal.folderAnsweredEmpty'), detail })
      // Leaves only the write: the notices and the round below still run.
      return
    }
    // A pass that brought and removed nothing leaves no journal entry.
    if (added + gone.length === 0) return
    if (gone.length > 0) takeOut(state, gone)
    const detail = [
      added > 0 && t('store.journal.newPieces', { count: added }),
      gone.length > 0 && t('store.journal.removedPieces', { count: gone.length }),
      shortPath(folder),
    ]
    journal(state, {
      ...entry,
      title: t('store.journal.folderReread', { count: total }),
      detail: detail.filter(Boolean).join(' · '),
    })
  })
  if (imported > 0) {
    // It says as well that the folder was opened.
    withdrawToast(t('shell.toast.siteOpened'))
    toast(t('store.toast.registerImported'), t('store.toast.registersRead', { count: imported }), 'ok')
  }
  tellFollowed([...followed, ...dated])
  goOnWithRound()
}

/**
 * The rest of the path must start with a separator: in `/chantiers/Parc`, `/a.txt` passes and `
 * 2/a.txt` does not. So `folder` has to come without a separator at its end. An empty folder
 * contains nothing.
 */
function isWithin(path: string, folder: string): boolean {
  return folder !== '' && path.startsWith(folder) && /^[\\/]/.test(path.slice(folder.length))
}
