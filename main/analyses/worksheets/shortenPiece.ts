import { bearingOn } from '../../../core/search/search.ts'
import { passages } from '../../../core/search/sentences.ts'

// What a model is shown of a piece that is too long to be shown whole.

export const PIECE_LENGTH = 700
/** Of the first few a free question may need any line: of a contract, the one clause. */
export const BEST_PIECES = 10
export const BEST_LENGTH = 1500

export function short(text: string, max: number): string {
  return text.length > max ? `${text.slice(0, max - 1)}…` : text
}

/** A report opens with who was there: addresses, telephone numbers, and a mark for each. */
const ATTENDANCE =
  /\S@\S|(?:\b0|\+33 ?)[1-9](?:[ .-]?\d\d){4}\b|(?<!\p{L})(?:pr[ée]sents?|absente?s?|excus[ée]e?s?|convoqu[ée]e?s?)(?!\p{L})|[|·\t] ?[PAEX]$/iu

/** Some texts have no full stops. */
const STRETCH = /\S[^]{0,300}(?=\s|$)/g

/** The passages that match a question, in their order, each with what follows it; the opening where none does. */
export function matchingText(text: string, question: string, max: number): string {
  if (text.length <= max) return text
  const parts = passages(text).flatMap((part) => (part.length > max ? part.match(STRETCH)! : part))
  const bearing = parts.map(bearingOn(question))
  const matching = [...bearing.keys()]
    .filter((at) => bearing[at]! >= 1)
    .sort((a, b) => bearing[b]! - bearing[a]! || a - b)
  const opening = short(text, max)
  const isAboutAttendance = ATTENDANCE.test(question)
  if (matching.length === 0 && (isAboutAttendance || !ATTENDANCE.test(opening))) return opening

  const selection = new Selection(text, parts, max)
  let skipsAttendance = !isAboutAttendance
  const after = (at: number): number => {
    do at++
    while (selection.has(at) || (skipsAttendance && ATTENDANCE.test(parts[at] ?? '')))
    return at
  }
  const goOn = (from: number[]): void => {
    for (let last = from; last.length > 0 && !selection.isFull;) {
      last = last.map(after).filter((at) => at < parts.length)
      for (const at of last) selection.add(at)
    }
  }
  // None is shown without what follows it: a heading says nothing by itself.
  for (const at of matching) {
    selection.add(at)
    selection.add(after(at))
  }
  goOn(matching)
  goOn([-1])
  skipsAttendance = false
  goOn([-1])
  return selection.toString()
}

/** Some passages of a text, with an ellipsis for what lies between them. */
class Selection {
  isFull = false
  private readonly text: string
  private readonly parts: string[]
  private readonly starts: number[] = []
  private readonly max: number
  private chosen: number[] = []

  constructor(text: string, parts: string[], max: number) {
    this.text = text
    this.parts = parts
    this.max = max
    let end = 0
    for (const part of parts) {
      const start = text.indexOf(part, end)
      this.starts.push(start)
      end = start + part.length
    }
  }

  has(at: number): boolean {
    return this.chosen.includes(at)
  }

  /** The first one for which there is no room is cut, and ends the selection. */
  add(at: number): void {
    if (this.isFull || this.has(at) || at >= this.parts.length) return
    const before = this.chosen
    this.chosen = [...before, at].sort((a, b) => a - b)
    const excess = this.toString().length - this.max
    if (excess <= 0) return
    this.isFull = true
    const part = this.parts[at]!
    // The rest of a few words would tell nothing.
    const kept = part.length - excess - 4
    if (kept < 40) this.chosen = before
    else this.parts[at] = part.slice(0, kept).replace(/\s+\S*$/, '')
  }

  toString(): string {
    let end = 0
    let shown = ''
    for (const at of this.chosen) {
      const start = this.starts[at]!
      const between = this.text.slice(end, start)
      shown += between.trim() ? `${shown && ' '}… ` : between
      shown += this.parts[at]
      end = start + this.parts[at]!.length
    }
    return this.text.slice(end).trim() ? `${shown}…` : shown
  }
}
