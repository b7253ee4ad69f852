// Which worksheet answers a question that somebody typed, by its words.

import { normalize } from '../search/withoutAccents.ts'
import type { WorkflowId } from '../worksheetRecords.ts'

const NEXT_MEETING =
  'prochaine reunion, reunion de ce matin, reunion de demain, next meeting, tomorrow meeting, this morning meeting'

// Tried in this order. A star stands for any ending; "check", "late" and "chase" have none, or they would find
// "checklist", "plateau" and "châssis".
const KEYWORDS: readonly [WorkflowId, readonly string[]][] = [
  [
    'inconsistencies',
    words(
      'incoher*, contradi*, ecart*, coheren*, verifi*, inconsist*, discrepan*, mismatch, disagree, conflict, check, cross-check, reconcil*',
    ),
  ],
  ['compare', words('compar*, differ*, vs, entre le cr, deux dernier*, last two, previous report, against the last')],
  [
    'reminders',
    words(
      'relance*, relancer, reminder*, rappel*, ecri*, redige*, mail, envoy*, remind, chase, chasing, follow up, follow-up, draft the email, write to',
    ),
  ],
  ['prepare', words(`prepar*, ordre du jour, agenda, ${NEXT_MEETING}`)],
  [
    'outstanding',
    words(
      'traine*, souffrance, outstanding, retard*, bloqu*, non sold*, en attente, ouvert*, overdue, late, still open, open action*, open defect*, unresolved, stuck, dragging, snag, waiting on, past due',
    ),
  ],
  [
    'delta',
    words(
      'chang*, depuis, since, nouveau, nouvelle*, semaine, quoi de neuf, arriv*, what is new, whats new, new document*, moved, update since, this week',
    ),
  ],
]

function words(list: string): string[] {
  return list.split(', ')
}

const MEASURES = 'date|jour|heure|horaire|delai|montant|prix|cout|penal|adresse|day|time|amount|price|cost|address'
const ASKED = String.raw`quand|when|combien|where|how (?:much|many|long)|(?:quel\w*|what)(?: \w{1,5}){0,2} (?:${MEASURES})`
/** What one firm has to do, but not "Qui doit faire quoi ?" */
const TASKS = String.raw`(?<!\b(?:qui|on) )doit(?: \S+)? faire|what does\b.* have to do`
/** Asks for a day, a sum, a place or tasks. What follows only says of what: "Depuis quand | la grue est-elle bloquée ?" */
const FACT = new RegExp(String.raw`(?:^ou\b|\b(?:depuis |since )?(?:${ASKED}|${TASKS})).*`)
/** "La grue arrive quand ?", but not "Qui est en retard, et de combien ?" */
const FACT_AT_THE_END = /^(?!qu).* (?:quand|combien|ou)$/

const LISTED =
  'actions|points|taches|reserves|relances|entreprises|lots|pieces|documents|ecarts|tasks|defects|snags|reminders|firms'
/** The register itself can be counted and looked through: "Combien d'actions sont en retard ?", "Où ça bloque ?" */
const OF_THE_REGISTER = new RegExp(
  String.raw`\bca bloque|\b(?:combien|ou|how many|where)(?: \S+){0,3} (?:${LISTED}|en retard|stuck)\b`,
)

export function resolveWorkflow(question: string): WorkflowId {
  const plain = normalize(question)
  const isOnRecord = OF_THE_REGISTER.test(plain) || matches(plain, words(NEXT_MEETING))
  const wanted = isOnRecord ? plain : plain.replace(FACT_AT_THE_END, '').replace(FACT, '')
  return KEYWORDS.find(([, patterns]) => matches(wanted, patterns))?.[0] ?? 'question'
}

/** What any site has, so that a question which names it is about all of one. */
const OF_ANY_SITE = words(
  'chantier, site, projet, registre, travaux, batiment, construction, entreprise, societe, intervenant, chose, sujet, liste, reunion, jour, mois, annee, aujourd, hui, project, register, work, job, building, contractor, company, thing, item, list, meeting, day, month, year, today',
)

/** A folded question without the words that choose its worksheet and those that fit any site: "plomberie du hall". */
export function subjectOf(question: string): string {
  const general = [...KEYWORDS.flatMap(([, patterns]) => patterns), ...LISTED.split('|'), ...OF_ANY_SITE]
  return general.reduce(
    (rest, pattern) => rest.replace(new RegExp(expressionOf(pattern), 'g'), ' '),
    normalize(question).replaceAll('-', ' '),
  )
}

/** Whether a folded question holds one of the keywords: a beginning ("prepar*"), a phrase, or a word and its endings. */
function matches(question: string, patterns: readonly string[]): boolean {
  return patterns.some((pattern) => expressionOf(pattern).test(question))
}

function expressionOf(pattern: string): RegExp {
  const literal = pattern.replace(/[^\w\s*]/g, String.raw`\$&`)
  if (literal.endsWith('*')) return new RegExp(String.raw`\b${literal.slice(0, -1)}\w*`)
  if (literal.includes(' ')) return new RegExp(String.raw`\b${literal.replace(/ +/g, String.raw`\s+`)}\b`)
  return new RegExp(String.raw`\b${literal}(?:s|es|ed|ing|d)?\b`)
}
