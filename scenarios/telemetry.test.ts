/*
 * Three successive starts on one home are watched by a local collector that records what the
 * application sends. The first start has no consent, then gives it while the collector refuses,
 * and is killed with events waiting. The second delivers to a willing collector, meets a series of
 * provoked failures, and has its events compared with an exact list and searched for private
 * words. The third withdraws from sending in two ways and looks at the queue on disk.
 */
import { readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { largeSite } from '../core/demo/largeSite.ts'
import { Collector, PROJECT_KEY } from '../main/telemetry/testing/collector.ts'
import { addSite, endApplications, newHome, openView, startApplication } from './scenarioApplication.ts'

const collector = await Collector.start()
// Applications end before the collector, so none of them is left sending to a closed one.
afterAll(async () => {
  await endApplications()
  collector.stop()
})

test('nothing leaves before the consent or after it; meanwhile only what the catalogue knows', async () => {
  const home = newHome()
  const site = largeSite({ pieces: 3, length: 300, actions: 3, journal: 3 }, 'gqu')
  addSite(home, site)
  // Shared by all three starts: the queue, the consent and the installation identifier carry over
  // through this home.
  const options = { home, env: collector.env }
  const first = await startApplication(options)
  await first.ask('trackUi', 'model_setup_dismissed', undefined)
  // `configured: true` shows that a collector is set, so the empty queue comes from the lack of
  // consent and not from a missing destination.
  expect(await first.ask('telemetryStatus')).toMatchObject({ configured: true, queued: 0 })
  await first.page.getByText('Rien ne part de ce poste').waitFor()

  // Refusal is set before the switches are turned on, so the first accepted events have to stay
  // queued.
  collector.status = 503
  await openView(first.page, 'Réglages')
  for (const name of ['Mesure d’usage', 'Rapports d’erreur']) await first.page.getByRole('switch', { name }).click()
  await first.page.getByText('Seules les mesures acceptées partent').waitFor()
  await first.page.getByText('Copier', { exact: true }).click()
  await first.page.getByText('Copié', { exact: true }).waitFor()
  const id = (await first.ask('telemetryStatus')).installId
  const feedback = first.page.getByRole('textbox', { name: 'Retours' })
  // Pasting into a field reads back what the copy button really put on the clipboard.
  await feedback.press('Control+V')
  expect(await feedback.inputValue()).toBe(id)
  await first.page.getByRole('link', { name: 'Demander l’effacement' }).click()
  await first.desk.asked(`installation%20${id}`)
  await expect.poll(() => first.ask('telemetryStatus')).toMatchObject({ queued: 2, lastError: 'http_503' })
  // A kill rather than a quit: the next start has to notice the unclean end.
  await first.kill()

  collector.status = 200
  const app = await startApplication(options)
  const secret = `Habitat 35 doit 12 480 € — ${home}/devis.pdf`
  await app.page.evaluate((message) => {
    // The first frame points into the window's real bundle, the second to a script that the
    // application does not have. Only the first may appear in the report.
    const bundle = document.querySelector<HTMLScriptElement>('script[type=module]')!.src
    const stack = `Error: ${message}\n    at ask (${bundle}:1:2)\n    at ${location.origin}/Habitat.js:3:4`
    // Fifty identical errors must come out as a single `$exception renderer` in the list below.
    for (let count = 0; count < 50; count++) reportError(Object.assign(new Error(message), { stack }))
  }, secret)
  // A number as `folderId` breaks the bridge's types, hence the cast. The refusal and the failed
  // export together may give only one `$exception main`.
  await expect(app.ask('linkMail', 'gqu', { folderId: 7 } as never)).rejects.toThrow('requete_invalide')
  app.desk.answer('zenity', join(home, 'Habitat 35', '12 480.json'))
  await expect(app.ask('exportSite', 'gqu')).rejects.toThrow('Habitat 35')
  writeFileSync(join(home, site.site.name, 'Note.txt'), secret)
  // The note's arrival shows that the reading process has run, so there is one to kill.
  await app.page.locator('.feed').getByText('Note', { exact: true }).waitFor()
  process.kill(readingProcess(app.process.pid!), 'SIGKILL')
  // Each death is awaited before the next is caused, so the count rises from 1 to 2 to 3.
  await expect.poll(() => collector.names()).toContain('process_exit')
  await app.killBrowserProcess('NetworkService')
  await expect.poll(() => collector.names().filter((name) => name === 'process_exit')).toHaveLength(2)
  const { json } = await app.ask('exportDiagnostics', false)
  app.desk.answer('zenity', '')
  await app.killBrowserProcess('renderer')
  await expect.poll(() => collector.names().filter((name) => name === 'process_exit')).toHaveLength(3)

  // Absent properties join as empty text and `trim` drops the spaces they leave: an event with
  // neither process nor reason becomes plain `app_active`.
  const told = collector.events.map(({ event, properties }) =>
    [event, properties.process, properties.reason].join(' ').trim(),
  )
  // Sorting makes the order of arrival irrelevant, while equality still rejects an extra event,
  // such as the one tracked before the consent.
  expect(told.toSorted()).toEqual([
    '$exception main',
    '$exception renderer',
    'app_active',
    'process_exit renderer killed',
    'process_exit utility killed',
    'process_exit utility other',
    'unclean_exit_detected',
    'usage_started',
  ])
  const frames = collector.events.flatMap(({ properties }) => properties.$exception_list?.[0].stacktrace.frames ?? [])
  expect(frames).toContainEqual(
    expect.objectContaining({ filename: 'main/app/replaceFile.ts', platform: 'node:javascript' }),
  )
  expect(frames.filter(({ platform }) => platform === 'web:javascript')).toMatchObject([
    { filename: expect.stringMatching(/^dist\/window\/assets\//), function: 'ask' },
  ])
  expect(JSON.parse(collector.bodies.at(-1)!)).toMatchObject({
    api_key: PROJECT_KEY,
    historical_migration: false,
    batch: [{ distinct_id: id, properties: { $geoip_disable: true, $lib: 'quillbeam-desktop', language: 'fr' } }],
  })
  // Looks through the refused and accepted bodies that the collector kept, and through the
  // exported diagnostics, for the name, the amount and the local paths.
  expect([...collector.bodies, json].join()).not.toMatch(new RegExp(`Habitat|12 480|${home}|${process.cwd()}`))
  app.process.kill('SIGTERM')
  await app.ended

  const last = await startApplication(options)
  // Only the kill of the first start counts as unclean; the second was ended by SIGTERM and must
  // not add another.
  expect((await last.ask('diagnostics')).filter(({ kind }) => kind === 'unclean_exit')).toHaveLength(1)
  for (const end of [
    () => last.ask('saveSettings', { localOnly: true }),
    () => last.ask('telemetryConsent', { usageAnalytics: false, errorReports: false, source: 'settings' }),
  ]) {
    // Undoes the first way of stopping before the second is tried. An event is tracked on both
    // sides of `end`, so the queue must be emptied and must also stay empty.
    await last.ask('saveSettings', { localOnly: false })
    await last.ask('trackUi', 'model_setup_dismissed', undefined)
    await end()
    await last.ask('trackUi', 'model_setup_dismissed', undefined)
    expect(readFileSync(join(last.data, 'telemetry', 'queue.json'), 'utf8')).toBe('[]')
  }
  expect(await last.quit()).toBe(0)
})

/**
 * Picks the child of the main process whose command line names `indexer.ts`, from Linux's `/proc`.
 * With no such child the result is `NaN`, which `process.kill` refuses.
 */
function readingProcess(main: number): number {
  const children = readFileSync(`/proc/${main}/task/${main}/children`, 'utf8').trim().split(' ')
  return Number(children.find((pid) => readFileSync(`/proc/${pid}/cmdline`, 'utf8').includes('indexer.ts')))
}
