import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { chromium, type Browser } from 'playwright-core'
import { preview, type PreviewServer } from 'vite'

export interface PlainPage {
  browser: Browser
  address: string
  close(): Promise<void>
}

/** Serves the built window as an ordinary web page, on a free port, and starts a browser for it. */
export async function startPlainPage(): Promise<PlainPage> {
  const [server, browser] = await Promise.all([servePage(), startBrowser()])
  return {
    browser,
    address: server.resolvedUrls!.local[0]!,
    async close() {
      await browser.close()
      await server.close()
    },
  }
}

/** The system's own browser, without the application. */
export function startBrowser(): Promise<Browser> {
  return chromium.launch({
    executablePath: installedBrowser(),
    chromiumSandbox: process.getuid?.() !== 0,
    // A page is as wide as it is for a user.
    ignoreDefaultArgs: ['--hide-scrollbars'],
  })
}

function installedBrowser(): string {
  const names = ['chromium', 'chromium-browser', 'google-chrome-stable', 'google-chrome', 'microsoft-edge-stable']
  const folders = (process.env.PATH ?? '').split(delimiter)
  const path = names.flatMap((name) => folders.map((folder) => join(folder, name))).find((file) => existsSync(file))
  if (!path) throw new Error('no browser on PATH')
  return path
}

function servePage(): Promise<PreviewServer> {
  const root = join(import.meta.dirname, '..')
  return preview({
    root: join(root, 'window'),
    configFile: false,
    build: { outDir: join(root, 'dist', 'window') },
    preview: { host: 'localhost', port: 0 },
  })
}
