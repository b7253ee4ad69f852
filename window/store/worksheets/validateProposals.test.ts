/*
 * Follows proposals from a worksheet to what the user's answer changes: the register, the cited
 * mail, the journal and what the next worksheet proposes. Tests either put hand-made proposals on
 * a worksheet with `propose`, or open the demonstration with chosen promises and let `ask` find
 * them. They then validate or ignore by worksheet id and proposal id, and often ask again, because
 * a promise counts as answered once it is no longer proposed. Expected texts and numbers such as
 * A-128 rest on the demonstration's data.
 */
import { expect, test } from 'vitest'
import { beginWithDemo, openDemo } from '../../testing/openSites.ts'
import type { Commitment } from '../../../core/siteRecords.ts'
import type { Worksheet, WorksheetProposal } from '../../../core/worksheetRecords.ts'
import { addCommitments } from '../pieces/keepCommitments.ts'
import { mailsToSort } from '../mail/mailsToSort.ts'
import { addAction, closeManually } from '../register/changeActions.ts'
import { getState, set } from '../state.ts'
import { recallAnswers } from '../older/forgottenAnswers.ts'
import { archiveWorksheet, ask } from './askQuestion.ts'
import { ignoreProposal, validateProposal } from './validateProposals.ts'

beginWithDemo()

/**
 * These three look into the current state at each call, so a test sees what its last write left
 * and not an older object.
 */
const action = (ref: string) => getState().actions.find((entry) => entry.ref === ref)!
const piece = (id: string) => getState().pieces.find((entry) => entry.id === id)!
const sheet = (id: string) => getState().worksheets.find((entry) => entry.id === id)!

/** A worksheet with the proposals that a test is about; each cites the mail em-kpr-2. */
function propose(...contents: Record<string, unknown>[]): Worksheet {
  // `cites` holds citation numbers, not piece ids: 1 leads through `citations` to em-kpr-2.
  // Proposals are named by position, p0, p1 and so on, and a test's content comes last, so it can
  // override any of the defaults.
  const worksheet: Worksheet = {
    ...ask('Quels points traînent ?')!,
    citations: [{ n: 1, pieceId: 'em-kpr-2', excerpts: [] }],
    proposals: contents.map((content, index) => {
      return { cites: [1], status: 'proposed', id: `p${index}`, ...content } as unknown as WorksheetProposal
    }),
  }
  set((state) => void (state.worksheets = [worksheet]))
  return worksheet
}

test('a validated proposal changes the register, and its source is dealt with', () => {
  set((state) => {
    state.pieces = state.pieces.map((entry) => ({ ...entry, meta: entry.meta.replace('à trier', 'to sort') }))
  })
  const { id } = propose({ kind: 'postpone', ref: 'A-124', newDeadline: '2026-07-24', reason: 'engagement écrit' })
  // Makes sure that the replacement above has hit. Otherwise the later check that "to sort" is
  // gone would pass for nothing.
  expect(piece('em-kpr-2').meta).toMatch(/ · to sort$/)
  expect(validateProposal(id, 'p0')).toBe('A-124 reportée au 24/07/2026 — reportée ×1')
  // A proposal is answered once: the second call returns null, and A-124 keeps its single
  // postponement.
  expect(validateProposal(id, 'p0')).toBeNull()
  expect(action('A-124')).toMatchObject({ deadline: '2026-07-24', postponements: [{ saidAt: '2026-07-13' }] })
  expect(piece('em-kpr-2')).toMatchObject({ commitmentsProcessed: true, meta: expect.not.stringContaining('to sort') })
  expect(getState().emails.find((email) => email.id === 'em-kpr-2')?.status).toBe('integrated')
  expect(getState().journal[0]).toMatchObject({ kind: 'validation', detail: 'F-001 — validée par Hélène Kerdraon' })
})

const SUPPLY = 'Refaire l’alimentation provisoire de la cage C, qui disjoncte à répétition'

test.each([
  ['postpone a closed action', { kind: 'postpone', ref: 'A-121', newDeadline: '2026-07-24' }, 'action_soldee'],
  ['close it once more', { kind: 'close', ref: 'A-121' }, 'action_soldee'],
  ['close an unknown one', { kind: 'close', ref: 'A-999' }, 'action_unknown'],
  [
    'open an action that it holds',
    { kind: 'create', description: SUPPLY, tradeCode: 'ELEC', owner: 'Rémi Bodénan', deadline: '2026-07-14' },
    'action_existante',
  ],
  ['keep a deadline', { kind: 'postpone', ref: 'A-124', newDeadline: '2026-07-17' }, 'echeance_inchangee'],
])('the register refuses to %s, and the proposal stays open', (_, content, reason) => {
  // The first two rows need A-121 closed. It happens before `before` is taken, so it doesn't count
  // as a change.
  closeManually('A-121')
  const { id } = propose(content)
  const before = getState()
  expect(validateProposal(id, 'p0')).toBe(`Refusé : ${reason}`)
  // The very same object, not merely an equal one: a refusal must not write to the state at all.
  expect(getState()).toBe(before)
})

test('creating, filing as a note and ignoring; then the worksheet itself is filed, once', () => {
  const { id } = propose(
    { kind: 'create', description: 'Poser', tradeCode: 'GO', owner: 'Rozec', deadline: '2026-07-24', emailId: 'x' },
    { kind: 'archive', title: 'Points', text: '' },
    { kind: 'close', ref: 'A-124', reason: '' },
  )
  expect(validateProposal(id, 'p0')).toBe('A-128 ouverte — échéance 24/07')
  // The `emailId` of the proposal makes the new action one that came from a mail.
  expect(action('A-128')).toMatchObject({ source: 'email', openedInReport: 18 })
  expect(validateProposal(id, 'p1')).toBe('NT-10 classée au dossier')
  expect(piece('pc-kpr-nt-10-f-001')).toMatchObject({ title: 'Points', refs: ['A-124'] })
  ignoreProposal(id, 'p2')
  expect(sheet(id).proposals[2]).toMatchObject({ status: 'ignored', result: 'Ignorée' })
  expect(archiveWorksheet(id)).toBe('FT-01 classée au dossier')
  // Filing twice would put a second copy in the dossier, so the second call does nothing and
  // returns null.
  expect(archiveWorksheet(id)).toBeNull()
})

test('what a real site’s mail promises without a date is opened once, whichever day’s worksheet is validated', () => {
  const commitments = [{ description: 'Trier la benne', owner: 'Rozec', disposition: 'new-action' } as const]
  openDemo({ emails: [], pieces: [{ ...piece('em-kpr-2'), commitments }] })
  const monday = ask('Quels points traînent ?')!
  // The promise has no date of its own, and the action opened from the second worksheet falls due
  // on this day, 16/07. Both worksheets are made before either is validated, so each still holds a
  // proposal for the same promise.
  set((state) => void (state.today = '2026-07-16'))
  const tuesday = ask('Quels points traînent ?')!
  // The later worksheet is validated first. The earlier one's proposal then meets the action A-128
  // and is refused.
  const [first, second] = [tuesday, monday].map(({ id, proposals }) => validateProposal(id, proposals[0]!.id))
  expect([first, second]).toEqual(['A-128 ouverte — échéance 16/07', 'Refusé : action_existante'])
})

test.each([
  [validateProposal, '2026-07-24'],
  [ignoreProposal, '2026-07-20'],
])('a promise whose action was opened since is asked about once, as its new day', (answer, day) => {
  const said = { description: 'Trier la benne', owner: 'Rozec', disposition: 'new-action' } as const
  const commitments = [{ ...said, deadline: '2026-07-24' }]
  openDemo({ emails: [], pieces: [{ ...piece('em-kpr-2'), commitments }] })
  // The register holds the promised action with 20 July, while the mail says 24 July. Only the day
  // differs, so a postponement is proposed instead of a second action.
  addAction({ ...said, deadline: '2026-07-20' })
  const { id, proposals } = ask('Qu’est-ce qui a changé ?')!
  expect(proposals).toMatchObject([{ kind: 'postpone', ref: 'A-128', newDeadline: '2026-07-24' }])
  answer(id, proposals[0]!.id)
  expect(action('A-128').deadline).toBe(day)
  // Yes and no both settle the question. They differ only in the day that A-128 ends up with.
  expect(ask('Qu’est-ce qui a changé ?')!.proposals).toEqual([])
})

test('a day that was corrected since the worksheet was made is proposed on the next one', () => {
  const said = { description: 'Trier la benne', owner: 'Rozec', disposition: 'new-action' } as const
  const holds = (deadline: string, saidAt: string) => ({
    ...piece('em-kpr-2'),
    commitments: [{ ...said, deadline, saidAt }],
  })
  openDemo({ emails: [], pieces: [holds('2026-07-24', '2026-07-14')] })
  const { id, proposals } = ask('Qu’est-ce qui a changé ?')!
  // The mail now says 17 July, while the open worksheet still proposes 24 July. The year 2099 puts
  // the correction after the moment at which the worksheet was made, so validating that worksheet
  // can't have answered it.
  set((state) => void (state.pieces = [holds('2026-07-17', '2099-01-01')]))
  validateProposal(id, proposals[0]!.id)
  expect(ask('Qu’est-ce qui a changé ?')!.proposals).toMatchObject([
    { kind: 'postpone', ref: 'A-128', newDeadline: '2026-07-17' },
  ])
})

test('commitments that are found after a piece was dealt with are proposed, and the earlier ones not again', () => {
  openDemo({ emails: [], pieces: [piece('em-kpr-2')] })
  const proposed = () => ask('Qu’est-ce qui a changé ?')!
  const { id, proposals } = proposed()
  validateProposal(id, proposals[0]!.id)
  addCommitments('em-kpr-2', [{ description: 'Trier la benne', owner: 'Rozec', disposition: 'new-action' }])
  // Matching an array also compares its length, so this proves that nothing else is proposed, the
  // mail's earlier commitments included.
  expect(proposed().proposals).toMatchObject([{ kind: 'create', description: 'Trier la benne' }])
})

/**
 * Three of these lead to a proposal, in this order: a postponement and two new actions. The tests
 * below count on that order when they answer by index.
 */
const PROMISES: Commitment[] = [
  { disposition: 'postpone-deadline', actionRef: 'A-124', deadline: '2026-07-24', description: 'Livrer', owner: 'Léa' },
  { disposition: 'new-action', description: 'Bâcher les baies du deuxième étage', owner: 'Léa' },
  { disposition: 'new-action', description: 'Évacuer les gravats du parking', owner: 'Léa' },
  // Nothing can be proposed for an action that the register doesn't hold.
  { disposition: 'close-action', actionRef: 'A-999', description: 'Fait', owner: 'Léa' },
]

function openWithPromises(): void {
  const mail = { ...piece('em-kpr-2'), commitments: PROMISES, commitmentsProcessed: false }
  openDemo({ emails: [], pieces: [mail] })
}

/**
 * Each call asks anew and thus adds a worksheet at the front of the list, which is where the tests
 * then find its id.
 */
const promisesProposed = () => ask('Quels points traînent ?')!.proposals.filter(({ kind }) => kind !== 'reminder')

// An answer belongs to the proposal at the same index; "leave" and a missing answer do nothing. In
// the second row the postponement is left and the first new action opened, so the postponement and
// the other new action still wait.
test.each([
  // answers to the three proposals, what the next worksheet proposes
  [['validate'], ['create', 'create']],
  [
    ['leave', 'validate'],
    ['postpone', 'create'],
  ],
  [['ignore'], ['create', 'create']],
  [['ignore', 'validate'], ['create']],
  [['validate', 'validate', 'ignore'], []],
  [['validate', 'validate', 'validate'], []],
])('of a mail’s promises, after %j, %j still wait', (answers, waiting) => {
  openWithPromises()
  const proposals = promisesProposed()
  const { id } = getState().worksheets[0]!
  for (const [i, answer] of answers.entries()) {
    if (answer === 'validate') validateProposal(id, proposals[i]!.id)
    if (answer === 'ignore') ignoreProposal(id, proposals[i]!.id)
  }
  expect(promisesProposed().map(({ kind }) => kind)).toEqual(waiting)
  // Mails are counted, not promises: two that wait still give 1. After three answers the count is
  // 0, although the promise about A-999 never got one.
  expect(mailsToSort({ ...getState(), mode: 'real' })).toBe(waiting.length > 0 ? 1 : 0)
})

test('a "no" that an earlier version forgot is told by its worksheet, for what had been promised by then', () => {
  openWithPromises()
  const [postpone] = promisesProposed()
  ignoreProposal(getState().worksheets[0]!.id, postpone!.id)
  // `PROMISES` carries no `processed` marks, so putting it back wipes the one that ignoring had
  // set. The worksheet with the ignored proposal stays, and `recallAnswers` has that to go by.
  const forgetful = { ...getState(), pieces: [{ ...piece('em-kpr-2'), commitments: PROMISES }] }
  // Here the mail is dated after the worksheet, so the "no" can't have been about its promises,
  // and none may be marked.
  const laterOn = { ...forgetful, pieces: [{ ...forgetful.pieces[0]!, date: '2099-01-01T08:00:00' }] }
  for (const state of [forgetful, laterOn]) recallAnswers(state)
  expect(forgetful.pieces[0]!.commitments!.map(({ processed }) => processed)).toEqual([
    true,
    undefined,
    undefined,
    undefined,
  ])
  expect(laterOn.pieces[0]!.commitments).toEqual(PROMISES)
})

// Apart from "Faire", the words of the first description all occur in the promise about the
// rubble, which is enough for the share of 0.6 that `REWORDED` asks. The second shares no word
// with either new action, so both go on waiting although the proposal cites their mail.
test.each([
  ['Faire évacuer les gravats', [PROMISES[1]]],
  ['Commander une grue', [PROMISES[1], PROMISES[2]]],
])('a model’s "%s" answers only the promise that it rewords', (description, waiting) => {
  openWithPromises()
  const { id } = propose({ kind: 'create', description, tradeCode: 'GO', owner: 'Léa', deadline: '2026-07-24' })
  validateProposal(id, 'p0')
  // The postponement is unanswered in both rows and comes first, so it is cut off before the new
  // actions are compared.
  expect(promisesProposed().slice(1)).toMatchObject(waiting.map((promise) => ({ description: promise!.description })))
})
