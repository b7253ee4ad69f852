// The two worksheets that the demonstration's agent starts from, written by the builders. A connected model would have
// judged some facts beforehand; they are given here, so that the scene shows the same answer without one.

import { sentences } from '../search/search.ts'
import type { DecisionFact, JudgedFacts, JudgedSentence, Worksheet, WorksheetContext } from '../worksheetRecords.ts'
import { compose } from '../worksheets/composeWorksheet.ts'
import { decisionKey } from '../worksheets/decisionsWithoutAction.ts'
import { WORKFLOW_CHIPS } from '../worksheets/quickQuestions.ts'

export interface DemoWorksheets {
  /** The agenda of the next meeting. */
  prepare: Worksheet
  reminders: Pick<Worksheet, 'citations' | 'proposals'>
}

export function demoWorksheets(dossier: WorksheetContext): DemoWorksheets {
  // The model that judged the facts has read every piece for commitments too.
  const ctx = { ...dossier, pieces: dossier.pieces.map((piece) => ({ commitments: [], ...piece })) }
  const { model: _, ...prepare } = write(ctx, 'prepare', agendaFacts(ctx))
  const { citations, proposals } = write(ctx, 'reminders', penaltyFacts(ctx))
  return {
    prepare,
    // The agent merges both worksheets: their proposals must not share an id.
    reminders: { citations, proposals: proposals.map((each, i) => ({ ...each, id: `${prepare.id}-r${i + 1}` })) },
  }
}

function write(ctx: WorksheetContext, workflow: 'prepare' | 'reminders', facts: JudgedFacts): Worksheet {
  const { question } = WORKFLOW_CHIPS.find((chip) => chip.id === workflow)!
  return compose(ctx, question, 'F-001', '17:53:27', workflow, { facts })
}

function agendaFacts(ctx: WorksheetContext): JudgedFacts {
  const toConfirm: DecisionFact = { carriedBy: null, operational: false, pending: true, tradeCode: null }
  return {
    decisions: {
      [decisionKey('cr-kpr-017', 0)]: toConfirm,
      [decisionKey('cr-kpr-017', 1)]: toConfirm,
      [decisionKey('cr-kpr-017', 2)]: { ...toConfirm, pending: false },
      [decisionKey('cr-kpr-018', 0)]: { carriedBy: null, operational: true, pending: false, tradeCode: 'GO' },
    },
    defectContracts: { 'res-kpr-031': sentenceOf(ctx, 'pc-kpr-ma-mex', 'Article 5.2') },
    read: ['decisions', 'defects'],
  }
}

function penaltyFacts(ctx: WorksheetContext): JudgedFacts {
  const clause = sentenceOf(ctx, 'pc-kpr-ma-eta', 'Pénalités de retard')
  return { penalties: { [clause.pieceId]: clause.sentence }, read: ['penalties'] }
}

function sentenceOf(ctx: WorksheetContext, pieceId: string, words: string): JudgedSentence {
  const piece = ctx.pieces.find(({ id }) => id === pieceId)!
  return { pieceId, sentence: sentences(piece.text).find((sentence) => sentence.includes(words))! }
}
