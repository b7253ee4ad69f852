import { createRequire } from 'node:module'
import type { FieldsData, default as Reader } from '@kenjiuno/msgreader'
import { isCutOut } from '../../core/siteFolderNames.ts'
import { decodeText, htmlText } from '../cleanText.ts'
import { isAutomatic, message, type Message } from './mailReader.ts'

const { default: MsgReader } = createRequire(import.meta.url)('@kenjiuno/msgreader') as { default: typeof Reader }

/** What an absence notice, or the answer of a rule, is called inside a company. */
const AUTOMATIC_CLASS = /^ipm\.note\.rules\.\w*template\b/i

export function readMsg(bytes: Uint8Array): Message {
  const reader = new MsgReader(new Uint8Array(bytes).buffer)
  // Messages of older versions hold their texts in the encoding of the machine that wrote them.
  reader.parserConfig = { ansiEncoding: 'windows-1252' }
  const mail = reader.getFileData()
  if (mail.error) throw new Error(mail.error)
  const read = message(
    mail.body?.trim() ? mail.body : htmlText(htmlOf(mail)),
    senderOf(mail),
    mail.subject,
    mail.clientSubmitTime ?? mail.messageDeliveryTime ?? mail.creationTime,
    [
      { type: mail.messageClass },
      ...(mail.attachments ?? []).map((file) => {
        const name = file.fileName ?? file.name
        return { name, ...(isCutOut(name) && file.dataId && { words: reader.getAttachment(file).content }) }
      }),
    ],
  )
  const automatic = AUTOMATIC_CLASS.test(mail.messageClass ?? '') || isAutomatic(mail.headers ?? '')
  return { ...read, ...(automatic && { automatic }) }
}

function htmlOf(mail: FieldsData): string {
  return mail.bodyHtml ?? (mail.html ? decodeText(mail.html) : '')
}

function senderOf(mail: FieldsData): string | undefined {
  // Inside a company the sender's address may be a path in its directory, which says nothing to a reader.
  const address = mail.senderSmtpAddress ?? (mail.senderEmail?.includes('@') ? mail.senderEmail : undefined)
  if (!mail.senderName || mail.senderName === address) return address
  return address ? `${mail.senderName} <${address}>` : mail.senderName
}
