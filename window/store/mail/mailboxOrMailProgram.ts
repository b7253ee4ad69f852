import type { OutgoingMail } from '../../../bridge/bridgeRecords.ts'
import { codeIn, type FailureCode } from '../../../core/failureCodes.ts'
import type { MailEnding } from '../../../core/siteRecords.ts'
import { bridge, failureText } from '../bridge.ts'
import { t } from '../interfaceLanguage.ts'
import { mailReason } from './explainMailFailure.ts'

/** How a mail leaves: from the user's own mailbox, or by their mail program, which only gets it to send. */
type MailRoad = 'mailbox' | 'mail-client'

interface MailEnd {
  ended: MailEnding
  /** Why it was not surely sent, in the user's words. A mail program that does not open tells nothing. */
  reason?: string
  /** An attachment is no longer where it was. */
  fileGone?: true
}

export function sendMail(siteId: string, road: MailRoad, mail: OutgoingMail): Promise<MailEnd> {
  return endOf(road, road === 'mailbox' ? bridge().sendMail(siteId, mail) : bridge().composeMail(siteId, mail))
}

/** The main part says so, or has gone while it was sending. */
const UNCERTAIN: (FailureCode | undefined)[] = ['envoi_incertain', 'bridge_closed', 'bridge_unreadable']

/** How an attempt to send a mail ended: the one rule for letters, reports and feedback. It never fails. */
export async function endOf(road: MailRoad, attempt: Promise<boolean>): Promise<MailEnd> {
  try {
    const taken = await attempt
    if (road === 'mail-client') return { ended: taken ? 'handed-over' : 'refused' }
    return taken ? { ended: 'sent' } : { ended: 'refused', reason: t('store.mailEnd.notTaken') }
  } catch (error) {
    const code = codeIn(failureText(error))
    if (road === 'mail-client')
      return { ended: 'refused', ...(code === 'message_trop_long' && { reason: mailReason(error) }) }
    if (UNCERTAIN.includes(code)) return { ended: 'perhaps-sent', reason: t('store.mailEnd.perhapsSent') }
    return { ended: 'refused', reason: mailReason(error), ...(isFileGone(error) && { fileGone: true }) }
  }
}

export function isFileGone(error: unknown): boolean {
  return failureText(error).includes('ENOENT')
}
