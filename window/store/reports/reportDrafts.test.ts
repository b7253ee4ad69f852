/*
 * Runs the store against a main part made for tests, to see what becomes of report drafts when
 * sites are switched, writes fail or the program restarts. Two sites are visited before each test,
 * and the last one, parc, stays open. Most tests start a draft there, open gare, and then change
 * the first draft by its site's id. What was saved is read from main.stored, what is on screen
 * from store.getState, and persistNow brings the two together.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { CatalogEntry } from '../../../bridge/bridgeRecords.ts'
import { type MainPart, startMainPart } from '../../testing/mainPart.ts'
import { type Store, storeAfterVisiting } from '../../testing/freshStore.ts'

let main: MainPart
let parc: CatalogEntry
let gare: CatalogEntry
let store: Store

// The order of the visits matters: openReportDraft works on the open site, and the tests expect
// that to be parc.
beforeEach(async () => {
  main = startMainPart()
  gare = main.addSite('Gare')
  parc = main.addSite('Parc')
  store = await storeAfterVisiting(gare, parc)
})

// Some tests fake timers or the date, and this gives the real ones back even after a failed
// expectation.
afterEach(() => {
  vi.useRealTimers()
  main.stop()
})

test('a recording goes on in its own site while another one is open', async () => {
  const { id } = store.openReportDraft()
  expect(store.openReportDraft().id).toBe(id)
  await store.openSite(gare.id)
  const recording = { baseName: 'Réunion 19', start: 0, parts: 1, paths: ['/a.webm'] }
  // An update that names another draft's id is refused with null, so late work for a replaced
  // draft cannot land in the current one.
  expect(store.updateReportDraft(parc.id, { recording }, 'another')).toBeNull()
  store.updateReportDraft(parc.id, { recording }, id)
  // A function gets the draft as it is now. Step goes from 0 to 2 here, and the recording set just
  // before must survive.
  store.updateReportDraft(parc.id, (draft) => ({ step: draft.step + 2 }), id)
  await store.persistNow()
  expect(main.stored(parc.id)?.reportDraft).toMatchObject({ id, recording, step: 2 })
  expect(main.stored(gare.id)?.reportDraft).toBeNull()
  await store.openSite(parc.id)
  expect(store.getState().reportDraft).toMatchObject({ id, recording })
})

test('a draft that cannot be written keeps the open site from nothing, and is tried again', async () => {
  const { id } = store.openReportDraft()
  await store.openSite(gare.id)
  // Only the timeouts are faked, so the wait before another try passes when the test says so.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  main.instead.changeState = () => Promise.reject(new Error('filesystem'))
  store.updateReportDraft(parc.id, { pastedText: 'bonjour' }, id)
  store.set((state) => void (state.site = { ...state.site, commune: 'Vannes' }))
  // The save as a whole is reported as failed because of parc's draft, yet the open site's own
  // change has been written.
  await expect(store.persistNow()).rejects.toThrow('state_save_failed')
  expect(main.stored(gare.id)?.site.commune).toBe('Vannes')
  delete main.instead.changeState
  await store.persistNow()
  expect(main.stored(parc.id)?.reportDraft?.pastedText).toBe('bonjour')

  // Also when nothing else is saved.
  const refuse = vi.fn(() => Promise.reject(new Error('filesystem')))
  main.instead.changeState = refuse
  store.updateReportDraft(parc.id, { pastedText: 'au revoir' }, id)
  // The refused write must have happened before the refusal is lifted. Otherwise the first try
  // would succeed and no retry would be tested.
  await expect.poll(() => refuse).toHaveBeenCalled()
  delete main.instead.changeState
  // Nobody calls persistNow this time: a timer due within five seconds has to bring the write
  // back.
  await vi.advanceTimersByTimeAsync(5000)
  await expect.poll(() => main.stored(parc.id)?.reportDraft?.pastedText).toBe('au revoir')
})

test('a draft of a site that is gone is forgotten', async () => {
  const { id } = store.openReportDraft()
  await store.openSite(gare.id)
  main.sites.delete(parc.id)
  store.updateReportDraft(parc.id, { pastedText: 'bonjour' }, id)
  // This is the check itself: a draft that was still kept for the missing site would make the save
  // reject and fail the test.
  await store.persistNow()
})

test('clearing a draft tells the recorder', async () => {
  store.openReportDraft()
  await store.openSite(gare.id)
  const stopped = vi.fn()
  store.onReportDraftCleared(stopped)
  store.clearReportDraft(parc.id)
  await store.persistNow()
  expect(stopped).toHaveBeenCalledWith(parc.id)
  expect(main.stored(parc.id)?.reportDraft).toBeNull()
})

test('what a restart makes of a draft', () => {
  const blank = store.blankReportDraft()
  // Treats a blank draft with a few changed fields as one read back after a restart. The answer is
  // null when nothing is left to do with it.
  const after = (patch: Partial<typeof blank>) => store.normalizeReportDraft({ ...blank, ...patch })
  const recording = { baseName: 'Réunion 19', start: 0, parts: 3, paths: ['1', '2', '3'] }
  expect(after({ recording })?.source).toMatchObject({ label: 'Réunion 19 · 3 parties · interrompu' })
  // With no file written there is nothing to make a source from, so the recording is dropped and
  // only an error remains.
  expect(after({ recording: { ...recording, paths: [] } })).toMatchObject({
    source: null,
    recording: null,
    error: expect.stringContaining('avant que du son soit écrit'),
  })
  // A run does not survive a restart: the draft goes back from step 2 to the choice of source, and
  // the old failure gives way to the message about the interruption.
  expect(after({ phase: 'run', step: 2, failure: 'x' })).toMatchObject({
    phase: 'source',
    step: 0,
    error: 'La génération a été interrompue — relancez-la.',
    failure: null,
  })
  const issued = { phase: 'issued', pdf: '/cr.pdf' } as const
  // With its PDF made and its mail sent, an issued draft is finished. A mail still in progress
  // becomes a failed one with n back at 0, and a missing PDF gets an error that asks for another
  // try.
  expect(after({ ...issued, sending: { state: 'ok', n: 3 } })).toBeNull()
  expect(after({ ...issued, sending: { state: 'in-progress', n: 3 } })?.sending).toMatchObject({
    state: 'failed',
    n: 0,
  })
  expect(after({ ...issued, pdf: null })?.pdfError).toBe('la génération a été interrompue — réessayez')
})

test('a recording that was cut short is told once, when its site opens again', async () => {
  const recording = { baseName: 'Réunion 19', start: 0, parts: 0, paths: ['/a.webm'], until: Date.now() }
  const reportDraft = { ...store.blankReportDraft(), recording }
  // Written straight into the base while gare is closed, so the store meets the cut recording only
  // on opening the site.
  main.base.putDoc('state', gare.id, gare.id, { ...main.stored(gare.id)!, reportDraft })
  await store.openSite(gare.id)
  expect(store.getState().toasts).toMatchObject([{ detail: expect.stringContaining('Le son est gardé jusqu’à') }])
  // Leaving for parc and coming back opens gare a second time, which must not repeat the message.
  for (const { id } of [parc, gare]) await store.openSite(id)
  expect(store.getState().toasts).toEqual([])
})

test('a report being sent keeps the window busy whichever site is open', async () => {
  const { id } = store.openReportDraft()
  await store.openSite(gare.id)
  store.updateReportDraft(parc.id, { sending: { state: 'in-progress', n: 2 } }, id)
  // The draft belongs to parc while gare is open, so it is found among the drafts kept for other
  // sites and not in the state's reportDraft.
  expect(store.reportWorkInProgress()).toBe('sending')
})

// The limit on an answer lies between the first two rows: 590 seconds still count as work, 610 no
// longer do. The last two are recent enough, but one is unasked and the other is not in progress.
test.each([
  [590, {}, 'run'],
  [610, {}, null],
  [1, { unasked: true }, null],
  [1, { state: 'failed' }, null],
] as const)('a review of %i seconds (%o) keeps the window busy with: %s', (seconds, status, busy) => {
  const review = { state: 'in-progress', since: Date.now() - seconds * 1000, ...status } as const
  store.set((state) => void (state.rewrites = { 'f-1': review }), false)
  expect(store.reportWorkInProgress()).toBe(busy)
})

test('only a tutorial site takes an example report', async () => {
  const composition = { report: store.getState().reports[0]!, newActions: [], postponed: [] }
  // The refusal is thrown at once and not through a promise, so the call is wrapped in a function.
  expect(() => store.saveTutorialReport(composition, 'f00')).toThrow('tutorial_required')
  await store.newTutorial()
  expect(store.getState()).toMatchObject({ today: '2026-09-17', reportDraft: { tutorial: { prepared: false } } })
})

test('a draft with which nothing was done takes the day on which it is opened', async () => {
  // Imported only after beforeEach has made the store, because it must change the same draft that
  // store.getState reads.
  const { redateReportDraft } = await import('./reportDrafts.ts')
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 11, 18, 10) })
  const first = store.openReportDraft()
  vi.setSystemTime(new Date(2026, 11, 26, 9))
  redateReportDraft()
  const second = store.getState().reportDraft!
  expect([first.date, second.date]).toEqual(['2026-12-18', '2026-12-26'])
  // A date that was chosen by hand counts as something done, so opening two days later, on the
  // 28th, leaves the 24th in place.
  store.updateReportDraft(parc.id, { date: '2026-12-24' })
  vi.setSystemTime(new Date(2026, 11, 28, 9))
  redateReportDraft()
  expect(store.getState().reportDraft?.date).toBe('2026-12-24')
  // The date is again the one that redating gave, so only the pasted text can now keep it from
  // moving to the 28th.
  store.updateReportDraft(parc.id, { date: '2026-12-26', pastedText: 'Notes' })
  redateReportDraft()
  expect(store.getState().reportDraft?.date).toBe('2026-12-26')
})
