import { execFileSync } from 'node:child_process'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { afterAll, expect, test } from 'vitest'
import { type Application, endApplications, newHome, openView, startApplication } from './scenarioApplication.ts'
import { Connector } from './connectByClicks.ts'
import { dayIn, FIRMS, KEPT, writeKeptFolder, writtenIn } from './keptFolder.ts'
import { startMailbox } from './startMailbox.ts'
import { addMicrophone, reportScreens } from './sampleMeeting.ts'
import { KEYS, Providers, withProviders } from './startConnected.ts'
import { scriptedModel } from './scriptedModel.ts'

// A week on a site, from the first start to the archive, by clicks alone.

const [providers, { mailbox, env }] = await Promise.all([Providers.start(), startMailbox()])
// The applications go first, while the services they call are still there.
afterAll(async () => {
  await endApplications()
  providers.stop()
  mailbox.stop()
})

/**
 * The words that the transcription returns, whatever was recorded. They hold a new action, a new
 * date for A-004, a decision and the date of the next meeting, 7 days on, to which the clock is
 * later set.
 */
const MEETING = [
  'Claire Vidal : Le gros œuvre est en retard sur le préau.',
  `${FIRMS.shell.contact} : Nous monterons un échafaudage le ${writtenIn(20)}.`,
  `${FIRMS.power.contact} : Pour A-004, nous transmettrons le ${writtenIn(16)}.`,
  `Claire Vidal : La teinte gris perle est retenue pour les halls. Prochaine réunion le ${writtenIn(7)}.`,
].join('\n')

/**
 * Read by the helpers at the moment of each call, so a new start has to assign both `app` and
 * `page` again or they would act on the closed window.
 */
let app: Application
let page: Page
let folder: string

/**
 * Hidden views may hold buttons with the same name, so only visible ones count, and the last of
 * them is pressed.
 */
const press = (name: string) => page.getByRole('button', { name, exact: true }).filter({ visible: true }).last().click()
const see = (text: string) => page.getByText(text).filter({ visible: true }).first().waitFor()
const worksheet = () => page.locator('article.worksheet')
const action = (ref: string) => page.locator(`#action-${ref}`)

test('a week on a site', { timeout: 300_000 }, async () => {
  // The mailbox's variables join those of the providers, and a key store comes with them by
  // default, as the model connected later has a key to keep.
  const options = withProviders(providers, { home: newHome({ newcomer: true }), env })
  addMicrophone(options.home!)
  providers.script = (call) => (call.service === 'transcription' ? MEETING : scriptedModel(call))
  app = await startApplication(options)
  page = app.page

  await learnOnTheExample()
  await openTheSite()
  await connectAModel()
  await takeInAPromise()
  await askAQuestion()
  await sendAReminder()
  await holdTheMeeting()
  expect(await app.quit()).toBe(0)

  app = await startApplication(options)
  page = app.page
  await seeWhatHasChanged()
  await archiveTheSite()
  expect(await app.quit()).toBe(0)

  // The reminder and the report, and nothing else: neither the example nor the validated proposals
  // may send a mail.
  expect(mailbox.sent).toHaveLength(2)
  expect(providers.faults).toEqual([])
  // With the `m` flag, `^` matches at each line of the journal, so one line whose second word
  // begins with `error` is enough to fail.
  expect(app.journal()).not.toMatch(/^\S+ error/m)
})

async function learnOnTheExample(): Promise<void> {
  await page.getByText('J’accepte ces conditions').click()
  await page.getByText('Continuer sans partager').click()
  const user = new Connector(page, 'fr')
  // No model is connected yet, so the example goes by its prepared draft.
  for (const step of ['start', 'source', 'prepared'] as const) await press(user.t(`tutorial.${step}`))
  await page.locator('.tutorial [data-first-owner]').fill('Julien Marceau')
  await page.getByLabel(user.t('tutorial.reviewed')).check()
  for (const step of ['export', 'openPdf'] as const) await press(user.t(`tutorial.${step}`))
  await see(user.t('tutorial.done'))
}

async function openTheSite(): Promise<void> {
  folder = await writeKeptFolder(app.home)
  app.desk.answer('zenity', folder)
  await press('Ouvrir mon chantier')
  await see(`${KEPT.files} pièces au dossier`)
  await openView(page, 'Registre')
  // The reminder and the report need these addresses later, and a promise will come in from the
  // first of them.
  for (const { company, email } of [FIRMS.roof, FIRMS.joiner]) {
    await page.getByLabel(`Adresse email — ${company}`).fill(email)
  }
  await openView(page, 'Réglages')
  // Both names must turn up under the reminder that is sent later.
  await page.getByLabel('Nom du cabinet').fill('Cabinet Vidal')
  await page.getByLabel('Votre nom', { exact: true }).fill('Claire Vidal')
  await press('Enregistrer')
  await see('Cabinet enregistré')
}

async function connectAModel(): Promise<void> {
  const user = new Connector(page, 'fr')
  await user.toChoice()
  await user.openGuide('Mistral')
  await user.openStep('mistral.test')
  await user.paste(KEYS.mistral)
  await user.submit()
  await see(user.t('connect.activation.activate'))
  // Connecting alone gives the model nothing to do; work may begin only once the treatments are
  // activated.
  expect(providers.work()).toEqual([])
  await user.press('connect.activation.activate')
  await see('5 traitements activés')
}

async function takeInAPromise(): Promise<void> {
  const text = `Bonjour,\n\nPour A-003, nous reprendrons le relevé le ${writtenIn(9)}.\n\n${FIRMS.roof.contact}`
  mailbox.receive({ from: FIRMS.roof.email, subject: 'Terrasse nord', text })
  mailbox.receive({ from: 'promo@outillage.example', subject: 'Soldes sur les perceuses' })
  await openView(page, 'Boîte')
  await press('Lier et relever')
  await see(`Reporter A-003 au ${writtenIn(9)}`)
  // Looked for after the other mail's proposal has appeared, when the mailbox has been read;
  // earlier, its absence would mean nothing.
  expect(await page.getByText('Soldes sur les perceuses').count()).toBe(0)
  await openView(page, 'Registre')
  // A promise only proposes: the register keeps the old deadline, 6 days past, until someone
  // validates the new one, 9 days ahead.
  expect(await action('A-003').textContent()).toContain(writtenIn(-6))

  await ask('Qu’est-ce qui a changé ?')
  await page.locator('.proposal', { hasText: 'A-003' }).getByText('Valider').click()
  await openView(page, 'Registre')
  await action('A-003').getByText(writtenIn(9)).waitFor()
  await action('A-003').getByText('reportée ×').waitFor()
}

async function askAQuestion(): Promise<void> {
  await ask('Quand sont livrées les menuiseries du préau ?')
  // `textContent()` fails if several elements match, so this also holds that one worksheet is
  // shown at a time.
  expect(await worksheet().textContent()).toContain(`ne pourront être livrés que le ${writtenIn(12)}`)
  await page
    .locator('.citation', { hasText: writtenIn(12) })
    .locator('.citation-piece')
    .click()
  // Following the citation must open the piece that holds the same date as the answer.
  await page.locator('.piece-text', { hasText: writtenIn(12) }).waitFor()
}

async function sendAReminder(): Promise<void> {
  await ask('Rédige les relances')
  const letter = page.locator('.proposal', { hasText: FIRMS.joiner.company })
  await letter.getByRole('button', { name: /^Envoyer/ }).click()
  await letter.getByText('Envoyée à').waitFor()
  // Matching against a list of one also fixes the number of mails sent so far. The `s` flag lets
  // the pattern run across the lines of the letter.
  expect(mailbox.sent).toMatchObject([
    { to: [FIRMS.joiner.email], body: expect.stringMatching(/A-002.*Claire Vidal.*Cabinet Vidal/s) },
  ])
}

async function holdTheMeeting(): Promise<void> {
  const screens = reportScreens(app)
  await openView(page, 'CR')
  await screens.press('Nouveau compte-rendu')
  await screens.press('Démarrer')
  await screens.consent()
  await screens.sound()
  await screens.press('Arrêter')
  await screens.press('Générer le compte-rendu')
  // The text typed here replaces the model's wording; it is looked for in the PDF and again in the
  // register after the restart.
  await page.getByLabel('Action A-015').fill('Monter l’échafaudage')
  await page.getByText('personnes qui ont écrit au chantier').waitFor()
  await screens.press('Diffuser depuis ma boîte')
  await see('PDF joint')
  await press('Fermer')

  // The first mail sent was the reminder, so the report is the next one.
  const [report] = mailbox.sent.slice(1)
  expect(report?.to).toEqual(expect.arrayContaining([FIRMS.roof.email, FIRMS.joiner.email]))
  // The advertiser wrote to the mailbox but not to the site. The backreference `\1` catches a
  // recipient listed twice.
  expect(report?.to.join()).not.toMatch(/promo|(legoff).*\1/)
  const pdf = join(folder, 'Comptes-rendus', report!.attachments![0]!.name)
  const printed = execFileSync('pdftotext', ['-layout', pdf, '-'], { encoding: 'utf8' })
  // Checks the order as well as the words: the decision, the new action, then A-004 with its
  // promised date. ` +` allows for the column spaces that `-layout` keeps.
  expect(printed).toMatch(new RegExp(`gris perle.*A-015 +Monter l’échafaudage.*A-004.*${writtenIn(16)}`, 's'))
}

async function seeWhatHasChanged(): Promise<void> {
  // Sets the clock of the page only, to the day of the next meeting; the reload makes the window
  // draw itself by that date.
  await page.clock.setFixedTime(`${dayIn(7)}T08:00`)
  await page.reload()
  await see(writtenIn(7))
  const text = 'Bonjour,\n\nA-002 est terminée : les menuiseries du préau sont posées.'
  mailbox.receive({
    from: FIRMS.joiner.email,
    subject: 'Menuiseries en place',
    text,
  })
  await openView(page, 'Boîte')
  await press('Relever maintenant')
  await see('Solder A-002')
  await ask('Qu’est-ce qui a changé ?')
  // `textContent` joins neighbouring elements without a space, hence `CR :A-006`.
  expect(await worksheet().textContent()).toMatch(
    /depuis le CR n°1.*A-002 est terminée.*dépassées depuis le dernier CR :A-006/,
  )
  await page.locator('.proposal', { hasText: 'sont posées' }).getByText('Valider').click()
  await see('Registre mis à jour')
}

async function archiveTheSite(): Promise<void> {
  await openView(page, 'Réglages')
  await press(`Archiver — ${KEPT.name}`)
  await press(`Confirmer l’archivage — ${KEPT.name}`)
  await see('Réactiver')
  await openView(page, 'Registre')
  // An archived site stays readable: the action typed during the meeting is still in its register,
  // which can also be exported.
  await see('Monter l’échafaudage')
  const workbook = join(app.home, 'Registre.xlsx')
  app.desk.answer('zenity', workbook)
  await press('Exporter le registre (Excel)')
  await see('Registre.xlsx')
}

/** Ends when the model has reviewed the answer. */
async function ask(question: string): Promise<void> {
  // Goes to the right view first, so a question can be asked from anywhere.
  await openView(page, 'Dossier')
  await page.locator('.ask-bar input').fill(question)
  await page.keyboard.press('Enter')
  // Filtering by the question keeps an earlier worksheet, already reviewed, from ending the wait
  // too soon.
  await worksheet().filter({ hasText: question }).getByRole('heading', { name: '(relu)' }).waitFor()
}
