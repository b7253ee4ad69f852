import { isOwnWriting, ownText } from '../../../core/search/ownWords.ts'
import type { Commitment, Piece } from '../../../core/records.ts'
import { TRADES } from '../../../core/register/trades.ts'
import { bridge } from '../bridge.ts'
import { journal } from '../journal.ts'
import { documentLanguage, t } from '../language.ts'
import { treatmentPossible } from '../models/status.ts'
import { carrierOf } from '../models/wording.ts'
import { stakeholderFor } from '../register/stakeholders.ts'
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
    const held = piece.commitments ?? []
    const added = newCommitments(held, found)
    const handled = added.length > 0 && (piece.commitmentsProcessed || state.commitmentsProcessed.includes(pieceId))
    const commitments = [...(handled ? held.map((entry) => ({ ...entry, processed: true })) : held), ...added]
    const refs = added.flatMap(({ actionRef }) => actionRef ?? [])
    const after: Piece = {
      ...piece,
      commitments,
      ...(added.length > 0 && {
        commitmentsProcessed: false,
        refs: [...new Set([...piece.refs, ...refs])],
        meta: `${piece.meta} · ${commitmentCount(added)}`,
      }),
    }
    state.pieces = state.pieces.map((entry) => (entry === piece ? after : entry))
    if (added.length === 0) return
    // What the user has dealt with was found before: the piece waits again for these.
    if (handled) state.commitmentsProcessed = state.commitmentsProcessed.filter((id) => id !== pieceId)

    if (isNew) for (const { owner, tradeCode } of added) stakeholderFor(state, owner, tradeCode || 'TCE')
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

export function newCommitments(held: readonly Commitment[], found: readonly Commitment[]): Commitment[] {
  const known = new Set(held.map(commitmentKey))
  return found.filter((commitment) => !known.has(commitmentKey(commitment)))
}

/** Two commitments with the same key are the same one. */
export function commitmentKey({ disposition, actionRef = '', description }: Commitment): string {
  return `${disposition ?? ''}|${actionRef}|${description}`
}

/** As it stands among a piece's particulars; nothing for none. */
export function commitmentCount({ length }: readonly Commitment[]): string {
  return length > 0 ? `${length} engagement${length > 1 ? 's' : ''}` : ''
}
