// The six standard questions on the demonstration site, as a coordinator would check them against its register.

import { expect, test } from 'vitest'
import { DOSSIER } from '../demo/dossier.ts'
import { inlineText } from '../pieces.ts'
import { deriveRegister } from '../register.ts'
import type { Language } from '../records.ts'
import type { JudgedFacts, Worksheet, WorksheetBlock, WorksheetContext } from '../worksheetRecords.ts'
import { compose } from './compose.ts'

function demonstration(language: Language): WorksheetContext {
  return {
    ...DOSSIER,
    language,
    register: deriveRegister(DOSSIER.actions, DOSSIER.today),
    processed: new Set(),
  }
}

const fromCommitments = ['close A-118', 'postpone A-121 2026-07-16', 'postpone A-124 2026-07-24', 'create 2026-07-15']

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
    proposals: fromCommitments,
  },
  {
    fr: ['Quels points traînent au registre ?', 'Points en souffrance'],
    en: ['Which points are dragging in the register?', 'Outstanding points'],
    sections: {
      '7 points en souffrance | 7 outstanding points': 'A-098 A-104 A-118 A-121 A-126 A-124 A-125',
      'Chaînes de report | Postponement chains': 'A-098',
    },
    proposals: [...fromCommitments, 'reminder A-104', 'reminder A-098'],
  },
  {
    fr: ['Rédige les relances à envoyer cette semaine.', 'Relances de la semaine'],
    en: ['Draft the reminders to send this week.', 'This week’s reminders'],
    sections: {
      '2 relances à envoyer | 2 reminders to send': 'A-104 A-098 …',
      'Pas de relance — engagement écrit reçu | No reminder — written commitment received': 'A-118 A-121 A-124 EM-01 …',
      'Vos propres échéances | Your own deadlines': 'A-126',
    },
    proposals: ['reminder A-104', 'reminder A-098', ...fromCommitments],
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
    proposals: [...fromCommitments, 'reminder A-098'],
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
    expect(worksheet.proposals.map(gistOfProposal)).toEqual(expected.proposals)
  }
})

test('"où en est a-098" tells its story from the 8 pieces that name it, and proposes nothing', () => {
  const worksheet = compose(demonstration('fr'), 'où en est a-098', 'F-001')
  expect(worksheet.subtitle).toBe('où en est a-098')
  expect(outline(worksheet)).toEqual([
    'Réponse: A-098 NT-09',
    'Historique des pièces: MA-03 KPR-011 KPR-013 KPR-015 PG-07 KPR-017 PH-22 NT-09',
  ])
  expect(worksheet.proposals).toEqual([])
})

test('"Quand est livrée la cage C ?" finds the pieces that speak of the delivery and the promise to move it', () => {
  const worksheet = compose(demonstration('fr'), 'Quand est livrée la cage C ?', 'F-000', '09:00:00')
  const read = worksheet.readPieces.map((id) => DOSSIER.pieces.find((piece) => piece.id === id)!.ref)
  expect(read).toEqual(expect.arrayContaining(['EM-02', 'NT-09', 'PG-07', 'KPR-016', 'KPR-017', 'KPR-018', 'MA-05']))
  expect(worksheet.proposals.map(gistOfProposal)).toContain('postpone A-124 2026-07-24')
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

function gistOfProposal(proposal: Worksheet['proposals'][number]): string {
  switch (proposal.kind) {
    case 'close':
      return `close ${proposal.ref}`
    case 'postpone':
      return `postpone ${proposal.ref} ${proposal.newDeadline}`
    case 'create':
      return `create ${proposal.deadline}`
    case 'reminder':
      return `reminder ${proposal.refs.join(' ')}`
    case 'archive':
      return 'archive'
  }
}
