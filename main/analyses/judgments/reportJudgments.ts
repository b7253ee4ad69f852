/*
 * Builds up to two questions for each item extracted from a meeting: one about its link to an open
 * action, one about its trade. The keys carry the item's position, and the reader walks the same
 * list to return one reading per item. Callers merge these readings back by index, so the list
 * must not be reordered in between.
 */
import type { Judgment, Verdicts } from '../judges.ts'
import {
  aboutEach,
  choice,
  chosen,
  type JudgedAction,
  noul,
  probabilityOf,
  refCriteria,
  type Trade,
  tradeCriteria,
} from './judgmentQuestions.ts'

// A second look at what a model has extracted from a meeting: the open action that each item is, and its trade.

export interface ReportItem {
  index: number
  /** A defect is never an action of the register. */
  attachable?: false
  description: string
  owner: string | null
  trade: string | null
  /**
   * A reference given here is put to the judge for confirmation; null leads to a choice among all
   * the open actions instead.
   */
  actionRef: string | null
}

export function reportJudgment(items: ReportItem[], actions: JudgedAction[], trades: readonly Trade[]): Judgment {
  const refs = refCriteria(actions)
  // `ref_` and `attach_` exclude each other through `actionRef`, and an item with `attachable:
  // false` gets neither. The trade question is skipped when the item's trade is already a code in
  // `trades`.
  const questions = aboutEach(items, ({ attachable = true, actionRef, trade }) => ({
    'ref_{i}':
      attachable &&
      !!actionRef &&
      noul(
        'Is `items[{i}]`.actionRef the entry of `open_actions` whose work `items[{i}]`.description describes — the same work, reported or rescheduled, not merely the same topic?',
        { true: 'The item is that action’s own work', false: 'The item is other work, even if related' },
      ),
    'attach_{i}':
      attachable &&
      !actionRef &&
      actions.length > 0 &&
      choice(
        'Which of `open_actions` is the same work as `items[{i}]`.description (reported, rescheduled or confirmed in the meeting), if any?',
        refs,
      ),
    'trade_{i}':
      !trades.some(({ code }) => code === trade) &&
      choice('Which trade lot does `items[{i}]`.description belong to?', tradeCriteria(trades)),
  }))
  return { state: { items, open_actions: actions }, questions }
}

/**
 * `ref` is a raw probability for the caller to threshold, whereas `attach` and `trade` have
 * already passed their gates.
 */
export function readReport(verdicts: Verdicts, items: readonly ReportItem[], gates = { attach: 0.6, trade: 0.5 }) {
  return items.map((_, i) => ({
    ref: probabilityOf(verdicts[`ref_${i}`]),
    attach: chosen(verdicts[`attach_${i}`], gates.attach),
    trade: chosen(verdicts[`trade_${i}`], gates.trade),
  }))
}
