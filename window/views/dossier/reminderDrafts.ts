import { useState } from 'react'
import type { WorksheetProposal } from '../../../core/worksheetRecords.ts'

/** A letter as the user is writing it. */
export interface Draft {
  subject: string
  body: string
  open: boolean
}

// By proposal. The rows come and go with what the centre shows; what was written in them stays.
const drafts = new Map<string, Draft>()

export function useDraft(proposal: WorksheetProposal): [Draft, (change: Partial<Draft>) => void] {
  const [draft, setDraft] = useState<Draft>(() => drafts.get(proposal.id) ?? draftOf(proposal))
  const change = (part: Partial<Draft>): void => {
    const next = { ...draft, ...part }
    drafts.set(proposal.id, next)
    setDraft(next)
  }
  return [draft, change]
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
