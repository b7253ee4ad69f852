import { utils, write } from '@e965/xlsx'
import { dayIn, FIRMS, type KeptFile } from './keptFirms.ts'

const [shell, roof, joiner, power, heating] = Object.values(FIRMS).map(({ company }) => company)
const on = (days: number) => new Date(`${dayIn(days)}T12:00:00Z`)

export function keptWorkbooks(): KeptFile[] {
  return [
    { name: '03 Suivi/Suivi des actions OPC.xlsx', age: 3, content: workbook({ Actions: actions(), Légende: LEGEND }) },
    { name: '03 Suivi/~$Suivi des actions OPC.xlsx', age: 1, content: 'Claire Morvan' },
    {
      name: '03 Suivi/Réserves.xlsx',
      age: 5,
      content: workbook({ 'Bât. A': defects('Levée'), 'Bât. B': defects('') }),
    },
    { name: '02 Planning/Travaux TCE ind. C.xlsx', age: 20, content: workbook({ Gantt: schedule() }) },
    { name: '01 Marchés/Suivi financier.xlsx', age: 1, content: workbook({ Situations: COSTS }) },
    { name: '01 Marchés/Annuaire.xlsx', age: 80, content: workbook({ Intervenants: ADDRESSES }) },
  ]
}

function actions(): unknown[][] {
  const headings = 'N°|Corps d’état|Référent MOE|Action|Entreprise|Échéance initiale|Nouvelle échéance|Réalisé le|État'
  return [
    ['Groupe scolaire Germaine-Tillion'],
    ['Suivi des actions', 'Numéro d’affaire :', 214],
    ['Mis à jour le', on(-3)],
    [],
    headings.split('|'),
    ['A-001', 'GO', 'P. Lucas', 'Reboucher les réservations du vide sanitaire', shell, on(-30), '', on(-28), 'Soldé'],
    [
      'A-002',
      'MEX',
      'P. Lucas',
      'Livrer les menuiseries extérieures du préau',
      joiner,
      on(-18),
      on(-4),
      '',
      'En cours',
    ],
    ['A-003', 'ETA', 'P. Lucas', 'Reprendre le relevé d’étanchéité de la terrasse nord', roof, on(-6), '', '', ''],
    ['', 'GO', 'P. Lucas', 'Évacuer les gravats de la cour', shell, on(-2), '', '', 'À faire'],
    [
      'A-004',
      'ELEC',
      'M. Aubry',
      'Transmettre les fiches techniques\ndes luminaires',
      power,
      on(-9),
      '',
      '',
      'Relancé',
    ],
    ['A-005', 'CVC', 'M. Aubry', 'Faire le point avec le BET sur la CTA', heating, 'Délai à confirmer', '', '', ''],
    ['A-006', 'CVC', 'M. Aubry', 'Fournir le PV d’essai des réseaux de chauffage', heating, on(4), '', '', 'En cours'],
    ['A-007', '', '', 'Rétablir la clôture côté rue des Écoles', '', on(-1), '', '', 'À faire'],
    ['A-008', 'GO', 'P. Lucas', 'Couler le seuil du local vélos', shell, on(-12), on(15), '', 'Reporté'],
    ['A-009', 'OPC', '', 'Diffuser le planning recalé', 'OPC', on(-1), '', '', 'En cours'],
  ]
}

const LEGEND = [
  ['Couleur', 'Description'],
  ['Rouge', 'Action en retard'],
]

function defects(door: string): unknown[][] {
  return [
    ['N°', 'Description', 'Entreprise', 'Délai', 'État'],
    [1, 'Porte du hall qui frotte', joiner, on(door ? -10 : 6), door],
    [2, door ? 'Cache de prise manquant' : 'Bloc de secours hors service', power, on(12), ''],
  ]
}

function schedule(): unknown[][] {
  const works = ['Fondations', 'Élévations', 'Étanchéité', 'Menuiseries extérieures', 'Réseaux', 'Finitions']
  const tasks = ['Bâtiment A', 'Bâtiment B', 'Préau'].flatMap((place) => works.map((work) => `${work} — ${place}`))
  return [
    ['N°', 'Tâche', 'Entreprise', 'Début', 'Durée (j)', 'Fin', '% avancement'],
    ...tasks.map((task, at) => {
      const firm = [shell, shell, roof, joiner, heating, power][at % 6]
      return [at + 1, task, firm, on(at * 7 - 90), 10, on(at * 7 - 78), at < 11 ? 1 : 0]
    }),
  ]
}

const COSTS = [
  ['Lot', 'Entreprise', 'Objet', 'Marché HT', 'Cumul facturé', 'Remarque'],
  ['02', shell, 'Gros œuvre', 812450, 655200, ''],
  ['03', roof, 'Étanchéité', 96300, 71800, 'retenue tant que A-003 n’est pas reprise'],
  ['04', joiner, 'Menuiseries extérieures', 184900, 92450, ''],
  ['08', power, 'Électricité', 143750, 38100, ''],
  ['09', heating, 'Chauffage et ventilation', 221600, 88640, ''],
]

const ADDRESSES = [
  ['Lot', 'Entreprise', 'Point de contact', 'E-mail'],
  ...Object.values(FIRMS).map(({ company, contact, email }, at) => [at + 1, company, contact, email]),
]

function workbook(sheets: Record<string, unknown[][]>): Uint8Array {
  const book = utils.book_new()
  for (const [name, rows] of Object.entries(sheets)) {
    utils.book_append_sheet(book, utils.aoa_to_sheet(rows, { UTC: true }), name)
  }
  return write(book, { type: 'buffer', bookType: 'xlsx' })
}
