/*
 * Feeds small sheets to mapRegisterSheets and checks whether each is taken as a list of things to
 * do, left in doubt or turned away. LISTS is keyed by the expected verdict, and each entry holds a
 * name followed by the text of its sheet. That text is flattened into cases, cut into cells and
 * mapped, and the shape of the result is read back as one of the three keys. Many entries differ
 * from a neighbour in a heading or a title alone, so a changed pattern in listKind may move one of
 * them across a border.
 */
import { expect, test } from 'vitest'
import { mapRegisterSheets } from './registerSheet.ts'

/** Lists as they lie in the folders of sites: headings, and a line of each. */
const LISTS: Record<'register' | 'doubtful' | 'other', [name: string, ...lines: string[]][]> = {
  register: [
    [
      'actions',
      'Ref | Action | Owner | Raised | Due | Comments',
      'A-1 | Issue revised drawings | Roy | 01/12/2026 | 15/12/2026 |',
    ],
    ['the least of lists', 'Action | Responsable', 'Poser la porte | Roy'],
    ['tasks without dates', 'Tâche | Entreprise', 'Enduit du hall | Roy'],
    ['who, what, when', 'Quoi | Qui | Quand', 'Nacelle | Marc | 13/12/2026'],
    ['generic headings with a deadline', 'N° | Objet | Entreprise | Échéance', '1 | Base vie | Roy | 13/12/2026'],
    ['generic headings with a status', 'N° | Libellé | Entreprise | État', '1 | Gravats | Roy | à faire'],
    ['defects', 'N° | Localisation | Réserve | Entreprise | Levée le', '1 | Hall | Rayure sur vitrage | Roy |'],
    [
      'defects with a visa',
      'Logement | N° réserve | Libellé | Corps d’état | Visa MOE',
      'A101 | 1 | Prise HS | ELEC |',
    ],
    ['defects named by the title', 'Réserves OPR\nLocal | Désignation | Lot', 'WC | Porte qui frotte | MEN'],
    ['snags', 'Item | Plot | Snag | Responsible | Completed on', '1 | Plot 4 | Door sticks | Roy |'],
    ['remarks of the safety officer', 'Observation | Entreprise | À lever pour le', 'Lisse absente | Roy | 13/12/2026'],
    ['documents to be handed in', 'Document à fournir | Entreprise | Date limite', 'PPSPS | Roy | 12/12/2026'],
    [
      'actions with their price',
      'N° | Action | Entreprise | Montant HT | Échéance',
      '1 | Poser | Roy | 1200 | 25/03/2026',
    ],
    [
      'a column for each meeting',
      'Action | Qui | Délai | 01/12 | 08/12 | 15/12',
      'Enduit | Roy | 12/12/2026 | en cours | |',
    ],
  ],
  doubtful: [
    ['what may be defects', 'Local | Désignation | Entreprise', 'Hall | Vitrage rayé | Roy'],
    [
      'letters, and what is to be done about them',
      'Date | Expéditeur | Objet | Action | Responsable | Échéance',
      '01/12/2026 | Mairie | Voirie | Déplacer la grue | Roy | 12/12/2026',
    ],
    [
      'decisions, and who sees to them',
      'N° | Objet | Décision | Action | Responsable | Échéance',
      '1 | Teinte | RAL 9010 | Commander | Roy | 12/12/2026',
    ],
  ],
  other: [
    [
      'a site diary',
      'Date | Météo | Entreprise | Effectif | Description des travaux',
      '01/12/2026 | Pluie | Roy | 4 | Dalle',
    ],
    ['a diary of tasks', 'Jour | Entreprise | Tâches effectuées | Heures', '01/12/2026 | Roy | Coulage | 8'],
    ['an English diary', 'Date | Crew | Company | Work performed | Notes', '01/12/2026 | 4 | Roy | Slab | none'],
    ['works by weeks', 'Tâche | Entreprise | S23 | S24 | S25 | S26', 'Fondations | Roy | x | x | |'],
    ['works by months', 'Lot | Tâche | Entreprise | Janvier | Février | Mars', '02 | Fondations | Roy | x | x |'],
    ['works by days', 'Tâche | Responsable | 08/06 | 15/06 | 22/06', 'Voiles | Roy | x | x |'],
    ['letters', 'N° | Date | Expéditeur | Destinataire | Objet', '1 | 01/12/2026 | MOE | Roy | Mise en demeure'],
    [
      'letters that wait for a reply',
      'Date | De | À | Objet | Réponse attendue le',
      '01/12/2026 | MOE | Roy | Retard | 15/12/2026',
    ],
    [
      'meetings',
      'Date | Heure | Réunion | Participants | Ordre du jour | Statut',
      '01/12/2026 | 9h | Chantier | tous | Point | Tenue',
    ],
    [
      'decisions',
      'N° | Objet | Décision | Responsable | Date | Statut',
      '1 | Carrelage | 60x60 | MOA | 01/12/2026 | Validé',
    ],
    [
      'subcontractors',
      'Lot | Entreprise | Sous-traitant | Objet | Date d’agrément',
      '02 | Roy | Fer | Armatures | 01/12/2026',
    ],
    [
      'keys',
      'N° clé | Description | Entreprise | Remise le | Rendue le',
      'K1 | Local TGBT | Roy | 01/12/2026 | 05/12/2026',
    ],
    [
      'keys, by the title',
      'SUIVI DES CLÉS\nN° | Désignation | Entreprise | Date',
      '1 | Local vélos | Roy | 01/12/2026',
    ],
    [
      'samples',
      'Réf | Échantillon | Lot | Entreprise | Date limite | Statut',
      '1 | Carrelage | 10 | Roy | 15/12/2026 | En attente',
    ],
    ['checks', 'Point contrôlé | Responsable | Résultat | Date', 'Ferraillage | Roy | OK | 01/12/2026'],
    [
      'risks',
      'ID | Risk description | Likelihood | Impact | Owner | Mitigation',
      '1 | Late steel | 3 | 4 | Roy | Order early',
    ],
    ['contract documents', 'N° | Document | Objet | Lot | Date | Version', '1 | CCAP | Clauses | TCE | 01/12/2026 | 2'],
    [
      'orders',
      'N° | Désignation | Fournisseur | Commandé le | Livraison prévue | Statut',
      '1 | Portes | D | 01/12/2026 | 15/12/2026 | En cours',
    ],
    [
      'visas',
      'N° | Libellé du document | Entreprise | Date limite de visa | Statut',
      '1 | Plan | Roy | 15/12/2026 | En attente',
    ],
    [
      'submittals',
      'Submittal No | Description | Contractor | Review due | Status',
      '1 | Rebar | Roy | 15/12/2026 | Pending',
    ],
    [
      'priced changes',
      'N° | Modification | Entreprise | Prix | Échéance | État',
      '1 | Cloison | Roy | 4500 | 12/12/2026 | En cours',
    ],
    ['change orders', 'VO No | Description | Contractor | Amount | Status', '1 | Extra socket | Roy | 450 | Approved'],
    ['lots and their firms', 'Lot | Description | Entreprise', '02 | Gros œuvre | Roy'],
  ],
}

/**
 * The key travels with each entry as its expected kind, so a list added under a key becomes a test
 * without further wiring.
 */
const CASES = Object.entries(LISTS).flatMap(([kind, lists]) => lists.map(([name, ...lines]) => ({ kind, name, lines })))

// The border lies at a balance of 2 in listKind. "Lot | Description | Entreprise" has only
// somebody to do it, 1 point, and is "other". "Local | Désignation | Entreprise" adds a place,
// makes 2 and is "doubtful". With "Réserves OPR" above such a list, the title brings 2 more points
// and it is a "register".
test.each(CASES)('$name: $kind', ({ kind, lines }) => {
  // A line break inside an entry separates a title from the headings: "Réserves OPR\nLocal |
  // Désignation | Lot" becomes a row of one cell and a row of three. A bar at the end of a line
  // leaves an empty last cell, so a column such as "Levée le" is there but not filled in.
  const sheet = lines.flatMap((text) => text.split('\n')).map((line) => line.split('|').map((cell) => cell.trim()))
  // The sheet is handed over without a name, so the verdict has to come from its titles, headings
  // and cells.
  const rows = mapRegisterSheets([sheet])
  // No result at all means "other", and otherwise the flag on the first row speaks for the whole
  // list. An empty array would not count as "other": it is truthy, and reading doubtful from its
  // missing first row would throw.
  expect(rows ? (rows[0]!.doubtful ? 'doubtful' : 'register') : 'other').toBe(kind)
})
