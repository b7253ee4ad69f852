import type { TextKey } from '../../../locales/text.ts'
import { type Reminder, remindersOf } from '../../../core/worksheets/remindersOf.ts'
import { activity, journal } from '../writeJournal.ts'
import { t } from '../interfaceLanguage.ts'
import { type DeskState, getState, set } from '../state.ts'
import { toast } from '../showNotices.ts'
import { replaceProposal } from '../worksheets/validateProposals.ts'
import { inEitherLanguage } from '../inEitherLanguage.ts'

type Site = Pick<DeskState, 'site' | 'today' | 'worksheets' | 'pieces' | 'reminded' | 'activity' | 'journal' | 'seq'>

/** The reminders whose sending has not been answered yet, by their id. */
export const underWay = new Set<string>()

export function sentReminder({ worksheets }: Pick<Site, 'worksheets'>, id: string): Reminder | undefined {
  return remindersOf(worksheets).find((reminder) => reminder.id === id && reminder.status === 'sent')
}

/**
 * Takes back that a reminder was sent: it is a proposal again, and keeps what the user wrote. `before` is the reminder as
 * it was when this attempt began: what an earlier one may have sent stays so. Part of a write.
 */
export function notSent(
  site: Site,
  before: Reminder,
  { ended, reason }: { ended: 'refused' | 'perhaps-sent'; reason: string },
  tool: string,
): void {
  const { id, company } = before
  const sent = sentReminder(site, id)
  if (!sent) return
  const { result: _result, sentAt: _sentAt, ...kept } = sent
  const unconfirmed = ended === 'perhaps-sent'
  const { result: advice, sentAt } = unconfirmed ? { ...sent, result: reason } : before
  replaceProposal(site, {
    ...kept,
    status: 'proposed',
    ...(advice && { result: advice }),
    ...(sentAt && { sentAt }),
  })

  const letter = site.pieces.find(
    ({ kind, title, text }) => kind === 'reminder' && title === sent.subject && text === sent.body,
  )
  site.pieces = site.pieces.filter((piece) => piece !== letter)
  const last = site.reminded.lastIndexOf(company)
  site.reminded = site.reminded.filter((_name, index) => index !== last)

  const feed = { siteId: site.site.id, today: site.today, activity: [...site.activity] }
  const doubt = unconfirmed && t('store.journal.reminderUnconfirmed', { company })
  activity(feed, 'email-commitments', doubt || t('store.activity.reminderFailed', { company }), reason)
  site.activity = feed.activity
  const title = doubt || t('store.journal.reminderFailed', { company })
  journal(site, { kind: 'sending', title, detail: reason, tools: [tool] })
}

/** How far a sent reminder has come. The first word of its result tells, in whichever language it was written. */
export function deliveryOf({ result = '' }: Pick<Reminder, 'result'>): 'handed-over' | 'sending' | 'sent' {
  const begins = (key: TextKey) => inEitherLanguage(key).some((text) => result.startsWith(text.split(' ', 1)[0]!))
  if (begins('store.reminder.draftOpened')) return 'handed-over'
  return begins('store.reminder.sending') ? 'sending' : 'sent'
}

/**
 * Opens the reminders again whose sending was cut short when the application ended. Whether they left is only known to
 * the mailbox, and the proposal keeps the advice to look there as its result.
 */
export function reopenInterruptedReminders(): void {
  const interrupted = remindersOf(getState().worksheets).filter(
    (reminder) => reminder.status === 'sent' && deliveryOf(reminder) === 'sending' && !underWay.has(reminder.id),
  )
  if (interrupted.length === 0) return
  const end = { ended: 'perhaps-sent', reason: t('store.reminder.interrupted') } as const
  set((state) => {
    for (const reminder of interrupted) notSent(state, reminder, end, 'Microsoft 365')
  })
  toast(t('store.toast.reminderUnconfirmed'), end.reason)
}
