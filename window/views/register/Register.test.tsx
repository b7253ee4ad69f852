/*
 * Works the register view through the DOM as a user does: fill the store, render, press buttons by
 * their French names, then check rows, notices, journal and focus. `open` replaces the whole state
 * and sets `host`, which the helpers search, so it comes before them. Two tests render on their
 * own, because they need a focus from the screen, and search the document instead.
 */
import { act } from 'react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { DOSSIER } from '../../../core/demo/demoDossier.ts'
import { emptyRouting, type Route, type Treatment } from '../../../core/models/treatments.ts'
import type { ActionEntry } from '../../../core/siteRecords.ts'
import type { KnownList } from '../../../core/siteState.ts'
import { getScreen, openFirm, useScreen } from '../../shell/openScreen.ts'
import { seed } from '../../store/initialState.ts'
import { type DeskState, getState, replaceState, set } from '../../store/state.ts'
import { render } from '../../testing/render.tsx'
import { RegisterView } from './Register.tsx'

let host: HTMLElement

/**
 * A key that is given replaces the seed's whole value, so `actions: []` leaves none of the demo
 * actions.
 */
function open(state: Partial<DeskState> = {}): void {
  replaceState({ ...seed(), ...state })
  host = render(<RegisterView focus={null} />).host
}
/**
 * The label wins over the visible text: the edit button of a row is found as 'Modifier A-001', not
 * as 'Modifier'. The match is exact, and the first one in the document counts.
 */
const button = (text: string) =>
  [...host.querySelectorAll('button')].find((one) => (one.getAttribute('aria-label') ?? one.textContent) === text)
/**
 * Awaiting act lets state updates and effects settle before the next check. A name that isn't
 * there throws, so a press also proves that the button exists.
 */
const press = (text: string) => act(async () => button(text)!.click())
const type = (field: HTMLInputElement, text: string) =>
  act(async () => {
    // React keeps track of the value through a setter on the field itself. Plain assignment would
    // update that record too, and the event below would pass for no change; the prototype's setter
    // goes round it.
    Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')!.set!.call(field, text)
    // React listens at the root, so the event must bubble up to it.
    field.dispatchEvent(new Event('input', { bubbles: true }))
  })
const rows = () => [...host.querySelectorAll('.action')].map(({ id }) => id.replace('action-', ''))
const notices = () => getState().toasts.map(({ title, detail }) => `${title}: ${detail}`)

const [model] = DOSSIER.actions as [ActionEntry]
/**
 * The demo action fills the required fields; the overrides come last, so a test can change even
 * the defaults set here.
 */
function anAction(ref: string, action: Partial<ActionEntry> = {}): ActionEntry {
  return { ...model, id: ref, ref, status: 'open', tradeCode: 'TCE', postponements: [], source: 'meeting', ...action }
}

test('open actions come first, the undated after the dated, and only trades in use are offered', async () => {
  // Takes the key out altogether, so the action has no deadline rather than an empty one.
  const { deadline: _, ...undated } = anAction('A-001', { tradeCode: '9' })
  open({
    actions: [
      anAction('A-004', { status: 'closed', closedInReport: 3, tradeCode: '10' }),
      undated,
      anAction('A-002', { deadline: '2026-08-01', tradeCode: 'CARREL' }),
      anAction('A-003', { deadline: '2026-07-01', tradeCode: 'GO', openedInReport: 0 }),
    ],
  })
  // A-004 is closed and the view starts with the open ones. 1 July comes before 1 August, and the
  // undated action goes last.
  expect(rows()).toEqual(['A-003', 'A-002', 'A-001'])
  // GO is one of the usual trades and leads; the others follow by number, 9 before 10, where a
  // plain text sort would put 10 first.
  expect([...host.querySelectorAll('.action-trades button')].map(({ textContent }) => textContent)).toEqual([
    'Tous les lots',
    'GO',
    '9',
    '10',
    'CARREL',
  ])
  expect(host.querySelector('#action-A-003')!.textContent).toContain('importée du registre')
  await press('Toutes')
  // A-004 comes first in the store, yet closed actions go below the open ones.
  expect(rows()).toEqual(['A-003', 'A-002', 'A-001', 'A-004'])
  await press('GO')
  expect(rows()).toEqual(['A-003'])
  await press('Soldées')
  expect(host.textContent).toContain('Aucune action pour ce filtre.')
  // A second press on the chosen trade lifts it, while the filter for closed actions stays.
  await press('GO')
  expect(rows()).toEqual(['A-004'])
})

test('an undated action stays undated, and one that was closed meanwhile is refused with a reason', async () => {
  const { deadline: _, ...undated } = anAction('A-001')
  open({ actions: [undated] })
  await press('Modifier A-001')
  await press('Enregistrer')
  // Saving without a change must not turn the missing day into a postponement.
  expect([getState().actions[0]?.postponements, notices()]).toEqual([[], [`A-001 corrigée: ${undated.description}`]])

  await press('Modifier A-001')
  const before = getState().journal.length
  // Closes the action in the store while its editor is open, as a change from elsewhere would.
  await act(async () =>
    set((state) => {
      state.actions = state.actions.map((action) => ({ ...action, status: 'closed' as const }))
    }),
  )
  // The closed action has left the open filter and taken its row along. The list still holds the
  // edit, so the editor is back as soon as the row is.
  await press('Toutes')
  await press('Enregistrer')
  // The first notice is from the save before. The journal must not grow by a refused one.
  expect([notices()[1], getState().journal.length]).toEqual([
    'Registre inchangé: A-001 n’est plus ouverte au registre.',
    before,
  ])
})

test('a new day set by hand is no correction, and what is corrected with it is told too', async () => {
  // The journal starts empty, so the titles below come from this test alone.
  open({ actions: [anAction('A-001', { deadline: '2026-07-20' })], journal: [] })
  const save = async (day: string, owner?: string) => {
    await press('Modifier A-001')
    // The description is a textarea, so the first two inputs are the owner and the day.
    const [ownerField, dayField] = host.querySelectorAll<HTMLInputElement>('.action-editor input')
    if (owner) await type(ownerField!, owner)
    await type(dayField!, day)
    await press('Enregistrer')
    return getState().journal.map(({ title }) => title)
  }
  // Moving from 20 to 24 July gives a single entry, the postponement, with no correction beside
  // it.
  expect(await save('24/07/2026')).toEqual(['A-001 reportée au 24/07/2026 — reportée ×1'])
  // The newest entries stand first, so two of the three are from this save; sorting them leaves
  // their order among themselves open.
  expect((await save('31/07/2026', 'Rozec')).slice(0, 2).toSorted()).toEqual([
    'A-001 corrigée à la main',
    'A-001 reportée au 31/07/2026 — reportée ×2',
  ])
})

test('an empty register offers its three beginnings', async () => {
  open({ actions: [] })
  expect([host.querySelector('.counters'), host.querySelectorAll('.first-action').length]).toEqual([null, 3])
  await press('Saisir une action')
  // The focus must land in the description field, known here by its placeholder.
  expect(document.activeElement?.getAttribute('placeholder')).toBe('Décidée au téléphone, sur site…')
  await press('Connecter un modèle')
  expect(getScreen().connect).toEqual({ entry: 'register' })
})

test('an empty register says from which day on pieces are searched, and offers no second model beside one at work', () => {
  // 30 June 2026 lies 180 days before this day.
  open({ actions: [], today: '2026-12-27' })
  expect(host.textContent).toContain('Dès que vous l’activez, il lit celles datées à partir du 30 juin 2026')
  const openWith = (treatment: Treatment): void => {
    const { settings } = seed()
    const routing = emptyRouting()
    // The view needs no more of a route than this, hence the cast.
    const route = { connectionId: 'acces:mistral|' } as Route
    routing.assignments[treatment] = { treatment, revision: 2, state: 'active', route, authorizedAt: '' }
    open({ actions: [], settings: { ...settings, routing } })
  }
  // A model that works on something else changes the button from connecting to managing; it
  // doesn't remove it.
  openWith('worksheet')
  expect([button('Connecter un modèle'), button('Gérer la connexion')]).toEqual([undefined, expect.anything()])
  // Once the extraction itself is active, neither button is left.
  openWith('commitment_extraction')
  expect(host.textContent).toContain('Votre modèle lit les pièces datées à partir du')
  expect([button('Connecter un modèle'), button('Gérer la connexion')]).toEqual([undefined, undefined])
})

test('a workbook that contradicts itself can only be set aside', async () => {
  const dates = { kind: 'undecidable', reason: 'conflicting', samples: ['23/04/2026', '04/23/2026'] } as const
  const files = [{ path: '/Parc/suivi.xlsx', sheet: '', savedAt: '' }]
  open({
    folderLists: [
      {
        id: 'l-1',
        files,
        headings: '',
        kind: 'actions',
        lines: [],
        isIn: true,
        dates: { ...dates, samples: [...dates.samples] },
      },
    ],
  })
  const panel = host.querySelector('.panel')!
  expect(panel.textContent).toContain("« 23/04/2026 » ne peut être que jour d'abord, « 04/23/2026 » que mois d'abord")
  // Setting it aside is the only button, as neither reading could be right for both samples.
  expect(panel.querySelectorAll('button')).toHaveLength(1)
  await press('Ne pas importer')
  // The panel goes without a notice, since nothing was imported.
  expect([host.querySelector('.panel'), notices()]).toEqual([null, []])
})

test('a list of the folder says which of its columns were read', () => {
  const list = { headings: '', kind: 'actions', lines: [], isIn: true } as const
  const files = [{ path: '/Parc/suivi.xlsx', sheet: '', savedAt: '' }]
  const columns = { what: 'Désignation', deadline: 'Échéance', state: 'Statut' }
  open({
    folderLists: [
      { ...list, id: 'l-1', files, lines: [], columns },
      { ...list, id: 'l-2', files, lines: [] },
    ],
  })
  // A list without noted columns has no such paragraph and gives undefined here.
  const told = [...host.querySelectorAll('.folder-list')].map((row) => row.querySelector('details > p')?.textContent)
  expect(told).toEqual([
    'Colonnes lues — à faire : Désignation · qui : aucune · délai : Échéance · état : Statut',
    // An earlier version didn't note them.
    undefined,
  ])
})

test('whose a list is waits until the user has said in which file it goes on', async () => {
  const words = { ref: '', description: 'Livrer', owner: 'Roy', tradeCode: 'TCE' }
  const line = { ...words, deadline: '', status: 'open' } as const
  const aList = (id: string, more: Partial<KnownList>): KnownList => {
    const files = [{ path: `/Parc/${id}.xlsx`, sheet: '', savedAt: '' }]
    return { ...{ id, headings: '', kind: 'actions', isIn: true, files, lines: [] }, ...more }
  }
  // Ties the line to A-002 and keeps the words that were taken over from it.
  const brought = { ...line, action: 'A-002', taken: { ...words, status: 'open' } } as const
  const lines = [{ ...line, description: 'Vernir' }]
  open({
    actions: [anAction('A-002')],
    folderLists: [
      aList('Archives', { isFurther: true, lines: [brought] }),
      aList('Suivi', { isIn: false, copyOf: 'Archives', lines }),
    ],
  })
  // Suivi is a copy of Archives and still undecided, so the question about Archives holds back
  // until it is answered.
  expect(button('Garder au registre — Parc/Archives.xlsx')).toBeUndefined()
  await press('Laisser de côté — Suivi.xlsx')
  expect(button('Garder au registre — Parc/Archives.xlsx')).toBeDefined()
})

test('lists that wait take a line each below one question, and an answer leads the keyboard on', async () => {
  const words = { ref: '', place: '', description: 'Livrer', owner: 'Roy', tradeCode: 'TCE' }
  const line = { ...words, deadline: '', status: 'open' } as const
  const list = { headings: '', kind: 'perhaps', isIn: false } as const
  open({
    folderLists: ['Grue', 'Dalle', 'Bois'].map((name) => ({
      ...{ ...list, id: name, lines: [line, { ...line, status: 'closed' as const }] },
      files: [{ path: `/Parc/${name}.xlsx`, sheet: '', savedAt: '' }],
    })),
  })
  // Looked up anew at each call, because every answer redraws the group.
  const waiting = () => host.querySelector('.folder-lists [role=group]')!
  const unfolded = () => [...waiting().querySelectorAll('details')].map((row) => row.open)
  const leave = async (name: string) => {
    // A click from code doesn't move the focus as a mouse or key would, so the button takes it
    // first; the test is about where it goes from there.
    button(`Laisser de côté — ${name}.xlsx`)!.focus()
    await press(`Laisser de côté — ${name}.xlsx`)
  }
  // Each list has one open and one closed line, hence two lines, one open.
  expect(waiting().textContent).toMatch(/^Ces classeurs contiennent-ils.*Grue.xlsx 2 lignes, 1 ouverte/)
  expect(unfolded()).toEqual([false, false, false])

  // From the middle the focus goes on to the next list, from the last one back to the one before,
  // and after the final answer to the summary of all lists.
  await leave('Dalle')
  expect(document.activeElement?.textContent).toContain('Bois.xlsx')
  await leave('Bois')
  expect(document.activeElement?.textContent).toContain('Grue.xlsx')
  // Three questions stay folded; a single one left over unfolds by itself.
  expect(unfolded()).toEqual([true])
  await leave('Grue')
  expect(document.activeElement?.textContent).toBe('Listes du dossier : 0 au registre, 3 hors registre')
})

test.each([
  ['Rozec', 'Adresse email — Rozec'],
  // Of two people the one who has none.
  ['Hamon', 'Adresse email — Hamon'],
  // Not yet in the register.
  ['Baral', 'Adresse email'],
])('a letter to %s without an address leads to the field "%s"', (company, name) => {
  const aFirm = (id: string, called: string, email = '') => {
    return { ...DOSSIER.stakeholders[0]!, id, company: called, email, receives: 'all' as const }
  }
  // The first Hamon has an address, so the search must pass it by and stop at the second.
  const stakeholders = [aFirm('h-1', 'Hamon', 'a@hamon.example'), aFirm('h-2', 'Hamon'), aFirm('r-1', 'Rozec')]
  replaceState({ ...seed(), stakeholders })
  // The view stays as it was left while another one shows.
  const Screen = () => <RegisterView focus={useScreen().focus} />
  render(<Screen />)
  // The request comes after the render, so the view must take up a focus that changes under it.
  act(() => openFirm(company))
  const field = document.activeElement as HTMLInputElement
  expect([field.getAttribute('aria-label') ?? field.labels?.[0]?.textContent, field.value]).toEqual([name, ''])
  const entered = document.querySelector<HTMLInputElement>('.new-stakeholder input')!
  // A firm the register doesn't know is filled in as a new one; for a known firm that field stays
  // empty.
  expect(entered.value).toBe(company === 'Baral' ? 'Baral' : '')
})

test('it leads there once all rows of a long register stand above', () => {
  // Notes at each scroll how many rows stand in the document at that moment.
  const rowsAbove: number[] = []
  const scrolled = vi.spyOn(Element.prototype, 'scrollIntoView')
  onTestFinished(() => scrolled.mockRestore())
  scrolled.mockImplementation(() => void rowsAbove.push(document.querySelectorAll('.action').length))
  // Forty rows are more than the thirty that the list draws at first, so a scroll that didn't wait
  // would note 30.
  replaceState({ ...seed(), actions: Array.from({ length: 40 }, (_, i) => anAction(`A-1${i + 10}`)) })
  openFirm(DOSSIER.stakeholders[0]!.company)
  render(<RegisterView focus={getScreen().focus} />)
  // One entry means one scroll, made when the last rows were in place.
  expect(rowsAbove).toEqual([40])
})

test('what a site that is read-only cannot take is said, not dropped in silence', async () => {
  open({ frozen: 'newer' })
  await press('Retirer Rozec Construction')
  // Opening the editor is allowed and gives no notice; the two that are expected come from
  // removing the firm and closing the action.
  await press('Modifier A-104')
  await press('Solder')
  expect(notices()).toEqual([
    expect.stringContaining('Chantier en lecture seule'),
    expect.stringContaining('Chantier en lecture seule'),
  ])
})
