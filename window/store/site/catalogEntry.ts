import type { CatalogEntry } from '../../../bridge/bridgeRecords.ts'
import type { DeskState } from '../state.ts'

/** What the catalogue knows of the open site. */
export function entryOf({ catalog, site }: DeskState): CatalogEntry | undefined {
  return catalog.find(({ id }) => id === site.id)
}

/** Null for the demonstration site. */
export function folderOf(state: DeskState): string | null {
  return entryOf(state)?.dir ?? null
}

export function isArchived(state: DeskState): boolean {
  return Boolean(entryOf(state)?.archivedAt)
}

export function isTutorial(state: DeskState): boolean {
  return Boolean(entryOf(state)?.tutorial)
}
