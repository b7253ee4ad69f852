/*
 * Puts four questions about each decision to a judge and gathers the verdicts into one record of
 * facts per decision. Questions are numbered by the decision's place, while the facts are filed
 * under its `key`, so the reader needs the list in the order the builder had.
 */
import type { DecisionFact } from '../../../core/worksheetRecords.ts'
import type { Judgment, Verdicts } from '../judges.ts'
import {
  aboutEach,
  choice,
  chosen,
  holds,
  type JudgedAction,
  noul,
  refCriteria,
  type Trade,
  tradeCriteria,
} from './judgmentQuestions.ts'

// What the decisions of a report leave to do, and which open action carries it already.

interface JudgedDecision {
  key: string
  description: string
  context?: string
}

export function decisionsJudgment(
  decisions: JudgedDecision[],
  actions: JudgedAction[],
  trades: readonly Trade[],
): Judgment {
  // The options are the same for every decision, so they are built once.
  const refs = refCriteria(actions)
  const questions = aboutEach(decisions, () => ({
    'carried_{i}': choice(
      'Which of `open_actions` already carries the work `decisions[{i}]` decides — the same work, not merely the same topic?',
      refs,
    ),
    'operational_{i}': noul('Does `decisions[{i}]` assign work that someone must now do?', {
      true: 'It names or implies a task to perform, a document to produce or send, a measure to put in place',
      false: 'It states a rule, records an observation, reschedules a meeting, or confirms something already done',
    }),
    'pending_{i}': noul(
      'Is `decisions[{i}]` provisional — still to be confirmed, subject to a test or a sample, or without a date?',
      {
        true: 'The decision is explicitly conditional, provisional or undated',
        false: 'The decision is final as written',
      },
    ),
    'trade_{i}': choice('Which trade lot does the work `decisions[{i}]` decides belong to?', tradeCriteria(trades)),
  }))
  return { state: { decisions, open_actions: actions }, questions }
}

export function readDecisions(verdicts: Verdicts, decisions: JudgedDecision[], gates = { carried: 0.6, trade: 0.5 }) {
  const facts: Record<string, DecisionFact> = {}
  for (const [i, { key }] of decisions.entries()) {
    const [carried, operational] = [verdicts[`carried_${i}`], verdicts[`operational_${i}`]]
    // Without these two verdicts the decision gets no entry at all, so a missing key means "not
    // judged". The other two may be missing: `pending` is then false and `tradeCode` null.
    if (!carried || !operational) continue
    // A decision carried by an action at 0.55 stays below the gate of 0.6 and gets a null
    // `carriedBy`, as it does for "none". Of two decisions with the same key, the later one wins.
    facts[key] = {
      carriedBy: chosen(carried, gates.carried),
      operational: holds(operational),
      pending: holds(verdicts[`pending_${i}`]),
      tradeCode: chosen(verdicts[`trade_${i}`], gates.trade),
    }
  }
  return facts
}
