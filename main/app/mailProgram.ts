import { mailAddress, recipientLine } from '../../bridge/mailtoAddress.ts'
import type { OutgoingMail } from '../../bridge/bridgeRecords.ts'
import { refuse } from '../../core/failureCodes.ts'
import { getWin } from './engine.ts'
import { shell } from './runningShell.ts'
import { tm } from './lookUpText.ts'

// A mail program gets a mail as an address, which each system cuts or refuses beyond some length. What does not fit goes by
// the clipboard, and the mail itself says so: that is where the user then looks.

/** Windows hands on 2,083 characters; elsewhere it is about the longest argument of a program. */
const longestAddress = (platform: NodeJS.Platform): number => (platform === 'win32' ? 2000 : 120_000)

type Mail = Pick<OutgoingMail, 'to' | 'subject' | 'body'>

/** Opens a mail in the user's own mail program. Fails when none takes it. */
export async function openMail(mail: Mail, platform = process.platform): Promise<void> {
  const key = platform === 'darwin' ? '⌘V' : 'Ctrl+V'
  const ways: { mail: Mail; copied?: string }[] = [
    { mail },
    { mail: { ...mail, body: tm('main.mail.pasteText', { key }) }, copied: mail.body },
    {
      mail: { ...mail, to: '', body: tm('main.mail.pasteAll', { key }) },
      copied: `${recipientLine(mail, platform)}\n\n${mail.body}`,
    },
  ]
  const fits = ({ mail: one }: { mail: Mail }) => mailAddress(one, platform).length <= longestAddress(platform)
  const way = ways.find(fits) ?? refuse('message_trop_long')
  if (way.copied) await copy(way.copied)
  await shell().desk.openAddress(mailAddress(way.mail, platform))
}

/** The user has just clicked in the window, which alone reaches the clipboard of every system. */
async function copy(text: string): Promise<void> {
  const window = getWin() ?? refuse('message_trop_long')
  await window.run(`navigator.clipboard.writeText(${JSON.stringify(text)})`).catch((cause) => {
    refuse('message_trop_long', { cause })
  })
}
