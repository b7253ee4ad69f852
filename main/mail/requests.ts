import type { Handlers } from '../../bridge/operations.ts'
import type { MailMessage } from '../../bridge/records.ts'

// No mailbox can be connected yet: the requests answer as they will for a user who is not signed in.

const notConnected = (): never => {
  throw new Error('m365_non_connecte')
}

export const mailRequests = {
  microsoftAccount: () => null,
  connectMicrosoft: notConnected,
  disconnectMicrosoft: () => true,
  mailFolders: notConnected,
  linkMail: notConnected,
  fetchMail: notConnected,
  trackMail: () => true,
  sendMail: (message) => sendMail(message),
} satisfies Partial<Handlers>

/** Sends one mail from the user's own mailbox. */
export async function sendMail(_message: MailMessage): Promise<boolean> {
  return notConnected()
}

/** Ends the regular fetching of mail when it follows this site. */
export function stopMailTracking(_siteId: string): void {}
