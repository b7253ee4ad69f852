/*
 * Plays one meeting from start to sending, and takes seven pictures on the way. What the providers
 * do is changed between the presses: they hear the meeting, then fail, then recover.
 */
import type { Page } from 'playwright-core'
import { type Language, translator } from '../../locales/text.ts'
import { addSite, newHome } from '../../scenarios/scenarioApplication.ts'
import { startMailbox } from '../../scenarios/startMailbox.ts'
import { addMicrophone, hearingTheMeeting, meetingSite, reportScreens } from '../../scenarios/sampleMeeting.ts'
import { Providers, Reply, startConnected } from '../../scenarios/startConnected.ts'

/** A meeting from its consent to its issue, in an application of its own. All of it goes by the name "meeting". */
export async function photographMeeting(
  language: Language,
  locale: string,
  photograph: (page: Page, name: string) => Promise<void>,
): Promise<void> {
  // The two do not depend on each other, so they start together.
  const [providers, { mailbox, env }] = await Promise.all([Providers.start(), startMailbox()])
  providers.script = hearingTheMeeting()
  const home = newHome()
  addMicrophone(home)
  addSite(home, meetingSite('PAR', 'Résidence du Parc', 5))
  const app = await startConnected(providers, 'openai', { home, env: { ...env, LANG: locale } })
  const t = translator(language)
  const { open, press, see, consent, endPart, sound } = reportScreens(app, language)
  const shoot = (name: string) => photograph(app.page, `meeting-${name}`)
  try {
    await open('PAR')
    await press(t('report.list.new'))
    await shoot('1-source')
    await press(t('report.source.start'))
    await shoot('2-consent')
    await consent()
    for (let part = 0; part < 2; part++) await endPart()
    await sound()
    await shoot('3-recording')
    await press(t('report.source.stop'))
    // From here each request to the providers gets a 503, which brings up the failure; the working
    // script has to be back before the retry.
    providers.script = () => new Reply(503)
    await press(t('report.gate.generate'))
    await see(t('report.failure.noSwitch'))
    await shoot('4-failure')
    providers.script = hearingTheMeeting()
    // Set before the press, so that the chat request is caught. Once it has arrived the run is
    // photographed, and the release lets the sheet be finished.
    const thinking = providers.hold(({ service }) => service === 'chat')
    await press(t('report.failure.retry'))
    await thinking.arrived
    await shoot('5-run')
    thinking.release()
    await see(t('report.sheet.postponedApplied'))
    await shoot('6-sheet')
    await press(t('report.gate.issueFromMailbox'))
    await see(t('report.toast.sent'))
    await shoot('7-issued')
  } finally {
    // The application goes first, while what it talks to is still there.
    await app.kill()
    providers.stop()
    mailbox.stop()
  }
}
