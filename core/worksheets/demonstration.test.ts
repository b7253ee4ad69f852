// The six standard questions on the demonstration site, as a coordinator would check them against its register.

import { expect, test } from 'vitest'
import { DOSSIER, WORKSHEETS } from '../demo/demoDossier.ts'
import { inlineText, worksheetText } from './worksheetAsText.ts'
import { deriveRegister } from '../register/register.ts'
import type { Language } from '../siteRecords.ts'
import type { Worksheet, WorksheetBlock, WorksheetContext } from '../worksheetRecords.ts'
import { compose } from './composeWorksheet.ts'

function demonstration(language: Language): WorksheetContext {
  return {
    ...DOSSIER,
    language,
    register: deriveRegister(DOSSIER.actions, DOSSIER.today),
    processed: new Set(),
  }
}

// Each with the pieces that it leans on.
const fromCommitments = [
  'close A-118 — EM-03',
  'postpone A-121 2026-07-16 — NT-09',
  'postpone A-124 2026-07-24 — EM-02',
  'create OPC 2026-07-15 em-kpr-3 — EM-01',
]

const standardQuestions = [
  {
    fr: ['Qu’est-ce qui a changé depuis le dernier compte-rendu ?', 'Ce qui a changé depuis le CR n°17'],
    en: ['What has changed since the last report?', 'What changed since report no. 17'],
    sections: {
      'Nouvelles pièces depuis le CR n°17 (07/07/2026) | New documents since report no. 17 (7 July 2026)':
        'TM-02 EM-03 NT-09 PH-22 EM-02 EM-01 PL-14 KPR-018 TM-01 DO-01',
      'Engagements écrits à acter au registre | Written commitments to record in the register':
        'A-118 A-121 A-124 EM-01 …',
      'Registre — ce qui a bougé | Register — what moved': '… A-104 A-118 A-121',
      'À suivre cette semaine | To follow this week': 'A-126 A-098 A-124 A-125',
    },
    cited: 'TM-02 EM-03 NT-09 PH-22 EM-02 EM-01 PL-14 KPR-018 TM-01 DO-01 PG-07',
    proposals: fromCommitments,
  },
  {
    fr: ['Quels points traînent au registre ?', 'Points en souffrance'],
    en: ['Which points are dragging in the register?', 'Outstanding points'],
    sections: {
      '7 points en souffrance | 7 outstanding points': 'A-098 A-104 A-118 A-121 A-126 A-124 A-125',
      'Chaînes de report | Postponement chains': 'A-098',
    },
    cited: 'NT-09 DO-01 EM-03 PG-07 EM-02 EM-01',
    proposals: [...fromCommitments, 'reminder A-104 — DO-01', 'reminder A-098 — NT-09'],
  },
  {
    fr: ['Rédige les relances à envoyer cette semaine.', 'Relances de la semaine'],
    en: ['Draft the reminders to send this week.', 'This week’s reminders'],
    sections: {
      '2 relances à envoyer | 2 reminders to send': 'A-104 A-098 …',
      'Pas de relance — engagement écrit reçu | No reminder — written commitment received': 'A-118 A-121 A-124 EM-01 …',
      'Vos propres échéances | Your own deadlines': 'A-126',
    },
    cited: 'DO-01 NT-09 EM-03 EM-02 EM-01',
    proposals: ['reminder A-104 — DO-01', 'reminder A-098 — NT-09', ...fromCommitments],
  },
  {
    fr: ['Prépare l’ordre du jour de la prochaine réunion.', 'Ordre du jour — réunion de chantier n°19'],
    en: ['Draft the agenda for the next meeting.', 'Agenda — site meeting no. 19'],
    sections: {
      '1. Points en retard | 1. Overdue actions': 'A-104 A-118 A-121',
      '2. Échéances de la semaine | 2. Due this week': 'A-126 A-098 A-124 A-125',
      '3. Engagements écrits reçus depuis le CR n°17 | 3. Written commitments received since report no. 17':
        'A-118 A-121 A-124 EM-01 …',
      '4. Décisions à confirmer | 4. Decisions to confirm': 'TM-02',
      '5. Réserves ouvertes | 5. Open defects': 'KPR-017 KPR-017',
      '7. Présences | 7. Attendance': 'KPR-017 A-124',
    },
    cited: 'DO-01 EM-03 NT-09 PG-07 EM-02 EM-01 TM-02 KPR-017',
    proposals: [...fromCommitments, 'archive'],
  },
  {
    fr: ['Compare les deux derniers comptes-rendus de réunion.', 'Comparaison KPR-016 → KPR-017'],
    en: ['Compare the last two site meeting reports.', 'Comparison KPR-016 → KPR-017'],
    sections: {
      'Registre — CR n°16 (30/06/2026) → CR n°17 (07/07/2026) | Register — report no. 16 (30 June 2026) → report no. 17 (7 July 2026)':
        'A-121,A-124/A-125,A-126,A-127 A-092,A-113/A-101,A-115 A-104/A-098 7/8 16/16',
      'Ce qui n’a pas bougé | What did not move': 'A-098 A-104 A-118 A-121 A-124',
      'Synthèses | Summaries': 'KPR-016 KPR-017',
      'Décisions | Decisions': '… KPR-017 KPR-017 KPR-017',
      'Réserves au dernier CR | Defects at the last report': '… … …',
    },
    cited: 'KPR-016 KPR-017',
    proposals: [],
  },
  {
    fr: [
      'Y a-t-il des incohérences entre les pièces du dossier et le registre ?',
      'Incohérences entre le dossier et le registre',
    ],
    en: [
      'Are there discrepancies between the documents and the register?',
      'Discrepancies between the project folder and the register',
    ],
    sections: { '4 écarts relevés | 4 discrepancies found': 'A-118 A-121 A-124 A-124 …' },
    cited: 'EM-03 PL-14 NT-09 EM-02 PG-07 KPR-017 EM-01',
    proposals: [...fromCommitments, 'reminder A-098 — NT-09'],
  },
]

test.each(standardQuestions)('$fr.0', (expected) => {
  for (const [language, column] of [
    ['fr', 0],
    ['en', 1],
  ] as const) {
    const [question, title] = expected[language]
    const worksheet = compose(demonstration(language), question!, 'F-001', '09:00:00')
    expect(worksheet.title).toBe(title)
    expect(outline(worksheet)).toEqual(
      Object.entries(expected.sections).map(([titles, points]) => `${titles.split(' | ')[column]}: ${points}`),
    )
    expect(proposed(worksheet)).toEqual(expected.proposals)
    expect(cited(worksheet)).toBe(expected.cited)
  }
})

const clause = WORKSHEETS.reminders.citations[1]!
const facts = { penalties: { [clause.pieceId]: clause.excerpts[0]! } }

test.each([
  ['fr', 'ferme — pénalités rappelées', 'courtois — confirmation demandée', { facts }],
  ['en', 'firm — penalties recalled', 'courteous — confirmation requested', { facts }],
  ['fr', 'ferme — reports rappelés', 'courtois — confirmation demandée', {}],
] as const)('who postponed twice is reminded firmly (%s): %s', (language, firm, courteous, hints) => {
  const worksheet = compose(demonstration(language), 'Relances', 'F-001', '09:00:00', 'reminders', hints)
  const table = worksheet.sections[0]?.blocks[0]
  expect(table?.kind === 'table' && table.rows.map((row) => inlineText(row[3]!))).toEqual([courteous, firm])
})

test('once the contract is read, the dossier contradicts the register in a fifth place', () => {
  const worksheet = compose(demonstration('fr'), 'Écarts', 'F-001', '09:00:00', 'inconsistencies', { facts })
  expect(outline(worksheet)).toEqual(['5 écarts relevés: A-118 A-121 A-124 A-098 A-124 …'])
})

test('"où en est a-098" tells its story from the 8 pieces that name it, and proposes nothing', () => {
  const worksheet = compose(demonstration('fr'), 'où en est a-098', 'F-001', '09:00:00')
  expect(worksheet.subtitle).toBe('où en est a-098')
  expect(outline(worksheet)).toEqual([
    'Réponse: A-098 NT-09',
    'Historique des pièces: MA-03 KPR-011 KPR-013 KPR-015 PG-07 KPR-017 PH-22 NT-09',
  ])
  expect(worksheetText(worksheet)).toContain('Reportée 3 fois')
  expect(worksheet.proposals).toEqual([])
})

test('"Quand est livrée la cage C ?" finds the pieces that speak of the delivery and the promise to move it', () => {
  const worksheet = compose(demonstration('fr'), 'Quand est livrée la cage C ?', 'F-000', '09:00:00')
  expect(outline(worksheet)).toEqual([
    'Réponse: EM-02 A-124 EM-02',
    'Historique des pièces: MA-05 KPR-016 PG-07 KPR-017 KPR-018 EM-02 NT-09',
    'Au registre: A-124',
    'Écarts à traiter: A-124',
  ])
  expect(proposed(worksheet)).toEqual(['postpone A-124 2026-07-24 — EM-02'])
})

test('the agent hands over an agenda of seven sections, with reminders that can join it', () => {
  const { prepare, reminders } = WORKSHEETS
  expect(prepare).toMatchObject({ id: 'f-kpr-f-001', title: 'Ordre du jour — réunion de chantier n°19' })
  expect(prepare.subtitle).toBe('Mercredi 15 juillet à 9h00 · Bungalow OPC — base vie')
  expect(prepare).not.toHaveProperty('model')
  expect(prepare.readPieces).toEqual(DOSSIER.pieces.map((piece) => piece.id))
  expect(outline(prepare)).toEqual([
    '1. Points en retard: A-104 A-118 A-121',
    '2. Échéances de la semaine: A-126 A-098 A-124 A-125',
    '3. Engagements écrits reçus depuis le CR n°17: A-118 A-121 A-124 EM-01',
    '4. Décisions à confirmer: KPR-017 KPR-017 TM-02',
    '5. Réserves ouvertes: KPR-017 KPR-017',
    '6. Suites à donner: KPR-018',
    '7. Présences: KPR-017 A-124',
  ])
  expect(cited(prepare)).toBe('DO-01 EM-03 NT-09 PG-07 EM-02 EM-01 KPR-017 TM-02 MA-05 KPR-018')
  expect(proposed(prepare)).toEqual([...fromCommitments, 'create GO 2026-07-22 — KPR-018', 'archive'])

  expect(cited(reminders)).toBe('DO-01 MA-03 NT-09 EM-03 EM-02 EM-01')
  expect(proposed(reminders)).toEqual(['reminder A-104 — DO-01', 'reminder A-098 — MA-03 NT-09', ...fromCommitments])

  const passages = [prepare, reminders].map(({ citations }) =>
    citations.map(({ excerpts }) => excerpts.length).join(' '),
  )
  expect(passages).toEqual(['1 1 3 2 1 2 6 0 1 1', '1 1 2 1 1 1'])
  for (const { pieceId, excerpts } of [...prepare.citations, ...reminders.citations]) {
    const { text } = DOSSIER.pieces.find((piece) => piece.id === pieceId)!
    for (const excerpt of excerpts) expect(text).toContain(excerpt)
  }
  const ids = [...prepare.proposals, ...reminders.proposals].map((proposal) => proposal.id)
  expect(new Set(ids).size).toBe(12)
})

/** Each section with the reference that each of its lines is about: an action, else a piece; "…" for a mere sentence. */
function outline(worksheet: Worksheet): string[] {
  const pieceRef = new Map(DOSSIER.pieces.map((piece) => [piece.id, piece.ref]))
  const pieceOf = (text: string) => {
    const cite = /\[(\d+)\]/.exec(text)
    return cite && pieceRef.get(worksheet.citations[Number(cite[1]) - 1]!.pieceId)
  }
  const about = (text: string) => /A-\d{3}/.exec(text)?.[0] ?? pieceOf(text) ?? '…'
  const points = (block: WorksheetBlock): string[] => {
    if (block.kind === 'list') return block.items.map((item) => about(inlineText(item)))
    if (block.kind === 'empty') return ['…']
    if (block.kind === 'p') return [about(inlineText(block.inline))]
    if (block.columns[0] === '') {
      return block.rows.map(([, a, b]) => `${inlineText(a!)}/${inlineText(b!)}`.replaceAll(', ', ','))
    }
    return block.rows.map((row) => about(row.map(inlineText).join(' ')))
  }
  return worksheet.sections.map(({ title, blocks }) => `${title}: ${blocks.flatMap(points).join(' ')}`)
}

/** The pieces that a worksheet cites, in the order of their numbers. */
function cited({ citations }: Pick<Worksheet, 'citations'>): string {
  return citations.map(({ pieceId }) => DOSSIER.pieces.find((piece) => piece.id === pieceId)!.ref).join(' ')
}

function proposed(worksheet: Pick<Worksheet, 'citations' | 'proposals'>): string[] {
  const pieces = cited(worksheet).split(' ')
  return worksheet.proposals.map((proposal) => {
    const sources = proposal.cites.map((n) => pieces[n - 1]).join(' ')
    switch (proposal.kind) {
      case 'close':
        return `close ${proposal.ref} — ${sources}`
      case 'postpone':
        return `postpone ${proposal.ref} ${proposal.newDeadline} — ${sources}`
      case 'create':
        return `create ${[proposal.tradeCode, proposal.deadline, proposal.emailId].filter(Boolean).join(' ')} — ${sources}`
      case 'reminder':
        return `reminder ${proposal.refs.join(' ')} — ${sources}`
      case 'archive':
        return 'archive'
    }
  })
}
