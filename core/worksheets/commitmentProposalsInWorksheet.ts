/*
 * Turns pending commitments into proposed register changes: a postponement, a closing or a new
 * action. One function decides the content without touching the builder, and two callers add the
 * citation and store the result.
 */
import type { ProposalContent, WorksheetProposal } from '../worksheetRecords.ts'
import { saysWords } from '../search/withoutAccents.ts'
import { action, type Dossier } from './indexDossier.ts'
import { ownerMeant } from '../register/whoIsMeant.ts'
import type { PendingCommitment } from '../register/pendingCommitments.ts'
import type { Rewrite } from './worksheetBuilder.ts'
import { sourceOf, writerOf, citeCommitment } from './citeCommitments.ts'

/** Proposes what the pending commitments ask of the register. */
export function commitmentProposals(dossier: Dossier, builder: Rewrite): WorksheetProposal[] {
  return dossier.pending.flatMap((pending) => {
    // The passage is cited even when no proposal follows, whereas proposalsOn cites only once it
    // has one to make.
    const cites = [citeCommitment(builder, pending)]
    const proposal = proposalFor(dossier, pending)
    return proposal ? [builder.prop({ ...proposal, cites })] : []
  })
}

/** Proposes, and cites, only what they ask of these actions. */
export function proposalsOn(dossier: Dossier, builder: Rewrite, refs: readonly string[]): void {
  for (const pending of dossier.pending) {
    const proposal = proposalFor(dossier, pending)
    // A new action has no reference yet, so it can't concern the actions asked about and is
    // skipped.
    if (!proposal || !('ref' in proposal) || !refs.includes(proposal.ref)) continue
    builder.prop({ ...proposal, cites: [citeCommitment(builder, pending)] })
  }
}

function proposalFor(dossier: Dossier, { piece, commitment, emailId }: PendingCommitment): ProposalContent | undefined {
  const { description, owner, deadline } = commitment
  const target = action(dossier, commitment.actionRef)
  switch (commitment.disposition) {
    case 'postpone-deadline': {
      // A postponement needs both a known action and a date to move it to.
      if (!target || !deadline) return undefined
      const reason = dossier.words.commitments.postponeReason(sourceOf(piece), writerOf(piece))
      return { kind: 'postpone', ref: target.ref, newDeadline: deadline, reason }
    }
    case 'close-action': {
      if (!target) return undefined
      // A list may say "Fait", and not of what. A firm may mean the number that the action has in another list.
      const isNamed = saysWords(description, target.description)
      // "Fait" about "Peindre le hall" becomes "Peindre le hall — Fait", followed by the writer in
      // brackets.
      const done = isNamed ? description : `${target.description} — ${description}`
      return { kind: 'close', ref: target.ref, reason: `${done} (${writerOf(piece)})` }
    }
    case 'new-action':
      // A missing or empty deadline becomes today, and emailId is added as a key only when there
      // is one.
      return {
        kind: 'create',
        description,
        ...ownerMeant(dossier, { name: owner, tradeCode: commitment.tradeCode }),
        deadline: deadline || dossier.today,
        ...(emailId && { emailId }),
      }
  }
}
