/*
 * Checks the worksheet builders as plain functions, with the dossier's own data and no store or
 * rendering. Each case changes one thing in an untouched context and compares the proposals that
 * remain, written as the end of their id and their kind. This shows that work already done is not
 * proposed again, and that citations quote their pieces word for word.
 */
import { expect, test } from 'vitest'
import { DOSSIER } from '../../../core/demo/demoDossier.ts'
import { inlineText } from '../../../core/worksheets/worksheetAsText.ts'
import type { ActionEntry } from '../../../core/siteRecords.ts'
import type { Worksheet } from '../../../core/worksheetRecords.ts'
import { OCR_SAMPLES } from './ocrSamples.ts'
import { agentWorksheet, type DemoBuilderContext, ocrWorksheet } from './sceneWorksheets.ts'

const untouched: DemoBuilderContext = {
  siteId: 'kpr',
  today: DOSSIER.today,
  actions: DOSSIER.actions,
  worksheetCount: 0,
  reminded: new Set(),
}
/**
 * Returns just the `actions` part of a context, to be spread over `untouched`. The shared dossier
 * is copied, not changed, and an unknown reference would change nothing.
 */
const withAction = (ref: string, change: Partial<ActionEntry>) => ({
  actions: DOSSIER.actions.map((action) => (action.ref === ref ? { ...action, ...change } : action)),
})
const proposed = ({ proposals }: Worksheet) => proposals.map(({ id, kind }) => `${id.slice(-2)} ${kind}`).join(', ')
/**
 * The text of the list items in one section. Other kinds of block are left out, and a section that
 * does not exist gives undefined.
 */
const lines = ({ sections }: Worksheet, i: number) =>
  sections[i]?.blocks.flatMap((block) => (block.kind === 'list' ? block.items.map((item) => inlineText(item)) : []))

test('the agent’s agenda cites eleven pieces, each passage as it stands there', () => {
  // The reference is one more than the count: nine worksheets already there make this one F-010.
  const worksheet = agentWorksheet({ ...untouched, worksheetCount: 9 })
  expect(worksheet).toMatchObject({ ref: 'F-010', title: 'Ordre du jour n°19 et relances' })
  expect(worksheet.citations.map(({ n }) => n)).toEqual([1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11])
  // These are citation numbers of the same worksheet, not positions in its list.
  expect(worksheet.proposals[1]?.cites).toEqual([11, 3])
  expect(worksheet.proposals.at(-1)).toMatchObject({ title: 'Ordre du jour — réunion de chantier n°19' })
  for (const { pieceId, excerpts } of worksheet.citations) {
    for (const excerpt of excerpts) expect(DOSSIER.pieces.find(({ id }) => id === pieceId)?.text).toContain(excerpt)
  }
  expect(lines(worksheet, 3)?.[2]).toMatch(/attendu : « .*j’attends vos deux variantes chiffrées/)
  expect(agentWorksheet(untouched).citations).toHaveLength(11)
})

const REST = 'p2 postpone, p3 postpone, p4 create, p5 create, p6 archive'
/**
 * Taken from the email itself, so the action made with it below carries exactly the wording that
 * the agent would propose.
 */
const COMPARISON = DOSSIER.emails[2]!.commitments[0]!.description

// Reminders are numbered apart from the rest, so dropping one leaves p1 to p6 as they are.
// Dropping another proposal moves the later ones up: once A-118 is closed, the postponements
// become p1 and p2.
test.each([
  ['nothing', {}, `r1 reminder, r2 reminder, p1 close, ${REST}`],
  ['one reminder', { reminded: new Set(['Rozec Construction']) }, `r1 reminder, p1 close, ${REST}`],
  ['both reminders', { reminded: new Set(['Rozec Construction', 'Étanchéité du Ninian']) }, `p1 close, ${REST}`],
  [
    'closing A-118',
    withAction('A-118', { status: 'closed' }),
    'r1 reminder, r2 reminder, p1 postpone, p2 postpone, p3 create, p4 create, p5 archive',
  ],
  [
    'postponing A-124',
    withAction('A-124', { deadline: '2026-07-24' }),
    'r1 reminder, r2 reminder, p1 close, p2 postpone, p3 create, p4 create, p5 archive',
  ],
  [
    'opening the comparison',
    withAction('A-127', { description: COMPARISON }),
    'r1 reminder, r2 reminder, p1 close, p2 postpone, p3 postpone, p4 create, p5 archive',
  ],
])('after %s, the agent proposes what is left', (_, done, left) => {
  expect(proposed(agentWorksheet({ ...untouched, ...done }))).toBe(left)
})

/**
 * The sample serves both as the piece and as what was read from it, so no store has to file it
 * first.
 */
const read = (id: 'note' | 'slip', done: Partial<DemoBuilderContext> = {}) =>
  ocrWorksheet({ ...untouched, ...done }, OCR_SAMPLES[id], OCR_SAMPLES[id])

test('the notebook’s page opens two actions and shows the two that it concerns', () => {
  const worksheet = read('note')
  // The nine confidences add up to 8.49, a mean of 0.943.
  expect(worksheet.subtitle).toBe('9 lignes lues · confiance moyenne 94 %')
  expect(proposed(worksheet)).toBe('p1 create, p2 create')
  // A-098 comes first although the sample lists A-121 before it.
  expect(lines(worksheet, 2)).toEqual([
    expect.stringMatching(/^A-098 — .* · Gaël Salaün · échéance 17\/07, dans 2 j$/),
    expect.stringMatching(/^A-121 — .* · échéance 14\/07, en retard de 1 j$/),
  ])
})

// Unlike the agent's, the slip's proposals keep their numbers: the new action stays p2 when the
// postponement has nothing left to do.
test.each([
  ['as it was', {}, 'p1 postpone, p2 create'],
  ['already postponed', withAction('A-124', { deadline: '2026-07-24' }), 'p2 create'],
  ['closed', withAction('A-124', { status: 'closed' }), 'p2 create'],
  ['gone', { actions: [] }, 'p2 create'],
])('the slip with A-124 %s', (_, done, left) => {
  const worksheet = read('slip', done)
  // The nine confidences add up to 8.56, a mean of 0.951.
  expect(worksheet.subtitle).toBe('9 lignes lues · confiance moyenne 95 %')
  expect(proposed(worksheet)).toBe(left)
  // What was read stays on the worksheet even when less is proposed, so the two lines remain in
  // all four cases.
  expect(lines(worksheet, 1)).toHaveLength(2)
})
