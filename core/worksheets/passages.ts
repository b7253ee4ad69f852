// What the dossier says: the sentence of a piece that speaks of something, and the clauses of contracts.

import type { ActionView, Piece } from '../records.ts'
import { firstSentence, sentences, terms } from '../search.ts'
import type { JudgedFacts } from '../worksheetRecords.ts'
import { piecesNaming, stakeholderOf } from './dossier.ts'
import type { Dossier } from './dossier.ts'

export interface PieceQuote {
  piece: Piece
  sentence: string
}

type Text = Pick<Piece, 'text'>

/** Works something out of a piece's text once, and remembers it for as long as the piece lives with that text. */
function oncePerText<T>(workOut: (text: string) => T): (piece: Text) => T {
  const known = new WeakMap<Text, { text: string; result: T }>()
  return (piece) => {
    const before = known.get(piece)
    if (before && before.text === piece.text) return before.result
    const result = workOut(piece.text)
    known.set(piece, { text: piece.text, result })
    return result
  }
}

const foldedSentences = oncePerText((text) =>
  sentences(text).map((sentence) => ({ sentence, folded: withoutAccents(sentence) })),
)
const lowerCase = oncePerText((text) => text.toLowerCase())

/** Enough to look for search terms in: they are made of plain letters, digits and hyphens alone. */
function withoutAccents(text: string): string {
  return text
    .normalize('NFD')
    .replace(/[\u0300-\u036f]+/g, '')
    .toLowerCase()
}

/** The opening of a piece. */
export function gist(piece: Text): string {
  return firstSentence(piece.text)
}

/** The sentence of a piece that holds most of the keywords; among equals the longest, up to 200 characters. */
export function bestSentence(piece: Text, keywords: string): string {
  const wanted = terms(keywords)
  let best = piece.text
  let bestScore = -1
  for (const { sentence, folded } of foldedSentences(piece)) {
    const found = wanted.filter((term) => folded.includes(term)).length
    const score = found + Math.min(sentence.length, 200) / 1000
    if (score > bestScore) [best, bestScore] = [sentence, score]
  }
  return best
}

/** What the newest piece that names an action says of it. */
export function folderSays(dossier: Dossier, action: ActionView): PieceQuote | undefined {
  const piece = piecesNaming(dossier, action.ref).find((found) => !repeatsRegister(found))
  return piece && { piece, sentence: bestSentence(piece, action.description) }
}

function repeatsRegister(piece: Piece): boolean {
  return piece.kind === 'report' || piece.kind === 'worksheet' || isImportedRegister(piece)
}

/** The workbook that a register was imported from. The dossier keeps its references alone. */
export function isImportedRegister({ text }: Piece): boolean {
  return /^(?:Registre d’actions|Action register) — /.test(text)
}

/** The late-completion penalties that bind an action: those of a contract that names it or the company in charge. */
export function contractWithPenalties(
  dossier: Dossier,
  action: ActionView,
  facts?: JudgedFacts,
): PieceQuote | undefined {
  if (!facts?.penalties) return undefined
  const company = stakeholderOf(dossier, action)?.company.toLowerCase()
  for (const piece of dossier.contracts) {
    const sentence = facts.penalties[piece.id]
    if (!sentence) continue
    if (piece.refs.includes(action.ref) || (company && lowerCase(piece).includes(company))) return { piece, sentence }
  }
  return undefined
}

/** The clause without its heading and its final period, to stand inside a sentence. */
export function penaltyQuote(sentence: string): string {
  return sentence.replace(/^Article [\d.]+ — Pénalités de retard : /iu, '').replace(/\.$/, '')
}
