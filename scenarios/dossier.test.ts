import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { translator } from '../locales/text.ts'
import { type PlainPage, startPlainPage } from './plainPage.ts'

// A coordinator works on the dossier of the demonstration site, in an ordinary browser.

let plain: PlainPage
beforeAll(async () => {
  plain = await startPlainPage()
})
afterAll(() => plain.close())

async function open(language: 'fr' | 'en' = 'fr', reducedMotion: 'reduce' | 'no-preference' = 'reduce') {
  const locale = language === 'fr' ? 'fr-FR' : 'en-GB'
  const page = await plain.browser.newPage({ locale, reducedMotion, viewport: { width: 1480, height: 920 } })
  page.setDefaultTimeout(60_000)
  await page.goto(plain.address)
  const feed = page.locator('.feed')
  await feed.waitFor()
  return { page, feed, worksheet: page.locator('article.worksheet'), rail: page.locator('.citations') }
}

const WORKFLOWS = ['delta', 'prepare', 'outstanding', 'inconsistencies', 'reminders', 'compare'] as const

test.concurrent.each(['fr', 'en'] as const)('the six standard questions are answered, in %s', async (language) => {
  const { page, feed, worksheet } = await open(language)
  const t = translator(language)
  for (const [i, id] of WORKFLOWS.entries()) {
    const chip = page.getByRole('button', { name: t(`dossier.ask.workflowLabel.${id}`), exact: true })
    await chip.click()
    await worksheet.getByText(`F-00${i + 1}`).waitFor()
    expect(await worksheet.getAttribute('lang')).toBe(language)
    expect(await chip.getAttribute('aria-pressed')).toBe('true')
    expect(await worksheet.getByRole('heading', { level: 2 }).count()).toBeGreaterThan(0)
    expect(await worksheet.textContent()).toContain(t(`dossier.ask.workflowQuestion.${id}`))
  }
  expect(await feed.locator('.feed-worksheets .row').count()).toBeGreaterThanOrEqual(3)
  await page.close()
})

test.concurrent('a citation is followed into its piece, and Escape walks back', async () => {
  const { page, feed, worksheet, rail } = await open()
  await ask(page, 'Préparer la réunion')
  await worksheet.locator('[data-cite-mark="3"]').first().hover()
  expect(await rail.locator('.is-cited').getAttribute('data-cite-item')).toBe('3')
  expect(await page.locator('.leaders path').count()).toBe(1)

  const cited = rail.locator('[data-cite-item="3"]').getByRole('button')
  const ref = await cited.locator('strong').textContent()
  const body = page.locator('.table-body')
  await body.evaluate((element) => element.scrollTo(0, 240))
  await cited.click()
  await page.getByText('Retour à la feuille F-001').waitFor()
  expect(await feed.locator('.feed-pieces .chosen').textContent()).toContain(ref)

  await page.keyboard.press('Escape')
  await worksheet.getByText('Feuille de travail F-001').waitFor()
  expect(await body.evaluate((element) => element.scrollTop)).toBe(240)
  await page.keyboard.press('Escape')
  await page.getByRole('heading', { name: 'Réunion de chantier n°19 ce matin à 9h00.' }).waitFor()
  await page.close()
})

test.concurrent('a proposal is validated once, and what the register refuses is not announced as done', async () => {
  const { page, worksheet, feed } = await open()
  await ask(page, 'Préparer la réunion')
  await ask(page, 'Préparer la réunion', 'F-002')
  const closing = worksheet.locator('.proposal').filter({ hasText: 'Solder' }).first()
  await closing.getByText('Valider').click()
  await closing.getByText('A-118 soldée').waitFor()
  const notices = page.getByRole('status').filter({ hasText: 'Registre mis à jour' })
  await notices.getByText('A-118 soldée').waitFor()
  await worksheet.locator('.proposal').last().getByText('Ignorer').click()
  await worksheet.getByText('Ignorée').waitFor()
  await worksheet.getByText('3 en attente').waitFor()

  await feed.getByText('F001').click()
  await worksheet.getByText('Feuille de travail F-001').waitFor()
  await closing.getByText('Cette action est déjà soldée.').waitFor()
  await closing.getByText('Valider').click()
  await page.getByText('Registre inchangé').waitFor()
  expect(await closing.getByText('Valider').count()).toBe(1)
  await page.close()
})

test.concurrent('a letter keeps what was written in it while a piece is looked at, and leaves so', async () => {
  const { page, worksheet, rail } = await open()
  await ask(page, 'Relances')
  const reminder = worksheet.locator('.proposal').first()
  await reminder.getByText('Relire et modifier').click()
  await reminder.getByLabel('Objet').fill('Où en est la zone B ?')
  await rail.locator('.citation-piece').first().click()
  await page.getByText('Retour à la feuille').click()
  expect(await reminder.getByLabel('Objet').inputValue()).toBe('Où en est la zone B ?')
  await reminder.getByText('Envoyer').click()
  await page.getByText('Relance envoyée').first().waitFor()
  await reminder.getByText('Message envoyé').click()
  await reminder.getByText('Objet : Où en est la zone B ?').waitFor()
  await page.close()
})

test.concurrent('a question of one’s own is typed after "/", read and answered', async () => {
  const { page, worksheet } = await open('fr', 'no-preference')
  await page.keyboard.press('/')
  await page.keyboard.type('livraison 1/2 <b>cage C</b> ?')
  await page.keyboard.press('Enter')
  await page.getByText('Quillbeam lit le dossier').waitFor()
  await worksheet.getByText('« livraison 1/2 <b>cage C</b> ? »').waitFor()
  await page.locator('[data-cite-mark].is-cited').first().waitFor()
  await page.close()
})

async function ask(page: Page, label: string, ref = 'F-001'): Promise<void> {
  await page.getByRole('button', { name: label, exact: true }).click()
  await page.locator('article.worksheet').getByText(`Feuille de travail ${ref}`).waitFor()
}
