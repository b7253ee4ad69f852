/*
 * Lets the user link a site to a mailbox, fetch its mail and undo the link. The link is read from
 * the site's catalog entry, so linking or unlinking swaps the form and the linked panel once the
 * catalog has been refreshed. The form reads the folders first, proposes the one that matches the
 * site and hands the choice to linkMailbox. Both panels warn about firms without a known address
 * when the inbox is included. The calls themselves, and the notices of their success or failure,
 * are in linkMailbox.ts.
 */
import { useEffect, useEffectEvent, useMemo, useState } from 'react'
import type { MailEntry, MailFolder, MailLink } from '../../../bridge/bridgeRecords.ts'
import { knownSenders } from '../../../core/register/followedMailSenders.ts'
import { Button } from '../../look/Button.tsx'
import { Check } from '../../look/Check.tsx'
import { Select } from '../../look/Field.tsx'
import { Panel } from '../../look/Page.tsx'
import { typeset } from '../../look/typeset.tsx'
import { dayAndTime, formatDateShort, localToday } from '../../store/interfaceDates.ts'
import { useText } from '../../store/interfaceLanguage.ts'
import { unreadMailbox } from '../../store/mail/microsoftAccount.ts'
import { mailReason } from '../../store/mail/explainMailFailure.ts'
import { usePeople } from '../../store/register/usePeople.ts'
import { useDesk } from '../../store/state.ts'
import { AddressOffers } from '../shared/AddressOffers.tsx'
import { fetchMailbox, folderOfSite, linkMailbox, type MailboxSite, readFolders, unlinkMailbox } from './linkMailbox.ts'
import './MicrosoftMailbox.css'

/** Where the site's mail comes from: nowhere yet, or a folder of the user's mailbox, its inbox, or both. */
export function MicrosoftMailbox(site: MailboxSite) {
  const t = useText()
  // Undefined while no account is known. A link is looked at first, so a linked site keeps its
  // panel even then and shows the account noted in the link, or else 'Microsoft 365'.
  const email = useDesk((state) => state.microsoftAccount?.email)
  // Looked up by the id that was passed in, not taken from the open site.
  const link = useDesk((state) => state.catalog.find(({ id }) => id === site.siteId)?.mail)
  return (
    <div className="mailbox">
      {link ? (
        <LinkedMailbox site={site} email={email ?? link.account ?? 'Microsoft 365'} link={link} />
      ) : email === undefined ? (
        <Panel title="Microsoft 365" text={t('inbox.microsoft.hint')} />
      ) : (
        <LinkForm site={site} email={email} />
      )}
    </div>
  )
}

function LinkForm({ site, email }: { site: MailboxSite; email: string }) {
  const t = useText()
  // Null means that the folders are still to be read; an empty list means that the reading ended
  // with none, by failure or not. Only the empty list offers a retry, which sets null again and so
  // restarts the effect.
  const [folders, setFolders] = useState<MailFolder[] | null>(null)
  // A folder's id, or '' for the option without a folder.
  const [choice, setChoice] = useState('')
  const [alsoInbox, setAlsoInbox] = useState(true)
  // Disables the submit button while the link is being made, so that it is not sent twice.
  const [linking, setLinking] = useState(false)
  const reading = folders === null

  // An effect event sees the latest site without making it a dependency. As a dependency, a new
  // site object from the parent's render would start another reading.
  const keep = useEffectEvent((read: MailFolder[]) => {
    setFolders(read)
    // A proposal only: the user can still choose another folder, or none.
    setChoice(folderOfSite(read, site)?.id ?? '')
  })
  useEffect(() => {
    if (!reading) return
    // Set by the cleanup, so an answer that arrives after the form has gone, or after its effect
    // was replaced, is dropped.
    let left = false
    void readFolders().then((read) => left || keep(read))
    return () => {
      left = true
    }
  }, [reading])

  async function link(): Promise<void> {
    setLinking(true)
    // With choice '' no id matches and null is passed; linkMailbox then takes the inbox even if
    // the box is not ticked. It reports its failures itself instead of throwing them, so the
    // button is released afterwards.
    await linkMailbox(site, folders?.find(({ id }) => id === choice) ?? null, alsoInbox)
    setLinking(false)
  }

  return (
    <Panel title={t('inbox.link.title', { email })}>
      <form
        className="mailbox-form"
        onSubmit={(event) => {
          // Without this the browser would submit the form itself and reload the page.
          event.preventDefault()
          void link()
        }}
      >
        <Select
          label={t('inbox.link.folder')}
          disabled={reading}
          value={choice}
          onChange={(event) => setChoice(event.target.value)}
        >
          <option value="">{t(reading ? 'inbox.link.loadingFolders' : 'inbox.link.noFolder')}</option>
          {folders?.map(({ id, name, depth, total }) => (
            <option key={id} value={id}>{`${'\u00a0\u00a0'.repeat(depth)}${name} (${total})`}</option>
          ))}
        </Select>
        <Check
          text={t('inbox.link.alsoInbox')}
          hint={t('inbox.link.alsoInboxHint')}
          on={alsoInbox}
          onCheck={setAlsoInbox}
        />
        {alsoInbox && <p className="second-line">{typeset(t('inbox.link.allCopied'))}</p>}
        {alsoInbox && <NotFollowed />}
        <div className="panel-buttons">
          <Button type="submit" kind="main" disabled={reading || linking}>
            {t('inbox.link.submit')}
          </Button>
          {folders?.length === 0 && !linking && (
            <Button kind="plain" title={t('inbox.link.retryTitle')} onClick={() => setFolders(null)}>
              {t('common.retry')}
            </Button>
          )}
        </div>
      </form>
    </Panel>
  )
}

function LinkedMailbox({ site, email, link }: { site: MailboxSite; email: string; link: MailLink }) {
  const t = useText()
  const [fetching, setFetching] = useState(false)
  // When this yields something, the panel shows just the address in place of the last fetch, and a
  // notice joins this text to the reason for the failure.
  const unread = useDesk(unreadMailbox)
  const { folderId, folderName: name, inbox, fetchedAt, failure, failed } = link
  // A link without a folder id is one to the inbox alone, so the inbox flag matters only beside a
  // folder.
  const title = folderId
    ? t(inbox ? 'inbox.mailbox.folderWithInbox' : 'inbox.mailbox.folder', { name })
    : t('inbox.mailbox.inbox')
  const meta = fetchedAt
    ? t('inbox.mailbox.metaFetched', { email, ...dayAndTime(fetchedAt) })
    : t('inbox.mailbox.metaNever', { email })

  async function fetchNow(): Promise<void> {
    setFetching(true)
    // Failures end in a notice inside fetchMailbox, so the button becomes usable again after them
    // too.
    await fetchMailbox(site)
    setFetching(false)
  }

  return (
    <Panel title={title} text={unread ? email : meta}>
      {unread && (
        <div className="mailbox-left">
          <p>{typeset(`${unread} ${mailReason(failure)}`)}</p>
        </div>
      )}
      {failed && <MessagesLeft messages={failed} />}
      {inbox && <NotFollowed />}
      <Button disabled={fetching} onClick={() => void fetchNow()}>
        {t(fetching ? 'inbox.mailbox.fetching' : 'inbox.mailbox.fetchNow')}
      </Button>
      <Button kind="plain" onClick={() => void unlinkMailbox(site)}>
        {t('inbox.mailbox.unlink')}
      </Button>
    </Panel>
  )
}

/** The firms whose mail stays in the inbox, as nobody knows from where they write. */
function NotFollowed() {
  const t = useText()
  const people = usePeople()
  // The counterpart of the addresses that a fetch passes on: knownSenders yields both from the
  // same people, and the list shrinks as addresses become known.
  const firms = useMemo(() => knownSenders(people).without, [people])
  // Stands after the hooks, which have to run in the same order on every render.
  if (firms.length === 0) return null
  return (
    <div className="mailbox-unknown">
      <p>{typeset(t('inbox.link.notFollowed', { count: firms.length, firms: firms.join(', ') }))}</p>
      <AddressOffers companies={firms} />
    </div>
  )
}

/** What the mailbox lists and does not hand over: a signed or encrypted message, mostly. */
function MessagesLeft({ messages }: { messages: MailEntry[] }) {
  const t = useText()
  return (
    <div className="mailbox-left">
      <p>{typeset(t('inbox.mailbox.left', { count: messages.length }))}</p>
      <ul className="second-line">
        {messages.map(({ id, subject, receivedDateTime }) => (
          <li key={id}>
            {receivedDateTime && `${formatDateShort(localToday(new Date(receivedDateTime)))} · `}
            {subject || t('inbox.mailbox.noSubject')}
          </li>
        ))}
      </ul>
    </div>
  )
}
