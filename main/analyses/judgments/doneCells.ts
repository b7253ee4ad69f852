/*
 * Turns each status cell into a four-way choice and reads the verdicts back as one result per
 * cell, in the cells' order. Only a sure enough "done" closes an action: doubt, silence and the
 * other options all leave it open.
 */
import type { Judgment, Verdicts } from '../judges.ts'
import { aboutEach, choice, chosen, confidenceOf } from './judgmentQuestions.ts'

// Which status cells of a register's workbook say that an action is done.

const STATUS_CRITERIA = {
  done: 'The cell states that the action or réserve is fully done, cleared, closed, delivered and accepted — with nothing left to do. A completion date or the report it was closed in may accompany it.',
  not_done:
    'The cell states that the work is not done, only partly done, in progress, waiting on something, postponed, blocked, done but with something still owed (a PV, tests, a check) — anything still open.',
  cancelled: 'The cell states that the action no longer applies: cancelled, dropped, without object, superseded.',
  unclear:
    'The cell does not say whether the action is done: a bare mark, a date without a verb, a code, a word that carries no completion meaning.',
}

export function statusCellsJudgment(cells: string[]): Judgment {
  const questions = aboutEach(cells, () => ({
    's{i}': choice(
      '`cells[{i}]` is one cell from the status column of a construction site action register (registre d’actions / réserves), in French or English. What does the cell say about the action?',
      STATUS_CRITERIA,
    ),
  }))
  return { state: { cells }, questions }
}

export function readStatusCells(verdicts: Verdicts, cells: readonly string[], calibrated: boolean) {
  // Chat models are sure of themselves more often than they are right.
  const gate = calibrated ? 0.8 : 0.95
  return cells.map((_, i) => {
    // A "done" at 0.9 closes the action for a calibrated judge, but leaves it open for another,
    // whose gate is 0.95. The confidence is returned either way, even when the gate has turned the
    // choice down. A cancelled action keeps the status "open", so `cancelled` has to be read as
    // well.
    const said = chosen(verdicts[`s${i}`], gate)
    return {
      status: said === 'done' ? ('closed' as const) : ('open' as const),
      cancelled: said === 'cancelled',
      confidence: confidenceOf(verdicts[`s${i}`]),
    }
  })
}
