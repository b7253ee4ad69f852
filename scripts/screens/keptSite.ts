/*
 * Brings an application with a kept folder into two states for pictures, the dossier with its
 * sheet filled in and the worksheet of what is outstanding. The second step needs the site that
 * the first one opens.
 */
import type { Translate } from '../../locales/text.ts'
import type { Application } from '../../scenarios/application.ts'
import { KEPT, writeKeptFolder } from '../../scenarios/keptFolder.ts'

/** The dossier of a real site: a long name, a filled sheet, a register and the morning's worksheets. */
export const KEPT_SITE: { name: string; act: (app: Application, t: Translate) => Promise<unknown> }[] = [
  {
    name: 'app-kept-home',
    async act({ home, desk, page }, t) {
      // The answer has to be given before the click that opens the dialog.
      desk.answer('zenity', await writeKeptFolder(home))
      await page.getByLabel(t('shell.rail.openSite')).click()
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
      // A worksheet still marked as arriving does not count, nor one without its table.
      await page.locator('article.worksheet:not(.arriving) table').waitFor()
    },
  },
]
