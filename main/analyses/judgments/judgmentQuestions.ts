import type { ActionEntry, IsoDay } from '../../../core/siteRecords.ts'
import { sentences, terms } from '../../../core/search/search.ts'
import { normalize } from '../../../core/search/withoutAccents.ts'
import type { JudgmentQuestion, Questions, Verdict } from '../judges.ts'

// What the judgments share: how a question is put, the options that it offers, and how its verdict is read.

/** An action as a judge sees it. */
export interface JudgedAction {
  ref: string
  description: string
  owner: string
  trade: string
  deadline?: IsoDay
}

export interface Trade {
  code: string
  label: string
}

type Criteria = Record<string, string | null>
export type RegisterLine = Pick<ActionEntry, 'ref' | 'description' | 'owner' | 'tradeCode' | 'deadline' | 'status'>

const MAX_SENTENCES = 24
const PASSAGE_SENTENCES = 48
const MAX_PASSAGES = 16

export function choice(instructions: string, criteria: Criteria): JudgmentQuestion {
  return { type: 'choice', instructions, criteria }
}

export function noul(instructions: string, criteria?: { true: string; false: string }): JudgmentQuestion {
  return { type: 'noul', instructions, ...(criteria && { criteria }) }
}

/** The questions about each item of a list; `{i}` in their keys and texts becomes the item's place. */
export function aboutEach<Item>(
  items: readonly Item[],
  questionsOn: (item: Item) => Record<string, JudgmentQuestion | false>,
): Questions {
  const questions: Questions = {}
  for (const [i, item] of items.entries()) {
    const placed = (text: string): string => text.replaceAll('{i}', String(i))
    for (const [key, question] of Object.entries(questionsOn(item))) {
      if (question) questions[placed(key)] = { ...question, instructions: placed(question.instructions) }
    }
  }
  return questions
}

/** Options that stand for entries of the state, and the one for none of them. */
export function entryCriteria(keys: readonly string[], none: string): Criteria {
  return { ...Object.fromEntries(keys.map((key) => [key, null])), none }
}

export function sentenceCriteria(offered: readonly string[]): Criteria {
  const keys = offered.map((_, j) => `s${j}`)
  return entryCriteria(keys, 'No listed sentence does')
}

export function refCriteria(actions: readonly JudgedAction[]): Criteria {
  const options = actions.map(({ ref, description, owner, trade }) => [
    ref,
    `${description}${owner ? ` — ${owner}` : ''}${trade ? ` (${trade})` : ''}`,
  ])
  return { ...Object.fromEntries(options), none: 'None of the listed actions' }
}

export function tradeCriteria(trades: readonly Trade[]): Criteria {
  return Object.fromEntries(trades.map(({ code, label }) => [code, label]))
}

/** The option that was chosen with enough confidence; null for "none" too. */
export function chosen(verdict: Verdict | undefined, gate: number): string | null {
  return verdict?.type === 'choice' && verdict.choice !== 'none' && verdict.confidence >= gate ? verdict.choice : null
}

export function confidenceOf(verdict: Verdict | undefined): number {
  return verdict?.type === 'choice' ? verdict.confidence : 0
}

export function probabilityOf(verdict: Verdict | undefined): number | undefined {
  return verdict?.type === 'noul' ? verdict.noul : undefined
}

export function holds(verdict: Verdict | undefined, gate = 0.5): boolean {
  return (probabilityOf(verdict) ?? 0) >= gate
}

/** The entry that an option such as "s3" names. */
export function pickedSentence<Entry>(verdict: Verdict | undefined, offered: readonly Entry[], gate: number) {
  const option = chosen(verdict, gate)
  return option === null ? null : (offered[Number(option.slice(1))] ?? null)
}

export function openActions({ register }: { register: readonly RegisterLine[] }): JudgedAction[] {
  return register
    .filter(({ status }) => status === 'open')
    .map(({ ref, description, owner, tradeCode, deadline }) => ({
      ref,
      description,
      owner,
      trade: tradeCode,
      ...(deadline && { deadline }),
    }))
}

/** The sentences of a text that are offered to a judge: first those that share a term with the subject. */
export function candidateSentences(text: string, subject: string, cap = MAX_SENTENCES): string[] {
  const wanted = terms(subject)
  const near: string[] = []
  const others: string[] = []
  for (const sentence of sentences(text)) {
    if (near.length === cap) break
    const folded = normalize(sentence)
    if (wanted.some((term) => folded.includes(term))) near.push(sentence)
    else others.push(sentence)
  }
  return [...near, ...others].slice(0, cap)
}

export function passagesOf(text: string): string[][] {
  const all = sentences(text)
  const length = Math.min(MAX_PASSAGES, Math.ceil(all.length / PASSAGE_SENTENCES))
  return Array.from({ length }, (_, i) => all.slice(i * PASSAGE_SENTENCES, (i + 1) * PASSAGE_SENTENCES))
}
