/*
 * Two paths through the built-in example are played here. Without a model, a newcomer takes the
 * supplied draft in French and in English, is cut off by a kill, resumes on the same home and
 * exports the PDF; the database is then read to show that the example left no trace of real work.
 * With a model, the draft is generated from the transcript file as it stands on disk. Labels come
 * from the same translator as the application's, so the steps read alike in both languages.
 */
import { execFileSync } from 'node:child_process'
import { appendFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterAll, expect, onTestFinished, test } from 'vitest'
import { TUTORIAL_TRANSCRIPT } from '../core/demo/tutorialMeeting.ts'
import { type Film, NARRATION } from '../locales/narration.ts'
import { type Language, translator } from '../locales/text.ts'
import { Base, ENCRYPTION_REFUSED } from '../main/app/database.ts'
import { type Application, endApplications, newHome, startApplication } from './scenarioApplication.ts'
import { Providers, startConnected } from './startConnected.ts'
import { scriptedModel } from './scriptedModel.ts'

afterAll(endApplications)

const OWNER = '.tutorial [data-first-owner]'
/**
 * The exact name keeps longer labels out, and `last()` settles the case where several buttons
 * share one name.
 */
const button = (app: Application, name: string) => app.page.getByRole('button', { name, exact: true }).last()
const currentStep = (app: Application) => app.page.locator('.tutorial-steps [aria-current="step"]').innerText()

test.each([
  ['fr', 'fr_FR.UTF-8'],
  ['en', 'en_GB.UTF-8'],
] as const)(
  'a newcomer (%s) goes from the terms to a corrected example PDF, through a power cut',
  async (language, LANG) => {
    const t = translator(language)
    // The language is given by `LANG` alone. The object is made once, so the second start finds
    // the same home.
    const start = { home: newHome({ newcomer: true }), env: { LANG } }
    let app = await startApplication(start)
    await app.page.getByText(t('terms.accept')).click()
    await app.page.getByText(t('consent.without')).click()
    await button(app, t('tutorial.start')).click()
    await button(app, t('tutorial.listen')).click()
    await app.desk.asked('05-Reunion-voix-synthetique.mp3')
    const site = (await app.ask('listSites')).find(({ tutorial }) => tutorial)!

    // No player exists until the film is asked for.
    expect(await app.page.locator('video').count()).toBe(0)
    await button(app, t('tutorial.video')).click()
    await expectFilm(app, 'dossier', language)
    await button(app, t('tutorial.source')).click()
    await app.page.getByText('Je transmettrai le plan d’éclairage').filter({ visible: true }).waitFor()
    // The video button was not pressed again: a film left open on one step is followed by the film
    // of the next.
    await expectFilm(app, 'report', language)
    await button(app, t('tutorial.video')).click()

    // The supplied draft would not tell of another meeting.
    const transcript = join(site.dir!, '04-Reunion-transcription.txt')
    appendFileSync(transcript, '\nCamille : Le hall est fermé.')
    await button(app, t('tutorial.prepared')).click()
    await app.page.getByRole('alert').getByText(t('tutorial.failed')).waitFor()
    // Writing the whole file removes the added line, and the same button then accepts the supplied
    // draft.
    writeFileSync(transcript, TUTORIAL_TRANSCRIPT)
    await button(app, t('tutorial.prepared')).click()

    await app.page.locator(OWNER).waitFor()
    await button(app, t('tutorial.goToOwner')).click()
    await expect.poll(() => isInView(app, OWNER)).toBe(true)
    // Typed at the keyboard and not filled in, so the name lands in the field only if the button
    // before also moved the focus there.
    await app.page.keyboard.type('Julien Marceau')
    // Waits until the name is in the stored state; a kill before that could lose it and make the
    // restart prove nothing.
    await expect
      .poll(async () => (await app.ask('loadState', site.id))?.reportDraft?.composition?.newActions[0]?.owner)
      .toBe('Julien Marceau')
    await app.kill()

    app = await startApplication(start)
    expect(await currentStep(app)).toContain(t('tutorial.steps.2'))
    // The restart leads back to the review, and export stays closed until the box is ticked.
    expect(await button(app, t('tutorial.export')).isDisabled()).toBe(true)
    await app.page.getByLabel(t('tutorial.reviewed')).check()
    await button(app, t('tutorial.export')).click()
    await expect.poll(() => isInView(app, '.tutorial-pdf')).toBe(true)
    await button(app, t('tutorial.openPdf')).click()
    const [pdf = ''] = (await app.desk.asked('.pdf')).args
    expect(pdf).toContain(join(site.dir!, 'Comptes-rendus', 'EX-001'))
    // Runs of white space become one space, so a line break in the PDF cannot come between the
    // words; the dot in `d.éclairage` takes either form of apostrophe.
    const printed = execFileSync('pdftotext', [pdf, '-'], { encoding: 'utf8' }).replace(/\s+/g, ' ')
    expect(printed).toMatch(/plan d.éclairage du hall.*Julien Marceau.*EXEMPLE FICTIF/)
    expect(printed).not.toContain('À confirmer')
    await app.page.getByRole('heading', { name: t('tutorial.done') }).waitFor()

    // A change after the export makes the PDF out of date: the review is current again and the
    // button that opens the PDF is gone.
    await app.page.locator(OWNER).fill('J. Marceau')
    expect(await currentStep(app)).toContain(t('tutorial.steps.2'))
    expect(await button(app, t('tutorial.openPdf')).count()).toBe(0)
    expect(await app.quit()).toBe(0)

    expect(app.desk.calls().filter(({ args }) => args.some((arg) => arg.startsWith('mailto:')))).toEqual([])
    // Opened only after the application has quit, so what is read is its final state.
    const base = Base.open(join(app.data, 'quillbeam.db'), ENCRYPTION_REFUSED)
    expect([...base.listDocs('cr_issued'), ...base.listDocs('execution')]).toEqual([])
    // The action of the example stays in its draft: the register is empty and the report has not
    // been issued.
    expect(base.getDoc('state', site.id)).toMatchObject({ actions: [], reports: [{ status: 'draft' }] })
    base.close()
  },
)

test('with a model, the example is generated from the transcript as the learner has left it', async () => {
  const t = translator('fr')
  const providers = await Providers.start()
  // Registered at once, so the providers stop even if a later line fails.
  onTestFinished(() => providers.stop())
  providers.script = scriptedModel
  const app = await startConnected(providers, 'ollama', { treatments: ['report'] })
  await button(app, t('tutorial.start')).click()
  await button(app, t('tutorial.source')).click()
  await button(app, t('tutorial.generate')).waitFor()
  const site = (await app.ask('listSites')).find(({ tutorial }) => tutorial)!
  appendFileSync(join(site.dir!, '04-Reunion-transcription.txt'), '\nCamille : Le hall est fermé.')
  await button(app, t('tutorial.generate')).click()
  await app.page.getByText(t('tutorial.generatedLabel')).waitFor()
  // The first button only prepares the request. The model gets no work until the second one, in
  // the report's own gate, is pressed.
  expect(providers.work()).toEqual([])

  await button(app, t('report.gate.generate')).click()
  await app.page.getByText(t('tutorial.reviewGenerated')).waitFor()
  // The line was added after the transcript had been shown, so finding it here proves that the
  // file was read again.
  expect(providers.work()[0]?.text).toContain('Le hall est fermé.')
  await app.page.getByText(t('tutorial.documentGenerated')).filter({ visible: true }).waitFor()
  await app.kill()
})

/** The film plays on from its last sentence, with a sound track, and its captions are its narration. */
async function expectFilm({ page }: Application, film: Film, language: Language): Promise<void> {
  const video = page.locator(`video[src$="${film}-${language}.mp4"]`)
  // Until the track has loaded there are no cues and the list is empty, which keeps the poll
  // going.
  const captions = () =>
    video.evaluate(({ textTracks }: HTMLVideoElement) =>
      [...(textTracks[0]?.cues ?? [])].map((cue) => (cue as VTTCue).text),
    )
  await expect.poll(captions).toEqual(NARRATION[film][language])
  const from = await video.evaluate(async (player: HTMLVideoElement) => {
    const last = [...player.textTracks[0]!.cues!].at(-1)!
    // Browsers let muted media play without a user gesture. The sound track is still decoded,
    // which the last check relies on.
    player.muted = true
    await player.play()
    player.currentTime = last.startTime
    // The seek ends in a later task, so a listener added just after setting the time cannot miss
    // it.
    await new Promise((resolve) => player.addEventListener('seeked', resolve, { once: true }))
    return { asked: last.startTime, landed: player.currentTime }
  })
  // For a last sentence at 30 s, the player must land after 29.9 s and then play past 30.2 s. A
  // film that cannot be sought, or that stops there, fails one of the two.
  expect(from.landed).toBeGreaterThan(from.asked - 0.1)
  await expect
    .poll(() => video.evaluate((player: HTMLVideoElement) => player.currentTime))
    .toBeGreaterThan(from.asked + 0.2)
  expect(await video.evaluate((player) => Reflect.get(player, 'webkitAudioDecodedByteCount'))).toBeGreaterThan(0)
}

/**
 * Tests one point, 8 pixels in from the left edge at mid-height: a box at left 100, top 200,
 * height 40 gives (108, 220). The answer is false if the element is missing, if the point is
 * outside the window, or if something else covers it.
 */
function isInView({ page }: Application, selector: string): Promise<boolean> {
  return page.evaluate((wanted) => {
    const element = document.querySelector(wanted)
    const box = element?.getBoundingClientRect()
    return !!box && element!.contains(document.elementFromPoint(box.left + 8, box.top + box.height / 2))
  }, selector)
}
