import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { largeSite } from '../core/demo/largeSite.ts'
import { addSite, endApplications, launch, newHome, startApplication } from './scenarioApplication.ts'

afterAll(endApplications)

test('work goes on after a sleep, what came during a quit is caught up, and a killed browser is told', async () => {
  const home = newHome()
  const site = largeSite({ pieces: 3, length: 300, actions: 3, journal: 3 }, 'gqu')
  addSite(home, site)
  const write = (name: string) => writeFileSync(join(home, site.site.name, `${name}.txt`), name)
  const first = await startApplication({ home })
  await first.page.getByText('surveillé').first().waitFor()
  // The browser drops its sockets when the machine sleeps.
  await first.killBrowserProcess('NetworkService')
  write('Note au réveil')
  await first.page.getByText('Note au réveil').first().waitFor()
  for (let at = 0; at < 40; at++) write(`Bordereau ${at}`)
  await first.close()
  expect(await first.ended).toBe(0)

  const next = await startApplication({ home })
  const files = async () => (await next.ask('loadState', 'gqu'))?.pieces.filter(({ file }) => file?.endsWith('.txt'))
  await expect.poll(files).toHaveLength(41)
  await next.killBrowserProcess('browser')
  expect(await next.ended).toBe(1)
  await next.desk.asked('SIGKILL')
  expect(next.journal()).toContain('navigateur arrêté : SIGKILL')
})

test('a browser that cannot start is told in its own words, and fails the self-check', async () => {
  const env = { DISPLAY: ':777', WAYLAND_DISPLAY: '' }
  const app = await launch({ env })
  expect(await app.ended).toBe(1)
  await app.desk.asked('$DISPLAY')
  expect(app.journal()).toContain('$DISPLAY')
  const check = await launch({ env: { ...env, QUILLBEAM_SMOKE: '1' } })
  expect([await check.ended, check.output]).toEqual([1, expect.stringMatching(/smoke: FAIL[^]*\$DISPLAY/)])
})

test('a data folder that cannot be made is named', async () => {
  const home = newHome({ newcomer: true })
  writeFileSync(join(home, 'data'), '')
  const app = await launch({ home })
  expect(await app.ended).toBe(1)
  await app.desk.asked(join(home, 'data'))
})
