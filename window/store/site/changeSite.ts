import { isCurrentState, type SiteState } from '../../../core/siteState.ts'
import { bridge } from '../bridge.ts'
import { draftOf } from '../reports/drafts.ts'
import { alsoSaves } from '../saving.ts'
import { getState, set } from '../state.ts'
import { generation } from './generation.ts'
import { loading } from './loading.ts'

export type SiteFields = Omit<SiteState, 'version' | 'localFolder'>

/**
 * Changes a site by a saving write, whichever is open: what comes back after the user has gone to another site belongs to
 * the one that it was asked for. Ends when the change is made, or when the site takes none any more.
 */
export async function changeSite(siteId: string, change: (site: SiteFields) => void): Promise<void> {
  if (getState().site.id === siteId) return set(change)
  const work = changeDocument(siteId, change)
  alsoSaves(work)
  await work
}

async function changeDocument(siteId: string, change: (site: SiteFields) => void): Promise<void> {
  try {
    for (;;) {
      // A site that is being opened may have been read already.
      while (loading) await loading.ended
      if (getState().site.id === siteId) return set(change)
      const asked = generation
      const saved = await bridge().loadState(siteId)
      if (generation !== asked) continue
      if (!isCurrentState(saved)) return
      const document = { ...saved, reportDraft: draftOf(siteId, saved.reportDraft) }
      change(document)
      await bridge().saveState(siteId, document)
      return
    }
  } catch {
    // It was archived or deleted meanwhile, or cannot be read; the main part has journalled which.
  }
}
