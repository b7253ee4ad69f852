import type { MailMessage } from './records.ts'

/** The address that hands a mail to the user's own mail client. */
export function mailAddress({ to, subject, body }: Pick<MailMessage, 'to' | 'subject' | 'body'>): string {
  const [recipients, title, text] = [to, subject, body].map(encodeURIComponent)
  return `mailto:${recipients}?subject=${title}&body=${text}`
}
