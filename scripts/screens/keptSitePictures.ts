/*
 * Opens a folder of files as a site, fills in its sheet, asks for the outstanding work and then
 * adds a workbook that raises a question. The steps share one application and one home, so
 * KEPT_SITE goes first and in its order; DOUBTFUL_LIST writes into the folder that its first step
 * made.
 */
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { writeWorkbook } from '../../indexer/writeWorkbook.ts'
import type { Translate } from '../../locales/text.ts'
import type { Application } from '../../scenarios/scenarioApplication.ts'
import { dayIn, KEPT, writeKeptFolder } from '../../scenarios/keptFolder.ts'

/** The dossier of a real site: a long name, a filled sheet, a register and the morning's worksheets. */
export const KEPT_SITE: { name: string; act: (app: Application, t: Translate) => Promise<unknown> }[] = [
  {
    name: 'app-kept-home',
    async act({ home, desk, page }, t) {
      desk.answer('zenity', await writeKeptFolder(home))
      await page.getByLabel(t('shell.rail.openSite')).click()
      // The count in the text makes this wait last until all of the files are available, not
      // merely the first.
      await page.getByText(t('dossier.view.pieceAvailable', { count: KEPT.files })).waitFor()
      await page.getByText(t('dossier.feed.sheet'), { exact: true }).click()
      await page.getByLabel(t('site.field.commune')).fill('Saint-Jacques-de-la-Lande')
      await page.getByLabel(t('site.field.client'), { exact: true }).fill('Communauté de communes du Pays de Vilaine')
      await page.getByLabel(t('site.field.cadence')).fill('le mercredi à 14h')
      await page.keyboard.press('Enter')
    },
  },
  {
    name: 'app-kept-outstanding',
    async act({ page }, t) {
      await page.getByRole('button', { name: t('dossier.ask.workflowLabel.outstanding'), exact: true }).click()
      // Waits past the arriving state, so that the picture shows a settled table.
      await page.locator('article.worksheet:not(.arriving) table').waitFor()
    },
  },
]

/** A workbook that may hold actions, though none has a day or a state, and waits for an answer. */
export const DOUBTFUL_LIST: (typeof KEPT_SITE)[number] = {
  name: 'app-kept-question',
  async act({ home, page }, t) {
    // Five headers, but four cells in each row below: `dayIn(-9)` is put in front of them and
    // fills the Date column. The third row's last cell is empty, so it names nobody responsible.
    const columns = ['Date', 'Expéditeur', 'Objet', 'Action', 'Responsable'].map((header) => ({ header }))
    const rows = [
      ['Mairie de Rennes', 'Voirie', 'Demander l’arrêté de circulation pour la grue', 'Béton Clair'],
      ['Riverains', 'Bruit', 'Répondre sur les horaires de coulage', 'OPC'],
      ['Concessionnaire', 'Réseaux', 'Confirmer la coupure du branchement provisoire', ''],
      ['Inspection du travail', 'Échafaudage', 'Transmettre le procès-verbal de réception', 'Roy'],
      ['Mairie de Rennes', 'Arbres', 'Protéger les troncs côté rue des Écoles', 'Roy'],
    ].map((row) => [dayIn(-9), ...row])
    // `writeFileSync` makes no folder, so the one named here must exist already.
    writeFileSync(join(home, KEPT.name, 'Courriers reçus.xlsx'), writeWorkbook({ sheet: 'Suivi', columns, rows }))
    await page
      .getByRole('navigation', { name: t('shell.rail.nav') })
      .getByText(t('shell.rail.register'), { exact: true })
      .click()
    await page.locator('.folder-list').first().waitFor()
  },
}
