import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { chromium, type Browser } from 'playwright-core'
import { preview } from 'vite'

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

/** Serves the built window as an ordinary web page, on a free port. */
export async function servePage(): Promise<{ address: string; close(): Promise<void> }> {
  const root = join(import.meta.dirname, '..')
  const server = await preview({
    root: join(root, 'window'),
    configFile: false,
    build: { outDir: join(root, 'dist', 'window') },
    preview: { host: 'localhost', port: 0 },
  })
  return { address: server.resolvedUrls!.local[0]!, close: () => server.close() }
}
