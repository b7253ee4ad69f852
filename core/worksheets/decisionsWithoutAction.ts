// The decisions of reports that no open action carries.

import { addDaysIso } from '../dates.ts'
import { firmMeant } from '../register/whoIsMeant.ts'
import type { IsoDay, Report, ReportDecision } from '../siteRecords.ts'
import { terms } from '../search/search.ts'
import type { InlineRun, JudgedFacts, WorksheetProposal } from '../worksheetRecords.ts'
import { action, type Dossier } from './indexDossier.ts'
import { type Rewrite, capitalize } from './worksheetBuilder.ts'

interface UnactedDecision {
  report: Report
  decision: ReportDecision
  key: string
}

/** The key of a report's decision among the judged facts. */
export function decisionKey(reportId: string, index: number): string {
  return `${reportId}:${index}`
}

/** The decisions that give somebody work and that no open action carries; none as long as no model judged them. */
export function decisionsWithoutAction(
  dossier: Dossier,
  reports: readonly Report[],
  facts?: JudgedFacts,
): UnactedDecision[] {
  return reports.flatMap((report) =>
    report.decisions
      .map((decision, index) => ({ report, decision, key: decisionKey(report.id, index) }))
      .filter(({ key }) => {
        const fact = facts?.decisions?.[key]
        return fact?.operational && action(dossier, fact.carriedBy ?? undefined)?.status !== 'open'
      }),
  )
}

export function decisionLines(
  dossier: Dossier,
  builder: Rewrite,
  decisions: readonly UnactedDecision[],
): InlineRun[][] {
  return decisions.map(({ report, decision }) => [
    { strong: report.reference },
    ` — ${decision.description}`,
    ...citeReport(dossier, builder, report, decision.description),
  ])
}

/** The citation of a report, when its piece is in the dossier. */
export function citeReport(
  dossier: Dossier,
  builder: Rewrite,
  report: Report | undefined,
  excerpt?: string,
): InlineRun[] {
  const piece = report && dossier.pieceById.get(report.id)
  return piece ? [{ cite: builder.cite(piece, excerpt) }] : []
}

/** Proposes an action for each decision that none carries. */
export function decisionProposals(
  dossier: Dossier,
  builder: Rewrite,
  reports: readonly Report[],
  facts?: JudgedFacts,
): WorksheetProposal[] {
  const decisions = decisionsWithoutAction(dossier, reports, facts)
  if (decisions.length === 0) return []
  const deadlineFor = relatedDeadlines(dossier)
  return decisions.flatMap(({ report, decision: { description }, key }) => {
    const piece = dossier.pieceById.get(report.id)
    if (!piece) return []
    const tradeCode = facts?.decisions?.[key]?.tradeCode || 'OPC'
    return builder.prop({
      kind: 'create',
      description: capitalize(description.replace(/\.$/, '')),
      tradeCode,
      owner: ownerOf(dossier, tradeCode),
      deadline: deadlineFor(description),
      cites: [builder.cite(piece, description)],
    })
  })
}

function ownerOf(dossier: Dossier, tradeCode: string): string {
  const { firm, site, words } = dossier
  const contractor = firmMeant(dossier, { name: '', tradeCode })
  const referent = firm.members.find((member) => member.id === site.coordinatorReferentId)
  return contractor?.contact || contractor?.company || referent?.name || words.register.unassignedOwner
}

/** A decision is due with the most urgent open action that shares a word with it, if that is still to come. */
function relatedDeadlines({ openActions, today }: Dossier): (description: string) => IsoDay {
  const open = openActions.map((action) => ({ action, words: new Set(terms(action.description)) }))
  return (description) => {
    const wanted = terms(description)
    const related = open.find(({ words }) => wanted.some((word) => words.has(word)))?.action
    return related?.deadline && (related.daysRemaining ?? 0) >= 1 ? related.deadline : addDaysIso(today, 7)
  }
}
