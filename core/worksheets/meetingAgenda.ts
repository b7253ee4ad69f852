import { formatDateLong } from '../dates.ts'
import { placeOf } from '../reports/defectPlace.ts'
import type { ActionView, OnlineMeeting, Report, ReportAttendee, ReportDefect } from '../siteRecords.ts'
import { score } from '../search/search.ts'
import { wordingFor } from '../wording/wording.ts'
import type { InlineRun, JudgedFacts, WorksheetHeader, WorksheetHints } from '../worksheetRecords.ts'
import { receivedCommitments } from './citeCommitments.ts'
import { commitmentProposals } from './commitmentProposalsInWorksheet.ts'
import {
  citeReport,
  decisionKey,
  decisionLines,
  decisionProposals,
  decisionsWithoutAction,
} from './decisionsWithoutAction.ts'
import { issuedReportsAfter } from './issuedReports.ts'
import type { Dossier } from './indexDossier.ts'
import { meetingTime, nextMeeting, nextMeetingNumber } from './nextMeeting.ts'
import { bestSentence, isRegisterWorkbook } from './quotedPassages.ts'
import { actionRow } from './actionInWorksheet.ts'
import { capitalize, joinedRefs, listOr, nothingFound, type Rewrite } from './worksheetBuilder.ts'

/** The agenda of the next site meeting. */
export function prepare(
  dossier: Dossier,
  builder: Rewrite,
  _question: string,
  hints?: WorksheetHints,
): WorksheetHeader {
  const { base, openActions } = dossier
  const facts = hints?.facts
  const words = dossier.words.sheet.prepare
  const rows = (actions: ActionView[]) => actions.map((action) => actionRow(dossier, builder, action))
  builder.read(dossier.pieces)

  const late = openActions.filter((action) => action.urgency === 'late')
  builder.section(words.late, [listOr(words.noLate, rows(late))])
  const week = openActions.filter((action) => action.urgency === 'due-this-week')
  builder.section(words.week, [listOr(dossier.words.register.noneWithin7Days, rows(week))])

  builder.section(words.commitments(base?.number), receivedCommitments(dossier, builder))
  commitmentProposals(dossier, builder)

  const toConfirm = [...pendingDecisions(dossier, builder, facts), ...onlineMeetings(dossier, builder)]
  builder.section(words.decisions, [
    toConfirm.length > 0
      ? { kind: 'list', items: toConfirm }
      : nothingFound(facts, ['decisions'], words.decisionsEmpty),
  ])

  const defects = base?.defects.filter((defect) => defect.status === 'open') ?? []
  builder.section(words.defects, [
    listOr(
      wasKeptElsewhere(dossier) ? words.defectsElsewhere : words.noDefects(base?.number),
      defects.map((defect) => defectLine(dossier, builder, defect, facts)),
    ),
  ])

  const later = issuedReportsAfter(dossier, base)
  const decisions = decisionsWithoutAction(dossier, later, facts)
  if (decisions.length > 0) {
    builder.section(words.followUps, [{ kind: 'list', items: decisionLines(dossier, builder, decisions) }])
    decisionProposals(dossier, builder, later, facts)
  }

  const missing = base?.attendees.filter((attendee) => attendee.status !== 'present') ?? []
  if (base && missing.length > 0) {
    builder.section(words.attendance, [
      { kind: 'list', items: missing.map((attendee) => absenceLine(dossier, builder, base, attendee)) },
    ])
  }

  const title = words.title(nextMeetingNumber(dossier))
  builder.prop({ kind: 'archive', title, text: '', cites: [] })
  return { title, subtitle: whenAndWhere(dossier) }
}

/** The defects of a site that came with its own workbooks and reports are not known before its first report here. */
function wasKeptElsewhere({ base, pieces }: Dossier): boolean {
  return !base && pieces.some((piece) => isRegisterWorkbook(piece) || (piece.kind === 'report' && piece.file))
}

function whenAndWhere(dossier: Dossier): string | undefined {
  const words = dossier.words.sheet.prepare
  const meeting = nextMeeting(dossier)
  if (meeting)
    return words.subtitle(capitalize(formatDateLong(meeting.date, dossier.language)), meeting.time, meeting.place)
  const time = meetingTime(dossier.site.meetingCadence, dossier.language)
  return time && words.usualTime(time)
}

/** The decisions of the last meeting that were taken subject to something. */
function pendingDecisions(dossier: Dossier, builder: Rewrite, facts?: JudgedFacts): InlineRun[][] {
  const { base } = dossier
  if (!base) return []
  return base.decisions
    .filter((_, index) => facts?.decisions?.[decisionKey(base.id, index)]?.pending)
    .map(({ description }) => [description, ...citeReport(dossier, builder, base, description)])
}

/** The online meetings to come, each with what an e-mail expects of it. */
function onlineMeetings(dossier: Dossier, builder: Rewrite): InlineRun[][] {
  return dossier.teams
    .filter((meeting) => meeting.date >= dossier.today && meeting.botStatus !== 'report-generated')
    .map((meeting) => onlineMeetingLine(dossier, builder, meeting))
}

function onlineMeetingLine(dossier: Dossier, builder: Rewrite, meeting: OnlineMeeting): InlineRun[] {
  const words = dossier.words.sheet.prepare
  const line: InlineRun[] = [
    words.meetingLine(meeting.title, formatDateLong(meeting.date, dossier.language), meeting.time),
  ]
  const piece = dossier.pieceById.get(meeting.id)
  if (piece) line.push({ cite: builder.cite(piece) })
  const email = dossier.pieces.find(
    ({ kind, title, text }) => kind === 'email' && score(meeting.title, title, text) > 0,
  )
  if (email) {
    const sentence = bestSentence(email, meeting.title)
    line.push(words.expected(sentence), { cite: builder.cite(email, sentence) })
  }
  return line
}

function defectLine(dossier: Dossier, builder: Rewrite, defect: ReportDefect, facts?: JudgedFacts): InlineRun[] {
  const { id, description, tradeCode } = defect
  const place = placeOf(defect)
  const line: InlineRun[] = [
    `${description}${place && ` — ${place}`} (${tradeCode})`,
    ...citeReport(dossier, builder, dossier.base, description),
  ]
  const clause = facts?.defectContracts?.[id]
  const contract = clause && dossier.pieceById.get(clause.pieceId)
  if (contract) {
    line.push(dossier.words.sheet.prepare.contractSays(clause.sentence), {
      cite: builder.cite(contract, clause.sentence),
    })
  }
  return line
}

function absenceLine(dossier: Dossier, builder: Rewrite, base: Report, attendee: ReportAttendee): InlineRun[] {
  const words = dossier.words.sheet.prepare
  const { name, company, role, status } = attendee
  const line: InlineRun[] = [words.absenceLine(name, company || role || '', status, base.number)]
  const theirs = dossier.openActions.filter((action) => action.owner === name)
  if (theirs.length > 0) {
    line.push(words.responsibleFor, ...joinedRefs(theirs.map((action) => action.ref)), words.summonsToConfirm)
  }
  // The report's piece words an absence in the report's own language.
  const head = wordingFor(base.language).pieces.attendanceHead(name, status)
  const isNoted = dossier.pieceById.get(base.id)?.text.includes(head)
  return [...line, ...citeReport(dossier, builder, base, isNoted ? head : undefined)]
}
