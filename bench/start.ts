import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import { findBrowser, startBrowser } from '../desktop/startBrowser.ts'
import { newHome, startApplication } from '../scenarios/scenarioApplication.ts'
import { ownDisplay } from '../scenarios/display.ts'
import { report } from './tools/measure.ts'

const ROUNDS = 5
/** When the first text or picture showed, as a moment of the machine's clock; null before that. */
const SHOWN = `(() => {
  const paint = performance.getEntriesByName('first-contentful-paint')[0]
  return paint ? performance.timeOrigin + paint.startTime : null
})()`

/** When the first screen stood in the window's frame: the last that the browser noted of what it drew until now. */
const COMPLETE = `new Promise((resolve) => {
  const drawn = (list) => resolve(performance.timeOrigin + list.getEntries().at(-1).startTime)
  new PerformanceObserver(drawn).observe({ type: 'largest-contentful-paint', buffered: true })
})`

/** How long a user waits for the window, beside the same browser that shows an empty page. */
export async function run(): Promise<void> {
  process.env.DISPLAY = await ownDisplay()
  const [ours, empty] = [newHome(), newHome()]
  const times: [number[], number[], number[]] = [[], [], []]
  // The first round fills the caches of both, as on any day but the first.
  for (let round = 0; round <= ROUNDS; round++) {
    const all = [...(await applicationStart(ours)), await emptyPageStart(join(empty, 'profile'))]
    if (round > 0) all.forEach((time, i) => times[i]!.push(time))
  }
  const [frame, screen, page] = times.map((all) => all.toSorted((a, b) => a - b)[Math.floor(ROUNDS / 2)]!)
  report('the window after a start', frame!, 'an empty page in the same browser', page!, 1.5)
  console.log(`  its first screen is complete after ${screen!.toFixed(1)} ms`)
}

async function applicationStart(home: string): Promise<[frame: number, screen: number]> {
  const started = Date.now()
  const app = await startApplication({ home })
  const shown = await app.page.waitForFunction(SHOWN)
  await app.page.locator('.app').waitFor()
  await app.page.waitForTimeout(200)
  const times = [Number(await shown.jsonValue()), await app.page.evaluate<number>(COMPLETE)] as const
  await app.quit()
  return [times[0] - started, times[1] - started]
}

async function emptyPageStart(profile: string): Promise<number> {
  const server = createServer((_request, response) => response.end('<!doctype html><title>Empty</title>.'))
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  const address = `http://localhost:${(server.address() as AddressInfo).port}/`
  const started = Date.now()
  const browser = startBrowser(findBrowser()!, profile, [`--app=${address}`, '--window-size=1480,920'])
  const session = new Promise<string>((resolve) => {
    browser.on(({ method, params }) => {
      if (method === 'Target.attachedToTarget' && params.targetInfo.type === 'page') resolve(params.sessionId)
    })
  })
  await browser.send('Target.setAutoAttach', { autoAttach: true, waitForDebuggerOnStart: false, flatten: true })
  for (;;) {
    const { result } = await browser.send('Runtime.evaluate', { expression: SHOWN }, await session)
    if (result.value) {
      await browser.close()
      server.close()
      return result.value - started
    }
    await new Promise((resolve) => setTimeout(resolve, 50))
  }
}
