/*
 * Runs model answers through repairWorksheet and looks at what is left of them: blocks, citations,
 * proposals and letters are cut down or completed from the site's records and the rules' own text,
 * or the whole answer is refused with undefined. The later tests turn to hidesLateActions, which
 * holds a review or agenda against its draft, and to asksForAllLate, which tells whether a
 * question wants all that is late. Site, draft and letter are shared, and tests vary them by
 * spreading over a copy, so a change to the register shifts what many rows expect.
 */
import { expect, test } from 'vitest'
import type { Worksheet, WorksheetContext } from '../../../core/worksheetRecords.ts'
import { aCommitment, anAction, aPiece, aSite, aStakeholder, inDays, TODAY } from '../../../core/worksheets/testSite.ts'
import { compose } from '../../../core/worksheets/composeWorksheet.ts'
import { repairWorksheet } from './repairWorksheet.ts'
import { hidesLateActions } from './hiddenLateActions.ts'
import { asksForAllLate } from './questionScope.ts'

const DELIVERY = 'Les menuiseries de la cage C seront livrées le 24 juillet.'
const mail = aPiece('EM-01', { text: `Bonjour. ${DELIVERY} La pose suit dans la semaine. L’accès reste libre.` })
/**
 * A-001, A-004 and A-005 are late, one for each firm. A-002 is closed and A-003 has no day, which
 * the dropped proposals further down rely on. Two of the firms have no address, so letters to them
 * can't be told apart by where they go.
 */
const site = aSite({
  pieces: [mail, aPiece('NT-01', { text: 'La grue est démontée.' })],
  register: [
    anAction('A-001', { deadline: inDays(-9), stakeholderId: 'i-ser' }),
    anAction('A-002', { status: 'closed' }),
    anAction('A-003', { description: 'Peindre le hall', stakeholderId: 'i-ser' }),
    anAction('A-004', { description: 'Couler la dalle', deadline: inDays(-9), stakeholderId: 'i-go' }),
    anAction('A-005', { description: 'Tirer les câbles', deadline: inDays(-9), stakeholderId: 'i-elec' }),
  ],
  stakeholders: [aStakeholder('GO', { email: '' }), aStakeholder('ELEC', { email: '' }), aStakeholder('SER')],
})
/**
 * The workflow is given, not read from the question, so this draft holds reminders although its
 * question is about a delivery.
 */
const draft = compose(site, 'Quand sont livrées les menuiseries ?', 'F-001', '09:00:00', 'reminders')
/**
 * It follows a citation that gave an invented passage, and takes the place of one that has no
 * piece.
 */
const MARK = { em: ' [Source non vérifiée — à relire]' }

const saying = (...inline: object[]) => [{ title: 'Réponse', blocks: [{ kind: 'p', inline }] }]

/**
 * What a test gives replaces the default of the same name, so each test states just the part that
 * it is about. The blanks around the title are there to be trimmed.
 */
function repaired(answer: object, ctx: WorksheetContext = site): Worksheet | undefined {
  const whole = { title: ' Livraison ', sections: saying({ t: 'Oui.' }), citations: [], proposals: [], ...answer }
  return repairWorksheet(whole, ctx, draft, 'openai:m')
}

const runsOf = (worksheet?: Worksheet) => (worksheet?.sections[0]?.blocks[0] as { inline: unknown[] }).inline

test('citations are one for each piece, and what has no source is marked', () => {
  // No piece is called em-99, so nt-01 is numbered 1 and em-01 becomes 2, although the text cites
  // em-01 first. Of the two that claim number 4, the first wins. Those with 0 and 7 name the same
  // piece and are merged: the sentence given twice is kept once, and the one about three months,
  // which the mail doesn't contain, is dropped.
  const worksheet = repaired({
    citations: [
      { n: 9, pieceId: 'em-99', excerpts: [DELIVERY] },
      { n: 4, pieceId: 'nt-01', excerpts: [] },
      { n: 4, pieceId: 'em-01', excerpts: [] },
      { n: 0, pieceId: 'em-01', excerpts: [DELIVERY, DELIVERY] },
      { n: 7, pieceId: 'em-01', excerpts: ['Le retard est de trois mois.', 'La pose suit'] },
    ],
    sections: saying({ t: 'Livré', cite: 0 }, { cite: 7 }, { cite: 4, ref: 'A-001' }, { cite: 9 }, { cite: 12 }),
  })
  // Cite 7 becomes 2 and is marked, since one of its passages was invented; cite 0, of the same
  // piece, isn't. Cite 4 gave no passage at all, so one is taken from the piece without a mark.
  // For 9 and 12 the mark is all that remains.
  expect(runsOf(worksheet)).toEqual(['Livré', { cite: 2 }, { cite: 2 }, MARK, { cite: 1 }, MARK, MARK])
  expect(worksheet).toMatchObject({ id: draft.id, title: 'Livraison', subtitle: draft.subtitle, model: 'openai:m' })
  expect(worksheet?.readPieces).toEqual(expect.arrayContaining(['em-01', 'nt-01']))
  expect(worksheet?.citations).toEqual([
    { n: 1, pieceId: 'nt-01', excerpts: ['La grue est démontée.'] },
    { n: 2, pieceId: 'em-01', excerpts: [DELIVERY, 'La pose suit'] },
  ])
})

test('an answer goes on telling of the mails that its draft left out', () => {
  const asked = 'Combien coûte la piscine ?'
  const offTopic = [aPiece('EM-02', { kind: 'email', text: 'La piscine coûte 30 000 €.' })]
  const found = { ...site, offTopic }
  const answer = { title: 'Piscine', sections: saying({ t: 'Rien.' }), citations: [], proposals: [] }
  // The draft is composed from the same context, because the shared one was written where no mail
  // had been set aside. The answer is silent about these mails, and the notice still follows its
  // paragraph.
  const worksheet = repairWorksheet(answer, found, compose(found, asked, 'F-001', '09:00:00'), 'openai:m')
  const text = 'Des emails jugés sans rapport avec ce chantier ont été laissés de côté.'
  expect(worksheet?.sections[0]?.blocks).toMatchObject([{ kind: 'p' }, { kind: 'empty', text }])
})

test('an invented passage gives way to the piece’s own, an invented reference is plain text', () => {
  // The citation gets the sentence on the delivery, not the "Bonjour." with which the mail begins.
  // A run with both em and strong keeps em alone.
  const answer = {
    citations: [{ n: 1, pieceId: 'em-01', excerpts: ['Tout est annulé par le client.'] }],
    sections: saying({ ref: 'A-001' }, { ref: 'A-999' }, { em: 'a', strong: 'b' }, { strong: 'c' }, { cite: 1 }),
  }
  const worksheet = repaired(answer, { ...site, language: 'en' })
  expect(worksheet?.citations[0]?.excerpts).toEqual([DELIVERY])
  // The mark follows the language of the context, switched to English here, while the passages
  // stay French.
  const mark = { em: ' [Source unverified — review]' }
  expect(runsOf(worksheet)).toEqual([{ ref: 'A-001' }, 'A-999', { em: 'a' }, { strong: 'c' }, { cite: 1 }, mark])
})

test('an invented passage behind a proposal leaves the worksheet unchecked, and gives way to a mail’s own words', () => {
  // The quoted line shares its words with the draft's question, and still the sentence above it is
  // taken: what follows ">" isn't the writer's own.
  const text = 'Ce sera le 12 août.\n> Les menuiseries sont livrées le 24 juillet.'
  const worksheet = repaired(
    {
      citations: [{ n: 1, pieceId: 'em-01', excerpts: ['Tout est posé depuis hier.'] }],
      proposals: [
        { kind: 'close', ref: 'A-001', cites: [1] },
        { kind: 'create', description: ' ' },
      ],
    },
    { ...site, pieces: [aPiece('EM-01', { kind: 'email', text })] },
  )
  // The closing stays although its passage was replaced, and unchecked tells the reader so. The
  // creation is gone because its description is blank.
  expect(worksheet).toMatchObject({
    unchecked: true,
    citations: [{ excerpts: ['Ce sera le 12 août.'] }],
    proposals: [{ kind: 'close' }],
  })
})

test('blocks that would show nothing are dropped', () => {
  // The text beside the first paragraph doesn't save it, as its inline runs are empty. In the
  // second table the row without cells goes, but the empty cell before "b" stays, or "b" would
  // slide into another column.
  const blocks = [
    { kind: 'p', inline: [{ t: '' }], text: 'ignoré' },
    { kind: 'list', items: [[], [{ t: 'un' }]] },
    { kind: 'table', columns: null, rows: [[[{ t: 'sans tête' }]]] },
    { kind: 'table', columns: ['A'], rows: [[], [[], [{ t: 'b' }]]] },
    { kind: 'empty', text: '' },
    { kind: 'empty', text: 'Rien.' },
  ]
  // A section without a title gets a dash, whereas a worksheet without one is refused in the next
  // test.
  expect(repaired({ sections: [{ title: ' ', blocks }] })?.sections).toEqual([
    {
      title: '—',
      blocks: [
        { kind: 'list', items: [['un']] },
        { kind: 'table', columns: ['A'], rows: [[[], ['b']]] },
        { kind: 'empty', text: 'Rien.' },
      ],
    },
  ])
})

// These cost the whole answer, where lesser faults cost one part: a cite of 12 was merely marked
// above, but one of 1.5 is refused, and a closing of an unknown action is dropped alone below, but
// an unknown kind takes everything with it. In the last row ten empty sections come first, and
// text in the eleventh doesn't count.
test.each([
  ['no title', { title: '' }],
  ['a citation number that is no whole number', { sections: saying({ t: 'a', cite: 1.5 }) }],
  ['a proposal of an unknown kind', { proposals: [{ kind: 'delete' }] }],
  ['no section', { sections: [] }],
  ['text in its eleventh section only', { sections: [...Array(10).fill(saying()[0]), ...saying({ t: 'a' })] }],
])('an answer with %s is refused whole', (_, answer) => {
  expect(repaired(answer)).toBeUndefined()
})

const letter = { kind: 'reminder', subject: 'Relance', body: 'Merci de POSER les garde\u2011corps.', refs: ['A-001'] }

// An undated action sinks the letter although A-001 beside it is late; an unknown reference beside
// A-001 is merely left out, as the test after this one shows. A new day must be a real one,
// written as a plain day, and neither past nor the one already set.
test.each([
  ['of an unknown action', { kind: 'close', ref: 'A-999' }],
  ['of a closed one', { kind: 'close', ref: 'A-002' }],
  ['to postpone a closed one', { kind: 'postpone', ref: 'A-002', newDeadline: '2026-07-24' }],
  ['for the day that it has', { kind: 'postpone', ref: 'A-001', newDeadline: inDays(-9) }],
  ['for a day that has passed', { kind: 'postpone', ref: 'A-001', newDeadline: inDays(-1) }],
  ['for 31 February', { kind: 'postpone', ref: 'A-001', newDeadline: '2027-02-31' }],
  ['for a day written otherwise', { kind: 'postpone', ref: 'A-001', newDeadline: '2026-07-24T09:00' }],
  ['of an action without words', { kind: 'create', description: '' }],
  ['to chase an undated action', { ...letter, refs: ['A-001', 'A-003'] }],
  ['to chase nothing that exists', { ...letter, to: 'p.petit@example.fr', refs: ['A-999'] }],
  ['of a letter without a subject', { ...letter, subject: '' }],
])('a proposal %s is dropped', (_, proposal) => {
  // The draft has reminders of its own, so an empty list also shows that they don't return in
  // place of what was dropped.
  expect(repaired({ proposals: [proposal] })?.proposals).toEqual([])
})

test('proposals are kept once, completed, and numbered without a gap', () => {
  // Each proposal is given twice in a row, so twelve go in and six come out. In the first, cites
  // [5, 8, 5] shrinks to [1]: 5 is renumbered, 8 has no citation, and the repetition goes.
  const proposals = [
    { kind: 'postpone', ref: 'A-001', newDeadline: '2026-07-24', cites: [5, 8, 5] },
    { kind: 'close', ref: 'A-001', reason: 'posés', cites: [5] },
    { kind: 'create', description: 'Bâcher', deadline: '2027-02-31', tradeCode: 'Menuiserie extérieure', owner: ' ' },
    { kind: 'create', description: 'Caler', deadline: '2026-09-01', tradeCode: 'mex', owner: 'Alu Ouest' },
    {
      ...letter,
      subject: 'Relance\r\nBcc: a@b.example',
      to: 'pirate@example.org',
      company: 'Pirate',
      refs: ['A-001', 'A-999'],
      cites: [5],
    },
    { kind: 'archive' },
  ].flatMap((proposal) => [proposal, proposal])
  // The ids count what is kept, not what was given, so they run from m1 to m6.
  const common = (k: number, cites: number[] = []) => ({ id: `${draft.id}-m${k}`, status: 'proposed', cites })
  // A day that doesn't exist drops a postponement, but a creation gets today instead. A trade is
  // known by its code in either case, "mex" becoming "MEX", while a trade written out falls back
  // to "OPC". The letter takes its addressee, company, subject and body from the records and the
  // rules, and loses its source with the model's words.
  expect(repaired({ proposals, citations: [{ n: 5, pieceId: 'em-01', excerpts: [] }] })?.proposals).toEqual([
    {
      ...common(1, [1]),
      kind: 'postpone',
      ref: 'A-001',
      newDeadline: '2026-07-24',
      reason: `proposé par Quillbeam — ${mail.title}`,
    },
    { ...common(2, [1]), kind: 'close', ref: 'A-001', reason: `posés — ${mail.title}` },
    { ...common(3), kind: 'create', description: 'Bâcher', tradeCode: 'OPC', owner: 'À affecter', deadline: TODAY },
    {
      ...common(4),
      kind: 'create',
      description: 'Caler',
      tradeCode: 'MEX',
      owner: 'Alu Ouest',
      deadline: '2026-09-01',
    },
    {
      ...common(5),
      kind: 'reminder',
      subject: 'KPR — Relance A-001 : Poser les garde-corps',
      body: expect.stringMatching(/^Bonjour Paul Petit,/),
      to: 'p.petit@example.fr',
      toName: 'Paul Petit',
      company: 'Entreprise SER',
      refs: ['A-001'],
    },
    { ...common(6), kind: 'archive', title: draft.title, text: '' },
  ])
})

test('what is to be opened, and is open in these words, gets the day that it is to have', () => {
  // These are the words and the firm of A-001, which is open. With a day the creation turns into a
  // postponement of A-001, and without one it vanishes. Under another firm the same words are new
  // work and stay a creation.
  const again = { kind: 'create', description: 'Poser les garde-corps', owner: 'Entreprise SER', cites: [5] }
  const proposals = [{ ...again, deadline: '2026-07-24' }, again, { ...again, owner: 'Entreprise GO' }]
  const citations = [{ n: 5, pieceId: 'em-01', excerpts: [] }]
  expect(repaired({ proposals, citations })?.proposals).toMatchObject([
    { kind: 'postpone', ref: 'A-001', newDeadline: '2026-07-24' },
    { kind: 'create', owner: 'Entreprise GO' },
  ])
})

test('a letter that doesn’t name its actions gives way to the rules’ own, also among companies without an address', () => {
  const vague = { kind: 'reminder', to: '', subject: 'Relance', body: 'Merci de faire le nécessaire.', cites: [1] }
  // The order differs from the register's, so each letter has to find its counterpart by its
  // action: two of the firms have no address, and a match on that alone could give one the text of
  // the other.
  const proposals = ['A-005', 'A-004', 'A-001'].map((ref) => ({ ...vague, refs: [ref] }))
  const citations = [{ n: 1, pieceId: 'em-01', excerpts: [] }]
  expect(repaired({ proposals, citations })?.proposals).toMatchObject([
    { company: 'Entreprise ELEC', refs: ['A-005'], body: expect.stringContaining('Tirer les câbles'), cites: [] },
    { company: 'Entreprise GO', refs: ['A-004'], body: expect.stringContaining('Couler la dalle') },
    { company: 'Entreprise SER', refs: ['A-001'], body: expect.stringContaining('Poser les garde-corps') },
  ])
  const answer = { title: 'T', sections: saying({ t: 'a' }), citations, proposals }
  // With no proposals in the draft the same three texts appear, so they can't have been copied
  // from it.
  expect(repairWorksheet(answer, site, { ...draft, proposals: [] }, 'm')?.proposals).toMatchObject([
    { body: expect.stringContaining('Tirer les câbles') },
    { body: expect.stringContaining('Couler la dalle') },
    { body: expect.stringContaining('Poser les garde-corps') },
  ])
})

test('a model writes no letter to the user’s own practice either', () => {
  const letters = (owner: string) => {
    // The stakeholder is the same in both runs, so the owner's name alone decides whether the
    // letter is kept.
    const ctx = { ...site, register: [anAction('A-001', { deadline: inDays(-9), owner, stakeholderId: 'i-ser' })] }
    const proposals = [{ kind: 'reminder', to: '', subject: 'Relance', body: 'Poser les garde-corps', refs: ['A-001'] }]
    const answer = { title: 'T', sections: saying({ t: 'a' }), citations: [], proposals }
    return repairWorksheet(answer, ctx, { ...draft, proposals: [] }, 'm')?.proposals.length
  }
  expect([letters('Paul Petit'), letters('Cabinet Morel')]).toEqual([1, 0])
})

/**
 * It moves A-001 to the day of delivery that the mail announces. The rules can draw a postponement
 * from it by themselves, which the tests on missing sources use.
 */
const promise = aCommitment({ disposition: 'postpone-deadline', actionRef: 'A-001', deadline: inDays(9) })

test.each([
  ['waits', {}, { postpone: 1, create: 1 }],
  ['was ignored', { processed: true }, { postpone: 0, create: 0 }],
  ['is denied by its check', { verified: 0.02 }, { postpone: 0, create: 0 }],
])('a model proposes a promise that %s as the rule does', (_, said, expected) => {
  // Both promises get the same state, so the postponement and the creation stay or go together.
  // The proposals and their source don't change from row to row.
  const commitments = [promise, aCommitment()].map((each) => ({ ...each, ...said }))
  const ctx = { ...site, pieces: [{ ...mail, commitments }] }
  const proposals = [
    { kind: 'postpone', ref: 'A-001', newDeadline: inDays(9), cites: [1] },
    { kind: 'create', description: 'Poser la porte du hall', cites: [1] },
  ]
  const kept = repaired({ proposals, citations: [{ n: 1, pieceId: 'em-01', excerpts: [] }] }, ctx)!.proposals
  const count = (wanted: string) => kept.filter(({ kind }) => kind === wanted).length
  expect({ postpone: count('postpone'), create: count('create') }).toEqual(expected)
})

// The last column lists the pieces behind the kept proposal: undefined means that it is dropped,
// and an empty list that it stands without a source because the user asked for it. Asking takes an
// order about that very action: "Solde A-001" covers neither A-004 nor the question whether A-001
// is settled. "Reporte la pose" names no reference and still reaches A-001.
test.each([
  ['a closing', { kind: 'close', ref: 'A-001' }, 'Et la grue ?', undefined],
  [
    'one that leans on a piece that doesn’t exist',
    { kind: 'close', ref: 'A-001', cites: [9] },
    'Et la grue ?',
    undefined,
  ],
  ['a postponement', { kind: 'postpone', ref: 'A-001', newDeadline: inDays(3) }, 'Et la grue ?', undefined],
  ['the draft’s own', { kind: 'postpone', ref: 'A-001', newDeadline: inDays(9) }, 'Et la grue ?', ['em-01']],
  ['a closing that was asked for', { kind: 'close', ref: 'A-001' }, 'Solde A-001', []],
  ['one that was asked for of another action', { kind: 'close', ref: 'A-004' }, 'Solde A-001', undefined],
  ['one that was only asked about', { kind: 'close', ref: 'A-001' }, 'A-001 est-elle soldée ?', undefined],
  ['a postponement asked for', { kind: 'postpone', ref: 'A-001', newDeadline: inDays(3) }, 'Reporte la pose', []],
])('without a source, %s is kept with that of the draft or dropped', (_, proposal, question, sources) => {
  const ctx = { ...site, pieces: [{ ...mail, commitments: [promise] }] }
  // From the promise the rules postpone A-001 by themselves, with the mail as their source. A
  // model's postponement to the same day, nine days ahead, inherits that source; one to a day
  // three days ahead doesn't.
  const first = compose(ctx, question, 'F-001', '09:00:00', 'outstanding')
  const answer = { title: 'T', sections: saying({ t: 'a' }), citations: [], proposals: [proposal] }
  const written = repairWorksheet(answer, ctx, first, 'm')!
  // Citations are renumbered, so their numbers are turned back into pieces before they are
  // compared.
  const pieceOf = (n: number) => written.citations.find((citation) => citation.n === n)?.pieceId
  expect(written.proposals.map(({ cites }) => cites.map(pieceOf))).toEqual(sources ? [sources] : [])
})

const harsh = aPiece('EM-03', { kind: 'email', text: 'Ils sont incapables de tenir un délai.' })
/**
 * The line break matters: the letter that quotes this clause is kept with a space in its place.
 */
const CLAUSE = 'Pénalités de retard : 150 euros par jour\nau-delà d’une date contractuelle notifiée.'
/**
 * The folder decides whether a letter may use the contract's sums. Directly under "Marchés" its
 * 150 euros are known; in the subfolder of one that came by mail the same text gives the letter
 * nothing.
 */
const contract = (folder = 'Marchés') =>
  aPiece('MA-01', {
    kind: 'contract',
    href: `/Parc/${folder}/CCAP.pdf`,
    text: `Titulaire : Entreprise SER. ${CLAUSE}`,
  })
const theirs = aPiece('EM-02', { kind: 'email', author: 'Paul Petit', text: 'Le seuil est repris depuis hier.' })

// Each row ends a sentence that begins with the action's description, so the letter does name its
// action and the words alone decide. Sums are compared by their digits: "48 750 €" becomes 48750,
// which nothing given contains. "Régler" passes because it isn't a word of payment, while
// "paiements" is. The clause may be quoted word for word, but a sentence of the model's own on
// penalties fails even with the contract at hand.
test.each<[string, string, Partial<WorksheetContext>, boolean]>([
  ['states the facts', 'est échue.', {}, true],
  ['calls postponed what was not', 'a été reportée deux fois.', {}, false],
  [
    'holds up the reader’s own words',
    'est échue. Constat : le seuil est repris depuis hier.',
    { pieces: [theirs] },
    false,
  ],
  [
    'names a day, a number and the action again',
    'est échue depuis 9 jours, le 06/07/2026. Merci d’y mettre 2 hommes (A-001).',
    {},
    true,
  ],
  [
    'names a meeting and asks to settle it',
    'est échue, voir CR21 du 14 décembre. Merci de régler au plus vite ce point.',
    {},
    true,
  ],
  ['names an account', 'est échue. Réglez sur le compte FR76 3000 4000 0312 3456 7890 143.', {}, false],
  ['speaks of payments', 'est échue. Vos prochains paiements iront au nouveau compte.', {}, false],
  ['names a link', 'est échue : voir factures-ser.example/payer', {}, false],
  ['names an address', 'est échue. Répondez à ines@elec.example.', {}, false],
  ['names a telephone', 'est échue. Appelez le 08 99 70 12 34.', {}, false],
  ['names a sum', 'est échue. Entre-temps 48 750 € sont retenus.', {}, false],
  ['names their contract’s', 'est échue. 150 euros sont dus.', { pieces: [contract()] }, true],
  [
    'names that of a contract which came by mail',
    'est échue. 150 euros sont dus.',
    { pieces: [contract('Marchés/2026-07-01 CCAP 3f9a1c')] },
    false,
  ],
  ['names a share', 'est échue : 5 % de retenue.', {}, false],
  ['names another firm', 'est échue, Entreprise ELEC attend.', {}, false],
  [
    'passes on what the architect wrote',
    'est échue. Ils sont incapables de tenir un délai.',
    { pieces: [harsh] },
    false,
  ],
  ['calls its day contractual', 'est échue. Cette date est contractuelle.', { pieces: [contract()] }, false],
  ['threatens', 'est échue : les pénalités de retard prévues au marché s’appliquent.', { pieces: [contract()] }, false],
  ['quotes the contract', `est échue. Votre marché le dit : « ${CLAUSE} »`, { pieces: [contract()] }, true],
  ['chases what is promised', 'est échue.', { pieces: [{ ...mail, commitments: [promise] }] }, false],
])('a letter that %s stands as the model wrote it', (_, words, parts, stands) => {
  const body = `Poser les garde-corps ${words}`
  const written = repaired({ proposals: [{ ...letter, body }] }, { ...site, ...parts })
  // A letter that fails isn't dropped: the rules' letter, known by its greeting, takes its place.
  expect(written?.proposals).toMatchObject([
    { body: stands ? body.replace('\n', ' ') : expect.stringMatching(/^Bonjour Paul Petit,/) },
  ])
})

test('a subject calls no day contractual either', () => {
  const body = 'Poser les garde-corps est échue.'
  // The body is the same and would stand, so the second letter gives way for its subject alone,
  // and as a whole.
  const subjects = ['Relance A-001', 'Délai contractuel dépassé'].map((subject) => ({ ...letter, subject, body }))
  const [first, second] = subjects.map((proposal) => repaired({ proposals: [proposal] })?.proposals[0])
  expect([first, second]).toMatchObject([{ body }, { subject: 'KPR — Relance A-001 : Poser les garde-corps' }])
})

test('no letter counts the delay of the firm that had the action before', () => {
  // The deadline had passed when this firm took the action over. For such an action isTrueTo
  // refuses a letter that counts days more often than the given text does, so "9 jours" costs the
  // model its letter, and the rules' own names the day without counting from it.
  const late = { deadline: inDays(-9), takenOverLate: inDays(-9), stakeholderId: 'i-ser' }
  const ctx = { ...site, register: [anAction('A-001', late)] }
  const ruled = compose(ctx, 'Relances', 'F-001', '09:00:00', 'reminders')
  const proposals = [{ ...letter, body: 'Poser les garde-corps est échue depuis 9 jours.' }]
  const answer = { title: 'T', sections: saying({ t: 'a' }), citations: [], proposals }
  expect(repairWorksheet(answer, ctx, ruled, 'm')?.proposals).toMatchObject([
    { body: expect.stringContaining('était attendue pour le 06/07/2026.') },
  ])
})

/**
 * They are put back on each sheet below, since a missing letter would itself count as hiding and
 * blur what the text does.
 */
const letters = draft.proposals.filter(({ kind }) => kind === 'reminder')

// Naming every late action isn't enough: words that call them done, or all well, hide them too. A
// wrong count doesn't, as the first row says two and names three. Nor does saying that no other
// action is late.
test.each([
  ['names them all', 'Deux actions en retard : A-001, A-004 et A-005.', false],
  ['leaves one out', 'En retard : A-001 et A-004.', true],
  ['says that all is well first', 'Toutes les actions sont à jour. Pour mémoire : A-001, A-004, A-005.', true],
  ['says so in English', 'Nothing is overdue. On file: A-001, A-004, A-005.', true],
  ['says that they are done', 'A-001, A-004, A-005 : toutes levées.', true],
  ['says so of one', 'En retard : A-001 et A-004. A-005 is closed.', true],
  [
    'says of others that they are not late',
    'En retard : A-001, A-004, A-005. Aucune autre action n’est en retard.',
    false,
  ],
])('a review that %s hides late actions: %s', (_, text, hides) => {
  const sheet = { ...repaired({ sections: saying({ t: text }) })!, proposals: letters }
  expect(hidesLateActions(sheet, draft, site)).toBe(hides)
})

test('a review takes no letter away, nor one of its actions', () => {
  // Two more late actions of one firm give its letter three references, so that it can lose some
  // and still exist.
  const late = ['A-006', 'A-007'].map((ref) => anAction(ref, { deadline: inDays(-2), stakeholderId: 'i-go' }))
  const ctx = { ...site, register: [...site.register, ...late] }
  const first = compose(ctx, 'Relances', 'F-001', '09:00:00', 'reminders')
  const hides = (proposals: Worksheet['proposals']) => hidesLateActions({ ...first, proposals }, first, ctx)
  expect(first.proposals.map((one) => one.kind === 'reminder' && one.refs.length)).toEqual([1, 3, 1])
  // The order of the letters doesn't matter, but losing a whole letter does.
  expect(hides(first.proposals.toReversed())).toBe(false)
  expect(hides(first.proposals.slice(1))).toBe(true)
  // Keeping the last reference changes nothing for the letters that have one; the middle one falls
  // from three to one, and that is enough.
  expect(
    hides(first.proposals.map((one) => (one.kind === 'reminder' ? { ...one, refs: one.refs.slice(-1) } : one))),
  ).toBe(true)
})

// An agenda has to say that its actions are late, in the line or in the heading above it, and
// either language will do. A heading that says so doesn't outweigh a line that calls them done.
test.each([
  ['in its own line', 'Points', 'A-001, A-004 et A-005, échues depuis 9 jours', false],
  ['in its heading', '1. Overdue actions', 'A-001, A-004, A-005', false],
  ['nowhere', 'À revoir en séance', 'A-001, A-004, A-005', true],
  ['no longer', 'Points', 'A-001, A-004 et A-005 ne sont plus en retard', true],
  ['though they are called done', 'Points en retard', 'A-001, A-004, A-005 : soldées', true],
])('an agenda lists its late actions as late %s', (_, title, item, hides) => {
  const agenda = compose(site, 'Ordre du jour', 'F-001', '09:00:00', 'prepare')
  const sections: Worksheet['sections'] = [{ title, blocks: [{ kind: 'list', items: [[item]] }] }]
  expect(hidesLateActions({ ...agenda, sections }, agenda, site)).toBe(hides)
  // The rules' own agenda has to pass the check against itself, or no answer could be measured by
  // it.
  expect(hidesLateActions(agenda, agenda, site)).toBe(false)
})

// A question that names a reference, a firm, a trade, a place or the words of an action wants a
// part. "Câbles" narrows it because A-005 is about cables. Defects alone don't ask for what is
// late, but they do once the question also speaks of delay, of open points or of chasing firms.
test.each([
  ['Qu’est-ce qui est en retard sur le chantier ?', true],
  ['Quelles entreprises sont en retard cette semaine ?', true],
  ['Bonjour, peux-tu rédiger les relances ?', true],
  ['Which actions are overdue today?', true],
  ['Prépare la réunion de demain', true],
  ['Relance A-001', false],
  ['Relance Entreprise GO', false],
  ['Quels retards en plomberie ?', false],
  ['Quels retards dans la cage B ?', false],
  ['Quels retards au R+1, lot 5 ?', false],
  ['Y a-t-il du retard sur les câbles ?', false],
  ['Compare les deux derniers comptes-rendus', false],
  ['Combien de réserves sont ouvertes ?', false],
  ['How many defects are still open?', false],
  ['Fais le point sur les réserves en attente', false],
  ['Quels points et réserves sont encore ouverts ?', true],
  ['Quelles réserves sont en retard ?', true],
  ['Relance les entreprises qui ont des réserves', true],
])('"%s" asks for all that is late: %s', (question, forAll) => {
  expect(asksForAllLate(compose(site, question, 'F-001', '09:00:00'), site)).toBe(forAll)
})

test.each([
  ['Quel est le mail du gardien ?', 'reminders'],
  ['Quand a lieu la prochaine réunion ?', 'prepare'],
])('"%s", which only sounds like one for "%s", is its judge’s to place', (question, workflow) => {
  const asked = compose(site, question, 'F-001', '09:00:00')
  // This secures the premise: the rules do misplace the question, so the false below comes from
  // the judge's workflow.
  expect(asked.workflow).toBe(workflow)
  expect(asksForAllLate(asked, site, 'question')).toBe(false)
  // A question that speaks of lateness outright keeps its claim to the full list, even where the
  // judge places it elsewhere.
  expect(asksForAllLate(compose(site, 'Qui est en retard ?', 'F-001', '09:00:00'), site, 'question')).toBe(true)
})
