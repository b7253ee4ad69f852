// An ordinary small site for the tests of this folder. A test names only what matters to it.

import { addDaysIso } from '../dates.ts'
import type { ActionEntry, ActionView, Commitment, Piece, Report, Stakeholder } from '../siteRecords.ts'
import { deriveActionView } from '../register/lateOrDueSoon.ts'
import type { WorksheetContext } from '../worksheetRecords.ts'

export const TODAY = '2026-07-15'

export function inDays(days: number): string {
  return addDaysIso(TODAY, days)
}

export function aSite(parts: Partial<WorksheetContext> = {}): WorksheetContext {
  return {
    language: 'fr',
    site: {
      id: 'kpr',
      code: 'KPR',
      name: 'Les Tilleuls',
      commune: '',
      description: '',
      client: '',
      designer: '',
      phase: 'structural-work',
      progress: 40,
      meetingCadence: 'le mardi à 9h30',
      coordinatorReferentId: 'opc',
      expectedDelivery: '',
    },
    firm: {
      id: 'cabinet',
      branding: { name: 'Cabinet Morel', accent: 'brique', footerLine: '', whiteLabel: false },
      members: [{ id: 'opc', name: 'Jeanne Morel', role: 'Coordinatrice', initials: 'JM', accessRole: 'owner' }],
    },
    today: TODAY,
    pieces: [],
    register: [],
    reports: [],
    emails: [],
    stakeholders: [],
    teams: [],
    processed: new Set(),
    ...parts,
  }
}

export function anAction(ref: string, entry: Partial<ActionEntry> = {}): ActionView {
  const action: ActionEntry = {
    id: `a-kpr-${ref.toLowerCase()}`,
    siteId: 'kpr',
    ref,
    description: 'Poser les garde-corps',
    tradeCode: 'SER',
    owner: 'Paul Petit',
    openedInReport: 1,
    status: 'open',
    postponements: [],
    source: 'meeting',
    ...entry,
  }
  return deriveActionView(action, TODAY)
}

/** An action that moved so many times, each time in another report. */
export function postponed(times: number): Pick<ActionEntry, 'postponements'> {
  return {
    postponements: Array.from({ length: times }, (_, i) => ({ report: i + 2, previousDeadline: inDays(i - 30) })),
  }
}

export function aPiece(ref: string, piece: Partial<Piece> = {}): Piece {
  return {
    id: ref.toLowerCase(),
    siteId: 'kpr',
    kind: 'note',
    ref,
    title: `Pièce ${ref}`,
    date: '2026-07-13',
    meta: '',
    text: 'Rien à signaler.',
    refs: [],
    ...piece,
  }
}

export function aCommitment(commitment: Partial<Commitment> = {}): Commitment {
  return { description: 'Poser la porte', owner: 'Paul Petit', disposition: 'new-action', ...commitment }
}

export function aReport(number: number, report: Partial<Report> = {}): Report {
  return {
    id: `cr-${number}`,
    siteId: 'kpr',
    number,
    reference: `KPR-${String(number).padStart(3, '0')}`,
    type: 'site-meeting',
    date: inDays(7 * (number - 6)),
    title: `Réunion de chantier n°${number}`,
    status: 'issued',
    authorId: 'opc',
    summary: '',
    attendees: [],
    decisions: [],
    defects: [],
    sources: [],
    ...report,
  }
}

export function aStakeholder(tradeCode: string, stakeholder: Partial<Stakeholder> = {}): Stakeholder {
  return {
    id: `i-${tradeCode.toLowerCase()}`,
    siteId: 'kpr',
    tradeCode,
    company: `Entreprise ${tradeCode}`,
    contact: 'Paul Petit',
    email: 'p.petit@example.fr',
    summoned: true,
    receives: 'all',
    ...stakeholder,
  }
}
