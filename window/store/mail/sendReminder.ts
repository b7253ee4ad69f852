import type { MailAccount } from '../../../bridge/bridgeRecords.ts'
import { mailSubject } from '../../../core/cutMailSubject.ts'
import type { ActionEntry, Piece } from '../../../core/siteRecords.ts'
import { movedSince } from '../../../core/register/daysGivenSince.ts'
import { nameKey } from '../../../core/register/firmNames.ts'
import { addressOf } from '../../../core/register/sitePeople.ts'
import { WORDING } from '../../../core/wording/wording.ts'
import { contactOf } from '../../../core/worksheets/reminderLetter.ts'
import type { Reminder } from '../../../core/worksheets/remindersOf.ts'
import { localMoment, time } from '../interfaceDates.ts'
import { activity, journal } from '../writeJournal.ts'
import { refsHeldBack } from '../register/furtherLists.ts'
import { t } from '../interfaceLanguage.ts'
import { addPiece, nextRef } from '../pieces/addPiece.ts'
import { saveOpenSite } from '../autosave.ts'
import { changeSite } from '../site/changeSite.ts'
import { registerCtx } from '../siteContext.ts'
import { type DeskState, edit, getState, set } from '../state.ts'
import { toast, withdrawToast } from '../showNotices.ts'
import { openProposal, replaceProposal } from '../worksheets/validateProposals.ts'
import { sendMail } from './mailboxOrMailProgram.ts'
import { signed } from './fillMissingNames.ts'
import { notSent, sentReminder, underWay } from './reminderDelivery.ts'

type People = Pick<DeskState, 'site' | 'stakeholders'>

/** Where a reminder goes: to the address that its reader has today, whatever the draft says; '' for none. */
export function reminderAddress(state: People, reminder: Pick<Reminder, 'company' | 'to' | 'toName'>): string {
  const reader = readerOf(state, reminder)
  return reader ? addressOf(state.site, reader) : ''
}

/** Whom it greets by now: the firm's contact may have changed since it was drafted. */
export function reminderReader(state: People, reminder: Reminder): string {
  const reader = reminder.status === 'sent' ? undefined : readerOf(state, reminder)
  return reader ? contactOf(reader) : reminder.toName
}

function readerOf({ stakeholders }: People, { company, to, toName }: Pick<Reminder, 'company' | 'to' | 'toName'>) {
  const firm = stakeholders.filter((stakeholder) => nameKey(stakeholder.company) === nameKey(company))
  if (firm.length === 1) return firm[0]
  return firm.find((one) => contactOf(one) === toName) ?? firm.find(({ email }) => email === to && to !== '')
}

/** The text of a letter as it leaves: it greets whoever it goes to by now, and is signed with the names of now. */
export function textToSend(state: People & Pick<DeskState, 'settings'>, reminder: Reminder, body: string): string {
  const reader = readerOf(state, reminder)
  return Object.values(WORDING).reduce(
    (text, { reminder: { greeting } }) =>
      reader ? text.replace(greeting(reminder.toName), () => greeting(contactOf(reader))) : text,
    signed(body, state.settings),
  )
}

/** How a reminder leaves: the user's own mailbox, the system's mail client, or not at all on the demonstration site. */
type Channel = { kind: 'mailbox'; account: MailAccount } | { kind: 'mail-client' } | { kind: 'demo' }

/**
 * Sends a reminder as the user left it, and says what happens to it. Null when nothing does. One that is refused, now
 * or later, is a proposal again.
 */
export function sendReminder(
  worksheetId: string,
  proposalId: string,
  draft: { subject: string; body: string },
): string | null {
  const state = getState()
  const proposal = openProposal(state, worksheetId, proposalId)?.proposal
  if (state.frozen || proposal?.kind !== 'reminder') return null
  if (isOutdated(state, proposal)) return t('store.proposal.refused', { reason: 'action_soldee' })
  const { company } = proposal
  const to = reminderAddress(state, proposal)
  if (waitsForLists(state, proposal)) {
    toast(t('store.toast.reminderFailed'), t('register.lists.sayFirst'))
    return null
  }
  if (state.mode === 'real' && !to) {
    toast(t('store.toast.missingAddress'), t('store.toast.missingAddressDetail', { company }))
    return null
  }
  const reminder = {
    ...proposal,
    to,
    toName: reminderReader(state, proposal),
    subject: mailSubject(draft.subject),
    body: textToSend(state, proposal, draft.body).trim(),
  }
  const channel = channelOf(state)
  const result = edit((next) => {
    const { ref } = addPiece(next, reminderPiece(next, reminder, channel))
    next.reminded = [...next.reminded, company]
    const left = channel.kind === 'mail-client' ? 'reminderHandedOver' : 'reminderSent'
    const title = t(`store.journal.${left}`, { company })
    activity(registerCtx(next), 'email-commitments', title, reminder.subject)
    const sentence = sentenceOf(channel, reminder.toName, ref)
    replaceProposal(next, { ...reminder, status: 'sent', result: sentence, sentAt: time(next.today) })
    journal(next, {
      kind: 'sending',
      title,
      link: { type: 'worksheet', id: worksheetId },
      detail: reminder.subject,
      tools: [toolOf(channel)],
    })
    return sentence
  })
  if (result && channel.kind !== 'demo') void deliver(state.site.id, reminder, channel, result)
  return result
}

/** Whether it asks for what a list has brought of which the user has still to say whether it stays. */
export function waitsForLists(state: Pick<DeskState, 'folderLists' | 'actions'>, { refs }: Reminder): boolean {
  const heldBack = refsHeldBack(state)
  return refs.some((ref) => heldBack.has(ref))
}

/** All that the letter asks for has been done since it was drafted, or has left the register. */
export function isOutdated({ actions }: Pick<DeskState, 'actions'>, { refs }: Reminder): boolean {
  return refs.length > 0 && refs.every((ref) => actions.find((action) => action.ref === ref)?.status !== 'open')
}

/**
 * The actions of a letter that have been done since its worksheet was written, be it in a list alone, got another day or firm,
 * fallen due, or left the register.
 */
export function movedSinceDrafted(
  {
    actions,
    reports,
    worksheets,
    pieces,
    today,
  }: Pick<DeskState, 'actions' | 'reports' | 'worksheets' | 'pieces' | 'today'>,
  worksheetId: string,
  { refs }: Reminder,
): string[] {
  const drafted = worksheets.find(({ id }) => id === worksheetId)?.createdAt ?? ''
  const listed = new Set(
    pieces.flatMap(({ commitments = [] }) =>
      commitments.flatMap(({ disposition, processed, actionRef = '', saidAt = '' }) =>
        disposition === 'close-action' && !processed && (localMoment(saidAt) ?? '') > drafted ? actionRef : [],
      ),
    ),
  )
  const isLateSince = ({ deadline = '' }: ActionEntry) => deadline >= drafted.slice(0, 10) && deadline < today
  const hasMoved = (action: ActionEntry) =>
    action.status === 'closed' ||
    isLateSince(action) ||
    movedSince(action, drafted, reports) !== undefined ||
    (action.takenOver?.at ?? '') > drafted ||
    listed.has(action.ref)
  const byRef = new Map(actions.map((action) => [action.ref, action]))
  return refs.filter((ref) => !byRef.has(ref) || hasMoved(byRef.get(ref)!))
}

/** Keeps a letter as the user leaves it, for another day too. */
export function keepLetter(worksheetId: string, proposalId: string, letter: { subject: string; body: string }): void {
  const before = getState()
  const proposal = openProposal(before, worksheetId, proposalId)?.proposal
  if (proposal?.kind !== 'reminder') return
  const { subject, body } = letter
  if (subject === proposal.subject && body === textToSend(before, proposal, proposal.body)) return
  const toName = reminderReader(before, proposal)
  set((state) => replaceProposal(state, { ...proposal, subject, body, toName, edited: true }))
}

function channelOf({ mode, microsoftAccount }: DeskState): Channel {
  if (mode === 'demo') return { kind: 'demo' }
  return microsoftAccount ? { kind: 'mailbox', account: microsoftAccount } : { kind: 'mail-client' }
}

/** The first word tells the row whether the message is under way or was handed over. */
function sentenceOf(channel: Channel, name: string, ref: string): string {
  if (channel.kind === 'mailbox') return t('store.reminder.sending', { name, from: channel.account.email })
  return t(channel.kind === 'demo' ? 'store.reminder.sent' : 'store.reminder.draftOpened', { name, ref })
}

function toolOf({ kind }: Channel): string {
  if (kind === 'mailbox') return 'Microsoft 365'
  return t(kind === 'demo' ? 'store.tool.mailClientDemo' : 'store.tool.mailClient')
}

function reminderPiece(state: DeskState, { toName, company, subject, body, refs }: Reminder, channel: Channel): Piece {
  const ref = nextRef(state, 'RL')
  const meta = t('store.piece.reminderMeta', { name: toName, company })
  return {
    id: `pc-${state.site.id}-${ref.toLowerCase()}`,
    siteId: state.site.id,
    kind: 'reminder',
    ref,
    title: subject,
    date: time(state.today),
    meta: channel.kind === 'mail-client' ? meta + t('store.piece.reminderViaMailClient') : meta,
    author: state.firm.members[0]?.name || t('store.firm'),
    text: body,
    refs,
  }
}

/** The user may be on another site when the answer comes. */
async function deliver(
  siteId: string,
  reminder: Reminder,
  channel: Exclude<Channel, { kind: 'demo' }>,
  announced: string,
): Promise<void> {
  const { id, to, toName: name, subject, body } = reminder
  underWay.add(id)
  try {
    // After a crash the site has to know that this reminder may have left.
    if (channel.kind === 'mailbox') await saveOpenSite().catch(() => {})
    const { ended, reason } = await sendMail(siteId, channel.kind, { to, subject, body, kind: 'reminder' })
    if (ended === 'refused' || ended === 'perhaps-sent') {
      const end = { ended, reason: reason ?? t('store.reminder.mailClientRefused') }
      withdrawToast(announced)
      toast(t(ended === 'refused' ? 'store.toast.reminderFailed' : 'store.toast.reminderUnconfirmed'), end.reason)
      await changeSite(siteId, (site) => notSent(site, reminder, end, toolOf(channel)))
    } else if (channel.kind === 'mailbox') {
      const from = channel.account.email
      withdrawToast(announced)
      toast(t('store.toast.reminderSent'), t('store.toast.reminderSentDetail', { to, from }), 'ok')
      await changeSite(siteId, (site) => {
        const sent = sentReminder(site, id)
        if (sent) replaceProposal(site, { ...sent, result: t('store.reminder.sentFrom', { name, from }) })
      })
    }
  } finally {
    underWay.delete(id)
  }
}
