// Texts in the form in which they are searched: lower-case letters without accents, digits, hyphens and single spaces.

import type { Piece } from './records.ts'

export function normalize(text: string): string {
  return text
    .normalize('NFD')
    .replace(/[\u0300-\u036f]+/g, '')
    .toLowerCase()
    .replace(/[^a-z0-9-]+/g, ' ')
    .trim()
}

/** The non-empty texts, joined by one space. */
export function joinPlain(...texts: string[]): string {
  return texts.filter(Boolean).join(' ')
}

interface FoldedPiece {
  title: string
  text: string
  body: string
}

const folded = new WeakMap<Piece, FoldedPiece>()

export function foldPiece(piece: Piece): FoldedPiece {
  let known = folded.get(piece)
  if (!known) {
    const text = normalize(piece.text)
    const body = joinPlain(normalize(piece.meta), text, normalize(piece.refs.join(' ')))
    known = { title: normalize(`${piece.ref} ${piece.title}`), text, body }
    folded.set(piece, known)
  }
  return known
}
