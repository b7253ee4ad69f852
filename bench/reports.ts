/*
 * Drives one large site through the life of a report: typing into its draft, publishing it,
 * printing it again, and sending a recording for transcription. The steps depend on each other, as
 * printing needs the report that was just published. Printing is compared with a bare browser on
 * the same page, while typing and waiting are held against fixed limits. Transcription is measured
 * twice, over two providers that take the sound in different forms.
 */
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { largeSite } from '../core/demo/largeSite.ts'
import { recorded } from '../main/reports/testing/soundFiles.ts'
import { addSite, type Application, endApplications, newHome } from '../scenarios/scenarioApplication.ts'
import { startPlainPage } from '../scenarios/plainPage.ts'
import { meetingSite, reportScreens, withDraft } from '../scenarios/sampleMeeting.ts'
import { Providers, startConnected } from '../scenarios/startConnected.ts'
import { median, report } from './tools/measure.ts'

/** The page waits before it marks itself, and the main part once more after that. */
const [PAGE_WAIT_MS, SETTLE_MS] = [150, 400]

/** A report of 60 new and 400 carried-over actions on a site of 40 MB: typed in, printed; and a recording sent. */
export async function run(): Promise<void> {
  const home = newHome()
  const site = largeSite({ pieces: 2000, length: 20_000, actions: 400, journal: 5000 })
  addSite(home, withDraft({ ...site, actions: meetingSite('GQU', '', 400).actions }, 60))
  const dir = join(home, site.site.name)
  const providers = await Providers.start()
  try {
    const app = await startConnected(providers, 'openai', { home, treatments: ['transcription'] })
    const { open, press, see } = reportScreens(app)
    await open('GQU')
    for (const field of ['Synthèse', 'Action A-430']) await typing(app.page, field)
    await press('Diffuser')
    await see('PDF enregistré')
    // The report just published takes the number after those the site already had.
    await printing(app, dir, site.reports.length + 1)
    await transcribing(app, dir, 'as a form')
    await app.ask('connectModel', ...providers.pasted('openrouter'))
    // Loaded only after the second provider was connected, so that its connection is listed and
    // the revision handed back is the current one.
    const { routing } = await app.ask('loadSettings')
    const router = Object.values(routing!.connections).find(({ profile }) => profile.id === 'openrouter')!
    const assigned = await app.ask(
      'assignTreatment',
      'transcription',
      router.id,
      routing!.assignments.transcription.revision,
    )
    // Were the assignment refused, the second measure would go to the first provider again under
    // the wrong name.
    if (!assigned.ok) throw new Error(assigned.error)
    await transcribing(app, dir, 'as JSON')
  } finally {
    providers.stop()
    await endApplications()
  }
}

async function typing(page: Page, field: string): Promise<void> {
  await page.getByRole('textbox', { name: field }).click()
  // The time runs from the key event's own stamp, so waiting in the queue counts too. A timer set
  // within an animation frame fires after that frame's work, which stands for the moment of
  // drawing.
  await page.evaluate(`
    globalThis.keys = []
    onkeydown = ({ timeStamp }) => requestAnimationFrame(() => setTimeout(() => keys.push(performance.now() - timeStamp)))`)
  await page.keyboard.type(' et la reprise des acrotères de la zone B', { delay: 120 })
  const times = (await page.evaluate<number[]>('keys')).toSorted((a, b) => a - b)
  report(`a key typed in "${field}", until drawn`, middle(times), 'what is not felt', 50, 1)
  console.log(`  the slowest of ${times.length}: ${times.at(-1)!.toFixed(0)} ms`)
}

async function printing(app: Application, dir: string, number: number): Promise<void> {
  // Report 7 becomes cr-gqu-007 with the reference GQU-007.
  const digits = String(number).padStart(3, '0')
  const request = { siteId: 'gqu', reportId: `cr-gqu-${digits}`, dir, reference: `GQU-${digits}` }
  const stored = JSON.stringify(await app.ask('loadReport', 'gqu', request.reportId))
  const served = await startPlainPage()
  async function printPlainly(): Promise<void> {
    const page = await served.browser.newPage()
    // Puts the stored report in place before the page's own scripts run, so the page finds it
    // without the application behind it.
    await page.addInitScript(`globalThis.quillbeam = { loadReport: async () => (${stored}) }`)
    await page.goto(`${served.address}#print=gqu/${request.reportId}`)
    await page.waitForFunction(`document.documentElement.dataset.print === 'ready'`)
    await page.pdf({ preferCSSPageSize: true, printBackground: true })
    // Closing is not waited for, as it would count as printing time.
    void page.close().catch(() => {})
  }
  // By turns, so that both meet the same machine.
  const [ours, plain]: [number[], number[]] = [[], []]
  for (let round = 0; round < 5; round++) {
    // Fixed waits are taken off so that only work is compared. With 1550 ms measured here and 950
    // ms for the plain page, 1000 stands against 800, a ratio of 1.25. Each median of one run
    // prints twice and counts the second.
    ours.push((await median(1, () => app.ask('printReport', request))) - PAGE_WAIT_MS - SETTLE_MS)
    plain.push((await median(1, printPlainly)) - PAGE_WAIT_MS)
  }
  await served.close()
  report('that report printed, marked and filed', middle(ours), 'the same browser on the same page', middle(plain), 1.5)
}

/**
 * Sorts a copy. An even number of times gives the upper of the two middle ones: the third of four.
 */
function middle(times: number[]): number {
  return times.toSorted((a, b) => a - b)[times.length >> 1]!
}

async function transcribing(app: Application, dir: string, how: string): Promise<void> {
  const path = join(dir, 'Comptes-rendus', 'meeting.m4a')
  // 4200 seconds are the 70 minutes named in the report. The folder must exist by now, since
  // writing a file does not make it.
  writeFileSync(path, await recorded('m4a', 4200, { bytes: 700 }))
  // Small requests follow one another until the transcription ends, and the slowest is kept. The
  // flag is set on failure too, so the loop ends, and awaiting the transcription afterwards then
  // raises its error.
  const longest = await app.page.evaluate<number>(`(async () => {
    let [done, longest] = [false, 0]
    const heard = quillbeam.transcribe('gqu', ${JSON.stringify(path)}).finally(() => (done = true))
    while (!done) {
      const began = performance.now()
      await quillbeam.listSites()
      longest = Math.max(longest, performance.now() - began)
    }
    await heard
    return longest
  })()`)
  report(
    `the longest wait of another request while 70 minutes of sound are sent ${how}`,
    longest,
    'what is not felt',
    100,
    1,
  )
}
