import { formatDateLong } from '../dates.ts'
import { delaysOf } from '../register/postponedActions.ts'
import { isDueWithinAWeek } from '../register/lateOrDueSoon.ts'
import { formatReportRef } from '../reports/reportNumbering.ts'
import type { InlineRun, JudgedFacts, JudgedSentence, WorksheetHeader, WorksheetHints } from '../worksheetRecords.ts'
import { coverageCaveat } from './citeCommitments.ts'
import { commitmentProposals } from './commitmentProposalsInWorksheet.ts'
import { citeReport, decisionProposals, decisionsWithoutAction } from './decisionsWithoutAction.ts'
import { action, type Dossier } from './indexDossier.ts'
import { issuedReportsAfter } from './issuedReports.ts'
import { commitmentGaps } from './commitmentInconsistencies.ts'
import { actionsToRemind } from './dueReminders.ts'
import { remindersFor } from './reminderLetter.ts'
import { contractWithPenalties, gist } from './quotedPassages.ts'
import { delay, dueDate } from './actionInWorksheet.ts'
import { joinedRefs, nothingFound, type Rewrite } from './worksheetBuilder.ts'

/** Where the dossier contradicts the register, and the closures that a piece confirms. */
export function inconsistencies(
  dossier: Dossier,
  builder: Rewrite,
  _question: string,
  hints?: WorksheetHints,
): WorksheetHeader {
  const facts = hints?.facts
  const words = dossier.words.sheet.inconsistencies
  const shortfalls = judgedShortfalls(facts)
  // The last meeting's own decisions count here.
  const reports = issuedReportsAfter(dossier, dossier.base && { number: dossier.base.number - 1 })
  builder.read(dossier.pieces)

  const gaps = [
    ...commitmentGaps(dossier, builder, undefined, facts),
    ...shortfallGaps(dossier, builder, shortfalls),
    ...penaltyGaps(dossier, builder, facts),
    ...decisionsWithoutAction(dossier, reports, facts).map(({ report, decision: { description } }): InlineRun[] => [
      { strong: report.reference },
      words.decisionWithoutAction(description),
      ...citeReport(dossier, builder, report, description),
    ]),
    ...absentOwners(dossier, builder),
  ]
  const confirmed = confirmedClosures(dossier, builder, facts)

  builder.section(words.heading(gaps.length), [
    gaps.length > 0
      ? { kind: 'list', items: gaps }
      : nothingFound(facts, ['pieces', 'penalties', 'decisions'], words.empty),
    ...coverageCaveat(dossier),
  ])

  commitmentProposals(dossier, builder)
  decisionProposals(dossier, builder, reports, facts)
  const contested = new Set(shortfalls.map(({ ref }) => ref))
  const toRemind = actionsToRemind(dossier).filter(
    (action) => delaysOf(action).length >= 2 || contested.has(action.ref),
  )
  remindersFor(dossier, builder, toRemind, facts)

  if (confirmed.length > 0) builder.section(words.verified, [{ kind: 'list', items: confirmed }])
  return {
    title: words.title,
    subtitle: words.subtitle(dossier.pieces.length, formatDateLong(dossier.today, dossier.language)),
  }
}

interface Shortfall extends JudgedSentence {
  ref: string
}

/** What pieces say against open actions, by the piece's id and the action's reference. */
function judgedShortfalls(facts?: JudgedFacts): Shortfall[] {
  return Object.entries(facts?.negatives ?? {}).flatMap(([key, judged]) => {
    if (!judged) return []
    const colon = key.lastIndexOf(':')
    return [{ pieceId: key.slice(0, colon), ref: key.slice(colon + 1), sentence: judged.sentence }]
  })
}

function shortfallGaps(dossier: Dossier, builder: Rewrite, shortfalls: readonly Shortfall[]): InlineRun[][] {
  const words = dossier.words.sheet.inconsistencies
  const promised = new Set(dossier.pending.map(({ piece, commitment }) => `${piece.id}:${commitment.actionRef}`))
  return shortfalls.flatMap(({ pieceId, ref, sentence }) => {
    const piece = dossier.pieceById.get(pieceId)
    const target = action(dossier, ref)
    if (!piece || target?.status !== 'open' || promised.has(`${pieceId}:${ref}`)) return []
    return [
      [
        { ref },
        words.pieceSays(target.description, delay(dossier, target), piece.ref, sentence),
        { cite: builder.cite(piece, sentence) },
      ],
    ]
  })
}

/** Actions postponed twice or more that are about to cost somebody penalties. */
function penaltyGaps(dossier: Dossier, builder: Rewrite, facts?: JudgedFacts): InlineRun[][] {
  const words = dossier.words.sheet.inconsistencies
  const report = dossier.base && dossier.pieceById.get(dossier.base.id)
  return dossier.openActions.flatMap((action) => {
    const times = delaysOf(action).length
    if (times < 2 || action.daysRemaining === null || action.daysRemaining > 3) return []
    const contract = contractWithPenalties(dossier, action, facts)
    if (!contract) return []
    const line: InlineRun[] = [
      { ref: action.ref },
      words.penaltyRisk(times, dueDate(dossier, action.deadline), delay(dossier, action), contract.sentence),
      { cite: builder.cite(contract.piece, contract.sentence) },
    ]
    if (report && facts?.basePenalties) {
      line.push(words.reportAlreadySays, { cite: builder.cite(report, gist(report)) })
    }
    return [line]
  })
}

/** People who missed the last meeting without apologies while their own actions fall due. */
function absentOwners(dossier: Dossier, builder: Rewrite): InlineRun[][] {
  const { base } = dossier
  const words = dossier.words.sheet.inconsistencies
  if (!base) return []
  return base.attendees
    .filter((attendee) => attendee.status === 'absent')
    .flatMap(({ name, company, status }) => {
      const theirs = dossier.openActions.filter((action) => action.owner === name && isDueWithinAWeek(action))
      if (theirs.length === 0) return []
      return [
        [
          words.absentOwner(name, company ?? '', base.number),
          ...joinedRefs(theirs.map((action) => action.ref)),
          words.dueSuffix(dueDate(dossier, theirs[0]!.deadline)),
          ...citeReport(dossier, builder, base, dossier.words.pieces.attendanceHead(name, status)),
        ],
      ]
    })
}

function confirmedClosures(dossier: Dossier, builder: Rewrite, facts?: JudgedFacts): InlineRun[][] {
  const words = dossier.words.sheet.inconsistencies
  return dossier.register.flatMap(({ ref, status, closedInReport, closedAfterReport }) => {
    const judged = facts?.confirmations?.[ref]
    const piece = judged && dossier.pieceById.get(judged.pieceId)
    if (status !== 'closed' || !piece) return []
    const closedRef = closedInReport && !closedAfterReport ? formatReportRef(dossier.site.code, closedInReport) : ''
    return [
      [
        { ref },
        words.closedConfirmed(closedRef, piece.ref, judged.sentence),
        { cite: builder.cite(piece, judged.sentence) },
      ],
    ]
  })
}
