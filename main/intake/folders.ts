import type { CatalogEntry } from '../../bridge/records.ts'

// Folders are neither watched nor read yet. This is the place where both go.

/** Whether the watch started; a null site means the folder linked to the demonstration site. */
export function watchFolder(_dir: string, _siteId: string | null): boolean {
  return false
}

/** The number of readable files that the pass will read. */
export function runIndexing(_site: CatalogEntry): number {
  return 0
}
