import type { CatalogEntry } from '../../../bridge/bridgeRecords.ts'
import { dossierFile } from '../../../core/fileRevision.ts'
import type { DossierFile } from '../../../core/intakeRecords.ts'
import { bridge } from '../bridge.ts'
import { t } from '../interfaceLanguage.ts'
import { getState, set } from '../state.ts'
import { toast } from '../showNotices.ts'
import { entryOf } from '../site/catalogEntry.ts'
import { noteCatchingUp, noteCaughtUp, noteListing } from '../site/folderProgress.ts'
import { loadNumber } from '../site/loadNumber.ts'
import { folderUnreachable } from './folderUnreachable.ts'

// When the open site's folder is read through again, and when it is only watched for changes.

const STALE_MS = 6 * 60 * 60 * 1000

/** Keeps step with the folder. One that was read long ago, or not to its end, is read again. */
export function followFolder(): void {
  const { mode, indexing, lastIndexing, folderLists } = getState()
  const isHalfRead = indexing !== null || folderLists.some(({ fresh }) => fresh)
  const entry = entryOf(getState())
  if (mode === 'demo') void watchLinkedFolder()
  else if (entry?.dir) void (isHalfRead || isStale(lastIndexing) ? reindex() : watchFolder(entry))
}

function isStale(lastIndexing: string | null): boolean {
  return !lastIndexing || Date.now() - Date.parse(lastIndexing) > STALE_MS
}

/**
 * Reads the open site's folder again. Answers whether the main part has begun to. `anew`: the user wants it, so that models
 * are asked again about what they could not tell.
 */
export async function reindex(anew = false): Promise<boolean> {
  const entry = entryOf(getState())
  if (!entry?.dir) return false
  const asked = loadNumber
  if (anew) forgetVainQuestions()
  noteListing(1)
  try {
    const { total } = await bridge().indexSite(entry.id, dossierFiles(), anew)
    if (loadNumber !== asked) return false
    set((state) => {
      state.indexing = total > 0 ? { rank: 0, total, added: 0, imported: 0 } : null
    }, false)
    return true
  } catch (error) {
    if (loadNumber === asked) folderUnreachable(entry.dir, error)
    return false
  } finally {
    noteListing(-1)
  }
}

function forgetVainQuestions(): void {
  if (!getState().pieces.some(({ askedInVain }) => askedInVain)) return
  set((state) => {
    state.pieces = state.pieces.map((piece) => {
      if (!piece.askedInVain) return piece
      const { askedInVain: _, ...open } = piece
      return open
    })
  })
}

async function watchFolder({ id, dir }: CatalogEntry): Promise<void> {
  const asked = loadNumber
  noteCatchingUp()
  const watched = await bridge()
    .watchSite(id, dossierFiles())
    .catch(() => false)
  if (watched || loadNumber !== asked) return
  noteCaughtUp()
  folderUnreachable(dir ?? '', 'surveillance_refusee')
}

function dossierFiles(): DossierFile[] {
  return getState().pieces.flatMap((piece) => dossierFile(piece) ?? [])
}

/** The folder that the user linked to the demonstration site. */
async function watchLinkedFolder(): Promise<void> {
  if (!getState().settings.localFolder) return
  const asked = loadNumber
  const folder = await bridge()
    .watchFolder()
    .catch(() => null)
  if (folder || loadNumber !== asked) return
  setLocalFolder(null)
  toast(t('store.localFolder.lost'), t('store.localFolder.lostDetail'))
}

/** The folder linked to the demonstration site; kept in that site's document. */
export function setLocalFolder(localFolder: string | null): void {
  set((state) => {
    state.settings = { ...state.settings, localFolder }
  })
}
