import { bridge } from '../store/bridge.ts'
import { setMicrosoftAccount } from '../store/mail/microsoftAccount.ts'
import { takeFetched } from '../store/mail/announceNewMail.ts'

/** Brings to the open site what the main part tells while it fetches mail. */
export function followFetchedMail(): () => void {
  const unfollowMail = bridge().onFetch(takeFetched)
  void bridge().microsoftAccount().then(setMicrosoftAccount)
  return unfollowMail
}
