/*
 * Fills a mailbox with 500 long messages, lets it answer slowly, and has the application fetch
 * them all. The fetch is held against the time that the mailbox itself spent answering, and the
 * longest wait of the window during it is reported too.
 */
import { setTimeout as wait } from 'node:timers/promises'
import { largeSite } from '../core/demo/largeSite.ts'
import { addSite, endApplications, newHome, startApplication } from '../scenarios/scenarioApplication.ts'
import { startMailbox } from '../scenarios/startMailbox.ts'
import { longestWait, report, reportWait } from './tools/measure.ts'

const MESSAGES = 500
const ANSWER_MS = 50

/** A first fetch from a mailbox that takes its time, while the user goes on working. */
export async function run(): Promise<void> {
  const { mailbox, env } = await startMailbox()
  const home = newHome()
  addSite(home, largeSite({ pieces: 3, length: 300, actions: 3, journal: 3 }, 'gqu'))
  // The sentence has 56 characters with its final space, so each message carries 16,800.
  const text = 'Les acrotères de la cage C seront livrés le 24 juillet. '.repeat(300)
  for (let count = 0; count < MESSAGES; count++) mailbox.receive({ folder: 'AAMk/parc=', text })
  let answering = 0
  // Adds up the time really waited, since a timer may fire later than the 50 ms asked for.
  mailbox.trouble = async () => {
    const start = performance.now()
    await wait(ANSWER_MS)
    answering += performance.now() - start
  }
  try {
    const app = await startApplication({ home, env })
    await app.page.getByText('surveillé').first().waitFor()
    await app.ask('linkMail', 'gqu', { folderId: 'AAMk/parc=', folderName: 'Parc', inbox: false })
    const start = performance.now()
    const waited = await longestWait(app.page, () => app.ask('fetchMail', 'gqu', []))
    report(`${MESSAGES} messages fetched`, performance.now() - start, 'the mailbox’s own answers', answering, 1.2)
    reportWait(waited, 100)
  } finally {
    mailbox.stop()
    await endApplications()
  }
}
