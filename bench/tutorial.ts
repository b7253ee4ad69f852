import { join } from 'node:path'
import { createTutorialFolder } from '../main/demo/tutorialFolder.ts'
import { endApplications, startApplication } from '../scenarios/scenarioApplication.ts'
import { median, report } from './tools/measure.ts'

const ROUNDS = 5

/** How long a newcomer waits for the example site, beside opening a folder that holds the same files already. */
export async function run(): Promise<void> {
  const app = await startApplication()
  const { page } = app
  const folderShown = () =>
    page
      .locator('.status-bar')
      .getByText(/Quillbeam-Exemple-/)
      .textContent()
  /** Presses a button in the page itself, and waits until another folder is the open one. */
  const open = async (name: string): Promise<void> => {
    const before = await folderShown()
    await page.locator(`button:text-is("${name}"), button[aria-label="${name}"]`).first().dispatchEvent('click')
    await page.waitForFunction((old) => !document.querySelector('.status-bar')!.textContent.includes(old!), before)
  }

  await page.getByText('Essayer avec le chantier d’exemple').click()
  const example = await median(ROUNDS, () => open('Créer un nouvel exemple'))
  const folder = await median(ROUNDS, () => {
    app.desk.answer('zenity', createTutorialFolder(join(app.home, 'Chantiers')))
    return open('Ouvrir un dossier de chantier')
  })
  report('a new example site', example, 'a folder with the same texts opened', folder, 1.5)
  await endApplications()
}
