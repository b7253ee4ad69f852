// Whether a list holds things to do. An action that enters wrongly can't be deleted and is chased by letter, and a line
// that stays out is a defect that nobody repairs: what a coordinator would know at a glance is settled here, and the
// user is asked about the rest.

import { type Field, isValue, mentions, plainHeading, tellsEnd } from './headings.ts'
import { type Column, isNumbers, isShare, referenceOf } from './registerColumns.ts'
import type { Table } from './registerTables.ts'
import { tellsState } from './rowStatus.ts'

export type ListKind = 'register' | 'doubtful' | 'other'

/** `names` are those of the file and of the sheet. */
export function listKind({ columns, fields, titles }: Table, names: string[]): ListKind {
  const columnsOf = (field: Field) => fields[field].map((at) => columns[at]!)
  const [description] = columnsOf('description')
  if (!description) return 'other'
  const title = [...names, ...titles].map(plainHeading).join(' | ')

  const subjects = [title, description.heading, ...columnsOf('ref').map(({ heading }) => heading)]
  const named = subjects.some((words) => TO_DO.test(words))
  const instructs = mostly(description, (cell) => INSTRUCTION.test(plainHeading(cell)))
  const dated = columnsOf('deadline').some((column) => mentions(column.heading, 'deadline') && !isNumbers(column))
  const followed = columnsOf('status').some(
    (column) => !isShare(column) && !isNumbers(column) && (tellsEnd(column.heading) || mostly(column, tellsState)),
  )
  const asksSomebody =
    fields.owner.length + fields.tradeCode.length > 0 || columnsOf('ref').some(({ cells }) => cells.some(referenceOf))
  const speaksFor = 2 * Number(named || instructs) + 2 * Number(dated) + 2 * Number(followed) + Number(asksSomebody)

  const others = columns.filter(
    ({ heading }) => (OTHER_LISTS.test(heading) && !TO_DO.test(heading)) || (!named && ADDRESS.test(heading)),
  )
  const isSubject = others.includes(description) || others.includes(columns.find(({ heading }) => heading)!)
  const isTitle = others.length === 0 && !TO_DO.test(title) && OTHER_LISTS.test(title)
  const scheduled = !instructs && isSchedule(columns, dated, SCHEDULE.test(title) && fields.owner.length === 0)
  // A list that begins with its days, and expects nothing, tells what happened on them.
  const reports = !dated && !followed && /^(?:date|jour|day)$/.test(columns.find(({ heading }) => heading)!.heading)
  const speaksAgainst =
    2 * (others.length + Number(isSubject) + Number(isTitle)) + 4 * Number(scheduled) + Number(reports)

  const balance = speaksFor - speaksAgainst
  // A log of letters may have a column for what is to be done about them.
  const mixed =
    others.some(({ heading }) => !(named && MONEY.test(heading))) && !subjects.some((words) => DEFECTS.test(words))
  if (balance >= 3) return mixed ? 'doubtful' : 'register'
  return balance === 2 ? 'doubtful' : 'other'
}

/** Only what is to be mended is called so. */
const DEFECTS = /\breserves?\b|\bdefauts?\b|\banomalies?\b|conformites?\b|malfacon|\bdefects?\b|\bsnag|\bpunch\b/
/** What is called an action or a task is there to be dealt with. */
const TO_DO = new RegExp(
  String.raw`\bactions?\b|\ba \w+(?:er|ir|re)\b|\bto.?do\b|outstanding|\btaches?\b|\btasks?\b|${DEFECTS.source}`,
)

/** "Fournir les plans", "Fix the door" */
const INSTRUCTION =
  /^(?:(?:re)?faire|(?!escalier|palier|chantier|atelier|plancher|mortier|panneau|premier|dernier)\w+(?:er|ir|dre|ttre)|fix|paint|install|provide|submit|issue|confirm|check|review|repair|replace|complete|close|order|send|remove|clean|update|chase|make|move|add|agree|arrange|supply|seal|adjust)\b/

function mostly({ cells }: Column, holds: (cell: string) => boolean): boolean {
  return cells.length > 0 && cells.filter(holds).length * 2 >= cells.length
}

const MONEY =
  /montant|\bprix|\bprice|amount|\bcost|\bcout|\bht\b|\bttc\b|budget|devis|quantit|\bqte|\bqty|p\.? ?u\b|\bu\.?$|\bpaye\b/

/** Words over the columns of the other lists that lie in a site's folder. */
const OTHER_LISTS = new RegExp(
  [
    // site diaries
    'meteo|intemperie|weather|temperature|effectif|\\bpers\\b|personnel|compagnon|ouvriers|manpower|labour|\\bheures?\\b|effectue',
    // letters and meetings
    'expediteur|destinataire|courrier|\\benvo[iy]|\\bar\\b|sender|recipient|^from$|^to$|^de$|^a$|letter|\\bsent\\b|participant|convoque|attendee|diffus',
    // decisions
    'decision|decide',
    // subcontractors, firms and their papers
    'sous.?traitan|agrement|approved|\\bscope\\b|attestation|assurance|valid[ei]t|valable|siret',
    // keys, samples and checks
    '\\bcles?\\b|\\bkeys?\\b|badge|\\bremis|\\brendue?s?\\b|returned|echantillon|\\bsample|teinte|fabricant|manufacturer|\\bmarque\\b|presente|point de control|point control|inspection|\\bconforme\\b|resultat|\\bresult\\b',
    // risks
    'risque|\\brisks?\\b|probabilit|gravite|likelihood',
    // documents and visas
    '\\bvisas?\\b|\\bavis\\b|document|\\bindice\\b|\\bversion\\b|\\brev\\b|revision|signature|transmis|submi|review|^n[°º] ?(?:de )?(?:plan|doc|piece)|^plans?$|photo',
    // orders, prices and bills
    'commande|approvisionnement|fournisseur|supplier|livr|deliver|\\border|\\bpo\\b|factur|invoice|paiement|payment|\\bmarche\\b|\\bftm\\b|modification|variation',
    MONEY.source,
  ].join('|'),
)

/** A firm's address may stand beside what it has to do. */
const ADDRESS = /\btel(?:\b|eph)|phone|e-?mail|courriel/

const SCHEDULE = /planning|gantt|calendrier|phasage|schedule|programme/
const PERIOD =
  /^(?:s|sem|semaine|w|wk|week)\.? ?\d{1,2}\b|^(?:jan|fev|feb|mar|avr|apr|mai|may|juin|jun|juil|jul|aou|aug|sep|oct|nov|dec|lun|mon|tue|mer|wed|jeu|thu|ven|fri|sam|sat)[a-z]*\.?(?: \d+)?$/

/** Works with a beginning and a duration, or spread over a column for each week, month or day. */
function isSchedule(columns: Column[], dated: boolean, named: boolean): boolean {
  const count = (test: (heading: string) => boolean) => columns.filter(({ heading }) => test(heading)).length
  if (named || count((heading) => PERIOD.test(heading)) > 2) return true
  if (dated) return false
  const begins = count((heading) => /\b(?:debut|demarrage|commencement|start|begin)/.test(heading))
  return begins > 0 || count((heading) => heading !== '' && isValue(heading)) > 2
}
