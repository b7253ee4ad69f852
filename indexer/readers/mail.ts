import { simpleParser, type AddressObject, type ParsedMail } from 'mailparser'
import { isPossibleMoment } from '../../core/dates.ts'
import { clean, decodeText, htmlText } from '../text.ts'

export interface Message {
  text: string
  author?: string
  subject?: string
  /** 19 characters in UTC; '' when the message has no date or one that cannot be read or cannot be true. */
  date: string
}

export async function readEml(bytes: Uint8Array): Promise<Message> {
  const mail = await simpleParser(readableSource(Buffer.from(bytes)), { skipHtmlToText: true, skipTextToHtml: true })
  // The library takes today for a date that it cannot read.
  const date = mail.headerLines.find(({ key }) => key === 'date')?.line.replace(/^date:/i, '')
  return message(bodyOf(mail), senderOf(mail.from), mail.subject, date)
}

/** The plain text, unless it is no other form of the HTML: a mailing list or a virus scanner adds its footer as such. */
function bodyOf({ text = '', html, headerLines }: ParsedMail): string {
  const type = headerLines.find(({ key }) => key === 'content-type')?.line ?? ''
  if (!html || (text.trim() && /multipart\/alternative/i.test(type))) return text
  const shown = htmlText(html)
  const wordsOf = (body: string) => body.toLowerCase().match(/\p{L}{4,}/gu) ?? []
  const plain = new Set(wordsOf(text))
  const words = wordsOf(shown)
  const isSameText = plain.size > 0 && 2 * words.filter((word) => plain.has(word)).length >= words.length
  return isSameText ? text : `${shown}\n\n${text}`
}

export function message(text: string, author: string | undefined, subject = '', date = ''): Message {
  const moment = new Date(date.trim())
  return {
    text: clean(text),
    ...(author && { author }),
    ...(subject && { subject }),
    date: isPossibleMoment(moment, new Date()) ? moment.toISOString().slice(0, 19) : '',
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
