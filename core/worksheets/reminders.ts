import { formatDateLong } from '../dates.ts'
import { delaysOf, isDueWithinAWeek } from '../register/register.ts'
import type {
  InlineRun,
  JudgedFacts,
  WorksheetBlock,
  WorksheetHeader,
  WorksheetHints,
  WorksheetProposal,
} from '../worksheetRecords.ts'
import { commitmentProposals, receivedCommitments } from './commitments.ts'
import { action } from './dossier.ts'
import type { Dossier } from './dossier.ts'
import { isOurs } from '../register/people.ts'
import { actionsToRemind, remindersFor } from './reminderLetters.ts'
import { contractWithPenalties } from './passages.ts'
import { actionRow } from './phrases.ts'
import { joinedRefs } from './rewrite.ts'
import type { Rewrite } from './rewrite.ts'

/** The reminders to send this week. */
export function reminders(
  dossier: Dossier,
  builder: Rewrite,
  _question: string,
  hints?: WorksheetHints,
): WorksheetHeader {
  const words = dossier.words.sheet.reminders
  builder.read(dossier.pieces)

  const letters = remindersFor(dossier, builder, actionsToRemind(dossier), hints?.facts)
  builder.section(words.heading(letters.length), letterBlocks(dossier, letters, hints?.facts))
  builder.section(words.noReminderCommitted, receivedCommitments(dossier, builder))
  commitmentProposals(dossier, builder)

  const own = dossier.openActions.filter((open) => isDueWithinAWeek(open) && isOurs(dossier.firm, open))
  if (own.length > 0) {
    builder.section(words.ownDeadlines, [
      { kind: 'list', items: own.map((action) => actionRow(dossier, builder, action, false)) },
    ])
  }
  return { title: words.title, subtitle: formatDateLong(dossier.today, dossier.language) }
}

function letterBlocks(dossier: Dossier, letters: readonly WorksheetProposal[], facts?: JudgedFacts): WorksheetBlock[] {
  const words = dossier.words.sheet.reminders
  if (letters.length === 0) return [{ kind: 'empty', text: words.none }]
  return [
    { kind: 'table', columns: words.columns, rows: letters.map((letter) => letterRow(dossier, letter, facts)) },
    { kind: 'p', inline: [words.draftsNote] },
  ]
}

function letterRow(dossier: Dossier, letter: WorksheetProposal, facts?: JudgedFacts): InlineRun[][] {
  if (letter.kind !== 'reminder') return []
  const { tone } = dossier.words.sheet.reminders
  const moved = letter.refs.map((ref) => action(dossier, ref)!).filter((chased) => delaysOf(chased).length > 0)
  const postponedTwice = moved.some((chased) => delaysOf(chased).length >= 2)
  const firm = moved.some((late) => contractWithPenalties(dossier, late, facts)) ? tone.firm : tone.firmWithoutPenalties
  return [
    [letter.company],
    [[letter.toName, letter.to].filter(Boolean).join(' · ')],
    joinedRefs(letter.refs),
    [postponedTwice ? firm : tone.courteous],
  ]
}
