import { peopleOf } from '../../../core/register/sitePeople.ts'
import { splitTrades } from '../../../core/register/tradeWords.ts'
import { refsIn } from '../../../core/search/findReferences.ts'
import { terms } from '../../../core/search/search.ts'
import { normalize } from '../../../core/search/withoutAccents.ts'
import { placeIn } from '../../../core/register/actionPlace.ts'
import type { WorkflowId, Worksheet, WorksheetContext } from '../../../core/worksheetRecords.ts'
import { subjectOf } from '../../../core/worksheets/questionKeywords.ts'

const ABOUT_LATE: readonly WorkflowId[] = ['outstanding', 'reminders', 'prepare']

/** "Combien de réserves sont ouvertes ?", but not "Quels points et réserves traînent ?" or "Des réserves en retard ?" */
const OPEN_DEFECTS =
  /^(?!.*\b(?:actions|points|taches|tasks|retards?|late|overdue|past due)\b).*\b(?:reserve|defaut|malfacon|defect|snag)s?\b/

/**
 * "Qu’est-ce qui est en retard ?" asks for all that is, "Qu’est-ce qui est en retard en plomberie ?" for a part. Of "Quel
 * est le mail du gardien ?" and "Quand est la prochaine réunion ?" only a judge can tell that they ask for neither:
 * `judged` is the worksheet that it chose.
 */
export function asksForAllLate(draft: Worksheet, ctx: WorksheetContext, judged = draft.workflow): boolean {
  const { question, workflow } = draft
  if (!ABOUT_LATE.includes(workflow) || namesNumber(question, ctx)) return false
  if (workflow === 'outstanding' && OPEN_DEFECTS.test(normalize(question))) return false
  const subject = subjectOf(question)
  const left = terms(subject)
  return (
    (left.length === 0 && workflow !== 'prepare') ||
    (ABOUT_LATE.includes(judged) && !namesTrade(subject) && !isKnown(left, ctx))
  )
}

/** "A-104", "cage C", "lot 5", "R+3", "T4" */
function namesNumber(question: string, { register }: WorksheetContext): boolean {
  const refs = register.map(({ ref }) => ref)
  return (
    refsIn(question, refs).length > 0 ||
    placeIn(question) !== '' ||
    /\b(?:lots? ?(?:n° ?)?|r ?\+ ?|[a-hj-lt])\d/i.test(question)
  )
}

function namesTrade(subject: string): boolean {
  return splitTrades(normalize(subject)).trades.length > 0
}

/** Whether any of these words stands in an action or in a name. */
function isKnown(wanted: readonly string[], ctx: WorksheetContext): boolean {
  const texts = [
    ...ctx.register.flatMap(({ description, owner }) => [description, owner]),
    ...peopleOf(ctx).flatMap(({ company, contact }) => [company, contact]),
  ]
  const known = new Set(texts.flatMap(terms))
  return wanted.some((term) => known.has(term))
}
