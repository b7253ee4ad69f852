import { setTimeout as sleep } from 'node:timers/promises'
import { setFlagsFromString } from 'node:v8'
import { runInNewContext } from 'node:vm'
import { localDay } from '../core/dates.ts'
import { largeSite } from '../core/demo/largeSite.ts'
import { judgeLater } from '../main/analyses/judgingQueue.ts'
import { sites } from '../main/app/engine.ts'
import { shutdownWork } from '../main/app/quitApplication.ts'
import { startModels } from '../main/models/testing/startModels.ts'
import { addSite, type Application, endApplications, newHome } from '../scenarios/scenarioApplication.ts'
import { Providers, startConnected } from '../scenarios/startConnected.ts'
import { scriptedModel } from '../scenarios/scriptedModel.ts'
import { median, readThrough, report } from './tools/measure.ts'

const QUESTIONS = [
  'Quand est livrée la cage C ?',
  'Où en est l’étanchéité des terrasses ?',
  'Y a-t-il des incohérences entre les pièces et le registre ?',
  'Quels points traînent ?',
]

const CHIP = 'Points en souffrance'

/** The dossier shows a question for so long before it answers, with or without a model. */
const ASK_DELAY_MS = 250

export async function run(): Promise<void> {
  await waitingFiles()
  await reviews('typed')
  await reviews('clicked')
  await withLargeSite(600, morningRound)
}

/**
 * Questions on a large site with a model that answers at once. The first is the first of the application's run: one that
 * is clicked leaves no time to get ready for it.
 */
function reviews(way: 'typed' | 'clicked'): Promise<void> {
  // Of 600 actions, some drafts are too long for any model's answer. The only one that is clicked has to be sent.
  const actions = way === 'typed' ? 600 : 50
  return withLargeSite(actions, async (app, providers, plainRead) => {
    for (const question of way === 'typed' ? QUESTIONS : [CHIP]) {
      if (way === 'typed') await app.page.locator('.ask-bar input').fill(question)
      // As long as it takes to type it, or to choose it.
      await sleep(3000)
      const first = providers.hold()
      let arrivedAt = 0
      void first.arrived.then(() => {
        arrivedAt = Date.now()
        first.release()
      })
      const { askedAt, byRule, later, wait, outcome } = await watchReview(app, way === 'clicked' ? question : null)
      const request = `the first request for "${question}", ${way}`
      if (arrivedAt === 0) console.log(`${request}: none. ${outcome}`)
      else report(request, arrivedAt - askedAt - ASK_DELAY_MS, 'one read through the texts', plainRead, 10)
      within('  longest freeze of the window, for the first version', byRule, 50, 'ms')
      within('  longest freeze from then on', later, 50, 'ms')
      within('  longest wait of another request', wait, 100, 'ms')
    }
  })
}

/** The next day has come, and the site asks itself its two questions while the user works. */
async function morningRound({ page }: Application): Promise<void> {
  await sleep(3000)
  const freeze = await page.evaluate(async () => {
    globalThis.Date = new Proxy(Date, {
      construct: (Day, given) => Reflect.construct(Day, given.length > 0 ? given : [Day.now() + 86_400_000]) as Date,
      get: (Day, member) => (member === 'now' ? () => Day.now() + 86_400_000 : Reflect.get(Day, member)),
    })
    let [longest, last] = [0, performance.now()]
    const end = last + 60_000
    const rows = () => [...document.querySelectorAll('.feed-worksheets .row')]
    setTimeout(() => dispatchEvent(new Event('focus')))
    while (rows().filter(({ textContent }) => !textContent.includes('relecture')).length < 2) {
      await new Promise((resolve) => setTimeout(resolve))
      longest = Math.max(longest, performance.now() - last)
      last = performance.now()
      if (last > end) throw new Error('The round did not end')
    }
    return longest
  })
  within('longest freeze of the window during the morning round', freeze, 50, 'ms')
}

async function withLargeSite(
  actions: number,
  measure: (app: Application, providers: Providers, plainRead: number) => Promise<void>,
): Promise<void> {
  const site = largeSite({ pieces: 2000, length: 20_000, actions, journal: 0 })
  const plainRead = await median(9, () => readThrough(site.pieces))
  const home = newHome()
  addSite(home, { ...site, lastRound: localDay(new Date()) })
  const providers = await Providers.start()
  providers.script = scriptedModel
  try {
    const app = await startConnected(providers, 'ollama', { home, treatments: ['worksheet'] })
    await app.page.locator('.feed-pieces .row').first().waitFor()
    await measure(app, providers, plainRead)
  } finally {
    await endApplications()
    providers.stop()
  }
}

/** Asks what is typed or clicks a chip, and keeps the window and the main part under watch until the review has ended. */
function watchReview(
  { page }: Application,
  chip: string | null,
): Promise<Record<'askedAt' | 'byRule' | 'later' | 'wait', number> & { outcome: string }> {
  return page.evaluate(async (chip) => {
    const { quillbeam } = globalThis as unknown as { quillbeam: { info(): Promise<unknown> } }
    const before = document.querySelector('article.worksheet')
    const listed = document.querySelectorAll('.feed-worksheets .row').length
    let [byRule, later, wait, lastFreeze, last] = [0, 0, 0, 0, performance.now()]
    let isComposed = false
    const beat = setInterval(() => {
      const gap = performance.now() - last
      last += gap
      lastFreeze = Math.max(lastFreeze, gap)
      if (isComposed) later = Math.max(later, gap)
      else byRule = Math.max(byRule, gap)
      isComposed ||= document.querySelectorAll('.feed-worksheets .row').length > listed
    })
    const askedAt = Date.now()
    const chips = [...document.querySelectorAll<HTMLElement>('.ask-chips button')]
    if (chip) chips.find(({ textContent }) => textContent === chip)!.click()
    else document.querySelector<HTMLFormElement>('.ask-bar')!.requestSubmit()
    const status = () => document.querySelector('.worksheet-question [role=status]')
    while (before?.isConnected || !status() || status()!.closest('.review:not(.done)')) {
      const start = performance.now()
      lastFreeze = 0
      await quillbeam.info()
      // While the window itself is frozen, it is not the main part that keeps an answer waiting.
      wait = Math.max(wait, performance.now() - start - Math.max(lastFreeze, performance.now() - last))
      await new Promise((resolve) => setTimeout(resolve, 5))
      if (Date.now() - askedAt > 60_000) throw new Error('The review did not end')
    }
    // The last rows of a long worksheet come after its first.
    await new Promise((resolve) => setTimeout(resolve, 2000))
    clearInterval(beat)
    return { askedAt, byRule, later, wait, outcome: status()!.textContent }
  }, chip)
}

/** A pass hands over 5,000 files of 100,000 characters while the model keeps the first two waiting. */
async function waitingFiles(): Promise<void> {
  setFlagsFromString('--expose-gc')
  const collect = runInNewContext('gc') as () => void
  const used = (): number => (collect(), process.memoryUsage().heapUsed + process.memoryUsage().external)
  const models = await startModels()
  await models.activate('openai', ['commitment_extraction'])
  const { arrived } = models.providers.hold()
  const { id } = sites().open(models.home)
  // What earlier measures have left must be gone before, or its going would be counted here.
  for (let round = 0; round < 3; round++) await sleep(1000, used())
  const before = used()
  for (let i = 0; i < 5000; i++) {
    const text = Buffer.from(`Pièce ${i} — visite de la cage C. `.repeat(3000)).toString()
    const file = { name: `${i}.pdf`, path: `${models.home}/${i}.pdf`, date: new Date().toISOString(), ext: '.pdf' }
    judgeLater({ ...file, size: 1, kind: 'note', text, pages: 1, toRead: false }, id, () => true, 'index')
  }
  await arrived
  within('5,000 files that wait for the judge', (used() - before) / 1e6, 100, 'MB')
  shutdownWork.endWaits()
  await sleep(500)
  shutdownWork.cancel()
  models.stop()
}

function within(what: string, value: number, aim: number, unit: string): void {
  console.log(`${what}: ${value.toFixed(0)} ${unit}, ${value <= aim ? 'within' : 'OVER'} the aim of ${aim}`)
}
