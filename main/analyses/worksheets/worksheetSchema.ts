/*
 * Describes the JSON a model must return for a worksheet, and converts a worksheet into that same
 * form. Blocks, runs and proposals are each one flat object with the members of all their kinds,
 * null where a kind has no use for them. asAnswer reads the members from the schemas themselves,
 * so one added there appears in its output too.
 */
import type { InlineRun, Worksheet, WorksheetBlock, WorksheetProposal } from '../../../core/worksheetRecords.ts'
import { listOf, NULLABLE_STRING, oneOf, orNull, type Schema, STRING, strict } from '../answerSchema.ts'

// The shape of a rewritten worksheet, as a model is held to it.

export const BLOCK_KINDS = ['p', 'list', 'table', 'empty'] as const
/**
 * A new kind also needs its members in PROPOSAL_SCHEMA and its mention in the system prompt.
 */
export const PROPOSAL_KINDS = ['postpone', 'close', 'create', 'reminder', 'archive'] as const

const INTEGER = { type: 'integer' }

const INLINE_SCHEMA = strict({
  t: NULLABLE_STRING,
  cite: { type: ['integer', 'null'] },
  ref: NULLABLE_STRING,
  em: NULLABLE_STRING,
  strong: NULLABLE_STRING,
})
const INLINES = listOf(INLINE_SCHEMA)

const BLOCK_SCHEMA = strict({
  kind: oneOf(BLOCK_KINDS),
  inline: orNull(INLINES),
  items: orNull(listOf(INLINES)),
  columns: orNull(listOf(STRING)),
  rows: orNull(listOf(listOf(INLINES))),
  text: NULLABLE_STRING,
})

/**
 * The kind does not restrict the other members here: the schema alone would accept a "close" with
 * a subject. Only `cites` and `kind` cannot be null.
 */
const PROPOSAL_SCHEMA = strict({
  kind: oneOf(PROPOSAL_KINDS),
  ref: NULLABLE_STRING,
  newDeadline: NULLABLE_STRING,
  reason: NULLABLE_STRING,
  description: NULLABLE_STRING,
  tradeCode: NULLABLE_STRING,
  owner: NULLABLE_STRING,
  deadline: NULLABLE_STRING,
  to: NULLABLE_STRING,
  toName: NULLABLE_STRING,
  company: NULLABLE_STRING,
  subject: NULLABLE_STRING,
  body: NULLABLE_STRING,
  refs: orNull(listOf(STRING)),
  title: NULLABLE_STRING,
  cites: listOf(INTEGER),
})

export const WORKSHEET_RESPONSE_SCHEMA = strict({
  title: STRING,
  subtitle: NULLABLE_STRING,
  sections: listOf(strict({ title: STRING, blocks: listOf(BLOCK_SCHEMA) })),
  citations: listOf(strict({ n: INTEGER, pieceId: STRING, excerpts: listOf(STRING) })),
  proposals: listOf(PROPOSAL_SCHEMA),
})

/**
 * Proposals may be partial, since asAnswer fills in what they lack.
 */
type Written = Pick<Worksheet, 'title' | 'subtitle' | 'sections' | 'citations'> & {
  proposals: Partial<WorksheetProposal>[]
}

/** A worksheet as a model has to write it: with every member of the schema, most of them null. */
export function asAnswer({ title, subtitle, sections, citations, proposals }: Written): object {
  // A plain string becomes a run with `t`: "Bonjour" gives t "Bonjour" and null for cite, ref, em
  // and strong.
  const runs = (list: InlineRun[]) =>
    list.map((run) => filled(INLINE_SCHEMA, typeof run === 'string' ? { t: run } : run))
  // The converted runs come after the spread so that they replace the block's own; columns and
  // text pass through unchanged.
  const answered = (block: WorksheetBlock) =>
    filled(BLOCK_SCHEMA, {
      ...block,
      ...(block.kind === 'p' && { inline: runs(block.inline) }),
      ...(block.kind === 'list' && { items: block.items.map(runs) }),
      ...(block.kind === 'table' && { rows: block.rows.map((row) => row.map(runs)) }),
    })
  // The empty `cites` comes first, so a proposal's own list wins and one without it still avoids
  // null.
  return {
    title,
    subtitle: subtitle ?? null,
    sections: sections.map(({ title, blocks }) => ({ title, blocks: blocks.map(answered) })),
    citations,
    proposals: proposals.map((proposal) => filled(PROPOSAL_SCHEMA, { cites: [], ...proposal })),
  }
}

/**
 * The schema decides the members and their order: what it doesn't name is dropped, what is missing
 * or undefined becomes null, and an empty string or zero is kept.
 */
function filled({ properties }: Schema, given: Record<string, unknown>): object {
  return Object.fromEntries(Object.keys(properties as object).map((member) => [member, given[member] ?? null]))
}
