/*
 * Ruins one page of a database with three sites at a time and expects a repair: at least one
 * record is lost with a page of site data, none with the root page of `records_site`.
 */
import { afterAll, expect, test } from 'vitest'
import { endApplications } from './scenarioApplication.ts'
import { DamagedPages } from './damagedPages.ts'

afterAll(endApplications)

// `npm run damage` tries every page.
test('damage costs what stood on that page, whether it shows when the site is opened or at the start', async () => {
  const pages = new DamagedPages()
  expect(await pages.use(pages.pageOf('"id":"a-gymnase'))).toMatch(/^repaired, [1-9]/)
  expect(await pages.use(pages.rootOf('records_site'))).toMatch(/^repaired, 0/)
})
