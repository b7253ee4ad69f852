/*
 * Handles a request typed by the coordinator in two steps that can be used apart: choosing the
 * workflow it calls for, and scoring candidate pieces as answers to a question. Each builder has a
 * reader that relies on the same question keys. Candidate keys are positional, so the reader needs
 * the candidates in the order in which they were asked about.
 */
import type { WorkflowId } from '../../../core/worksheetRecords.ts'
import type { Judgment, Verdicts } from '../judges.ts'
import {
  aboutEach,
  choice,
  chosen,
  confidenceOf,
  type JudgedAction,
  noul,
  probabilityOf,
  refCriteria,
} from './judgmentQuestions.ts'

// What the coordinator wants, and which piece answers it.

const WORKFLOW_CRITERIA: Record<WorkflowId, string> = {
  delta:
    'What is new since the last meeting report: the pieces (documents, emails, photos, notes) that arrived in the dossier recently, what changed. Chip « Ce qui a changé ».',
  outstanding:
    'Points dragging in the register: open actions past or near their deadline, postponed several times, blocked, still not done. Chip « Points en souffrance ».',
  reminders:
    'Write or send reminders (relances) to contractors or stakeholders about their open actions: an email, a letter, chasing someone. Chip « Relances ».',
  prepare:
    'Prepare the next site meeting: the agenda, the points to raise, what to discuss. Chip « Préparer la réunion ».',
  compare:
    'Compare two meeting reports (comptes-rendus) with each other: what differs between them. Chip « Comparer deux CR ».',
  inconsistencies:
    'Check for discrepancies between the dossier’s pieces (planning, emails, reports, contracts) and the register: dates or statuses that disagree. Chip « Incohérences ».',
  question:
    'A factual question about the chantier answered from the dossier — a date, a status, a document, a person, an amount, a location — that is none of the six workflows above.',
}

/**
 * The criteria's keys are the options, so the `Record<WorkflowId, string>` type forces a new
 * workflow to be described here before it compiles.
 */
export function intentJudgment(request: string): Judgment {
  const workflow = choice(
    'The site coordinator (OPC) typed `request` into Quillbeam’s desk. Which workflow should handle it?',
    WORKFLOW_CRITERIA,
  )
  return { state: { request }, questions: { workflow } }
}

export function readIntent(verdicts: Verdicts, gate = 0.6): { workflow: WorkflowId; confidence: number } | null {
  const workflow = chosen(verdicts.workflow, gate)
  // The own-key check is what justifies the cast below: a choice outside the criteria, even an
  // inherited name such as `toString`, gives null just like a choice that `chosen` turns down.
  if (workflow === null || !Object.hasOwn(WORKFLOW_CRITERIA, workflow)) return null
  return { workflow: workflow as WorkflowId, confidence: confidenceOf(verdicts.workflow) }
}

interface Candidate {
  id: string
  ref: string
  kind: string
  title: string
  date: string
  excerpt: string
}

export function rerankJudgment(question: string, candidates: Candidate[], actions: JudgedAction[]): Judgment {
  // With no open actions, both the `open_actions` state and the `action` question are dropped, so
  // the judge is not asked to choose from an empty list.
  const hasActions = actions.length > 0
  return {
    state: { question, candidates, ...(hasActions && { open_actions: actions }) },
    questions: {
      ...aboutEach(candidates, () => ({
        'c{i}': noul('Does `candidates[{i}]` answer `question`?', {
          true: 'The candidate’s excerpt states or directly implies the answer to the question',
          false: 'The candidate is only on a related topic, or does not address the question',
        }),
      })),
      exists: noul('Does at least one candidate in `candidates` state or directly imply the answer to `question`?', {
        true: 'A candidate states or directly implies the answer',
        false: 'No candidate addresses the question',
      }),
      ...(hasActions && {
        action: choice('Which of `open_actions` is `question` about, if any?', refCriteria(actions)),
      }),
    },
  }
}

/**
 * A candidate without a probability counts as 0 and stays in the ranking. Probabilities of 0.3,
 * 0.7 and none rank the second candidate first, then the first, then the third, and `best` is the
 * second one's id. Equal scores keep their incoming order because the sort is stable.
 */
export function readRerank(verdicts: Verdicts, candidates: readonly Pick<Candidate, 'id'>[], threshold = 0.5) {
  const ranked = candidates
    .map(({ id }, i) => ({ id, probability: probabilityOf(verdicts[`c${i}`]) ?? 0 }))
    .sort((a, b) => b.probability - a.probability)
  // Undefined for an empty candidate list, which makes `best` null. `exists` comes from its own
  // question, so it can be high while `best` is null, or the reverse.
  const [first] = ranked
  return {
    ranked,
    best: first && first.probability >= threshold ? first.id : null,
    exists: probabilityOf(verdicts.exists) ?? 0,
    actionRef: chosen(verdicts.action, 0.6),
  }
}
