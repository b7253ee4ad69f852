import type { Piece } from '../siteRecords.ts'
import type { Wording } from '../wording/wording.ts'
import type {
  InlineRun,
  ProposalContent,
  WorksheetBlock,
  WorksheetCitation,
  WorksheetProposal,
  WorksheetSection,
  FactFamily,
  JudgedFacts,
} from '../worksheetRecords.ts'

/** A worksheet being written. It numbers the citations, one for each piece, and the proposals. */
export class Rewrite {
  readonly worksheetId: string
  readonly sections: WorksheetSection[] = []
  readonly citations: WorksheetCitation[] = []
  readonly readPieces = new Set<string>()
  proposals: WorksheetProposal[] = []
  propCount = 0
  private readonly citationOf = new Map<string, WorksheetCitation>()

  constructor(worksheetId: string) {
    this.worksheetId = worksheetId
  }

  section(title: string, blocks: WorksheetBlock[]): void {
    this.sections.push({ title, blocks })
  }

  read(pieces: readonly Piece[]): void {
    for (const piece of pieces) this.readPieces.add(piece.id)
  }

  /** Gives the number of a piece's citation, and keeps the passage that the worksheet leans on. */
  cite(piece: Piece, excerpt?: string): number {
    this.readPieces.add(piece.id)
    let citation = this.citationOf.get(piece.id)
    if (!citation) {
      citation = { n: this.citations.length + 1, pieceId: piece.id, excerpts: [] }
      this.citations.push(citation)
      this.citationOf.set(piece.id, citation)
    }
    if (excerpt && !citation.excerpts.includes(excerpt)) citation.excerpts.push(excerpt)
    return citation.n
  }

  /** Proposes once for each action or new description. A repeated proposal is given back but not kept. */
  prop(proposal: ProposalContent & { cites: number[] }): WorksheetProposal {
    this.propCount += 1
    const complete: WorksheetProposal = {
      ...proposal,
      id: `${this.worksheetId}-p${this.propCount}`,
      status: 'proposed',
    }
    if (!this.proposals.some((kept) => proposesTheSame(kept, complete))) this.proposals.push(complete)
    return complete
  }
}

function proposesTheSame(a: WorksheetProposal, b: WorksheetProposal): boolean {
  if (a.kind === 'create') return b.kind === 'create' && a.description === b.description
  return (a.kind === 'postpone' || a.kind === 'close') && a.kind === b.kind && a.ref === b.ref
}

/** A list, or the sentence that says why there is none. */
export function listOr(emptyText: string, items: InlineRun[][]): WorksheetBlock {
  return items.length > 0 ? { kind: 'list', items } : { kind: 'empty', text: emptyText }
}

/** Where nothing else was found than these, which don't answer for the site, the worksheet says so. */
export function leftOut({ sheet }: Wording, offTopic: readonly unknown[]): WorksheetBlock[] {
  return offTopic.length > 0 ? [{ kind: 'empty', text: sheet.offTopicLeftOut }] : []
}

/** References as links, separated by commas. */
export function joinedRefs(refs: readonly string[]): InlineRun[] {
  return refs.flatMap((ref, index) => (index > 0 ? [', ', { ref }] : [{ ref }]))
}

export function capitalize(text: string): string {
  return text.charAt(0).toUpperCase() + text.slice(1)
}

/** Nothing found, not read yet and partly read are three answers: a worksheet claims no check that did not run. */
export function nothingFound(
  facts: JudgedFacts | undefined,
  needed: readonly FactFamily[],
  texts: { found: string; unread: string; partial: string },
): WorksheetBlock {
  const judged = needed.filter((family) => facts?.read?.includes(family)).length
  const text = judged === needed.length ? texts.found : judged === 0 ? texts.unread : texts.partial
  return { kind: 'empty', text }
}
