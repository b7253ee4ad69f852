/*
 * Mounts the whole dossier screen on a seeded store with fake timers, then checks the store and
 * the page. Before each test the store and the render start afresh; show hands the view a beat,
 * and wait moves the clock inside act so that the resulting updates are done before the
 * assertions. Within a test each new beat needs another n, because the view ignores a number that
 * it has just taken.
 */
import { act } from 'react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { getState, replaceState, set } from '../../store/state.ts'
import { defaultSettings, seed, seedReal } from '../../store/initialState.ts'
import { render } from '../../testing/render.tsx'
import { DossierView, type DossierViewProps } from './Dossier.tsx'

let dossier: ReturnType<typeof render>
const onBeatDone = vi.fn()

beforeEach(() => {
  vi.useFakeTimers()
  replaceState(seed())
  onBeatDone.mockClear()
  dossier = render(null)
})
afterEach(() => void vi.useRealTimers())

/**
 * Without an argument the view gets no request and stays where it is.
 */
function show(beat: DossierViewProps['beat'] = null): void {
  dossier.show(<DossierView active beat={beat} onBeatDone={onBeatDone} dragging={false} />)
}

const wait = (ms: number): void => act(() => void vi.advanceTimersByTime(ms))
/**
 * Reads the worksheets in the store, so a question counts as asked only once its worksheet exists.
 */
const asked = (): string[] => getState().worksheets.map(({ question }) => question)

test('one question at a time: a second one that comes meanwhile is dropped, and still taken', () => {
  show({ id: 'ask', question: 'A-098', n: 1 })
  wait(100)
  show({ id: 'ask', question: 'A-124', n: 2 })
  // This makes 350 ms since the first question and 250 since the second, the wait that suffices
  // for an answer in the other tests. A second worksheet would therefore be there if the question
  // had been accepted.
  wait(250)
  expect(asked()).toEqual(['A-098'])
  // The dropped question is reported as done too, since the view calls onBeatDone whatever ask
  // made of the request.
  expect(onBeatDone).toHaveBeenCalledTimes(2)
})

test('a question that comes with its worksheet gets that one, whatever its words say', () => {
  show({ id: 'ask', question: 'Et les relances ?', workflow: 'delta', n: 1 })
  wait(250)
  expect(getState().worksheets).toMatchObject([{ workflow: 'delta', workflowChosen: true }])
})

test('a site that is left before its answer asks nothing', () => {
  show({ id: 'ask', question: 'A-098', n: 1 })
  wait(100)
  dossier.close()
  // Runs far past the 250 ms that an answer takes, so a timer that outlived the view would show up
  // in the store.
  wait(1000)
  expect(asked()).toEqual([])
})

test('beside a worksheet stand the pieces that it cites and that still exist, beside a piece its actions', () => {
  // Looks the column up at each call, because its element may be replaced when its content
  // changes.
  const rail = () => document.querySelector('.citations')?.textContent
  show({ id: 'ask', question: 'A-098', n: 1 })
  wait(250)
  const [worksheet] = getState().worksheets
  // The worksheet exists by now, but the centre still shows its reading, so the column keeps to
  // the due actions. The title and its count run together because textContent puts nothing between
  // them.
  expect(rail()).toContain('En retard3')
  // Lets the reading end, after which the citations take the column.
  wait(1420)
  const { pieceId } = worksheet!.citations[0]!
  const count = worksheet!.citations.length
  act(() => set((state) => void (state.pieces = state.pieces.filter(({ id }) => id !== pieceId))))
  expect(rail()).toContain(`Pièces citées${count}`)
  expect(document.querySelectorAll('.citation')).toHaveLength(count - 1)

  // With exactly one ref the count must be 1, directly followed by that ref.
  const mail = getState().pieces.find(({ refs }) => refs.length === 1)!
  show({ id: 'piece', pieceId: mail.id, n: 2 })
  expect(rail()).toContain(`Au registre1${mail.refs[0]}`)
  // The id no longer leads to a piece, so the column falls back to the due actions.
  show({ id: 'piece', pieceId, n: 3 })
  expect(rail()).toContain('En retard3')
})

test.each([
  // coordinator  client          above the feed
  ['Ana Roy', 'SCI du Parc', 'OPC Ana Roy · MOA SCI du Parc'],
  ['Ana Roy', '', 'Fiche à compléter · OPC Ana Roy'],
  ['', 'SCI du Parc', 'MOA SCI du Parc'],
  ['', '', 'Fiche à compléter'],
])('with the coordinator “%s” and the client “%s”, the feed says “%s”', (coordinatorName, client, line) => {
  const state = seed()
  // In real mode the name comes from the settings, and without members no role replaces the usual
  // title.
  replaceState({
    ...state,
    mode: 'real',
    firm: { ...state.firm, members: [] },
    site: { ...state.site, client },
    settings: { ...state.settings, coordinatorName },
  })
  show()
  expect(document.querySelector('.feed-identity span')?.textContent).toBe(line)
})

test('a site that another version has saved is not called empty', () => {
  const site = { id: 'parc', code: 'PARC', name: 'Parc', dir: '/chantiers/Parc', createdAt: '2026-01-05' }
  replaceState({ ...seedReal(site, defaultSettings()), catalog: [site], frozen: 'newer' })
  show()
  const { textContent } = document.body
  expect(textContent).toContain('Ce chantier a été enregistré par une version plus récente')
  expect(textContent).not.toMatch(/vide|surveillé|aucune action|0 pièce|à compléter/i)
})

test('the feed shows one kind until it is pressed again, also when that kind has no piece left', () => {
  show()
  const kinds = () => [...document.querySelectorAll<HTMLElement>('.feed-kinds button')]
  const chosen = () => kinds().find((kind) => kind.matches('[aria-pressed=true]'))
  const press = (text: string) =>
    act(() =>
      kinds()
        .find((kind) => kind.textContent.startsWith(text))!
        .click(),
    )
  press('PL')
  // The second press on the same kind lifts the filter, which is why “Tout” is chosen; the third
  // sets it again before the plans are removed.
  press('PL')
  expect(chosen()?.textContent).toBe('Tout')
  press('PL')
  act(() => set((state) => void (state.pieces = state.pieces.filter(({ kind }) => kind !== 'plan'))))
  // No button is left to be pressed, yet the filter still holds: the list says that nothing
  // matches instead of going back to all pieces.
  expect([chosen(), document.querySelector('.feed-empty')?.textContent]).toEqual([
    undefined,
    'Aucune pièce ne correspond à ce filtre.',
  ])
})
