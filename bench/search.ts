import { DatabaseSync } from 'node:sqlite'
import { largeSite } from '../core/demo/largeSite.ts'
import type { Piece } from '../core/siteRecords.ts'
import { searchPieces, terms } from '../core/search/search.ts'
import { median, report } from './tools/measure.ts'

/** What a user types in the search window, one key after the other, and then asks. */
const TYPED = [
  'éta',
  'étan',
  'étanchéité',
  'étanchéité toit',
  'étanchéité toiture',
  'garde-corps',
  'CVC lot 5',
  'réservations',
  'pénalités de retard',
  'châssis planning électricité',
  'Quand sont livrées les menuiseries du bâtiment C ?',
]

/** A search once the texts are folded, against SQLite's full-text search for the same words in the same texts. */
export async function run(): Promise<void> {
  const { pieces } = largeSite({ pieces: 2000, length: 20_000, actions: 600, journal: 0 })
  const start = performance.now()
  searchPieces(pieces, 'béton')
  const first = performance.now() - start

  const fullText = fullTextSearch(pieces)
  const type = (search: (text: string) => unknown): void => TYPED.forEach(search)
  const own = (text: string): unknown => searchPieces(pieces, text).slice(0, 6)
  // Both once warm: the engine compiles a search anew while it is first used.
  for (let round = 0; round < 20; round += 1) (type(own), type(fullText))
  const ours = await median(9, () => type(own))
  const theirs = await median(9, () => type(fullText))
  const each = TYPED.length
  report('a search of a site of 40 MB', ours / each, 'SQLite’s full-text search', theirs / each, 1)

  let slowest = 0
  for (const text of TYPED) slowest = Math.max(slowest, await median(9, () => searchPieces(pieces, text)))
  console.log(
    `  slowest search: ${slowest.toFixed(1)} ms; the very first, with nothing folded ahead: ${first.toFixed(0)} ms`,
  )
}

/** Answers the six best pieces, as the search window shows them. */
function fullTextSearch(pieces: readonly Piece[]): (text: string) => unknown {
  const database = new DatabaseSync(':memory:')
  database.exec(`CREATE VIRTUAL TABLE texts USING fts5(title, text, tokenize = "unicode61 remove_diacritics 2")`)
  const insert = database.prepare('INSERT INTO texts VALUES (?, ?)')
  database.exec('BEGIN')
  for (const piece of pieces) insert.run(`${piece.ref} ${piece.title}`, piece.text)
  database.exec('COMMIT')
  const query = database.prepare('SELECT rowid FROM texts WHERE texts MATCH ? ORDER BY rank LIMIT 6')
  return (text) =>
    query.all(
      terms(text)
        .map((term) => `"${term}"*`)
        .join(' OR '),
    )
}
