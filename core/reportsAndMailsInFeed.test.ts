import { expect, test } from 'vitest'
import { emailPiece, reportPiece } from './reportsAndMailsInFeed.ts'
import type { MailboxEmail, Report } from './siteRecords.ts'
import { anAction } from './worksheets/testSite.ts'

// Report 5 put the first one off and opened the second.
const register = [
  anAction('A-002', { postponements: [{ report: 5, previousDeadline: '2026-07-01' }] }),
  anAction('A-004', { openedInReport: 5 }),
  anAction('A-006', { openedInReport: 4 }),
]

test('a report is filed with what it says, in its own language', () => {
  const report: Report = {
    id: 'cr-5',
    siteId: 'kpr',
    number: 5,
    reference: 'KPR-005',
    type: 'site-meeting',
    date: '2026-07-10',
    title: 'Réunion de chantier n°5',
    status: 'issued',
    authorId: 'm-1',
    summary: 'Le gros œuvre s’achève.',
    decisions: [{ description: 'Couler le mardi.' }, { description: 'Fermer la grue.' }],
    defects: [{ id: 'd', description: 'Fissure', location: 'R+1', tradeCode: 'GO', severity: 'low', status: 'open' }],
    attendees: [
      { name: 'Mme Roux', status: 'present' },
      { name: 'M. Diallo', status: 'absent', role: 'conducteur' },
    ],
    nextMeeting: { date: '2026-07-17', time: '9h00', place: 'Bungalow OPC' },
    sources: [],
    diffusedAt: '2026-07-10T18:00:00',
    diffusionCount: 6,
  }
  expect(reportPiece(report, register, 'fr')).toMatchObject({
    kind: 'report',
    ref: 'KPR-005',
    date: '2026-07-10T18:00:00',
    meta: 'réunion de chantier · 6 dest.',
    refs: ['A-002', 'A-004'],
    href: '/chantiers/kpr/cr/cr-5',
    text: 'Le gros œuvre s’achève. Couler le mardi. Fermer la grue. Réserve ouverte — Fissure (R+1, lot GO). M. Diallo absent (conducteur). Prochaine réunion le 17/07/2026 à 9h00, Bungalow OPC.',
  })
  const empty = { ...report, status: 'draft', summary: '', decisions: [], defects: [], attendees: [] } as const
  const { text, meta } = reportPiece({ ...empty, nextMeeting: undefined } as unknown as Report, [], 'en')
  expect([text, meta]).toEqual(['', 'draft — to review'])
})

test('an e-mail is filed without its greeting, and marked until it is sorted', () => {
  const email: MailboxEmail = {
    id: 'em',
    siteId: 'kpr',
    from: 'Yann Le Goff',
    company: 'Kerbat',
    subject: 'Châssis',
    receivedAt: '2026-07-14T08:00:00',
    excerpt: 'Bonjour Madame, les châssis arrivent lundi.',
    commitments: [
      { description: 'Livrer les châssis', owner: 'Kerbat', actionRef: 'A-002', disposition: 'postpone-deadline' },
      { description: 'Fournir le PV', owner: 'Kerbat', disposition: 'new-action' },
    ],
    status: 'to-sort',
  }
  expect(emailPiece(email, 4, 'à trier')).toMatchObject({
    ref: 'EM-04',
    meta: 'Yann Le Goff · Kerbat · à trier',
    text: 'les châssis arrivent lundi. Livrer les châssis Fournir le PV',
    refs: ['A-002'],
    commitmentsProcessed: false,
  })
  const sorted = emailPiece({ ...email, status: 'integrated', excerpt: 'Bonjour !\nLundi, oui.' }, 12, 'à trier')
  expect(sorted).toMatchObject({ ref: 'EM-12', meta: 'Yann Le Goff · Kerbat', commitmentsProcessed: true })
  expect(sorted.text).toMatch(/^Bonjour !\nLundi, oui\./)
})
