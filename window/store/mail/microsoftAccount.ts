import type { MailAccount, MailFetchResult } from '../../../bridge/bridgeRecords.ts'
import { codeIn, type FailureCode, forCode, statusIn } from '../../../core/failureCodes.ts'
import { bridge, failureText } from '../bridge.ts'
import { dayAndTime } from '../interfaceDates.ts'
import { plainSentence } from '../explainFailure.ts'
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

/** The fetch went through, but for a message that the mailbox did not hand over. */
export function isIncomplete(error: unknown): boolean {
  return codeIn(failureText(error)) === 'm365_message_non_releve'
}

const REASONS = {
  m365_non_connecte: 'notConnected',
  m365_session_expiree: 'sessionExpired',
  m365_acces_refuse: 'sessionExpired',
  m365_autre_compte: 'otherAccount',
  m365_trop_de_requetes: 'throttled',
  m365_delai: 'timeout',
  piece_jointe_trop_lourde: 'attachmentTooHeavy',
  message_trop_long: 'tooLong',
  chemin_non_autorise: 'attachmentOutside',
  m365_coupe: 'unreachable',
  m365_non_enregistre: 'notRegistered',
  coffre_indisponible: 'noKeyStore',
  dossier_absent: 'folderAway',
  m365_message_non_releve: 'messageLeft',
  m365_releve_interrompu: 'interrupted',
  m365_lien_etranger: 'strangeAnswer',
  m365_redirection_refusee: 'strangeAnswer',
  m365_reponse_illisible: 'strangeAnswer',
} as const satisfies Partial<Record<FailureCode, string>>

/** What the sign-in's library, the network and the disk say. */
const FOREIGN_REASONS = [
  [/invalid_grant|interaction_required|no_tokens_found/i, 'sessionExpired'],
  [/fetch failed|ECONNREFUSED|ENOTFOUND|network_error/i, 'unreachable'],
  [/^E(?:NOSPC|ACCES|PERM|ROFS|NOENT|NOTDIR)\b/, 'diskRefused'],
] as const

/** Why a mail or the mailbox failed, in the user's words. */
export function mailReason(error: unknown): string {
  const text = failureText(error)
  const reason = reasonKey(error)
  if (reason) return t(`store.mailReason.${reason}`)
  const status = statusIn(text)
  return status ? t('store.mailReason.answered', { status }) : (plainSentence(text) ?? text.slice(0, 160))
}

function reasonKey(error: unknown) {
  const text = failureText(error)
  return forCode(REASONS, text) ?? FOREIGN_REASONS.find(([pattern]) => pattern.test(text))?.[1]
}
