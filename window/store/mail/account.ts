import type { MailAccount } from '../../../bridge/records.ts'
import { bridge, failureText } from '../bridge.ts'
import { journal } from '../journal.ts'
import { t } from '../language.ts'
import { knownSenders } from '../register/stakeholders.ts'
import { changeSite } from '../site/changeSite.ts'
import { getState, set } from '../state.ts'
import { toast } from '../toasts.ts'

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
    const reason = failureText(error)
    toast(t('store.toast.msFailed'), /admin|consent/i.test(reason) ? t('store.toast.msConsent') : reason)
    return false
  }
}

/** The connected account, or null. The open site's mail is followed as long as there is one. */
export function setMicrosoftAccount(account: MailAccount | null): void {
  set((state) => {
    state.microsoftAccount = account
  }, false)
  const state = getState()
  const entry = state.catalog.find(({ id }) => id === state.site.id)
  if (!entry || entry.demo || entry.tutorial || state.frozen) return
  void (account ? bridge().trackMail(entry.id, knownSenders(state)) : bridge().trackMail(null, []))
}

/** Journals a fetch of a site's mailbox: the open site's, unless another was asked for. */
export function noteFetch(newCount: number, error?: unknown, siteId = getState().site.id): void {
  if (!error && newCount <= 0) return
  const tools = ['Microsoft 365']
  const email = getState().microsoftAccount?.email ?? 'Microsoft 365'
  void changeSite(siteId, (site) =>
    journal(
      site,
      error
        ? { kind: 'email', title: t('store.journal.fetchFailed'), detail: mailReason(error), tools }
        : {
            kind: 'email',
            title: t('store.journal.fetched', { count: newCount }),
            detail: t('store.journal.fetchedDetail', { email }),
            tools,
          },
    ),
  )
}

/** Why a mail or the mailbox failed, in the user's words. */
export function mailReason(error: unknown): string {
  const text = failureText(error)
  if (text.includes('m365_non_connecte')) return t('store.mailReason.notConnected')
  if (/m365_session_expiree|m365_acces_refuse|invalid_grant|interaction_required/i.test(text)) {
    return t('store.mailReason.sessionExpired')
  }
  if (text.includes('m365_autre_compte')) return t('store.mailReason.otherAccount')
  if (text.includes('m365_trop_de_requetes')) return t('store.mailReason.throttled')
  if (text.includes('m365_delai')) return t('store.mailReason.timeout')
  if (text.includes('piece_jointe_trop_lourde')) return t('store.mailReason.attachmentTooHeavy')
  if (text.includes('chemin_non_autorise')) return t('store.mailReason.attachmentOutside')
  if (/fetch failed|ECONNREFUSED|ENOTFOUND/i.test(text)) return t('store.mailReason.unreachable')
  const status = /m365_(\d+)/.exec(text)?.[1]
  return status ? t('store.mailReason.answered', { status }) : text.slice(0, 160)
}
