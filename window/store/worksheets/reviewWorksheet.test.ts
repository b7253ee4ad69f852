/*
 * Checks when a model's version of a worksheet may take the first one's place. The first group
 * calls `replaceWorksheet` directly on seeded state with a fake clock, so times and durations are
 * exact. The second goes through `startReview` against a test main part, where each test decides
 * when the model answers or fails and which site is open by then. Both look at the outcome in
 * `rewrites` and in `worksheets`.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import type { CatalogEntry } from '../../../bridge/bridgeRecords.ts'
import type { Worksheet, WorksheetProposal } from '../../../core/worksheetRecords.ts'
import { type MainPart, startMainPart } from '../../testing/mainPart.ts'
import { settled, startedStore, type Store } from '../../testing/freshStore.ts'
import { followLanguage } from '../interfaceLanguage.ts'
import { seed } from '../initialState.ts'
import { getState, replaceState, set } from '../state.ts'
import { archiveWorksheet, ask } from './askQuestion.ts'
import { validateProposal } from './validateProposals.ts'
import { protectWorksheet, replaceWorksheet, worksheetRewritable } from './reviewWorksheet.ts'

describe('on the demonstration site', () => {
  beforeEach(() => {
    followLanguage('fr')
    vi.useFakeTimers({ now: new Date('2026-12-26T09:00:00') })
    replaceState({ ...seed(), ready: true })
  })
  afterEach(() => vi.useRealTimers())

  const sheet = (id: string) => getState().worksheets.find((entry) => entry.id === id)!

  // The proposal cites nothing, so validating it touches no promise in a mail. The list is
  // replaced whole, which leaves this worksheet as the only one.
  function propose(content: object): Worksheet {
    const proposal = { cites: [], status: 'proposed', id: 'p0', ...content } as unknown as WorksheetProposal
    const worksheet = { ...ask('Quels points traînent ?')!, proposals: [proposal] }
    set((state) => void (state.worksheets = [worksheet]))
    return worksheet
  }

  test('a model’s version takes the place of the first one until the user has worked with that', () => {
    const { id, createdAt } = propose({ kind: 'close', ref: 'A-124', reason: '' })
    const since = Date.now()
    set((state) => void (state.rewrites = { [id]: { state: 'in-progress', since } }))
    expect(worksheetRewritable(getState(), id)).toBe(false)
    // 300 ms round to 0 seconds, and `replaceWorksheet` raises that to the least duration of 1.
    vi.advanceTimersByTime(300)
    // The model's `createdAt` must lose against the first version's, while its title is taken.
    replaceWorksheet(id, { ...sheet(id), title: 'Relu', createdAt: '2020-01-01T00:00:00', model: 'gpt' })
    expect(sheet(id)).toMatchObject({ title: 'Relu', createdAt })
    expect(getState().rewrites[id]).toEqual({ state: 'rewritten', since, duration: 1, model: 'gpt' })
    expect(worksheetRewritable(getState(), id)).toBe(true)

    // The three works add up on one worksheet, so their order matters: `reasonToKeep` looks for
    // archived first, then edited, then handled. Each new work therefore outranks the one before.
    // Were the worksheet archived first, that reason would hide the other two.
    const reasons = [() => validateProposal(id, 'p0'), () => protectWorksheet(id), () => archiveWorksheet(id)].map(
      (work) => {
        work()
        replaceWorksheet(id, { ...sheet(id), title: 'Relu encore' })
        return getState().rewrites[id]?.reason
      },
    )
    expect(reasons).toEqual([
      'vous aviez déjà traité une proposition',
      'vous aviez modifié un brouillon',
      'vous l’aviez classée au dossier',
    ])
    expect(sheet(id).title).toBe('Relu')
  })
})

describe('beside a main part that answers later', () => {
  let main: MainPart
  let parc: CatalogEntry
  let gare: CatalogEntry
  let store: Store & typeof import('./reviewWorksheet.ts') & typeof import('./askQuestion.ts')

  beforeEach(async () => {
    main = startMainPart()
    gare = main.addSite('Gare')
    parc = main.addSite('Parc')
    store = await startedStore(
      () => import('./reviewWorksheet.ts'),
      () => import('./askQuestion.ts'),
    )
    await store.openSite(parc.id)
  })
  afterEach(() => main.stop())

  // A review that was forgotten has no entry and passes here too, so a test must still check what
  // became of it.
  const reviewed = ({ id }: Worksheet) =>
    expect.poll(() => store.getState().rewrites[id]?.state).not.toBe('in-progress')

  /** Asks a question, and lets the test answer for the model. */
  function review() {
    const answer = Promise.withResolvers<Worksheet>()
    // The request leaves once the site is saved, which may be after the test has made it fail.
    answer.promise.catch(() => {})
    main.instead.rewriteWithModel = () => answer.promise
    const worksheet = store.ask('Quels points traînent ?')!
    // The context may be empty: `askModel` only takes it apart and hands it on, and the replaced
    // `rewriteWithModel` ignores its arguments.
    store.startReview(worksheet.id, {} as never, worksheet)
    return { ...answer, worksheet }
  }

  test('a model’s version replaces the first one, and a failure is told and leaves it', async () => {
    const { worksheet, resolve } = review()
    resolve({ ...worksheet, title: 'Relu', model: 'gpt' })
    await reviewed(worksheet)
    expect(store.getState().worksheets[0]).toMatchObject({ title: 'Relu' })
    expect(store.getState().settings.lastCall).toMatchObject({ ok: true })

    const second = review()
    second.reject(new Error('model_upstream_429'))
    await reviewed(second.worksheet)
    const { worksheets, rewrites, toasts, settings } = store.getState()
    // A failed review leaves the first version exactly as `ask` returned it.
    expect(worksheets[0]).toEqual(second.worksheet)
    expect(rewrites[second.worksheet.id]).toMatchObject({ state: 'failed' })
    expect(settings.lastCall).toMatchObject({ ok: false })
    expect(toasts.at(-1)?.detail).toMatch(/crédit épuisé — la première version de la feuille est conservée/)

    // A worksheet that is too long is no failure of the model: `finishReview` returns before it
    // notes a call or shows a toast. The `tooLong` mark then rules out another try, which would
    // end the same way.
    const third = review()
    third.reject(new Error('worksheet_too_long'))
    await reviewed(third.worksheet)
    const reason = 'la feuille est trop longue pour être relue par un modèle'
    expect(store.getState().rewrites[third.worksheet.id]).toMatchObject({ state: 'failed', reason })
    expect(store.worksheetRewritable(store.getState(), third.worksheet.id)).toBe(false)
    expect(store.getState().toasts).toEqual(toasts)
  })

  test('a review ends with its site, but not because another one could not be opened', async () => {
    const lost = review()
    await store.openSite(gare.id)
    const here = review()
    // Both sites have an F-001 of their own.
    lost.resolve({ ...here.worksheet, title: 'Relu ailleurs' })
    // There is nothing to poll for, since the review of `here` is still in progress. `isAwaited`
    // compares the status object itself, not the id, and so drops the answer to `lost`.
    await settled()
    expect(store.getState().worksheets).toEqual([here.worksheet])

    // Opening fails, so Gare stays open with its `rewrites`, and the answer that it waits for is
    // still taken.
    main.instead.loadState = () => Promise.reject(new Error('filesystem'))
    await store.openSite(parc.id)
    here.resolve({ ...here.worksheet, title: 'Relu' })
    await reviewed(here.worksheet)
    expect(store.getState()).toMatchObject({ site: { id: gare.id }, worksheets: [{ title: 'Relu' }] })
  })
})
