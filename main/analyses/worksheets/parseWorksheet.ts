import { z } from 'zod'
import { BLOCK_KINDS, PROPOSAL_KINDS } from './worksheetSchema.ts'

// What is accepted as a rewritten worksheet: a little more than the schema asks, since not every provider enforces it.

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

export function worksheetAnswer(raw: unknown): WorksheetAnswer | undefined {
  return AnswerZ.safeParse(raw).data
}
