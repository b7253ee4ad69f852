import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import { afterAll, afterEach, beforeEach, expect, test } from 'vitest'
import type { SiteState } from '../core/siteState.ts'
import { Base, ENCRYPTION_REFUSED } from '../main/app/database.ts'
import { OpusLength } from '../window/reports/recordingLength.ts'
import {
  type Application,
  addSite,
  endApplications,
  newHome,
  openView,
  startApplication,
} from './scenarioApplication.ts'
import { addMicrophone, meetingSite, reportScreens } from './sampleMeeting.ts'
import { SessionKeeper } from './sessionKeeper.ts'

// The machine sleeps, loses its power or shuts down while somebody works.

let home: string
let keeper: SessionKeeper
beforeEach(() => {
  home = newHome()
  addMicrophone(home)
  addSite(home, meetingSite('PAR', 'Parc'))
  keeper = new SessionKeeper(home)
})
afterEach(() => keeper.stop())
afterAll(endApplications)

const LONG = 180_000
const start = () => startApplication({ home, env: keeper.env })

function stored(): SiteState {
  const base = Base.open(join(home, 'data', 'quillbeam.db'), ENCRYPTION_REFUSED)
  const site = base.getDoc<SiteState>('state', 'par')!
  base.close()
  return site
}

test('a shutdown waits until what is being typed is stored', { timeout: LONG }, async () => {
  const app = await start()
  await openView(app.page, 'Registre')
  await expect.poll(() => keeper.waitsFor()).toEqual(['Quillbeam'])
  await app.page
    .getByRole('textbox', { name: /^Contact/ })
    .first()
    .fill('Loïc Morvaël')
  keeper.announceShutdown()
  expect(await app.ended).toBe(0)
  expect(keeper.waitsFor()).toEqual([])
  expect(stored().stakeholders.map(({ contact }) => contact)).toContain('Loïc Morvaël')
})

test(
  'a meeting across a sleep, a power cut and a shutdown misses seconds, and is told',
  { timeout: LONG },
  async () => {
    let app = await start()
    let heard = await record(app, 'Démarrer')
    signal(app, 'SIGSTOP')
    await sleep(SLEEP_MS)
    signal(app, 'SIGCONT')
    await reportScreens(app).see('s de son : l’ordinateur')
    const beforeCut = heard()
    signal(app, 'SIGKILL')
    await app.ended
    expect(beforeCut - SLEEP_MS / 1000 - secondsFiled()).toBeLessThan(7)

    app = await start()
    const { open, see } = reportScreens(app)
    await open('PAR')
    await see('1 partie · interrompu')
    await see('Le son est gardé jusqu’à')
    const earlier = secondsFiled()
    heard = await record(app, 'Continuer l’enregistrement')
    await sleep(6000)
    const beforeShutdown = heard()
    keeper.announceShutdown()
    expect(await app.ended).toBe(0)
    expect(beforeShutdown - (secondsFiled() - earlier)).toBeLessThan(0.5)
    expect(stored().reportDraft).toMatchObject({
      source: { label: expect.stringContaining('2 parties · interrompu') },
      error: 'Quillbeam s’est arrêté pendant l’enregistrement',
    })
  },
)

const SLEEP_MS = Number(process.env.SLEEP_MS ?? 8000)

/** Starts to record, and answers how to learn for how many seconds. */
async function record(app: Application, button: string): Promise<() => number> {
  const { open, press, consent, sound } = reportScreens(app)
  await open('PAR')
  if (button === 'Démarrer') await press('Nouveau compte-rendu')
  await press(button)
  await consent()
  const began = Date.now()
  await sound()
  return () => (Date.now() - began) / 1000
}

function secondsFiled(): number {
  const folder = join(home, 'Parc', 'Enregistrements')
  const parts = readdirSync(folder).filter((name) => name.endsWith('.webm'))
  return parts.reduce((sum, name) => {
    const length = new OpusLength()
    length.read(readFileSync(join(folder, name)))
    return sum + length.seconds
  }, 0)
}

/** To every process of the application at once, its browser's too. */
function signal(app: Application, name: NodeJS.Signals): void {
  const parents = new Map<number, number>()
  for (const id of readdirSync('/proc').filter((entry) => /^\d+$/.test(entry))) {
    try {
      const [, parent = ''] = /.*\) \S (\d+)/.exec(readFileSync(`/proc/${id}/stat`, 'utf8')) ?? []
      parents.set(Number(id), Number(parent))
    } catch {
      // It has ended meanwhile.
    }
  }
  const isOurs = (id = 0): boolean => id === app.process.pid || (id > 1 && isOurs(parents.get(id)))
  for (const id of [...parents.keys()].filter(isOurs)) process.kill(id, name)
}
