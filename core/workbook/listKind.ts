// Whether a list holds things to do. An action that enters wrongly can't be deleted and is chased by letter, and a line
// that stays out is a defect that nobody repairs: what a coordinator would tell at a glance is told here, and the user is
// asked about the rest.

import { anyOf, type Field, isValue, mentions, plainHeading, tellsEnd } from './headings.ts'
import { type Column, isBeginning, isNumbers, isShare, referenceOf } from './registerColumns.ts'
import type { Table } from './registerTables.ts'
import { tellsState } from './rowStatus.ts'

export type ListKind = 'register' | 'doubtful' | 'other'

/** Weighs what a list says of itself. `names` are those of its sheet, and of a file that holds nothing else. */
export function listKind({ columns, fields, titles }: Table, names: string[]): ListKind {
  const columnsOf = (field: Field) => fields[field].map((at) => columns[at]!)
  const description = columnsOf('description')[0]
  if (!description) return 'other'

  const title = [...names, ...titles].map(plainHeading).join(' | ')
  // Of all that stands above a list, a few words alone are its name.
  const isName = (text: string) => !/[\d:]/.test(text) && text.split(' ').length < 6
  const listNames = [...names.map(plainHeading), ...title.split(' | ').filter(isName)]
  const subjects = [title, description.heading, ...columnsOf('ref').map(({ heading }) => heading)]
  const isCalled = (words: RegExp) => subjects.some((subject) => words.test(subject))
  const instructs = mostly(description, (cell) => INSTRUCTION.test(plainHeading(cell)))

  // Things to do are called so, are due, get done, and are somebody's; defects are somewhere.
  const isDue = columnsOf('deadline').some(
    (column) => !isNumbers(column) && (mentions(column.heading, 'deadline') || !columns.some(isBeginning)),
  )
  const states = columnsOf('status').filter((column) => !isShare(column) && !isNumbers(column))
  const getsDone = states.some((column) => tellsEnd(column.heading) || mostly(column, tellsState))
  const mayGetDone = states.some(({ cells }) => cells.length === 0 || cells.some(tellsState))
  const isSomebodys =
    fields.owner.length + fields.tradeCode.length > 0 || columnsOf('ref').some(({ cells }) => cells.some(referenceOf))
  const speaksFor =
    2 * Number(isCalled(TO_DO) || instructs) +
    2 * Number(isDue) +
    (getsDone ? 2 : Number(mayGetDone)) +
    Number(isSomebodys) +
    Number(fields.place.length > 0)

  // Every other list has columns of its own, the first of them above all.
  const foreign = isCalled(DEFECTS)
    ? []
    : columns.filter(({ heading }) => OTHER_LISTS.test(heading) && !TO_DO.test(heading))
  const first = columns.find(({ heading }) => heading)!
  const isNamedOtherwise =
    foreign.includes(description) ||
    foreign.includes(first) ||
    (foreign.length === 0 && !TO_DO.test(title) && listNames.some((name) => OTHER_SUBJECTS.test(name)))
  const isAddressList = !TO_DO.test(description.heading) && columns.some(({ heading }) => ADDRESS.test(heading))
  const isSchedule =
    !instructs && (spreadsOverTime(columns, isDue) || (SCHEDULE.test(title) && fields.owner.length === 0))
  const isDiary = !isDue && !getsDone && /^(?:date|jour|day)$/.test(first.heading)
  const speaksAgainst =
    2 * (foreign.length + Number(isNamedOtherwise) + Number(isAddressList)) + 4 * Number(isSchedule) + Number(isDiary)

  const balance = speaksFor - speaksAgainst
  if (balance < 2) return 'other'
  // A log of letters may tell what is to be done about them. Prices may stand beside any action.
  const isMixed = foreign.some(({ heading }) => !MONEY.test(heading) || !isCalled(TO_DO))
  return balance === 2 || isMixed ? 'doubtful' : 'register'
}

function mostly({ cells }: Column, holds: (cell: string) => boolean): boolean {
  return cells.length > 0 && cells.filter(holds).length * 2 >= cells.length
}

/** Only what is to be mended is called so. */
const DEFECTS = /\breserves?\b|\bdefauts?\b|\banomalies?\b|conformites?\b|malfacon|\bdefects?\b|\bsnag|\bpunch\b/

const TO_DO = anyOf(
  DEFECTS.source,
  String.raw`\bactions?\b|\btaches?\b|\btasks?\b|\bto.?do\b|outstanding`,
  // "à lever", "à fournir"
  String.raw`\ba \w+(?:er|ir|re)\b`,
)

/** "Fournir les plans", "Fix the door"; not "Escalier B". */
const INSTRUCTION = anyOf(
  String.raw`^(?:re)?faire\b`,
  String.raw`^(?!escalier|palier|chantier|atelier|plancher|mortier|panneau|premier|dernier)\w+(?:er|ir|dre|ttre)\b`,
  String.raw`^(?:fix|paint|install|provide|submit|issue|confirm|check|review|repair|replace|complete|close|order|send)\b`,
  String.raw`^(?:remove|clean|update|chase|make|move|add|agree|arrange|supply|seal|adjust)\b`,
)

const MONEY = anyOf(
  String.raw`montant|\bprix|\bprice|amount|\bcost|\bcout|\bht\b|\bttc\b|budget|devis|quantit|\bqte|\bqty|\bpaye\b`,
  String.raw`p\.? ?u\b|\bu\.?$`,
)

/** What the other lists in a site's folder are about, as their names and columns say. */
const OTHER_SUBJECTS = anyOf(
  // site diaries
  String.raw`meteo|intemperie|weather|temperature|effectif|\bpers\b|personnel|compagnon|ouvriers|manpower|labour`,
  String.raw`\bheures?\b|effectue`,
  // letters and meetings
  String.raw`expediteur|destinataire|courrier|\benvo[iy]|\bar\b|sender|recipient|^from$|^to$|^de$|^a$|letter|\bsent\b`,
  String.raw`recu par|reponse (?:avant|le|attendue)|reply|participant|convoque|attendee|diffus`,
  // decisions and milestones
  'decision|decide|jalon|milestone',
  // subcontractors, and what firms have to prove
  String.raw`sous.?traitan|agrement|approved|\bscope\b|attestation|assurance|validite|valable|siret`,
  // keys, samples and checks
  String.raw`\bcles?\b|\bkeys?\b|badge|\bremis|\brendue?s?\b|returned|echantillon|\bsample|teinte|coloris|materiau|fabricant`,
  String.raw`manufacturer|\bmarque\b|presente|point de control|point control|inspection|\bconforme\b|resultat|\bresult\b`,
  // risks
  String.raw`risque|\brisks?\b|probabilit|gravite|likelihood`,
  // documents and their visas
  String.raw`\bvisas?\b|\bavis\b|document|\bindice\b|\bversion\b|\brev\b|revision|signature|transmis|submi|review`,
  String.raw`^n[°º] ?(?:de )?(?:plan|doc|piece)|^plans?$|photo`,
  // orders, bills and priced changes
  String.raw`commande|approvisionnement|fournisseur|supplier|livr|deliver|\border|\bpo\b|factur|invoice|paiement|payment`,
  String.raw`\bftm\b|modificati|variation`,
)
const OTHER_LISTS = anyOf(OTHER_SUBJECTS.source, MONEY.source, String.raw`\bmarche\b`)

/** A firm's address may also stand beside what it has to do. */
const ADDRESS = /\btel(?:\b|eph)|phone|e-?mail|courriel/

const SCHEDULE = /planning|gantt|calendrier|phasage|schedule|programme/
const PERIOD = anyOf(
  String.raw`^(?:s|sem|semaine|w|wk|week)\.? ?\d{1,2}\b`,
  String.raw`^(?:jan|fev|feb|mar|avr|apr|mai|may|juin|jun|juil|jul|aou|aug|sep|oct|nov|dec)[a-z]*\.?$`,
  String.raw`^(?:lun|mar|mer|jeu|ven|sam|mon|tue|wed|thu|fri|sat)[a-z]*\.?(?: \d+)?$|^[lmjvsdtwf]$`,
)

/** Works with a beginning, or with a column for each week, month or day. */
function spreadsOverTime(columns: Column[], isDue: boolean): boolean {
  const periods = columns.filter(({ heading }) => PERIOD.test(heading))
  // Beside a deadline, columns of days are those of the meetings.
  const days = columns.filter(({ heading }) => heading && (isValue(heading) || /^\d{1,2}[/.]\d{1,2}$/.test(heading)))
  return periods.length > 2 || (!isDue && (days.length > 2 || columns.some(isBeginning)))
}
