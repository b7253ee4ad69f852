import { bridge } from '../bridge.ts'
import { t } from '../interfaceLanguage.ts'
import { toast } from '../showNotices.ts'

/** Shows a site's folder in the system's file manager. */
export async function showFolder(dir: string): Promise<void> {
  const refusal = await bridge()
    .openFile(dir)
    .catch(() => t('lifecycle.errors.unavailable'))
  if (refusal) toast(t('shell.toast.folderNotOpened'), refusal)
}
