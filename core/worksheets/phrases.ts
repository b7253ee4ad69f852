// The words that every worksheet shares.

import type { FactFamily, JudgedFacts, WorksheetBlock } from '../worksheetRecords.ts'

export function capitalize(text: string): string {
  return text.charAt(0).toUpperCase() + text.slice(1)
}

/** Nothing found, not read yet and partly read are three answers: a worksheet claims no check that did not run. */
export function nothingFound(
  facts: JudgedFacts | undefined,
  needed: readonly FactFamily[],
  texts: { found: string; unread: string; partial: string },
): WorksheetBlock {
  const judged = needed.filter((family) => facts?.read?.includes(family)).length
  const text = judged === needed.length ? texts.found : judged === 0 ? texts.unread : texts.partial
  return { kind: 'empty', text }
}
