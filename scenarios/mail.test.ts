import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { largeSite } from '../core/demo/largeSite.ts'
import { CLIENT_ID, Microsoft } from '../main/mail/testing/standInMicrosoft.ts'
import { addSite, endApplications, filesHolding, newHome, openView, startApplication } from './scenarioApplication.ts'
import { OWNER } from './startMailbox.ts'
import { withKeyStore } from './startConnected.ts'

const microsoft = await Microsoft.start()
const { mailbox } = microsoft
afterAll(async () => {
  await endApplications()
  microsoft.stop()
})

const PARC = 'AAMk/parc='
const imported = (file: string) => `--import=${new URL(`../main/${file}`, import.meta.url).href}`
const env = {
  NODE_OPTIONS: `${imported('models/testing/detour.ts')} ${imported('mail/testing/registered.ts')}`,
  NODE_EXTRA_CA_CERTS: microsoft.certificate.path,
  SERVICES_PORT: String(microsoft.port),
  REGISTERED_AS: CLIENT_ID,
  HTTPS_PROXY: '',
  https_proxy: '',
}

test('signed in once, the site’s mail comes whole through a kill, and a reminder leaves by the mailbox', async () => {
  const home = newHome()
  const site = largeSite({ pieces: 0, length: 0, actions: 12, journal: 0 }, 'gqu')
  site.site = { ...site.site, name: 'Résidence du Parc' }
  addSite(home, site)
  const emails = join(home, 'Résidence du Parc', 'Emails')
  const mime = Buffer.from('From: lea@etanche.example\r\nSubject: Cage C\r\n\r\nAcrot\xe8res livr\xe9s.', 'latin1')
  const attachments = [{ name: 'Bon de livraison.txt', bytes: Buffer.from('Douze acrotères') }]
  mailbox.receive({ folder: PARC, subject: 'Planning de la semaine' })
  mailbox.receive({ folder: PARC, subject: 'Cage C', mime, attachments })
  const signed = mailbox.receive({ folder: PARC, subject: 'Avenant signé' })
  const held = Promise.withResolvers<void>()
  mailbox.trouble = (url) => (url.pathname.endsWith('attachments') ? new Promise(() => held.resolve()) : undefined)

  const first = await startApplication(withKeyStore({ home, env }))
  await openView(first.page, 'Réglages')
  await first.page.getByText('Se connecter avec Microsoft').click()
  await microsoft.signIn((await first.desk.asked('login.microsoftonline.com/organizations')).args[0]!)
  await first.page.getByText(`Microsoft 365 — ${OWNER.name} · ${OWNER.email}`).waitFor()
  await openView(first.page, 'Boîte')
  await first.page.getByText('Lier et relever').click()
  await held.promise
  await first.kill()
  expect(readdirSync(emails).join()).not.toContain('Cage C')

  mailbox.trouble = (url) => (url.pathname.includes(encodeURIComponent(signed.id)) ? { status: 500 } : undefined)
  const app = await startApplication(withKeyStore({ home, env }))
  const { page } = app
  await page.locator('.feed').getByText('Bon de livraison').waitFor()
  await openView(page, 'Boîte')
  for (const name of ['Cage C', 'Planning de la semaine']) await page.getByRole('heading', { name }).waitFor()
  await page.locator('.mailbox-left').getByText('Avenant signé').waitFor()
  expect(readFileSync(join(emails, readdirSync(emails)[0]!, 'message.eml'))).toEqual(mime)
  await page.getByText('Relever maintenant').click()
  await page.getByText('Rien de nouveau.').waitFor()
  expect(readdirSync(emails)).toHaveLength(2)

  await openView(page, 'Dossier')
  await page.getByRole('button', { name: 'Relances', exact: true }).click()
  const reminder = page.locator('.proposal').first()
  const shown = await reminder.locator('.proposal-address').innerText()
  await reminder.getByRole('button', { name: /^Envoyer/ }).dblclick()
  await reminder.getByText(`depuis ${OWNER.email}`).getByText('Envoyée').waitFor()
  expect(mailbox.sent.map(({ to }) => to)).toEqual([[/[\w.-]+@[\w.-]+/.exec(shown)?.[0]]])

  // Somebody on the way answers in the mailbox's place; the next time it refuses.
  const other = page.locator('.proposal').nth(1)
  const sendOther = () => other.getByRole('button', { name: /^Envoyer/ }).click()
  mailbox.trouble = () => ({ status: 200, body: Buffer.from('<html>Portail</html>') })
  await sendOther()
  await other.getByText('le message est peut-être parti').waitFor()
  mailbox.trouble = () => ({ status: 429 })
  await sendOther()
  await page
    .getByRole('dialog')
    .getByRole('button', { name: /^Envoyer/ })
    .click()
  await page.getByText('Microsoft 365 limite les requêtes').waitFor()
  await other.getByText('le message est peut-être parti').waitFor()
  mailbox.trouble = null

  const mail = { to: 'a@x.fr', subject: '', body: '', attachments: [join(app.data, 'quillbeam.db')] }
  await expect(app.ask('sendMail', 'gqu', mail)).rejects.toThrow('chemin_non_autorise')
  for (const secret of microsoft.secrets) expect(filesHolding(app.data, secret)).toEqual([])

  await openView(page, 'Réglages')
  await page.getByRole('button', { name: 'Déconnecter' }).click()
  await page.getByText('Compte déconnecté').waitFor()
  expect(await app.ask('microsoftAccount')).toBeNull()
  expect(await app.quit()).toBe(0)
})
