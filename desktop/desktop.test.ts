import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import type { Browsers } from './openBrowserWindow.ts'
import { createShell } from './desktop.ts'
import type { BrowserPage } from './browserPage.ts'
import { ORIGIN } from './serveWindow.ts'
import type { MenuItem, Page, Shell } from './shell.ts'

/** A busy machine takes its time. */
const eventually = <T>(check: () => T | Promise<T>): Promise<T> => vi.waitFor(check, 60_000)

// The real browser, unseen. The page keeps its road to the main part where the tests can reach it.

const home = mkdtempSync(join(tmpdir(), 'quillbeam-hélène-'))
let shell: Shell
let page: BrowserPage

beforeAll(async () => {
  vi.stubEnv('DISPLAY', '')
  vi.stubEnv('WAYLAND_DISPLAY', '')
  vi.stubEnv('LC_ALL', 'C')
  // What a killed browser leaves behind goes with the rest.
  vi.stubEnv('TMPDIR', home)
  vi.spyOn(console, 'log').mockImplementation(() => {})
  mkdirSync(join(home, 'window'))
  writeFileSync(
    join(home, 'window', 'index.html'),
    `<!doctype html><title>Desk</title><iframe src="/inner.html"></iframe>
    <a id="outside" href="https://example.org/plans">Plans</a><a id="blank" href="/" target="_blank">Again</a>
    <a id="mail" href="mailto:marc@example.org">Marc</a><textarea></textarea>
    <script type="module" src="/desk.js"></script><img src="/none" onerror="globalThis.smuggled = true">`,
  )
  writeFileSync(
    join(home, 'window', 'desk.js'),
    `road.listen('greeting', (payload) => (globalThis.greeting = payload))`,
  )
  writeFileSync(join(home, 'window', 'inner.html'), '<!doctype html><title>Inside</title>')
  shell = createShell({
    name: 'Quillbeam',
    version: '0.6.0',
    packaged: false,
    window: join(home, 'window'),
    bridge: '(road) => { globalThis.road = road }',
    folders: { application: home, resources: home },
  })
  shell.on('all-closed', () => {})
  await shell.start({ userData: join(home, 'data') })
  shell.answer('echo', (_from, ...args) => args)
  shell.answer('who', (from) => [from.page === page, from.mainFrame])
  shell.answer('refuse', () => {
    throw new Error('site_unknown')
  })
  await open()
})

beforeEach(async () => {
  if (page.state !== 'ready') await open()
})

afterAll(async () => {
  vi.unstubAllEnvs()
  vi.restoreAllMocks()
  page.destroy()
  await happened(page, 'destroyed')
  // A browser writes its profile at its very end.
  await (await (shell as Shell & { browsers: Promise<Browsers> }).browsers).close()
  rmSync(home, { recursive: true, force: true, maxRetries: 5 })
})

async function open(): Promise<void> {
  page = shell.open({ width: 1480, height: 920 }) as BrowserPage
  await page.load('/')
}

const happened = (where: Page, event: 'ready' | 'gone' | 'destroyed') =>
  new Promise<void>((resolve) => {
    if (where.state === event) resolve()
    else where.on(event, resolve)
  })

test('sets, bytes and absent values cross the bridge as they are', async () => {
  const received = vi.fn()
  const off = shell.listen('note', (_from, payload) => received(payload))
  const seen = await page.run(`(async () => {
    const bytes = new Uint8Array([0, 255])
    road.send('note', { refs: new Set(['A-001']), bytes, deadline: undefined })
    const [back] = await road.request('echo', { refs: new Set(['A-001']), bytes, deadline: undefined, text: 'œ’🏗' })
    return [back.refs instanceof Set && back.refs.has('A-001'), back.bytes instanceof Uint8Array, back.bytes[1],
      'deadline' in back && back.deadline === undefined, back.text]
  })()`)
  expect(seen).toEqual([true, true, 255, true, 'œ’🏗'])
  const [note] = received.mock.lastCall ?? []
  expect(note.refs).toEqual(new Set(['A-001']))
  expect([...note.bytes]).toEqual([0, 255])
  expect('deadline' in note).toBe(true)
  off()
})

test('a page that is busy is waited for until it has taken what it was sent', async () => {
  await page.run(`globalThis.taken = 0; road.listen('file', () => {
    for (const end = performance.now() + 20; performance.now() < end;);
    taken++
  })`)
  for (let sent = 0; sent < 20; sent++) page.send('file', 'x'.repeat(500_000))
  await page.taken()
  expect(await page.run('taken')).toBeGreaterThanOrEqual(19)
})

/** Ends the process that holds the browser's sockets, which is what a page sees of a machine that sleeps. */
async function dropSockets(): Promise<void> {
  const { browser } = await page['attached'].promise
  const { processInfo } = await browser.send('SystemInfo.getProcessInfo')
  process.kill(processInfo.find(({ type }: { type: string }) => type.includes('NetworkService')).id, 'SIGKILL')
}

test('the road opens anew by itself, and all that was under way arrives once, in its order', async () => {
  const heard: unknown[] = []
  const slow = Promise.withResolvers<string>()
  const offs = [shell.answer('count', (_from, n) => heard.push(n)), shell.answer('slow', () => slow.promise)]
  await page.run(`globalThis.told = []; road.listen('count', (n) => told.push(n))
    globalThis.calls = [road.request('slow')]; road.request('echo')`)
  const numbers = Array.from({ length: 90 }, (_, n) => n)
  for (const n of numbers) {
    if (n === 30) await dropSockets()
    if (n === 31) slow.resolve('late')
    page.send('count', n)
    await page.run(`void calls.push(road.request('count', ${n}))`)
  }
  await page.taken()
  expect(await page.run('Promise.all(calls)')).toEqual(['late', ...numbers.map((n) => n + 1)])
  expect([heard, await page.run('told')]).toEqual([numbers, numbers])
  expect(await page.run(`road.request('who')`)).toEqual([true, true])
  expect(await page.run(`fetch('/inner.html').then(({ status }) => status)`)).toBe(200)
  for (const off of offs) off()
})

test('a parcel that cannot be unpacked fails its own request, and no other', async () => {
  const asked = `Promise.all([1, 2].map((n) => road.request('echo', n).catch((error) => error.message)))`
  await page.run(`{ const { send } = WebSocket.prototype
    WebSocket.prototype.send = function (bytes) {
      if (bytes.length > 8) WebSocket.prototype.send = send
      send.call(this, bytes.length > 8 ? bytes.slice(0, 11) : bytes)
    } }`)
  expect(await page.run(asked)).toEqual(['requete_invalide', [2]])
  const socket = page['line']!['socket']!
  const send = socket.send.bind(socket)
  vi.spyOn(socket, 'send').mockImplementationOnce((bytes) => send((bytes as Buffer).subarray(0, 11)))
  expect(await page.run(asked)).toEqual(['bridge_unreadable', [2]])
})

test('a refusal reaches the page as its bare code', async () => {
  expect(await page.run(`road.request('refuse').catch((error) => error.message)`)).toBe('site_unknown')
})

test('what a page stores is kept, whatever the name of the user and the language of the machine', async () => {
  expect(await page.run(`localStorage.site = 'parc'; indexedDB.databases().then(() => localStorage.site)`)).toBe('parc')
})

test('a script in the markup does not run', async () => {
  expect(await page.run('[typeof road, typeof smuggled]')).toEqual(['object', 'undefined'])
})

test('each frame is recognised for what it is', async () => {
  expect(await page.run(`road.request('who')`)).toEqual([true, true])
  expect(await page.run(`frames[0].road.request('who')`)).toEqual([true, false])
})

test('the window closes only when nobody objects', async () => {
  await page.run('globalThis.memory = 1')
  let objections = 1
  const asked = vi.fn((veto) => objections-- > 0 && veto.prevent())
  page.on('close', asked)
  await page.call('Page.close')
  await eventually(() => expect(asked).toHaveBeenCalledTimes(1))
  expect(await page.run('memory')).toBe(1)
  const closed = happened(page, 'destroyed')
  page.call('Page.close').catch(() => {})
  await closed
  expect(asked).toHaveBeenCalledTimes(2)
})

test('a page stays on its document, whatever it is led to', async () => {
  await page.run('globalThis.memory = 1')
  const led: string[] = []
  const offs = [
    page.on('navigate', (address: string, veto: { prevent(): void }) => {
      led.push(address)
      veto.prevent()
    }),
    page.on('new-window', (address: string) => led.push(`new ${address}`)),
  ]
  for (const script of [
    `document.querySelector('#outside').click()`,
    `document.querySelector('#mail').click()`,
    `document.querySelector('#blank').click()`,
    `location.href = 'https://example.org/else'`,
    `void open('https://example.org/new')`,
  ]) {
    const before = led.length
    await page.run(script)
    await eventually(() => expect(led.length).toBe(before + 1))
  }
  expect(led).toEqual([
    'https://example.org/plans',
    'mailto:marc@example.org',
    'new http://quillbeam.localhost/',
    'https://example.org/else',
    'new https://example.org/new',
  ])
  await page.run(`location.hash = '#register'`)
  expect(await page.run('memory')).toBe(1)
  expect(led).toHaveLength(5)
  for (const off of offs) off()
})

test.each([
  [`location.href = 'mailto:marc@example.org'`, ['mailto:marc@example.org']],
  [`location.href = 'tel:0297000000'`, ['tel:0297000000']],
  [`location.href = 'file:///etc/passwd'`, ['file:///etc/passwd']],
  [`location.href = 'about:blank'`, ['about:blank']],
  [`location.href = URL.createObjectURL(new Blob(['Plan']))`, [expect.stringMatching(/^blob:/)]],
  [`Object.assign(document.createElement('a'), { href: '/desk.js', download: 'a' }).click()`, [`${ORIGIN}/desk.js`]],
  [`location.hash = '#plans'; history.back(); await new Promise((back) => (onpopstate = back))`, []],
])('%s meets the guard, and the next closing still asks', async (script, addresses) => {
  const led: string[] = []
  const asked = vi.fn((veto) => veto.prevent())
  const guard = (address: string, veto: { prevent(): void }) => {
    led.push(address)
    veto.prevent()
  }
  const offs = [page.on('navigate', guard), page.on('close', asked)]
  await page.run(`(async () => { globalThis.memory = 2; ${script}; await road.request('echo') })()`)
  await eventually(() => expect(led).toEqual(addresses))
  await page.call('Page.close')
  await eventually(() => expect(asked).toHaveBeenCalledTimes(1))
  expect(await page.run('memory')).toBe(2)
  for (const off of offs) off()
})

test('a page that empties itself is loaded again', async () => {
  const loaded = new Promise<void>((resolve) => page.on('ready', resolve))
  await page.call('Page.navigate', { url: 'about:blank' })
  await loaded
  await eventually(async () => expect(await page.run(`globalThis.road?.request('who')`)).toEqual([true, true]))
})

test('a window that the browser opens by itself closes at once', async () => {
  await page.call('Target.createTarget', { url: 'chrome://version', newWindow: true })
  await eventually(async () => {
    const { targetInfos } = await page.call('Target.getTargets')
    expect(targetInfos.filter(({ type }: { type: string }) => type === 'page')).toHaveLength(1)
  })
})

test.each([
  ['the page', () => page.run('void setTimeout(() => location.reload())')],
  ['the browser', () => page.call('Page.reload')],
])('a reload by %s is not taken for a closing, and a closing after it is', async (_who, reload) => {
  const asked = vi.fn((veto) => veto.prevent())
  const off = page.on('close', asked)
  await page.run('globalThis.memory = 1')
  const loaded = new Promise<void>((resolve) => page.on('ready', resolve))
  reload().catch(() => {})
  await loaded
  expect(await page.run('typeof memory')).toBe('undefined')
  expect(asked).not.toHaveBeenCalled()
  await page.call('Page.close')
  await eventually(() => expect(asked).toHaveBeenCalledTimes(1))
  off()
})

test('a reload that we order asks nobody', async () => {
  const asked = vi.fn((veto) => veto.prevent())
  const offs = [page.on('close', asked), page.on('navigate', (_address: string, veto: object) => asked(veto))]
  await page.run('globalThis.memory = 1')
  page.reload()
  await happened(page, 'ready')
  expect(await page.run('typeof memory')).toBe('undefined')
  expect(await page.run(`road.request('echo', 1)`)).toEqual([1])
  expect(asked).not.toHaveBeenCalled()
  for (const off of offs) off()
})

test('what is sent to a page that still loads waits for its scripts', async () => {
  page.reload()
  page.send('greeting', 'Bonjour')
  await eventually(async () => expect(await page.run('globalThis.greeting')).toBe('Bonjour'))
})

test('a page whose process dies is gone, and can be loaded again', async () => {
  page.call('Page.crash').catch(() => {})
  await happened(page, 'gone')
  await page.load('/')
  expect(await page.run(`road.request('echo', 1)`)).toEqual([1])
})

/** Ends when the page has begun with the loop. */
async function keepBusy(loop: string): Promise<void> {
  const begun = Promise.withResolvers<unknown>()
  const off = shell.listen('busy', begun.resolve)
  page.run(`road.send('busy'); ${loop}`).catch(() => {})
  await begun.promise
  off()
}

test('a page that is busy with itself hangs, and comes back by itself or anew', async () => {
  vi.useFakeTimers({ toFake: ['setInterval'] })
  await open()
  const hung = vi.fn()
  page.on('hung', hung)
  await keepBusy('for (const end = Date.now() + 700; Date.now() < end; );')
  vi.advanceTimersByTime(20_000)
  expect(page.state).toBe('hung')
  expect(hung).toHaveBeenCalledTimes(1)
  await eventually(() => expect(page.state).toBe('ready'))

  await keepBusy('for (;;);')
  vi.advanceTimersByTime(20_000)
  expect(page.state).toBe('hung')
  page.reload()
  await happened(page, 'ready')
  expect(await page.run(`road.request('echo', 1)`)).toEqual([1])
  vi.useRealTimers()
})

test('an accelerator gives its command once, and the page does not see the key', async () => {
  const search = vi.fn()
  await install([{ label: 'Chantier', submenu: [{ label: 'Chercher', accelerator: 'CmdOrCtrl+K', click: search }] }])
  await page.run(`document.querySelector('textarea').focus(); globalThis.keys = []
    addEventListener('keydown', (event) => keys.push(event.key))`)
  await press('k', 'KeyK', 2)
  await press('b', 'KeyB', 0)
  await eventually(() => expect(search).toHaveBeenCalledTimes(1))
  expect(await page.run('keys')).toEqual(['b'])
})

test('the menu opens on F10 and answers to the arrow keys', async () => {
  const [first, second] = [vi.fn(), vi.fn()]
  const items = [{ label: 'Ouvrir', click: first }, { type: 'separator' as const }, { label: 'Relire', click: second }]
  await install([{ label: 'Édition' }, { label: 'Chantier', submenu: items }])
  for (const key of ['F10', 'ArrowRight', 'ArrowDown', 'ArrowDown', 'Enter']) await press(key, key, 0)
  await eventually(() => expect(second).toHaveBeenCalledTimes(1))
  expect(first).not.toHaveBeenCalled()
  expect(await page.run(`document.querySelector('[popover]')`)).toBe(null)
})

test('a larger page has less room, also at the next start', async () => {
  const view = [
    { role: 'zoomin' as const, accelerator: 'CmdOrCtrl+Plus' },
    { role: 'resetzoom' as const, accelerator: 'CmdOrCtrl+0' },
  ]
  await install([{ label: 'Affichage', submenu: view }])
  const width = () => page.run<number>('innerWidth')
  const before = await width()
  await press('+', 'Equal', 2)
  await eventually(async () => expect(await width()).toBe(Math.round(before / 1.1)))
  await open()
  expect(await width()).toBe(Math.round(before / 1.1))
  await install([{ label: 'Affichage', submenu: view }])
  await press('0', 'Digit0', 2)
  await eventually(async () => expect(await width()).toBe(before))
})

/** Messages and requests arrive in their order: after the answer, the page has its menu. */
async function install(items: MenuItem[]): Promise<void> {
  shell.menu(items)
  await page.run(`road.request('echo')`)
}

async function press(key: string, code: string, modifiers: number): Promise<void> {
  await page.call('Input.dispatchKeyEvent', { type: 'keyDown', key, code, modifiers })
  await page.call('Input.dispatchKeyEvent', { type: 'keyUp', key, code, modifiers })
}

test('the page knows where a dropped file lies when it hears of the drop', async () => {
  const path = join(home, 'Procès-verbal n° 3, suite.pdf')
  writeFileSync(path, 'PV')
  await page.run(`addEventListener('drop', (event) => {
    const [file] = event.dataTransfer.files
    globalThis.dropped = [file.name, road.filePath(file), road.filePath(new File([], 'none'))]
  })`)
  const data = { items: [], files: [path], dragOperationsMask: 1 }
  for (const type of ['dragEnter', 'dragOver', 'drop']) {
    await page.call('Input.dispatchDragEvent', { type, x: 300, y: 300, data })
  }
  await eventually(async () => expect(await page.run('globalThis.dropped')).toBeTruthy())
  expect(await page.run('dropped')).toEqual(['Procès-verbal n° 3, suite.pdf', path, ''])
})

test('a hidden page reaches the main part and prints', async () => {
  const hidden = shell.open({ hidden: true, width: 900, height: 1200 })
  await hidden.load('/#print=gqu/cr-1')
  expect(await hidden.run('[location.hash, document.readyState]')).toEqual(['#print=gqu/cr-1', 'complete'])
  expect(hidden.address).toBe('http://quillbeam.localhost/#print=gqu/cr-1')
  expect(await hidden.run(`road.request('who')`)).toEqual([false, true])
  const pdf = await hidden.pdf({ format: 'A4', background: true, margin: 0, cssPageSize: true })
  expect(Buffer.from(pdf).subarray(0, 5).toString()).toBe('%PDF-')
  const closed = happened(hidden, 'destroyed')
  hidden.destroy()
  await closed
})
