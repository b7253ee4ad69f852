import { simpleParser, type AddressObject, type ParsedMail } from 'mailparser'
import { isPossibleMoment } from '../../core/dates.ts'
import type { FailureCode } from '../../core/failureCodes.ts'
import { isCutOut } from '../../core/siteFolderNames.ts'
import { clean, decodeText, htmlText } from '../cleanText.ts'

export interface Message {
  text: string
  author?: string
  subject?: string
  /** 19 characters in UTC; '' when the message has no date or one that cannot be read or cannot be true. */
  date: string
  /** What a message without a text holds instead. */
  attachments?: string[]
  automatic?: true
  /** The text cannot be read here. */
  error?: FailureCode
}

interface Attached {
  name?: string
  type?: string
  /** Where it is a part of the mail's own text. */
  words?: Uint8Array
}

/** Encrypted, or signed in one piece with its signature. */
const SEALED = /pkcs7-mime|pgp-encrypted|rpmsg|^ipm\.note\.smime$|\.(?:p7m|rpmsg)$/i
const SIGNATURE = /(?:pkcs7|pgp)-signature|\.p7s$/i

/** `beside` are the files that lie with a fetched message. Words that were once saved among them are not read twice. */
export async function readEml(bytes: Uint8Array, beside: string[] = []): Promise<Message> {
  const mail = await simpleParser(readableSource(Buffer.from(bytes)), { skipHtmlToText: true, skipTextToHtml: true })
  // The library takes today for a date that it cannot read.
  const date = mail.headerLines.find(({ key }) => key === 'date')?.line.replace(/^date:/i, '')
  const attached = mail.attachments.map(({ filename: name = '', contentType: type, content }) => ({
    name,
    type,
    ...(isCutOut(name) && !beside.includes(name) && { words: content }),
  }))
  return {
    ...message(bodyOf(mail), senderOf(mail.from), mail.subject, date, attached),
    ...(isAutomatic(mail.headerLines.map(({ line }) => line).join('\n')) && { automatic: true }),
  }
}

/** Whether the head of a message says that a machine wrote it. */
export function isAutomatic(head: string): boolean {
  return /^(?:auto-submitted:(?!\s*no\b)|x-autoreply:)/im.test(head)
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

export function message(
  body: string,
  author: string | undefined,
  subject = '',
  date = '',
  attached: Attached[] = [],
): Message {
  const moment = new Date(date.trim())
  const text = clean([body, ...attached.map(wordsOf)].join('\n\n'))
  return {
    text,
    ...(!text && contentOf(attached.filter(({ words }) => !words))),
    ...(author && { author }),
    ...(subject && { subject }),
    date: isPossibleMoment(moment, new Date()) ? moment.toISOString().slice(0, 19) : '',
  }
}

function wordsOf({ name = '', words }: Attached): string {
  const text = words ? decodeText(words) : ''
  return /html?$/i.test(name) ? htmlText(text) : text
}

function contentOf(attached: Attached[]): Pick<Message, 'attachments' | 'error'> {
  const is = (kind: RegExp) => (one: Attached) => kind.test(one.name ?? '') || kind.test(one.type ?? '')
  if (attached.some(is(SEALED))) return { error: 'message_chiffre' }
  const files = attached.filter((one) => !is(SIGNATURE)(one))
  return files.length > 0 ? { attachments: files.map(({ name, type = '' }) => name || type) } : {}
}

function senderOf(from: AddressObject | undefined): string | undefined {
  const sender = from?.value[0]
  if (!sender?.address) return sender?.name
  return `${sender.name} <${sender.address}>`.trim()
}

/**
 * What names no character set is taken for what its bytes are: UTF-16 as a whole, UTF-8 or Windows-1252. That is the whole
 * message, or its head alone: older programs write names and subjects there as they are.
 */
function readableSource(source: Buffer): Buffer {
  const bytes = source.toString('latin1')
  if (!/charset/i.test(bytes)) return Buffer.from(decodeText(source))
  const head = bytes.search(/\r?\n\r?\n/)
  return head < 0 ? source : Buffer.concat([Buffer.from(decodeText(source.subarray(0, head))), source.subarray(head)])
}
