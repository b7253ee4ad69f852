/*
 * Runs the analysis handlers from end to end against scripted providers, so that prompts, schemas,
 * repair, judge and records are exercised together. Before each test a fresh set of models starts
 * with the default script, and a test then activates a provider with the treatments it needs. Most
 * scenarios replace the script through a helper that answers the extraction and the judge
 * separately. They call the handler and compare what comes back, sometimes also the requests the
 * provider got, the execution records or the journal.
 */
import { readFileSync } from 'node:fs'
import { afterEach, beforeEach, describe, expect, test } from 'vitest'
import type { CommitmentsInput } from '../../bridge/bridgeRecords.ts'
import { secretRefFor } from '../../core/models/treatments.ts'
import { TRADES } from '../../core/register/trades.ts'
import { anAction } from '../../core/worksheets/testSite.ts'
import { materialOf, scriptedModel, verdictsOn } from '../../scenarios/scriptedModel.ts'
import { shutdownWork } from '../app/quitApplication.ts'
import { readRouting } from '../models/allowTreatment.ts'
import { type Models, startModels } from '../models/testing/startModels.ts'
import { Reply } from '../models/testing/standInProviders.ts'
import { analysisRequests } from './analysisRequests.ts'

const { demoWithModel, extractCommitments, extractReport } = analysisRequests

let models: Models
beforeEach(async () => {
  models = await startModels()
  models.providers.script = scriptedModel
})
// shutdownWork is imported and outlives a test, and one test below ends its waits. Cancelling it
// here goes with stopping the models, which are new for each test.
afterEach(() => {
  shutdownWork.cancel()
  models.stop()
})

/**
 * Names of the requests the provider received, in order. A test that expects no request compares
 * this with an empty list.
 */
const asked = () => models.providers.work().map(({ name }) => name)
const outcomes = () => models.base.listDocs<{ outcome: string }>('execution').map(({ value }) => value.outcome)

/** The model answers this, and its judge holds these opinions; what they leave open is fine by it. */
function answers(answer: unknown, opinions: Record<string, string | boolean> | Reply = {}): void {
  // The script runs once per request. Only the one named 'Verification' goes to the judge's side;
  // any other gets the answer unchanged. Opinions given as a Reply are sent raw, which is how
  // tests make the judge fail while the extraction before it still succeeds.
  models.providers.script = (call) => {
    if (call.name !== 'Verification') return answer
    if (opinions instanceof Reply) return opinions
    const { state, questions } = materialOf(call)
    return verdictsOn(state, questions, (key) => opinions[key])
  }
}

/**
 * The text is over 7000 characters, so it has to be cut before a model sees it. A-012 is open with
 * the deadline 2026-07-17, and A-013 is closed, so no promise may end up attached to it. The
 * stakeholder links the contact Paul Petit to his firm, which the tests on owners rely on.
 */
const MAIL: CommitmentsInput = {
  language: 'fr',
  today: '2026-07-15',
  site: { code: 'KPR', name: 'Les Tilleuls', commune: 'Vannes' },
  piece: {
    ref: 'EM-01',
    kind: 'email',
    title: 'Livraison',
    date: '2026-07-14T09:00:00',
    text: `Bonjour. Nous poserons les garde-corps le 24. ${'Merci. '.repeat(1000)}`,
  },
  register: [anAction('A-012', { deadline: '2026-07-17' }), anAction('A-013', { status: 'closed' })],
  stakeholders: [{ company: 'Serrurerie Petit', contact: 'Paul Petit', tradeCode: 'SER' }],
  trades: [...TRADES],
}

const MEETING = {
  language: 'en' as const,
  today: '2026-07-15',
  openRegister: [
    { ref: 'A-012', description: 'Poser les garde-corps' },
    { ref: 'A-014', description: 'Peindre le hall' },
  ],
  transcript: 'Paul Petit : Je poserai les garde-corps le 24 juillet.\nProchaine réunion le 22 juillet.',
}

test.each(['openai', 'mistral', 'anthropic', 'azure', 'openrouter', 'ollama'] as const)(
  '%s takes our schemas, and what it finds comes back',
  async (kind) => {
    // With no second argument here, the commitments, the report and the rehearsal all have to
    // work; the suites below name the treatments they activate.
    await models.activate(kind)
    const postponed = { actionRef: 'A-012', deadline: '2026-07-24' }
    expect(await extractCommitments(MAIL)).toMatchObject([
      { ...postponed, disposition: 'postpone-deadline', verified: 0.97 },
    ])
    const extraction = await extractReport(MEETING)
    expect(extraction).toMatchObject({ actionItems: [postponed], nextMeeting: { date: '2026-07-22' } })
    // The operationId handed back with the report is the key of its execution record.
    expect(models.base.getDoc('execution', extraction.operationId)).toMatchObject({ outcome: 'succeeded' })
    expect((await demoWithModel()).rewritten.model).toMatch(`${kind}:`)
    expect(models.providers.faults).toEqual([])
  },
)

describe('commitments', () => {
  beforeEach(() => models.activate('openai', ['commitment_extraction']))
  const said = { description: 'Poser', owner: 'Paul' }
  // 'Poser' by 'Paul' falls short of the register's own wording for A-012, so only the ref ties
  // this entry to the action. That lets the rows below break the tie.
  const postponing = { ...said, disposition: 'postpone-deadline', actionRef: 'A-012', deadline: '2026-07-24' }
  const plain = { ...said, disposition: 'new-action' }

  // Each row holds what changes in the model's entry, what the judge denies, and what should be
  // left. A postponement without a usable day or an open action falls back to a new action:
  // 2026-02-30 leaves neither deadline nor ref, while A-999 loses the ref but keeps the 24th. A
  // denied statement also loses its deadline and carries the judge's 0.03.
  test.each([
    ['a day with an hour', { deadline: '2026-07-24T10:00' }, {}, postponing],
    ['a day that doesn’t exist', { deadline: '2026-02-30' }, {}, plain],
    ['the day that it has', { deadline: '2026-07-17' }, {}, { ...postponing, deadline: '2026-07-17' }],
    ['an unknown action', { actionRef: 'A-999' }, {}, { ...plain, deadline: '2026-07-24' }],
    ['a closed action', { disposition: 'close-action', actionRef: 'A-013', deadline: null }, {}, plain],
    ['no words', { description: ' ' }, {}, undefined],
    ['no owner', { owner: ' ', tradeCode: 'cvc' }, {}, { ...postponing, owner: 'À affecter', tradeCode: 'CVC' }],
    ['an unknown trade', { tradeCode: 'TCE', citation: ' Oui. ' }, {}, { ...postponing, citation: 'Oui.' }],
    ['nothing that the piece states', {}, { stated_0: false }, { ...plain, verified: 0.03 }],
    ['another action than the piece', {}, { ref_0: false }, { ...plain, deadline: '2026-07-24' }],
    ['another day than the piece', {}, { deadline_0: false }, plain],
  ])('a postponement that names %s', async (_, entry, opinions, expected) => {
    answers({ commitments: [{ ...postponing, ...entry }] }, opinions)
    // The 0.97 comes first in the spread so that a row can override it, as the one with 0.03 does.
    expect(await extractCommitments(MAIL)).toEqual(expected ? [{ verified: 0.97, ...expected }] : [])
  })

  // These are the open action's own words and its contact, so the register recognises A-012
  // whatever ref the model gives.
  const again = { description: 'Poser les garde-corps', owner: 'Paul Petit', verified: 0.97 }
  const done = { disposition: 'close-action', deadline: null }
  // Recognition by wording beats both the ref and the judge: A-999, the closed A-013 and a denied
  // ref_0 all end at A-012. A new action with a day becomes a postponement, and one without a day
  // disappears since it adds nothing. Another firm, Rozec, breaks the match, so its promise stays
  // new.
  test.each<[string, object, Record<string, boolean>, object | undefined]>([
    ['done, of an unknown action', done, {}, { disposition: 'close-action', actionRef: 'A-012' }],
    ['done, of a closed one', { ...done, actionRef: 'A-013' }, {}, { disposition: 'close-action', actionRef: 'A-012' }],
    [
      'done, and a judge thinks of another',
      done,
      { ref_0: false },
      { disposition: 'close-action', actionRef: 'A-012' },
    ],
    ['something new for another day', {}, {}, { ...postponing, ...again }],
    [
      'something new by the firm',
      { owner: 'Serrurerie Petit' },
      {},
      { ...postponing, ...again, owner: 'Serrurerie Petit' },
    ],
    ['something new without a day', { deadline: null }, {}, undefined],
    [
      'something new by another firm',
      { owner: 'Rozec' },
      {},
      { disposition: 'new-action', deadline: '2026-07-24', owner: 'Rozec' },
    ],
  ])('the words of an open action are that one, given as %s', async (_, entry, opinions, expected) => {
    const said = { ...again, disposition: 'new-action', actionRef: 'A-999', deadline: '2026-07-24' }
    answers({ commitments: [{ ...said, ...entry }] }, opinions)
    expect(await extractCommitments(MAIL)).toEqual(expected ? [{ ...again, ...expected }] : [])
  })

  test('the model sees the site’s name, its open actions and the beginning of the piece, and a short piece not at all', async () => {
    // The piece is 41 characters long but 39 once trimmed, which is too short to ask about. The
    // list of requests below therefore holds those of the second call alone.
    expect(await extractCommitments({ ...MAIL, piece: { ...MAIL.piece, text: ` ${'x'.repeat(39)} ` } })).toEqual([])
    await extractCommitments(MAIL)
    expect(asked()).toEqual(['Engagements', 'Verification'])
    const [first, second] = models.providers.work().map(materialOf)
    expect(first.site).toEqual(MAIL.site)
    // The array must match in length too, so a single register entry proves that the closed A-013
    // is withheld. The model and the judge must both see the same cut text.
    const shown = { piece: { date: '2026-07-14', text: { length: 6000 } }, register: [{ ref: 'A-012', trade: 'SER' }] }
    for (const { piece, register } of [first, second.state]) {
      expect({ piece: { ...piece, text: { length: piece.text.length } }, register }).toMatchObject(shown)
    }
  })

  test('a judge that fails leaves the candidates, once each, and only its code in the journal', async () => {
    const others = Array.from({ length: 15 }, (_, i) => ({ ...plain, description: `Tâche ${i}` }))
    const unreadable = new Reply(200, { choices: [{ message: { content: 'Secret du chantier' } }] })
    // Seventeen candidates come in and twelve are kept: both postponements of A-012 and ten tasks.
    // With no verdicts, the second postponement is then dropped as the same move, which leaves
    // eleven, none with a verified value.
    answers({ commitments: [postponing, { ...postponing, deadline: '2026-07-25' }, ...others] }, unreadable)
    expect(await extractCommitments(MAIL)).toEqual([postponing, ...others.slice(0, 10)])
    const journal = readFileSync(models.journal, 'utf8')
    expect(journal).toContain('modèle: judge_invalid_answer:*:not_json')
    expect(journal).not.toContain('Secret')
  })

  // Prose, a wrong member name and an entry without owner or disposition each make the whole
  // answer unusable. The result is null and the execution counts as failed, so the caller can tell
  // it from a piece that holds no promise.
  test.each([['Aucun engagement.'], [{ engagements: [] }], [{ commitments: [{ description: 'Poser' }] }]])(
    'the answer %j is of no use, which is not an empty list',
    async (answer) => {
      answers(answer)
      expect(await extractCommitments(MAIL)).toBeNull()
      expect(outcomes()).toEqual(['failed'])
    },
  )

  test('with a key that this machine cannot read the piece waits', async () => {
    const [id] = Object.keys(readRouting(models.base).connections)
    models.base.putSecret(secretRefFor(id!), null)
    expect(await extractCommitments(MAIL)).toBe('pending')
  })

  test('closing ends the request while the model still thinks', async () => {
    const held = models.providers.hold()
    const answer = extractCommitments(MAIL)
    // The request must have reached the provider before the waits end, otherwise nothing would be
    // in flight to interrupt. The outcome is polled because the record may be settled after the
    // rejection.
    await held.arrived
    shutdownWork.endWaits()
    await expect(answer).rejects.toThrow('app_closing')
    await expect.poll(outcomes).toEqual(['unknown'])
  })
})

test('a list that a model gives as text is read', async () => {
  await models.activate('anthropic')
  answers({ commitments: JSON.stringify([{ description: 'Poser', owner: 'Paul', disposition: 'new-action' }]) })
  expect(await extractCommitments(MAIL)).toMatchObject([{ description: 'Poser' }])
})

describe('a meeting', () => {
  beforeEach(() => models.activate('openai', ['report']))
  // Nearly every entry needs a repair: an extra member, an unknown ref, days that don't exist, an
  // unknown trade and a blank description. 'Peindre le hall' names A-012, although in the register
  // those words belong to A-014.
  const meeting = {
    language: 'fr',
    attendees: [{ name: 'Paul', role: null, mood: 'bon' }],
    decisions: [],
    blockers: [],
    actionItems: [
      {
        description: 'Poser les garde-corps',
        actionRef: 'A-121',
        deadline: 'demain',
        priority: 'urgent',
        trade: 'TCE',
      },
      { description: ' ' },
      { description: 'Peindre le hall', actionRef: 'A-012', deadline: '2026-04-03', trade: 'PEI' },
      { description: 'Finir le hall', actionRef: 'A-014', owner: null, trade: 'PEI' },
    ],
    defects: [
      { description: 'Fissure', location: 'cage C' },
      { description: 'Gaine', trade: 'CVC' },
    ],
    nextMeeting: { date: '2027-02-31', location: null },
  }

  test('is fitted to the register, judged, and in the language that was asked for', async () => {
    answers(meeting, { ref_1: false })
    expect(await extractReport(MEETING)).toEqual({
      language: 'en',
      attendees: [{ name: 'Paul', role: null }],
      decisions: [],
      blockers: [],
      actionItems: [
        { description: 'Poser les garde-corps', actionRef: 'A-012', trade: 'SER' },
        { description: 'Peindre le hall', deadline: '2026-04-03', trade: 'PEI' },
        meeting.actionItems[3],
      ],
      defects: [{ ...meeting.defects[0], trade: 'GO' }, meeting.defects[1]],
      nextMeeting: { location: null },
      operationId: expect.any(String),
    })
    // Numbers follow the items left after the blank one is dropped, with defects counted after the
    // three actions, so trade_3 is the first defect. A question is put only where a ref needs
    // confirming or a ref or trade is lacking; the defect that already has CVC gets none.
    const { questions } = materialOf(models.providers.work()[1]!)
    expect(Object.keys(questions)).toEqual(['attach_0', 'trade_0', 'ref_1', 'ref_2', 'trade_3'])
  })

  test('stays as it was repaired when the judge fails', async () => {
    // An undefined member vanishes from the JSON, so this also covers a missing list, which is
    // repaired to an empty one. Without a judge the unknown A-121 is still removed, but the
    // doubtful A-012 stays.
    answers({ ...meeting, defects: undefined }, new Reply(400))
    const { actionItems, defects } = await extractReport(MEETING)
    expect([actionItems.map(({ actionRef }) => actionRef), defects]).toEqual([[undefined, 'A-012', 'A-014'], []])
  })

  // Unlike commitments, where an unusable answer becomes null, a report that can't be repaired
  // rejects.
  test.each([['Voici le compte-rendu'], [{ ...meeting, language: 'de' }]])('is refused as %j', async (answer) => {
    answers(answer)
    await expect(extractReport(MEETING)).rejects.toThrow(new Error('extraction_unrepairable'))
  })
})

test('a model that is only proposed may rehearse on the invented site, and do nothing else', async () => {
  // The empty list activates no treatment. The rehearsal still runs, the report is refused and the
  // commitments wait; neither refusal reaches the provider, and no execution is recorded.
  await models.activate('openai', [])
  const { draft, rewritten } = await demoWithModel()
  expect(draft).toMatchObject({ ref: 'F-000', createdAt: '2026-07-15T09:00:00', model: 'demo' })
  expect(rewritten).toMatchObject({ title: 'Quand est livrée la cage C ? (relu)', sections: draft.sections })
  await expect(extractReport(MEETING)).rejects.toThrow('traitement_non_active')
  expect(await extractCommitments(MAIL)).toBe('pending')
  expect([asked(), outcomes()]).toEqual([['FeuilleDeTravail'], []])
})
