import { worksheetText } from '../../../core/worksheets/worksheetAsText.ts'
import { normalize } from '../../../core/search/search.ts'
import { refsIn } from '../../../core/search/findReferences.ts'
import type { Worksheet, WorksheetContext } from '../../../core/worksheetRecords.ts'

const NOTHING_LATE =
  /\b(?:aucune?|pas d)\b[^.]{0,40}\b(?:en retard|echue?s?)\b|\b(?:tout|toutes?|tous)\b[^.]{0,40}\ba jour\b|\b(?:nothing|no|none)\b[^.]{0,40}\b(?:late|overdue)\b|\b(?:all|everything)\b[^.]{0,40}\b(?:up to date|on time|on track)\b/

/** Whether a worksheet leaves out a late action that its draft names, or says above them that there is none. */
export function hidesLateActions(sheet: Worksheet, draft: Worksheet, { register }: WorksheetContext): boolean {
  const late = register.flatMap(({ urgency, ref }) => (urgency === 'late' ? ref : []))
  const named = late.length > 0 ? refsIn(worksheetText(draft), late) : []
  if (named.length === 0) return false
  const text = worksheetText(sheet)
  if (refsIn(text, named).length < named.length) return true
  const first = Math.min(...named.map((ref) => text.indexOf(ref)).filter((at) => at >= 0))
  return text
    .slice(0, first)
    .split(/[.!?\n]/)
    .some((sentence) => NOTHING_LATE.test(normalize(sentence)))
}
