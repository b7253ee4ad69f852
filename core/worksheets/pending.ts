import type { Commitment, Piece } from '../records.ts'
import { OFF_TOPIC } from '../search/search.ts'
import type { WorksheetContext } from '../worksheetRecords.ts'

export interface PendingCommitment {
  piece: Piece
  commitment: Commitment
  /** The mailbox e-mail that it came from. */
  emailId?: string
}

/** The commitments that still wait for the register, in the order of the dossier. */
export function pendingCommitments(ctx: WorksheetContext): PendingCommitment[] {
  const mailbox = new Map(ctx.emails.map((email) => [email.id, email]))
  return ctx.pieces.flatMap((piece): PendingCommitment[] => {
    if (!piece.commitments?.length || (piece.aboutSite ?? 1) < OFF_TOPIC) return []
    const email = piece.kind === 'email' ? mailbox.get(piece.id) : undefined
    if (email) {
      if (email.status !== 'to-sort') return []
      return email.commitments.map((commitment) => ({ piece, commitment, emailId: email.id }))
    }
    if (piece.commitmentsProcessed || ctx.processed.has(piece.id)) return []
    return piece.commitments.filter((commitment) => !commitment.processed).map((commitment) => ({ piece, commitment }))
  })
}
