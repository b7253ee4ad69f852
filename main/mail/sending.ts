/*
 * Turns an outgoing mail into one Graph sendMail request. Each attachment passes through
 * attachmentOf before the request is made, so a refused path or a file over the limit stops the
 * mail while nothing has left. Failures of the request itself are translated afterwards.
 */
import { readFile, stat } from 'node:fs/promises'
import { basename } from 'node:path'
import type { OutgoingMail } from '../../bridge/records.ts'
import { failureOf, refuse } from '../../core/failures.ts'
import { requireAccessible } from '../app/paths.ts'
import { canonicalDestination } from '../app/realPaths.ts'
import type { Graph } from './graph.ts'

/**
 * Holds for each file alone, and exactly 3 MiB still passes. Base64 turns that into 4 MiB of text.
 */
const MAX_ATTACHMENT_SIZE = 3 * 1024 * 1024
const SEND_TIMEOUT_MS = 120_000

/** Sends one mail from the user's own mailbox. It is never tried again: after a failure it may have left. */
export async function send(graph: Graph, { to, subject, body, attachments: paths = [] }: OutgoingMail): Promise<void> {
  const attachments = []
  for (const path of paths) attachments.push(await attachmentOf(path))
  const recipients = to.split(',').flatMap((address) => address.trim() || [])
  const message = {
    subject,
    body: { contentType: 'Text', content: body },
    toRecipients: recipients.map((address) => ({ emailAddress: { address } })),
    ...(attachments.length > 0 && { attachments }),
  }
  await graph
    .bytes('/me/sendMail', { method: 'POST', body: { message, saveToSentItems: true }, timeoutMs: SEND_TIMEOUT_MS })
    .catch((error: Error) => {
      // Files within the limit may still be too much together, and in Base64.
      if (error.message === 'm365_413') refuse('piece_jointe_trop_lourde')
      throw (error as NodeJS.ErrnoException).code === 'ECONNRESET' ? failureOf('m365_coupe') : error
    })
}

async function attachmentOf(path: string): Promise<object> {
  requireAccessible(path)
  const file = canonicalDestination(path)
  // The size is taken from the resolved file before the read, so an oversized file is not loaded
  // into memory.
  if ((await stat(file)).size > MAX_ATTACHMENT_SIZE) refuse('piece_jointe_trop_lourde')
  const contentBytes = await readFile(file, 'base64')
  return { '@odata.type': '#microsoft.graph.fileAttachment', name: basename(path), contentBytes }
}
