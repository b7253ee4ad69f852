/*
 * Runs the telemetry service against a collector started for each test, with its files in a fresh
 * temporary folder. Timers and the date are faked, so the service's own timers do not fire and
 * most tests call flush themselves. A restart is played by calling machine.start again on the same
 * folder, which picks up the queue, the state and the run marker left there.
 */
import { EventEmitter } from 'node:events'
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setImmediate } from 'node:timers/promises'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { Shell } from '../../desktop/shell.ts'
import { watchShell } from './watchCrashesAndHangs.ts'
import { errorHook } from './reportedErrors.ts'
import { telemetryRequests } from './telemetryRequests.ts'
import { nextDelay } from './postTelemetry.ts'
import type { Telemetry } from './sendTelemetryRegularly.ts'
import { destination } from './startTelemetry.ts'
import { Collector } from './testing/collector.ts'
import { aMachine, APP_ROOT, sharing } from './testing/telemetryMachine.ts'

let folder: string
let collector: Collector
let machine: ReturnType<typeof aMachine>
let service: Telemetry

beforeEach(async () => {
  folder = mkdtempSync(join(tmpdir(), 'quillbeam-telemetry-'))
  collector = await Collector.start()
  // Only these are faked. setImmediate and the network stay real, so an awaited flush can still
  // finish.
  vi.useFakeTimers({ toFake: ['Date', 'setTimeout', 'clearTimeout', 'setInterval', 'clearInterval'] })
  // The slashes at the end make sure that sendBatch strips them before it adds its own path.
  machine = aMachine(folder, `${collector.address}//`)
  service = machine.start()
})
afterEach(() => {
  vi.useRealTimers()
  collector.stop()
  rmSync(folder, { recursive: true })
})

const HANDLED = { handled: true, type: 'generic' } as const
/**
 * The line number tells errors apart: the same line gives an equal error, another line a new one.
 */
const failAt = (line: number, file = `${APP_ROOT}/main/main.ts`) =>
  service.captureError('main', { name: 'Error', message: 'x', stack: `Error: x\n    at ${file}:${line}:1` }, HANDLED)
/**
 * Moves the clock without running the timers that would have come due.
 */
const later = (minutes: number) => vi.setSystemTime(Date.now() + minutes * 60_000)
const queued = () => service.status().queued
/**
 * Empties the collector's list, so each call returns only what arrived since the one before.
 */
async function sent(): Promise<string[]> {
  await service.flush()
  return collector.events.splice(0).map(({ event }) => event)
}

test('each purpose follows its own switch, and who agrees anew is somebody else', async () => {
  const both = () => {
    service.track('cr_exported')
    service.report('unresponsive', 'renderer_unresponsive')
  }
  // Without consent nothing is queued, yet report still notes a diagnostic; the five calls of both
  // make the five records counted at the end.
  both()
  expect(await sent()).toEqual([])
  const { telemetryInstallId: first } = service.consent(sharing(true, true))
  expect(await sent()).toEqual(['usage_started', 'app_active'])
  both()
  // Switching off error reports drops the error queued just before, while the export beside it
  // stays and the identifier does not change.
  expect(service.consent(sharing(true, false)).telemetryInstallId).toBe(first)
  both()
  expect(await sent()).toEqual(['cr_exported', 'cr_exported'])
  both()
  expect(service.consent(sharing(false, false)).telemetryInstallId).toBeNull()
  // Both switches were off in between, so agreeing again gives a new identifier, and the first is
  // listed after it as retired.
  const { telemetryInstallId: second } = service.consent(sharing(false, true))
  both()
  expect(await sent()).toEqual(['renderer_unresponsive'])
  expect(service.citableInstallIds()).toEqual([second, first])
  expect(service.diagnostics()).toHaveLength(5)
})

test.each([
  [503, 2],
  [429, 2],
  [408, 2],
  [400, 0],
  [307, 0],
])('after an answer %i, %i events are kept for later', async (status, kept) => {
  service.consent(sharing(true, false))
  collector.status = status
  await service.flush()
  expect(service.status()).toMatchObject({ queued: kept, lastError: `http_${status}`, lastSentAt: null })
  collector.status = 200
  // The first wait lasts 0.75 to 1.25 minutes. After 0.7 a flush must still hold back; at 1.3 in
  // all, even the longest wait is over.
  later(0.7)
  await service.flush()
  expect(collector.bodies).toHaveLength(1)
  later(0.6)
  expect(await sent()).toHaveLength(kept)
})

test('the wait doubles up to an hour, and local-only empties the queue even then', async () => {
  const minutes = [1, 2, 6, 7, 30].map((attempt) => nextDelay(attempt) / 60_000)
  // Each wait may be a quarter off; 0.251 leaves room for rounding.
  for (const [at, usual] of [1, 2, 32, 60, 60].entries()) expect(Math.abs(minutes[at]! / usual - 1)).toBeLessThan(0.251)
  service.consent(sharing(true, true))
  collector.stop()
  await service.flush()
  expect(service.status()).toMatchObject({ queued: 2, lastError: 'network' })
  // The wait after the failure is still running, but flush purges before it looks at the wait, so
  // the queue empties without a request.
  machine.settings.localOnly = true
  await service.flush()
  service.track('cr_exported')
  expect(queued()).toBe(0)
})

test('fifty events leave at a time; without a destination they only wait', async () => {
  service.consent(sharing(true, false))
  // These 58 and the usage_started and app_active that consent queued make 60.
  for (let count = 0; count < 58; count++) service.track('cr_exported')
  // Starts on the same folder and so loads the same 60 events.
  const nowhere = machine.start({ destination: destination(collector.env, true) })
  await nowhere.flush()
  expect(nowhere.status()).toMatchObject({ configured: false, queued: 60 })
  expect([(await sent()).length, (await sent()).length]).toEqual([50, 10])
})

test('equal errors are one event, and a day has room for a hundred, however often the application starts', () => {
  service.consent(sharing(false, true))
  for (let count = 0; count < 50; count++) failAt(1)
  expect(queued()).toBe(1)
  service.end()
  // A restart forgets the fingerprints seen that day but not how many errors were sent.
  service = machine.start()
  expect(service.diagnostics()).toHaveLength(50)
  for (let line = 1; line <= 150; line++) failAt(line)
  expect([queued(), service.diagnostics().length]).toEqual([100, 100])
  later(24 * 60)
  failAt(1)
  expect(queued()).toBe(101)
})

test('an error whose fingerprint does not fit is sent without it', async () => {
  // The @ fits the file name of a frame but not FINGERPRINT.
  mkdirSync(join(folder, 'main'))
  writeFileSync(join(folder, 'main', 'a@2.js'), '')
  service = machine.start({ appRoot: folder })
  service.consent(sharing(false, true))
  failAt(1, `${folder}/main/a@2.js`)
  await service.flush()
  expect(collector.events[0]?.properties.$exception_list[0].stacktrace.frames).toHaveLength(1)
  expect(collector.events[0]?.properties).not.toHaveProperty('$exception_fingerprint')
})

test.each([
  ['saveState', 'site_busy', true, undefined],
  ['fetchMail', 'dossier_absent', true, undefined],
  ['saveState', 'state_save_failed', true, 'generic'],
  ['main', 'site_busy', false, 'onuncaughtexception'],
  ['main:promesse', 'x', false, 'onunhandledrejection'],
])('what the journal notes of %s, %s, handled %s, is reported as %s', async (source, message, handled, type) => {
  service.consent(sharing(false, true))
  errorHook(service)(source, new Error(message), handled)
  await service.flush()
  // The type is undefined where no event arrived, which is expected for failures that were both
  // handled and foreseen.
  expect(collector.events[0]?.properties.$exception_list[0].mechanism.type).toBe(type)
})

test('a page that hangs, a process that ends and a user who comes back are noted, and nothing once it quits', async () => {
  const [shell, page] = [new EventEmitter(), new EventEmitter()]
  watchShell(service, shell as unknown as Shell)
  shell.emit('page', page)
  service.consent(sharing(true, true))
  await sent()
  // On a new day the first focus counts as activity again; the second one adds nothing.
  later(24 * 60)
  for (const event of ['focus', 'hung', 'focus']) page.emit(event)
  page.emit('gone', { reason: 'clean-exit', exitCode: 0 })
  // 0xc0000005 is 3221225477, too large for a signed 32-bit number; less 2 ** 32 it is the
  // -1073741819 expected below.
  shell.emit('gone', { type: 'GPU', reason: 'launch-failed', exitCode: 0xc0000005 })
  shell.emit('all-closed')
  page.emit('gone', { reason: 'killed', exitCode: 9 })
  shell.emit('resume')
  // Gives the real network time to finish, since nothing here returns a promise to await.
  while (queued() > 0) await setImmediate()
  expect(collector.events).toMatchObject([
    { event: 'app_active' },
    { event: 'renderer_unresponsive' },
    { event: 'process_exit', properties: { process: 'gpu', reason: 'other', exit_code: -1073741819 } },
  ])
})

test.each([
  ['the consent is withdrawn', () => service.consent(sharing(false, false)), []],
  ['one measure is switched off', () => service.consent(sharing(false, true)), ['$exception']],
  ['only models on this machine are allowed', () => service.purge(), []],
] as const)('a batch that is on its way when %s does not arrive', async (_, change, arrives) => {
  service.consent(sharing(true, true))
  failAt(1)
  // Not awaited: flush runs as far as its request before it returns, so the change comes while the
  // batch is on its way.
  const underWay = service.flush()
  change()
  await underWay
  expect(await sent()).toEqual(arrives)
})

test('a start tells of another version, and of a run that did not quit', async () => {
  service.consent(sharing(true, true))
  await sent()
  service.end()
  service = machine.start({ version: '0.7.0' })
  expect(await sent()).toEqual(['version_changed'])
  // No end came before this start, so the marker of the previous run is still in the folder.
  service = machine.start({ version: '0.7.0' })
  expect(await sent()).toEqual(['unclean_exit_detected'])
  // Members of the wrong kind fall back to defaults. With no last version known, the start tells
  // of no version change.
  writeFileSync(join(folder, 'state.json'), '{"sent":null,"retiredInstallIds":7}')
  service = machine.start()
  failAt(1)
  expect(await sent()).toEqual(['unclean_exit_detected', '$exception'])
})

test('the window may count its own seven events, and no other', () => {
  service.consent(sharing(true, true))
  // Removes the events that consent itself queued, so that the counts below start from zero.
  service.purge()
  const { trackUi, reportError } = telemetryRequests(service)
  trackUi('cr_exported', undefined)
  trackUi('model_setup_dismissed', [] as never)
  trackUi('model_setup_dismissed', { site: 'Parc' })
  expect(() => reportError({ name: 7 } as never)).toThrow('requete_invalide')
  expect(queued()).toBe(0)
  trackUi('model_setup_dismissed', undefined)
  expect(queued()).toBe(1)
})
