import type { Commitment, MailboxEmail } from '../../../core/siteRecords.ts'
import { journal } from '../writeJournal.ts'
import { t } from '../interfaceLanguage.ts'
import { closeAction, openAction, postponeAction } from '../register/changeActions.ts'
import { registerCtx } from '../siteContext.ts'
import { type DeskState, edit } from '../state.ts'
import { markIntegrated } from '../worksheets/answeredCommitments.ts'

/**
 * Writes what a mail of the demonstration's mailbox commits to into the register, and answers the actions that it touched.
 * Where the register refuses one commitment, the failure reaches the caller and none of them is written.
 */
export function integrateEmail(emailId: string): string[] {
  const touched = edit((state) => {
    const email = state.emails.find(({ id, status }) => id === emailId && status === 'to-sort')
    if (!email) return []
    const refs = email.commitments.flatMap((commitment) => commit(state, email, commitment) ?? [])
    markIntegrated(state, emailId)
    journal(state, {
      kind: 'validation',
      title: t('store.journal.commitmentsIntegrated', { refs: refs.join(', ') }),
      ...(refs[0] && { link: { type: 'action', ref: refs[0] } }),
      detail: `${email.company} — ${email.subject}`,
      tools: ['Outlook'],
    })
    return refs
  })
  return touched ?? []
}

function commit(state: DeskState, email: MailboxEmail, commitment: Commitment): string | undefined {
  const { disposition, actionRef: ref, deadline, description, owner, tradeCode = 'OPC' } = commitment
  if (disposition === 'new-action') {
    return openAction(state, { description, tradeCode, owner, deadline, source: 'email' }).ref
  }
  if (!ref) return
  const register = registerCtx(state)
  if (disposition === 'close-action') return closeAction(register, ref, `${email.company} — ${email.subject}`).ref
  if (!deadline) return
  return postponeAction(register, ref, deadline, t('store.reason.writtenCommitment', { company: email.company })).ref
}
