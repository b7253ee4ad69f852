import { LANGUAGES } from '../chosenLanguage.ts'
import { wordingFor } from '../wording/wording.ts'
import type { InlineRun, Worksheet } from '../worksheetRecords.ts'

/** Every paragraph, item and cell of a worksheet, in reading order. */
export function runLists({ sections }: Pick<Worksheet, 'sections'>): InlineRun[][] {
  return sections
    .flatMap(({ blocks }) => blocks)
    .flatMap((block) => {
      if (block.kind === 'p') return [block.inline]
      if (block.kind === 'list') return block.items
      return block.kind === 'table' ? block.rows.flat() : []
    })
}

const MARKS = LANGUAGES.flatMap((language) => {
  const { unverifiedSource, contradictedSource } = wordingFor(language).worksheetRepair
  return [unverifiedSource, contradictedSource]
})

/** Whether a run warns that a source was not found, or says otherwise. */
export function isSourceMark(run: InlineRun): boolean {
  return typeof run === 'object' && 'em' in run && MARKS.includes(run.em)
}

/** Whether it can be said of a model's version that each of its citations was checked in its piece. */
export function isChecked(worksheet: Worksheet): boolean {
  return worksheet.citations.length > 0 && !worksheet.unchecked && !holdsMark(worksheet)
}

export function holdsMark(worksheet: Pick<Worksheet, 'sections'>): boolean {
  return runLists(worksheet).some((runs) => runs.some(isSourceMark))
}
