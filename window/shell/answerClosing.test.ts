/*
 * Plays the main part's side of closing: it sends a request to the guard, waits for the answer,
 * and looks at what was stored and whether the page is inert. The setup replaces the bridge
 * functions before the guard starts, because the guard hands over its listener at that moment.
 */
import { afterEach, beforeEach, expect, test } from 'vitest'
import type {} from '../store/bridge.ts'
import { type MainPart, startMainPart } from '../testing/mainPart.ts'
import { startedStore, type Store } from '../testing/freshStore.ts'

let main: MainPart
let store: Store
/** Asks the window whether it may close, and answers what it said. */
let prepare: () => Promise<boolean>

beforeEach(async () => {
  main = startMainPart()
  const { id } = main.addSite('Résidence du Parc')
  let ask: (request: number) => void
  let answered: (ready: boolean) => void
  // Keeps the guard's listener for later use. An answer counts as a yes only under the number that
  // was asked, 7; a yes under another number resolves to false.
  Object.assign(window.quillbeam!, {
    onShutdown: (listener: (request: number) => void) => void (ask = listener),
    shutdownReady: (request: number, ready: boolean) => answered(request === 7 && ready),
  })
  prepare = () =>
    new Promise((resolve) => {
      // Set before asking, so that no answer can be missed. The guard runs up to its first await
      // within ask(7), which is why the page is already inert on the line after it.
      answered = resolve
      ask(7)
      expect(document.body.inert).toBe(true)
    })
  store = await startedStore()
  await store.openSite(id)
  const guard = await import('./answerClosing.ts')
  guard.startShutdownGuard()
})

afterEach(() => {
  main.stop()
  document.body.inert = false
})

test('the window closes once it has saved, and stands still until then', async () => {
  const { id } = store.getState().site
  store.set((state) => void (state.reminded = ['Menuiseries Tréhorval']))
  expect(await prepare()).toBe(true)
  expect(main.stored(id)?.reminded).toEqual(['Menuiseries Tréhorval'])
  expect(document.body.inert).toBe(true)
})

test('what is being typed is kept, and can be gone on with when the window stays', async () => {
  const field = document.body.appendChild(document.createElement('input'))
  // The value reaches the store on blur alone, so it is stored only if the guard takes the focus
  // away before it saves.
  field.addEventListener('blur', () => store.set((state) => void (state.reminded = [field.value])))
  field.focus()
  field.value = 'Peintures Morvaël'
  expect(await prepare()).toBe(true)
  expect(main.stored(store.getState().site.id)?.reminded).toEqual(['Peintures Morvaël'])
  main.instead.saveState = () => Promise.reject(new Error('state_save_failed'))
  // The yes above left the page inert. The test lifts that by hand to type on before the second
  // request.
  document.body.inert = false
  field.focus()
  expect(await prepare()).toBe(false)
  expect(document.activeElement).toBe(field)
  field.remove()
})

test('a window that cannot save, or that is writing a report, refuses and stays in use', async () => {
  main.instead.saveState = () => Promise.reject(new Error('state_save_failed'))
  store.set((state) => void (state.reminded = ['Menuiseries Tréhorval']))
  expect(await prepare()).toBe(false)
  expect(document.body.inert).toBe(false)

  delete main.instead.saveState
  store.openReportDraft()
  store.updateReportDraft(store.getState().site.id, { phase: 'run' })
  // A report that is being written makes the guard refuse before it tries to save, so this count
  // must not move.
  const saves = main.saves().length
  expect(await prepare()).toBe(false)
  expect([document.body.inert, main.saves().length]).toEqual([false, saves])
})
