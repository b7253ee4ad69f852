import { inlineText, worksheetText } from '../../../core/worksheets/worksheetAsText.ts'
import { normalize } from '../../../core/search/withoutAccents.ts'
import { refsIn } from '../../../core/search/findReferences.ts'
import { saysDone } from '../../../core/workbook/reading/doneWords.ts'
import type { Worksheet, WorksheetBlock, WorksheetContext } from '../../../core/worksheetRecords.ts'

// What a review may not take away of what is late. The first version stays where it does.

const NOTHING_LATE =
  /\b(?:aucune?|pas d)\b[^.]{0,40}\b(?:en retard|echue?s?)\b|\b(?:tout|toutes?|tous)\b[^.]{0,40}\ba jour\b|\b(?:nothing|no|none)\b[^.]{0,40}\b(?:late|overdue)\b|\b(?:all|everything)\b[^.]{0,40}\b(?:up to date|on time|on track)\b/

/**
 * Whether a worksheet chases fewer actions than its draft, leaves out a late one that the draft names, calls one done or
 * no longer late, or says above them that there is none.
 */
export function hidesLateActions(sheet: Worksheet, draft: Worksheet, { register }: WorksheetContext): boolean {
  const chased = chasedIn(sheet)
  if (chasedIn(draft).some((ref) => !chased.includes(ref))) return true

  const late = register.flatMap(({ urgency, ref }) => (urgency === 'late' ? ref : []))
  const named = late.length > 0 ? refsIn(worksheetText(draft), late) : []
  if (named.length === 0) return false
  const text = worksheetText(sheet)
  if (refsIn(text, named).length < named.length) return true
  const [lines, before] = [linesOf(sheet), linesOf(draft)]
  if (named.some((ref) => isCalledDone(ref, lines) && !isCalledDone(ref, before))) return true
  if (draft.workflow === 'prepare' && !named.every((ref) => isCalledLate(ref, lines))) return true
  const first = Math.min(...named.map((ref) => text.indexOf(ref)).filter((at) => at >= 0))
  return text
    .slice(0, first)
    .split(/[.!?\n]/)
    .some((sentence) => NOTHING_LATE.test(normalize(sentence)))
}

/** The actions that the letters of a worksheet are about. */
function chasedIn({ proposals }: Worksheet): string[] {
  return proposals.flatMap((proposal) => (proposal.kind === 'reminder' ? proposal.refs : []))
}

interface Line {
  text: string
  /** The heading, and what else announces it. */
  under: string
}

function linesOf({ sections }: Worksheet): Line[] {
  return sections.flatMap(({ title, blocks }) =>
    blocks.flatMap((block, at) => {
      const above = blocks[at - 1]
      const lead = above?.kind === 'p' && block.kind !== 'p' ? inlineText(above.inline) : ''
      const columns = block.kind === 'table' ? block.columns : []
      const under = [title, lead, ...columns].join(' ')
      return textsOf(block).map((text) => ({ text, under }))
    }),
  )
}

function textsOf(block: WorksheetBlock): string[] {
  if (block.kind === 'p') return inlineText(block.inline).split(/(?<=[.!?]) |\n/)
  if (block.kind === 'list') return block.items.map(inlineText)
  return block.kind === 'table' ? block.rows.map((row) => row.map(inlineText).join(' | ')) : [block.text]
}

const naming = (ref: string, lines: Line[]) => lines.filter(({ text }) => refsIn(text, [ref]).length > 0)

const LATE = /\b(?:retards?|echue?s?|depasse(?:e?s?|ment)|late|overdue|past due)\b/
/** "Plus aucun retard", but not "plus de 9 jours de retard". */
const NOT_LATE =
  /\b(?:plus|pas|aucun|sans|not|no|no longer|without) (?:en |de |d |aucun )?(?:retards?|echue?s?|late|overdue)\b/g

function isCalledLate(ref: string, lines: Line[]): boolean {
  const says = (text: string) => LATE.test(normalize(text).replace(NOT_LATE, ''))
  return naming(ref, lines).some((line) => says(line.text) || (says(line.under) && !endsDone(line)))
}

function isCalledDone(ref: string, lines: Line[]): boolean {
  const theirs = naming(ref, lines)
  return theirs.length > 0 && theirs.every(endsDone)
}

const LEADING_TO_IT = /^\W*(?:(?:sont|est|ont été|a été|is|are|has been|have been|tous|toutes?|all) )*/i

/** "A-001, A-002 : toutes levées" */
function endsDone({ text }: Line): boolean {
  const after = text
    .replace(/\[\d+\]/g, '')
    .split(/\b[A-Z]{1,3}-\d+/)
    .at(-1)!
  return saysDone(after.replace(LEADING_TO_IT, ''))
}
