import { folderOf } from '../../store/site/catalogEntry.ts'
import type { DeskState } from '../../store/state.ts'

/** Whether nobody knows yet what the folder of a site holds: the dossier is not empty, its pieces are on their way. */
export function isFirstReading(state: DeskState): boolean {
  return folderOf(state) !== null && state.lastIndexing === null
}
