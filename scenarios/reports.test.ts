/*
 * Takes meetings from a recording, pasted notes or a ready draft to an issued report, and checks
 * the outcome in the stored state, in the PDF as command-line tools read it, and in the mailbox.
 * Each test gets new providers, a new mailbox and a new home with two sites, held in variables
 * that the hooks reassign, so these tests have to run one after another. A restart passes the same
 * options again, which is how the next application finds the draft of the killed one.
 */
import { execFileSync } from 'node:child_process'
import { copyFileSync, readFileSync, statSync } from 'node:fs'
import { join } from 'node:path'
import { afterAll, afterEach, beforeEach, expect, test } from 'vitest'
import type { ActionEntry } from '../core/siteRecords.ts'
import { heardIn } from '../main/reports/testing/soundFiles.ts'
import { addSite, type Application, endApplications, newHome, startApplication } from './scenarioApplication.ts'
import { dayIn, writtenIn } from './keptFolder.ts'
import { type Mailbox, startMailbox } from './startMailbox.ts'
import { addMicrophone, hearingTheMeeting, meetingSite, reportScreens, withDraft } from './sampleMeeting.ts'
import { Providers, startConnected, withProviders } from './startConnected.ts'

let providers: Providers
let mailbox: Mailbox
let options: { home: string; env: Record<string, string> }

beforeEach(async () => {
  providers = await Providers.start()
  providers.script = hearingTheMeeting()
  const started = await startMailbox()
  mailbox = started.mailbox
  options = { home: newHome(), env: started.env }
  addMicrophone(options.home)
  addSite(options.home, meetingSite('GAR', 'Gare'))
  addSite(options.home, meetingSite('PAR', 'Parc'))
})
afterEach(() => {
  providers.stop()
  mailbox.stop()
})
afterAll(endApplications)

const LONG = 180_000
/**
 * execFileSync throws when the program fails, which fails the test. The output may reach 100 MB,
 * above Node's default of 1 MiB.
 */
const output = (program: string, ...args: string[]) => execFileSync(program, args, { encoding: 'utf8', maxBuffer: 1e8 })
const stored = async (app: Application, siteId: string) => (await app.ask('loadState', siteId))!

test(
  'a recorded meeting becomes an issued report, and pasted notes the next one in English',
  { timeout: LONG },
  async () => {
    const app = await startConnected(providers, 'openai', options)
    const { page } = app
    const { open, press, see, consent, endPart, sound, files } = reportScreens(app)
    await open('PAR')
    await press('Nouveau compte-rendu')
    await page.getByLabel('Date de la réunion').fill('02/03/2027')
    await press('Démarrer')
    await consent()
    await endPart()
    await see('1 partie rangée')
    await endPart()
    await see('2 parties rangées')
    await sound()
    await press('Arrêter')
    await see('3 parties · 0 min')
    // The register comes first in the folder and the parts follow in the order of recording; the
    // comparison below relies on it.
    const [register, ...parts] = files('Parc', 'Enregistrements').map((name) =>
      join(app.home, 'Parc', 'Enregistrements', name),
    )
    // Without the m flag the pattern has to cover the whole file, so the announcement is noted
    // once and not once for each part.
    expect(readFileSync(register!, 'utf8')).toMatch(/^\S+Z — réunion du 2027-03-02 — annonce lue .* annonce v3\n$/)

    await press('Générer le compte-rendu')
    await see('→ 20/03')
    const heard = providers.work().flatMap(({ audio }) => audio ?? [])
    // Compares the sound inside rather than the bytes of the files. Equal lists then mean that
    // each part was sent once and in order.
    const soundOf = async (file: Buffer) => (await heardIn(file)).sound.toString('base64')
    expect(await Promise.all(heard.map(soundOf))).toEqual(
      await Promise.all(parts.map((path) => soundOf(readFileSync(path)))),
    )
    // Each is a file of its own, with the head of one.
    expect(parts.map((path) => readFileSync(path).toString('hex', 0, 4))).toEqual(Array(3).fill('1a45dfa3'))
    await page.getByLabel('Action A-003').fill('Couler la dalle du local vélos')
    // Two clicks without a pause must send one message; mailbox.sent is matched below as a list of
    // one.
    await page.getByRole('button', { name: 'Diffuser depuis ma boîte à 3 destinataires' }).dblclick({ delay: 0 })
    await see('envoyé à 3 destinataires')

    const pdf = join(app.home, 'Parc', 'Comptes-rendus', 'PAR-001.pdf')
    const { actions, reports } = await stored(app, 'par')
    // The s flag lets .* run over line ends, so the pattern asks for these in order: the mark, the
    // action as reworded in the draft, both dates and the hash stored with the report.
    expect(output('pdftotext', '-layout', pdf, '-')).toMatch(
      new RegExp(
        `DIFFUSÉ.*A-003 +Couler la dalle du local vélos.*12/03/2027.*20/03/2027.*${reports[0]!.integrityHash}`,
        's',
      ),
    )
    expect(output('pdfinfo', pdf)).toMatch(
      /Title: +PAR-001 — Compte-rendu n°1\nSubject: +PAR-001 — Rédigé avec l’IA.*\(A4\)/s,
    )
    // The model expected in the metadata is read from the extraction request itself, not from a
    // fixed name.
    const { model } = providers.work().find(({ name }) => name === 'ExtractionCompteRendu')!
    expect(output('pdfinfo', '-meta', pdf)).toContain(`<qb:aiProvider>openai</qb:aiProvider>\n   <qb:aiModel>${model}`)
    expect(mailbox.sent).toMatchObject([{ to: ['lot0@par.example', 'lot1@par.example', 'lot2@par.example'] }])
    expect(mailbox.sent[0]!.attachments?.map(({ bytes }) => bytes.equals(readFileSync(pdf)))).toEqual([true])
    // The empty object leaves the second action unchecked; the first has moved to the day shown as
    // → 20/03.
    expect(actions).toMatchObject([{ deadline: '2027-03-20' }, {}, { ref: 'A-003', deadline: '2027-03-12' }])
    await press('Fermer')
    await see('Votre premier compte-rendu diffusé')

    await open('PAR', 'dossier')
    await page.getByRole('button', { name: 'Ce qui a changé', exact: true }).click()
    await expect.poll(() => page.locator('article.worksheet').textContent()).toMatch(/depuis le CR n°1.*A-001/s)

    // Saved past the page, which is then reloaded to take up the new language.
    await app.ask('saveSettings', { documentLanguage: 'en' })
    await page.reload()
    await open('PAR')
    await press('Nouveau compte-rendu')
    await page
      .getByRole('textbox', { name: 'Coller une transcription' })
      .fill('Ann Lee: We will paint the lobby on 18 March.')
    await page.getByLabel('Date de la réunion').fill('09/03/2027')
    await press('Générer le compte-rendu')
    await see('Actions opened in the meeting')
    await press('Diffuser')
    await see('envoyé à 3 destinataires')
    expect(mailbox.sent.slice(1)).toMatchObject([
      { subject: 'PAR-002 — Site meeting report no. 2 · Parc', body: expect.stringContaining('of 9 March 2027') },
    ])
    const english = pdf.replace('001', '002')
    expect(output('pdfinfo', english)).toMatch(/Report no\. 2\nSubject: +PAR-002 — Drafted with/)
    expect(output('pdftotext', english, '-')).toContain('Actions carried over from previous reports')
    expect([providers.faults, files('Parc', 'Comptes-rendus')]).toEqual([[], ['PAR-001.pdf', 'PAR-002.pdf']])

    const dictated = join(app.home, 'dictaphone.webm')
    copyFileSync(parts[0]!, dictated)
    app.desk.answer('zenity', dictated)
    await press('Fermer')
    await press('Nouveau compte-rendu')
    await press('Choisir')
    await see('dictaphone.webm')
    await press('Générer le compte-rendu')
    await see('Report no. 3')
    await app.kill()
  },
)

test(
  'a meeting confirms a day, settles two actions and carries one over, and a week later nobody is told otherwise',
  { timeout: LONG },
  async () => {
    const site = meetingSite('QUA', 'Quai', 4)
    const works = ['Livrer le portail', 'Remettre le PV de la grue', 'Fermer les cloisons', 'Choisir la teinte du hall']
    // Gives each action its own stakeholder and takes away its deadline. The first three then fall
    // due in 1, 2 and 3 days; spreading false adds nothing, so the fourth stays without a date.
    const actions = site.actions.map((action, i): ActionEntry => {
      const { deadline: _, ...undated } = action
      const due = { stakeholderId: site.stakeholders[i]!.id, owner: site.stakeholders[i]!.company }
      return { ...undated, ...due, description: works[i]!, postponements: [], ...(i < 3 && { deadline: dayIn(i + 1) }) }
    })
    addSite(options.home, { ...site, actions })
    const app = await startConnected(providers, 'openai', options)
    const { page } = app
    const { open, press, see } = reportScreens(app)
    await open('QUA')
    await press('Nouveau compte-rendu')
    await page
      .getByRole('textbox', { name: 'Coller une transcription' })
      .fill(
        `Léa : Pour A-001, nous livrerons le ${writtenIn(1)}.\nPaul : A-002, PV remis, soldé.\n` +
          'Paul : A-003, les cloisons sont fermées, soldé.\nLéa : A-004, la teinte reste à choisir.',
      )
    await press('Générer le compte-rendu')
    const named = page.locator('.draft-postponed')
    await named.waitFor()
    // A-001 was given the very day it already had, so it must be listed as unchanged and not as
    // postponed.
    expect(await named.innerText()).toMatch(
      /A-001 · échéance inchangée.*A-002 · .*A-004 · échéance inchangée \(sans date\).*solder au registre/s,
    )

    // The draft exists while the register changes; on the way back it must have dropped the two
    // closed actions.
    await open('QUA', 'register')
    for (const ref of ['A-002', 'A-003']) {
      await page.getByLabel(`Modifier ${ref}`).click()
      await press('Solder')
      await page.locator(`#action-${ref}`).waitFor({ state: 'detached' })
    }
    await open('QUA')
    expect(await named.innerText()).not.toMatch(/A-00[23]/)
    await press('Diffuser')
    await see('envoyé à 3 destinataires')
    const printed = output('pdftotext', '-layout', join(app.home, 'Quai', 'Comptes-rendus', 'QUA-001.pdf'), '-')
    // The lazy group skips whole lines, so others may stand between the two rows. The next check
    // bars A-002 and A-003 only at the start of a line.
    expect(printed).toMatch(/A-001 .* —\n(?:.*\n)*? *A-004 .* —\n/)
    expect(printed).not.toMatch(/^ *A-00[23]/m)
    // The stored piece still names all four, though two of them have no row in print.
    expect((await stored(app, 'qua')).pieces[0]?.refs).toEqual(['A-004', 'A-001', 'A-002', 'A-003'])

    // Day 7 is six days after the deadline of A-001. The page is reloaded to start under that
    // clock.
    await page.clock.setFixedTime(`${dayIn(7)}T08:00`)
    await page.reload()
    await open('QUA', 'dossier')
    const answer = async (label: string, title: string) => {
      await page.getByRole('button', { name: label, exact: true }).click()
      const sheet = page.locator('article.worksheet', { hasText: title })
      await sheet.getByRole('heading', { name: '(relu)' }).waitFor()
      return sheet.innerText()
    }
    const letters = await answer('Relances', 'Relances de la semaine')
    expect(letters).toMatch(/A-001/)
    // A-002 and A-003 are closed and A-004 has no date, so A-001 alone is chased. It must not be
    // called postponed, as its day was only confirmed.
    expect(letters).not.toMatch(/reportée|A-00[234]/)
    const agenda = await answer('Préparer la réunion', 'Réunion')
    expect(agenda).toMatch(/A-001/)
    expect(agenda).not.toMatch(/A-00[23]/)
    await app.kill()
  },
)

test(
  'killed at each step with another site open, a meeting loses only the part being recorded',
  { timeout: LONG },
  async () => {
    let app = await startConnected(providers, 'openai', options)
    let user = reportScreens(app)
    // Waits for the draft as stored, not as shown, since what is not stored is lost in a kill.
    // Both app and user are replaced, so the steps below must go through these variables and not
    // keep functions taken from the old ones.
    async function killWhen(draft: object): Promise<void> {
      await expect.poll(async () => (await stored(app, 'par')).reportDraft).toMatchObject(draft)
      await app.kill()
      app = await startApplication(withProviders(providers, options))
      user = reportScreens(app)
      await user.open('PAR')
    }

    await user.open('PAR')
    await user.press('Nouveau compte-rendu')
    await user.press('Démarrer')
    await user.consent()
    await user.open('GAR')
    await user.endPart()
    await killWhen({ recording: { parts: 1 } })
    await user.see('· interrompu')

    // Set before the click, so that the request is caught. It is let go after the restart, when
    // the application that asked is gone.
    const thinking = providers.hold(({ name }) => name === 'ExtractionCompteRendu')
    await user.press('Générer le compte-rendu')
    await thinking.arrived
    await user.open('GAR')
    await killWhen({ phase: 'run' })
    thinking.release()
    await user.see('La génération a été interrompue')

    providers.script = hearingTheMeeting()
    await user.press('Générer le compte-rendu')
    const sending = Promise.withResolvers<void>()
    // A promise that never settles leaves the message unanswered, while sending.resolve tells the
    // test that the request has arrived. Other requests get undefined.
    mailbox.trouble = (url) =>
      url.pathname.endsWith('/sendMail') ? (sending.resolve(), new Promise(() => {})) : undefined
    await user.press('Diffuser')
    await user.open('GAR')
    await sending.promise
    await killWhen({ phase: 'issued' })
    // Must come before the retry, which would hang the same way.
    mailbox.trouble = null
    await user.see('vérifiez vos Éléments envoyés')
    await user.press('Réessayer l’envoi')
    await user.see('envoyé à 3 destinataires')

    // One message, one report and one new action, though both the generation and the sending were
    // started twice.
    expect(mailbox.sent).toMatchObject([{ to: expect.arrayContaining(['lot0@par.example']) }])
    expect(await stored(app, 'par')).toMatchObject({ reports: [{ number: 1 }], actions: [{}, {}, { ref: 'A-003' }] })
    expect(await stored(app, 'gar')).toMatchObject({ reports: [], actions: [{}, {}], reportDraft: null })
    expect([user.files('Parc', 'Comptes-rendus'), user.files('Gare', '')]).toEqual([['PAR-001.pdf'], []])
    await app.kill()
  },
)

test(
  'a report of 460 actions, killed before its PDF, keeps its margins and its rows on every page',
  { timeout: LONG },
  async () => {
    // 400 actions of the site and 60 of the draft make the 460 rows counted below.
    addSite(options.home, withDraft(meetingSite('QUA', 'Quai', 400), 60))
    addMicrophone(options.home, { printing: false })
    const first = await startApplication(options)
    await reportScreens(first).open('QUA')
    await reportScreens(first).press('Diffuser')
    await expect.poll(async () => (await stored(first, 'qua')).reportDraft?.phase).toBe('issued')
    await first.kill()
    // Called again without switching printing off, so that the next start can make the PDF.
    addMicrophone(options.home)

    const app = await startApplication(options)
    const { open, press, see } = reportScreens(app)
    await open('QUA')
    await see('le message n’était pas encore parti')
    await press('Réessayer le PDF')
    await press('Réessayer l’envoi')
    await see('envoyé à 3 destinataires')
    expect(mailbox.sent).toHaveLength(1)

    const pdf = join(app.home, 'Quai', 'Comptes-rendus', 'QUA-001.pdf')
    expect(statSync(pdf).size).toBeLessThan(3 * 1024 * 1024)
    const words = output('pdftotext', '-bbox', pdf, '-').matchAll(
      /xMin="(.+?)" yMin="(.+?)" xMax="(.+?)" yMax="(.+?)"/g,
    )
    // The smallest distance from a word to an edge of the page, in points; A4 is 595 by 842. A
    // word from 40 to 200 across and 60 to 70 down gives min(40, 60, 395, 772) = 40, or 14.1 mm.
    const margins = Array.from(words, ([, left, top, right, bottom]) =>
      Math.min(+left!, +top!, 595 - +right!, 842 - +bottom!),
    )
    expect((Math.min(...margins) / 72) * 25.4).toBeGreaterThan(8)
    // pdftotext ends each page with a form feed, so the split leaves an empty piece at the end.
    const pages = output('pdftotext', '-layout', pdf, '-').split('\f').slice(0, -1)
    expect(pages.join('').match(/^ *A-\d{3} /gm)).toHaveLength(460)
    expect(pages.map((page) => /^ *QUA-001 +(\d+ \/ \d+)\s*$/m.exec(page)?.[1])).toEqual(
      pages.map((_, i) => `${i + 1} / ${pages.length}`),
    )
    // A page goes on with the table's headings and the first line of a row.
    for (const page of pages.slice(1))
      expect(page).toMatch(/^(?:\s*0\d +Actions.*)?\s*RÉF\. +ACTION.*\s+A-\d{3} |^\s*0\d /)
    expect(pages.at(-1)).toMatch(/Diffusion : 3 destinataires.*SHA-256/s)

    // A report id that the site does not have must be refused with a code.
    const unknown = { siteId: 'qua', reportId: 'none', dir: join(app.home, 'Quai'), reference: 'QUA-002' }
    await expect(app.ask('printReport', unknown)).rejects.toThrow('cr_introuvable')
  },
)
