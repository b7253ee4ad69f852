// The register of the demonstration site, in the order of the references.

import type { ActionEntry } from '../siteRecords.ts'
import { DEMO_SITE_ID } from '../settings.ts'
import { type ContractedTrade, PEOPLE } from './demoPeople.ts'

/**
 * The references run upwards, and the highest, A-127, makes A-128 the next free one, which
 * REPORT_19 already uses for its first new action. A postponement keeps the deadline that it
 * replaced, so the entry's own deadline is the latest: A-098 moved from 9 June to 23 June, 7 July
 * and then 17 July. Each report number here feeds the frozen part of that report, so moving one
 * changes the dossier's reports too.
 */
export const DEMO_ACTIONS: ActionEntry[] = [
  action('A-092', 'CVC', 'Transmettre les PV d’essais d’étanchéité à l’air des logements témoins', {
    openedInReport: 11,
    deadline: '2026-06-26',
    closedInReport: 16,
    postponements: [{ report: 14, previousDeadline: '2026-06-16', reason: 'infiltromètre indisponible' }],
  }),
  action('A-098', 'ETA', 'Reprendre l’étanchéité des acrotères de la zone B, relevés non conformes', {
    openedInReport: 11,
    deadline: '2026-07-17',
    postponements: [
      { report: 13, previousDeadline: '2026-06-09', reason: 'intempéries' },
      { report: 15, previousDeadline: '2026-06-23', reason: 'pas de nacelle disponible' },
      { report: 17, previousDeadline: '2026-07-07' },
    ],
  }),
  action('A-101', 'SER', 'Poser les garde-corps provisoires des baies du R+3', {
    openedInReport: 12,
    deadline: '2026-06-30',
    closedInReport: 17,
    source: 'visit',
  }),
  action('A-104', 'GO', 'Remettre la partie A du DOE gros œuvre, plans de récolement compris', {
    openedInReport: 12,
    deadline: '2026-07-10',
    postponements: [{ report: 16, previousDeadline: '2026-06-30', reason: 'relevé de récolement en cours' }],
  }),
  action('A-113', 'MIN', 'Faire valider par l’architecte la porte palière témoin posée en cage A', {
    openedInReport: 14,
    deadline: '2026-06-23',
    closedInReport: 16,
  }),
  action('A-115', 'ASC', 'Commander au gestionnaire de réseau le branchement définitif de l’ascenseur', {
    openedInReport: 14,
    deadline: '2026-07-03',
    closedInReport: 17,
  }),
  action('A-118', 'CVC', 'Diffuser les plans de réservation des gaines techniques du R+3', {
    openedInReport: 15,
    deadline: '2026-07-10',
  }),
  action('A-121', 'ELEC', 'Refaire l’alimentation provisoire de la cage C, qui disjoncte à répétition', {
    openedInReport: 16,
    deadline: '2026-07-14',
  }),
  action('A-124', 'MEX', 'Livrer les menuiseries extérieures de la cage C', {
    openedInReport: 16,
    deadline: '2026-07-17',
  }),
  action('A-125', 'PLA', 'Fermer les gaines palières du R+1 après passage des réseaux CVC', {
    openedInReport: 17,
    deadline: '2026-07-21',
  }),
  action('A-126', 'OPC', 'Mettre à jour le planning TCE avec le retard des menuiseries de la cage C', {
    openedInReport: 17,
    deadline: '2026-07-16',
  }),
  action('A-127', 'PEI', 'Soumettre à l’architecte les échantillons de teintes des cages A et B', {
    openedInReport: 17,
    deadline: '2026-07-24',
  }),
]

/** An action opened in a meeting, owned by the trade's contact; the coordinator's own has no stakeholder. */
function action(
  ref: string,
  trade: ContractedTrade | 'OPC',
  description: string,
  life: Pick<ActionEntry, 'openedInReport' | 'deadline'> &
    Partial<Pick<ActionEntry, 'closedInReport' | 'postponements' | 'source'>>,
): ActionEntry {
  // The spread of life comes last, so the empty postponements and the source 'meeting' above it
  // are only defaults: A-101 passes 'visit' and keeps it. Status is not passed in but follows from
  // closedInReport, so the two cannot disagree: A-092 has 16 and is closed, A-098 has none and is
  // open. For 'A-092' and 'CVC' the ids become 'a-kpr-092' and 'i-kpr-cvc'; the second must stay
  // spelt as contractor() in demoPeople.ts builds it, or the action loses its stakeholder.
  return {
    id: `a-kpr-${ref.slice(2)}`,
    siteId: DEMO_SITE_ID,
    ref,
    description,
    tradeCode: trade,
    ...(trade === 'OPC'
      ? { owner: PEOPLE.director }
      : { stakeholderId: `i-kpr-${trade.toLowerCase()}`, owner: PEOPLE[trade] }),
    status: life.closedInReport ? 'closed' : 'open',
    postponements: [],
    source: 'meeting',
    ...life,
  }
}
