// The one way to a worksheet: a question about a site in, its answer by rule out. The window and the main part get the
// same answer for the same question.

import type { WorkflowId, Worksheet, WorksheetContext, WorksheetHeader, WorksheetHints } from '../worksheetRecords.ts'
import { compare } from './compareReports.ts'
import { delta } from './changesSinceReport.ts'
import { type Dossier, openDossier } from './indexDossier.ts'
import { inconsistencies } from './inconsistencies.ts'
import { resolveWorkflow } from './questionKeywords.ts'
import { outstanding } from './outstandingPoints.ts'
import { prepare } from './meetingAgenda.ts'
import { question } from './answerQuestion.ts'
import { reminders } from './reminderWorksheet.ts'
import { Rewrite } from './worksheetBuilder.ts'
import { normalizeQuestion } from './questionLength.ts'

export { decisionKey } from './decisionsWithoutAction.ts'

type WorkflowBuilder = (dossier: Dossier, builder: Rewrite, question: string, hints?: WorksheetHints) => WorksheetHeader

export const WORKFLOWS: Readonly<Record<WorkflowId, WorkflowBuilder>> = {
  delta,
  outstanding,
  reminders,
  prepare,
  compare,
  inconsistencies,
  question,
}

/** Answers a question about a site. Without a workflow its words choose one. `time` is the clock's, "09:05:00". */
export function compose(
  ctx: WorksheetContext,
  rawQuestion: string,
  ref: string,
  time: string,
  workflow?: WorkflowId,
  hints?: WorksheetHints,
): Worksheet {
  const asked = normalizeQuestion(rawQuestion)
  const chosen = workflow ?? resolveWorkflow(asked)
  const builder = new Rewrite(`f-${ctx.site.id}-${ref.toLowerCase()}`)
  const { title, subtitle } = WORKFLOWS[chosen](openDossier(ctx), builder, asked, hints)
  return {
    id: builder.worksheetId,
    ref,
    siteId: ctx.site.id,
    question: asked,
    workflow: chosen,
    title,
    ...(subtitle && { subtitle }),
    createdAt: `${ctx.today}T${time}`,
    readPieces: [...builder.readPieces],
    sections: builder.sections,
    citations: builder.citations,
    proposals: builder.proposals,
    model: 'demo',
  }
}
