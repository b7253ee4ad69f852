/*
 * Flattens a worksheet to newline-joined text: worksheetText walks the sections, blockLines turns
 * each block into lines, and inlineText renders the runs inside them.
 */
import type { InlineRun, Worksheet, WorksheetBlock } from '../worksheetRecords.ts'

/** A worksheet as plain text, as it is filed in the dossier. */
export function worksheetText(worksheet: Worksheet): string {
  const lines = [worksheet.title]
  if (worksheet.subtitle) lines.push(worksheet.subtitle)
  for (const section of worksheet.sections) {
    // The empty string puts a blank line before each heading; a list or table without entries adds
    // no line.
    lines.push('', section.title.toUpperCase(), ...section.blocks.flatMap(blockLines))
  }
  return lines.join('\n')
}

export function inlineText(runs: readonly InlineRun[]): string {
  return runs
    .map((run) => {
      if (typeof run === 'string') return run
      if ('cite' in run) return `[${run.cite}]`
      if ('ref' in run) return run.ref
      return 'em' in run ? run.em : run.strong
    })
    .join('')
}

function blockLines(block: WorksheetBlock): string[] {
  switch (block.kind) {
    case 'p':
      return [inlineText(block.inline)]
    case 'list':
      return block.items.map((item) => `— ${inlineText(item)}`)
    case 'table':
      // Only row cells are written, so column names do not reach the text.
      return block.rows.map((row) => row.map(inlineText).join(' | '))
    case 'empty':
      return [block.text]
  }
}
