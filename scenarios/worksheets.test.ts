import { join } from 'node:path'
import { expect, test } from 'vitest'
import { build } from 'vite'
import { allWorksheets } from './allWorksheets.ts'
import { startBrowser } from './plainPage.ts'

test('the window and the main part write the same worksheets, wherever the window stands', async () => {
  const inNode = allWorksheets()
  expect(JSON.parse(allWorksheets())).toEqual(JSON.parse(inNode))

  const browser = await startBrowser()
  try {
    const context = await browser.newContext({ locale: 'en-US', timezoneId: 'Pacific/Auckland' })
    const page = await context.newPage()
    await page.addScriptTag({ content: await bundled('allWorksheets.ts') })
    const inPage = await page.evaluate(() =>
      (globalThis as unknown as { core: { allWorksheets(): string } }).core.allWorksheets(),
    )
    expect(JSON.parse(inPage)).toEqual(JSON.parse(inNode))
    expect(inPage === inNode).toBe(true)
  } finally {
    await browser.close()
  }
})

async function bundled(file: string): Promise<string> {
  const [result] = [
    await build({
      configFile: false,
      logLevel: 'error',
      build: {
        write: false,
        minify: false,
        lib: { entry: join(import.meta.dirname, file), formats: ['iife'], name: 'core' },
      },
    }),
  ].flat()
  if (!result || !('output' in result)) throw new Error('nothing was bundled')
  return result.output[0].code
}
