import type { OutgoingMail } from './records.ts'

/** Half of an emoji, as a shortened text may end in. No address can hold one. */
const HALF = /\p{Surrogate}/gu

/** The address that hands a mail to the user's own mail client. */
export function mailAddress({ to, subject, body }: Pick<OutgoingMail, 'to' | 'subject' | 'body'>): string {
  const [recipients, title, text] = [to, subject, body].map((part) => encodeURIComponent(part.replace(HALF, '\ufffd')))
  return `mailto:${recipients}?subject=${title}&body=${text}`
}
