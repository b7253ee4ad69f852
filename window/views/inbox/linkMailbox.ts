import type { MailFolder, MailLink } from '../../../bridge/bridgeRecords.ts'
import { knownSenders } from '../../../core/register/followedMailSenders.ts'
import { bridge } from '../../store/bridge.ts'
import { t } from '../../store/interfaceLanguage.ts'
import { noteFetch } from '../../store/mail/announceNewMail.ts'
import { isIncomplete, mailReason } from '../../store/mail/explainMailFailure.ts'
import { followMail, followNoMail, noteFetchEnd } from '../../store/mail/followSiteMail.ts'
import { peopleIn } from '../../store/register/usePeople.ts'
import { getState } from '../../store/state.ts'
import { toast } from '../../store/showNotices.ts'
import { refreshCatalog } from '../../store/site/siteCatalog.ts'

// What the user does with the mailbox of one site. The answers may come after another site was opened: they are still
// about the one that was asked for.

export interface MailboxSite {
  siteId: string
  code: string
  name: string
}

/** The folders of the user's mailbox; none, and a word to the user, where they cannot be read. */
export async function readFolders(): Promise<MailFolder[]> {
  try {
    return await bridge().mailFolders()
  } catch (error) {
    toast(t('inbox.foldersUnavailable'), mailReason(error))
    return []
  }
}

/** The folder that bears the site's name, or its code as a word. */
export function folderOfSite(folders: MailFolder[], { code, name }: Omit<MailboxSite, 'siteId'>): MailFolder | null {
  const isOfSite = (folder: string): boolean =>
    folder.includes(name.toLowerCase()) || folder.split(/\W+/).includes(code.toLowerCase())
  return folders.find((folder) => isOfSite(folder.name.toLowerCase())) ?? null
}

/** Links the site to a folder, to the inbox, or to both; without a folder it is the inbox. Its mail then comes by itself. */
export async function linkMailbox(site: MailboxSite, folder: MailFolder | null, alsoInbox: boolean): Promise<void> {
  const { siteId } = site
  const link: MailLink = {
    folderId: folder?.id ?? null,
    folderName: folder?.name ?? t('inbox.mailbox.inbox'),
    inbox: alsoInbox || !folder,
  }
  try {
    await bridge().linkMail(siteId, link)
  } catch (error) {
    return tell(site, t('inbox.linkFailed'), mailReason(error))
  }
  try {
    await refreshCatalog()
    if (isOpen(siteId)) await followMail()
    tell(site, t('inbox.linked.title'), linkedTo(link), 'ok')
  } catch (error) {
    tell(site, t('inbox.fetchFailed'), mailReason(error))
  }
}

function linkedTo({ folderId, folderName: name, inbox }: MailLink): string {
  if (!folderId) return t('inbox.linked.inboxOnly')
  return t(inbox ? 'inbox.linked.folderAndInbox' : 'inbox.linked.folder', { name })
}

export async function fetchMailbox(site: MailboxSite): Promise<void> {
  try {
    const fetched = await bridge().fetchMail(site.siteId, knownSenders(peopleIn(getState())).addresses)
    const { newCount } = fetched
    noteFetchEnd(fetched)
    void refreshCatalog()
    noteFetch(newCount, undefined, site.siteId)
    const detail = newCount > 0 ? t('inbox.fetched.message', { count: newCount }) : t('inbox.fetched.none')
    tell(site, t('inbox.fetched.title'), detail, 'ok')
  } catch (error) {
    if (isIncomplete(error)) void refreshCatalog()
    tell(site, t(isIncomplete(error) ? 'inbox.incomplete' : 'inbox.fetchFailed'), mailReason(error))
  }
}

export async function unlinkMailbox(site: MailboxSite): Promise<void> {
  try {
    await bridge().linkMail(site.siteId, null)
    if (isOpen(site.siteId)) followNoMail()
    await refreshCatalog()
  } catch (error) {
    tell(site, t('inbox.unlinkFailed'), mailReason(error))
  }
}

function isOpen(siteId: string): boolean {
  return getState().site.id === siteId
}

/** A notice about a site that is no longer open names it. */
function tell({ siteId, code }: MailboxSite, title: string, detail: string, kind?: 'ok'): void {
  toast(title, isOpen(siteId) ? detail : `${code} — ${detail}`, kind)
}
