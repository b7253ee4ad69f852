/*
 * Fixes how tables of cells become rows of the register, with small sheets typed as text that
 * sheet() cuts into cells. Cases about a single sheet go through mapRegister, which knows neither
 * a file name nor a sheet name; cases where names, the day of reading or several sheets matter go
 * through mapRegisterSheets. The first groups settle where a header is found and which lines are
 * actions, the later ones when lines of different sheets are one action and when it counts as
 * closed. The last group calls rowStatus alone, on the text of a status cell without its heading.
 * The cases share constants but no state, so their order is free.
 */
import { describe, expect, test } from 'vitest'
import { mapRegister, mapRegisterSheets } from './registerSheet.ts'
import { rowStatus } from './rowStatus.ts'

/** Sheets as people make them, a line each, cells between bars. */
function sheet(text: string): string[][] {
  // Trimming the cells makes the indentation of the texts harmless. A bar at either end of a line
  // still leaves an empty cell there, so "| Porte" puts its text in the second column. A line with
  // fewer bars gives a shorter row, which the reader must take as having empty cells at its end.
  return text
    .trim()
    .split('\n')
    .map((line) => line.split('|').map((cell) => cell.trim()))
}

/**
 * What every sheet of the next group has to yield, however it writes it: "a12", "A12" and "A-12"
 * all come out as "A-12", and "men" as "MEN". Deadline and status are checked beside it, since
 * they are the same in all cases.
 */
const READ = { ref: 'A-12', description: 'Poser la porte du local TGBT', tradeCode: 'MEN', owner: 'Durand' }

describe('one action comes out of', () => {
  // The sheets hold one action among things that could mislead the choice of header or column. The
  // first plain header wins; without one, headingWeight takes the heaviest line, which needs a
  // bare heading or four named fields. Where several columns answer for a field, the first that
  // holds more than dashes counts: under "Échéance initiale | Échéance recalée", the cells
  // "25/03/2026 | -" give 25/03/2026. The line below, with 30/03/2026 alone, has no description
  // and gives no row.
  test.each([
    [
      'a header below two titles',
      `Chantier des Lilas | Suivi des actions, réunion n° 12 | Entreprise : toutes
       Édité le | 12/03/2026
       N° | Action | Lot | Entreprise | Échéance | Statut
       a12 | Poser la porte du local TGBT | men | Durand | 25/03/2026 | En cours`,
    ],
    [
      'a title that speaks of actions, lots and companies in one line',
      `Liste des actions par lot et par entreprise | Réf. PA-07
       Réf. | Lot | Description | Responsable | Échéance | État
       A-12 | MEN | Poser la porte du local TGBT | Durand | 25/03/2026 | à faire`,
    ],
    [
      'headings that all name the action',
      `N° action | Date de l'action | Responsable de l'action | Libellé de l'action | Lot | Date limite de l'action
       A12 | 01/03/2026 | Durand | Poser la porte du local TGBT | MEN | 25/03/2026`,
    ],
    [
      'a numbered action whose text has a heading of its own',
      `N° action | Lot | Désignation | Pilote | Délai
       A12 | MEN | Poser la porte du local TGBT | Durand | 25/03/2026`,
    ],
    [
      'a column "Action" that holds the numbers',
      `Action | Lot | Description | Qui | Pour le
       A12 | MEN | Poser la porte du local TGBT | Durand | 25/03/2026`,
    ],
    [
      'the number of the report beside that of the action',
      `N° CR | N° action | Point | Action à mener | Lot | Qui ? | Délai
       CR-4 | A12 | Portes | Poser la porte du local TGBT | MEN | Durand | 25/03/2026`,
    ],
    [
      'merged headings over finer ones',
      `Actions | | Suivi | | |
       N° | Libellé | Lot | Entreprise | Échéance | État
       A12 | Poser la porte du local TGBT | MEN | Durand | 25/03/2026 |`,
    ],
    [
      'merged headings of which only some have finer ones',
      `N° | Action | Intervenant | | Dates | | Statut
        | | Lot | Entreprise | Demande | Échéance |
       A12 | Poser la porte du local TGBT | MEN | Durand | 01/03/2026 | 25/03/2026 | ouvert`,
    ],
    [
      'a header that is repeated on each printed page',
      `N° | Action | Lot | Entreprise | Échéance
       A12 | Poser la porte du local TGBT | MEN | Durand | 25/03/2026
       N° | Action | Lot | Entreprise | Échéance`,
    ],
    [
      'headings in everyday words',
      `# | Sujet | Actions à réaliser | Lot | À faire par | Pour quand ? | Fait le
       A12 | Portes | Poser la porte du local TGBT | MEN | Durand | 25/03/2026 |`,
    ],
    [
      'a column for prices beside the deadline',
      `N° | Action | Lot | Resp. | Montant HT | Échéance
       A12 | Poser la porte du local TGBT | MEN | Durand | 1200 | 25/03/2026`,
    ],
    [
      'a title line of labels',
      `Suivi des actions | Numéro d’affaire : | 214 | Lot : | tous | Entreprise : | toutes | Délai : | 18 mois
       Objet | Réunion de chantier | Pilote | J. Morel
       N° | Action | Lot | Entreprise | Échéance 2026
       A12 | Poser la porte du local TGBT | MEN | Durand | 25/03/2026`,
    ],
    [
      'columns that only look like the right ones, further left',
      `N° | Corps d’état | Référent MOE | Type d’action | Action | Entreprise | Délai (jours) | Échéance | Clôture | Réalisé le | Fait par | % avancement | État
       A12 | MEN | J. Morel | Travaux | Poser la porte du local TGBT | Durand | 15 | 25/03/2026 | 01/03/2026 | 02/03/2026 | Roy | 1 | En cours`,
    ],
    [
      'a deadline that was moved',
      `N° | Action | Lot | Entreprise | Échéance initiale | Nouvelle échéance
       A12 | Poser la porte du local TGBT | MEN | Durand | 01/03/2026 | 25/03/2026`,
    ],
    [
      'a deadline that was not moved',
      `N° | Action | Lot | Entreprise | Échéance initiale | Échéance recalée
       A12 | Poser la porte du local TGBT | MEN | Durand | 25/03/2026 | -
       | | | | | 30/03/2026`,
    ],
    [
      'a list of findings',
      `Ref | Trade | Proposed corrective action by the contractor | Owner | Due
       A12 | MEN | Poser la porte du local TGBT | Durand | 25/03/2026`,
    ],
    [
      'English headings that all begin alike',
      `Action ID | Trade | Action owner | Action description | Action due date | Action status
       A12 | MEN | Durand | Poser la porte du local TGBT | 25/03/2026 | Open`,
    ],
    [
      'a register with a start, a duration and a deadline',
      `N° | Tâche | Lot | Qui | Début | Durée | Échéance (date à laquelle tout doit être terminé, nettoyage compris, au plus tard)
       LOT 04 - MENUISERIES | | |
       | Bâtiment B |
       A12 | Poser la porte du local TGBT | MEN | Durand | 01/03/2026 | 3 j | 25/03/2026`,
    ],
    [
      'headings in words of their own, and a column for each meeting',
      `N° de suivi | Lot attributaire | Actions à mener | Entreprise retenue | Délai accordé | 12/03/2026
       A12 | MEN | Poser la porte du local TGBT | Durand | 25/03/2026 | x`,
    ],
    [
      'headings none of which is a single word',
      `N° de suivi | Lot attributaire | Détail de l’action | Entreprise retenue | Délai accordé
       A12 | MEN | Poser la porte du local TGBT | Durand | 25/03/2026`,
    ],
    [
      'a list that opens with its firm and ends with its total',
      `N° | Action | Lot | Entreprise | Échéance
       Lot MEN | | | Entreprise Durand
       A12 | Poser la porte du local TGBT | MEN | Durand | 25/03/2026
       | Total | 1`,
    ],
    [
      'columns of other numbers, of machines, of answers and of earlier states',
      `Réf. plan | N° | Équipement | Action | Lot | Réponse entreprise | Action owner | Délai | État au 12/03 | État au 19/03
       PL-4 | A12 | TGBT | Poser la porte du local TGBT | MEN | vu | Durand | 25/03/2026 | Fait | Rouverte`,
    ],
    [
      'an English log',
      `Action log | Site: Lilas
       No. | Trade | Action item | Action by | Due date | Status
       A12 | MEN | Poser la porte du local TGBT | Durand | 25/03/2026 | Open`,
    ],
  ])('%s', (_, text) => {
    // The length matters as much as the fields: totals, titles of parts and repeated headers must
    // leave no row behind. No day of reading is given, so it falls back to 9999-12-31 and no date
    // in a sheet lies ahead of it. The sheet with a "Clôture" of 01/03/2026 must nevertheless stay
    // open, as its "État" says "En cours".
    const rows = mapRegister(sheet(text))
    expect(rows).toHaveLength(1)
    expect(rows?.[0]).toMatchObject({ ...READ, deadline: '2026-03-25', deadlineCell: '25/03/2026', status: 'open' })
  })
})

// A sheet can fail at three points. No header is found among its first fifteen lines: fifteen
// lines of "x | y" push the real one to index 15, just past the slice. Or a header is found, but
// its list is neither a register nor a doubtful one, as with prices, plans and schedules. Or the
// list would do, but none of its lines has a description.
test.each([
  ['two headings of which one says nothing', 'Description | Date\nPoser | 12/03/2026'],
  ['a price list', 'N° | Désignation | Unité | Quantité\n1.1 | Porte coupe-feu | u | 3'],
  ['a priced bill', 'N° | Libellé | U | Qté | PU HT\n3.1 | Porte palière | u | 24 | 850'],
  ['an address list', 'Lot | Entreprise | Point de contact | Téléphone\n1 | Durand | Léa Roy | 0601020304'],
  ['a list of contracts', 'Lot | Entreprise | Objet du marché | Montant HT\n1 | Durand | Gros œuvre | 1250000'],
  ['a cost sheet', 'Lot | Entreprise | Objet | Marché HT | Cumul facturé\n02 | Durand | Gros œuvre | 812450 | 655200'],
  ['a list of plans', 'N° plan | Libellé | Date\nPL-101 | Coffrage du RDC | 05/01/2026'],
  ['a list of plans with their visas', 'N° plan | Libellé | Indice | Statut\nPL-101 | Coffrage du RDC | B | Visé'],
  ['a list of visas', 'N° | Libellé du plan | Entreprise | Indice | Statut\nPL-1 | Coffrage | Roy | B | VAO'],
  ['a list of bills', 'N° | Objet | Entreprise | Montant TTC | Échéance\nF-1 | Situation n°3 | Roy | 900 | 25/03/2026'],
  ['a balance', 'N° | Description | Entreprise | Payé | Solde\n1 | Gros œuvre | Roy | 500 | 500'],
  ['a roll call', 'Entreprise | Pointage | Effectif\nRoy | présent | 4'],
  ['a schedule of days', 'Lot | Tâche | Commencement | Nombre de jours\nGO | Fondations | 05/01/2026 | 12'],
  ['a schedule of durations', 'ID | Description | Planned start | Original duration\n1 | Piling | 05/01/2026 | 12'],
  ['a schedule of what is done', 'Lot | Tâche | Début | Réalisé\nGO | Fondations | 05/01/2026 | 50%'],
  ['a statement of work done', 'N° | Libellé | Qté | PU HT | Avancement\n3.1 | Porte palière | 24 | 850 | 0.5'],
  [
    'a schedule',
    'N° | Tâche | Début | Durée | Entreprise | Statut\n1 | Fondations | 05/01/2026 | 10 j | Durand | Fait',
  ],
  ['a schedule of shares', 'Lot | Tâche | Date de début | Fin | Avancement\nGO | Fondations | 05/01/2026 | | 0.8'],
  [
    'a schedule of periods',
    'Lot | Tâche | Début | Délai (jours) | Fin\nGO | Fondations | 05/01/2026 | 10 | 16/01/2026',
  ],
  [
    'a schedule with owners',
    'ID | Activity | Responsible for action | Start | Finish\n1 | Piling | Roy | 05/01/2026 |',
  ],
  [
    'a list without a header',
    'Faire le point avec le BET | Entreprise Martin | Délai à confirmer\nPoser | Durand | vite',
  ],
  ['a sheet of labels', 'Suivi des actions | Numéro d’affaire : | 214\nMaître d’ouvrage | Ville de Brest'],
  ['a list of tenders in Spanish', 'Referencia | Objeto | Anuncio\n2021092029 | Suministro de bombas | x'],
  ['a header on the sixteenth line', `${'x | y\n'.repeat(15)}N° | Action | Lot\nA1 | Poser | MEN`],
  ['a header without an action below', 'N° | Action | Lot\nA1 | | MEN'],
])('%s is no register', (_, text) => {
  // Null and not an empty array: mapRegisterSheets turns a result without rows into null. As no
  // names are passed, the judgement rests on the cells alone.
  expect(mapRegister(sheet(text))).toBeNull()
})

// Only a missing description drops a line; the other fields have a fallback.
test('cells that say nothing take the defaults of the language', () => {
  // The second line stops after two cells, and no column answers for deadline or status. Both a
  // short line and a missing column must read as empty text.
  const rows = sheet('Ref | Description | Trade | Owner\n12 | Fix the door | électricité | \nA-00123 | Paint it')
  // "12" and "A-00123" are not taken as references, so ref stays empty and refCell keeps what was
  // typed. "électricité" is put in capitals and cut to six characters, "ÉLECTR"; an empty trade
  // becomes "TCE". An array given to toMatchObject also fixes the number of rows.
  expect(mapRegister(rows, 'en')).toMatchObject([
    {
      ref: '',
      refCell: '12',
      description: 'Fix the door',
      tradeCode: 'ÉLECTR',
      owner: 'Unassigned',
      deadline: '',
      status: 'open',
    },
    {
      ref: '',
      refCell: 'A-00123',
      description: 'Paint it',
      tradeCode: 'TCE',
      owner: 'Unassigned',
      deadline: '',
      status: 'open',
    },
  ])
  // The owner's fallback is wording shown to readers and follows the language.
  expect(mapRegister(rows, 'fr')?.[0]?.owner).toBe('À affecter')
})

// Which lines are actions, and from which columns their text and owner come. A description is
// looked for in the columns of that field first, then in the remarks, where it needs a space:
// "nacelle à rendre" stands in for an empty action, while "voir mail" is passed over because its
// line already has a task. A line opens a new table only if more than half of its filled cells are
// bare headings, so "Action sur la fissure | Pilote | Fait" must stay data.
test.each([
  [
    'a line of data full of headings’ words is an action',
    `Action | Qui | Date
     Poser la porte | Durand | 25/03/2026
     Faire le point avec le BET | Entreprise Martin | 26/03/2026 | Délai à confirmer | Lot 3`,
    ['Poser la porte · Durand', 'Faire le point avec le BET · Entreprise Martin'],
  ],
  [
    'a start and an end make no schedule',
    'Tâche | Début | Fin | Entreprise\nPoser | 05/01/2026 | | Roy',
    ['Poser · Roy'],
  ],
  ['a heading may read like a title', 'N° | Plan d’action | Qui\n1 | Poser | Roy', ['Poser · Roy']],
  [
    'a title may read like headings',
    'Suivi des actions | Lot | GO | Entreprise | Léa\nAction | Qui | Délai\nPoser | Roy',
    ['Poser · Roy'],
  ],
  [
    'a line that happens to hold headings begins no table',
    'Action | Qui | État\nPoser | Roy\nAction sur la fissure | Pilote | Fait',
    ['Poser · Roy', 'Action sur la fissure · Pilote'],
  ],
  ['an address makes no address list', 'Action | Responsable | E-mail\nPoser | Roy | roy@example.fr', ['Poser · Roy']],
  [
    'what is to be done makes no price list',
    'Description | Unité | Qui\nPoser la porte | Cuisine | Roy',
    ['Poser la porte · Roy'],
  ],
  ['one column may hold the lot and the firm', 'Lot / Entreprise | Action\nRoy | Poser', ['Poser · Roy']],
  [
    'the firm’s man stands in for it',
    'Action | Responsable | Entreprise\nPoser | Léa | Roy\nViser | MOE |',
    ['Poser · Roy', 'Viser · MOE'],
  ],
  [
    'the text of a line may stand in another column',
    `N° | Objet | Action | Entreprise | Échéance | Remarques
     1 | Commander les portes | | Merlin | 10/12/2026 |
     2 | Façade | Poser les tasseaux | Clair | 11/12/2026 |
     3 | | | Roy | 12/12/2026 | nacelle à rendre`,
    ['Commander les portes · Merlin', 'Poser les tasseaux · Clair', 'nacelle à rendre · Roy'],
  ],
  [
    'a column of notes does not stand for the tasks',
    `Nom de la tâche | Affecté à | Échéance | Description
     Relancer le BET | Léa | 12/12/2026 |
     Valider les teintes | Marc | 13/12/2026 | voir mail
     Lever les réserves | Marc | 13/12/2026 |`,
    ['Relancer le BET · Léa', 'Valider les teintes · Marc', 'Lever les réserves · Marc'],
  ],
  [
    'titles of parts and notes are no actions, and an action may lack everything else',
    `N° | Description | Entreprise | Échéance
     1 | Gros œuvre | |
     1.1 | Reprendre le seuil | Roy | 12/12/2026
     1.2 | Vérifier la VMC | |
     2 | ACCÈS | |
     | Martin SARL | |
     2.1 | Déplacer la clôture | Roy | 12/12/2026
     | Prochaine réunion le 23/06 | |
     Nota : réserves à lever sous 8 jours | | |`,
    ['Reprendre le seuil · Roy', 'Vérifier la VMC · À affecter', 'Déplacer la clôture · Roy'],
  ],
  [
    'a second table has columns of its own',
    'Action | Qui | Délai\nPoser | Roy | 25/03/2026\nN° | Entreprise | Action | Délai\n1 | Durand | Peindre |',
    ['Poser · Roy', 'Peindre · Durand'],
  ],
])('%s', (_, text, actions) => {
  // Comparing whole arrays fixes the order of the lines too, and shows a title or note that
  // slipped in as an extra entry. "À affecter" appears because French is the default language.
  expect(mapRegister(sheet(text))?.map(({ description, owner }) => `${description} · ${owner}`)).toEqual(actions)
})

// The name of the file is weighed only when the workbook has a single sheet; with several, it is
// replaced by an empty one.
test('a file that is named a schedule is a register only if it says who acts', () => {
  const read = (text: string) => mapRegisterSheets([sheet(text)], 'fr', 'day-first', { name: 'Planning' })
  // A trade is not someone who acts, so "Lot" can't outweigh the name "Planning".
  expect(read('Lot | Tâche | Échéance\nGO | Fondations | 25/03/2026')).toBeNull()
  // Only the first column differs from the sheet above, so it alone turns the result.
  expect(read('Qui | Tâche | Échéance\nRoy | Fondations | 25/03/2026')).toHaveLength(1)
})

/**
 * Lines in the next two tests must keep to these seven columns. "Où" gives a place, which is
 * attached to a row only when its number was not read as a reference.
 */
const DEFECTS = 'N° | Description | Où | Entreprise | Délai | État | Observations'
// Names decide whether two sheets are states of one list. Those read as meetings, weeks or months
// of one kind yield one row with the newest status, whatever the order of the tabs: "CR 12" before
// "CR 11" still gives the status of CR 12, and "S1" follows "S52" over the turn of the year.
// "Feuil1" or "Bât. A" tell no moment, so both rows stay, even when their lines are alike.
// "Réserves levées" closes its row by its name alone, the status cell being empty.
test.each([
  // sheets                first line                                       second line                                      statuses
  [
    ['Feuil1', 'Feuil2'],
    '1 | Porte qui frotte | A | Roy | | Levée |',
    '1 | Porte qui frotte | B | Roy | | |',
    'closed open',
  ],
  [
    ['Bât. A', 'Bât. B'],
    '1 | Porte qui frotte | | Roy | | Levée |',
    '1 | Porte qui frotte | | Roy | | |',
    'closed open',
  ],
  [
    ['Feuil1', 'Feuil2'],
    '1 | Porte qui frotte | | Roy | | Levée |',
    '2 | Porte qui frotte | | Roy | | |',
    'closed open',
  ],
  [['Feuil1', 'Feuil2'], '| Porte | | Roy | | Levée | bât. A', '| Porte | | Roy | | | bât. B', 'closed open'],
  [['CR 11', 'CR 12'], '4 | Porte qui frotte | | Roy | | |', '2 | Porte qui frotte | | Roy | | Levée | vu', 'closed'],
  [['CR 12', 'CR 11'], '1 | Porte qui frotte | | Roy | | Levée |', '1 | Porte qui frotte | | Roy | | |', 'closed'],
  [['S52', 'S1'], '1 | Porte qui frotte | | Roy | | |', '1 | Porte qui frotte | | Roy | | Levée |', 'closed'],
  [['Réserves', 'Réserves levées'], '1 | Porte | | Roy | | |', '2 | Vitre | | Roy | | |', 'open closed'],
  [['CR 12 Dupont', 'CR 13 Martin'], '1 | Porte | | | | |', '1 | Porte | | | | Levée |', 'open closed'],
  [
    ['Mars', 'Avril'],
    'R1 | Porte qui frotte | | Roy | 30/04/2026 | Levée |',
    'R1 | Porte qui frotte | | Léa | | |',
    'open',
  ],
])('sheets %j with "%s" and "%s" give: %s', (sheetNames, first, second, statuses) => {
  // Both sheets get the same header, so they count as the same list when its kind is judged; only
  // names and lines can make a difference.
  const sheets = [first, second].map((line) => sheet(`${DEFECTS}\n${line}`))
  const rows = mapRegisterSheets(sheets, 'fr', 'day-first', { sheetNames })
  // The joined text checks number, order and status at once: "closed open" means two rows,
  // "closed" a single one.
  expect(rows?.map(({ status }) => status).join(' ')).toBe(statuses)
})

// Flats, floors, rooms, firms and bare numbers are no moments, though "12", "14", "16" rise like
// numbers of meetings. Taken for states of one list, these sheets would lose defects, because
// their lines have the same numbers and texts.
test.each([
  ['Appt 12', 'Appt 14', 'Appt 16'],
  ['A101', 'A102', 'A103'],
  ['R+1', 'R+2', 'R+3'],
  ['Hall', 'Parking', 'Façade nord'],
  ['Dupont', 'Martin', 'Peinture'],
  ['12', '14', '16'],
])('the sheets %s, %s and %s keep all of their defects', (...sheetNames) => {
  // Builds four defects, R-01 to R-04, of which the one at the index given is "Levée" and the
  // others "À lever".
  const defects = (lifted: number) =>
    ['Joint silicone manquant', 'Porte qui frotte', 'Plinthe décollée', 'Prise non fixée']
      .map((text, at) => `R-0${at + 1} | ${text} | | Roy | | ${at === lifted ? 'Levée' : 'À lever'} |`)
      .join('\n')
  // The position of the sheet also picks its lifted defect: R-01 on the first, R-02 on the second,
  // R-03 on the third.
  const sheets = sheetNames.map((_, at) => sheet(`${DEFECTS}\n${defects(at)}`))
  const rows = mapRegisterSheets(sheets, 'fr', 'day-first', { sheetNames })!
  // Three sheets of four defects make 12 rows, and one lifted on each makes 3. The repeated R-01
  // to R-04 lose their ref on the later sheets, but not their rows.
  expect([rows.length, rows.filter(({ status }) => status === 'closed').length]).toEqual([12, 3])
})

// Without sheet names, the titles that begin with "Réunion" supply the moments, and so the order.
// Two things could wrongly part the lines: the building in the title, which rowsOf ignores for a
// meeting, and the zone above the line, which it leaves out for a row with a reference.
test('a numbered action stays one, wherever each meeting went and lists it', () => {
  const rows = mapRegisterSheets([
    sheet('Réunion du 12/03, visite du bât. A\nN° | Action | État\nZone 1\nA-1 | Poser la porte |'),
    sheet('Réunion du 19/03, visite du bât. B\nN° | Action | État\nZone 2\nA-1 | Poser la porte | Soldé'),
  ])
  // One row, closed by the "Soldé" of the later meeting.
  expect(rows).toMatchObject([{ ref: 'A-1', status: 'closed' }])
})

// A line may be known again by its reference, as A-01 is, or although its text has grown, as
// "Poser la porte" to "Poser la porte du hall".
test('what the next meeting’s sheet rewords stays one action', () => {
  // "Fait" is a heading that tells an end, so an "x" below it closes the action.
  const header = 'N° | Action | Qui | Fait'
  const sheets = [
    `${header}\nA-01 | Fournir les plans | Roy |\n2 | Poser la porte | Roy |\n3 | Peindre | Léa |`,
    `${header}\nA-01 | Fournir les plans (relance) | Roy |\n2 | Poser la porte du hall | Roy | x\n3 | Peindre | Léa |`,
  ]
  // The names are read as days, which makes the second sheet the newer state.
  const rows = mapRegisterSheets(sheets.map(sheet), 'fr', 'day-first', { sheetNames: ['12-03', '19-03'] })
  // Text and status come from the newer sheet, while the place in the list stays that of the older
  // one.
  expect(rows?.map(({ description, status }) => `${description}: ${status}`)).toEqual([
    'Fournir les plans (relance): open',
    'Poser la porte du hall: closed',
    'Peindre: open',
  ])
})

// These sheets have neither names nor titles of meetings, so nothing makes them states of one
// list. The legend between them has no header and adds no rows.
test('two sheets that both begin at A-01 lose no action', () => {
  const rows = mapRegisterSheets([
    sheet('N° | Action\nA-01 | Poser la porte'),
    sheet('Légende\nrouge : en retard'),
    sheet('N° | Action\nA-01 | Peindre le local'),
  ])
  // The first A-01 keeps its number. The second row stays with an empty ref, so that no two rows
  // share a reference; its "A-01" moves to refCell.
  expect(rows?.map(({ ref, description }) => [ref, description])).toEqual([
    ['A-01', 'Poser la porte'],
    ['', 'Peindre le local'],
  ])
})

// An action that the newest sheet no longer lists is kept as it last stood: CR 3 names neither the
// door nor the painting, yet both remain. Its two lines "Retouche" are alike but for their number
// and must not be melted into one.
test('an action that is copied from meeting to meeting comes once, as the last sheet has it', () => {
  const header = 'N° | Action | Qui | Délai | Fait'
  const rows = mapRegisterSheets(
    [
      sheet(`${header}\n1 | Poser la porte | Durand | 10/01/2026 | non\n2 | Peindre | Roy | 17/01/2026 |`),
      sheet(`${header}\n1 | Poser la porte | Durand | 10/01/2026 | x\n2 | Peindre | Roy | 24/01/2026 |`),
      sheet(`${header}\n1 | Retouche | Roy | 24/01/2026 | \n2 | Retouche | Roy | 24/01/2026 |`),
    ],
    'fr',
    'day-first',
    { sheetNames: ['CR 1', 'CR 2', 'CR 3'] },
  )
  // The door is closed by the "x" of CR 2, and the painting has its deadline of 24/01 and not the
  // 17/01 of CR 1. Lines first met on a later sheet follow the older ones.
  expect(rows?.map(({ description, deadline, status }) => [description, deadline, status])).toEqual([
    ['Poser la porte', '2026-01-10', 'closed'],
    ['Peindre', '2026-01-24', 'open'],
    ['Retouche', '2026-01-24', 'open'],
    ['Retouche', '2026-01-24', 'open'],
  ])
})

// The same mark means different things under different headings. A tick or a day closes an action
// only under a heading that tells its end: 18/03/2026 closes it under "Soldé le", but not under
// "Statut au", and "x" says nothing under "État". "OK / KO" and "KO/OK" show that the order of the
// two words has no influence.
test.each([
  ['Soldé le', '18/03/2026', 'closed'],
  ['Fait ?', 'Oui', 'closed'],
  ['Levée (O/N)', 'o', 'closed'],
  ['Levée (O/N)', 'n', 'open'],
  ['Closed on', '2026-03-18', 'closed'],
  ['OK / KO', 'OK', 'closed'],
  ['OK / KO', 'KO', 'open'],
  ['Contrôle KO/OK', 'OK', 'closed'],
  ['Date de levée', '18/03/2026', 'closed'],
  ['Date de clôture', '18/04/2026', 'open'],
  ['Date closed', '2026-03-18', 'closed'],
  ['État', 'Fermé', 'closed'],
  ['Statut au', '18/03/2026', 'open'],
  ['État', 'x', 'open'],
])('under "%s", "%s" tells that an action is %s', (heading, cell, status) => {
  const lines = sheet(`Action | Qui | ${heading}\nPoser la porte | Durand | ${cell}`)
  // The fixed day makes the future testable: 18/04/2026 under "Date de clôture" lies after
  // 2026-03-25, so the work is still open. With the default of 9999-12-31 that day would count as
  // past.
  const rows = mapRegisterSheets([lines], 'fr', 'day-first', { today: '2026-03-25' })
  // The cell is kept as typed beside the status drawn from it.
  expect(rows).toMatchObject([{ status, statusCell: cell }])
})

// Without a heading, the text must say by itself that the work is done; in doubt it is open. "Oui"
// and "✔" don't say what they confirm, and a negation, a part of the work or something left to do
// keeps the action open. A short day after the word is accepted, as in "Fait le 12/03".
test.each([
  ['closed', ['Soldé', 'OK', 'ok !', '(soldé)', 'Fait le 12/03', 'Réalisée le 3 mars', 'Clos au 12/03/2024']],
  ['closed', ['Closed out', 'Done since March', 'LEVÉE']],
  ['open', ['Non soldé', 'Pas encore fait', 'En cours', 'Levée partiellement', 'Annulé', 'Oui', '✔', '']],
  ['open', ['Terminé, reste à faire la peinture', 'Fait le 12.03.2024', 'Fait - OK', 'Soldée en réunion du 12/03']],
  ['open', ["n'est pas clos", 'not done', 'À solder']],
])('%s: %j', (status, cells) => {
  expect(cells.map(rowStatus)).toEqual(cells.map(() => status))
})
