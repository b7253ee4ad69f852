/*
 * Plays two meetings over two starts of the application and checks whose messages are filed and
 * who is sent the reports. Mail comes in two ways: as .eml files written into the kept folder, and
 * as messages put into the mailbox. Home, providers and mailbox outlive the first application, so
 * the second start works from what was stored. The steps form one chain, in which later counts
 * build on earlier ones.
 */
import { mkdirSync, readdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { type Application, endApplications, newHome, openView, startApplication } from './scenarioApplication.ts'
import { dayIn, FIRMS, KEPT, writeKeptFolder, writtenIn } from './keptFolder.ts'
import { startMailbox } from './startMailbox.ts'
import { hearingTheMeeting, reportScreens } from './sampleMeeting.ts'
import { Providers, startConnected, withProviders } from './startConnected.ts'

afterAll(endApplications)

const SITE_FOLDER = 'AAMk/parc='
/** He shares the first name of the mason's foreman. */
const ADVERTISER = 'Erwan Leroy <erwan.leroy@promo-outillage.example>'
const OFFICE = 'Secrétariat <secretariat@lebrun-avocats.example>'
const LAWYER = 'Maître Lebrun <lebrun@lebrun-avocats.example>'
const ROBOT = 'Thermibat <no-reply@factures-en-ligne.example>'
const DIRECTOR = 'Paul Derrien <paul@derrien-promotion.example>'
const firms = [FIRMS.shell, FIRMS.joiner, FIRMS.power].map(({ email }) => email).toSorted()

test(
  'over two meetings, only the site’s own people get its letters, its reports and a look into the mailbox',
  { timeout: 240_000 },
  async () => {
    const [providers, { mailbox, env }] = await Promise.all([Providers.start(), startMailbox()])
    providers.script = hearingTheMeeting()
    const home = newHome()
    const folder = await writeKeptFolder(home)
    // Writes a complete message: headers, an empty line, then the text, with CRLF at the line
    // ends. The name is both subject and file name, so two letters need two names.
    const receive = (name: string, from: string, text: string) => {
      mkdirSync(join(folder, '06 Courriels'), { recursive: true })
      const head = `From: ${from}\r\nSubject: ${name}\r\nDate: ${new Date().toUTCString()}\r\nContent-Type: text/plain; charset=utf-8`
      writeFileSync(join(folder, '06 Courriels', `${name}.eml`), `${head}\r\n\r\n${text}\r\n`)
    }
    receive('Offres', ADVERTISER, 'Nous livrerons vos clôtures le 24 du mois.')
    receive('Conclusions', OFFICE, `Maître Lebrun vous adressera ses conclusions le ${writtenIn(9)}.`)
    receive('Mise en demeure', LAWYER, 'Veuillez trouver notre courrier.')
    receive('Votre facture', ROBOT, 'Votre facture est disponible.')
    // Takes the address from between the angle brackets; a bare one, such as the joiner's, does
    // not match and is used as it is.
    const mails = (...letters: [from: string, subject: string][]) => {
      for (const [from, subject] of letters) mailbox.receive({ from: /<(.*)>/.exec(from)?.[1] ?? from, subject })
    }
    // Of the six messages put into the mailbox before the first start, two are to be filed: the
    // joiner's, for its sender, and the director's planning, for the folder it lies in. His other
    // message must stay out.
    mails([DIRECTOR, 'Ton entretien annuel'], [ADVERTISER, '-40 %'], [LAWYER, 'Assignation'], [ROBOT, 'Relevé'])
    mails([FIRMS.joiner.email, 'Teinte des châssis'])
    mailbox.receive({ folder: SITE_FOLDER, from: DIRECTOR, subject: 'TR: Planning' })

    let app = await startConnected(providers, 'openai', { home, env })
    let user = reportScreens(app)
    app.desk.answer('zenity', folder)
    await user.press('Ouvrir')
    await app.page.getByText(`${KEPT.files + 4} pièces au dossier`).waitFor()

    // Nobody's address is known yet. The firms' own are taken with one click.
    await openView(app.page, 'Boîte')
    await app.page.getByRole('combobox').selectOption({ label: '\u00a0\u00a0Résidence du Parc (1)' })
    await user.see('entreprises sans adresse ne sont pas suivies')
    await user.press('Prendre les 2 adresses')
    await user.press(`Prendre ${FIRMS.shell.email}`)
    await user.press('Lier et relever')
    const fetched = () => filed(folder)
    // Fetching goes on after the click, hence the poll. The names are compared once both are
    // there; the colon and the accent have gone from them.
    await expect.poll(fetched).toHaveLength(2)
    expect(fetched().toSorted()).toEqual(['TR Planning', 'Teinte des chassis'])

    await draftReport(
      app,
      `Erwan : je reprends le seuil pour le ${writtenIn(9)}.\nYann : je pose les châssis pour le ${writtenIn(5)}.`,
    )
    // The notes give first names alone, and the fields must show companies. Erwan is the
    // advertiser's first name too, yet the shell firm is expected.
    await expect.poll(() => owners(app)).toEqual([FIRMS.shell.company, FIRMS.joiner.company])
    await user.press('Sans adresse : .*Thermibat')
    // The director has to be added by hand. His line in the list is awaited before sending, since
    // three firms and he make the 4 on the button.
    const people = app.page.locator('.report-others')
    await people.getByText('Ajouter l’une des').click()
    await people.getByRole('button', { name: 'Envoyer les comptes-rendus à paul@' }).click()
    await app.page.locator('.report-recipients summary').click()
    await app.page.locator('.report-recipients li', { hasText: 'paul@derrien-promotion.example' }).waitFor()
    await user.press('Diffuser depuis ma boîte à 4 destinataires')
    await user.see('envoyé à 4 destinataires')
    const readers = [...firms, 'paul@derrien-promotion.example'].toSorted()
    expect(mailbox.sent[0]!.to.toSorted()).toEqual(readers)
    await user.press('Fermer')

    // Another week, another start and another mail of each.
    expect(await app.quit()).toBe(0)
    // One of these four is from a firm, which takes the filed messages from 2 to 3.
    mails(
      [DIRECTOR, 'Salaires de l’équipe'],
      [ADVERTISER, '-50 %'],
      [LAWYER, 'Audience'],
      [FIRMS.power.email, 'Câbles'],
    )
    receive('Relance', LAWYER, 'Sans réponse de votre part…')
    // Same home and mailbox, but no folder is chosen and no link made this time. The screens are
    // bound to one application, so they are taken anew.
    app = await startApplication(withProviders(providers, { home, env, keyStore: true }))
    user = reportScreens(app)
    await expect.poll(fetched).toHaveLength(3)
    expect(fetched()).toContain('Cables')

    // The director has the reports, and no more than them.
    await draftReport(app, 'Paul : je livrerai la signalétique le 14 avril.')
    await expect.poll(() => owners(app)).toEqual(['Paul'])
    await user.press('Diffuser depuis ma boîte à 4 destinataires')
    await user.see('envoyé à 4 destinataires')
    expect(mailbox.sent[1]!.to.toSorted()).toEqual(readers)
    await user.press('Fermer')

    // Thirty days on, the promises for day 5 and day 9 are overdue. The reload makes the page
    // start under the fixed clock.
    await app.page.clock.setFixedTime(`${dayIn(30)}T09:00`)
    await app.page.reload()
    await openView(app.page, 'Dossier')
    await app.page.getByRole('button', { name: 'Relances', exact: true }).click()
    const letters = app.page.locator('.proposal', { hasText: 'Relance' })
    await letters.first().waitFor()
    const addresses = (await letters.locator('.proposal-address').allInnerTexts()).flatMap(
      (text) => /[\w.-]+@[\w.-]+(?= ·)/.exec(text)?.[0] ?? [],
    )
    // Measured against the firms, not the readers: the director must not be found here either.
    expect(addresses.filter((address) => !firms.includes(address))).toEqual([])
    // An empty list would pass the check above, so at least two different addresses are required.
    expect(new Set(addresses).size).toBeGreaterThan(1)
    await app.kill()
    providers.stop()
    mailbox.stop()
  },
)

/** The subjects of the messages that were fetched; one that is on its way has a hidden folder. */
function filed(folder: string): string[] {
  const names = readdirSync(join(folder, 'Emails')).filter((name) => !name.startsWith('.'))
  // Drops the first and the last word of the folder name and keeps the subject between them,
  // spaces included.
  return names.map((name) => name.replace(/^\S+ | \S+$/g, ''))
}

async function draftReport(app: Application, notes: string): Promise<void> {
  const user = reportScreens(app)
  await openView(app.page, 'CR')
  await user.press('Nouveau compte-rendu')
  await app.page.getByRole('textbox', { name: 'Coller une transcription' }).fill(notes)
  await user.press('Générer le compte-rendu')
  await user.see('Brouillon prêt')
}

/**
 * Reads the fields as they stand and does not wait: with none on the page the list is empty.
 * Callers therefore poll.
 */
function owners({ page }: Application): Promise<string[]> {
  const fields = page.getByRole('textbox', { name: /^Responsable A-/ })
  return fields.evaluateAll((all) => all.map((field) => (field as HTMLInputElement).value))
}
