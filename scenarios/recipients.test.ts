import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { addSite, endApplications, newHome, startApplication } from './application.ts'
import { FIRMS, KEPT, writeKeptFolder, writtenIn } from './keptFolder.ts'
import { startMailbox } from './mailbox.ts'
import { hearingTheMeeting, meetingSite, reportScreens } from './meeting.ts'
import { Providers, startConnected, withProviders } from './providers.ts'

afterAll(endApplications)

const ADVERSARY = 'lebrun@avocat-adverse.example'
const ADVERTISER = 'offres@promo-outillage.example'
const NOTES = `Yann : je pose les châssis du préau pour le ${writtenIn(9)}.\nThomas : je transmets les fiches pour le ${writtenIn(5)}.`

test(
  'on a folder as it is kept, a report reaches the firms and not whoever else has written',
  { timeout: 240_000 },
  async () => {
    const [providers, { mailbox, env }] = await Promise.all([Providers.start(), startMailbox()])
    providers.script = hearingTheMeeting()
    const home = newHome()
    addSite(home, meetingSite('GAR', 'Gare'))
    const folder = await writeKeptFolder(home)
    const receive = (name: string, from: string, subject: string) => {
      mkdirSync(join(folder, '06 Courriels'), { recursive: true })
      const head = `From: ${from}\r\nSubject: ${subject}\r\nDate: ${new Date().toUTCString()}`
      writeFileSync(join(folder, '06 Courriels', `${name}.eml`), `${head}\r\n\r\nVeuillez trouver notre courrier.\r\n`)
    }
    receive('Avocat', `Me Lebrun <${ADVERSARY}>`, 'Mise en demeure')

    let app = await startConnected(providers, 'openai', { home, env })
    let user = reportScreens(app)
    app.desk.answer('zenity', folder)
    await app.page
      .getByRole('button', { name: /Ouvrir/ })
      .first()
      .click()
    await app.page.getByText(`${KEPT.files + 1} pièces au dossier`).waitFor()
    const rail = (text: string) => app.page.getByRole('navigation').getByText(text, { exact: true }).click()
    async function draftReport(): Promise<void> {
      await rail('CR')
      await user.press('Nouveau compte-rendu')
      await app.page.getByRole('textbox', { name: 'Coller une transcription' }).fill(NOTES)
      await user.press('Générer le compte-rendu')
      await user.see('Brouillon prêt')
    }

    await draftReport()

    await user.see('n°13')
    await user.see('Yann Le Goff (Menuiserie Le Goff), Thomas Riou (Élec’Ouest)')
    expect(await app.page.getByRole('button', { name: 'Diffuser' }).textContent()).toBe('Diffuser')
    expect(await app.page.locator('.report-recipients').innerText()).toContain(ADVERSARY)
    await user.press('Les ajouter tous')
    await app.page.getByRole('button', { name: `Ne pas envoyer de compte-rendu à ${ADVERTISER}` }).click()

    await user.press('Diffuser depuis ma boîte à 3 destinataires')
    await user.see('envoyé à 3 destinataires')

    const firms = [FIRMS.joiner, FIRMS.power, FIRMS.shell].map(({ email }) => email)
    expect(mailbox.sent[0]!.to.toSorted()).toEqual(firms.toSorted())
    await user.press('Fermer')

    // Another site, another start and another mail of each.
    await user.open('GAR')
    expect(await app.quit()).toBe(0)
    receive('Avocat 2', `Me Lebrun <${ADVERSARY}>`, 'Relance')
    receive('Promo 2', `Promo Outillage <${ADVERTISER}>`, '-40 %')
    app = await startApplication(withProviders(providers, { home, env, keyStore: true }))
    user = reportScreens(app)
    await user.open('GSG')
    // The three mails, and the report.
    await app.page.getByText(`${KEPT.files + 4} pièces au dossier`).waitFor()
    await draftReport()
    await user.see('n°14')
    const people = app.page.locator('.report-recipients')

    expect(await people.innerText()).toMatch(new RegExp(`accord :[^]*${ADVERSARY}[^]*1 personne écartée`))
    await user.press('Diffuser depuis ma boîte à 3 destinataires')
    await user.see('envoyé à 3 destinataires')
    expect(mailbox.sent[1]!.to).toEqual(mailbox.sent[0]!.to)
    await user.press('Fermer')

    receive('Avocat 3', `Me Lebrun <${ADVERSARY}>`, 'Assignation')
    // The two reports, and the four mails.
    await app.page.getByText(`${KEPT.files + 6} pièces au dossier`).waitFor()
    await draftReport()
    await user.see('n°15')
    await user.press('Diffuser depuis ma boîte à 3 destinataires')
    await user.see('envoyé à 3 destinataires')
    expect(mailbox.sent[2]!.to).toEqual(mailbox.sent[0]!.to)
    await app.kill()
    providers.stop()
    mailbox.stop()
  },
)
