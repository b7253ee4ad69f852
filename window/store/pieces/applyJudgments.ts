import { compareRevisions } from '../../../core/fileRevision.ts'
import type { FileJudgedEvent, JudgedPatch } from '../../../core/intakeRecords.ts'
import type { Commitment, Piece } from '../../../core/siteRecords.ts'
import { bridge } from '../bridge.ts'
import { modelQueue } from '../models/modelQueue.ts'
import { treatmentPossible } from '../models/modelStatus.ts'
import { lineThatSays } from '../register/takeWorkbooks.ts'
import { loadNumber } from '../site/loadNumber.ts'
import { offTopicOf } from '../siteContext.ts'
import { type DeskState, getState, set } from '../state.ts'
import { withFound } from '../register/mergePromises.ts'

// What a model finds out about a file after it came into the dossier: its kind, whether it concerns the site, and which
// actions it says are done.

/** Takes over verdicts on files of the open site, as far as the files are still what was judged. */
export function applyJudged(...verdicts: FileJudgedEvent[]): void {
  if (verdicts.length === 0) return
  set((state) => {
    const at = new Map(state.pieces.map((piece, index) => [piece.href, index]))
    const pieces = [...state.pieces]
    for (const { path, revision, patch } of verdicts) {
      const index = at.get(path)
      const piece = index === undefined ? undefined : pieces[index]
      if (index === undefined || !piece) continue
      if (piece.revision && compareRevisions(piece.revision, revision) !== 'same') continue
      const found = underRegisterRefs(state, path, patch.commitments)
      pieces[index] = judged(found.length > 0 ? withFound(state, piece, found) : piece, patch)
    }
    if (pieces.some((piece, index) => piece !== state.pieces[index])) state.pieces = pieces
  })
}

/**
 * Proposals on the rows of a workbook name the actions that these rows became: the register may hold another one under a
 * row's number. They are in the words that a model took for "done": the user has to agree with it.
 */
function underRegisterRefs(state: DeskState, path: string, commitments: Commitment[] = []): Commitment[] {
  if (!path.toLowerCase().endsWith('.xlsx')) return commitments
  return commitments.flatMap((commitment) => {
    const { action, statusCell } = lineThatSays(state, path, commitment) ?? {}
    return action ? { ...commitment, actionRef: action, description: statusCell ?? commitment.description } : []
  })
}

/** The same record when the verdict says nothing new. */
function judged(piece: Piece, { kind, aboutSite }: JudgedPatch): Piece {
  const changes: Partial<Piece> = {}
  if (kind && kind !== piece.kind) changes.kind = kind
  if (aboutSite !== undefined && aboutSite !== piece.aboutSite) changes.aboutSite = aboutSite
  return Object.keys(changes).length > 0 ? { ...piece, ...changes } : piece
}

/** Has the kinds asked for that no model could tell so far, once one can: the model that looks for commitments. */
export function retryPendingKinds(): void {
  const state = getState()
  const { kindPending, settings, pieces } = state
  if (kindPending.length === 0 || !bridge().native || !treatmentPossible(settings, 'commitment_extraction')) return
  const pending = new Set(kindPending)
  const offTopic = offTopicOf(state)
  const asked = pieces.filter((piece) => pending.has(piece.id) && piece.href && !offTopic.has(piece))
  for (const { id, date, revision } of asked) {
    const name = `kind|${loadNumber}|${id}|${revision}`
    modelQueue.add(() => askKind(id), { name, treatment: 'commitment_extraction', date })
  }
}

async function askKind(id: string): Promise<'pending' | void> {
  const asked = loadNumber
  const { site, pieces, kindPending } = getState()
  const piece = pieces.find((entry) => entry.id === id)
  if (!piece?.href || !kindPending.includes(id)) return
  const kind = await bridge().judgeKind(site.id, piece.href, piece.text)
  if (loadNumber !== asked) return
  if (kind === 'pending') return kind
  set((state) => {
    const current = state.pieces.find((entry) => entry.id === id)
    if (current?.text !== piece.text || !state.kindPending.includes(id)) return
    state.kindPending = state.kindPending.filter((entry) => entry !== id)
    if (kind) state.pieces = state.pieces.map((entry) => (entry === current ? { ...entry, kind } : entry))
  })
}
