// What a worksheet or a letter may hold for true.

import { expect, test } from 'vitest'
import { worksheetText } from './worksheetAsText.ts'
import type { Piece } from '../siteRecords.ts'
import type { WorkflowId, WorksheetContext } from '../worksheetRecords.ts'
import { aCommitment, anAction, aPiece, aReport, aSite, aStakeholder, inDays } from './testSite.ts'
import { compose } from './composeWorksheet.ts'

const LATE = anAction('A-001', { stakeholderId: 'i-ser', deadline: inDays(-3), openedInReport: 0 })

function write(parts: Partial<WorksheetContext>, workflow: WorkflowId, question = 'Alors ?') {
  const site = aSite({ register: [LATE], stakeholders: [aStakeholder('SER')], ...parts })
  const worksheet = compose(site, question, 'F-001', '09:00:00', workflow)
  const letters = worksheet.proposals.flatMap((proposal) => (proposal.kind === 'reminder' ? proposal.body : []))
  return [worksheetText(worksheet), ...letters].join('\n')
}

const visit = (ref: string, parts: Partial<Piece>) => aPiece(ref, { title: 'Visite', refs: ['A-001'], ...parts })
const SEEN = visit('NT-01', { date: inDays(-9), text: 'A-001 : rien de posé.' })

test.each<[string, Partial<Piece>, string]>([
  [
    'a cost sheet',
    { text: 'Poser les garde-corps · Roy · 9100\nA-001 · Retenue · 400\nLot 5 · 182000' },
    'A-001 · Retenue · 400',
  ],
  [
    'a text without an end',
    { text: `${'Roy 9100 ; '.repeat(40)}A-001 retenue de garantie 400 ; Aven 182000` },
    '…A-001 retenue de garantie 400',
  ],
  ['a reply without words', { kind: 'email', text: '> A-001 est faite.' }, SEEN.text],
  ['a mere thanks', { kind: 'email', text: 'Bien noté, merci.\n> A-001 est faite.' }, SEEN.text],
  ['a remark beside amounts', { text: 'Roy · 9100 · retenue en attendant A-001' }, 'retenue en attendant A-001'],
  ['a sent reminder', { kind: 'reminder', text: 'L’action A-001 est échue.' }, SEEN.text],
  [
    'a reminder saved as a mail',
    { kind: 'email', title: 'KPR — Relance A-001 : Poser', text: 'A-001 est échue.' },
    SEEN.text,
  ],
  [
    'a name with its title',
    { text: 'Pour A-001, M. Petit promet 12 m. Il viendra.' },
    'Pour A-001, M. Petit promet 12 m.',
  ],
  ['a table in a text file', { text: 'Roy;9100;retenue en attendant a-001' }, 'retenue en attendant a-001'],
  ['a filed agenda', { author: 'Quillbeam', text: 'A-001 — Poser les garde-corps' }, SEEN.text],
])('after %s, a letter and an answer quote one true passage', (_, piece, passage) => {
  const pieces = [visit('NT-02', piece), SEEN]
  expect(/Constat au dossier : (.*)\n\nMerci/.exec(write({ pieces }, 'reminders'))?.[1]).toBe(passage)
  expect(/Dernière pièce : .*« (.*) »/.exec(write({ pieces }, 'question', 'A-001'))?.[1]).toBe(passage)
})

test.each([
  [true, 'SER · Entreprise SER · 45000 · 12 000 € HT · 3 000 € · A-001'],
  [true, 'A-001 sera faite le 12/07/2026, au plus tard le 20 juillet 2026.'],
  [true, 'Entreprise SER 45 000,00 € retenue A-001', '\npeinture Roy 31 000,00 € RAS'],
  [false, 'GO · Entreprise GO · 812000 · A-001'],
  [false, 'Retenues · Roy · 12 000 € · Entreprise SER · 3 000 € · A-001'],
  [false, 'Entreprise GO réclame 900 euros à Entreprise SER pour A-001.'],
  [false, 'A-001 attend toujours : Entreprise GO a noyé la gaine.'],
  [false, 'Sur la facture de Roy, nous retenons 12\u202f000.'],
  [false, 'Lot · Entreprise · Marché'],
] as [boolean, string, string?][])('a firm may read it: %s for "%s"', (isQuoted, passage, rest = '') => {
  const pieces = [visit('NT-02', { text: passage + rest })]
  const text = write({ pieces, stakeholders: [aStakeholder('SER'), aStakeholder('GO')] }, 'reminders')
  expect(/Constat au dossier : (.*)/.exec(text)?.[1]).toBe(isQuoted ? passage : undefined)
})

test('of a wrapped mail an answer quotes one true passage, and a letter nothing', () => {
  const text = 'Bonjour,\n\nLa pose est\nremise.\n\nCdlt\nCe message est confidentiel.'
  const mail = aPiece('NT-02', { refs: ['A-001'], kind: 'email', author: 'Jeanne Morel <jeanne@morel.fr>', text })
  expect(write({ pieces: [mail, SEEN] }, 'question', 'A-001')).toContain('« La pose est remise. »')
  expect(write({ pieces: [mail, SEEN] }, 'reminders')).not.toContain('Constat')
})

test('an answer gives the newest promise in its own words', () => {
  const mail = (ref: string, days: number, text: string) =>
    aPiece(ref, { kind: 'email', title: 'RE: Livraison du gros œuvre', date: inDays(days), text })
  const first = 'La livraison du gros œuvre est pour le 20.'
  const pieces = [
    mail('EM-03', -1, `Bien noté.\n\n> Ce sera le 28.\n>> ${first}`),
    mail('EM-02', -2, `Ce sera le 28.\n\nLe 6 juillet, Paul a écrit :\n> ${first}`),
    mail('EM-01', -9, first),
  ]
  const text = write({ pieces }, 'question', 'livraison oeuvre')
  expect(text).toContain('RÉPONSE\nEM-02 — RE: Livraison du gros œuvre (13/07/2026) : « Ce sera le 28. »')
  expect(text.split(first)).toHaveLength(2)
  expect(write({ pieces }, 'question', 'oeuvre')).toContain('EM-01')
})

test.each([
  [
    'fr',
    'avant la prochaine réunion de chantier.',
    'Ordre du jour — prochaine réunion de chantier\nDate à confirmer · d’ordinaire à 9h30',
  ],
  ['en', 'before the next site meeting.', 'Agenda — next site meeting\nDate to be confirmed · usually at 9:30'],
] as const)('without a report, nothing in %s names a meeting or a report', (language, closing, agenda) => {
  const register = [
    { ...LATE, postponements: [{ report: 0 }, { report: 0, reason: 'pluie' }] },
    anAction('A-002', { openedInReport: 0, status: 'closed' }),
    anAction('A-003', { openedInReport: 0, status: 'closed', closedInReport: 0 }),
  ]
  const texts = (['reminders', 'outstanding', 'prepare', 'question'] as const)
    .map((workflow) => write({ language, register }, workflow, 'A-001 A-002 A-003'))
    .join('\n')
  expect(texts).toContain(closing)
  expect(texts).toContain(agenda)
  expect(texts).not.toMatch(/n°|no\. |\(\)|Bungalow|Site office/)
})

const REPORTS = [aReport(4), aReport(5)]

test('what was done since the last report has moved, and what its meeting did has not', () => {
  const register = [
    anAction('A-001', { status: 'closed', closedInReport: 5 }),
    anAction('A-002', { status: 'closed', closedInReport: 5, closedAfterReport: true }),
    anAction('A-003', { openedInReport: 5, openedAfterReport: true }),
    anAction('A-008', { openedInReport: 0, importedAfterReport: 5 }),
    anAction('A-009', { openedInReport: 0 }),
    ...[undefined, inDays(10), inDays(30), inDays(40)].map((previousDeadline, i) =>
      anAction(`A-00${i + 4}`, {
        deadline: inDays(30),
        postponements: [{ report: 5, afterReport: true, ...(previousDeadline && { previousDeadline }) }],
      }),
    ),
  ]
  const moves = write({ register, reports: REPORTS }, 'delta').match(/A-00\d \S+/g)
  expect(moves).toEqual([
    ...['A-002 soldée', 'A-003 ouverte', 'A-008 ouverte'],
    ...['A-004 échéance', 'A-005 reportée', 'A-007 avancée'],
  ])
})

test('no report is named for what was done after it', () => {
  const register = [
    {
      ...LATE,
      postponements: [
        { report: 4, previousDeadline: inDays(-20) },
        { report: 5, afterReport: true as const, previousDeadline: inDays(-9) },
      ],
    },
    anAction('A-002', {
      openedInReport: 5,
      openedAfterReport: true,
      status: 'closed',
      closedInReport: 5,
      closedAfterReport: true,
    }),
  ]
  for (const workflow of ['reminders', 'outstanding', 'question'] as const) {
    const text = write({ register, reports: REPORTS }, workflow, 'A-001 A-002')
    expect(new Set(text.match(/CR n°\d/g))).toEqual(new Set(['CR n°4']))
  }
})

test('an agenda denies no defects that earlier reports may hold', () => {
  const pieces = [aPiece('CR-01', { kind: 'report', file: 'CR 12.pdf' })]
  expect(write({}, 'prepare')).toContain('Aucune réserve ouverte.')
  expect(write({ pieces }, 'prepare')).toContain('Pour les réserves, voir')
})

test('a comparison counts as open what was open on the day of each report', () => {
  const register = [
    anAction('A-001', { openedInReport: 0, status: 'closed' }),
    anAction('A-002', { status: 'closed', closedInReport: 4, closedAfterReport: true }),
    anAction('A-003', { openedInReport: 0, importedAfterReport: 5 }),
  ]
  const text = write({ register, reports: REPORTS }, 'compare')
  expect(text).toMatch(/Soldées \| — \| A-002\n.*\nOuvertes à la date du CR \| 1 \| 0/)
  expect(text).toContain('Rien ne traverse les deux comptes-rendus.')
})

test('what was closed or put off before a report stands under it, though numbers were passed over', () => {
  const since = { report: 5, afterReport: true, previousDeadline: inDays(1) } as const
  const register = [
    anAction('A-001', { status: 'closed', closedInReport: 5, closedAfterReport: true }),
    anAction('A-002', { deadline: inDays(9), postponements: [since] }),
    anAction('A-003', { status: 'closed' }),
  ]
  const text = write({ register, reports: [aReport(5), aReport(14)] }, 'compare')
  expect(text).toMatch(/Soldées \| — \| A-001\nReportées \| — \| A-002\n/)
})

test('the opening of a piece goes on after "M."', () => {
  for (const text of ['M. Petit passera lundi.', 'Pose\nM. Petit passera lundi.']) {
    const pieces = [aPiece('NT-01', { text: `${text} Il pleut.` })]
    expect(write({ pieces }, 'delta')).toContain('M. Petit passera lundi.[1]')
  }
})

test('the print of the last report is no news since that report', () => {
  const report = aReport(5, { diffusedAt: `${inDays(-7)}T12:00:00` })
  const pieces = [aPiece('CR-01', { kind: 'report', file: 'KPR-005.pdf', date: `${inDays(-7)}T12:00:02` })]
  expect(write({ reports: [report], pieces }, 'delta')).toContain('Aucune pièce nouvelle au dossier.')
})

const IMPORTED = 'Registre d’actions — 1 ligne importée : A-001.'

test.each<[string, Partial<Piece>, string?]>([
  ['a schedule', { kind: 'schedule', text: 'A-001 en semaine 30.' }, 'le planning dit « A-001 en semaine 30. »'],
  ['a test report', { kind: 'pv' }, 'la pièce est au dossier'],
  ['a schedule that was never read', { kind: 'schedule', text: '' }],
  ['the register’s own workbook, named like a schedule', { kind: 'schedule', text: IMPORTED }],
  ['the register’s own workbook, named like a test report', { kind: 'pv', text: IMPORTED }],
])('what %s adds to a gap', (_, piece, added) => {
  const commitments = [
    aCommitment({ actionRef: 'A-001', disposition: 'postpone-deadline', deadline: inDays(9) }),
    aCommitment({ actionRef: 'A-001', disposition: 'close-action' }),
  ]
  const pieces = [aPiece('NT-01', { commitments }), aPiece('XX-01', { refs: ['A-001'], ...piece })]
  expect(/le planning dit «.*»|la pièce est au dossier/.exec(write({ pieces }, 'inconsistencies'))?.[0]).toBe(added)
})
