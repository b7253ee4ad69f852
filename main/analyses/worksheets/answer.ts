/*
 * Describes a rewritten worksheet as a JSON schema to constrain the model, and again in zod to
 * check what came back. Both take their kinds from the same two lists, but the other members are
 * written out twice, so a change to one side has to be made on the other. Blocks, runs and
 * proposals are flat, with nullable members for what only some kinds use; neither description ties
 * a kind to its members.
 */
import { z } from 'zod'
import { listOf, NULLABLE_STRING, oneOf, orNull, STRING, strict } from '../answers.ts'

// The shape of a rewritten worksheet, twice: as a model is held to it, and as it is accepted from one that was not.

const BLOCK_KINDS = ['p', 'list', 'table', 'empty'] as const
const PROPOSAL_KINDS = ['postpone', 'close', 'create', 'reminder', 'archive'] as const

const INTEGER = { type: 'integer' }

/**
 * One shape serves every sort of run: a citation fills cite and leaves the others null, plain text
 * fills t.
 */
const INLINE_SCHEMA = strict({
  t: NULLABLE_STRING,
  cite: { type: ['integer', 'null'] },
  ref: NULLABLE_STRING,
  em: NULLABLE_STRING,
  strong: NULLABLE_STRING,
})
const INLINES = listOf(INLINE_SCHEMA)

/**
 * A table whose rows are null still fits, so whoever reads a block must check the member that its
 * kind needs.
 */
const BLOCK_SCHEMA = strict({
  kind: oneOf(BLOCK_KINDS),
  inline: orNull(INLINES),
  items: orNull(listOf(INLINES)),
  columns: orNull(listOf(STRING)),
  rows: orNull(listOf(listOf(INLINES))),
  text: NULLABLE_STRING,
})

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
 * Accepts null and a missing member alike, since a model not held to the schema may leave out what
 * it doesn't use.
 */
const text = z.string().nullish()
const texts = z.array(z.string())

const InlineZ = z.object({ t: text, cite: z.int().nullish(), ref: text, em: text, strong: text })
const runs = z.array(InlineZ)

const BlockZ = z.object({
  kind: z.enum(BLOCK_KINDS),
  inline: runs.nullish(),
  items: z.array(runs).nullish(),
  columns: texts.nullish(),
  rows: z.array(z.array(runs)).nullish(),
  text,
})

/**
 * Missing cites become an empty list, but null cites are refused: the default stands in for
 * undefined only.
 */
const ProposalZ = z.object({
  kind: z.enum(PROPOSAL_KINDS),
  ref: text,
  newDeadline: text,
  reason: text,
  description: text,
  tradeCode: text,
  owner: text,
  deadline: text,
  to: text,
  toName: text,
  company: text,
  subject: text,
  body: text,
  refs: texts.nullish(),
  title: text,
  cites: z.array(z.int()).default([]),
})

/**
 * An empty worksheet title is refused, while a section's title may be empty.
 */
const AnswerZ = z.object({
  title: z.string().min(1),
  subtitle: text,
  sections: z.array(z.object({ title: z.string(), blocks: z.array(BlockZ) })),
  citations: z.array(z.object({ n: z.int(), pieceId: z.string(), excerpts: texts })),
  proposals: z.array(ProposalZ),
})

export type AnswerRun = z.infer<typeof InlineZ>
export type AnswerBlock = z.infer<typeof BlockZ>
export type AnswerProposal = z.infer<typeof ProposalZ>
export type WorksheetAnswer = z.infer<typeof AnswerZ>

/**
 * Accepted whole or not at all: one block of an unknown kind makes the result undefined. It
 * doesn't throw.
 */
export function worksheetAnswer(raw: unknown): WorksheetAnswer | undefined {
  return AnswerZ.safeParse(raw).data
}
