/*
 * Measures telemetry first as a service by itself, then in a running application. The service's
 * queue is filled before one more event is timed, and a storm of errors follows; the window then
 * gets the same number of errors while its own requests are timed.
 */
import { join } from 'node:path'
import { aMachine, sharing } from '../main/telemetry/testing/telemetryMachine.ts'
import { endApplications, newHome, startApplication } from '../scenarios/scenarioApplication.ts'
import { longestBlock, longestWait, median, reportWait } from './tools/measure.ts'

const ERRORS = 5000
const EVENT_MS = 15

/** What measuring costs where it costs most: with a full queue, and in a storm of errors. */
export async function run(): Promise<void> {
  try {
    const service = aMachine(join(newHome(), 'telemetry')).start()
    service.consent(sharing(true, true))
    // Tracks events until one no longer raises the count. Starting from -1 lets an empty queue
    // pass the first check; once full, the count equals `before` and the loop ends.
    for (let before = -1; service.status().queued > before; service.track('cr_exported'))
      before = service.status().queued
    const ms = await median(50, () => service.track('cr_exported'))
    const verdict = `ratio ${(ms / EVENT_MS).toFixed(1)}, ${ms <= EVENT_MS ? 'within' : 'OVER'} the aim of ${EVENT_MS} ms`
    console.log(`one more event in a full queue of ${service.status().queued}: ${ms.toFixed(1)} ms\n  ${verdict}`)

    // Made once, outside the storm, so that building a stack does not count.
    const { name, message, stack } = new Error('Habitat 35')
    console.log(`${ERRORS} errors at once in the main part`)
    const storm = (): void => {
      for (let count = 0; count < ERRORS; count++) {
        service.captureError('main', { name, message, stack }, { handled: true, type: 'generic' })
      }
    }
    reportWait(await longestBlock(storm), 100)
    service.end()

    const app = await startApplication()
    await app.ask('telemetryConsent', sharing(true, true))
    console.log(`${ERRORS} errors at once in the window`)
    await app.page.evaluate((errors) => {
      for (let count = 0; count < errors; count++)
        dispatchEvent(new ErrorEvent('error', { error: new Error(`n°${count}.`) }))
    }, ERRORS)
    // Each error carries its number, so finding the last, n°4999, in the journal tells that the
    // storm has come through.
    const noted = async (): Promise<void> => {
      while (!app.journal().includes(`n°${ERRORS - 1}.`)) await app.page.waitForTimeout(200)
    }
    reportWait(await longestWait(app.page, noted), 100)
  } finally {
    await endApplications()
  }
}
