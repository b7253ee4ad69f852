import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type PlainPage, startPlainPage } from './plainPage.ts'

let plain: PlainPage

beforeAll(async () => {
  plain = await startPlainPage()
})
afterAll(() => plain.close())

test('the scenes come at first use, go on behind another view, and keep their times when nothing may move', async () => {
  const page = await plain.browser.newPage({
    viewport: { width: 1280, height: 720 },
    locale: 'fr-FR',
    reducedMotion: 'reduce',
  })
  const loaded: string[] = []
  page.on('request', (request) => loaded.push(request.url()))
  await page.clock.install()
  await page.goto(plain.address)
  await page.locator('.home').waitFor()
  expect(loaded.join(' ')).not.toMatch(/Stage|Tutorial/)
  await page.clock.pauseAt(Date.now() + 600_000)
  const rail = (name: string) => page.getByRole('navigation').getByText(name, { exact: true }).click()

  await begin(page, 5)
  expect(loaded.join(' ')).toMatch(/Stage/)
  await page.getByText('Autoriser Quillbeam à agir').click()
  await rail('Registre')
  await page.clock.runFor(11_800)
  await rail('Dossier')
  expect(await page.locator('.scene-gate').innerText()).toContain('Étape 6/10')
  await expect.poll(() => pointedAt(page)).toBe('champ-date')
  expect(await page.evaluate(() => document.getAnimations().length)).toBe(0)
  await page.clock.runFor(7500)
  await page.getByText('Pilotage terminé').waitFor()

  await begin(page, 3)
  await rail('Journal')
  await page.clock.runFor(4100)
  await page.getByText('BL-01 lue par OCR').waitFor()
  await rail('Dossier')
  await page.getByText('9 lignes lues · confiance moyenne 95 %').waitFor()
})

async function begin(page: Page, key: number): Promise<void> {
  await page.keyboard.press(`Control+Shift+Digit${key}`)
  await page.locator(key === 5 ? '.pilot' : '.ocr').waitFor()
}

/** What lies under the tip of the pilot's pointer. */
function pointedAt(page: Page): Promise<string | undefined> {
  return page.locator('.browser-pointer').evaluate((pointer) => {
    const { left, top } = pointer.getBoundingClientRect()
    const under = document.elementsFromPoint(left, top).find((element) => element.hasAttribute('data-target'))
    return under?.getAttribute('data-target') ?? undefined
  })
}
