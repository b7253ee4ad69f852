import type { FileJudgedEvent, IndexedFile } from '../../core/intakeRecords.ts'
import type { Piece } from '../../core/records.ts'

// How files become pieces of the open site. What happens in folders comes through `followFolders`, many dropped files through
// `addGradually` (both in folderEvents.ts). Still to be built: until then files are not taken over.

/** The most files that one call takes. */
export const MAX_FILES_PER_BATCH = 2000

export type FileSource = 'indexing' | 'local-folder' | 'drop'

/** Adds files to the open site, unless that is no longer `siteId`. Answers the pieces that they became. */
export function addFiles(_files: IndexedFile[], _source: FileSource, _siteId?: string): Piece[] {
  return []
}

/** What an ordinary browser knows of a dropped file. */
export function nominalFile(name: string, size: number): IndexedFile {
  const ext = /\.\w+$/.exec(name)?.[0].toLowerCase() ?? ''
  return { name, path: '', size, date: '', ext, kind: 'note', text: '', pages: 1, toRead: true }
}

/** A pass over the site's folder has ended. */
export function indexingDone(_total: number, _paths: string[]): void {}

/** Takes over what was found out about a file after it had been read. */
export function applyJudged(..._verdicts: FileJudgedEvent[]): void {}

export async function retryPendingKinds(): Promise<void> {}
