import type { OutgoingMail } from './bridgeRecords.ts'

/** Half of an emoji, as a shortened text may end in. No address can hold one. */
const HALF = /\p{Surrogate}/gu

/** The addresses of a mail, one by one. */
export function recipientsOf({ to }: Pick<OutgoingMail, 'to'>): string[] {
  return to.split(',').flatMap((address) => address.trim() || [])
}

/** As a mail program reads them. Outlook on Windows takes addresses with a comma between them for one unknown name. */
export function recipientLine(mail: Pick<OutgoingMail, 'to'>, platform: string): string {
  return recipientsOf(mail).join(platform === 'win32' ? '; ' : ', ')
}

/** The address that hands a mail to the user's own mail client. */
export function mailAddress(mail: Pick<OutgoingMail, 'to' | 'subject' | 'body'>, platform: string): string {
  const parts = [recipientLine(mail, platform), mail.subject, mail.body]
  const [recipients, title, text] = parts.map((part) => encodeURIComponent(part.replace(HALF, '\ufffd')))
  return `mailto:${recipients}?subject=${title}&body=${text}`
}
