/*
 * Runs commitmentProposals on small sites and reads the outcome from the builder, not from the
 * returned list. The cases cover the kind of proposal, the wording of its reason, whom it is given
 * to and the passage it cites. Every case opens a dossier and uses a fresh builder, so numbering
 * starts again each time.
 */
import { expect, test } from 'vitest'
import { aCommitment, anAction, aPiece, aSite, aStakeholder, inDays, TODAY } from './testSite.ts'
import { commitmentProposals } from './commitmentProposalsInWorksheet.ts'
import { openDossier } from './indexDossier.ts'
import { Rewrite } from './worksheetBuilder.ts'

// One case for each disposition. The closing joins both descriptions because "Poser la porte"
// doesn't name "Poser les garde-corps", and the new action falls back on today as its commitment
// gives no date.
test.each([
  [
    { disposition: 'postpone-deadline', actionRef: 'A-001', deadline: inDays(5) } as const,
    { kind: 'postpone', ref: 'A-001', newDeadline: inDays(5), reason: 'engagement relevé en visite — Pièce NT-01' },
  ],
  [
    { disposition: 'close-action', actionRef: 'A-001' } as const,
    { kind: 'close', ref: 'A-001', reason: 'Poser les garde-corps — Poser la porte (Pièce NT-01)' },
  ],
  [
    { disposition: 'new-action' } as const,
    { kind: 'create', description: 'Poser la porte', owner: 'Paul Petit', tradeCode: 'OPC', deadline: TODAY },
  ],
])('a commitment %o proposes %o', (commitment, expected) => {
  const piece = aPiece('NT-01', { commitments: [aCommitment(commitment)] })
  const builder = new Rewrite('f')
  commitmentProposals(openDossier(aSite({ pieces: [piece], register: [anAction('A-001')] })), builder)
  // The id joins the builder's own "f" to the rank of the proposal, and the sole citation is
  // number 1.
  expect(builder.proposals).toEqual([{ ...expected, id: 'f-p1', status: 'proposed', cites: [1] }])
  expect(builder.citations).toHaveLength(1)
})

// "Fait" alone doesn't tell what is done, so the action's description goes before it. A text that
// already names the action is not doubled.
test.each([
  ['Fait', 'Peindre le hall — Fait (Suivi.xlsx)'],
  // A model has read its cell.
  ['Peindre le hall', 'Peindre le hall (Suivi.xlsx)'],
])('what a list calls done with "%s" is proposed as "%s"', (description, reason) => {
  const text = 'Registre d’actions — 1 ligne importée : A-001.'
  const commitments = [aCommitment({ description, disposition: 'close-action', actionRef: 'A-001' })]
  const pieces = [aPiece('NT-01', { file: 'Suivi.xlsx', text, commitments })]
  const register = [anAction('A-001', { description: 'Peindre le hall' })]
  const builder = new Rewrite('f')
  commitmentProposals(openDossier(aSite({ pieces, register })), builder)
  expect(builder.proposals).toMatchObject([{ ref: 'A-001', reason }])
})

// The contact's name and e-mail address must both lead to the company. The commitment's OPC trade
// code also gives way to the firm's ELEC.
test.each(['Bruno Massenot', 'b.massenot@elec.example'])(
  'what %s promises is proposed as an action of the firm',
  (owner) => {
    const firm = aStakeholder('ELEC', {
      company: 'Élec Auxois',
      contact: 'Bruno Massenot',
      email: 'b.massenot@elec.example',
    })
    const commitments = [aCommitment({ disposition: 'new-action', owner, tradeCode: 'OPC' })]
    const builder = new Rewrite('f')
    const site = aSite({ stakeholders: [firm], pieces: [aPiece('EM-01', { commitments })] })
    commitmentProposals(openDossier(site), builder)
    expect(builder.proposals).toMatchObject([{ owner: 'Élec Auxois', tradeCode: 'ELEC' }])
  },
)

// The English description shares no words with the French text, so the quote has to lead to the
// sentence. In the second case the quote has extra words, yet the excerpt is what the piece really
// says.
test.each([
  ['in the piece', 'Nous livrons le 24.', 'Nous livrons le 24.'],
  ['not quite in it', 'Nous livrons tout le 24, sans frais.', 'Nous livrons le 24.'],
])('a commitment in another language than its piece is cited by what a model quoted %s', (_, citation, passage) => {
  const commitments = [aCommitment({ description: 'Deliver the windows', disposition: 'new-action', citation })]
  // The opening sentence is there to be passed over, so that choosing the first one would fail.
  const text = 'Je vous remercie de votre accueil de mardi dernier. Nous livrons le 24.'
  const builder = new Rewrite('f')
  commitmentProposals(openDossier(aSite({ pieces: [aPiece('EM-01', { text, commitments })] })), builder)
  expect(builder.citations[0]?.excerpts).toEqual([passage])
})
