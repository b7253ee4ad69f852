import type { MailAccount, MailFetchResult } from '../../../bridge/bridgeRecords.ts'
import { bridge, failureText } from '../bridge.ts'
import { dayAndTime } from '../interfaceDates.ts'
import { journal } from '../writeJournal.ts'
import { t } from '../interfaceLanguage.ts'
import { somebodyThere } from '../userPresence.ts'
import { remember, remembered } from '../remembered.ts'
import { refreshCatalog } from '../site/openOrDeleteSite.ts'
import { changeSite } from '../site/changeSite.ts'
import { entryOf } from '../site/catalogEntry.ts'
import { type DeskState, getState, set } from '../state.ts'
import { toast } from '../showNotices.ts'
import { followMail, followNewSenders, noteFetchEnd } from './followMail.ts'
import { isIncomplete, mailReason, reasonKey } from './explainMailFailure.ts'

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

/** Takes in what the follow has fetched by itself, and that a fetch failed. */
export function takeFetched({ siteId, newCount, messages, error, before }: MailFetchResult): void {
  if (reasonKey(error) !== 'unreachable') noteFetchEnd({ siteId, messages })
  if (siteId !== getState().site.id) return
  // A day without a network is one line of the journal.
  if (!before || mailReason(before) !== mailReason(error)) noteFetch(newCount, error)
  if (newCount > 0) toast(t('shell.toast.mailFetched'), t('shell.toast.newMessage', { count: newCount }), 'ok')
  if (isIncomplete(error)) toast(t('inbox.incomplete'), mailReason(error))
  void refreshCatalog().then(askToSignIn)
  followNewSenders()
}

/** Since when the open site's linked mailbox is no longer read, in a sentence; undefined as long as it is. */
export function unreadMailbox(state: DeskState): string | undefined {
  const { failure, fetchedAt } = entryOf(state)?.mail ?? {}
  if (!failure) return undefined
  return fetchedAt ? t('store.mailUnread.since', dayAndTime(fetchedAt)) : t('store.mailUnread.never')
}

/** Says once, to somebody who is there, that no mail comes until they sign in. */
async function askToSignIn(): Promise<void> {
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

/** Journals a fetch of a site's mailbox: the open site's, unless another was asked for. */
export function noteFetch(newCount: number, error?: unknown, siteId = getState().site.id): void {
  if (!error && newCount <= 0) return
  const line = { kind: 'email' as const, tools: ['Microsoft 365'] }
  const email = getState().microsoftAccount?.email ?? 'Microsoft 365'
  void changeSite(siteId, (site) => {
    if (newCount > 0) {
      const title = t('store.journal.fetched', { count: newCount })
      journal(site, { ...line, title, detail: t('store.journal.fetchedDetail', { email }) })
    }
    if (!error) return
    const title = t(isIncomplete(error) ? 'inbox.incomplete' : 'store.journal.fetchFailed')
    journal(site, { ...line, title, detail: mailReason(error) })
  })
}
