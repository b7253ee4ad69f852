// Which worksheet answers a question that somebody typed, by its words.

import { normalize } from '../search/folding.ts'
import type { WorkflowId } from '../worksheetRecords.ts'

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
  [
    'prepare',
    words(
      'prepar*, ordre du jour, prochaine reunion, reunion de ce matin, reunion de demain, agenda, next meeting, tomorrow meeting, this morning meeting',
    ),
  ],
  [
    'outstanding',
    words(
      'traine*, souffrance, outstanding, retard*, bloqu*, non sold*, en attente, ouvert*, overdue, late, still open, open action, unresolved, stuck, dragging, snag, waiting on, past due',
    ),
  ],
  [
    'delta',
    words(
      'chang*, depuis, since, nouveau, nouvelle*, semaine, quoi de neuf, arriv*, what is new, whats new, new document, moved, update since, this week',
    ),
  ],
]

function words(list: string): string[] {
  return list.split(', ')
}

export function resolveWorkflow(question: string): WorkflowId {
  const plain = normalize(question)
  return KEYWORDS.find(([, patterns]) => matches(plain, patterns))?.[0] ?? 'question'
}

/** Whether a folded question holds one of the keywords: a beginning ("prepar*"), a phrase, or a word and its endings. */
function matches(question: string, patterns: readonly string[]): boolean {
  return patterns.some((pattern) => expressionOf(pattern).test(question))
}

function expressionOf(pattern: string): RegExp {
  const literal = pattern.replace(/[^\w\s*]/g, String.raw`\$&`)
  if (literal.endsWith('*')) return new RegExp(String.raw`\b${literal.slice(0, -1)}`)
  if (literal.includes(' ')) return new RegExp(String.raw`\b${literal.replace(/ +/g, String.raw`\s+`)}\b`)
  return new RegExp(String.raw`\b${literal}(?:s|es|ed|ing|d)?\b`)
}
