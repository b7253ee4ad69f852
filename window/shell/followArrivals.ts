import { bridge } from '../store/bridge.ts'
import { setMicrosoftAccount } from '../store/mail/microsoftAccount.ts'
import { takeFetched } from '../store/mail/announceNewMail.ts'
import { followFolders } from '../store/pieces/folderEvents.ts'

/** Brings to the open site what the main part tells while it reads folders and fetches mail. */
export function followArrivals(): () => void {
  const unfollowFolders = followFolders()
  const unfollowMail = bridge().onFetch(takeFetched)
  void bridge().microsoftAccount().then(setMicrosoftAccount)
  return () => {
    unfollowFolders()
    unfollowMail()
  }
}
