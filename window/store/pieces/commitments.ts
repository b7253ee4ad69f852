import { isOwnWriting, ownText } from '../../../core/search/ownWords.ts'
import type { Commitment, Piece } from '../../../core/records.ts'
import { isPromise } from '../../../core/register/promises.ts'
import { TRADES } from '../../../core/register/trades.ts'
import { bridge } from '../bridge.ts'
import { journal } from '../journal.ts'
import { documentLanguage, t } from '../language.ts'
import { treatmentPossible } from '../models/status.ts'
import { carrierOf } from '../models/wording.ts'
import { stakeholderFor, takeUpActions } from '../register/stakeholders.ts'
import { generation } from '../site/generation.ts'
import { type DeskState, getState, registerOf, set } from '../state.ts'

// What a piece commits the site's companies to, as a model finds it.

const MIN_TEXT = 40

/** Whether a model should be asked for a piece's commitments. A piece without any was asked for already. */
export function wantsCommitments({ settings }: Pick<DeskState, 'settings'>, piece: Piece): boolean {
  if (!bridge().native || !treatmentPossible(settings, 'commitment_extraction')) return false
  if (isOwnWriting(piece)) return false
  return !piece.inProgress && !piece.commitments && piece.text.trim().length >= MIN_TEXT
}

/** Asks for a piece's commitments. `isNew` tells whether its companies may still be unknown to the site. */
export async function readCommitments({ id }: Pick<Piece, 'id'>, isNew = true): Promise<void> {
  const state = getState()
  const piece = state.pieces.find((entry) => entry.id === id)
  if (!piece || !wantsCommitments(state, piece)) return
  const asked = generation
  const { ref, kind, title, date, text, author } = piece
  let found: Commitment[]
  try {
    found = await bridge().extractCommitments(state.site.id, {
      language: documentLanguage(state.settings),
      today: state.today,
      piece: { ref, kind, title, date, text: ownText(piece), ...(author && { author }) },
      register: registerOf(state),
      stakeholders: state.stakeholders.map(({ company, contact, tradeCode }) => ({ company, contact, tradeCode })),
      trades: [...TRADES],
    })
  } catch {
    // The piece stays as it is, and is asked for again when its folder is read.
    return
  }
  const now = getState()
  if (generation !== asked || now.pieces.find((entry) => entry.id === id)?.text !== text) return
  // Without the treatment the answer is empty as well, which does not mean that there are none.
  if (found.length === 0 && !treatmentPossible(now.settings, 'commitment_extraction')) return
  addCommitments(id, found, isNew)
}

/** Keeps what was found in a piece, beside what it holds by now. */
export function addCommitments(pieceId: string, found: Commitment[], isNew = true): void {
  set((state) => {
    const piece = state.pieces.find(({ id, siteId }) => id === pieceId && siteId === state.site.id)
    if (!piece) return
    const held = holding(state, piece, found)
    const added = held.commitments.slice(piece.commitments?.length).filter(isPromise)
    const after: Piece = {
      ...held,
      ...(added.length > 0 && {
        refs: [...new Set([...piece.refs, ...added.flatMap(({ actionRef }) => actionRef ?? [])])],
        meta: `${piece.meta} · ${commitmentCount(added)}`,
      }),
    }
    state.pieces = state.pieces.map((entry) => (entry === piece ? after : entry))
    if (added.length === 0) return

    if (isNew) {
      for (const { owner, tradeCode } of added) stakeholderFor(state, owner, tradeCode || 'TCE')
      takeUpActions(state)
    }
    const route = carrierOf(state.settings, 'commitment_extraction')?.route
    journal(state, {
      kind: 'dossier',
      title: t('store.journal.commitmentsDetected', { ref: piece.ref, count: added.length }),
      link: { type: 'piece', id: piece.id },
      detail: added
        .map(({ owner, description }) => `${owner} : ${description}`)
        .join(' · ')
        .slice(0, 200),
      tools: [route ? `${route.profile.id}:${route.requestedModel}` : t('store.tool.model')],
    })
  })
}

/**
 * A piece with what was found in it, beside what it holds. Earlier versions marked a piece whole once it was dealt with:
 * that spoke of what was known then. Part of a write.
 */
export function holding(
  state: DeskState,
  piece: Piece,
  found: readonly Commitment[],
): Piece & { commitments: Commitment[] } {
  const held = piece.commitments ?? []
  const known = new Set(held.map(commitmentKey))
  const added = found.filter((commitment) => !known.has(commitmentKey(commitment)))
  if (added.length === 0) return { ...piece, commitments: held }
  const answered = piece.commitmentsProcessed || state.commitmentsProcessed.includes(piece.id)
  state.commitmentsProcessed = state.commitmentsProcessed.filter((id) => id !== piece.id)
  const before = answered ? held.map((entry) => ({ ...entry, processed: true })) : held
  return { ...piece, commitments: [...before, ...added], commitmentsProcessed: false }
}

/** Two commitments with the same key are the same one. A firm that names another day has promised something else. */
export function commitmentKey({ disposition, actionRef = '', description, deadline }: Commitment): string {
  const day = disposition === 'postpone-deadline' && deadline ? `|${deadline}` : ''
  return `${disposition ?? ''}|${actionRef}|${description}${day}`
}

/** As it stands among a piece's particulars; nothing for none. */
export function commitmentCount({ length }: readonly Commitment[]): string {
  return length > 0 ? `${length} engagement${length > 1 ? 's' : ''}` : ''
}
