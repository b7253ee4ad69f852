/*
 * Subscribes the open site to folder events and fetched mail, asks once for the Microsoft account,
 * and returns a function that ends both subscriptions.
 */
import { bridge } from '../store/bridge.ts'
import { t } from '../store/language.ts'
import { noteFetch, setMicrosoftAccount } from '../store/mail/account.ts'
import { followFolders } from '../store/pieces/folderEvents.ts'
import { refreshCatalog } from '../store/site/catalog.ts'
import { getState } from '../store/state.ts'
import { toast } from '../store/toasts.ts'

/** Brings to the open site what the main part tells while it reads folders and fetches mail. */
export function followArrivals(): () => void {
  const unfollowFolders = followFolders()
  const unfollowMail = bridge().onFetch(({ siteId, newCount, error }) => {
    // Mail can arrive for a site that is not open; its count and error must not be noted on the
    // one that is.
    if (siteId !== getState().site.id) return
    // Also runs when nothing new came; the notice needs at least one message.
    noteFetch(newCount, error)
    void refreshCatalog()
    if (newCount > 0) toast(t('shell.toast.mailFetched'), t('shell.toast.newMessage', { count: newCount }), 'ok')
  })
  void bridge().microsoftAccount().then(setMicrosoftAccount)
  return () => {
    unfollowFolders()
    unfollowMail()
  }
}
