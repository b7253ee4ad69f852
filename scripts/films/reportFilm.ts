/*
 * Films how a report comes about, from a recording to the sent mail and the new action in the
 * register. Before the camera rolls, the mailbox and the model are connected, the site is opened
 * and the earlier meetings are issued unseen, so that the list and the register already have a
 * past. The meetings are taken in order, and the window is loaded anew on the day of each. Only
 * the last is left for the acts, which `shoot` plays one to a sentence.
 */
import { setTimeout as sleep } from 'node:timers/promises'
import type { Language } from '../../locales/text.ts'
import { newHome } from '../../scenarios/scenarioApplication.ts'
import { type Mailbox, startMailbox } from '../../scenarios/startMailbox.ts'
import { connectAndActivate, Providers, withProviders } from '../../scenarios/startConnected.ts'
import { type Act, type Folders, shoot } from './camera.ts'
import { type Meeting, meetingsIn } from './filmMeetings.ts'
import { CONTRACTORS, writeSite } from './filmSite.ts'
import { Studio } from './studio.ts'

/** A meeting is recorded, drafted, corrected and issued. Model and mailbox are the tests' stand-ins. */
export async function filmReport(language: Language, folders: Folders): Promise<void> {
  const [providers, { mailbox, env }] = await Promise.all([Providers.start(), startMailbox()])
  try {
    const home = newHome()
    const studio = await Studio.open(language, { ...withProviders(providers, { env, home }), home })
    await studio.app.ask('connectMicrosoft')
    await connectAndActivate(studio.app, providers, 'mistral', ['report', 'transcription'])
    const meetings = meetingsIn(language)
    for (const [i, meeting] of meetings.entries()) {
      // Set before the window can ask, and bound to this meeting. After the last pass it stays in
      // place, so the filmed recording gets the last meeting's words.
      providers.script = async ({ service }) => {
        // Lets the work be seen for a moment, as an instant answer would not.
        await sleep(1200)
        return service === 'transcription' ? meeting.transcript : meeting.extraction
      }
      await studio.beginDay(meeting.day)
      // Once is enough: the later days load the same window anew and go on with the site opened
      // here.
      if (i === 0) await openSite(studio, await writeSite(home, language))
      await studio.rail('reports').click()
      if (i < meetings.length - 1) await issueUnseen(studio, meeting)
    }
    // `last` is looked up again while waiting, so this ends when no message is left to cover the
    // picture.
    await studio.app.page.locator('.toasts > *').last().waitFor({ state: 'detached' })
    await shoot(studio, 'report', acts(studio, mailbox), folders)
  } finally {
    // Runs after a failed film too. The application is still open here; scripts/films.ts ends it
    // once this function has settled.
    providers.stop()
    mailbox.stop()
  }
}

function acts(studio: Studio, mailbox: Mailbox): Act[] {
  const { t } = studio
  const { page } = studio.app
  // The heading of one of the ways to make a report, so that the pointer rests beside its words
  // and not in the middle of its box.
  const source = (name: string) => page.getByRole('group', { name }).locator('strong')
  return [
    () => studio.glide(1150, 430),
    async () => {
      await studio.click(page.locator('.report-line').last(), 0.9)
      await sleep(1200)
      await studio.point(page.locator('.report-document').getByText('SHA-256'), 0.95)
    },
    async () => {
      await studio.click(studio.button(t('report.list.new')))
      await studio.point(source(t('report.source.record')), 1.1)
      await sleep(1000)
      await studio.point(source(t('report.source.paste')), 1.1)
      await sleep(1000)
      await studio.click(studio.button(t('report.source.start')))
      // Each switch in the dialog is clicked before the consent is confirmed.
      for (const answer of await page.getByRole('dialog').getByRole('switch').all()) await studio.click(answer)
      await studio.click(studio.button(t('report.consent.confirm')))
      // Shows that the recording has begun; the act must not end earlier, as the next one stops
      // it.
      await studio.button(t('report.source.stop')).waitFor()
      await sleep(800)
    },
    async () => {
      await studio.click(studio.button(t('report.source.stop')))
      await studio.button(t('report.source.continue')).waitFor()
      await studio.click(studio.button(t('report.gate.generate')))
      // The windows' action has an owner already; this is the field of the one that the model left
      // without.
      await studio.click(page.locator('[data-first-owner]'), 0.9)
      // Selects what the field holds, so that typing replaces it.
      await page.keyboard.press('Control+a')
      await studio.type(CONTRACTORS.GO.contact)
      await sleep(500)
    },
    async () => {
      // The two earlier reports may already be counted here, so only a growth in number proves
      // that this one left.
      const before = mailbox.sent.length
      await studio.click(page.getByRole('button', { name: t('report.gate.issueFromMailbox') }))
      await issued(studio)
      if (mailbox.sent.length === before) throw new Error('The report did not leave')
      await sleep(1500)
    },
    async () => {
      await studio.click(studio.button(t('common.close')))
      await studio.click(studio.rail('register'))
      // The tracker ends at A-017, so the action without a reference is expected under the next
      // number.
      await studio.point(page.locator('#action-A-018').getByText('A-018'), 1.1)
      await sleep(1500)
    },
    async () => {
      await studio.click(studio.rail('dossier'))
      await studio.point(page.getByLabel(t('shell.rail.openSite')), 0.8)
    },
  ]
}

async function openSite(studio: Studio, folder: string): Promise<void> {
  const { app, t } = studio
  // Has to be ready before the click, which opens the dialog that takes it.
  app.desk.answer('zenity', folder)
  await studio.button(t('tutorial.own')).click()
  // A first row shows that the folder has been read far enough to go on.
  await app.page.locator('.feed-worksheets .row').first().waitFor()
}

/** Issues the report of a meeting before the one that is filmed. */
async function issueUnseen(studio: Studio, { transcript }: Meeting): Promise<void> {
  // Pastes the transcript instead of recording it, which needs no consent and no waiting for
  // sound. The mail leaves through the same button as in the film.
  const { app, t } = studio
  await studio.button(t('report.list.new')).click()
  await app.page.getByRole('textbox', { name: t('report.source.paste') }).fill(transcript)
  await studio.button(t('report.gate.generate')).click()
  await app.page.getByRole('button', { name: t('report.gate.issueFromMailbox') }).click()
  await issued(studio)
  await studio.button(t('common.close')).click()
  // It is saved before the window is loaded anew.
  await sleep(2000)
}

async function issued({ app: { page }, t }: Studio): Promise<void> {
  // The button has to be enabled, not merely there: that is the sign that issuing has ended.
  // `exact` keeps out longer names which contain the same word.
  await page.getByRole('button', { name: t('common.close'), exact: true, disabled: false }).waitFor()
}
