/*
 * Sets two issued reports side by side and returns the worksheet's title and subtitle. It first
 * settles on a pair, earlier number first when the question names them, and every section then
 * relies on that order. The register rows and the unchanged actions are worked out from the report
 * numbers in movesOf, while summaries, decisions and defects come from the reports themselves.
 * Without a pair, a single section says that two reports are needed.
 */
import { formatDateLong, proseDate } from '../dates.ts'
import { placeOf } from '../reports/defectPlace.ts'
import type { ActionView, Report } from '../siteRecords.ts'
import { movesOf } from '../register/register.ts'
import type { InlineRun, WorksheetHeader } from '../worksheetRecords.ts'
import { citeReport } from './decisionsWithoutAction.ts'
import { issuedReportsAfter } from './issuedReports.ts'
import type { Dossier } from './indexDossier.ts'
import { gist } from './quotedPassages.ts'
import { actionRow } from './actionInWorksheet.ts'
import { joinedRefs, listOr, type Rewrite } from './worksheetBuilder.ts'

/** Two issued reports side by side: those that the question names, else the last two site meetings. */
export function compare(dossier: Dossier, builder: Rewrite, question: string): WorksheetHeader {
  const words = dossier.words.sheet.compare
  const pair = reportsToCompare(dossier, question)
  if (!pair) {
    builder.section(words.section, [{ kind: 'empty', text: words.needTwo }])
    return { title: words.titleNoPair }
  }

  const [first, second] = pair
  for (const report of pair) {
    // Reports and their pieces share ids. A report without a piece in the dossier is still
    // compared, only not cited here.
    const piece = dossier.pieceById.get(report.id)
    if (piece) builder.cite(piece, gist(piece))
  }

  builder.section(
    words.registerHeading(
      first.number,
      proseDate(first.date, dossier.language),
      second.number,
      proseDate(second.date, dossier.language),
    ),
    [
      {
        kind: 'table',
        columns: ['', words.reportColumn(first.number), words.reportColumn(second.number)],
        rows: registerRows(dossier, pair),
      },
    ],
  )

  // Open at the first report and still open today. A postponement in between doesn't take an
  // action off this list.
  const unchanged = dossier.register.filter((action) => action.status === 'open' && isOpenAt(action, first.number))
  builder.section(words.unchanged, [
    listOr(
      words.nothingSpans,
      unchanged.map((action) => actionRow(dossier, builder, action, false)),
    ),
  ])

  builder.section(
    words.summaries,
    pair.map((report) => ({
      kind: 'p',
      inline: [
        { strong: `${report.reference} — ` },
        report.summary,
        ...citeReport(dossier, builder, report, report.summary),
      ],
    })),
  )

  // Only the second report's decisions are cited, since decisionsOf adds no citation unless it is
  // given a function for it.
  builder.section(words.decisions, [
    {
      kind: 'list',
      items: [
        ...decisionsOf(first, words.noDecisionsSummaryOnly),
        ...decisionsOf(second, words.noDecisions, (description) => citeReport(dossier, builder, second, description)),
      ],
    },
  ])

  builder.section(words.defectsAtLast, [
    listOr(
      words.noDefects,
      second.defects.map(({ status, description, location, tradeCode }) => [
        words.defectLine(status === 'cleared', description, placeOf({ location }), tradeCode),
      ]),
    ),
  ])

  return {
    title: words.title(first.reference, second.reference),
    subtitle: pair.map((report) => formatDateLong(report.date, dossier.language)).join(' → '),
  }
}

function reportsToCompare(dossier: Dossier, question: string): [Report, Report] | undefined {
  const issued = issuedReportsAfter(dossier)
  // Takes the first two standalone numbers of one to three digits, so a year such as 2025 is
  // passed over. "Compare 12 and 9" gives 12 and 9, which the lines below put in order as 9, then
  // 12.
  const [a, b] = (question.match(/\b\d{1,3}\b/g) ?? []).map(Number)
  if (a !== undefined && b !== undefined) {
    const first = issued.find((report) => report.number === Math.min(a, b))
    const second = issued.find((report) => report.number === Math.max(a, b))
    // If either number isn't an issued report, the named pair is dropped as a whole and the last
    // two site meetings are used.
    if (first && second) return [first, second]
  }
  // Taking the last two relies on issued reports being listed from oldest to newest. With fewer
  // than two meetings the second is undefined, and so is the result.
  const [first, second] = issued.filter((report) => report.type === 'site-meeting').slice(-2)
  return first && second && [first, second]
}

function registerRows(dossier: Dossier, pair: [Report, Report]): InlineRun[][][] {
  const { rows } = dossier.words.sheet.compare
  const row = (label: string, cell: (report: Report) => InlineRun[]) => [[label], ...pair.map(cell)]
  // Takes a test on an action and a report number, and returns the function that fills one cell,
  // with a dash when no action passes.
  const refsWhere = (touches: (action: ActionView, report: number) => boolean) => (report: Report) => {
    const refs = dossier.register.filter((action) => touches(action, report.number)).map((action) => action.ref)
    return refs.length > 0 ? joinedRefs(refs) : ['—']
  }
  const numbers = issuedReportsAfter(dossier).map(({ number }) => number)
  // What was closed or postponed between two meetings stands under the second, whatever its number.
  const isUnder = (report: number, moved = 0) => moved > 0 && numbers.find((number) => number >= moved) === report
  return [
    row(
      rows.openedAtMeeting,
      refsWhere((action, report) => movesOf(action).opened === report),
    ),
    row(
      rows.closed,
      refsWhere((action, report) => isUnder(report, movesOf(action).closed)),
    ),
    row(
      rows.postponed,
      refsWhere((action, report) => movesOf(action).postponed.some((moved) => isUnder(report, moved))),
    ),
    row(rows.openAtDate, (report) => [
      String(dossier.register.filter((action) => isOpenAt(action, report.number)).length),
    ]),
    row(rows.recipients, (report) => [String(report.diffusionCount ?? '—')]),
  ]
}

function isOpenAt(action: ActionView, report: number): boolean {
  // An action that was never closed counts as closed at infinity, so it stays open at every report
  // from its opening on. One opened at 3 and closed at 7 is open at 6 but no longer at 7.
  const { opened, closed = Infinity } = movesOf(action)
  return opened <= report && closed > report
}

function decisionsOf(
  report: Report,
  none: string,
  cite: (description: string) => InlineRun[] = () => [],
): InlineRun[][] {
  const reference = { em: report.reference }
  // A report without decisions still gets one line, so that both reports appear in the list.
  if (report.decisions.length === 0) return [[reference, none]]
  return report.decisions.map(({ description }) => [reference, ` — ${description}`, ...cite(description)])
}
