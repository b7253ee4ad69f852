import type { WorksheetContext } from '../worksheetRecords.ts'
import { passageOf } from './commitments.ts'
import { openDossier } from './dossier.ts'
import { scheduleSays } from './gaps.ts'
import { folderSays } from './passages.ts'

/**
 * Looks up, one at each step, the passages that worksheets quote whatever the question is. They are remembered, and on a
 * large site finding them is nearly all the time that a worksheet takes.
 */
export function* quoteAhead(ctx: WorksheetContext): Generator<unknown> {
  const dossier = openDossier(ctx)
  for (const pending of dossier.pending) yield passageOf(pending)
  for (const action of dossier.openActions) yield folderSays(dossier, action)
  for (const { commitment } of dossier.pending) {
    const target = dossier.actionByRef.get(commitment.actionRef ?? '')
    if (target) yield scheduleSays(dossier, target)
  }
}
