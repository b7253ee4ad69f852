// The search of a dossier: from a question as it was typed to the pieces and the passages that answer it.

import { foldAhead, foldPiece, joinPlain } from './searchablePieces.ts'
import { normalize } from './withoutAccents.ts'
import { answerOf, statementOf } from './dropQuotesAndSignatures.ts'
import { sortFeed } from '../feedOrder.ts'
import type { Piece } from '../siteRecords.ts'
import { PASSAGE_GAP, passages, sentences } from './sentences.ts'
import { type FoundWords, timesIn, type WordList } from './wordIndex.ts'
import { STOPWORDS } from './ignoredWords.ts'

export { foldAhead, joinPlain, sentences }

export interface SearchHit {
  item: Piece
  score: number
  /** How many of the question's terms stand in the piece's reference, title and text. */
  covered: number
  /** The passage that holds most of them. */
  readonly excerpt: string
}

/** The pieces that hold a term of the question, best first; equal ones newest first. */
export function searchPieces(pieces: readonly Piece[], question: string): SearchHit[] {
  const wanted = terms(question)
  if (wanted.length === 0) return []
  const found = new Map<WordList, FoundWords[]>()
  const hits: SearchHit[] = []
  // All are folded before a list of words is searched, since each new piece may add to it.
  const folded = pieces.map(foldPiece)
  folded.forEach(({ title, about, line, counted, words }, at) => {
    let inWords = found.get(words)
    if (!inWords) found.set(words, (inWords = wanted.map((term) => words.find(term))))

    let points = 0
    let covered = 0
    wanted.forEach((term, index) => {
      const isInLine = line.includes(term)
      const inTitle = isInLine ? occurrences(title, term) : 0
      const inText = timesIn(counted, inWords[index]!)
      points += pointsFor(inTitle, inText + (isInLine ? occurrences(about, term) : 0))
      if (inTitle + inText > 0) covered++
    })
    if (points > 0) hits.push(hitOn(pieces[at]!, points, covered, question))
  })
  return bestFirst(hits)
}

/** Few scores are shared by many pieces, which mostly come newest first already: sorting each score's is quick. */
function bestFirst(hits: readonly SearchHit[]): SearchHit[] {
  const byScore = Map.groupBy(hits, ({ score }) => score)
  const scores = [...byScore.keys()].sort((a, b) => b - a)
  return scores.flatMap((score) => byScore.get(score)!.sort(newestFirst))
}

function newestFirst({ item: a }: SearchHit, { item: b }: SearchHit): number {
  return a.date < b.date ? 1 : a.date > b.date ? -1 : 0
}

/** A hit whose passage is looked for when it is first read: few of them are ever shown. */
function hitOn(item: Piece, score: number, covered: number, question: string): SearchHit {
  return new Hit(item, score, covered, question)
}

class Hit implements SearchHit {
  readonly item: Piece
  readonly score: number
  readonly covered: number
  readonly #question: string
  #excerpt: string | undefined

  constructor(item: Piece, score: number, covered: number, question: string) {
    this.item = item
    this.score = score
    this.covered = covered
    this.#question = question
  }

  get excerpt(): string {
    return (this.#excerpt ??= excerpt(this.#question, answerOf(this.item), 160, statementOf(this.item)))
  }
}

/** The pieces that name an action, newest first. */
export function piecesOn(pieces: readonly Piece[], ref: string): Piece[] {
  return sortFeed(pieces.filter((piece) => piece.refs.includes(ref)))
}

const ACRONYM = /\b[A-Z][A-Z0-9]{1,3}\b/g

/** The acronyms of a question, unless all of it is typed in capitals. */
function acronymKeys(question: string): string[] {
  if (!/[a-z]/.test(question)) return []
  return (question.match(ACRONYM) ?? []).map((acronym) => acronym.toLowerCase())
}

/** "Été" is summer in the name of a schedule. Elsewhere it mostly says "been", and tells nothing. */
const BEEN = 'ete'
/** "La dalle a-t-elle été coulée ?", but not "Planning d’été". */
const HAS_BEEN = /\b(?:a|ont)\b.* ete\b/

/** What a question is searched by: its acronyms, then the beginnings of its words. */
export function terms(question: string): string[] {
  const found = new Set(acronymKeys(question))
  const folded = normalize(question)
  for (const token of folded.split(' ')) {
    if (token.length < 2 || STOPWORDS.has(token) || found.has(token)) continue
    if (token === BEEN && HAS_BEEN.test(folded)) continue
    const stem = token.length > 4 ? token.replace(/(?:es|s|e)$/, '') : token
    found.add(stem.slice(0, stem.length >= 7 ? 5 : 4))
  }
  return [...found]
}

/** How well a folded title and body answer the terms. */
export function scored(wanted: readonly string[], title: string, body: string): number {
  return wanted.reduce((sum, term) => sum + pointsFor(occurrences(title, term), occurrences(body, term)), 0)
}

/** Each occurrence in a title counts three times, those in a body at most four in all. */
function pointsFor(inTitle: number, inBody: number): number {
  return inTitle + inBody > 0 ? 3 * inTitle + Math.min(inBody, 4) + 2 : 0
}

export function score(question: string, title: string, body: string): number {
  return scored(terms(question), normalize(title), normalize(body))
}

/** How many of the terms a folded text holds. */
export function covered(wanted: readonly string[], text: string): number {
  return wanted.filter((term) => text.includes(term)).length
}

export function coverage(question: string, text: string): number {
  return covered(terms(question), normalize(text))
}

function occurrences(text: string, term: string): number {
  let count = 0
  for (let at = text.indexOf(term); at >= 0; at = text.indexOf(term, at + term.length)) count++
  return count
}

interface KnownRefs {
  key: string
  /** Each reference with its place among the known ones. */
  places: Map<string, number>
  lengths: number[]
  /** Finds what looks like one of them: few texts hold any, and it passes over the rest quickly. */
  alike: RegExp
}

let lastKnown: KnownRefs | undefined

/** A folder's texts are searched one after the other for the references of one register. */
export function prepared(known: readonly string[]): KnownRefs {
  const key = known.join('\n')
  if (lastKnown?.key === key) return lastKnown
  const refs = [...new Set(known.map((ref) => ref.trim().toUpperCase()).filter(Boolean))]
  const looks = new Set(refs.map((ref) => ref.replace(/[^A-Z]/g, (sign) => (/\d/.test(sign) ? '\\d' : `\\${sign}`))))
  lastKnown = {
    key,
    places: new Map(refs.map((ref, place) => [ref, place])),
    lengths: [...new Set(refs.map((ref) => ref.length))],
    alike: new RegExp(`(?<![A-Z0-9])(?:${[...looks].join('|') || '(?!)'})`, 'gi'),
  }
  return lastKnown
}

export function firstSentence(text: string, max = 140): string {
  const end = text.search(PASSAGE_GAP)
  return truncate((end < 0 ? text : text.slice(0, end)).trim() || text, max)
}

/** "Article 7 — Nettoyage" or "Article 7 — Nettoyage.", but not a clause that stands on the same line. */
const HEADING = /^(?:article|clause|section|objet|subject)\b(?:.*[^.!?]|[\d\s.]*\D{1,50}\.)$/i

export const ASKS_FOR_A_SUM = /\b(?:cout|prix|montant|penal|cost|price|amount|how much)/
export const SUM = /\d\s?(?:€|eur)/i

/** The sentence that answers a question best, else the beginning of the text or of what stands in for it. */
export function excerpt(question: string, text: string, max = 160, otherwise = text): string {
  const bearing = bearingOn(question)
  const all = passages(text)
  let best = -1
  let most = 0
  for (const [at, sentence] of all.entries()) {
    const points = bearing(sentence)
    if (points > most) [best, most] = [at, points]
  }
  const found = all[best]
  if (found === undefined) return truncate(onOneLine(otherwise), max)
  // A heading repeats the question, and the line below it answers.
  const wanted = terms(question)
  const isSumBelow = ASKS_FOR_A_SUM.test(normalize(question)) && !SUM.test(found) && SUM.test(all[best + 1] ?? '')
  const answers = !isSumBelow && !HEADING.test(found) && terms(found).some((term) => !wanted.includes(term))
  return truncate(onOneLine(answers ? found : all.slice(best, best + 2).join('\n')), max)
}

/**
 * How much sentences have to do with a question: at least 1 for each of its terms that begins a word. Who asks for
 * "reprise" is closer to "reprises" than to "représentant", and "entreprise" hardly counts.
 */
export function bearingOn(question: string): (sentence: string) => number {
  const asked = normalize(question).split(' ')
  const wanted = terms(question)
    .filter((term) => term !== BEEN)
    .map((term) => {
      const word = asked.find((token) => token.startsWith(term)) ?? term
      return { term, stem: word.slice(0, Math.max(term.length, word.length - 2)) }
    })
  return (sentence) => {
    const folded = ` ${normalize(sentence)}`
    const begins = (word: string): boolean => folded.includes(` ${word}`) || folded.includes(`-${word}`)
    const closeness = (term: string, stem: string): number => (begins(stem) ? 1.5 : begins(term) ? 1 : 0.01)
    return wanted.reduce((sum, { term, stem }) => sum + (folded.includes(term) ? closeness(term, stem) : 0), 0)
  }
}

export function onOneLine(text: string): string {
  return text.replace(/\s*\n\s*/g, ' ')
}

/** A text cut at a word, if there is one near the end, and closed with an ellipsis. */
export function truncate(text: string, max: number): string {
  if (text.length <= max) return text
  const space = text.lastIndexOf(' ', max - 1)
  const kept = text.slice(0, space > 0.6 * max ? space : max - 1)
  return `${kept.replace(/[,;:\s]+$/, '')}…`
}
