/*
 * Drives the tutorial view by its visible button texts, against a simulated main part and a newly
 * started store. Every test gets its own rendered view, and can replace an answer of the main part
 * through `main.instead`. A press only starts the work, so results that arrive later are polled
 * for in the store, in what was stored, or on the page.
 */
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { TUTORIAL_TRANSCRIPT } from '../../core/demo/tutorialMeeting.ts'
import { textOf } from '../../locales/text.ts'
import { type MainPart, startMainPart } from '../testing/mainPart.ts'
import { render } from '../testing/render.tsx'
import { startedStore, type Store } from '../testing/freshStore.ts'

let main: MainPart
let store: Store
/**
 * Does nothing until a first view is rendered, so `afterEach` has something to call if the setup
 * stops early.
 */
let close = (): void => {}

beforeEach(async () => {
  main = startMainPart()
  // The answer for every test that does not replace `readFiles` itself.
  main.instead.readFiles = () => [{ text: TUTORIAL_TRANSCRIPT }]
  store = await startedStore()
  const { TutorialView } = await import('./Tutorial.tsx')
  close = render(<TutorialView />, { live: true }).close
})
afterEach(() => {
  close()
  main.stop()
})

const shown = () => document.body.textContent
const named = (name: string) => [...document.querySelectorAll('button')].find(({ textContent }) => textContent === name)

async function press(name: string): Promise<void> {
  // A button that is not there gives undefined and a locked one gives true, so the poll waits
  // until it is both present and enabled.
  await expect.poll(() => named(name)?.disabled).toBe(false)
  named(name)!.click()
}

test('the example that is resumed is the one created last, not the one opened last', async () => {
  await store.newTutorial()
  const first = store.getState().site.id
  await store.newTutorial()
  const second = store.getState().site.id
  // Opening `first` again makes it the one opened last, while `second` stays the one created last;
  // only then do the two rules give different answers.
  await store.openSite(first)
  await store.openSite('kpr')
  await press('Reprendre le tutoriel')
  await expect.poll(() => store.getState().site.id).toBe(second)
})

test('an example begun where the tutorial stood in for another view opens on its exercise', async () => {
  const { getScreen, show, viewOn } = await import('../shell/openScreen.ts')
  const view = () => viewOn(store.getState(), getScreen().view)
  show('dossier')
  // The dossier was asked for, yet the tutorial is what shows. The last check wants the same once
  // the example has its draft.
  expect(view()).toBe('tutorial')
  await press(textOf('tutorial.start', 'fr'))
  await expect.poll(() => store.getState().reportDraft?.tutorial).toBeDefined()
  expect(view()).toBe('tutorial')
})

test('an example without a draft begins at its first step, and the supplied draft is its report no. 1', async () => {
  await store.newTutorial()
  // Leaves the example open without a draft, so that pressing the transcript button has to bring
  // one about.
  store.clearReportDraft(store.getState().site.id)
  await press('Ouvrir la transcription')
  await press('Ouvrir le brouillon préparé')
  // Read from what the main part has stored and not from the store in the window, so the draft
  // must really have been written.
  await expect
    .poll(() => main.stored(store.getState().site.id)?.reportDraft)
    .toMatchObject({
      date: '2026-09-17',
      tutorial: { sourceOpened: true, prepared: true, reviewed: false },
      composition: {
        report: { reference: 'EX-001', signatory: { name: 'Camille Exemple' }, nextMeeting: { date: '2026-09-24' } },
        newActions: [{ ref: 'A-001', owner: 'À confirmer', tradeCode: 'ELEC', deadline: '2026-09-22' }],
      },
    })
  await expect.poll(shown).toContain('Relisez, corrigez')
})

test('a transcript that arrives after another site was opened touches neither site', async () => {
  await store.newTutorial()
  const example = store.getState().site.id
  // Keeps the reading pending until `kpr` is open, which fixes the order of the two events.
  const reading = Promise.withResolvers<unknown>()
  main.instead.readFiles = () => reading.promise
  await press('Ouvrir la transcription')
  await store.openSite('kpr')
  reading.resolve([{ text: TUTORIAL_TRANSCRIPT }])
  // An enabled button shows that the late answer has been dealt with; checking sooner could pass
  // merely because nothing had happened yet.
  await expect.poll(() => named('Reprendre le tutoriel')?.disabled).toBe(false)
  expect(store.getState().reportDraft).toBeNull()
  expect(store.readReportDraft(example)?.tutorial?.sourceOpened).toBe(false)
})

// An empty list, a file that has text but also an error, and a text as the answer to `openFile`
// all have to count as failures.
test.each([
  ['the transcript is gone', 'readFiles', [], 'Ouvrir la transcription'],
  ['the transcript cannot be read', 'readFiles', [{ text: 'x', error: 'EIO' }], 'Ouvrir la transcription'],
  ['nothing plays the recording', 'openFile', 'no application', 'Écouter la réunion fictive (voix synthétique)'],
] as const)('when %s, the learner is told and stays at the step', async (_, request, answer, button) => {
  await store.newTutorial()
  main.instead[request] = () => answer
  await press(button)
  await expect.poll(shown).toContain('Impossible de poursuivre')
  expect(store.getState().reportDraft?.tutorial?.sourceOpened).toBe(false)
})

test('a film that does not play leaves its narration, and is tried again', async () => {
  await store.newTutorial()
  await press('Voir comment faire')
  await expect.poll(() => document.querySelector('video')).not.toBeNull()
  // The failure is state of the film panel. The next press takes the panel away, and the one after
  // it builds a new panel with a fresh player.
  document.querySelector('video')!.dispatchEvent(new Event('error'))
  await expect.poll(shown).toMatch(/La vidéo est indisponible.*laissez Quillbeam le lire/)
  await press('Voir comment faire')
  await expect.poll(shown).not.toContain('La vidéo')
  await press('Voir comment faire')
  await expect.poll(() => document.querySelector('video')).not.toBeNull()
})

test('the transcript unfolds whenever it is asked for, and the next film does not scroll it away', async () => {
  const scrolled = vi.spyOn(Element.prototype, 'scrollIntoView')
  // Registered at once, so the original scrolling comes back even when an expectation fails.
  onTestFinished(() => scrolled.mockRestore())
  const unfolded = () => document.querySelector<HTMLDetailsElement>('.tutorial-transcript[open]')
  const film = () => document.querySelector('video')?.src
  await store.newTutorial()
  await press('Voir comment faire')
  await expect.poll(film).toContain('tutorial-dossier-fr')
  await press('Ouvrir la transcription')
  await expect.poll(film).toContain('tutorial-report-fr')
  await expect.poll(unfolded).not.toBeNull()
  // The one call belongs to the first film. The second only changes the player inside the same
  // panel, whose ref does not run again.
  expect(scrolled).toHaveBeenCalledOnce()

  // Folded by hand after the step was done: the same button must unfold it again, though the step
  // has nothing left to record.
  unfolded()!.open = false
  await press('Ouvrir la transcription')
  await expect.poll(() => unfolded()?.textContent).toContain('Réunion fictive')
})

test('a read-only example offers nothing but a new one', async () => {
  await store.newTutorial()
  const first = store.getState().site.id
  // Set while the example is on screen, so the open view itself has to turn read-only.
  store.set((state) => void (state.frozen = 'newer'), false)
  await expect.poll(shown).toContain('Ce chantier est en lecture seule')
  expect(named('Ouvrir la transcription')?.disabled).toBe(true)
  await press('Créer un nouvel exemple')
  await expect.poll(() => named('Ouvrir la transcription')?.disabled).toBe(false)
  expect(store.getState().site.id).not.toBe(first)
})
