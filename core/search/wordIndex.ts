// The words of many folded texts, each kept once, so that a text can be remembered by the words that it holds. What is
// searched for never contains a space: whatever a text holds of it, it holds within its words.

import { foldedLetters, textOf } from './withoutAccents.ts'

/**
 * The words of one text, laid out so that one is found at once: near the spot that its place in the list gives stands
 * that place times 4, plus how often the text holds the word (1 to 4, or more) less 1. Free spots are 0.
 */
export type CountedWords = Uint32Array

/** Where a term was found: the places of the words that contain it, and how often each does, counted up to 4. */
export interface FoundWords {
  places: number[]
  times: Uint8Array
}

const SPACE = 32

export class WordList {
  /** All words, a space before and after each. A word's place is where it begins. */
  private letters = new Uint8Array(0x10000).fill(SPACE, 0, 1)
  private end = 1
  /** The letters as a text, until a word is added. */
  private text: string | undefined
  private count = 0
  /** The words' places by the hash of their letters; 0 where there is none. */
  private table = new Uint32Array(0x4000)
  private occurrences = new Uint8Array(0x4000)

  get size(): number {
    return this.end
  }

  /** Adds the words of a text to the list and tells which they are. */
  countIn(text: string): CountedWords {
    const folded = foldedLetters(text)
    this.makeRoom(folded.length)
    const slots: number[] = []
    for (let from = 0; from < folded.length;) {
      let hash = 0
      let to = from
      for (; to < folded.length && folded[to] !== SPACE; to++) hash = (Math.imul(hash, 31) + folded[to]!) | 0
      const slot = this.slotOf(folded, from, to, hash)
      const before = this.occurrences[slot]!
      if (before === 0) slots.push(slot)
      if (before < 4) this.occurrences[slot] = before + 1
      from = to + 1
    }
    const counted = new Uint32Array(slots.length * 2)
    for (const slot of slots) {
      const place = this.table[slot]!
      counted[spotOf(counted, place)] = place * 4 + this.occurrences[slot]! - 1
      this.occurrences[slot] = 0
    }
    return counted
  }

  find(term: string): FoundWords {
    this.text ??= textOf(this.letters.subarray(0, this.end))
    const found: FoundWords = { places: [], times: new Uint8Array(this.end) }
    for (let at = this.text.indexOf(term); at >= 0; at = this.text.indexOf(term, at + term.length)) {
      const place = this.text.lastIndexOf(' ', at) + 1
      const before = found.times[place]!
      if (before === 0) found.places.push(place)
      if (before < 4) found.times[place] = before + 1
    }
    return found
  }

  private slotOf(folded: Uint8Array, from: number, to: number, hash: number): number {
    const last = this.table.length - 1
    let slot = (hash ^ (hash >>> 15)) & last
    for (; this.table[slot] !== 0; slot = (slot + 1) & last) {
      if (this.isWordAt(this.table[slot]!, folded, from, to)) return slot
    }
    this.table[slot] = this.end
    this.count++
    this.text = undefined
    for (let at = from; at < to; at++) this.letters[this.end++] = folded[at]!
    this.letters[this.end++] = SPACE
    return slot
  }

  private isWordAt(place: number, folded: Uint8Array, from: number, to: number): boolean {
    for (let at = from; at < to; at++) if (this.letters[place + at - from] !== folded[at]) return false
    return this.letters[place + to - from] === SPACE
  }

  /** Makes room for a text of so many letters, all of whose words may be new. */
  private makeRoom(length: number): void {
    if (this.end + length + 1 > this.letters.length) {
      const letters = new Uint8Array((this.end + length + 1) * 2)
      letters.set(this.letters.subarray(0, this.end))
      this.letters = letters
    }
    const needed = 2 * this.count + length
    if (needed <= this.table.length) return
    const { letters, table } = this
    const size = 2 ** Math.ceil(Math.log2(needed * 2))
    this.table = new Uint32Array(size)
    this.occurrences = new Uint8Array(size)
    for (const place of table) {
      if (place === 0) continue
      let hash = 0
      for (let at = place; letters[at] !== SPACE; at++) hash = (Math.imul(hash, 31) + letters[at]!) | 0
      let slot = (hash ^ (hash >>> 15)) & (size - 1)
      while (this.table[slot] !== 0) slot = (slot + 1) & (size - 1)
      this.table[slot] = place
    }
  }
}

/** How often a text holds what was found, counted up to 4. */
export function timesIn(counted: CountedWords, { places, times }: FoundWords): number {
  let count = 0
  // Look up the words that were found in the text, or the text's words among those found, whichever are fewer.
  if (places.length < counted.length) {
    for (let next = 0; next < places.length && count < 4; next++) {
      const word = counted[spotOf(counted, places[next]!)]!
      if (word > 0) count += times[word >>> 2]! * ((word & 3) + 1)
    }
  } else {
    for (let spot = 0; spot < counted.length && count < 4; spot++) {
      const word = counted[spot]!
      count += times[word >>> 2]! * ((word & 3) + 1)
    }
  }
  return Math.min(count, 4)
}

/** Where a text holds the word of this place, or the free spot where it would. */
function spotOf(counted: CountedWords, place: number): number {
  let spot = Math.floor(((Math.imul(place, 0x9e3779b1) >>> 0) / 2 ** 32) * counted.length)
  while (counted[spot]! > 0 && counted[spot]! >>> 2 !== place) spot = spot + 1 < counted.length ? spot + 1 : 0
  return spot
}
