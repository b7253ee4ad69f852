/*
 * Starts the real engine on a fake platform and follows what the features count as far as the
 * queue file on disk. A local server plays the mail service and accepts what it is sent. The
 * engine, telemetry and updates start in that order, consent is given, and then each action is run
 * once or more so that the queue shows which ones count.
 */
import { once } from 'node:events'
import { mkdirSync, mkdtempSync, readFileSync, realpathSync, rmSync } from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { Emitter } from '../../desktop/emitter.ts'
import type { Page, Sender, Shell, UpdateEvent } from '../../desktop/shell.ts'
import { setShell } from '../app/runningShell.ts'
import { openFolder } from '../app/siteRequests.ts'
import { stopUsage } from '../models/usage/usage.ts'
import type { EventRow } from '../telemetry/unsentEvents.ts'
import { startUpdates } from './checkForUpdates.ts'

// The mailbox is named when the start is loaded.
const mailbox = createServer((request, answer) => request.resume().on('end', () => answer.writeHead(202).end()))
// Port 0 lets the system choose a free one, known only once the server listens.
await once(mailbox.listen(0, '127.0.0.1'), 'listening')
vi.stubEnv('QUILLBEAM_GRAPH', `http://127.0.0.1:${(mailbox.address() as AddressInfo).port}`)
vi.stubEnv('QUILLBEAM_GRAPH_TOKEN', 'token')
/**
 * Imported here and not at the top, because static imports run before the variables above are set,
 * and the mail setup is made while this module loads.
 */
const { closeEngine, startEngineSafely, startTelemetryOnEngine } = await import('./engineStart.ts')

test('what the features count reaches the queue of measures, and an example or a reminder counts for nothing', async () => {
  const home = realpathSync(mkdtempSync(join(tmpdir(), 'quillbeam-engine-')))
  const handlers = new Map<string, (from: Sender, ...args: unknown[]) => unknown>()
  let tell: (event: UpdateEvent) => void
  const platform = Object.assign(new Emitter(), {
    version: '1.0.0',
    locale: 'fr',
    folder: () => home,
    desk: { vault: { available: () => false }, async openAddress() {} },
    answer: (name: string, handler: never) => (handlers.set(name, handler), () => {}),
    // Keeps the listener but returns no client: no timers start, yet the test can still play
    // update events.
    startUpdater: (_feed: unknown, listener: typeof tell) => ((tell = listener), null),
  })
  const page = { send() {} } as unknown as Page
  const ask = (name: string, ...args: unknown[]) => handlers.get(name)!({ page, mainFrame: true }, ...args)
  setShell(platform as unknown as Shell)
  expect(startEngineSafely(() => page)).toBeNull()
  startTelemetryOnEngine()
  startUpdates(() => page)
  // Everything that may hold a file is closed before the folder goes. The usage store is stopped
  // by its own call, as closeEngine does not do it.
  onTestFinished(() => {
    platform.emit('will-quit')
    stopUsage()
    closeEngine()
    mailbox.close()
    vi.unstubAllEnvs()
    rmSync(home, { recursive: true })
  })

  // Consent to usage figures comes before the actions to be counted. Error reports stay off, and
  // the failed update is queued all the same.
  await ask('telemetryConsent', { usageAnalytics: true, errorReports: false, source: 'settings' })
  const [parc, example] = [join(home, 'Parc'), join(home, 'Exemple')]
  for (const dir of [parc, example]) mkdirSync(dir)
  openFolder(example, true)
  openFolder(parc)
  // Opened a second time, the folder still gives a single real_folder_opened below.
  const { id } = openFolder(parc)
  // Two kinds by two roads make four mails, of which the two reports are counted.
  for (const kind of ['reminder', 'report']) {
    for (const road of ['composeMail', 'sendMail']) await ask(road, id, { to: 'a@x.fr', subject: 'CR', body: '', kind })
  }
  await ask('composeFeedback', { kind: 'idea', channel: 'graph', message: 'Trier' })
  tell!({ type: 'available', version: '1.1.0' })
  // Follows an available version, hence the download stage in the last row.
  tell!({ type: 'error', message: 'fetch failed' })

  const queued = JSON.parse(readFileSync(join(home, 'telemetry', 'queue.json'), 'utf8')) as EventRow[]
  // The array must match in length and order, so an event too many fails as well. The app_active
  // rows are set aside first.
  expect(queued.filter(({ event }) => event !== 'app_active')).toMatchObject([
    { event: 'usage_started' },
    { event: 'real_folder_opened' },
    { event: 'cr_mail_handoff' },
    { event: 'cr_send_accepted' },
    { event: 'feedback_sent', properties: { kind: 'idea' } },
    { event: 'update_failed', properties: { stage: 'download', code: 'network' } },
  ])
})
