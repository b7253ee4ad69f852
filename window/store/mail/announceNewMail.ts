import type { MailFetchResult } from '../../../bridge/bridgeRecords.ts'
import { journal } from '../writeJournal.ts'
import { t } from '../interfaceLanguage.ts'
import { changeSite } from '../site/changeSite.ts'
import { getState } from '../state.ts'
import { toast } from '../showNotices.ts'
import { refreshCatalog } from '../site/siteCatalog.ts'
import { followNewSenders, noteFetchEnd } from './followSiteMail.ts'
import { isIncomplete, mailReason, reasonKey } from './explainMailFailure.ts'
import { askToSignIn } from './microsoftAccount.ts'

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
