/*
 * Plays the demonstration scenes inside the real dossier view, on fake timers, and checks what
 * they show and what they write to the store. Each test starts from a freshly seeded state and an
 * empty render; `play` asks for a scene, `wait` moves the clock and `press` clicks. The waits sit
 * one millisecond either side of most deadlines, so changing a duration in a script breaks the
 * matching test.
 */
import { act } from 'react'
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { pressOnce } from '../../look/pressOnce.ts'
import type { BeatRequest } from '../../shell/screenRequests.ts'
import { fieldArrival } from '../../store/demo/demoArrivals.ts'
import { seed } from '../../store/initialState.ts'
import { getState, replaceState } from '../../store/state.ts'
import { validateProposal } from '../../store/worksheets/validateProposals.ts'
import { render } from '../../testing/render.tsx'
import { DossierView } from '../../views/dossier/Dossier.tsx'

let dossier: ReturnType<typeof render>
/**
 * Grows across tests and is never reset, so playing the same scene twice makes two distinct
 * requests.
 */
let n = 0

// The scenes' code comes at first use, in real time.
beforeAll(async () => {
  pressOnce()
  dossier = render(null)
  // One scene is mounted here and its dynamic imports awaited before `beforeEach` installs the
  // fake clock, under which the later tests expect the scenes to appear at once.
  play('pilot')
  await act(() => vi.dynamicImportSettled())
  dossier.close()
})
beforeEach(() => {
  vi.useFakeTimers()
  // Seeding comes before rendering, so the view never draws what the previous test left in the
  // store.
  replaceState(seed())
  dossier = render(null)
})
afterEach(() => {
  dossier.close()
  vi.useRealTimers()
})

function play(id: 'agent' | 'ocr-note' | 'ocr-slip' | 'pilot' | 'report' | 'reset'): void {
  const beat = { ...({ id } as BeatRequest), n: ++n }
  dossier.show(<DossierView active beat={beat} onBeatDone={() => {}} dragging={false} />)
}

/** Time passes in small steps, each drawn before the next. */
function wait(ms: number): void {
  // A timer set by an effect exists only after React has drawn, so one big jump would miss timers
  // that depend on an earlier change. The last slice takes the remainder: 810 ms is forty slices
  // of 20 and one of 10.
  for (let left = ms; left > 0; left -= 20) act(() => void vi.advanceTimersByTime(Math.min(20, left)))
}

/** `detail` is 2 for the second click of a double one. */
async function press(name: string, detail = 1): Promise<void> {
  // The first button in the document whose text starts with the name is taken; if there is none,
  // the dispatch below throws and the test fails.
  const button = [...document.querySelectorAll('button')].find(({ textContent }) => textContent.startsWith(name))
  await act(async () => button!.dispatchEvent(new MouseEvent('click', { bubbles: true, detail })))
}

/**
 * Gives undefined when no element matches, which is how a closed scene is recognised.
 */
const shown = (selector = '.scene') => document.querySelector(selector)?.textContent
const entries = (kind: string) => getState().journal.filter((entry) => entry.kind === kind)
const refs = (tag: string) =>
  getState()
    .pieces.flatMap(({ ref }) => (ref.startsWith(tag) ? [ref] : []))
    .toSorted()

test('the agent hands over after 7.2 s, ends when each reminder is dealt with, and does not propose it again', async () => {
  play('agent')
  // The six timed steps add up to 7200 ms: 1400 + 900 + 1300 + 800 + 1600 + 1200.
  wait(7199)
  expect(getState().worksheets).toEqual([])
  wait(1)
  expect(shown()).toMatch(/en attente de validation.*1\.4 s.*2\.3 s.*3\.6 s.*4\.4 s.*6\.0 s.*7\.2 s.*sur la table/)
  await press('Envoyer')
  await act(() => vi.advanceTimersByTimeAsync(2000))
  // One reminder is still undecided, so the run has not ended and the journal has no entry for it
  // yet.
  expect(entries('agent')).toEqual([])
  await press('Ignorer')
  expect(shown()).toMatch(/terminé.*1 relance envoyée via Outlook/)
  await press('Valider')
  expect(entries('agent')).toMatchObject([{ detail: expect.stringMatching(/^6 étapes .* 1 relance envoyée/) }])

  play('agent')
  expect(shown()).toContain('en cours')
  wait(7200)
  const [again] = getState().worksheets
  expect(again?.ref).toBe('F-002')
  // An untouched site gives two reminders and a closing as well. One reminder and the closing are
  // gone here, because the first run's outcome stands in the store.
  expect(again?.proposals.map(({ kind }) => kind).join(' ')).toBe('reminder postpone postpone create create archive')
})

test('a page is read row by row and filed after 4.08 s, each time under a free reference', () => {
  play('ocr-note')
  wait(810)
  expect(shown()).toContain('0/9 lignes')
  wait(2590)
  expect(shown()).toContain('9/9 lignes')
  // The clock is now at 4070 ms: the scan is over, but the page is filed just after, within the
  // next 30 ms.
  wait(670)
  expect(document.querySelector('.ocr-scan')).toBeNull()
  expect(getState().worksheets).toEqual([])
  wait(30)
  expect(shown()).toMatch(/Page lue.*2 engagements détectés/)
  expect(getState().toasts).toMatchObject([{ title: 'NT-11 lue' }])
  const [piece] = getState().pieces.filter(({ ref }) => ref === 'NT-11')
  for (const excerpt of getState().worksheets[0]!.citations[0]!.excerpts) expect(piece?.text).toContain(excerpt)

  // This second note is left after 2 s for the slip, so it files nothing and no further NT
  // reference appears below.
  play('ocr-note')
  wait(2000)
  play('ocr-slip')
  wait(4100)
  play('ocr-slip')
  wait(4100)
  expect([...refs('NT'), ...refs('BL')]).toEqual(['NT-09', 'NT-11', 'BL-01', 'BL-02'])
})

test('the pilot waits for its authorisation, takes 19.3 s, and leaves a note that the field note does not collide with', async () => {
  play('pilot')
  wait(1000)
  expect(shown()).toMatch(/\) \+ Planning partagé TCE.*0\/10.*Nouvel onglet/)
  await press('Autoriser')
  // The upload step's effects begin at 6500 ms and its last progress cue comes 1740 ms later, so
  // the file size appears at 8240 ms and not before.
  wait(6500 + 1739)
  expect(shown('.dms-upload')).not.toContain('214 Ko')
  wait(1)
  expect(shown('.dms-upload')).toContain('214 Ko')
  // Asking again for the running scene must not restart it: the waits below go on counting from
  // 8240 ms.
  play('pilot')
  wait(10_900 + 740 - 8240)
  expect(shown('.dms-form')).toMatch(/IndiceA.*09\/07\/2026/)
  // The date's last character falls at 10 900 + 740 = 11 640 ms, and the run ends at 19 300 ms.
  wait(19_299 - 11_640)
  expect(entries('pilot')).toEqual([])
  wait(1)
  expect(shown()).toMatch(/Terminé.*10\/10.*MOE notifiée/)
  expect(entries('pilot')).toHaveLength(1)
  expect(refs('NT')).toEqual(['NT-09', 'NT-10'])
  act(() => void fieldArrival())
  expect(refs('NT')).toEqual(['NT-09', 'NT-10', 'NT-11'])
})

test('the report is written in 7.9 s and issued once, without opening again what the morning has opened', async () => {
  play('ocr-note')
  wait(4100)
  const { id, proposals } = getState().worksheets[0]!
  // The page's second proposal is the glazing action. Validating it opens A-128 before the report
  // is issued, and the report must reuse that action.
  act(() => void validateProposal(id, proposals[1]!.id))
  // The second round issues the same report again: the report and the actions stay single, while
  // the journal gains an entry each time.
  for (const times of [1, 2]) {
    play('report')
    await press('Générer')
    wait(2599)
    expect(document.querySelector('[role="progressbar"]')?.getAttribute('aria-valuenow')).toBe('100')
    wait(5300)
    expect(shown()).not.toContain('Brouillon prêt')
    wait(1)
    await press('Diffuser aux 16')
    // The close button takes the place of the issue button, so the second click of a double one
    // would land on it. The scene must stay open.
    await press('Fermer', 2)
    expect(shown()).toContain('document figé')
    expect(getState().reports.filter(({ number }) => number === 19)).toHaveLength(1)
    expect(
      getState()
        .actions.slice(12)
        .map(({ ref, tradeCode }) => `${ref} ${tradeCode}`),
    ).toEqual(['A-128 MEX', 'A-129 OPC', 'A-130 GO', 'A-131 CVC'])
    expect(entries('report')).toHaveLength(times)
    await press('Fermer')
  }
})

test.each([
  ['agent', null, 7000],
  ['ocr-note', null, 4000],
  ['pilot', 'Autoriser', 19_000],
  ['report', 'Générer', 7000],
] as const)('the scene "%s" leaves nothing behind when it is left before its end', async (id, button, ms) => {
  // Compared by identity at the end: even a write that put equal values back would fail.
  const before = getState()
  play(id)
  if (button) await press(button)
  wait(ms)
  act(() => void dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' })))
  expect(shown()).toBeUndefined()
  wait(100)
  // No timer may outlive the scene, since a late cue could still act after it has closed.
  expect(vi.getTimerCount()).toBe(0)
  expect(getState()).toBe(before)
})
