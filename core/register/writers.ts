import { sortFeed } from '../pieces.ts'
import type { Piece } from '../records.ts'
import { plainAddress } from './addresses.ts'

export interface Writer {
  name: string
  address: string
  /** Of the last mail. */
  subject: string
}

const writers = new WeakMap<readonly Piece[], Writer[]>()

/** Who has written to the site, by address, the last one first. */
export function writersOf(pieces: readonly Piece[]): Writer[] {
  const known = writers.get(pieces)
  if (known) return known
  const found = new Map<string, Writer>()
  const mails = pieces.filter(({ kind, author }) => kind === 'email' && author)
  for (const { author = '', title } of sortFeed(mails)) {
    const [, name = '', bracketed] = /^\s*"?([^"<>]*)"?\s*<([^<>]*)>\s*$/.exec(author) ?? []
    const address = plainAddress(bracketed ?? author).toLowerCase()
    if (address && !found.has(address)) found.set(address, { name: name.trim(), address, subject: title })
  }
  const all = [...found.values()]
  if (Object.isFrozen(pieces)) writers.set(pieces, all)
  return all
}
