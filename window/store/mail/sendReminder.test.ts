/*
 * Follows a reminder letter from proposal to sending and, where that fails, back again, on a
 * started store with a simulated main part. The setup opens Parc, registers the firm Rozec with
 * the action A-001, and has a sheet draft the letter that `letter` points to. Sending marks it as
 * sent at once, files a piece and counts the firm as reminded; the main part's answer comes later
 * and either confirms this or has it undone. Tests can hold that answer back to put a change of
 * site or a restart in between.
 */
import { afterEach, beforeEach, expect, test } from 'vitest'
import type { CatalogEntry } from '../../../bridge/bridgeRecords.ts'
import { addDaysIso } from '../../../core/dates.ts'
import type { SiteState } from '../../../core/siteState.ts'
import type { Worksheet } from '../../../core/worksheetRecords.ts'
import { aStakeholder } from '../../../core/worksheets/testSite.ts'
import type { Reminder } from '../../../core/worksheets/remindersOf.ts'
import { localToday } from '../interfaceDates.ts'
import { type MainPart, startMainPart } from '../../testing/mainPart.ts'
import { settled, startedStore, type Store } from '../../testing/freshStore.ts'

let main: MainPart
let parc: CatalogEntry
let gare: CatalogEntry
let store: Store & typeof import('./sendReminder.ts')
let letter: { worksheet: string; id: string }

const ACCOUNT = { name: 'Jeanne Morel', email: 'jeanne@morel.example' }
const DRAFT = { subject: ' Point A-001 ', body: 'Bonjour,\nmerci de répondre.' }

/**
 * A second call within a test plays a restart of the application: a new store over the same main
 * part, which keeps what was saved.
 */
async function start(): Promise<void> {
  store = await startedStore(() => import('./sendReminder.ts'))
}

beforeEach(async () => {
  main = startMainPart()
  gare = main.addSite('Gare')
  parc = main.addSite('Parc')
  await start()
  await store.openSite(parc.id)
  // Imported once start() has run, so that these functions change the state of the store just
  // started.
  const { addStakeholder } = await import('../register/changeStakeholders.ts')
  const { addAction } = await import('../register/changeActions.ts')
  const { ask } = await import('../worksheets/askQuestion.ts')
  store.set((state) => {
    state.microsoftAccount = ACCOUNT
    // Rozec has been reminded once before. The list thus has two entries after a sending, and must
    // be back to exactly one when that sending is undone.
    state.reminded = ['Rozec']
    // The morning's own letters would mix with those of the tests.
    state.lastRound = localToday()
  })
  addStakeholder({ company: 'Rozec', contact: 'Moussa', email: 'moussa@rozec.example', tradeCode: 'GO' })
  // An overdue action of Rozec's gives the sheet asked for below something to draft a letter
  // about.
  addAction({ description: 'Remettre le DOE', owner: 'Rozec', tradeCode: 'GO', deadline: '2026-01-05' })
  const { id, proposals } = ask('Relances', 'question', 'reminders')!
  letter = { worksheet: id, id: proposals.find(({ kind }) => kind === 'reminder')!.id }
})

afterEach(() => main.stop())

/**
 * The subject of DRAFT has a space at both ends; the tests expect it to leave as "Point A-001".
 */
const send = () => store.sendReminder(letter.worksheet, letter.id, DRAFT)
/**
 * Takes the live state as well as a stored site, so the same check serves for memory and for what
 * was saved.
 */
const reminderOf = ({ worksheets }: Pick<SiteState, 'worksheets'>) =>
  worksheets.flatMap((sheet: Worksheet) => sheet.proposals).find(({ id }) => id === letter.id)
const filed = ({ pieces }: Pick<SiteState, 'pieces'>) => pieces.filter(({ kind }) => kind === 'reminder')

/** An answer of the main part that the test gives. */
function answerLater(name: 'sendMail' | 'composeMail') {
  const answer = Promise.withResolvers<boolean>()
  // A test may reject before anything awaits the promise. This empty handler keeps that from being
  // reported as an unhandled rejection; the code that awaits it still gets the error.
  answer.promise.catch(() => {})
  main.instead[name] = () => answer.promise
  return answer
}

test('a reminder leaves from the mailbox to the stakeholder of today, and is remembered', async () => {
  const { updateStakeholder } = await import('../register/changeStakeholders.ts')
  // The address changes after the letter was drafted, so the mail shows which of the two is used.
  updateStakeholder(store.getState().stakeholders[0]!.id, { email: 'new@rozec.example' })
  main.instead.sendMail = () => {
    // After a crash at this very moment, the site knows that the reminder may have left.
    expect(reminderOf(main.stored(parc.id)!)).toMatchObject({ status: 'sent' })
    return true
  }
  expect(send()).toBe('Envoi à Moussa depuis jeanne@morel.example…')
  // The first call has already marked the letter as sent, so there is no open proposal left and a
  // double click cannot send it twice.
  expect(send()).toBeNull()
  await settled()
  expect(main.asked.find(({ name }) => name === 'sendMail')?.args).toEqual([
    parc.id,
    { to: 'new@rozec.example', subject: 'Point A-001', body: DRAFT.body, kind: 'reminder' },
  ])
  const state = store.getState()
  expect(reminderOf(state)?.result).toBe('Envoyée à Moussa depuis jeanne@morel.example')
  // It did not pass through the user's mail program, and does not say so.
  expect(filed(state)).toMatchObject([
    { ref: 'RL-01', title: 'Point A-001', refs: ['A-001'], meta: 'à Moussa · Rozec' },
  ])
  // One entry is from the setup, the other from this letter.
  expect(state.reminded).toEqual(['Rozec', 'Rozec'])
})

// The account decides the road: with one the letter goes through sendMail, without one through
// composeMail.
test.each([
  ['refused by the mailbox', 'sendMail', ACCOUNT, 'Microsoft 365 limite les requêtes'],
  ['refused by the mail client', 'composeMail', null, 'Votre messagerie ne s’est pas ouverte'],
] as const)(
  '%s, it is a proposal again, also when the user has gone to another site',
  async (_, name, account, why) => {
    // The first turn stays on Parc and ends with the letter open again, so the second can send it
    // once more and leave for Gare before the answer comes.
    for (const elsewhere of [false, true]) {
      store.set((state) => void (state.microsoftAccount = account))
      const answer = answerLater(name)
      send()
      if (elsewhere) await store.openSite(gare.id)
      // The roads refuse in different ways: the mailbox fails with an error, while the mail client
      // answers false.
      if (name === 'sendMail') answer.reject(new Error('m365_trop_de_requetes'))
      else answer.resolve(false)
      await settled()
      await store.persistNow()
      const site = main.stored(parc.id)!
      expect(reminderOf(site)).toMatchObject({ status: 'proposed', subject: 'Point A-001', to: 'moussa@rozec.example' })
      // The letter had no result before this attempt, so a refusal leaves none behind.
      expect(reminderOf(site)).not.toHaveProperty('result')
      expect(filed(site)).toEqual([])
      // notSent removes just the last entry of the firm; the reminder from before the test must
      // stay.
      expect(site.reminded).toEqual(['Rozec'])
      expect(site.journal[0]).toMatchObject({
        title: 'Relance non envoyée — Rozec',
        detail: expect.stringContaining(why),
      })
      expect(store.getState().toasts.at(-1)?.detail).toContain(why)
    }
    // Gare was open when the refusal came, and its own journal must not have received Parc's
    // entry.
    expect(store.getState()).toMatchObject({ site: { id: gare.id }, journal: [] })
    await store.openSite(parc.id)
    expect(send()).toBeTruthy()
  },
)

// The first two failures leave open whether the letter went out, so they are told as unconfirmed.
// A plain false means that it was not taken.
test.each([
  [() => Promise.reject(new Error('envoi_incertain:m365_502')), 'Relance non confirmée', /peut-être.*Éléments envoyés/],
  [() => Promise.reject(new Error('bridge_closed')), 'Relance non confirmée', /peut-être parti/],
  [() => false, 'Relance non envoyée', /n’a pas pris/],
])('a sending that is not confirmed is never shown as done (%#)', async (answer, title, detail) => {
  const { toast } = await import('../showNotices.ts')
  main.instead.sendMail = answer
  // Shows the sentence as a toast, since deliver withdraws the notice by this very text when the
  // outcome is known.
  toast('Envoi en cours', send()!, 'ok')
  await expect.poll(() => store.getState().journal[0]?.title).toBe(`${title} — Rozec`)
  expect(store.getState().toasts.at(-1)).toMatchObject({ title, detail: expect.stringMatching(detail) })
  expect(store.getState().toasts.map((notice) => notice.title)).not.toContain('Envoi en cours')
  expect(reminderOf(store.getState())?.status).toBe('proposed')
})

test('what the mailbox answers while the site is being opened again is not lost', async () => {
  const answer = answerLater('sendMail')
  send()
  await store.openSite(gare.id)
  // Not awaited yet, so that the answer arrives while Parc is loading. A result written only to
  // the state from before the load would be lost.
  const opening = store.openSite(parc.id)
  answer.resolve(true)
  await opening
  await settled()
  expect(reminderOf(store.getState())?.result).toBe('Envoyée à Moussa depuis jeanne@morel.example')
})

test('after a crash while sending, it is a proposal again that says where to look', async () => {
  // This answer never comes. Waiting for settled() lets deliver save the site with the letter
  // marked as sent, which is what the restart then finds.
  answerLater('sendMail')
  send()
  await settled()
  // After the restart underWay is empty, so a letter still at "sending" counts as interrupted and
  // is opened again.
  await start()
  await store.openSite(parc.id)
  const state = store.getState()
  expect(reminderOf(state)).toMatchObject({ status: 'proposed', result: expect.stringContaining('Éléments envoyés') })
  expect(filed(state)).toEqual([])
  expect(state.reminded).toEqual(['Rozec'])
})

// With a single stakeholder in the firm, that one is the reader. A blank address, or two in one
// field, gives '' and does not fall back on the address in the draft.
test.each([
  ['moussa@rozec.example', 'moussa@rozec.example'],
  [' ', ''],
  ['a@b.example, c@d.example', ''],
])('a stakeholder with "%s" and a proposal to another address: it goes to "%s"', (email, expected) => {
  const { site, stakeholders } = store.getState()
  const now = { site, stakeholders: [{ ...stakeholders[0]!, email }] }
  expect(store.reminderAddress(now, { company: 'Rozec', toName: 'Moussa', to: 'other@rozec.example' })).toBe(expected)
})

test('a reminder goes to its own recipient, not to the first who writes from the same provider', () => {
  // Both contacts belong to the same firm, so the name has to decide. Paul, at index 1, has
  // boite1; Marc matches nobody, and the empty address of the draft cannot help either.
  const stakeholders = ['Léa', 'Paul'].map((contact, at) =>
    aStakeholder('TCE', { company: 'Orange', contact, email: `boite${at}@orange.example` }),
  )
  const { site } = store.getState()
  const address = (toName: string) =>
    store.reminderAddress({ site, stakeholders }, { company: 'Orange', toName, to: '' })
  expect([address('Paul'), address('Marc')]).toEqual(['boite1@orange.example', ''])
})

test('a letter is shown as it leaves: it greets whoever answers for the firm by now', async () => {
  const { takeAddress, updateStakeholder } = await import('../register/changeStakeholders.ts')
  // Without an address of its own, the firm can take over the writer's: Léa Roux becomes its
  // contact, while the draft still greets Moussa.
  updateStakeholder(store.getState().stakeholders[0]!.id, { email: '' })
  takeAddress('Rozec', { name: 'Léa Roux', address: 'lea@rozec.example', subject: '' })
  const drafted = reminderOf(store.getState()) as Reminder
  const { subject, body } = drafted
  expect(body).toMatch(/^Bonjour Moussa,/)
  const shown = store.textToSend(store.getState(), drafted, body)
  expect(shown).toMatch(/^Bonjour Léa Roux,/)
  // Looking at it is no change.
  store.keepLetter(letter.worksheet, letter.id, { subject, body: shown })
  // toBe compares the object itself: keepLetter must return without writing when the text equals
  // what was shown, or a mere look would mark the letter as edited.
  expect(reminderOf(store.getState())).toBe(drafted)
  const typed = { subject, body: `${shown}\n\nMerci !` }
  // This text differs, so it is kept, along with Léa Roux as the name it greets. Without that
  // name, textToSend could not find the greeting to replace when the contact becomes Paul Roux.
  store.keepLetter(letter.worksheet, letter.id, typed)
  updateStakeholder(store.getState().stakeholders[0]!.id, { contact: 'Paul Roux' })
  store.sendReminder(letter.worksheet, letter.id, typed)
  await settled()
  const [, mail] = main.asked.find(({ name }) => name === 'sendMail')!.args
  expect(mail).toMatchObject({ to: 'lea@rozec.example', body: expect.stringMatching(/^Bonjour Paul Roux,.*Merci !$/s) })
  expect(reminderOf(store.getState())).toMatchObject({ toName: 'Paul Roux' })
})

test('without an address nothing is sent, and the user is told where to fill it in', async () => {
  // With no stakeholder left there is no reader, so the address is '' and sendReminder stops
  // before it changes anything.
  store.set((state) => {
    state.stakeholders = []
    state.worksheets = state.worksheets.map((sheet) => ({
      ...sheet,
      proposals: sheet.proposals.map((proposal) => (proposal.kind === 'reminder' ? { ...proposal, to: '' } : proposal)),
    }))
  })
  expect(send()).toBeNull()
  expect(store.getState().toasts.at(-1)?.title).toBe('Adresse manquante')
  expect(reminderOf(store.getState())?.status).toBe('proposed')
})

test('a letter whose actions have all been closed does not leave', async () => {
  const { closeManually } = await import('../register/changeActions.ts')
  // A-001 is all that the letter asks for. Once it is closed, isOutdated holds and the refusal is
  // returned before a piece is filed.
  closeManually('A-001')
  expect(send()).toBe('Refusé : action_soldee')
  expect(reminderOf(store.getState())).toMatchObject({ status: 'proposed' })
  expect(filed(store.getState())).toEqual([])
})

test('of a letter’s actions, those that have moved since its draft are told', async () => {
  const { addAction, closeManually, postponeManually, updateAction } = await import('../register/changeActions.ts')
  const { movedSinceDrafted } = store
  // These become A-002 to A-004, with a deadline that had already passed when the sheet was
  // written; being late alone is therefore no move.
  for (const description of ['Poser', 'Livrer', 'Vernir'])
    addAction({ description, owner: 'Rozec', deadline: '2026-01-05' })
  const about = { ...reminderOf(store.getState()), refs: ['A-001', 'A-002', 'A-003', 'A-004'] } as Reminder
  const moved = () => movedSinceDrafted(store.getState(), letter.worksheet, about)
  expect(moved()).toEqual([])
  closeManually('A-001')
  postponeManually('A-003', '2099-01-05')
  updateAction('A-004', { owner: 'Morvan' })
  // Dates the sheets back so that the changes above lie after the draft. The deadline of A-002, 5
  // January, is still before the draft's day, 6 January, so it stays out.
  store.set((state) => {
    state.worksheets = state.worksheets.map((sheet) => ({ ...sheet, createdAt: '2026-01-06T08:00:00' }))
  })
  expect(moved()).toEqual(['A-001', 'A-003', 'A-004'])
  // It said that this one falls due that day.
  const dueThen = store.getState().actions.map((action) => ({ ...action, deadline: '2026-01-06' }))
  // The deadline now equals the day of the draft and lies before today, so A-002 has fallen due
  // since: the day of drafting itself counts.
  expect(movedSinceDrafted({ ...store.getState(), actions: dueThen }, letter.worksheet, about)).toContain('A-002')

  // Said at 12:00, four hours after the sheet was written, and not processed yet: the register
  // still has A-002 open, and the list alone tells that it is done.
  const done = { disposition: 'close-action', actionRef: 'A-002', description: 'Fait', owner: 'Rozec' } as const
  store.set((state) => {
    const commitments = [{ ...done, saidAt: '2026-01-06T12:00:00' }]
    state.pieces = [{ ...state.pieces[0]!, id: 'list', commitments }, ...state.pieces]
  })
  expect(moved()).toEqual(['A-001', 'A-002', 'A-003', 'A-004'])

  // What has left the register with its list isn't late any more.
  const unmoved = { ...about, refs: ['A-002'] } as Reminder
  // Removes the list, which was put in front, and the action too, so that only its absence from
  // the register can make it count as moved.
  store.set((state) => {
    state.pieces = state.pieces.slice(1)
    state.actions = state.actions.filter(({ ref }) => ref !== 'A-002')
  })
  expect(movedSinceDrafted(store.getState(), letter.worksheet, unmoved)).toEqual(['A-002'])
})

test.each([
  [{ coordinatorName: 'Jeanne Morel', firmName: 'Cabinet Morel' }, /\.\n\nJeanne Morel\n[^\n]+\nCabinet Morel$/],
  [{}, /chantier\.\n\n[^\n]*OPC[^\n]*$/],
])('a letter drafted under placeholders is signed as the settings stand at sending: %j', (names, signature) => {
  const drafted = reminderOf(store.getState()) as { subject: string; body: string }
  expect(drafted.body).toContain('\n\nL’OPC\n')
  // The names are set after drafting, so a signature that has them was filled in at sending. With
  // no names given, a line with OPC must remain.
  store.set((state) => void (state.settings = { ...state.settings, ...names }))
  store.sendReminder(letter.worksheet, letter.id, drafted)
  // Read without waiting, because the piece is filed within the call itself and not when the
  // mailbox answers.
  expect(filed(store.getState())[0]?.text).toMatch(signature)
})

test('an edited letter stays out of a model’s reach after the next load', async () => {
  store.keepLetter(letter.worksheet, letter.id, DRAFT)
  // Going to Gare and back loads Parc from what was saved, so the mark that the letter was edited
  // has to be stored with it.
  await store.openSite(gare.id)
  await store.openSite(parc.id)
  const { worksheetRewritable } = await import('../worksheets/reviewWorksheet.ts')
  expect(worksheetRewritable(store.getState(), letter.worksheet)).toBe(false)
})

test('that a first letter may have left is still told when the second is refused', async () => {
  // The first failure leaves doubt, the second is a clear refusal. On a refusal notSent puts back
  // the result from before that attempt, which here is the advice from the first.
  for (const failure of ['envoi_incertain:m365_delai', 'm365_trop_de_requetes']) {
    main.instead.sendMail = () => Promise.reject(new Error(failure))
    send()
    await expect.poll(() => reminderOf(store.getState())?.status).toBe('proposed')
    expect(reminderOf(store.getState())?.result).toContain('peut-être parti')
  }
  expect(store.getState().journal[0]?.title).toBe('Relance non envoyée — Rozec')
})

test('a model’s version that comes late does not wipe out the advice that a letter may have left', async () => {
  // The sheet from before the sending, without any advice in it, serves as the base of the version
  // that arrives late.
  const first = store.getState().worksheets.find(({ id }) => id === letter.worksheet)!
  answerLater('sendMail').reject(new Error('envoi_incertain:m365_coupe'))
  send()
  await expect.poll(() => reminderOf(store.getState())?.status).toBe('proposed')
  const { replaceWorksheet } = await import('../worksheets/reviewWorksheet.ts')
  replaceWorksheet(first.id, { ...first, model: 'mistral' })
  expect(reminderOf(store.getState())?.result).toContain('Éléments envoyés')
})

// The last column says whether a later sheet should mention the letter: doubt counts like a
// sending, a refusal does not.
test.each<[string, () => boolean | Promise<boolean>, 'mailbox' | 'mail-client', boolean]>([
  ['is sent', () => true, 'mailbox', true],
  ['is handed over', () => true, 'mail-client', true],
  ['may have left', () => Promise.reject(new Error('envoi_incertain')), 'mailbox', true],
  ['is refused', () => false, 'mailbox', false],
])(
  'a letter that %s is told on the other sheets of that day and of the six days after',
  async (_, answer, road, told) => {
    const { earlierReminder } = await import('./earlierReminder.ts')
    const { ask } = await import('../worksheets/askQuestion.ts')
    main.instead.sendMail = answer
    main.instead.composeMail = answer
    // Without an account the letter takes the other road, where composeMail answers.
    if (road === 'mail-client') store.set((state) => void (state.microsoftAccount = null))
    send()
    await settled()
    // The new sheet drafts a second letter about the same action, which is what the search
    // compares with the first.
    const again = ask('Points', 'scheduled', 'outstanding')!.proposals.find((proposal) => proposal.kind === 'reminder')!
    const state = store.getState()
    // Only `today` is moved, so the same sent letter is looked for from a later day.
    const foundIn = (days: number, about = again) =>
      earlierReminder({ ...state, today: addDaysIso(state.today, days) }, about)?.id
    // The day of sending counts as the first of seven: days 0 and 6 find the letter, day 7 no
    // longer does.
    expect([foundIn(0), foundIn(6)]).toEqual(told ? [letter.id, letter.id] : [undefined, undefined])
    // On the same day a letter about A-002 finds nothing either, as the two have no action in
    // common.
    expect([foundIn(7), foundIn(0, { ...again, refs: ['A-002'] })]).toEqual([undefined, undefined])
  },
)
