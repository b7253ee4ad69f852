/*
 * Checks how actions are opened, closed, postponed and corrected, and what each step leaves in the
 * action, the activity and the journal. Tests start from the seeded site, where the day is
 * 2026-07-15 and the last report is number 18. The functions that take a register context throw
 * for an unknown action and run through `change`, which supplies that context inside a write. The
 * functions for the user's hand open their own write and answer null instead. Results are then
 * read back from the store.
 */
import { beforeEach, expect, test } from 'vitest'
import { compose } from '../../../core/worksheets/composeWorksheet.ts'
import { followLanguage } from '../interfaceLanguage.ts'
import { seed } from '../initialState.ts'
import { context, type RegisterContext, registerCtx } from '../siteContext.ts'
import { type DeskState, getState, replaceState, set } from '../state.ts'
import {
  addAction,
  closeAction,
  closeManually,
  postponeAction,
  postponeManually,
  updateAction,
} from './changeActions.ts'
import { addStakeholder } from './changeStakeholders.ts'

/**
 * Replaces the whole state, so nothing of an earlier test survives; `parts` is spread last and
 * wins over the seed.
 */
function open(parts: Partial<DeskState> = {}): void {
  replaceState({ ...seed(), mode: 'real', ready: true, ...parts })
}

const action = (ref: string) => getState().actions.find((entry) => entry.ref === ref)!
const change = (edit: (register: RegisterContext) => void) => set((state) => edit(registerCtx(state)))

beforeEach(() => {
  followLanguage('fr')
  open()
})

test('an undated action gets its first deadline, then moves from it', () => {
  const { deadline: _, ...undated } = action('A-118')
  open({ actions: [undated] })
  change((register) => postponeAction(register, 'A-118', '2026-07-20'))
  // The call before had neither an old deadline nor a reason, so its entry lacks both keys. This
  // one records the 2026-07-20 that it moves away from.
  change((register) => postponeAction(register, 'A-118', '2026-07-24', 'pluie'))
  expect(action('A-118')).toMatchObject({ deadline: '2026-07-24' })
  const at = expect.stringMatching(/^2026-07-15T/)
  expect(action('A-118').postponements).toEqual([
    { report: 18, afterReport: true, at },
    { report: 18, afterReport: true, at, previousDeadline: '2026-07-20', reason: 'pluie' },
  ])
  expect(getState().activity[0]).toMatchObject({ label: 'A-118 reportée au 24/07 depuis le dossier', meta: 'pluie' })
})

test('a closed action is not postponed, and closing it again changes nothing', () => {
  const before = getState()
  expect(() => change((register) => postponeAction(register, 'A-101', '2026-07-24'))).toThrow('action_soldee:A-101')
  expect(() => change((register) => closeAction(register, 'A-999'))).toThrow('action_unknown:A-999')
  // A throw inside the write must leave the very same state object, not merely an equal one.
  expect(getState()).toBe(before)
  change((register) => closeAction(register, 'A-101'))
  // closeAction returns before it writes an activity when the action is closed already, so
  // repeating it adds no second line.
  expect(getState().activity).toEqual(before.activity)
  change((register) => closeAction(register, 'A-124'))
  expect(action('A-124').closedAt).toMatch(/^2026-07-15T/)
})

test('an action opened by hand takes the next reference and its owner’s stakeholder', () => {
  const input = { description: ' Poser la ligne de vie ', owner: 'Cordistes du Golfe', deadline: '2026-07-24T00:00' }
  // The input is tidied on its way in: the time is cut from the deadline, the trade goes to
  // capitals, and the description loses its outer blanks.
  const opened = addAction({ ...input, tradeCode: 'eta' })!
  expect(opened).toMatchObject({ ref: 'A-128', id: 'a-kpr-a-128', tradeCode: 'ETA', deadline: '2026-07-24' })
  expect(getState().actions.at(-1)).toBe(opened)
  expect(getState().stakeholders.at(-1)).toMatchObject({
    id: opened.stakeholderId,
    company: 'Cordistes du Golfe',
    contact: 'Cordistes du Golfe',
    email: '',
    tradeCode: 'ETA',
  })
  expect(getState().journal[0]).toMatchObject({
    title: 'A-128 ouverte à la main',
    detail: 'Poser la ligne de vie — Cordistes du Golfe · ETA · échéance 24/07/2026',
  })
})

// The name follows the language of the site's documents; the interface stays French in both rows.
test.each([
  ['fr', 'À affecter'],
  ['en', 'Unassigned'],
] as const)('without an owner, in %s, it is "%s" and no stakeholder is made', (documentLanguage, owner) => {
  open({ settings: { ...getState().settings, documentLanguage } })
  const { stakeholders } = getState()
  expect(addAction({ description: 'Trier', deadline: '2026-07-24' })).toMatchObject({ owner, tradeCode: 'TCE' })
  expect(getState().stakeholders).toEqual(stakeholders)
})

test('an action goes to the contact that it names, and without an owner to nobody', () => {
  const { stakeholders } = getState()
  const input = { description: 'Trier', deadline: '2026-07-24' }
  expect(addAction(input)).not.toHaveProperty('stakeholderId')
  // The owner is a contact's name rather than a company's, and giving the trade GO does not keep
  // it from being found.
  expect(addAction({ ...input, owner: 'clara floch', tradeCode: 'GO' })).toMatchObject({ stakeholderId: 'i-kpr-cvc' })
  expect(addAction({ ...input, owner: 'Toutes entreprises' })).not.toHaveProperty('stakeholderId')
  expect(getState().stakeholders).toEqual(stakeholders)
})

test('what the register refuses is not reported as done', () => {
  const before = getState()
  expect(addAction({ description: ' ', deadline: '2026-07-24' })).toBeNull()
  expect(addAction({ description: 'Trier', deadline: '0026-07-24' })).toBeNull()
  // 2026-02-30 has the right form but is no day of the calendar. postponeManually turns such a day
  // down before any write begins.
  for (const day of ['2026-02-30', '0026-07-24', '']) expect(postponeManually('A-124', day)).toBeNull()
  expect(postponeManually('A-101', '2026-07-24')).toBeNull()
  expect(closeManually('A-999')).toBeNull()
  expect(updateAction('A-999', { owner: 'Rozec' })).toBeNull()
  expect(addStakeholder({ company: 'À affecter' })).toBeNull()
  expect(getState()).toMatchObject({ actions: before.actions, journal: before.journal })

  // The inputs below are valid and A-124 is open, so the nulls can come from the archived site
  // alone.
  open({ frozen: 'archived' })
  const input = { description: 'Trier', deadline: '2026-07-24' }
  expect([addAction(input), closeManually('A-124'), addStakeholder({ company: 'Rozec' })]).toEqual([null, null, null])
})

test('closing, postponing and correcting by hand', () => {
  // A-104 brings one delay from the seed, hence ×2 after this one.
  expect(postponeManually('A-104', '2026-07-24')).toBe('A-104 reportée au 24/07/2026 — reportée ×2')
  expect(closeManually('A-104')).toBe('A-104 soldée')
  expect(action('A-104')).toMatchObject({ status: 'closed', closedInReport: 18 })
  const { description, stakeholderId, postponements } = action('A-124')
  // A blank description keeps the old text. The unassigned owner has no stakeholder, and
  // updateAction leaves the old id out of what it copies, so the key disappears.
  const corrected = updateAction('A-124', { description: ' ', owner: 'À affecter', tradeCode: 'cvc ' })
  expect(corrected).toMatchObject({ description, owner: 'À affecter', tradeCode: 'CVC', postponements })
  expect(stakeholderId).toBeTruthy()
  expect(corrected).not.toHaveProperty('stakeholderId')
})

test('a day that is taken away by hand stays in the action’s history', () => {
  const { deadline, ...correction } = action('A-124')
  // `isUndated` turns the current deadline into a postponement entry that keeps the day as
  // `previousDeadline`.
  updateAction('A-124', { ...correction, isUndated: true })
  expect(action('A-124')).not.toHaveProperty('deadline')
  // The history now holds two entries but counts one delay: giving a day to an action that had
  // none is not a second one.
  expect(postponeManually('A-124', '2026-07-24')).toBe('A-124 reportée au 24/07/2026 — reportée ×1')
  expect(action('A-124').postponements).toMatchObject([{ previousDeadline: deadline }, { afterReport: true }])
})

test('a firm that takes a late action over reads its day, and a delay once it has a day of its own', () => {
  open({ actions: [], stakeholders: [], pieces: [] })
  addAction({ description: 'Poser la rampe', owner: 'Rozec', deadline: '2026-06-28' })
  const letter = () => compose(context(getState()), 'Relances', 'F-001', '09:00:00', 'reminders').proposals[0]
  // From 28 June to 15 July makes 17 days, two in June and fifteen in July.
  expect(letter()).toMatchObject({ body: expect.stringContaining('est échue depuis le 28/06/2026 (17 jours).') })
  // Baral is another firm and 2026-06-28 lies before today, so givenTo sets `takenOver` and
  // `takenOverLate`. The letter then names the day without counting a delay.
  updateAction('A-001', { owner: 'Baral' })
  expect(letter()).toMatchObject({
    company: 'Baral',
    body: expect.stringContaining('« Poser la rampe » était attendue pour le 28/06/2026.'),
  })
  // A past day is accepted here as well. It is the first one given under Baral, so the delay
  // counts again: from 13 to 15 July, 2 days.
  postponeManually('A-001', '2026-07-13')
  expect(letter()).toMatchObject({ body: expect.stringContaining('est échue depuis le 13/07/2026 (2 jours).') })
})
