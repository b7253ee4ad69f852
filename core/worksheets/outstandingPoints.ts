import { formatDateLong } from '../dates.ts'
import type { ActionView } from '../siteRecords.ts'
import { compareByDeadline, reportThatSays } from '../register/register.ts'
import { delaysOf } from '../register/postponedActions.ts'
import { isDueWithinAWeek } from '../register/lateOrDueSoon.ts'
import type { InlineRun, JudgedFacts, WorksheetHeader, WorksheetHints } from '../worksheetRecords.ts'
import { commitmentProposals } from './commitmentProposalsInWorksheet.ts'
import type { Dossier } from './indexDossier.ts'
import { actionsToRemind } from './dueReminders.ts'
import { remindersFor } from './reminderLetter.ts'
import { contractWithPenalties, folderSays } from './quotedPassages.ts'
import { delay, dueDate } from './actionInWorksheet.ts'
import type { Rewrite } from './worksheetBuilder.ts'

/** The points that drag in the register, with what the dossier says of each. */
export function outstanding(
  dossier: Dossier,
  builder: Rewrite,
  _question: string,
  hints?: WorksheetHints,
): WorksheetHeader {
  const words = dossier.words.sheet.outstanding
  builder.read(dossier.pieces)

  const points = dossier.openActions
    .filter(isOutstanding)
    .sort((a, b) => delaysOf(b).length - delaysOf(a).length || compareByDeadline(a, b))
  builder.section(words.heading(points.length), [
    points.length > 0
      ? {
          kind: 'table',
          columns: words.columns,
          rows: points.map((action) => pointRow(dossier, builder, action, hints?.facts)),
        }
      : { kind: 'empty', text: words.nothing },
  ])

  commitmentProposals(dossier, builder)
  remindersFor(dossier, builder, actionsToRemind(dossier), hints?.facts)

  const chains = points.filter((action) => delaysOf(action).length >= 2)
  if (chains.length > 0) {
    builder.section(words.chains, [
      {
        kind: 'list',
        items: chains.map((action) => [
          { ref: action.ref },
          ` — ${chainOf(dossier, action)} → ${dueDate(dossier, action.deadline)}`,
        ]),
      },
    ])
  }
  return { title: words.title, subtitle: words.subtitle(formatDateLong(dossier.today, dossier.language)) }
}

function isOutstanding(action: ActionView): boolean {
  // Two meetings came back to an action and gave it no day.
  const meetings = action.postponements.filter(({ afterReport }) => !afterReport)
  const isAdrift = action.daysRemaining === null && meetings.length >= 2
  return isAdrift || delaysOf(action).length > 0 || isDueWithinAWeek(action)
}

function pointRow(dossier: Dossier, builder: Rewrite, action: ActionView, facts?: JudgedFacts): InlineRun[][] {
  const times = delaysOf(action).length
  const due = dueDate(dossier, action.deadline)
  return [
    [{ ref: action.ref }],
    [action.description],
    [`${action.owner} (${action.tradeCode})`],
    [action.deadline ? `${due} — ${delay(dossier, action)}` : due],
    [times > 0 ? `×${times}` : '—'],
    whatTheDossierSays(dossier, builder, action, facts),
  ]
}

function whatTheDossierSays(dossier: Dossier, builder: Rewrite, action: ActionView, facts?: JudgedFacts): InlineRun[] {
  const { words } = dossier
  const quote = folderSays(dossier, action)
  const cell: InlineRun[] = quote
    ? [words.quote(quote.sentence), { cite: builder.cite(quote.piece, quote.sentence) }]
    : ['—']
  const contract = delaysOf(action).length >= 2 && contractWithPenalties(dossier, action, facts)
  if (contract) {
    cell.push(words.sheet.outstanding.contractualPenalties, { cite: builder.cite(contract.piece, contract.sentence) })
  }
  return cell
}

/** The deadlines that an action went through, with the reports that moved them. */
export function chainOf(dossier: Dossier, action: ActionView): string {
  const { chainStep } = dossier.words.sheet.outstanding
  return delaysOf(action)
    .map(({ previousDeadline, report, afterReport, reason }) =>
      chainStep(dueDate(dossier, previousDeadline), reportThatSays(report, afterReport), reason),
    )
    .join(' → ')
}
