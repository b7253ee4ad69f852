import { spawnSync } from 'node:child_process'
import { mkdirSync, readdirSync, readFileSync, rmSync, symlinkSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import type { QuillbeamBridge } from '../bridge/operations.ts'
import { endApplications, launch, newHome, startApplication, type Application } from './scenarioApplication.ts'

afterAll(endApplications)

test('a second start brings the first window to the front, and a hard kill leaves no lock', async () => {
  const home = newHome()
  const first = await startApplication({ home })
  const hidden = await first.browser.newBrowserCDPSession()
  const { targetInfos } = await hidden.send('Target.getTargets')
  const { targetId } = targetInfos.find((target) => target.type === 'page')!
  const { windowId } = await hidden.send('Browser.getWindowForTarget', { targetId })
  await hidden.send('Browser.setWindowBounds', { windowId, bounds: { windowState: 'minimized' } })

  const second = await launch({ home })
  expect(await second.ended).toBe(0)
  await expect
    .poll(async () => (await hidden.send('Browser.getWindowBounds', { windowId })).bounds.windowState)
    .toBe('normal')
  const check = await launch({ home, env: { QUILLBEAM_SMOKE: '1' } })
  expect([await check.ended, check.output]).toEqual([1, expect.stringContaining('smoke: FAIL — another instance')])

  await first.kill()
  const third = await startApplication({ home })
  expect((await third.ask('info')).version).toBe('0.6.0')
  await third.kill()
})

test('a folder opened as a site is there at the next start, whichever way leads to it', async () => {
  const home = newHome()
  const folder = join(home, 'Résidence du Parc')
  mkdirSync(join(folder, 'Plans'), { recursive: true })
  symlinkSync(folder, join(home, 'raccourci'))
  const open = async (app: Application, path: string) => {
    app.desk.answer('zenity', path)
    return app.ask('openSite')
  }

  const first = await startApplication({ home })
  const opened = await open(first, folder)
  expect(opened).toMatchObject({ ok: true, site: { name: 'Résidence du Parc', dir: folder } })
  expect(await open(first, join(home, 'raccourci'))).toEqual(opened)
  expect(await open(first, join(folder, 'Plans'))).toEqual({ ok: false, reason: 'conflict' })
  await first.kill()

  const next = await startApplication({ home })
  expect(await next.ask('listSites')).toEqual([opened?.ok && opened.site])
  await next.kill()
})

test('nobody but the window is served, and the window stays where it is', async () => {
  const app = await startApplication()
  const address = app.page.url()

  const inFrame = await app.page.evaluate(async () => {
    const frame = document.createElement('iframe')
    frame.src = '/'
    const loaded = new Promise((resolve) => frame.addEventListener('load', resolve))
    document.body.append(frame)
    await loaded
    const { quillbeam } = frame.contentWindow as unknown as { quillbeam: QuillbeamBridge }
    return quillbeam.listSites().catch((error: Error) => error.message)
  })
  expect(inFrame).toBe('ipc_sender_invalid')

  const port = /--proxy-server=127\.0\.0\.1:(\d+)/.exec(argumentsOfAll(app.home))?.[1]
  expect((await fetch(`http://127.0.0.1:${port}/`)).status).toBe(403)
  const stranger = new WebSocket(`ws://127.0.0.1:${port}/.bridge?word`)
  expect(await new Promise((resolve) => (stranger.onopen = stranger.onerror = resolve))).toMatchObject({
    type: 'error',
  })

  await app.page.evaluate(() => {
    const link = document.createElement('a')
    link.href = 'https://meteo.example/chantier'
    link.textContent = 'Météo'
    link.style.cssText = 'position: fixed; inset: 0; z-index: 9999'
    document.body.append(link)
  })
  await app.page.getByText('Météo').click()
  expect(await app.desk.asked('https://meteo.example/chantier')).toMatchObject({ program: 'xdg-open' })
  await app.page.evaluate(() => void (location.href = 'https://meteo.example/demain'))
  await app.desk.asked('https://meteo.example/demain')
  expect(app.page.url()).toBe(address)
  expect(await app.ask('listSites')).toEqual([])
  expect(app.journal()).toContain('navigation refusée : https://meteo.example/chantier')
  await app.kill()
})

test('without a key store a key is refused and stands nowhere', async () => {
  const app = await startApplication()
  const key = 'sk-tres-secret-0123456789'
  const model = { kind: 'mistral', endpoint: '', model: 'mistral-large' }
  const saved = await app.ask('saveSettings', { model, firmName: 'Cabinet Roche' }, key)
  expect(saved).toMatchObject({ modelChange: { ok: false, error: 'coffre_indisponible' }, firmName: 'Cabinet Roche' })
  const kept = spawnSync('grep', ['-rl', key, app.data], { encoding: 'utf8' })
  expect(kept.stdout).toBe('')
  expect(argumentsOfAll(key)).toBe('')
  await app.kill()
})

/** The command lines of all processes on the machine that name this. */
function argumentsOfAll(named: string): string {
  const processes = readdirSync('/proc').filter((name) => /^\d+$/.test(name))
  const lines = processes.map((id) => readOr(`/proc/${id}/cmdline`))
  return lines.filter((line) => line.includes(named)).join('\n')
}

function readOr(path: string): string {
  try {
    return readFileSync(path, 'utf8')
  } catch {
    return ''
  }
}

test('the application checks itself on a machine without a display', async () => {
  const app = await launch({ env: { QUILLBEAM_SMOKE: '1', DISPLAY: '', WAYLAND_DISPLAY: '' } })
  expect([await app.ended, app.output]).toEqual([0, expect.stringContaining('smoke: OK 0.6.0')])
  for (const step of ['renderer mounted', 'base written and reopened', 'pdf rasterised', 'ocr read the image in en']) {
    expect(app.output).toContain(`smoke: ${step}`)
  }
})

test('without a place for its journal the application says so and ends', async () => {
  const home = newHome()
  writeFileSync(join(home, 'data', 'logs'), '')
  const app = await launch({ home })
  const box = await app.desk.asked('Quillbeam n’a pas pu démarrer')
  expect(box.args.join(' ')).toContain(join(home, 'data', 'logs'))
  expect(await app.ended).toBe(1)
})

test('a file opens when it is a document; anything else is shown in its folder', async () => {
  const app = await startApplication()
  const folder = join(app.home, 'Parc')
  mkdirSync(folder)
  for (const name of ['Planning.pdf', 'facture.sh']) writeFileSync(join(folder, name), '')
  symlinkSync(join(folder, 'facture.sh'), join(folder, 'Facture.pdf'))
  app.desk.answer('zenity', folder)
  await app.ask('openSite')
  for (const name of ['Planning.pdf', 'facture.sh', 'Facture.pdf']) await app.ask('openFile', join(folder, name))
  await expect(app.ask('openFile', join(app.home, 'data', 'quillbeam.db'))).rejects.toThrow('chemin_non_autorise')
  const opened = app.desk.calls().filter(({ program }) => program === 'xdg-open')
  expect(opened.map(({ args }) => args)).toEqual([[join(folder, 'Planning.pdf')]])

  rmSync(folder, { recursive: true })
  for (const gone of [folder, join(folder, 'Planning.pdf')]) {
    expect(await app.ask('openFile', gone)).toContain('Introuvable')
    await expect(app.ask('reveal', gone)).rejects.toThrow('ENOENT')
  }
  await app.kill()
})
