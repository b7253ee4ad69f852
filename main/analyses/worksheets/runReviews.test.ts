import { afterEach, beforeEach, describe, expect, test } from 'vitest'
import { reportPiece } from '../../../core/reportsAndMailsInFeed.ts'
import { worksheetText } from '../../../core/worksheets/worksheetAsText.ts'
import { wordingFor } from '../../../core/wording/wording.ts'
import type { WorkflowId, Worksheet, WorksheetContext } from '../../../core/worksheetRecords.ts'
import {
  aCommitment,
  anAction,
  aPiece,
  aReport,
  aSite,
  aStakeholder,
  inDays,
  postponed,
} from '../../../core/worksheets/testSite.ts'
import { compose } from '../../../core/worksheets/composeWorksheet.ts'
import { holdsMark, isChecked } from '../../../core/worksheets/sourceMarks.ts'
import { materialOf, scriptedModel, verdictsOn } from '../../../scenarios/scriptedModel.ts'
import { asAnswer } from './worksheetSchema.ts'
import { type Models, startModels } from '../../models/testing/startModels.ts'
import { type Call, Reply } from '../../models/testing/standInProviders.ts'
import { analysisRequests } from '../analysisRequests.ts'

/**
 * Without its full stop, which the contract's text adds. CLAUSE has its own, so a test that looks
 * for it in a worksheet cuts the last character off.
 */
const PENALTY = 'Une pénalité de 300 euros par jour de retard est due'
const CLAUSE = 'Toute fissure du voile est reprise aux frais de l’entreprise.'
const SHORTFALL = 'Les garde-corps manquent au troisième étage (A-001).'
const CONFIRMATION = 'La dalle du parking est terminée (A-002).'
const EMPTY = { kind: 'empty', text: 'Aucune action n’est en retard.' }
const DELIVERY = 'Les menuiseries seront livrées le 24 juillet.'

let models: Models
let site: WorksheetContext
/**
 * Not reset between tests, so that no contract id comes twice: MA-1, then MA-2, and so on.
 */
let contracts = 0

beforeEach(async () => {
  models = await startModels()
  models.providers.script = scriptedModel
  await models.activate('openai', ['worksheet'])
  const promise = aCommitment({ disposition: 'postpone-deadline', actionRef: 'A-004', deadline: '2026-07-24' })
  const defect = { id: 'd1', description: 'Fissure du voile', location: 'cage C', tradeCode: 'GO' }
  // Of the deadlines set here only that of A-001 has passed, by nine days; A-004 is due in two
  // days and A-003 in twenty. In the contract fifty ordinary sentences stand between the clause
  // and the penalty, so the two are far apart in one text.
  site = aSite({
    stakeholders: [aStakeholder('SER')],
    register: [
      anAction('A-001', { deadline: inDays(-9), stakeholderId: 'i-ser', ...postponed(2) }),
      anAction('A-002', { description: 'Couler la dalle du parking', status: 'closed', closedInReport: 5 }),
      anAction('A-003', { description: 'Mettre à jour le planning', deadline: inDays(20) }),
      anAction('A-004', { description: 'Livrer les menuiseries', deadline: inDays(2) }),
    ],
    reports: [
      aReport(5, {
        summary: 'Les pénalités sont rappelées.',
        decisions: [{ description: 'Teinte du hall à confirmer' }],
        defects: [{ ...defect, severity: 'high', status: 'open' }],
      }),
      aReport(6, { type: 'visit', decisions: [{ description: 'Déplacer le tableau électrique' }] }),
    ],
    pieces: [
      aPiece('NT-01', { title: 'Visite', text: `Visite du matin. ${SHORTFALL}`, refs: ['A-001'] }),
      aPiece('PV-01', { kind: 'pv', text: `Essais du jour. ${CONFIRMATION}`, refs: ['A-002'] }),
      aPiece('PG-01', {
        kind: 'schedule',
        title: 'Menuiseries livrées : menuiseries',
        text: 'Menuiseries (A-004).',
        refs: ['A-004'],
      }),
      aPiece('EM-01', { kind: 'email', text: `Bonjour. ${DELIVERY}`, refs: ['A-004'], commitments: [promise] }),
      // A contract's penalty is remembered, so each test has one of its own.
      aPiece(`MA-${++contracts}`, {
        kind: 'contract',
        text: `${CLAUSE} ${'Une clause ordinaire. '.repeat(50)}${PENALTY}.`,
        refs: ['A-001'],
      }),
    ],
  })
  // The reports also become pieces. This has to wait until the site exists, because each is made
  // with its register. A test that replaces the pieces loses these as well.
  site.pieces.push(...site.reports.map((report) => reportPiece(report, site.register, 'fr')))
})
afterEach(() => models.stop())

/**
 * The flag workflowChosen is set only for a chosen workflow. Without it reviewThread.ts passes no
 * choice on, and the judge may send the question to another workflow. The default context is read
 * at each call, so it is the site of the current test.
 */
async function review(question: string, chosen?: WorkflowId, ctx = site) {
  const draft: Worksheet = {
    ...compose(ctx, question, 'F-001', '09:00:00', chosen),
    ...(chosen && { workflowChosen: true }),
  }
  return { draft, reviewed: await analysisRequests.rewriteWithModel(ctx, question, draft) }
}

/** The first question of each judgment that was asked before the model wrote. */
const judgments = () =>
  models.providers
    .work()
    .filter(({ name }) => name === 'Jugement')
    .map((call) => Object.keys(materialOf(call).questions)[0])

/**
 * Citations are left out here and in gaps, so a text that is found was written into the worksheet
 * and is not just an excerpt beneath it.
 */
const whole = ({ sections, proposals }: Worksheet) => JSON.stringify([sections, proposals])
const gaps = ({ sections }: Worksheet) => JSON.stringify(sections)

/**
 * Calls with questions in their material are the judge's, and the others go to "otherwise". The
 * opinions hold for the judgments before the writing as well as for the check of citations after
 * it; a key that is not named reaches verdictsOn as undefined.
 */
function judging(opinions: Record<string, string | boolean>, otherwise: (call: Call) => unknown = scriptedModel): void {
  models.providers.script = (call) => {
    const { state, questions } = materialOf(call)
    return questions ? verdictsOn(state, questions, (key) => opinions[key]) : otherwise(call)
  }
}

// Only the language of the context changes. The question and the pieces stay French, so the same
// French facts are looked for in both runs.
describe.each(['fr', 'en'] as const)('in %s', (language) => {
  const newAction = '"kind":"create","description":"Déplacer le tableau électrique","tradeCode":"ELEC"'
  test.each<[WorkflowId, string[], string[]]>([
    ['delta', ['carried_0'], [newAction]],
    ['outstanding', ['passage', 'c0'], [PENALTY]],
    ['reminders', ['passage', 'c0'], [PENALTY]],
    ['prepare', ['carried_0', 'd0'], [newAction, 'Teinte du hall à confirmer', CLAUSE.slice(0, -1)]],
    ['compare', [], []],
    [
      'inconsistencies',
      ['carried_0', 'passage', 'c0', 'says_0', 'says_0', 'schedule'],
      [newAction, PENALTY, SHORTFALL, CONFIRMATION, '{"ref":"A-003"}'],
    ],
    ['question', ['c0', 'schedule'], ['{"ref":"A-003"}']],
  ])('"%s" asks %j, and its worksheet says what was judged', async (workflow, asked, found) => {
    const { draft, reviewed } = await review('Quand sont livrées les menuiseries ?', workflow, { ...site, language })
    // The order counts, and so do repeats: "says_0" twice under "inconsistencies" means two
    // separate judgments that both open with that key. "compare" asks for none.
    expect(judgments()).toEqual(asked)
    for (const text of found) {
      // A letter quotes the latest piece by rule; among the gaps it stands only once it is judged.
      const textOf = text === SHORTFALL ? gaps : whole
      // The draft must lack the text, or finding it after the review would not show that the
      // judgment brought it in.
      expect(textOf(draft)).not.toContain(text)
      expect(textOf(reviewed)).toContain(text)
    }
    // A review keeps the identity of its draft; only the content and the model change.
    const { id, createdAt } = draft
    expect(reviewed).toMatchObject({ id, createdAt, workflow, workflowChosen: true, model: 'openai:gpt-6-luna' })
    expect(holdsMark(reviewed)).toBe(false)
    expect(models.providers.faults).toEqual([])
  })
})

test('a typed question goes to the workflow, the piece and the action that the judge names', async () => {
  judging({ workflow: 'reminders' })
  const { draft, reviewed } = await review('Secoue un peu le serrurier')
  expect([draft.workflow, reviewed.workflow]).toEqual(['question', 'reminders'])

  // The judge turns down the first candidate and takes the second, and names A-001. The first
  // section thus moves from PG-01 with A-004 in the draft to EM-01 with A-001 in the review.
  judging({ workflow: 'question', c0: false, c1: true, action: 'A-001' })
  // Relies on review returning the draft before the reviewed worksheet: answers[0] is the draft's
  // first section, answers[1] the reviewed one's.
  const answers = Object.values(await review('Quand sont livrées les menuiseries ?')).map(({ sections }) => sections[0])
  expect(JSON.stringify(answers[0])).toMatch(/PG-01.*A-004/)
  expect(JSON.stringify(answers[1])).toMatch(/EM-01.*A-001/)

  // Forgets the calls of the two reviews above, so that judgments() lists those of the next one
  // alone.
  models.providers.calls.length = 0
  // The question names its action itself, so no judgment opens with a candidate piece.
  await review('Où en sont les menuiseries de A-004 ?')
  expect(judgments()).toEqual(['workflow', 'schedule'])
})

test('a mail that was judged to be about something else goes to no model, not even out of an older draft', async () => {
  const text = 'Le jugement est rendu : la maison revient à Madame.'
  const letter = aPiece('EM-02', { kind: 'email', text })
  const judged = { ...site, pieces: [...site.pieces, { ...letter, aboutSite: 0.02 }] }
  const asked = 'À qui revient la maison ?'
  // Composed while the letter had no aboutSite value, so the draft quotes it. The review then gets
  // the same letter with 0.02.
  const draft = compose({ ...site, pieces: [...site.pieces, letter] }, asked, 'F-001', '09:00:00')
  expect(JSON.stringify(draft)).toContain(text)

  const reviewed = await analysisRequests.rewriteWithModel(judged, asked, draft)
  expect(JSON.stringify(reviewed)).not.toContain(text)
  // The text goes, but the reader is still told that something was left out. repairWorksheet adds
  // this notice when the draft has it and the model's sections do not.
  expect(worksheetText(reviewed)).toContain(wordingFor('fr').sheet.offTopicLeftOut)
  expect(JSON.stringify(models.providers.work())).not.toContain(text)
  // Without any call at all, the check above would pass for nothing.
  expect(models.providers.work().length).toBeGreaterThan(0)
})

// With "delta" chosen, 300 pieces make a draft whose answer would exceed maxTokens, and it is
// refused before the judge is asked. The typed question starts from a draft that fits; the judge's
// "delta" would not fit, so the review falls back on that draft, and its workflow stays
// "question".
test('a draft too long for any answer is not sent, and one that only the judge would make so is reviewed as it was', async () => {
  const pieces = Array.from({ length: 300 }, (_, i) => aPiece(`NT-${i}`, { text: `Le logement ${i} est peint.` }))
  const ctx = { ...site, reports: [], pieces }
  await expect(review('Ce qui a changé', 'delta', ctx)).rejects.toThrow('worksheet_too_long')
  expect(models.providers.work()).toEqual([])
  judging({ workflow: 'delta' })
  expect((await review('Fais-moi le point', undefined, ctx)).reviewed.workflow).toBe('question')
})

test('promises as long as their mails are reviewed by their beginnings, and stay whole', async () => {
  // Each promise has 46 times 44 characters and then its number, 2,025 or so. The twelve differ
  // only in that number at the very end, so a beginning alone cannot tell them apart.
  const long = Array.from({ length: 12 }, (_, i) => `${'Livrer la suite des menuiseries de la cage. '.repeat(46)}${i}`)
  const commitments = long.map((description) => aCommitment({ description }))
  const ctx = { ...site, pieces: [aPiece('NT-01', { commitments })] }
  const { draft, reviewed } = await review('Relances', 'reminders', ctx)
  // The last call checks the citations, so the one before it is the request to write.
  expect(models.providers.work().at(-2)!.text.length).toBeLessThan(30_000)
  const created = ({ proposals }: Worksheet) =>
    proposals.flatMap((one) => (one.kind === 'create' ? one.description : []))
  expect(created(reviewed)).toEqual(long)
  expect(reviewed.sections).toEqual(draft.sections)
})

test('a question about all that is late gets the first version where a model leaves some out', async () => {
  const silent = () => ({
    title: 'Rien',
    sections: [{ title: 'Réponse', blocks: [EMPTY] }],
    citations: [],
    proposals: [],
  })
  // No workflow was chosen, yet the question asks for everything late, so an answer that hides
  // A-001 is refused.
  judging({ workflow: 'question' }, silent)
  await expect(review('Qu’est-ce qui est en retard sur le chantier ?')).rejects.toThrow('worksheet_incomplete')
  // This question is limited to one trade. Though the judge sends it to "outstanding", the draft
  // itself was neither chosen nor scheduled, so the same silent answer is accepted.
  judging({ workflow: 'outstanding' }, silent)
  expect((await review('Qu’est-ce qui est en retard en serrurerie ?')).reviewed.title).toBe('Rien')
})

test.each([true, false])(
  'a risk of penalties adds that the last report says so, if that is judged: %s',
  async (said) => {
    // The sentence must follow the judge's answer both ways: there when it is true, absent when it
    // is false.
    judging({ penalties: said })
    const { reviewed } = await review('Incohérences', 'inconsistencies')
    expect(gaps(reviewed).includes(wordingFor('fr').sheet.inconsistencies.reportAlreadySays)).toBe(said)
  },
)

test('a contract is judged once while its text stays', async () => {
  await review('Relances', 'reminders')
  // Another workflow finds the penalty again without a new judgment, so the list below still holds
  // only the two of the first review.
  expect(whole((await review('Relances', 'outstanding')).reviewed)).toContain(PENALTY)
  expect(judgments()).toEqual(['passage', 'c0'])
  // The contract keeps its id and loses the penalty from its text. It is judged anew, which adds
  // one "c0", and the remembered penalty is no longer used.
  const pieces = site.pieces.map((piece) => (piece.kind === 'contract' ? { ...piece, text: CLAUSE } : piece))
  expect(whole((await review('Relances', 'reminders', { ...site, pieces })).reviewed)).not.toContain(PENALTY)
  expect(judgments()).toEqual(['passage', 'c0', 'c0'])
})

test('the workbook that a long register came from takes no piece’s turn before the judge', async () => {
  const imported = Array.from({ length: 80 }, (_, i) => anAction(`B-${i}`, { status: i % 2 ? 'open' : 'closed' }))
  const refs = imported.map(({ ref }) => ref)
  // The workbook refers to all 80 imported actions and comes first among the pieces. The facts
  // from NT-01 and PV-01 must still reach the judge and appear among the gaps.
  const workbook = aPiece('NT-02', { text: `Registre d’actions — 80 lignes importées : ${refs.join(', ')}.`, refs })
  const ctx = { ...site, register: [...imported, ...site.register], pieces: [workbook, ...site.pieces] }
  const text = gaps((await review('Incohérences', 'inconsistencies', ctx)).reviewed)
  expect([SHORTFALL, CONFIRMATION].map((fact) => text.includes(fact))).toEqual([true, true])
})

test('a judgment that fails costs its own facts alone', async () => {
  // The words matched here occur in the prompt of one judgment, which alone gets a 400. Only
  // CONFIRMATION depends on it, so the other two facts stay.
  models.providers.script = (call) => (call.text.includes('as done, delivered') ? new Reply(400) : scriptedModel(call))
  const text = gaps((await review('Incohérences', 'inconsistencies')).reviewed)
  expect([SHORTFALL, CONFIRMATION, '{"ref":"A-003"}'].map((fact) => text.includes(fact))).toEqual([true, false, true])
})

// The first answer is JSON cut off in the middle, and the second is well formed but has no
// section, for which repairWorksheet returns nothing. An answer that came but cannot be used
// counts as failed; after a 503 the outcome is unknown.
test.each([
  ['worksheet_unrepairable', 'failed', '{"title": "Livr'],
  ['worksheet_unrepairable', 'failed', { title: 'Vide', sections: [], citations: [], proposals: [] }],
  ['model_upstream_503', 'unknown', new Reply(503)],
])('a review fails with %s, and its execution is %s', async (code, outcome, answer) => {
  judging({}, () => answer)
  await expect(review('Compare', 'compare')).rejects.toThrow(code)
  // The array must match in length too, so exactly one execution is recorded. "compare" asks for
  // no judgment before the writing, which leaves the writer's call.
  expect(models.base.listDocs('execution')).toMatchObject([{ value: { outcome } }])
})

describe('citations', () => {
  const CLAIM = 'Les menuiseries seront livrées en juillet'
  // The ids are in lower case while the site has EM-01 and NT-01, and the tests still expect both
  // pieces to be found. Both citations are always given, even if the blocks cite only the first.
  const writing = (...items: Worksheet['sections'][0]['blocks']) =>
    asAnswer({
      title: 'Livraison',
      sections: [{ title: 'Réponse', blocks: items }],
      citations: [
        { n: 1, pieceId: 'em-01', excerpts: ['Bonjour.'] },
        { n: 2, pieceId: 'nt-01', excerpts: [SHORTFALL] },
      ],
      proposals: [],
    })

  test('a passage that says nothing gives way to one that does, and a contradicted claim is marked', async () => {
    const inline = [
      `${CLAIM} : « Bonjour. »`,
      { cite: 1 },
      ' Tout est posé au troisième',
      { cite: 2 },
      ' ',
      { cite: 2 },
    ]
    // Too short a claim to be judged: it gets no pair, and the block must come back unchanged.
    const short = { kind: 'table' as const, columns: ['A'], rows: [[['Trop court', { cite: 2 }]]] }
    // The pairs are numbered in reading order. p0 is the claim that quotes "Bonjour."; p1 and p2
    // are the two citations after the second claim.
    judging({ p0: 'says_nothing', p1: 'contradicts', p2: 'contradicts' }, () => writing({ kind: 'p', inline }, short))
    const { reviewed } = await review('Compare', 'compare')
    const mark = { em: ' [La source dit autre chose — à relire]' }
    // The better passage replaces the old one in the prose as well as in the citation. Each
    // contradicted citation gets its own mark, right behind it.
    expect(reviewed.sections[0]!.blocks).toEqual([
      { kind: 'p', inline: [`${CLAIM} : « ${DELIVERY} »`, ...inline.slice(1, 4), mark, ' ', { cite: 2 }, mark] },
      short,
    ])
    expect(reviewed.citations.map(({ excerpts }) => excerpts)).toEqual([[DELIVERY], [SHORTFALL]])
    const { pairs } = materialOf(models.providers.work()[1]!).state
    // A lone space between two citations is no claim, so the second one is judged against the same
    // words as the first. The claim loses its leading space.
    expect(pairs.slice(1)).toEqual(Array(2).fill({ claim: 'Tout est posé au troisième', excerpt: SHORTFALL }))
  })

  test('a passage that another claim leans on stays, and only sixty claims are judged', async () => {
    const items = Array.from({ length: 61 }, () => [CLAIM, { cite: 1 }])
    // All items share one passage. p0 finds a better one, but others still lean on "Bonjour.", so
    // DELIVERY is added beside it. For p1 there is none. p60 is the 61st claim, beyond the limit
    // of sixty, so its contradiction is never heard and leaves no mark.
    judging({ p0: 'says_nothing', p1: 'says_nothing', k1: 'none', p60: 'contradicts' }, () =>
      writing({ kind: 'list', items }),
    )
    const { reviewed } = await review('Compare', 'compare')
    expect(reviewed.citations[0]!.excerpts).toEqual(['Bonjour.', DELIVERY])
    expect(holdsMark(reviewed)).toBe(false)
  })

  // Sixty claims can all be judged, but of 61 one is left over, and that alone keeps the worksheet
  // from counting as checked. A silent claim does so only if no better passage is found for it.
  test.each<[string, boolean, number, Record<string, string>]>([
    ['all its claims borne out', true, 60, {}],
    ['a better passage for a silent one', true, 1, { p0: 'says_nothing' }],
    ['no better passage', false, 1, { p0: 'says_nothing', k0: 'none' }],
    ['more claims than are judged', false, 61, {}],
  ])('a worksheet with %s counts as checked: %s', async (_, checked, length, opinions) => {
    judging(opinions, () => writing({ kind: 'list', items: Array.from({ length }, () => [CLAIM, { cite: 1 }]) }))
    expect(isChecked((await review('Compare', 'compare')).reviewed)).toBe(checked)
  })

  test('prose without any citation does not', async () => {
    const sections = [{ title: 'Réponse', blocks: [{ kind: 'p' as const, inline: [CLAIM] }] }]
    judging({}, () => asAnswer({ title: 'Livraison', sections, citations: [], proposals: [] }))
    expect(isChecked((await review('Compare', 'compare')).reviewed)).toBe(false)
  })

  test('a judge that fails leaves the worksheet as it was repaired, and unchecked', async () => {
    const answer = writing({ kind: 'p', inline: [CLAIM, { cite: 1 }] })
    // Only the check of citations fails; the writer's answer has already been repaired by then and
    // is kept, without an error for the caller.
    models.providers.script = ({ name }) => (name === 'Citations' ? new Reply(400) : answer)
    const { reviewed } = await review('Compare', 'compare')
    expect(worksheetText(reviewed)).toContain(CLAIM)
    expect(isChecked(reviewed)).toBe(false)
    // Two calls in all: the failed check is not tried again.
    expect(models.providers.work().map(({ name }) => name)).toEqual(['FeuilleDeTravail', 'Citations'])
  })
})
