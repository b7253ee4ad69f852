/*
 * Renders the inbox over the seeded store and drives it through its buttons, then reads the
 * outcome from the store, the toasts and the page. The first tests sort the mails of the
 * demonstration into the register. The later ones switch the store to a real site, where mails
 * come from its pieces and a mailbox may be offered. State is replaced inside `act`, so the view
 * has drawn again before anything is looked up.
 */
import { act } from 'react'
import { beforeEach, expect, test } from 'vitest'
import { addCommitments } from '../../store/pieces/keepCommitments.ts'
import { closeManually } from '../../store/register/changeActions.ts'
import { getScreen } from '../../shell/openScreen.ts'
import { seed } from '../../store/initialState.ts'
import { getState, replaceState } from '../../store/state.ts'
import { render } from '../../testing/render.tsx'
import { InboxView } from './Inbox.tsx'

// Each test starts from a new seed, so what one closes or integrates doesn't reach the next.
beforeEach(() => {
  replaceState({ ...seed(), ready: true })
  render(<InboxView />)
})

const buttons = () => [...document.querySelectorAll('button')]
const action = (ref: string) => getState().actions.find((entry) => entry.ref === ref)

test('each mail of the mailbox enters the register with one click, and the next one is at hand', () => {
  const open = getState().actions.length
  // The buttons are looked up anew each time, because a sorted mail loses its own and the next
  // mail's becomes the first. The loop ends only if every click takes a button away.
  while (buttons().length > 0) act(() => buttons()[0]!.click())
  expect(action('A-118')).toMatchObject({ status: 'closed' })
  expect(action('A-124')).toMatchObject({ deadline: '2026-07-24', postponements: [{ previousDeadline: '2026-07-17' }] })
  // Of the three mails just one adds an action; the other two close and postpone actions that were
  // there before, which `slice(open)` cuts off.
  expect(getState().actions.slice(open)).toMatchObject([{ ref: 'A-128', source: 'email' }])
  expect(getState().emails.map(({ status }) => status)).toEqual(['integrated', 'integrated', 'integrated'])
  expect(getState().toasts.map(({ detail }) => detail)).toEqual(['A-118', 'A-124', 'A-128'])
  // The button that had the focus is gone by now, and the focus must have landed on something that
  // is still shown.
  expect(document.activeElement?.textContent).toContain('Arbitrage')
})

test('what the register refuses is said, and the mail stays to be sorted', () => {
  // Closing the action first makes the mail's postponement one that the register turns down.
  act(() => void closeManually('A-124'))
  const postponing = buttons().find((button) => button.closest('li')?.textContent.includes('A-124'))!
  act(() => postponing.click())
  expect(getState().toasts).toMatchObject([{ title: 'Registre inchangé', detail: expect.stringContaining('A-124') }])
  expect(getState().emails.every(({ status }) => status === 'to-sort')).toBe(true)
  expect(buttons()).toHaveLength(3)
})

// An excerpt holds 320 characters: a text of exactly that length is shown whole, and one of 321 is
// cut and gets an ellipsis.
test.each([
  ['not looked through', {}, ['Ouvrir la pièce'], 320],
  ['without a commitment', { commitments: [] }, ['Aucun engagement relevé', 'Ouvrir la pièce'], 320],
  ['being read', { inProgress: true }, ['Lecture en cours…', 'Ouvrir la pièce'], 321],
])('a mail of the site’s folder, %s', (_, state, after, length) => {
  // The commitments are taken out altogether, since a mail that has none recorded is shown
  // otherwise than one with an empty list.
  const { commitments: _commitments, ...mail } = getState().pieces.find(({ kind }) => kind === 'email')!
  const pieces = [{ ...mail, ...state, text: 'x'.repeat(length) }]
  act(() => replaceState({ ...getState(), mode: 'real', pieces }))
  const shown = document.querySelector('.mail')!.textContent
  // The pattern runs from the reference to the very end, so one character too many or an
  // unexpected notice fails it.
  expect(shown).toMatch(new RegExp(`${mail.ref}x{320}${length > 320 ? '…' : ''}${after.join('')}$`))
})

test('a commitment that was dealt with keeps its check when a model finds another in the same mail', () => {
  const mail = getState().pieces.find(({ ref }) => ref === 'EM-02')!
  const [first] = mail.commitments!
  // The mail counts as dealt with while it holds a single commitment; the one added below must not
  // inherit that check.
  const pieces = [{ ...mail, commitments: [first!], commitmentsProcessed: true }]
  act(() => replaceState({ ...getState(), mode: 'real', emails: [], pieces }))
  act(() =>
    addCommitments(mail.id, [{ owner: first!.owner, description: 'Poser les couvertines', disposition: 'new-action' }]),
  )
  expect([...document.querySelectorAll('.mail-commitments li')].map((line) => line.matches('.done'))).toEqual([
    true,
    false,
  ])
  expect(buttons()[0]!.textContent).toBe('Examiner les propositions')
  // No model may choose a worksheet without them.
  act(() => buttons()[0]!.click())
  // The click goes out as a request to the dossier that names its workflow outright.
  expect(getScreen().beat).toMatchObject({ id: 'ask', workflow: 'delta' })
})

test.each([
  ['a site of the user’s', {}, true],
  ['the tutorial’s example', { tutorial: true }, false],
] as const)('whether a mailbox is offered to %s', (_, kind, offered) => {
  const { id, name, code } = getState().site
  // The entry carries the id of the open site, so the two cases differ in the tutorial flag alone.
  const catalog = [{ id, name, code, dir: '/Parc', createdAt: '2026-01-05T08:00:00.000Z', ...kind }]
  act(() => replaceState({ ...getState(), mode: 'real', catalog }))
  expect(document.querySelector('.mailbox') !== null).toBe(offered)
})

test('whoever follows the inbox is told that all mail of these people is copied', async () => {
  const microsoftAccount = { name: 'Claire Vidal', email: 'c.vidal@vidal.example' }
  // The async form also lets promises settle that the change of state sets off, before the form is
  // read.
  await act(async () => replaceState({ ...getState(), mode: 'real', microsoftAccount }))
  const isTold = () => document.querySelector('.mailbox-form')!.textContent.includes('sont copiés dans Emails/')
  expect(isTold()).toBe(true)
  // The first input is on to begin with; a click turns it off, and the notice about copying goes
  // with it.
  act(() => document.querySelector<HTMLInputElement>('.mailbox-form input')!.click())
  expect(isTold()).toBe(false)
})
