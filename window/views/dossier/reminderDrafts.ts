import { useState } from 'react'
import type { WorksheetProposal } from '../../../core/worksheetRecords.ts'

/** A letter as the user is writing it. */
export interface Draft {
  subject: string
  body: string
  open: boolean
}

// What the user has changed, by proposal. The rows come and go with what the centre shows; what was written in them stays.
const drafts = new Map<string, Partial<Draft>>()

/** Until the user changes it, a letter is what its worksheet says by now: that may be written anew under an open row. */
export function useDraft(proposal: WorksheetProposal): [Draft, (change: Partial<Draft>) => void] {
  const [changed, setChanged] = useState(() => drafts.get(proposal.id))
  const change = (part: Partial<Draft>): void => {
    const next = { ...changed, ...part }
    drafts.set(proposal.id, next)
    setChanged(next)
  }
  return [{ ...draftOf(proposal), ...changed }, change]
}

function draftOf(proposal: WorksheetProposal): Draft {
  if (proposal.kind !== 'reminder') return { subject: '', body: '', open: false }
  // Nobody has read yet what a model worded.
  const { subject, body, reworded = false } = proposal
  return { subject, body, open: reworded }
}

/** The site begins anew, and its worksheets get the same numbers again. */
export function forgetDrafts(): void {
  drafts.clear()
}
