/*
 * Opens a new site from a folder, brings the dossier to the front and confirms with a notice.
 * Outside the application it only explains that this needs the application.
 */
import { bridge } from '../store/bridge.ts'
import { t } from '../store/interfaceLanguage.ts'
import { newSite } from '../store/opening/openArchiveOrDeleteSite.ts'
import { toast } from '../store/showNotices.ts'
import { show } from './openScreen.ts'

/** Lets the user open a site's folder, and shows it. */
export async function openNewSite(): Promise<void> {
  if (!bridge().native) return toast(t('shell.native.title'), t('shell.native.openFolder'))
  const site = await newSite()
  // Without a site the current view stays and no notice appears.
  if (!site) return
  show('dossier')
  toast(t('shell.toast.siteOpened'), t('shell.toast.siteOpenedDetail', { code: site.code, name: site.name }), 'ok')
}
