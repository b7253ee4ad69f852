import { failureText } from '../bridge.ts'
import { journal } from '../writeJournal.ts'
import { t } from '../interfaceLanguage.ts'
import { failureWords } from './fileFailures.ts'
import { set } from '../state.ts'
import { toast } from '../showNotices.ts'

/** Journals and says that the site's folder could not be read. */
export function folderUnreachable(dir: string, error: unknown): void {
  const reason = failureWords(failureText(error))
  set((state) => {
    state.indexing = null
    state.folderLost = true
    journal(state, {
      kind: 'dossier',
      title: t('store.journal.folderUnreachable'),
      detail: [shortPath(dir), reason].filter(Boolean).join(' · '),
      tools: ['Indexeur'],
    })
  })
  toast(t('store.toast.folderUnreachable'), t('store.toast.folderUnreachableDetail'))
}

/** The last two names of a path. */
export function shortPath(path: string): string {
  return path.split(/[\\/]/).filter(Boolean).slice(-2).join('/')
}
