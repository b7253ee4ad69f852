/*
 * Drives the reports screen with links and with clicks on buttons found by their text, and reads
 * the outcome from the page, the store and the calls that reached the main part. The first test
 * follows which report is read while links, clicks and a draft take turns. The second takes an
 * issued report through printing, the invitation and a failed print. Both start from the three
 * reports that beforeEach puts into the store before the view is drawn.
 */
import { act } from 'react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { DOSSIER } from '../../../core/demo/demoDossier.ts'
import type { Report } from '../../../core/siteRecords.ts'
import type { ReportRequest } from '../../shell/screenRequests.ts'
import { type MainPart, startMainPart } from '../../testing/mainPart.ts'
import { render } from '../../testing/render.tsx'
import { startedStore, type Store } from '../../testing/freshStore.ts'

let main: MainPart
let store: Store
let siteId: string
let host: HTMLElement
let show: (request?: ReportRequest) => Promise<void>

/** Newest first, as the site keeps them. The first is a draft. */
const [newest, second, third] = DOSSIER.reports as [Report, Report, Report]

beforeEach(async () => {
  main = startMainPart()
  siteId = main.addSite('Parc').id
  store = await startedStore()
  // Without its signatory this report must be printed with the fallback name, and in English
  // because of its language: hence 'the coordinator' in the second test.
  const { signatory: _, ...unsigned } = second
  const reports = [{ ...newest, status: 'draft' as const }, { ...unsigned, language: 'en' as const }, third]
  store.set((state) => {
    state.reports = reports.map((report) => ({ ...report, siteId }))
  })
  const { ReportsView } = await import('./Reports.tsx')
  const drawn = render(null)
  host = drawn.host
  // Draws into the same root each time, so the view keeps its state from one link to the next.
  show = (request) => act(async () => drawn.show(<ReportsView open={request ?? null} />))
})
afterEach(() => main.stop())

/**
 * The chosen line begins with its reference, which is seven characters long. The result is
 * undefined when no line is chosen.
 */
const read = () => host.querySelector('[aria-current]')?.textContent?.slice(0, 7)
const button = (text: string) =>
  [...host.querySelectorAll('button')].find(({ textContent }) => textContent?.includes(text))
const press = (text: string) => act(async () => button(text)!.click())

test('a link shows its report once, and the report in preparation can be taken up again', async () => {
  await show()
  expect(read()).toBe(newest.reference)
  expect(host.querySelector('[aria-current]')?.textContent).toContain('brouillon — à relire')
  await press('Nouveau compte-rendu')
  const { id } = store.getState().reportDraft!
  expect(read()).toBeUndefined()

  // Neither of these two links may change anything: one belongs to another site, the other names a
  // report that is not in the list.
  await show({ id: third.id, n: 1, siteId: 'another' })
  await show({ id: 'unknown', n: 2, siteId })
  expect(read()).toBeUndefined()
  await show({ id: third.id, n: 3, siteId })
  expect(read()).toBe(third.reference)
  await press(second.reference)
  // Request 3 has been followed already. Drawn again, it must not take the user away from the
  // report chosen since.
  await show({ id: third.id, n: 3, siteId })
  expect(read()).toBe(second.reference)

  // The link only hid the draft, so the same id must come back.
  await press('Reprendre le compte-rendu en cours')
  expect([store.getState().reportDraft?.id, read()]).toEqual([id, undefined])
  // The form is loaded by a dynamic import, and its cancel button exists only once that has
  // settled.
  await act(() => vi.dynamicImportSettled())
  await press('Annuler')
  expect([store.getState().reportDraft, host.textContent]).toEqual([null, expect.stringContaining('Ouvrez un compte')])
})

test('an issued report is printed again in its own language, and the first one is followed by an invitation', async () => {
  main.instead.printReport = () => '/Parc/Comptes-rendus/KPR-017.pdf'
  // A folder that cannot be shown must not spoil the print: only the notice of the saved file is
  // expected below.
  main.instead.reveal = () => Promise.reject(new Error('no file manager'))
  main.instead.reportIssued = () => ({ ordinal: 'first', count: 1 })
  const notices = () => store.getState().toasts.map(({ title, detail }) => [title, detail])
  await show()
  expect(button('Enregistrer en PDF')).toBeUndefined()
  await press(second.reference)
  await press('Enregistrer en PDF')
  await expect.poll(() => host.querySelector('.panel')).not.toBeNull()
  expect(main.asked.find(({ name }) => name === 'printReport')?.args).toEqual([
    expect.objectContaining({ siteId, reportId: second.id, validatedBy: 'the coordinator', locale: 'en' }),
  ])
  expect(notices()).toEqual([['PDF enregistré', `Comptes-rendus/${second.reference}.pdf`]])

  // The panel goes with its report: it is gone beside the third and back beside the second.
  await press(third.reference)
  expect(host.querySelector('.panel')).toBeNull()
  await press(second.reference)
  main.instead.composeMail = () => false
  await press('Préparer mon email')
  expect(notices()[1]?.[0]).toBe('Messagerie non ouverte')
  main.instead.composeMail = () => true
  await press('Préparer mon email')
  expect(host.querySelector('.panel')).toBeNull()

  // The notices add up: the saved file is at 0, the mail that did not open at 1, so this failure
  // is expected at 2.
  main.instead.printReport = () => Promise.reject(new Error('chemin_non_autorise'))
  await press('Enregistrer en PDF')
  await expect.poll(() => notices()[2]?.[0]).toBe('PDF non généré')
})
