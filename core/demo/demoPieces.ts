// The pieces of the demonstration dossier: what was filed by hand, what derives from the reports, the e-mails and the online
// meetings, and what comes from the site on its day.

import { formatDateShort } from '../dates.ts'
import { emailPiece, reportPiece } from '../reportsAndMailsInFeed.ts'
import { sortFeed } from '../feedOrder.ts'
import type { ActionView, MailboxEmail, OnlineMeeting, Piece, Report, IsoDay } from '../siteRecords.ts'
import { DEMO_SITE_ID } from '../settings.ts'
import { wordingFor } from '../wording/wording.ts'
import { COMPANIES, PEOPLE } from './demoPeople.ts'

/** The whole feed, newest first. */
export function demoPieces(
  register: readonly ActionView[],
  reports: readonly Report[],
  emails: readonly MailboxEmail[],
  meetings: readonly OnlineMeeting[],
): Piece[] {
  // The e-mails and the meetings get their numbers before sorting, from their place in lists that
  // must come newest first: with three e-mails, i = 0 gives 3 and so EM-03, i = 2 gives 1 and so
  // EM-01. The filed pieces receive their siteId on a copy, so the constant stays as written,
  // though the arrays inside are still shared with it. FILED_PIECES is declared further down,
  // which works because this function runs only once the module has loaded; a call from the top of
  // this module would fail.
  return sortFeed([
    ...reports.map((report) => reportPiece(report, register, 'fr')),
    ...emails.map((email, i) => emailPiece(email, emails.length - i, 'à trier')),
    ...meetings.map((meeting, i) => meetingPiece(meeting, meetings.length - i)),
    ...FILED_PIECES.map((piece) => ({ ...piece, siteId: DEMO_SITE_ID })),
  ])
}

/**
 * Turns an online meeting into a feed piece. The index counts from 1 for the oldest, so a newer
 * meeting takes the next number and leaves the earlier references as they were. The safety
 * meeting, with index 1, becomes TM-01 with the meta '10h00 · 31 min · 3 participants'.
 */
function meetingPiece(meeting: OnlineMeeting, index: number): Piece {
  // The wording is asked for in French whatever the settings say, to agree with the rest of the
  // dossier, whose texts are written in French.
  const { teamsText, teamsStatus } = wordingFor('fr').pieces
  // The piece takes over the meeting's own id, so the two can be matched by it. The reportId is
  // there only for a meeting that has produced a report.
  const { id, siteId, title, date, time, durationMin, participants, botStatus, reportId } = meeting
  // One status is spelt 'report-generated' in the record but reportGenerated in the wording, so it
  // needs its own branch. The others, such as 'confirmed', are looked up under their own name; a
  // new status whose wording key is spelt differently needs a branch as well.
  const status = botStatus === 'report-generated' ? teamsStatus.reportGenerated : teamsStatus[botStatus]
  // The date is the day alone; the hour goes into the meta and the text, so the feed sorts this
  // piece without knowing its time. Spreading an undefined reportId adds nothing, so a meeting
  // without a report has no href key at all, while the safety meeting links to 'cr-kpr-018' under
  // its site. The refs stay empty, as a meeting record names no actions.
  return {
    id,
    siteId,
    kind: 'teams',
    ref: `TM-${String(index).padStart(2, '0')}`,
    title,
    date,
    meta: `${time} · ${durationMin} min · ${participants.length} participants`,
    text: teamsText(formatDateShort(date, 'fr'), time, durationMin, participants.join(', '), status),
    refs: [],
    ...(reportId && { href: `/chantiers/${siteId}/cr/${reportId}` }),
  }
}

/**
 * These texts tell one story with the register and the mailbox, so a date changed in one place
 * must be followed through the others. PG-07 gives 17 July for the delivery to cage C, the
 * deadline of A-124, which the second e-mail then moves to 24 July. NT-09 proposes 16 July for
 * A-121, whose deadline was 14 July. In MA-03, 1/1000 of 186 400 € is 186,40 € a day, and the
 * limit of 5 %, 9 320 €, is reached after 50 days. Each entry in refs names an action of
 * DEMO_ACTIONS.
 */
const FILED_PIECES: Omit<Piece, 'siteId'>[] = [
  {
    id: 'pc-kpr-nt-1307',
    kind: 'note',
    ref: 'NT-09',
    title: 'Note de visite — cage C et zone B',
    date: '2026-07-13T16:05:00',
    meta: 'dictée · 32 s · app mobile',
    author: PEOPLE.assistant,
    text: `Cage C, l’armoire provisoire a encore disjoncté deux fois ce matin ; l’électricien prévoit de remplacer le différentiel jeudi 16 juillet au matin. Zone B, la nacelle est arrivée et l’étancheur annonce la reprise des acrotères pour mardi, malgré le 14 juillet. Personne de ${COMPANIES.MEX} sur site, et aucune livraison annoncée à la base vie pour la cage C.`,
    refs: ['A-121', 'A-098', 'A-124'],
    commitments: [
      {
        description: 'Remplacer le différentiel de l’armoire provisoire de la cage C jeudi matin',
        owner: PEOPLE.ELEC,
        deadline: '2026-07-16',
        tradeCode: 'ELEC',
        actionRef: 'A-121',
        disposition: 'postpone-deadline',
      },
    ],
    commitmentsProcessed: false,
  },
  {
    id: 'pc-kpr-ph-1307',
    kind: 'photos',
    ref: 'PH-22',
    title: 'Visite du 13 juillet — cage C, R+3 et zone B',
    date: '2026-07-13T15:40:00',
    meta: '6 photos · app mobile',
    author: PEOPLE.assistant,
    text: 'Cage C : l’armoire provisoire a de nouveau disjoncté, deux fois dans la matinée. R+3 : les garde-corps provisoires sont en place et conformes devant toutes les baies. Zone B : la nacelle est au pied de la façade, la reprise de l’étanchéité des acrotères n’a pas commencé.',
    refs: ['A-121', 'A-101', 'A-098'],
  },
  {
    id: 'pc-kpr-pl-exe-c',
    kind: 'plan',
    ref: 'PL-14',
    title: 'Plans EXE — réservations des gaines R+3, indice C',
    date: '2026-07-10',
    meta: `4 folios · GED, zone EXE · ${COMPANIES.CVC}`,
    author: COMPANIES.CVC,
    file: 'KPR_EXE_reservations_R3_indC.pdf',
    text: 'Plans d’exécution des réservations de gaines du R+3, indice C, déposés le 10 juillet sur la GED du chantier. Quatre folios : gaines palières des cages A et B, gaine palière de la cage C, trémies CVC, réservations à carotter en plancher haut du R+3. Visa MOE attendu ; délai contractuel d’observation : 48 heures.',
    refs: ['A-118'],
  },
  {
    id: 'pc-kpr-doe-go',
    kind: 'doe',
    ref: 'DO-01',
    title: 'DOE gros œuvre, partie A — sommaire provisoire',
    date: '2026-07-08',
    meta: `14 pages · ${COMPANIES.GO}`,
    author: COMPANIES.GO,
    file: 'KPR_DOE_GO_partie_A_sommaire.pdf',
    text: 'Sommaire provisoire transmis le 8 juillet : la remise est partielle. Plans de récolement de la partie A : reçus du sous-sol au R+2 ; ceux du R+3 et du R+4 manquent, le relevé est en cours. Notes de calcul et PV d’essais béton : dossier complet. Les plans des deux derniers niveaux suivront le relevé du géomètre.',
    refs: ['A-104'],
  },
  {
    id: 'pc-kpr-ph-0707',
    kind: 'photos',
    ref: 'PH-21',
    title: 'Visite du 7 juillet — R+2 et R+3',
    date: '2026-07-07',
    meta: '9 photos · réunion n°17',
    author: PEOPLE.director,
    text: 'Logement B24 : rayure profonde sur le vitrage du séjour. Cage A : enduit fissuré au plafond du palier, R+1. Logement C31 : sous-face du balcon reprise, sèche et conforme. Cage C : armoire provisoire, différentiel déclenché pendant la visite, éclairage du palier éteint. Photos prises avant la réunion.',
    refs: ['A-121'],
  },
  {
    id: 'pc-kpr-pg-07',
    kind: 'schedule',
    ref: 'PG-07',
    title: 'Planning tous corps d’état — indice 7',
    date: '2026-07-05',
    meta: '1 page · Gantt · indice 7',
    author: PEOPLE.director,
    file: 'KPR_planning_TCE_ind7.pdf',
    text: 'Menuiseries extérieures de la cage C : livraison semaine 29, le 17 juillet, pose semaine 30, du 20 au 24 juillet. Cloisons du R+1 terminées semaine 30. Gaines palières du R+1 fermées semaine 31, après les réseaux CVC. Reprise des acrotères de la zone B semaine 29, dernière fenêtre avant pénalités. Faïences à partir de la semaine 32, après visa du calepinage. Teintes des cages A et B à choisir avant la peinture. Chemin critique : menuiseries, cloisons, enduits et peinture de la cage C.',
    refs: ['A-124', 'A-125', 'A-126', 'A-098', 'A-127'],
  },
  {
    id: 'pc-kpr-pl-faiences',
    kind: 'plan',
    ref: 'PL-12',
    title: 'Calepinage des faïences de salle de bains',
    date: '2026-07-03',
    meta: `2 folios · ${COMPANIES.designer}`,
    author: COMPANIES.designer,
    file: 'KPR_calepinage_faiences_SDB.pdf',
    text: 'Calepinage des salles de bains, deux variantes soumises par l’architecte. Variante 1 : pose droite, faïence toute hauteur. Variante 2 : pose horizontale jusqu’à 1,20 m, frise de finition et peinture au-dessus. Annoté après la réunion du 7 juillet : variante 2 retenue, à confirmer une fois posée dans un logement témoin, avant toute commande.',
    refs: [],
  },
  {
    id: 'pc-kpr-pv-air',
    kind: 'pv',
    ref: 'PV-04',
    title: 'Essais d’étanchéité à l’air — logements témoins',
    date: '2026-06-26',
    meta: `6 pages · ${COMPANIES.CVC} · 2 logements`,
    author: COMPANIES.CVC,
    file: 'KPR_PV_essais_air_temoins.pdf',
    text: 'Essais du 26 juin dans les logements témoins A11 et A12. Perméabilité mesurée : 0,82 et 0,88 m³/(h.m²), pour un objectif RE2020 de 1,00 ; les deux résultats sont conformes. Réserve : calfeutrement des traversées de plancher à reprendre dans les gaines techniques, avant les essais définitifs.',
    refs: ['A-092'],
  },
  {
    id: 'pc-kpr-ma-eta',
    kind: 'contract',
    ref: 'MA-03',
    title: 'Marché étanchéité — CCAP',
    date: '2025-11-18',
    meta: '38 pages · acte d’engagement et CCAP',
    author: COMPANIES.client,
    file: 'KPR_marche_ETA_CCAP.pdf',
    text: `Lot étanchéité, titulaire ${COMPANIES.ETA}, montant du marché 186 400 € HT. Article 4.1 — Pénalités de retard : 1/1000e du montant du marché par jour calendaire de retard sur une date contractuelle notifiée par l’OPC, dans la limite de 5 % de ce montant. Article 4.6 — Toute reprise d’un ouvrage non conforme fait l’objet d’une date contractuelle, notifiée dans un compte-rendu de réunion de chantier.`,
    refs: ['A-098'],
  },
  {
    id: 'pc-kpr-ma-mex',
    kind: 'contract',
    ref: 'MA-05',
    title: 'CCTP menuiseries extérieures',
    date: '2025-10-02',
    meta: '52 pages · CCTP',
    author: COMPANIES.designer,
    file: 'KPR_CCTP_MEX.pdf',
    text: 'Séjours : châssis aluminium à rupture de pont thermique, double vitrage peu émissif, feuilleté 44.2. Article 5.2 — Tout vitrage rayé ou ébréché avant la réception est remplacé par le titulaire, sans supplément de prix. Article 6.1 — Livraison cage par cage, dans un délai contractuel de dix semaines après le visa des plans d’atelier.',
    refs: ['A-124'],
  },
]

/** The photos and the dictated note of the morning's visit. */
export function fieldPieces(siteId: string, today: IsoDay): Piece[] {
  // Both pieces are spread from this object and so hold the same refs array: changing it in place
  // through one would change the other. A new array is made on each call, so nothing carries over
  // to the next.
  const common = { siteId, author: PEOPLE.assistant, refs: ['A-121', 'A-098'] }
  // These two are not part of demoPieces(), so its 25 pieces do not count them; the caller adds
  // them. Their references follow on from PH-22 and NT-09 there. With today at '2026-07-15' the
  // photos are dated '2026-07-15T08:41:00' and the note six minutes later, both before the meeting
  // at 9h00. The ids depend on the site alone, so a second call for the same site returns the same
  // ids. The note's commitment closes A-121, for which NT-09 had only proposed a later deadline.
  return [
    {
      ...common,
      id: `pc-${siteId}-ph-23`,
      kind: 'photos',
      ref: 'PH-23',
      title: 'Photos de visite — ce matin, avant réunion',
      date: `${today}T08:41:00`,
      meta: `6 photos · ${PEOPLE.assistant} · app mobile`,
      text: 'Visite de 8h30. Cage C : l’alimentation provisoire tient, avec un différentiel neuf dans le coffret. Zone B : la reprise des acrotères a commencé. Logement B24 : le vitrage rayé du séjour est toujours en place. Cage A : l’enduit repris au plafond du palier sèche.',
    },
    {
      ...common,
      id: `pc-${siteId}-nt-10`,
      kind: 'note',
      ref: 'NT-10',
      title: 'Note dictée — ce matin, avant réunion',
      date: `${today}T08:47:00`,
      meta: 'dictée · 48 s · app mobile',
      file: 'Visite de 8h30.txt',
      text: `8h47. ${PEOPLE.ELEC} confirme que le différentiel du coffret de la cage C est remplacé : l’alimentation provisoire ne disjoncte plus. En zone B, la reprise des acrotères est en cours, ${PEOPLE.ETA} annonce la fin pour vendredi 17. Le vitrage du B24 attend toujours son remplacement.`,
      commitments: [
        {
          description: 'Différentiel du coffret cage C remplacé — alimentation provisoire stable',
          owner: PEOPLE.ELEC,
          tradeCode: 'ELEC',
          actionRef: 'A-121',
          disposition: 'close-action',
        },
      ],
    },
  ]
}
