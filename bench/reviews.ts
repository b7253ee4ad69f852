import { setTimeout as sleep } from 'node:timers/promises'
import { setFlagsFromString } from 'node:v8'
import { runInNewContext } from 'node:vm'
import { largeSite } from '../core/demo/large.ts'
import { judgeLater } from '../main/analyses/judging.ts'
import { sites } from '../main/app/engine.ts'
import { shutdownWork } from '../main/app/shutdown.ts'
import { startModels } from '../main/models/testing/connected.ts'
import { addSite, type Application, endApplications, newHome } from '../scenarios/application.ts'
import { Providers, startConnected } from '../scenarios/providers.ts'
import { scriptedModel } from '../scenarios/scriptedModel.ts'
import { median, readThrough, report } from './measure.ts'

const QUESTIONS = [
  'Quand est livrée la cage C ?',
  'Où en est l’étanchéité des terrasses ?',
  'Y a-t-il des incohérences entre les pièces et le registre ?',
  'Quels points traînent ?',
]

export async function run(): Promise<void> {
  await reviews()
  await waitingFiles()
}

/** Questions on a large site with a model that answers at once. The first is the first of the application's run. */
async function reviews(): Promise<void> {
  const site = largeSite({ pieces: 2000, length: 20_000, actions: 600, journal: 0 })
  const plainRead = await median(9, () => readThrough(site.pieces))
  const home = newHome()
  addSite(home, { ...site, lastRound: new Date().toLocaleDateString('sv') })
  const providers = await Providers.start()
  providers.script = scriptedModel
  try {
    const app = await startConnected(providers, 'ollama', { home, treatments: ['worksheet'] })
    await app.page.locator('.feed-pieces .row').first().waitFor()
    for (const question of QUESTIONS) {
      // As long as it takes to type it.
      await app.page.locator('.ask-bar input').fill(question)
      await sleep(3000)
      const first = providers.hold()
      const arrived = first.arrived.then(Date.now).finally(first.release)
      const { askedAt, freeze, wait } = await watchReview(app)
      report(
        `the first request for "${question}"`,
        (await arrived) - askedAt,
        'one read through the texts',
        plainRead,
        10,
      )
      console.log(
        `  longest freeze of the window: ${freeze.toFixed(0)} ms, ${freeze <= 50 ? 'within' : 'OVER'} the aim of 50`,
      )
      console.log(
        `  longest wait of another request: ${wait.toFixed(0)} ms, ${wait <= 100 ? 'within' : 'OVER'} the aim of 100`,
      )
    }
  } finally {
    await endApplications()
    providers.stop()
  }
}

/** Asks what is typed, and keeps the window and the main part under watch until the review is shown. */
function watchReview({ page }: Application): Promise<{ askedAt: number; freeze: number; wait: number }> {
  return page.evaluate(async () => {
    const { quillbeam } = globalThis as unknown as { quillbeam: { info(): Promise<unknown> } }
    const before = document.querySelector('article.worksheet')
    let [freeze, wait, last] = [0, 0, performance.now()]
    const beat = setInterval(() => {
      freeze = Math.max(freeze, performance.now() - last)
      last = performance.now()
    })
    const askedAt = Date.now()
    document.querySelector<HTMLFormElement>('.ask-bar')!.requestSubmit()
    while (before?.isConnected || !document.querySelector('.review.done')) {
      const start = performance.now()
      await quillbeam.info()
      wait = Math.max(wait, performance.now() - start)
      await new Promise((resolve) => setTimeout(resolve, 5))
      if (Date.now() - askedAt > 60_000) throw new Error('The review did not end')
    }
    clearInterval(beat)
    return { askedAt, freeze, wait }
  })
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
  const before = used()
  for (let i = 0; i < 5000; i++) {
    const text = Buffer.from(`Pièce ${i} — visite de la cage C. `.repeat(3000)).toString()
    const file = { name: `${i}.pdf`, path: `${models.home}/${i}.pdf`, date: new Date().toISOString(), ext: '.pdf' }
    judgeLater({ ...file, size: 1, kind: 'note', text, pages: 1, toRead: false }, id, () => true, 'index')
  }
  await arrived
  const megabytes = (used() - before) / 1e6
  console.log(
    `5,000 files wait for the judge: ${megabytes.toFixed(0)} MB, ${megabytes <= 100 ? 'within' : 'OVER'} the aim of 100`,
  )
  shutdownWork.endWaits()
  await sleep(500)
  shutdownWork.cancel()
  models.stop()
}
