/*
 * Compares two versions of a worksheet and tells which sections were added, rewritten, dropped or
 * left alone. Sections are matched by title and then compared by text; citations and proposals are
 * turned into string keys and compared in order. The key functions decide what counts as a change,
 * since whatever they leave out or level goes unnoticed.
 */
import { inlineText } from '../../core/worksheets/worksheetAsText.ts'
import type {
  Worksheet,
  WorksheetBlock,
  WorksheetCitation,
  WorksheetProposal,
  WorksheetSection,
} from '../../core/worksheetRecords.ts'

export interface WorksheetComparison {
  /** Those of the second version in their order, then those that it dropped. */
  sections: SectionChange[]
  /**
   * Wider than the section marks: the title, the citations and the proposals must also agree.
   */
  unchanged: boolean
  citations: { before: number; after: number }
  proposals: { before: number; after: number }
}

export interface SectionChange {
  kind: 'added' | 'unchanged' | 'rewritten' | 'removed'
  /**
   * The title as written, number included; for a removed section it comes from the first version.
   */
  title: string
}

/** What a model's review changed, section by section, on the text as it is read. */
export function compareWorksheets(before: Worksheet, after: Worksheet): WorksheetComparison {
  // When two sections share a key, the later one's text is kept.
  const earlier = new Map(before.sections.map((section) => [sectionKey(section), sectionText(section)]))
  const later = new Set(after.sections.map(sectionKey))
  const sections = after.sections.map((section): SectionChange => {
    const { title } = section
    const text = earlier.get(sectionKey(section))
    // Tested against undefined, because a section without text yields '' and is still a match.
    if (text === undefined) return { kind: 'added', title }
    return { kind: text === sectionText(section) ? 'unchanged' : 'rewritten', title }
  })
  for (const section of before.sections) {
    if (!later.has(sectionKey(section))) sections.push({ kind: 'removed', title: section.title })
  }
  return {
    sections,
    unchanged:
      sections.every(({ kind }) => kind === 'unchanged') &&
      sameContent(before.citations.map(citationKey), after.citations.map(citationKey)) &&
      sameContent(before.proposals.map(proposalKey), after.proposals.map(proposalKey)) &&
      before.title.trim() === after.title.trim(),
    citations: { before: before.citations.length, after: after.citations.length },
    proposals: { before: before.proposals.length, after: after.proposals.length },
  }
}

/**
 * `dash` goes before each list item. The comparison passes '' so that turning paragraphs into a
 * list with the same words is not a rewrite.
 */
export function blockText(block: WorksheetBlock, dash = '— '): string {
  switch (block.kind) {
    case 'p':
      return inlineText(block.inline)
    case 'list':
      return block.items.map((item) => dash + inlineText(item)).join('\n')
    case 'table':
      return block.rows.map((row) => row.map(inlineText).join(' | ')).join('\n')
    case 'empty':
      return block.text
  }
}

/**
 * Drops a leading number with its dot or bracket, then case: '1. Réponse' and '1) RÉPONSE' both
 * become 'réponse'. A renumbered section thus keeps its match.
 */
function sectionKey({ title }: WorksheetSection): string {
  return normalise(title.replace(/^\s*\d+[.)]\s*/, ''))
}

/**
 * Blanks are levelled but case is kept, so 'Le' turned into 'le' is a rewrite.
 */
function sectionText({ blocks }: WorksheetSection): string {
  return collapsed(blocks.map((block) => blockText(block, '')).join('\n'))
}

/**
 * The number `n` is left out and the excerpts are sorted, so neither renumbering nor their order
 * counts.
 */
function citationKey({ pieceId, excerpts }: WorksheetCitation): string {
  return [normalise(pieceId), ...excerpts.map(normalise).toSorted()].join('§')
}

/**
 * `id` and `status` are left out. The cited numbers are sorted as numbers, on a copy, so [2, 1]
 * equals [1, 2].
 */
function proposalKey(proposal: WorksheetProposal): string {
  const cites = proposal.cites.toSorted((a, b) => a - b).join(',')
  return [proposal.kind, ...contentOf(proposal).map(normalise), cites].join('|')
}

/**
 * A field that is not listed here can change without being noticed.
 */
function contentOf(proposal: WorksheetProposal): string[] {
  switch (proposal.kind) {
    case 'postpone':
      return [proposal.ref, proposal.newDeadline, proposal.reason]
    case 'close':
      return [proposal.ref, proposal.reason]
    case 'create':
      return [proposal.description, proposal.tradeCode, proposal.owner, proposal.deadline]
    case 'reminder':
      return [proposal.to, proposal.toName, proposal.company, proposal.subject, proposal.body, proposal.refs.join(',')]
    case 'archive':
      return [proposal.title, proposal.text]
  }
}

/**
 * Position counts: the same keys in another order are a change.
 */
function sameContent(a: string[], b: string[]): boolean {
  return a.length === b.length && a.every((key, index) => key === b[index])
}

function normalise(text: string): string {
  return collapsed(text).toLowerCase()
}

function collapsed(text: string): string {
  return text.replace(/\s+/g, ' ').trim()
}
