/*
 * Lists the pictures of the demonstration, each with the keys and clicks that lead to its scene.
 * Both helpers start from the home view and open a scene by its number; the worksheet scenes then
 * wait for the article too. An entry is finished only when the element that it waits for is
 * visible, so no fixed delays are needed.
 */
import type { Page } from 'playwright-core'
import type { Shot } from './shot.ts'

/** The demonstration's scenes, each at a moment at which it stands still. */
export const SCENES: Shot[] = [
  { name: 'scene-agent', act: (page) => toWorksheet(page, 6) },
  { name: 'scene-note', act: (page) => toWorksheet(page, 2) },
  { name: 'scene-slip', act: (page) => toWorksheet(page, 3) },
  { name: 'scene-pilot-gate', act: (page) => begin(page, 5) },
  {
    name: 'scene-pilot',
    async act(page, t) {
      await begin(page, 5)
      await page.getByText(t('dossier.pilot.authorize')).click()
      await page.getByText(t('dossier.pilot.doneTitle')).waitFor()
    },
  },
  {
    name: 'scene-report',
    async act(page, t) {
      await begin(page, 7)
      await page.getByText(t('report.gate.generate')).click()
      await page.getByText(t('dossier.demoReport.issue')).waitFor()
    },
  },
]

async function begin(page: Page, key: number): Promise<void> {
  await page.locator('.home').waitFor()
  // The number becomes a key's name, 6 giving Control+Shift+Digit6, so it has to be a single
  // digit.
  await page.keyboard.press(`Control+Shift+Digit${key}`)
  await page.locator('.scene').waitFor()
}

async function toWorksheet(page: Page, key: number): Promise<void> {
  await begin(page, key)
  await page.locator('article.worksheet').waitFor()
}
