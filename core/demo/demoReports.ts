// The reports of the demonstration site: the ten that it comes with, newest first, then the one of its day.

import type { ActionView, IsoDay, Report, ReportAttendee } from '../siteRecords.ts'
import { reportSections } from '../reports/actionsInReport.ts'
import { formatReportRef } from '../reports/reportNumbering.ts'
import { DEMO_SITE_ID } from '../settings.ts'
import { wordingFor } from '../wording/wording.ts'
import { COMPANIES, PEOPLE } from './demoPeople.ts'
import { DEMO_SITE } from './demoSites.ts'

const { meetingTitle, defaultMeetingTime, defaultMeetingPlace } = wordingFor('fr').report

export const SAFETY_POINT = 'Point SPS mensuel — sécurité du site'

/** The reports, each meeting with the part of the register that it froze. */
export function demoReports(register: readonly ActionView[]): Report[] {
  return [safetyPoint(), lastMeeting(), ...EARLIER_MEETINGS.map(earlierMeeting)].map((report) => ({
    ...report,
    frozenActions:
      report.type === 'site-meeting' ? reportSections(register, report.number) : { opened: [], carriedOver: [] },
  }))
}

function safetyPoint(): Report {
  return {
    ...issued(18, '2026-07-09', '2026-07-09T11:02:00', 'b07d…4e15'),
    type: 'teams-meeting',
    title: SAFETY_POINT,
    authorId: 'youenn-prado',
    summary:
      'Point mensuel avec la coordonnatrice SPS : le registre-journal est à jour. Les garde-corps provisoires du R+3 sont posés et conformes, l’observation de juin est levée. Les livraisons de la cage C demandent un plan de circulation spécifique.',
    attendees: [
      present(PEOPLE.assistant, 'Assistant technique', COMPANIES.coordinator),
      present(PEOPLE.safety, 'Coordonnatrice SPS', COMPANIES.safety),
      present(PEOPLE.GO, 'Conducteur de travaux', COMPANIES.GO),
    ],
    decisions: [
      {
        description: 'Joindre un plan de circulation spécifique au planning de livraison des menuiseries de la cage C.',
      },
    ],
    sources: [{ kind: 'teams', label: 'Réunion Teams', meta: '31 min · compte-rendu généré' }],
  }
}

function lastMeeting(): Report {
  return {
    ...issued(17, '2026-07-07', '2026-07-07T18:20:00', '4f2ac…9c1e'),
    summary:
      'L’avancement suit le planning tous corps d’état, sauf les menuiseries extérieures de la cage C : leur date de livraison n’est toujours pas confirmée et le point remonte à la maîtrise d’ouvrage. Le calepinage des faïences de salle de bains est retenu dans sa variante 2, à confirmer après la pose dans un logement témoin. La reprise des acrotères de la zone B est recalée au 17 juillet, dernière date avant les pénalités du marché.',
    attendees: [
      present(PEOPLE.director, 'Coordinatrice OPC', COMPANIES.coordinator),
      present(PEOPLE.designer, 'Architecte', COMPANIES.designer),
      { ...present(PEOPLE.client, 'Représentant du maître d’ouvrage', COMPANIES.client), status: 'excused' },
      present(PEOPLE.GO, 'Conducteur de travaux', COMPANIES.GO),
      present(PEOPLE.CVC, 'Chargée d’affaires', COMPANIES.CVC),
      present(PEOPLE.ELEC, 'Chef de chantier', COMPANIES.ELEC),
      { ...present(PEOPLE.MEX, 'Conducteur de travaux', COMPANIES.MEX), status: 'absent' },
      present(PEOPLE.PLA, 'Gérante', COMPANIES.PLA),
      present(PEOPLE.ETA, 'Chef d’équipe', COMPANIES.ETA),
    ],
    decisions: [
      {
        description:
          'Faïences : la variante 2 du calepinage est retenue, à confirmer après la pose dans le logement témoin.',
        context: 'L’architecte préfère la variante 2 des deux calepinages présentés ; la pose témoin est en cours.',
      },
      {
        description:
          'Menuiseries de la cage C : sans date de livraison confirmée sous 8 jours, le point est porté à la maîtrise d’ouvrage.',
        context: 'Lot MEX absent non excusé, troisième relance.',
      },
      { description: 'La réunion du mardi 14 juillet, jour férié, est décalée au mercredi 15 juillet.' },
    ],
    defects: [
      {
        id: 'res-kpr-031',
        description: 'Rayure profonde sur un vitrage de séjour, remplacement à programmer',
        location: 'logement B24, R+2',
        tradeCode: 'MEX',
        severity: 'medium',
        status: 'open',
      },
      {
        id: 'res-kpr-032',
        description: 'Enduit fissuré au plafond du palier',
        location: 'cage A, R+1',
        tradeCode: 'PLA',
        severity: 'low',
        status: 'open',
      },
      {
        id: 'res-kpr-028',
        description: 'Infiltration sous le balcon, reprise contrôlée conforme',
        location: 'logement C31, R+3',
        tradeCode: 'ETA',
        severity: 'high',
        status: 'cleared',
      },
    ],
    nextMeeting: { date: '2026-07-15', time: defaultMeetingTime, place: `${defaultMeetingPlace} — base vie` },
    sources: [
      { kind: 'audio', label: 'Réunion enregistrée', meta: '52 min' },
      { kind: 'photo', label: 'Photos de visite', meta: '9 photos · R+2 et R+3' },
      { kind: 'note', label: 'Notes de séance', meta: '2 pages' },
    ],
  }
}

type EarlierMeeting = [number: number, date: IsoDay, minutes: number, integrityHash: string, summary: string]

const EARLIER_MEETINGS: EarlierMeeting[] = [
  [16, '2026-06-30', 47, 'e91b…03d7', 'Cage C : l’armoire disjoncte — livraison des menuiseries non confirmée'],
  [15, '2026-06-23', 44, '7a60…c2f8', 'Réservations des gaines du R+3 attendues — pas de nacelle en zone B'],
  [14, '2026-06-16', 46, '1dc45…8ab0', 'Porte palière témoin posée en cage A — branchement ascenseur à commander'],
  [13, '2026-06-09', 43, '95fe…617c', 'Reprise des acrotères reportée, intempéries — calepinage soumis au visa'],
  [12, '2026-06-02', 45, 'c83a…2e94', 'DOE gros œuvre à constituer — garde-corps provisoires du R+3 à poser'],
  [11, '2026-05-26', 48, '0b7f2…d5a1', 'Relevés non conformes en zone B — mode opératoire de reprise demandé'],
  [10, '2026-05-19', 42, '6e1d…f490', 'Essais CVC dans les logements témoins — réserves sur les acrotères zone B'],
  [9, '2026-05-12', 45, 'a2c9…7b3e', 'Cloisons du R+1 démarrées — point sur les livraisons de menuiseries'],
]

function earlierMeeting([number, date, minutes, integrityHash, summary]: EarlierMeeting): Report {
  return {
    ...issued(number, date, `${date}T18:05:00`, integrityHash),
    summary,
    sources: [
      { kind: 'audio', label: 'Réunion enregistrée', meta: `${minutes} min` },
      { kind: 'photo', label: 'Photos de visite', meta: '6 photos' },
    ],
  }
}

/** A site meeting led and issued by the director, with nothing recorded yet. */
function issued(number: number, date: IsoDay, diffusedAt: string, integrityHash: string): Report {
  return {
    id: `cr-kpr-${String(number).padStart(3, '0')}`,
    siteId: DEMO_SITE_ID,
    number,
    reference: formatReportRef(DEMO_SITE.code, number),
    type: 'site-meeting',
    date,
    title: meetingTitle(number),
    status: 'issued',
    authorId: DEMO_SITE.coordinatorReferentId,
    summary: '',
    attendees: [],
    decisions: [],
    defects: [],
    sources: [],
    diffusedAt,
    diffusionCount: 16,
    integrityHash,
  }
}

function present(name: string, role: string, company: string): ReportAttendee {
  return { name, role, company, status: 'present' }
}

// What other scenes propose too is worded alike, so that the register takes it only once.
export const GLAZING = 'Remplacer sans surcoût le vitrage rayé du séjour du B24 (CCTP, article 5.2)'
export const REVISED_DRAWINGS = 'Indice D des plans EXE réservations R+3 — trémie CVC palier C décalée de 15 cm'

/** The report that a scene of the morning writes and issues. */
export const REPORT_19 = {
  number: 19,
  reference: 'KPR-019',
  date: '2026-07-15',
  summary:
    'La livraison des menuiseries extérieures de la cage C est confirmée pour le 24 juillet ; la pose passe en semaine 31 et le planning recalé est diffusé sous 48 h. La reprise des acrotères de la zone B a commencé, sa fin est annoncée pour le 17. L’alimentation provisoire de la cage C est stabilisée. Le comparatif des finitions des halls est remis à la maîtrise d’ouvrage pour son comité du 16.',
  present: [
    `${PEOPLE.director} (OPC)`,
    `${PEOPLE.assistant} (OPC)`,
    `${PEOPLE.designer} (MOE)`,
    ...(['GO', 'CVC', 'ELEC', 'PLA', 'ETA'] as const).map((trade) => `${PEOPLE[trade]} (${trade})`),
    `${PEOPLE.safety} (SPS)`,
  ],
  apologies: [`${PEOPLE.client} (MOA)`],
  absent: [`${PEOPLE.MEX} (MEX)`],
  decisions: [
    'La livraison des menuiseries de la cage C est fixée au 24 juillet ; leur pose est recalée en semaine 31.',
    'Le calepinage des faïences, variante 2, est confirmé après la pose dans le logement témoin.',
    'Un plan de circulation est joint au planning de livraison de la cage C.',
  ],
  defects: [
    { description: 'Enduit fissuré au plafond du palier', location: 'Cage A, R+1', trade: 'PLA', status: 'cleared' },
    {
      description: 'Rayure profonde sur un vitrage de séjour',
      location: 'Logement B24, R+2',
      trade: 'MEX',
      status: 'open',
    },
  ] as const,
  next: { date: '2026-07-21', time: '9h00', place: 'Bungalow OPC — base vie' },
  openActions: [
    {
      ref: 'A-128',
      description: 'Diffuser le planning recalé, avec la pose des menuiseries de la cage C en semaine 31',
      owner: PEOPLE.director,
      trade: 'OPC',
      deadline: '2026-07-17',
    },
    {
      ref: 'A-129',
      description: 'Joindre un plan de circulation spécifique au planning de livraison des menuiseries de la cage C',
      owner: PEOPLE.GO,
      trade: 'GO',
      deadline: '2026-07-22',
    },
    {
      ref: 'A-130',
      description: GLAZING,
      owner: PEOPLE.MEX,
      trade: 'MEX',
      deadline: '2026-07-24',
    },
    {
      ref: 'A-131',
      description: REVISED_DRAWINGS,
      owner: PEOPLE.CVC,
      trade: 'CVC',
      deadline: '2026-07-23',
    },
  ],
}
