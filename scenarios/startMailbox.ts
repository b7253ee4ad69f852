import { Mailbox, TOKEN } from '../main/mail/testing/standInMailbox.ts'

export { type Mailbox, OWNER } from '../main/mail/testing/standInMailbox.ts'

// A Microsoft 365 mailbox for a scenario. An application that is started with its `env` is signed in to it:
//
//   const { mailbox, env } = await startMailbox()
//   const app = await startApplication({ env })
//   mailbox.receive({ from, subject, text })     a mail comes in; `mailbox.sent` holds those that left
//   mailbox.stop()

export async function startMailbox(): Promise<{ mailbox: Mailbox; env: Record<string, string> }> {
  const mailbox = await Mailbox.start()
  return { mailbox, env: { QUILLBEAM_GRAPH: mailbox.address, QUILLBEAM_GRAPH_TOKEN: TOKEN } }
}
