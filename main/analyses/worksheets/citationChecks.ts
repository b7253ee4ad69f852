/*
 * Pairs each citation mark with the claim before it and asks a judge whether the cited excerpt
 * supports, contradicts or says nothing of that claim. Where it says nothing, sentences of the
 * same piece are offered in a second question, and a chosen one replaces or joins the excerpt.
 * Contradicted marks get a notice behind them, and the worksheet is flagged unchecked unless each
 * pair is borne out. Pairs, sites and relations are matched by index, so none may be filtered or
 * reordered alone.
 */
import { ownText } from '../../../core/search/dropQuotesAndSignatures.ts'
import { wordingFor } from '../../../core/wording/wording.ts'
import type { InlineRun, Worksheet, WorksheetContext } from '../../../core/worksheetRecords.ts'
import { runLists } from '../../../core/worksheets/sourceMarks.ts'
import type { Usage } from '../answerSchema.ts'
import { ask, type Judge, JUDGE_TIMEOUT_MS, type JudgeOptions } from '../judges.ts'
import {
  citationJudgment,
  type CitationPair,
  readCitations,
  readSentences,
  sentencesJudgment,
} from '../judgments/citationJudgments.ts'
import { candidateSentences } from '../judgments/judgmentQuestions.ts'
import { saysSomething } from './verbatimExcerpts.ts'
import { LIMITS } from './judgeFacts.ts'

// The repair has found each passage in its piece. Here a judge tells whether it says what the worksheet makes of it.

const MAX_PAIRS = 60

/** Where a citation mark stands: its list of runs among all of the worksheet's, and its place in that. */
interface CitationSite {
  /**
   * Both places are indexes into what runLists gives, and hold only until a run is inserted or
   * removed.
   */
  list: number
  run: number
  n: number
}

type Swap = CitationSite & { sentence: string }

/** A claim is what was written since the citations before it; those that follow each other share one. */
function citationPairs(worksheet: Worksheet): { pairs: CitationPair[]; sites: CitationSite[] } {
  const excerpts = new Map(worksheet.citations.map(({ n, excerpts }) => [n, excerpts.join(' … ')]))
  const pairs: CitationPair[] = []
  const sites: CitationSite[] = []
  for (const [list, runs] of runLists(worksheet).entries()) {
    let claim = ''
    let isCited = false
    for (const [run, inline] of runs.entries()) {
      const n = citeOf(inline)
      if (n === undefined) {
        // The first text that isn't blank after a citation starts a new claim. In "The crane
        // leaves on Monday [1] [2] and the lift stays", the space between the marks keeps [1] and
        // [2] on the same claim, and "and the lift stays" begins the next.
        if (isCited && runText(inline).trim()) [claim, isCited] = ['', false]
        claim += runText(inline)
        continue
      }
      isCited = true
      const excerpt = excerpts.get(n)
      // Skipped after isCited is set, so even a mark that gives no pair ends its claim.
      if (!excerpt || !saysSomething(claim)) continue
      pairs.push({ claim: claim.trim(), excerpt })
      sites.push({ list, run, n })
    }
  }
  return { pairs, sites }
}

/** Marks what a source contradicts, and finds a better passage where one says nothing. Never fails. */
export async function checkCitations(
  worksheet: Worksheet,
  ctx: WorksheetContext,
  judge: Judge,
  usage: Usage,
): Promise<Worksheet> {
  const { pairs: all, sites } = citationPairs(worksheet)
  // Only the pairs are cut; the full count stays in all. With 70 pairs at most 60 can be borne
  // out, so the worksheet is flagged unchecked.
  const pairs = all.slice(0, MAX_PAIRS)
  if (pairs.length === 0) return worksheet
  const options = { name: 'Citations', timeoutMs: JUDGE_TIMEOUT_MS, ...usage }
  const verdicts = await ask(judge, citationJudgment(pairs), options).catch(() => null)
  if (!verdicts) return { ...worksheet, unchecked: true }

  const relations = readCitations(verdicts, pairs).map(({ relation }) => relation)
  // Keeps i, the index of the pair, because this list is shorter than sites and the way back would
  // be lost.
  const silent = pairs.flatMap(({ claim, excerpt }, i) => {
    if (relations[i] !== 'says_nothing') return []
    const { pieceId } = worksheet.citations.find(({ n }) => n === sites[i]!.n)!
    const piece = ctx.pieces.find(({ id }) => id === pieceId)
    const offered = piece ? candidateSentences(ownText(piece), claim, LIMITS.sentencesPerPiece) : []
    // A sentence already in the excerpt was part of what the judge found silent, so it isn't
    // offered again.
    const sentences = offered.filter((sentence) => !excerpt.includes(sentence))
    return sentences.length > 0 ? [{ i, claim, sentences }] : []
  })
  const swaps = await betterSentences(silent, sites, judge, options)
  const contradicted = sites.filter((_, i) => relations[i] === 'contradicts')
  // Nothing is counted twice: swaps come only from pairs that said nothing.
  const borneOut = relations.filter((relation) => relation === 'supports').length + swaps.length
  if (swaps.length === 0 && borneOut === all.length) return worksheet

  // The steps below write into the worksheet, so they get a copy and the caller's stays as it was.
  const checked = structuredClone(worksheet)
  if (borneOut < all.length) checked.unchecked = true
  // Has to come before the marks: each notice inserted shifts the runs behind it, and the places
  // in swaps would no longer be true.
  swapPassages(checked, swaps)
  markAfter(checked, contradicted, wordingFor(ctx.language).worksheetRepair.contradictedSource)
  return checked
}

async function betterSentences(
  items: { i: number; claim: string; sentences: string[] }[],
  sites: readonly CitationSite[],
  judge: Judge,
  options: JudgeOptions,
): Promise<Swap[]> {
  if (items.length === 0) return []
  // A failure here leaves the passages as they are, and the silent pairs then count as not borne
  // out.
  const verdicts = await ask(judge, sentencesJudgment(items), options).catch(() => ({}))
  return readSentences(verdicts, items).flatMap((sentence, k) => (sentence ? { ...sites[items[k]!.i]!, sentence } : []))
}

/** A passage that another claim still leans on stays, and the better one comes after it. */
function swapPassages(worksheet: Worksheet, swaps: readonly Swap[]): void {
  const lists = runLists(worksheet)
  for (const [n, ofCitation] of Map.groupBy(swaps, (swap) => swap.n)) {
    const { excerpts } = worksheet.citations.find((citation) => citation.n === n)!
    // Taken before the loop, which may overwrite the first excerpt. Once that has happened, a
    // second sentence for the same citation is added behind it.
    const old = excerpts[0]!
    // Three marks for citation 2 with one swap means that two others still rely on the old
    // passage, so it is kept.
    const isCitedElsewhere = lists.flat().filter((run) => citeOf(run) === n).length > ofCitation.length
    for (const { list, run, sentence } of ofCitation) {
      if (!excerpts.includes(sentence)) {
        if (excerpts[0] === old && !isCitedElsewhere) excerpts[0] = sentence
        else excerpts.push(sentence)
      }
      const runs = lists[list]!
      // The nearest plain text before the mark may quote the old passage. The replacement is given
      // as a function so that a "$" in the sentence is taken literally.
      const before = runs.findLastIndex((inline, at) => at < run && typeof inline === 'string')
      const text = runs[before]
      if (typeof text === 'string') runs[before] = text.replace(`« ${old} »`, () => `« ${sentence} »`)
    }
  }
}

function markAfter(worksheet: Worksheet, sites: readonly CitationSite[], mark: string): void {
  const lists = runLists(worksheet)
  // From the last one back, so that the places of the others stay true.
  for (const { list, run } of sites.toReversed()) {
    const next = lists[list]![run + 1]
    // Marks that already have this notice behind them don't get a second one.
    const isMarked = typeof next === 'object' && 'em' in next && next.em === mark
    if (!isMarked) lists[list]!.splice(run + 1, 0, { em: mark })
  }
}

function citeOf(run: InlineRun): number | undefined {
  return typeof run === 'object' && 'cite' in run ? run.cite : undefined
}

/**
 * A citation has no text of its own, so it adds nothing to a claim.
 */
function runText(run: InlineRun): string {
  if (typeof run === 'string') return run
  if ('cite' in run) return ''
  if ('ref' in run) return run.ref
  return 'em' in run ? run.em : run.strong
}
