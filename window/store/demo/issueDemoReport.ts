import { PEOPLE } from '../../../core/demo/demoPeople.ts'
import type { Report } from '../../../core/siteRecords.ts'
import { time } from '../interfaceDates.ts'
import { activity } from '../writeJournal.ts'
import { addPiece } from '../pieces/addPiece.ts'
import { closeAction, createAction, postponeAction } from '../register/changeActions.ts'
import { stakeholderOfNew } from '../register/changeStakeholders.ts'
import { registerCtx } from '../siteContext.ts'
import { set } from '../state.ts'

// The meeting report that the demonstration issues on its day.

// What other scenes of the morning propose too is worded alike, so that the register takes it only once.
export const GLAZING = 'Remplacer sans surcoût le vitrage rayé du séjour du B24 (CCTP, article 5.2)'
export const REVISED_DRAWINGS = 'Indice D des plans EXE réservations R+3 — trémie CVC palier C décalée de 15 cm'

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

/** Issues the report of the day, once, with what the meeting decided about the register. */
export function addReport(): void {
  set((state) => {
    const { number, reference, summary, openActions } = REPORT_19
    if (state.reports.some((report) => report.number === number)) return
    const diffusedAt = time(state.today)
    const report: Report = {
      id: 'cr-kpr-019',
      siteId: state.site.id,
      number,
      reference,
      type: 'site-meeting',
      date: state.today,
      title: 'Réunion de chantier n°19',
      status: 'issued',
      authorId: state.site.coordinatorReferentId,
      summary,
      attendees: [],
      decisions: [],
      defects: [],
      sources: [
        { kind: 'audio', label: 'Réunion enregistrée', meta: '52 min' },
        { kind: 'note', label: 'Notes de séance', meta: '2 pages' },
      ],
      diffusionCount: 16,
      diffusedAt,
      integrityHash: '7c2e…a91f',
    }
    state.reports = [report, ...state.reports]
    addPiece(state, {
      id: report.id,
      siteId: report.siteId,
      kind: 'report',
      ref: reference,
      title: report.title,
      date: diffusedAt,
      meta: 'réunion de chantier · 16 dest.',
      text: summary,
      refs: ['A-124', 'A-126', 'A-098', 'A-121'],
    })

    const register = { ...registerCtx(state), inMeeting: true as const }
    activity(register, 'report-issued', `CR ${reference} diffusé`, '16 destinataires — réunion de chantier n°19')
    // The user may have dealt with these actions before the report was issued.
    const open = (ref: string) => register.actions.find((action) => action.ref === ref && action.status === 'open')
    if (open('A-121')) closeAction(register, 'A-121', 'alimentation provisoire stabilisée — CR n°19')
    const delivery = open('A-124')
    if (delivery && delivery.deadline !== '2026-07-24') {
      postponeAction(register, 'A-124', '2026-07-24', 'acté en séance — CR n°19')
    }
    for (const { description, trade: tradeCode, owner, deadline } of openActions) {
      if (register.actions.some((action) => action.description === description)) continue
      const stakeholderId = stakeholderOfNew(state, { owner, tradeCode })?.id
      createAction(register, { description, tradeCode, owner, deadline, source: 'meeting', stakeholderId })
    }
  })
}
