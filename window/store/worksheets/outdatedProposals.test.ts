/*
 * Checks when a proposal on an older worksheet no longer holds. The first table builds a small
 * site around one mail, one action and one worksheet, changes one fact per case, and takes the
 * refusal code or else the sentence that tells what came in between. The second table looks at
 * closings that came from a list, where the list has the action open again. An empty string means
 * that the proposal still holds.
 */
import { expect, test } from 'vitest'
import type { ActionEntry, Commitment, Piece, Report } from '../../../core/siteRecords.ts'
import type { KnownList } from '../../../core/siteState.ts'
import { aCommitment, anAction, aPiece, aReport } from '../../../core/worksheets/testSite.ts'
import type { ProposalContent, Worksheet, WorksheetProposal } from '../../../core/worksheetRecords.ts'
import { overtakenBy, refusalOf } from './outdatedProposals.ts'

const POSTPONE = { kind: 'postpone', ref: 'A-001', newDeadline: '2026-07-20', reason: '' } as const
const CLOSE = { kind: 'close', ref: 'A-001', reason: '' } as const
/**
 * Has no deadline of its own: `creation` adds the 20th, the day on which the match with an opened
 * action depends.
 */
const CREATE = { kind: 'create', description: 'Livrer le garde-corps', owner: 'Rozec', tradeCode: 'SER' } as const

const DONE = aCommitment({ disposition: 'close-action', actionRef: 'A-001' })

/**
 * The chain from proposal to mail runs through `cites`: number 1 leads to the citation with `n` 1,
 * and that to the piece em-01. `result` is read only from a validated creation, so it does no harm
 * on the others.
 */
function aSheet(day: string, content: ProposalContent, status: WorksheetProposal['status'] = 'proposed'): Worksheet {
  const proposal = { ...content, id: `p-${day}`, status, cites: [1], result: 'A-002 ouverte' } as WorksheetProposal
  const citations = [{ n: 1, pieceId: 'em-01', excerpts: [] }]
  return { id: day, createdAt: `${day}T08:00:00`, citations, proposals: [proposal] } as unknown as Worksheet
}

interface Facts {
  proposal?: ProposalContent
  action?: Partial<ActionEntry>
  reports?: Report[]
  promise?: Partial<Commitment>
  others?: Worksheet[]
}

// On 13 July a mail gave A-001 a day. The worksheet of the 14th proposes it.
function overtaken({ proposal = POSTPONE, action, reports = [], promise, others = [] }: Facts): string {
  const sheet = aSheet('2026-07-14', proposal)
  const said = aCommitment({ disposition: 'postpone-deadline', actionRef: 'A-001', ...promise })
  const pieces = [aPiece('EM-01', { date: '2026-07-13T10:00:00', commitments: [said] })]
  // The register says the 28th while the proposal says the 20th, so by default the postponement is
  // neither refused as unchanged nor overtaken.
  const actions = [anAction('A-001', { deadline: '2026-07-28', ...action })]
  const state = { actions, folderLists: [], pieces, reports, worksheets: [sheet, ...others] }
  // The order matters: a refusal wins, and only a proposal that the register would take is asked
  // what has overtaken it.
  return refusalOf(state, sheet, sheet.proposals[0]!)?.code ?? overtakenBy(state, sheet, sheet.proposals[0]!)
}

/**
 * Only `at` differs between cases. It is held against the worksheet's 08:00 on the 14th: 18:00 on
 * the 13th was known to it, 09:00 on the 14th came after.
 */
const moved = (at: string): Partial<ActionEntry> => ({
  postponements: [{ report: 1, afterReport: true, at, previousDeadline: '2026-07-10', reason: 'sec' }],
})
const inMeeting = { postponements: [{ report: 2, previousDeadline: '2026-07-10' }] }
/**
 * A meeting on the 13th is sent out at 18:00, before the worksheet was made. It counts only
 * because its date isn't before the day of the mail; one on the 12th fails both tests.
 */
const meeting = (date: string) => [aReport(2, { date, diffusedAt: `${date}T18:00:00` })]
const creation = { proposal: { ...CREATE, deadline: '2026-07-20' }, promise: { disposition: 'new-action' } } as const
/**
 * Other words for the same promise as `CREATE`, so that a match has to come from the meaning, not
 * from equal text.
 */
const reworded = 'Obtenir de Rozec la livraison du garde-corps de l’escalier B'

const opened = (entry: Partial<ActionEntry> = {}) => {
  // `entry` comes last, so each case departs from a full match in just the fields that it names.
  return { owner: 'Rozec', deadline: '2026-07-20', description: reworded, ...entry }
}

// For creations the words decide how strict the rest is. The same words, still open, are refused
// even for the 28th; once closed, they count only for the same day. Other words need an open
// action of the same firm and the very same day: the 20th matches, the 21st doesn't.
test.each<[string, Facts, string]>([
  ['nothing', {}, ''],
  ['a day that was set before the worksheet', { action: moved('2026-07-13T18:00:00') }, ''],
  ['a day that was set since', { action: moved('2026-07-14T09:00:00') }, 'A-001 est passée au 28/07/2026 (sec)'],
  ['the same day, set since', { action: { ...moved('2026-07-14T09:00:00'), deadline: '2026-07-20' } }, 'echeance'],
  ['a closing', { action: { status: 'closed' } }, 'action_soldee'],
  ['an earlier meeting', { action: inMeeting, reports: meeting('2026-07-12') }, ''],
  ['a meeting of the mail’s own day', { action: inMeeting, reports: meeting('2026-07-13') }, 'CR n°2 a donné le 28/07'],
  ['a meeting that kept the day', { action: { dayNamedInReport: 2 }, reports: meeting('2026-07-15') }, 'CR n°2'],
  [
    'a meeting after it was said to be done',
    { proposal: CLOSE, promise: { disposition: 'close-action' }, action: inMeeting, reports: meeting('2026-07-14') },
    'CR n°2 a donné le 28/07/2026 à A-001',
  ],
  [
    'what another worksheet opened in other words',
    { ...creation, others: [aSheet('2026-07-15', { ...creation.proposal, description: reworded }, 'validated')] },
    'A-002 ouverte',
  ],
  [
    'what another worksheet proposes in other words',
    { ...creation, others: [aSheet('2026-07-15', { ...creation.proposal, description: reworded })] },
    '',
  ],
  ['what a meeting opened in other words', { ...creation, action: opened() }, 'A-001 ouverte — échéance 20/07'],
  ['what it opened for another day', { ...creation, action: opened({ deadline: '2026-07-21' }) }, ''],
  [
    'what is open in the same words, for whichever day',
    { ...creation, action: opened({ description: CREATE.description, deadline: '2026-07-28' }) },
    'action_existante',
  ],
  [
    'what was closed in the same words, for another day',
    { ...creation, action: opened({ description: CREATE.description, deadline: '2026-07-28', status: 'closed' }) },
    '',
  ],
  ['what it opened for another firm', { ...creation, action: opened({ owner: 'Le Goff' }) }, ''],
  [
    'another thing of that firm and day',
    { ...creation, action: opened({ description: 'Poser la porte coupe-feu' }) },
    '',
  ],
])('a proposal is overtaken by %s', (_, facts, by) => {
  // The mail promises in the words of `CREATE`, so a reworded sheet differs from both the promise
  // and the proposal.
  const promise = { ...facts.promise, ...(facts.proposal?.kind === 'create' && { description: CREATE.description }) }
  // An empty `by` is compared as it is, since a match on containing an empty string would accept
  // every sentence.
  expect(overtaken({ ...facts, promise })).toEqual(by && expect.stringContaining(by))
})

// One piece in a list's form that still calls the action done is enough to keep the closing, even
// a copy that isn't cited. So is a cited piece that isn't a list, as in the last case, where the
// text is replaced.
test.each<[string, Partial<Piece>[], string]>([
  ['has it open again', [{}], 'Selon Suivi.xlsx, A-001 est de nouveau à faire.'],
  ['still calls it done', [{ commitments: [DONE] }], ''],
  ['has it open, while its copy still calls it done', [{}, { id: 'copy', commitments: [DONE] }], ''],
  ['has it open, while a mail had called it done', [{ text: 'La porte est posée.' }], ''],
])('a closing is overtaken where the list %s', (_, pieces, by) => {
  const sheet = aSheet('2026-07-14', CLOSE)
  const line = { action: 'A-001', status: 'open' }
  // The list counts only while `isIn` is true and one of its standing lines has A-001 open.
  const list = { isIn: true, files: [{ path: '/Parc/Suivi.xlsx' }], lines: [line] } as unknown as KnownList
  const state = {
    actions: [anAction('A-001')],
    folderLists: [list],
    pieces: pieces.map((piece) => aPiece('EM-01', { text: 'Registre d’actions — 1 ligne reprise.', ...piece })),
    reports: [],
    worksheets: [sheet],
  }
  expect(overtakenBy(state, sheet, sheet.proposals[0]!)).toBe(by)
})
