/*
 * Fills a worksheet with what moved in a dossier since its base report and returns the title and
 * subtitle to show. Without a base the same sections describe the present state, so the helpers
 * here test for the base as they go. A single builder is handed through all of them and gathers
 * sections, citations and proposals, which is why some calls are made for their effect alone.
 * Pieces are judged new by date, while register actions are judged by the report numbers that
 * movesOf gives.
 */
import { formatDateLong, proseDate } from '../dates.ts'
import type { ActionView, Piece, Report } from '../siteRecords.ts'
import { movesOf } from '../register/register.ts'
import type { InlineRun, WorksheetBlock, WorksheetHeader, WorksheetHints } from '../worksheetRecords.ts'
import { citeCommitment, commitmentBlocks } from './citeCommitments.ts'
import { commitmentProposals } from './commitmentProposalsInWorksheet.ts'
import { decisionLines, decisionProposals, decisionsWithoutAction } from './decisionsWithoutAction.ts'
import { action, type Dossier } from './indexDossier.ts'
import { issuedReportsAfter } from './issuedReports.ts'
import { gist } from './quotedPassages.ts'
import type { PendingCommitment } from '../register/pendingCommitments.ts'
import { actionRow, dateOrNull, delay } from './actionInWorksheet.ts'
import { leftOut, listOr, type Rewrite } from './worksheetBuilder.ts'

/** What changed since the last meeting report; the state of the dossier when there is none. */
export function delta(dossier: Dossier, builder: Rewrite, _question: string, hints?: WorksheetHints): WorksheetHeader {
  const { base, language, today } = dossier
  const words = dossier.words.sheet.delta
  builder.read(dossier.pieces)

  builder.section(
    base ? words.newPiecesSince(base.number, proseDate(base.date, language)) : words.inventory,
    newPieces(dossier, builder),
  )
  builder.section(
    words.commitmentsToRecord,
    commitmentBlocks(dossier, (pending) => commitmentToRecord(dossier, builder, pending)),
  )
  // The returned list is ignored because each proposal is already stored through the builder.
  commitmentProposals(dossier, builder)
  builder.section(base ? words.registerMoved : words.registerState, registerMoves(dossier, builder))

  const later = issuedReportsAfter(dossier, base)
  // The section and the proposals below take the same later reports and the same judged facts, so
  // both speak of one set of decisions. Unlike the other sections, this one is left out when it
  // would be empty.
  const decisions = decisionsWithoutAction(dossier, later, hints?.facts)
  if (decisions.length > 0) {
    builder.section(words.decisionsWithoutAction, [{ kind: 'list', items: decisionLines(dossier, builder, decisions) }])
  }
  decisionProposals(dossier, builder, later, hints?.facts)

  // An action has one urgency, so a late one can't appear here. It is listed under the register's
  // moves instead.
  const thisWeek = dossier.openActions.filter((action) => action.urgency === 'due-this-week')
  builder.section(words.thisWeek, [
    listOr(
      dossier.words.register.noneWithin7Days,
      thisWeek.map((action) => actionRow(dossier, builder, action)),
    ),
  ])

  const now = formatDateLong(today, language)
  return base
    ? { title: words.title(base.number), subtitle: words.subtitle(formatDateLong(base.date, language), now) }
    : { title: words.stateTitle, subtitle: now }
}

function newPieces(dossier: Dossier, builder: Rewrite): WorksheetBlock[] {
  const { base, pieces, offTopic = [] } = dossier
  const words = dossier.words.sheet.delta
  // Without a base every piece counts as new, except worksheets, which never do.
  const isNew = (piece: Piece) => piece.kind !== 'worksheet' && (!base || cameAfter(piece, base))

  // Empty titles and gists are dropped before joining, so no dash is left hanging. Building an
  // item also cites its piece.
  const items = pieces
    .filter(isNew)
    .map((piece): InlineRun[] => [
      { strong: piece.ref },
      ` ${[piece.title, gist(piece)].filter(Boolean).join(' — ')}`,
      { cite: builder.cite(piece) },
    ])
  const list = listOr(words.noNewPieces, items)
  // Off-topic pieces are mentioned only when nothing else is new, and they must pass the same
  // test. The inventory note needs at least one item and no base.
  if (items.length === 0) return [list, ...leftOut(dossier.words, offTopic.filter(isNew))]
  if (base) return [list]
  return [{ kind: 'p', inline: [words.inventoryNote] }, list]
}

/** Of the meeting's own day, only what came once its report had left is known to be news. */
function cameAfter(piece: Piece, { id, reference, date, diffusedAt }: Report): boolean {
  // The report may itself be a piece of the dossier, known by its id or by its file name, and it
  // is no news about itself.
  if (piece.id === id || piece.file === `${reference}.pdf`) return false
  // These are text comparisons, so both sides must be ISO dates. With a meeting on 2025-03-10 and
  // a report sent at 2025-03-10T18:00, a piece of 17:00 that day is out, one of 19:00 is in, and
  // one of the 11th is in by its day alone. If the sending time is unknown, the whole meeting day
  // is out.
  return piece.date.slice(0, 10) > date || (diffusedAt !== undefined && piece.date > diffusedAt)
}

function commitmentToRecord(dossier: Dossier, builder: Rewrite, pending: PendingCommitment): InlineRun[] {
  const { register } = dossier.words
  const { commitment, emailId } = pending
  // An e-mail may also give work to the coordinator's own people, who are not of the sender's company.
  const isOurs = dossier.firm.members.some((member) => member.name === commitment.owner)
  const company = isOurs ? undefined : dossier.emails.find((email) => email.id === emailId)?.company
  const target = action(dossier, commitment.actionRef)
  const line: InlineRun[] = [
    { em: commitment.owner },
    `${company === undefined ? '' : ` (${company})`} — ${commitment.description}`,
  ]
  // A commitment that points to no known action keeps its line, without the register's reference
  // and date.
  if (target) {
    const due = register.dueAfterRef(dateOrNull(dossier, target.deadline), delay(dossier, target))
    line.push(register.inRegisterLead, { ref: target.ref }, due)
  }
  line.push({ cite: citeCommitment(builder, pending) })
  return line
}

function registerMoves(dossier: Dossier, builder: Rewrite): WorksheetBlock[] {
  const { base } = dossier
  const words = dossier.words.sheet.delta
  // Without a base this block is always present, so the "no moves" text at the end can only appear
  // when there is a base.
  const blocks: WorksheetBlock[] = base ? [] : [{ kind: 'empty', text: words.noReference }]

  const moved = base
    ? dossier.register.flatMap((action): InlineRun[][] => {
        const move = moveSince(dossier, action, base.number)
        return move ? [[{ ref: action.ref }, ` ${move} — ${action.description}`]] : []
      })
    : []
  if (moved.length > 0) blocks.push({ kind: 'list', items: moved })

  // With a base, only deadlines that fell on its day or later count, as earlier ones were already
  // past at that meeting. For a base of 2025-03-10, a deadline of the 9th is left out and one of
  // the 10th is kept.
  const overdue = dossier.openActions.filter(
    (action) => action.urgency === 'late' && (!base || action.deadline! >= base.date),
  )
  if (overdue.length > 0) {
    blocks.push(
      { kind: 'p', inline: [{ strong: words.overdueHeading(overdue.length, base !== undefined) }] },
      { kind: 'list', items: overdue.map((action) => actionRow(dossier, builder, action)) },
    )
  }
  return blocks.length > 0 ? blocks : [{ kind: 'empty', text: words.noMoves }]
}

/** What happened to an action after a report, in a later meeting or between two. */
function moveSince(dossier: Dossier, action: ActionView, report: number): string | undefined {
  const { move } = dossier.words.sheet.delta
  // The default of 0 keeps an action that was never closed from passing the test below. Closing
  // wins over opening, and opening over postponing: after report 11, an action opened at 12 and
  // closed at 14 is only called closed.
  const { opened, closed = 0, postponed } = movesOf(action)
  if (closed > report) return move.closed
  if (opened > report) return move.opened
  // The postponed numbers and action.postponements must run in the same order, since the index
  // found in one is used in the other. With report 5 and postponements at 4, 6 and 7, the index is
  // 1, whose previous deadline is the one that stood at report 5.
  const first = postponed.findIndex((when) => when > report)
  if (first < 0) return undefined
  const before = action.postponements[first]!.previousDeadline
  const day = dateOrNull(dossier, action.deadline)
  if (day === null) return move.postponedTo(null)
  if (!before) return move.dated(day)
  // Only the net change is told: a deadline moved and then moved back gives no line. The
  // comparison on the next line is between ISO days as text, where later means greater.
  if (action.deadline === before) return undefined
  return action.deadline! > before ? move.postponedTo(day) : move.broughtForwardTo(day)
}
