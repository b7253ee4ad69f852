import { ownText } from '../../../core/search/dropQuotesAndSignatures.ts'
import { excerpt } from '../../../core/search/search.ts'
import { wordingFor } from '../../../core/wording/wording.ts'
import type {
  InlineRun,
  Worksheet,
  WorksheetBlock,
  WorksheetCitation,
  WorksheetContext,
  WorksheetSection,
} from '../../../core/worksheetRecords.ts'
import { type AnswerBlock, type AnswerRun, type WorksheetAnswer, worksheetAnswer } from './parseWorksheet.ts'
import { type Corpus, corpusOf, verbatimExcerpt } from './verbatimExcerpts.ts'
import { repairProposals } from './modelProposals.ts'

// A model's worksheet is never taken as it stands: what cannot be tied to a piece or to the register is dropped or marked.

const MAX_SECTIONS = 10
const MAX_BLOCKS = 12
const MAX_EXCERPTS = 3

interface Sources {
  citations: WorksheetCitation[]
  /** The model's numbers, and what they are in the worksheet. */
  renumbered: Map<number, number>
  /** The model's numbers whose piece, or one of whose passages, does not exist. */
  unverified: Set<number>
}

/** Nothing when the answer has another shape, or when no section is left of it. */
export function repairWorksheet(
  raw: unknown,
  ctx: WorksheetContext,
  draft: Worksheet,
  model: string,
): Worksheet | undefined {
  const answer = worksheetAnswer(raw)
  if (!answer) return undefined
  const sources = repairCitations(answer.citations, ctx, draft.question)
  const runsOf = runRepair(sources, ctx)
  const sections = answer.sections
    .slice(0, MAX_SECTIONS)
    .map(({ title, blocks }) => ({
      title: title.trim() || '—',
      blocks: blocks.slice(0, MAX_BLOCKS).flatMap((block) => repairBlock(block, runsOf) ?? []),
    }))
    .filter(({ blocks }) => blocks.length > 0)
  if (sections.length === 0) return undefined

  const { citations, unverified } = sources
  // The model wasn't shown what the draft left out.
  const leftOut = wordingFor(ctx.language).sheet.offTopicLeftOut
  const tells = (some: WorksheetSection[]) => JSON.stringify(some).includes(leftOut)
  if (tells(draft.sections) && !tells(sections)) sections[0]!.blocks.push({ kind: 'empty', text: leftOut })
  // They may bring sources of the draft along.
  const proposals = repairProposals(answer.proposals, ctx, draft, sources)
  return {
    ...draft,
    title: answer.title.trim(),
    ...(answer.subtitle && { subtitle: answer.subtitle }),
    sections,
    citations,
    proposals,
    readPieces: [...new Set([...draft.readPieces, ...citations.map(({ pieceId }) => pieceId)])],
    model,
    // A citation that only a proposal leans on has no place for a mark.
    ...(unverified.size > 0 && { unchecked: true }),
  }
}

/** One citation for each piece, numbered in the order in which they come, with the passages that the piece holds. */
function repairCitations(given: WorksheetAnswer['citations'], ctx: WorksheetContext, question: string): Sources {
  const pieces = new Map(ctx.pieces.map((piece) => [piece.id, piece]))
  const corpora = new Map<string, Corpus>()
  const kept = new Map<string, WorksheetCitation>()
  const renumbered = new Map<number, number>()
  const unverified = new Set<number>()

  for (const { n, pieceId, excerpts } of given) {
    const piece = pieces.get(pieceId)
    if (!piece) {
      unverified.add(n)
      continue
    }
    const corpus = corpora.get(pieceId) ?? corpusOf(piece)
    corpora.set(pieceId, corpus)
    if (excerpts.some((passage) => !verbatimExcerpt(passage, corpus))) unverified.add(n)
    if (renumbered.has(n)) continue

    const passages = excerpts.filter(Boolean)
    const earlier = kept.get(pieceId)
    if (earlier) earlier.excerpts.push(...passages)
    else kept.set(pieceId, { n: kept.size + 1, pieceId, excerpts: passages.slice(0, MAX_EXCERPTS) })
    renumbered.set(n, earlier?.n ?? kept.size)
  }

  const citations = [...kept.values()].map(({ n, pieceId, excerpts }) => {
    const found = excerpts.flatMap((passage) => verbatimExcerpt(passage, corpora.get(pieceId)!) ?? [])
    const passages = found.length > 0 ? found : [excerpt(question, ownText(pieces.get(pieceId)!))]
    return { n, pieceId, excerpts: [...new Set(passages)].filter(Boolean).slice(0, MAX_EXCERPTS) }
  })
  return { citations, renumbered, unverified }
}

type RunRepair = (runs: AnswerRun[] | null | undefined) => InlineRun[]

function runRepair({ renumbered, unverified }: Sources, { register, language }: WorksheetContext): RunRepair {
  const refs = new Set(register.map(({ ref }) => ref))
  const mark = wordingFor(language).worksheetRepair.unverifiedSource

  function besideText({ cite, ref, em, strong }: AnswerRun): InlineRun[] {
    if (typeof cite === 'number') {
      const n = renumbered.get(cite)
      if (n === undefined) return [{ em: mark }]
      return unverified.has(cite) ? [{ cite: n }, { em: mark }] : [{ cite: n }]
    }
    if (ref) return [refs.has(ref) ? { ref } : ref]
    if (em) return [{ em }]
    return strong ? [{ strong }] : []
  }
  return (runs) => (runs ?? []).flatMap((run) => [...(run.t ? [run.t] : []), ...besideText(run)])
}

/** Nothing for a block that would show nothing. */
function repairBlock(block: AnswerBlock, runsOf: RunRepair): WorksheetBlock | undefined {
  switch (block.kind) {
    case 'p': {
      const inline = runsOf(block.inline)
      return inline.length > 0 ? { kind: 'p', inline } : undefined
    }
    case 'list': {
      const items = (block.items ?? []).map(runsOf).filter((item) => item.length > 0)
      return items.length > 0 ? { kind: 'list', items } : undefined
    }
    case 'table': {
      const columns = block.columns ?? []
      const rows = (block.rows ?? []).filter((row) => row.length > 0).map((row) => row.map(runsOf))
      return columns.length > 0 && rows.length > 0 ? { kind: 'table', columns, rows } : undefined
    }
    case 'empty':
      return block.text ? { kind: 'empty', text: block.text } : undefined
  }
}
