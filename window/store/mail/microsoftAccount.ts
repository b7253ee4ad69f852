import type { MailAccount } from '../../../bridge/bridgeRecords.ts'
import { bridge, failureText } from '../bridge.ts'
import { dayAndTime } from '../interfaceDates.ts'
import { t } from '../interfaceLanguage.ts'
import { somebodyThere } from '../userPresence.ts'
import { remember, remembered } from '../remembered.ts'
import { entryOf } from '../site/catalogEntry.ts'
import { type DeskState, getState, set } from '../state.ts'
import { toast } from '../showNotices.ts'
import { followMail } from './followSiteMail.ts'
import { mailReason, reasonKey } from './explainMailFailure.ts'

// The user's Microsoft 365 account. It belongs to this machine, not to a site.

/** Lets the user sign in, in the system's browser. False when no account came of it; the user then knows why. */
export async function connectMicrosoftAccount(): Promise<boolean> {
  if (!bridge().native) {
    toast(t('shell.native.title'), t('store.toast.msNative'))
    return false
  }
  try {
    const account = await bridge().connectMicrosoft()
    setMicrosoftAccount(account)
    toast(t('store.toast.msConnected'), `${account.name} · ${account.email}`, 'ok')
    return true
  } catch (error) {
    toast(t('store.toast.msFailed'), signInReason(failureText(error)))
    return false
  }
}

function signInReason(text: string): string {
  if (/admin|consent/i.test(text)) return t('store.toast.msConsent')
  if (text.includes('m365_delai')) return t('store.mailReason.signInAbandoned')
  return text.includes('access_denied') ? t('store.mailReason.signInRefused') : mailReason(text)
}

export async function disconnectMicrosoftAccount(): Promise<void> {
  await bridge().disconnectMicrosoft()
  // They know.
  remember('quillbeam:sign-in-asked', 'yes')
  setMicrosoftAccount(null)
  toast(t('settings.toast.accountDisconnected'), t('settings.toast.accountDisconnectedDetail'))
}

/** The connected account, or null: the open site's linked mailbox is then found to be no longer read. */
export function setMicrosoftAccount(account: MailAccount | null): void {
  set((state) => {
    state.microsoftAccount = account
  }, false)
  const state = getState()
  const entry = entryOf(state)
  if (entry && !entry.demo && !entry.tutorial && !state.frozen) void followMail()
}

/** Since when the open site's linked mailbox is no longer read, in a sentence; undefined as long as it is. */
export function unreadMailbox(state: DeskState): string | undefined {
  const { failure, fetchedAt } = entryOf(state)?.mail ?? {}
  if (!failure) return undefined
  return fetchedAt ? t('store.mailUnread.since', dayAndTime(fetchedAt)) : t('store.mailUnread.never')
}

/** Says once, to somebody who is there, that no mail comes until they sign in. */
export async function askToSignIn(): Promise<void> {
  if (!unreadMailbox(getState())) return remember('quillbeam:sign-in-asked', null)
  await somebodyThere()
  if (!isSignInWanted(getState()) || remembered('quillbeam:sign-in-asked')) return
  remember('quillbeam:sign-in-asked', 'yes')
  toast(t('store.mailUnread.signIn'), unreadMailbox(getState()))
}

/** Whether the open site's mailbox is read again only once the user has signed in. */
export function isSignInWanted(state: DeskState): boolean {
  const reason = reasonKey(entryOf(state)?.mail?.failure)
  return reason === 'notConnected' || reason === 'sessionExpired'
}
