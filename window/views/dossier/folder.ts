import { bridge } from '../../store/bridge.ts'
import { t } from '../../store/language.ts'
import type { DeskState } from '../../store/state.ts'
import { toast } from '../../store/toasts.ts'

/** The folder of the open site; null for the demonstration site. */
export function folderOf({ catalog, site }: DeskState): string | null {
  return catalog.find(({ id }) => id === site.id)?.dir ?? null
}

/** Whether nobody knows yet what the folder of a site holds: the dossier is not empty, its pieces are on their way. */
export function isFirstReading(state: DeskState): boolean {
  return folderOf(state) !== null && state.lastIndexing === null
}

/** Shows a site's folder in the system's file manager. */
export async function openFolder(dir: string): Promise<void> {
  // The main part opens nothing that is not there.
  const refusal = await bridge()
    .openFile(dir)
    .catch(() => t('dossier.feed.folderGone'))
  if (refusal) toast(t('shell.toast.folderNotOpened'), refusal)
}
