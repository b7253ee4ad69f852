// What the dossier says: the sentence of a piece that speaks of something, and the clauses of contracts.

import { isOwnWriting, statementOf } from '../search/dropQuotesAndSignatures.ts'
import type { ActionView, Piece } from '../siteRecords.ts'
import { covered, firstSentence, onOneLine, terms, truncate } from '../search/search.ts'
import { normalize } from '../search/withoutAccents.ts'
import { refsIn } from '../search/findReferences.ts'
import { CELL_GAP, passages } from '../search/sentences.ts'
import { FORMER_WORKBOOK_HEADINGS } from '../wording/unassignedAndImportedActions.ts'
import { WORDING } from '../wording/wording.ts'
import type { JudgedFacts } from '../worksheetRecords.ts'
import { readerOfAction } from '../register/firmOfAction.ts'
import { isPromise } from '../register/pendingCommitments.ts'
import { type Dossier, piecesNaming } from './indexDossier.ts'

export interface PieceQuote {
  piece: Piece
  sentence: string
}

type Text = Parameters<typeof statementOf>[0]

const LONGEST_PASSAGE = 240
const ACKNOWLEDGEMENT =
  /^(?:(?:c est|bien|note|recu|merci|beaucoup|ok|d accord|entendu|thanks|thank you|noted|received)(?: |$))+$/

/** Works something out of a piece's text once, and remembers it for as long as the piece lives with that text. */
function oncePerText<T>(workOut: (piece: Text) => T): (piece: Text) => T {
  const known = new WeakMap<Text, { text: string; result: T }>()
  return (piece) => {
    const before = known.get(piece)
    if (before && before.text === piece.text) return before.result
    const result = workOut(piece)
    known.set(piece, { text: piece.text, result })
    return result
  }
}

const withFolded = (sentence: string) => ({ sentence, folded: normalize(sentence) })
const sentencesOf = oncePerText((piece) => passages(statementOf(piece)))
const foldedSentences = oncePerText((piece) =>
  sentencesOf(piece)
    .map(withFolded)
    .filter(({ folded }) => piece.kind !== 'email' || !ACKNOWLEDGEMENT.test(folded)),
)
const bestSentences = oncePerText(() => new Map<string, string>())
const lowerCase = oncePerText(({ text }) => text.toLowerCase())

/** The opening of a piece. */
export function gist(piece: Text): string {
  return onOneLine(firstSentence(statementOf(piece)))
}

/**
 * The passage of a piece that holds most of the keywords, which count twice where they quote it whole; among equals the
 * longest, up to 200 characters. Where it is about an action, one that names it comes before all others. Empty for a mail
 * that says nothing of its own.
 */
export function bestSentence(piece: Text, keywords: string, ref?: string): string {
  const known = bestSentences(piece)
  const key = `${ref ?? ''}|${keywords}`
  if (!known.has(key)) known.set(key, findBestSentence(piece, keywords, ref))
  return known.get(key)!
}

function findBestSentence(piece: Text, keywords: string, ref?: string): string {
  const wanted = terms(keywords)
  const asked = normalize(keywords)
  const naming = ref ? sentencesOf(piece).filter((sentence) => refsIn(sentence, [ref]).length > 0) : []
  let best = ''
  let bestScore = -1
  for (const { sentence, folded } of naming.length > 0 ? naming.map(withFolded) : foldedSentences(piece)) {
    const isQuoted = asked.includes(folded.replace(/^- /, ''))
    const score = covered(wanted, folded) * (isQuoted ? 2 : 1) + Math.min(sentence.length, 200) / 1000
    if (score > bestScore) [best, bestScore] = [sentence, score]
  }
  return shortened(remarkOn(onOneLine(best).replace(/^[-–•*] /, ''), ref), ref)
}

/** Of a table's row, the cell that speaks of the action: those beside it may hold amounts. */
function remarkOn(row: string, ref: string | undefined): string {
  if (!ref) return row
  const cells = row.split(CELL_GAP).map((cell) => cell.trim())
  return cells.find((cell) => cell.toUpperCase().includes(ref) && cell.split(' ').length > 3) ?? row
}

/** A passage that has no end of its own begins where it names the action, and ends before it names the next. */
function shortened(passage: string, ref = ''): string {
  if (passage.length <= LONGEST_PASSAGE) return passage
  const at = ref ? passage.toUpperCase().indexOf(ref) : -1
  if (at < 0) return truncate(passage, LONGEST_PASSAGE)
  const from = at > LONGEST_PASSAGE / 3 ? at : 0
  const next = passage.slice(at + ref.length).search(/\s[A-Z]{1,3}-\d{1,4}\b| ; /)
  const rest = passage.slice(from, next > 20 ? at + ref.length + next : undefined)
  return truncate(from > 0 ? `…${rest}` : rest, LONGEST_PASSAGE)
}

/** What the newest piece that names an action says of it. */
export function folderSays(dossier: Dossier, action: ActionView): PieceQuote | undefined {
  for (const piece of piecesNaming(dossier, action.ref)) {
    const sentence =
      piece.kind !== 'report' && isEvidence(piece) && bestSentence(piece, wordsOn(action, piece), action.ref)
    if (sentence) return { piece, sentence }
  }
  return undefined
}

/**
 * What to find the sentence on an action by: the words of its promise, since a visit speaks of many firms. A mail that is
 * about nothing else says more beside the day, and the user may have denied that something is done.
 */
function wordsOn({ ref, description }: ActionView, { kind, commitments = [] }: Piece): string {
  const promises = commitments.filter(isPromise)
  const promise = promises.findLast((one) => one.actionRef === ref && one.disposition !== 'close-action')
  if (!promise || (kind === 'email' && promises.every(({ actionRef }) => actionRef === ref))) return description
  return `${promise.description} ${promise.citation ?? ''}`
}

/** Not so what only repeats the register: the application's own writings and the workbook that it came from. */
export function isEvidence(piece: Piece): boolean {
  return !isOwnWriting(piece) && !isRegisterWorkbook(piece)
}

const WORKBOOK_HEADINGS = [
  ...Object.values(WORDING).map(({ register }) => register.workbookHeading),
  ...FORMER_WORKBOOK_HEADINGS,
]

/** The workbook that a register was imported from. The dossier keeps its references alone. */
export function isRegisterWorkbook({ text }: Piece): boolean {
  return WORKBOOK_HEADINGS.some((heading) => text.startsWith(`${heading} `))
}

/** The late-completion penalties that bind an action: those of a contract that names it or the company in charge. */
export function contractWithPenalties(
  dossier: Dossier,
  action: ActionView,
  facts?: JudgedFacts,
): PieceQuote | undefined {
  if (!facts?.penalties) return undefined
  const company = readerOfAction(dossier.stakeholders, action)?.company ?? ''
  for (const piece of dossier.contracts) {
    const sentence = facts.penalties[piece.id]
    if (!sentence) continue
    if (piece.refs.includes(action.ref) || namesFirm(piece, company)) return { piece, sentence }
  }
  return undefined
}

export function namesFirm(piece: Piece, company: string): boolean {
  return company !== '' && lowerCase(piece).includes(company.toLowerCase())
}

/** The clause without its heading and its final period, to stand inside a sentence. */
export function penaltyQuote(sentence: string): string {
  return sentence.replace(/^Article [\d.]+ — Pénalités de retard : /iu, '').replace(/\.$/, '')
}
