import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type PlainPage, startPlainPage } from './plainPage.ts'

// The window's frame in an ordinary browser, on the demonstration site.

let plain: PlainPage
beforeAll(async () => {
  plain = await startPlainPage()
})
afterAll(() => plain.close())

async function open(address = '', locale = 'fr-FR'): Promise<Page> {
  const page = await plain.browser.newPage({ locale, viewport: { width: 1280, height: 720 } })
  page.setDefaultTimeout(60_000)
  await page.goto(plain.address + address)
  await page.getByRole('navigation', { name: 'Navigation' }).waitFor({ state: 'attached' })
  return page
}

const focused = (page: Page) =>
  page.evaluate(() => {
    const element = document.activeElement
    return element?.closest('[role=dialog]') ? element.textContent?.slice(0, 20) : 'outside'
  })

const isInert = (page: Page) => page.evaluate(() => document.querySelector('nav')!.inert)

test('the terms let nobody past: keys, menu, files and Tab stay with them until they are accepted', async () => {
  const page = await open('?terms=1&consent=1', 'en-GB')
  const terms = page.getByRole('dialog', { name: 'The beta’s terms' })
  await terms.waitFor()
  await page.keyboard.press('Escape')
  await page.keyboard.press('Control+k')
  await page.keyboard.press('Control+,')
  const stops = []
  for (let press = 0; press < 5; press++) {
    await page.keyboard.press('Tab')
    stops.push(await focused(page))
  }
  expect(stops).toEqual([
    'Quillbeam — Terms of',
    'Save a copy',
    'Decline and quit',
    'I accept these terms',
    'Quillbeam — Terms of',
  ])
  await page.keyboard.press('Shift+Tab')
  expect(await focused(page)).toBe('I accept these terms')
  expect(await page.getByRole('dialog').count()).toBe(1)
  expect(await isInert(page)).toBe(true)

  await page.keyboard.press('Enter')
  await page.getByRole('dialog', { name: 'Two settings, and they are yours to make' }).waitFor()
  await page.getByText('Error reports', { exact: true }).click()
  expect(await page.getByRole('switch', { checked: true }).getAttribute('aria-checked')).toBe('true')
  await page.keyboard.press('Escape')
  expect(await page.getByRole('dialog').count()).toBe(0)
  expect(await isInert(page)).toBe(false)
  await page.close()
})

test('the palette finds while one types, and gives the focus back', async () => {
  const page = await open()
  const search = page.getByRole('banner').getByText('Rechercher')
  await search.click()
  const palette = page.getByRole('dialog', { name: 'Rechercher' })
  const chosen = palette.getByRole('option', { selected: true })
  await expect.poll(() => chosen.textContent()).toContain('Ce qui a changé')
  await page.keyboard.press('ArrowUp')
  await page.keyboard.press('ArrowDown')
  await expect.poll(() => chosen.textContent()).toContain('Préparer la réunion')

  await page.keyboard.type('menuiseries cage C')
  await palette.getByText('A-124').first().waitFor()
  await expect.poll(() => chosen.textContent()).toContain('Demander « menuiseries cage C »')
  await page.keyboard.press('Escape')
  await expect.poll(() => palette.count()).toBe(0)
  await expect.poll(() => page.evaluate(() => document.activeElement?.className)).toBe('search-chip')

  await page.keyboard.press('Control+Shift+K')
  await page.keyboard.type('journal')
  await page.keyboard.press('Control+a')
  await page.keyboard.press('Backspace')
  await palette.getByText('Journal de Quillbeam').click()
  await page.getByRole('heading', { name: 'Journal' }).waitFor()
  await page.close()
})

test('a screen that cannot be drawn leaves a way back, and nothing opens in its place', async () => {
  const page = await open()
  // Nothing in the page can fail on purpose, so its own drawing is made to.
  await page.evaluate(() => {
    Intl.PluralRules.prototype.select = () => {
      throw new Error('panne')
    }
  })
  await page.getByRole('navigation').getByText('Registre').click()
  await page.keyboard.press('Control+Shift+R')
  await page.getByText('erreur d’affichage').waitFor()
  await page.getByText('Recharger').click()
  await page.getByRole('navigation', { name: 'Navigation' }).waitFor()
  await page.close()
})
