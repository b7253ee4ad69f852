import { proseDate } from './dates.ts'
import { placeOf } from './reports/defectPlace.ts'
import type { ActionView, Language, MailboxEmail, Piece, Report } from './siteRecords.ts'
import { reportRefs } from './register/register.ts'
import { wordingFor } from './wording/wording.ts'

/** The piece that describes a report in the dossier, in the report's own language. */
export function reportPiece(report: Report, register: readonly ActionView[], language: Language): Piece {
  return {
    id: report.id,
    siteId: report.siteId,
    kind: 'report',
    ref: report.reference,
    title: report.title,
    date: report.diffusedAt || report.date,
    meta: reportMeta(report, language),
    text: reportText(report, language),
    refs: reportRefs(report, register),
    href: `/chantiers/${report.siteId}/cr/${report.id}`,
  }
}

/** A report's particulars: to how many it went, if it did. */
export function reportMeta({ status, type, unsent, diffusionCount = 0 }: Report, language: Language): string {
  const words = wordingFor(language).pieces
  if (status === 'draft') return words.draftMeta
  return unsent ? words.unsentMeta(type, unsent) : words.issuedMeta(type, diffusionCount)
}

function reportText(report: Report, language: Language): string {
  const words = wordingFor(language).pieces
  const { nextMeeting: next } = report
  return [
    report.summary,
    ...report.decisions.map((decision) => decision.description),
    ...report.defects.map((defect) =>
      words.defectLine(defect.status === 'cleared', defect.description, placeOf(defect), defect.tradeCode),
    ),
    ...report.attendees
      .filter((attendee) => attendee.status !== 'present')
      .map(({ name, status, company, role }) => words.attendanceLine(name, status, company || role || '')),
    next && words.nextMeeting(proseDate(next.date, language), next.time, next.place),
  ]
    .filter(Boolean)
    .join(' ')
}

/**
 * The piece of a mailbox e-mail, the index-th of its site. The word that marks it as still to sort ("à trier") is the
 * interface's, whatever the language of documents.
 */
export function emailPiece(email: MailboxEmail, index: number, toSort: string): Piece {
  const waiting = email.status === 'to-sort'
  const excerpt = email.excerpt.replace(/^\s*(?:bonjour|bonsoir)\b[^,!?\n]*,\s*/i, '')
  return {
    id: email.id,
    siteId: email.siteId,
    kind: 'email',
    ref: `EM-${String(index).padStart(2, '0')}`,
    title: email.subject,
    date: email.receivedAt,
    meta: [email.from, email.company, ...(waiting ? [toSort] : [])].join(' · '),
    author: email.from,
    text: [excerpt, ...email.commitments.map((commitment) => commitment.description)].join(' '),
    refs: email.commitments.flatMap((commitment) => commitment.actionRef ?? []),
    commitments: email.commitments,
    commitmentsProcessed: !waiting,
  }
}
