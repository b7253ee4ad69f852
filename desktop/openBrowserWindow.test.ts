import { chmodSync, existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { Browsers } from './openBrowserWindow.ts'
import { serveWindow } from './serveWindow.ts'

// Programs with the names of browsers stand alone on PATH. One that answers does so after its time.

let home: string
beforeEach(() => {
  home = mkdtempSync(join(tmpdir(), 'quillbeam-browsers-'))
  mkdirSync(join(home, 'bin'))
  vi.stubEnv('PATH', join(home, 'bin'))
})
afterEach(() => {
  vi.unstubAllEnvs()
  rmSync(home, { recursive: true, force: true, maxRetries: 5 })
})

const ANSWERS = `
  const { createReadStream, writeSync } = require('node:fs')
  const say = (message) => writeSync(4, JSON.stringify(message) + '\\0')
  setTimeout(() => createReadStream(null, { fd: 3 }).on('data', (bytes) => {
    for (const { id, method } of bytes.toString().split('\\0').filter(Boolean).map(JSON.parse)) {
      if (method === 'Target.setAutoAttach') {
        const params = { sessionId: 'page', targetInfo: { type: 'page', targetId: process.argv0 } }
        say({ method: 'Target.attachedToTarget', params })
      }
      say({ id, result: {} })
      if (method === 'Browser.close') process.exit()
    }
  }), Number(process.env.SLOW))`

/** One that never answers may also end with a status. */
function install(name: string, answersAfter: number | null, status?: number): void {
  const path = join(home, 'bin', name)
  const silent = status === undefined ? 'exec /bin/sleep 300' : `exit ${status}`
  const work = answersAfter === null ? silent : `SLOW=${answersAfter} exec '${process.execPath}' '${path}.cjs'`
  writeFileSync(`${path}.cjs`, ANSWERS)
  writeFileSync(path, `#!/bin/sh\necho "$@" >> '${home}/${name}'\n${work}\n`)
  chmodSync(path, 0o755)
}

async function withBrowsers<T>(patience: number, work: (browsers: Browsers) => Promise<T>): Promise<T> {
  const server = await serveWindow({ source: home, pass: 'pass', onBridge() {} })
  const browsers = new Browsers({ name: 'Quillbeam', userData: join(home, 'data'), server, pass: 'pass', patience })
  mkdirSync(join(home, 'data'), { recursive: true })
  try {
    return await work(browsers)
  } finally {
    await browsers.close()
    server.close()
  }
}

const openWindow = (patience: number) =>
  withBrowsers(patience, async (browsers) => {
    const { browser } = await browsers.openWindow({ width: 100, height: 100 }, false)
    return { isShowing: browsers.showing === browser }
  })

const started = () => ['chromium', 'google-chrome', 'brave-browser'].filter((name) => existsSync(join(home, name)))

test('where a browser may not be steered, the next one has the window, at once on the next day', async () => {
  install('chromium', null)
  install('google-chrome', 0)
  expect(await openWindow(500)).toEqual({ isShowing: true })
  expect(started()).toEqual(['chromium', 'google-chrome'])

  for (const name of started()) rmSync(join(home, name))
  await openWindow(60_000)
  expect(started()).toEqual(['google-chrome'])
})

test('where a browser ends without an answer, the next one has the window at once', async () => {
  install('chromium', null, 0)
  install('google-chrome', null, 1)
  const soon = 60_000
  await expect(openWindow(soon)).rejects.toThrow('window_gone')
  install('brave-browser', 0)
  expect(await openWindow(soon)).toEqual({ isShowing: true })
  expect(started()).toEqual(['chromium', 'google-chrome', 'brave-browser'])
})

test('a slow browser keeps the window when it answers before the next one', async () => {
  install('chromium', 1500)
  install('google-chrome', null)
  expect(await openWindow(300)).toEqual({ isShowing: true })
  expect(started()).toEqual(['chromium', 'google-chrome'])
  expect(existsSync(join(home, 'data', 'preferred-browser'))).toBe(false)
})

test('what must be read can be read in a browser that may not be steered', async () => {
  install('chromium', null)
  await withBrowsers(500, async (browsers) => {
    const closing = new AbortController()
    const notice = { title: 'Quillbeam', text: 'La fenêtre <reste> vide' }
    const asking = browsers.askApart(notice, 'null', closing.signal)
    const shown = encodeURIComponent('La fenêtre &lt;reste> vide')
    await vi.waitFor(() => expect(readFileSync(join(home, 'chromium'), 'utf8')).toContain(shown), 60_000)
    closing.abort()
    await expect(asking).rejects.toThrow('window_gone')
  })
})
