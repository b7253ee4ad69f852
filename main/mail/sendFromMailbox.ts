import { readFile, stat } from 'node:fs/promises'
import { basename } from 'node:path'
import { recipientsOf } from '../../bridge/mailtoAddress.ts'
import type { OutgoingMail } from '../../bridge/bridgeRecords.ts'
import { codeIn, failureOf, messageOf, refuse } from '../../core/failureCodes.ts'
import { MAX_ATTACHMENT_SIZE } from '../../core/fileSizeLimits.ts'
import { requireAccessible } from '../app/allowedPaths.ts'
import { canonicalDestination } from '../app/realPaths.ts'
import type { Graph } from './microsoftGraph.ts'

const SEND_TIMEOUT_MS = 120_000
/** Graph has answered that it does not take the mail. A server that gave up waiting (408) has not said so. */
const REFUSED = /^m365_(?:4(?!08)\d\d|session_expiree|acces_refuse|trop_de_requetes|boite_pleine|sans_boite)$/

/**
 * Sends one mail from the user's own mailbox, and never again by itself. It fails with "envoi_incertain" when the mail
 * may have left all the same, and with any other code when it has not.
 */
export async function send(graph: Graph, mail: OutgoingMail): Promise<void> {
  const { subject, body, attachments: paths = [] } = mail
  const attachments = []
  for (const path of paths) attachments.push(await attachmentOf(path))
  const message = {
    subject,
    body: { contentType: 'Text', content: body },
    toRecipients: recipientsOf(mail).map((address) => ({ emailAddress: { address } })),
    ...(attachments.length > 0 && { attachments }),
  }
  let left = false
  try {
    const answer = await graph.bytes('/me/sendMail', {
      method: 'POST',
      body: { message, saveToSentItems: true },
      timeoutMs: SEND_TIMEOUT_MS,
      onLeft: () => void (left = true),
    })
    // Graph takes a mail with an empty answer. A page comes from somebody on the way.
    if (answer.length > 0) throw failureOf('m365_reponse_illisible')
  } catch (error) {
    const reason = messageOf(error)
    // Files within the limit may still be too much together, and in Base64.
    if (reason === 'm365_413') refuse('piece_jointe_trop_lourde')
    if (!left || REFUSED.test(reason)) throw error
    refuse(`envoi_incertain:${codeIn(reason)?.startsWith('m365') ? reason : 'm365_coupe'}`, { cause: error })
  }
}

async function attachmentOf(path: string): Promise<object> {
  requireAccessible(path)
  const file = canonicalDestination(path)
  if ((await stat(file)).size > MAX_ATTACHMENT_SIZE) refuse('piece_jointe_trop_lourde')
  const contentBytes = await readFile(file, 'base64')
  return { '@odata.type': '#microsoft.graph.fileAttachment', name: basename(path), contentBytes }
}
