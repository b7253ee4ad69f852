import { sortFeed } from '../feedOrder.ts'
import type { ActionView, Piece, Report } from '../siteRecords.ts'
import { sortOpen } from '../register/register.ts'
import { type Wording, wordingFor } from '../wording/wording.ts'
import type { WorksheetContext } from '../worksheetRecords.ts'
import { type PendingCommitment, pendingCommitments } from '../register/pendingCommitments.ts'
import { lastMeetingReport } from './issuedReports.ts'

/** A site as the builders read it: what depends on its size is looked up once for the whole worksheet. */
export interface Dossier extends WorksheetContext {
  words: Wording
  /** The last issued report of a site meeting, which changes are counted from. */
  base?: Report
  /** The most overdue first, the undated last. */
  openActions: ActionView[]
  actionByRef: ReadonlyMap<string, ActionView>
  pieceById: ReadonlyMap<string, Piece>
  /** The pieces that name an action, newest first. */
  piecesByRef: ReadonlyMap<string, Piece[]>
  contracts: Piece[]
  pending: PendingCommitment[]
}

export function openDossier(ctx: WorksheetContext): Dossier {
  return {
    ...ctx,
    words: wordingFor(ctx.language),
    base: lastMeetingReport(ctx),
    openActions: sortOpen(ctx.register),
    actionByRef: firstByKey(ctx.register, (action) => action.ref),
    ...indexOf(ctx.pieces),
    pending: pendingCommitments(ctx),
  }
}

type PieceIndex = Pick<Dossier, 'pieceById' | 'piecesByRef' | 'contracts'>

const indexes = new WeakMap<readonly Piece[], PieceIndex>()

/** That of a frozen list, as the window's are, is made once. */
function indexOf(pieces: readonly Piece[]): PieceIndex {
  const index = indexes.get(pieces) ?? {
    pieceById: firstByKey(pieces, (piece) => piece.id),
    piecesByRef: piecesByRef(pieces),
    contracts: pieces.filter((piece) => piece.kind === 'contract'),
  }
  if (Object.isFrozen(pieces)) indexes.set(pieces, index)
  return index
}

/** Where two items share a key, the first one answers to it. */
function firstByKey<T>(items: readonly T[], keyOf: (item: T) => string): Map<string, T> {
  return new Map(items.toReversed().map((item) => [keyOf(item), item]))
}

function piecesByRef(pieces: readonly Piece[]): Map<string, Piece[]> {
  const byRef = new Map<string, Piece[]>()
  for (const piece of sortFeed(pieces)) {
    for (const ref of new Set(piece.refs)) {
      const named = byRef.get(ref)
      if (named) named.push(piece)
      else byRef.set(ref, [piece])
    }
  }
  return byRef
}

export function action(dossier: Dossier, ref: string | undefined): ActionView | undefined {
  return ref === undefined ? undefined : dossier.actionByRef.get(ref)
}

export function piecesNaming(dossier: Dossier, ref: string): readonly Piece[] {
  return dossier.piecesByRef.get(ref) ?? []
}
