/*
 * Composes drafts from small test sites and inspects what prepareRewrite would send for them:
 * which pieces, how much of each, and which fields. The system prompt is checked by line position,
 * the user message by parsing its JSON or searching it.
 */
import { expect, test } from 'vitest'
import { anAction, aPiece, aSite, aStakeholder } from '../../../core/worksheets/testSite.ts'
import { compose } from '../../../core/worksheets/composeWorksheet.ts'
import { buildDossierSystemPrompt, prepareRewrite } from './worksheetPrompt.ts'

test('the model is shown sixty pieces, the cited ones first, and nothing of them or of people that it doesn’t need', () => {
  // The lengths straddle the limit of 1,500: NT-0 has exactly that many characters and stays
  // whole, NT-1 has one more and is cut. The href must not reach the model.
  const others = Array.from({ length: 70 }, (_, i) =>
    aPiece(`NT-${i}`, { text: 'x'.repeat(1500 + i), href: '/home/a' }),
  )
  // The mail comes last among 71 pieces, so its first place in the result is due to the citation
  // and not to the order given.
  const ctx = aSite({
    pieces: [...others, aPiece('EM-01', { text: 'La grue part lundi.', date: '2026-07-13T08:00:00' })],
    register: [anAction('A-001')],
    stakeholders: [aStakeholder('GO')],
  })
  const draft = compose(ctx, 'Quand part la grue ?', 'F-001', '09:00:00')
  // The first message is the system prompt; the second holds the data as JSON.
  const shown = JSON.parse(prepareRewrite(ctx, draft.question, draft)[1]!.content as string)

  expect(Object.keys(shown).join()).toBe('today,site,question,workflow,pieces,register,stakeholders,draft')
  expect(Object.keys(shown.draft).join()).toBe('title,sections,citations,proposals')
  expect(shown.pieces).toHaveLength(60)
  expect(shown.pieces.slice(0, 3)).toEqual([
    { id: 'em-01', ref: 'EM-01', kind: 'note', title: 'Pièce EM-01', date: '2026-07-13', text: 'La grue part lundi.' },
    { id: 'nt-0', ref: 'NT-0', kind: 'note', title: 'Pièce NT-0', date: '2026-07-13', text: 'x'.repeat(1500) },
    expect.objectContaining({ text: `${'x'.repeat(1499)}…` }),
  ])
  // Ten pieces get the longer limit, so index 10 is the first held to 700 characters, ellipsis
  // included.
  expect(shown.pieces[10].text).toBe(`${'x'.repeat(699)}…`)
  expect(shown.site).toEqual({ code: 'KPR', name: 'Les Tilleuls', commune: '' })
  expect(Object.keys(shown.stakeholders[0]).join()).toBe('company,contact,email,tradeCode')
  expect(Object.keys(shown.register[0]).join()).toBe('ref,description,owner,trade,status,openedInReport,daysRemaining')
})

test.each([
  ['fr', '"feuille de travail"', 'titled "Historique des pièces"', 'Write in French.'],
  ['en', 'You write a working sheet', 'titled "Document history"', 'Write in English.'],
] as const)('the prompt for %s documents', (language, task, history, voice) => {
  const lines = buildDossierSystemPrompt(language).split('\n')
  // Positions count from zero, so a line break added inside any rule shifts the ones checked
  // below.
  expect(lines).toHaveLength(13)
  expect(lines[10]).toContain('Return every reminder of the draft')
  expect([lines[1], lines[8], lines[11]]).toEqual([task, history, voice].map((text) => expect.stringContaining(text)))
})

test('a model is shown neither our own reminders nor the older mail that a reply quotes', () => {
  const pieces = [
    aPiece('RL-01', { kind: 'reminder', text: 'L’action est échue.' }),
    aPiece('EM-01', { kind: 'email', text: 'Ce sera le 28.\n> Promis pour le 20.' }),
  ]
  const site = aSite({ pieces })
  // The messages are searched as one string, so the draft must be free of these words too.
  const shown = JSON.stringify(prepareRewrite(site, 'Relances', compose(site, 'Relances', 'F-001', '09:00:00')))
  expect(shown).toContain('Ce sera le 28.')
  expect(shown).not.toMatch(/échue|Promis/)
})

test('of a long piece a free question is shown what matches, and a standard one the opening', () => {
  // The text has 1,020 characters. A free question allows 1,500 for a leading piece and shows it
  // whole; a standard one stops after 699, before the crane is mentioned.
  const text = `${'Rien à signaler au hall. '.repeat(40)}\nLa grue part lundi.`
  const site = aSite({ pieces: [aPiece('CR-01', { text })] })
  const shown = (question: string) =>
    JSON.parse(prepareRewrite(site, question, compose(site, question, 'F-001', '09:00:00'))[1]!.content as string)
      .pieces[0].text
  expect(shown('Quand part la grue ?')).toContain('La grue part lundi.')
  expect(shown('Prépare la réunion sur la grue')).toBe(`${text.slice(0, 699)}…`)
})
