// Pieces in the form in which they are searched, remembered so that no search folds a text twice.

import { normalize } from './withoutAccents.ts'
import type { Piece } from '../siteRecords.ts'
import { type CountedWords, WordList } from './wordIndex.ts'

interface FoldedPiece {
  /** Its reference and title. */
  title: string
  /** Its metadata and the references that it names. */
  about: string
  /** Both, to see at once that neither holds a term. */
  line: string
  /** The words of its text, and the list that they stand in. */
  counted: CountedWords
  words: WordList
  /** The piece as it was folded. */
  source: Piece
}

const remembered = new WeakMap<Piece, FoldedPiece>()

// Words are never taken off a list. A full one is left to its pieces and goes when they do.
const FULL = 8_000_000
let words = new WordList()

export function foldPiece(piece: Piece): FoldedPiece {
  const known = remembered.get(piece)
  if (known && isUnchanged(known.source, piece)) return known

  if (words.size > FULL) words = new WordList()
  const title = normalize(`${piece.ref} ${piece.title}`)
  const about = joinPlain(normalize(piece.meta), normalize(piece.refs.join(' ')))
  const folded: FoldedPiece = {
    title,
    about,
    line: `${title} ${about}`,
    counted: words.countIn(piece.text),
    words,
    source: { ...piece, refs: [...piece.refs] },
  }
  remembered.set(piece, folded)
  return folded
}

function isUnchanged(before: Piece, now: Piece): boolean {
  return (
    before.text === now.text &&
    before.title === now.title &&
    before.ref === now.ref &&
    before.meta === now.meta &&
    before.refs.length === now.refs.length &&
    before.refs.every((ref, index) => ref === now.refs[index])
  )
}

/**
 * Folds pieces before anyone searches them, one after the other for as long as there is time. Answers whether all are
 * done; if not, call it again in the next quiet moment.
 */
export function foldAhead(pieces: readonly Piece[], hasTime: () => boolean): boolean {
  for (const piece of pieces) {
    if (remembered.has(piece)) continue
    if (!hasTime()) return false
    foldPiece(piece)
  }
  return true
}

/** The non-empty texts, joined by one space. */
export function joinPlain(...texts: string[]): string {
  return texts.filter(Boolean).join(' ')
}
