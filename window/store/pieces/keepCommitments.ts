import type { CommitmentsInput } from '../../../bridge/bridgeRecords.ts'
import type { ActionView, Commitment, Piece } from '../../../core/siteRecords.ts'
import { peopleOf } from '../../../core/register/sitePeople.ts'
import { isPromise } from '../../../core/register/pendingCommitments.ts'
import { TRADES } from '../../../core/register/trades.ts'
import { bridge } from '../bridge.ts'
import { journal } from '../writeJournal.ts'
import { documentLanguage, t } from '../interfaceLanguage.ts'
import { carrierOf, modelOf } from '../models/describeConnection.ts'
import { peopleIn } from '../register/usePeople.ts'
import { loadNumber } from '../site/loadNumber.ts'
import { offTopicOf } from '../siteContext.ts'
import { type DeskState, getState, registerOf, set } from '../state.ts'
import { eachAnswered, isTakenBack, withFound } from '../register/mergePromises.ts'
import { additions, unsearchedText, wantsCommitments } from './findCommitmentsIn.ts'

// What a piece commits the site's companies to, as a model finds it.

/** Asks for a piece's commitments; "pending" when that has to be done again. */
export async function readCommitments({ id }: Pick<Piece, 'id'>): Promise<'pending' | void> {
  const state = getState()
  const piece = state.pieces.find((entry) => entry.id === id)
  if (!piece || !wantsCommitments(state, piece) || offTopicOf(state).has(piece)) return
  const asked = loadNumber
  const { ref, kind, title, date, text, author } = piece
  const { code, name, commune } = state.site
  const found = await bridge().extractCommitments(state.site.id, {
    language: documentLanguage(state.settings),
    today: state.today,
    site: { code, name, commune },
    piece: { ref, kind, title, date, text: unsearchedText(piece), ...(author && { author }) },
    register: registerOf(state).map(shownOf),
    stakeholders: peopleOf(peopleIn(state)).map(({ company, contact, tradeCode }) => ({ company, contact, tradeCode })),
    trades: [...TRADES],
    ...(piece.searchedText !== undefined && { isAddition: true }),
  })
  if (loadNumber !== asked) return
  if (found === 'pending') return found
  if (getState().pieces.find((entry) => entry.id === id)?.text !== text) return
  if (found) return addCommitments(id, found)
  set((now) => {
    const askedInVain = modelOf(now.settings, 'commitment_extraction')
    if (askedInVain) now.pieces = now.pieces.map((entry) => (entry.id === id ? { ...entry, askedInVain } : entry))
  })
}

/** An action without its history: a large register travels with each of thousands of pieces. */
function shownOf({ ref, description, owner, tradeCode, status, deadline }: ActionView): ShownAction {
  return { ref, description, owner, tradeCode, status, deadline }
}

type ShownAction = CommitmentsInput['register'][number]

/**
 * What a piece whose text has changed keeps of its promises: each with its answer, and with the day on which it was said.
 * They are looked for again in what was added. Part of a write.
 */
export function keptPromises(state: DeskState, before: Piece, text: string): Partial<Piece> {
  const { date, searchedText = before.text } = before
  if (!before.commitments) return {}
  const commitments = eachAnswered(state, before).map((commitment) => ({ saidAt: date, ...commitment }))
  if (additions(searchedText, text)) return { commitments, searchedText, commitmentsOwed: true }
  return { commitments: commitments.filter((commitment) => !isTakenBack(commitment, searchedText, text)) }
}

/** Keeps what was found in a piece, beside what it holds by now. */
export function addCommitments(pieceId: string, found: Commitment[]): void {
  set((state) => {
    const piece = state.pieces.find(({ id, siteId }) => id === pieceId && siteId === state.site.id)
    if (!piece) return
    const { searchedText, commitmentsOwed: _, askedInVain: __, ...searched } = piece
    const kept = withFound(state, searched, found, searchedText)
    const added = kept.commitments.filter((commitment) => found.includes(commitment) && isPromise(commitment))
    const count = commitmentCount(kept.commitments.filter(isPromise))
    const after: Piece = {
      ...kept,
      refs: [...new Set([...piece.refs, ...added.flatMap(({ actionRef }) => actionRef ?? [])])],
      meta: [piece.meta.replace(COUNT, ''), count].filter(Boolean).join(' · '),
    }
    state.pieces = state.pieces.map((entry) => (entry === piece ? after : entry))
    if (added.length === 0) return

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

const COUNT = / · \d+ engagements?(?= · |$)/

/** As it stands among a piece's particulars; nothing for none. */
export function commitmentCount({ length }: readonly Commitment[]): string {
  return length > 0 ? `${length} engagement${length > 1 ? 's' : ''}` : ''
}
