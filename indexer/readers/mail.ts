import { simpleParser, type AddressObject } from 'mailparser'
import { clean, decodeText, htmlText } from '../text.ts'

export interface Message {
  text: string
  author?: string
  subject?: string
  /** 19 characters in UTC; '' when the message has no date or one that cannot be read. */
  date: string
}

export async function readEml(bytes: Uint8Array): Promise<Message> {
  const mail = await simpleParser(readableSource(Buffer.from(bytes)), { skipHtmlToText: true, skipTextToHtml: true })
  // The library takes today for a date that it cannot read.
  const date = mail.headerLines.find(({ key }) => key === 'date')?.line.replace(/^date:/i, '')
  return message(mail.text?.trim() ? mail.text : htmlText(mail.html || ''), senderOf(mail.from), mail.subject, date)
}

export function message(text: string, author: string | undefined, subject = '', date = ''): Message {
  const moment = new Date(date.trim())
  return {
    text: clean(text),
    ...(author && { author }),
    ...(subject && { subject }),
    date: Number.isNaN(moment.getTime()) ? '' : moment.toISOString().slice(0, 19),
  }
}

function senderOf(from: AddressObject | undefined): string | undefined {
  const sender = from?.value[0]
  if (!sender?.address) return sender?.name
  return `${sender.name} <${sender.address}>`.trim()
}

/** A message that names no character set is taken for what its bytes are: UTF-16 as a whole, UTF-8 or Windows-1252. */
function readableSource(source: Buffer): Buffer {
  return /charset/i.test(source.toString('latin1')) ? source : Buffer.from(decodeText(source))
}
