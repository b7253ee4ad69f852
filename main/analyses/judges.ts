/*
 * Puts a set of keyed questions to a model and returns one checked verdict under each key.
 * `judgeFor` picks the route: a transport that can decide gets all questions in one request, any
 * other is asked through chat completions in chunks, under a JSON schema built for each chunk.
 * Both routes end in `readAnswers`, which walks the questions and hands each answer to the reader
 * of its route. The first answer that breaks a rule throws, and the whole call fails with it.
 */
import { failureOf, refuse } from '../../core/failureCodes.ts'
import { isRecord } from '../../core/json.ts'
import type { ModelMessage, Transport } from '../models/askProvider.ts'
import { oneOf, parseAnswer, request, type Schema, strict, STRING, type Usage } from './answerSchema.ts'

// A judge puts closed questions to a model. It answers every one of them or fails: there is no default verdict.

export type JudgmentQuestion =
  /** An option without a description stands for the entry of the state that its key names. */
  | { type: 'choice'; instructions: string; criteria: Record<string, string | null> }
  /** A statement, to be judged true or false. */
  | { type: 'noul'; instructions: string; criteria?: { true: string; false: string } }
  | { type: 'score'; instructions: string; criteria: string[] }

/**
 * The keys are the caller's own and come back unchanged on the verdicts.
 */
export type Questions = Record<string, JudgmentQuestion>

export interface Judgment {
  /** The material, exactly as the model is to see it. */
  state: Record<string, unknown>
  questions: Questions
}

/**
 * Keyed by option for a choice, and by level number written as text ('0', '1') for a score.
 */
type Probabilities = Record<string, number>

/**
 * A `noul` is the probability that the statement holds, not a yes or no. A `score` may fall
 * between two levels, as 1.4 does.
 */
export type Verdict =
  | { type: 'choice'; choice: string; probabilities: Probabilities; confidence: number }
  | { type: 'noul'; noul: number }
  | { type: 'score'; score: number; probabilities: Probabilities; confidence: number }

export type Verdicts = Record<string, Verdict>

/**
 * A chat judge hands the same options to each of its completions, so `timeoutMs` is given per
 * chunk and not for the whole set.
 */
export type JudgeOptions = Usage & { name: string; timeoutMs: number }

export interface Judge {
  id: string
  /** Its probabilities are measured, not a chat model's opinion of itself. */
  calibrated: boolean
  decide(state: Judgment['state'], questions: Questions, options: JudgeOptions): Promise<Verdicts>
}

export const JUDGE_TIMEOUT_MS = 30_000

/** Questions in one completion. */
const CHAT_CHUNK = 12

/** Providers refuse a strict schema that lists more options than this in all. */
const MOST_OPTIONS = 500

/**
 * The field names and the numbering from 0 are a contract with `chatSchema` and `readChatAnswer`:
 * change one and the others must follow.
 */
const CHAT_JUDGE_SYSTEM_PROMPT = [
  'You are Quillbeam’s judge. The user message is a JSON object: `state` is the material to judge, `questions` is a map of typed questions about it.',
  'Answer every question, in the required JSON shape, from the state and from each question’s own instructions and criteria — nothing else. Question ids are for the software; the meaning is in the instructions.',
  'For a "choice", pick exactly one option among its criteria keys and give "confidence": your probability, between 0 and 1, that this option is the right one.',
  'For a "noul", give "probability": your probability, between 0 and 1, that the statement holds — near 0 is no, near 1 is yes, 0.5 is genuinely undecided.',
  'For a "score", pick the "level" whose description fits best (levels are numbered from 0, in the order given) and give "confidence".',
  'Judge literally: what the text states, not what it might mean. A number, a date, a name or an outcome that differs is a difference. Do not explain.',
].join('\n')

export function judgeFor(transport: Transport): Judge {
  return transport.decide ? decisionJudge(transport) : chatJudge(transport)
}

export function ask(judge: Judge, { state, questions }: Judgment, options: JudgeOptions): Promise<Verdicts> {
  return judge.decide(state, questions, options)
}

export function decisionJudge(transport: Transport): Judge {
  // Checked when the judge is made, so that a wrong transport fails before any question is put.
  if (!transport.decide) refuse('transport_sans_decisions')
  return {
    id: transport.id,
    calibrated: true,
    async decide(state, questions, options) {
      // The check above lies outside this function, and the compiler does not carry it in here,
      // hence the assertion.
      const { answers } = await transport.decide!(state, questions, options)
      return readAnswers(answers, questions, readDecision)
    },
  }
}

function chatJudge(transport: Pick<Transport, 'id' | 'complete'>): Judge {
  return {
    id: `${transport.id} (chat)`,
    calibrated: false,
    async decide(state, questions, options) {
      const all = Object.entries(questions)
      const verdicts: Verdicts = {}
      // Chunks go one after the other. 25 questions are cut at 0, 12 and 24, and an empty set
      // never enters the loop. If a later chunk fails, the verdicts already gathered are lost with
      // the call.
      for (let from = 0; from < all.length; from += CHAT_CHUNK) {
        const chunk = Object.fromEntries(all.slice(from, from + CHAT_CHUNK))
        // The schema and the budget come after the spread, so they win over fields of the same
        // name in the options.
        const call = { ...options, schema: chatSchema(chunk), maxTokens: chatBudget(chunk) }
        const text = await transport.complete(chatMessages(state, chunk), call)
        // `*` stands in the code for the whole answer, as no single question is at fault. Chunks
        // share no key, so no verdict overwrites another.
        Object.assign(verdicts, readChatAnswers(parseAnswer(text, 'judge_invalid_answer:*:not_json'), chunk))
      }
      return verdicts
    },
  }
}

function chatMessages(state: Judgment['state'], questions: Questions): ModelMessage[] {
  // The full state is repeated with every chunk, since each completion stands alone.
  return request(CHAT_JUDGE_SYSTEM_PROMPT, JSON.stringify({ state, questions }))
}

function chatBudget(questions: Questions): number {
  // Room grows with the questions: twelve get 3800 tokens. The ceiling would only be met from 94
  // questions on.
  return Math.min(16_000, 2000 + 150 * Object.keys(questions).length)
}

const NUMBER = { type: 'number' }

function chatSchema(questions: Questions): Schema {
  // A choice that comes as plain text is still checked against its options when it is read.
  const listed = Object.values(questions).flatMap(optionsOf).length <= MOST_OPTIONS
  // Past the limit only choices lose their list. Levels stay listed, though they count towards the
  // total.
  const answerTo = (question: JudgmentQuestion): Schema => {
    if (question.type === 'noul') return strict({ probability: NUMBER })
    if (question.type === 'score') return strict({ level: oneOf(optionsOf(question)), confidence: NUMBER })
    return strict({ choice: listed ? oneOf(optionsOf(question)) : STRING, confidence: NUMBER })
  }
  return strict(Object.fromEntries(Object.entries(questions).map(([key, question]) => [key, answerTo(question)])))
}

/** The keys of a choice's options, or the numbers of a score's levels. */
function optionsOf(question: JudgmentQuestion): string[] {
  // On an array `Object.keys` gives the indexes as text, so three criteria yield '0', '1' and '2'.
  // A noul has nothing to list and adds nothing to the total.
  return question.type === 'noul' ? [] : Object.keys(question.criteria)
}

/**
 * Turns one answer, already known to be a record, into a verdict, or throws.
 */
type Reader = (key: string, question: JudgmentQuestion, answer: Record<string, unknown>) => Verdict

function readAnswers(answers: Record<string, unknown>, questions: Questions, read: Reader): Verdicts {
  // Walking the questions rather than the answers makes a missing answer fail and leaves out one
  // that nobody asked for.
  const verdicts = Object.entries(questions).map(([key, question]): [string, Verdict] => {
    const answer = answers[key]
    if (!isRecord(answer)) throw invalid(key, 'missing')
    return [key, read(key, question, answer)]
  })
  return Object.fromEntries(verdicts)
}

const readDecision: Reader = (key, question, { noul, probabilities: given, confidence, choice, score }) => {
  if (question.type === 'noul') {
    if (!unit(noul)) throw invalid(key, 'noul')
    return { type: 'noul', noul }
  }
  // One code covers both a missing distribution and a confidence outside 0 to 1.
  if (!isRecord(given) || !unit(confidence)) throw invalid(key, 'distribution')
  // Each share is checked by itself. Their sum is not, and an empty record passes, so callers
  // cannot count on an entry for the chosen option.
  if (!Object.values(given).every(unit)) throw invalid(key, 'probability')
  const probabilities = given as Probabilities
  if (question.type === 'choice') {
    if (!isOption(choice, question)) throw invalid(key, 'choice')
    return { type: 'choice', choice, probabilities, confidence }
  }
  // A fraction is expected here, so the score is not compared with the level numbers.
  if (typeof score !== 'number' || !Number.isFinite(score)) throw invalid(key, 'score')
  return { type: 'score', score, probabilities, confidence }
}

function readChatAnswers(answers: unknown, questions: Questions): Verdicts {
  if (!isRecord(answers)) throw invalid('*', 'not_an_object')
  return readAnswers(answers, questions, readChatAnswer)
}

const readChatAnswer: Reader = (key, question, { probability, choice, level, confidence }) => {
  if (question.type === 'noul') {
    if (!unit(probability)) throw invalid(key, 'probability')
    return { type: 'noul', noul: probability }
  }
  // The schema lists levels as text, but a model may still send a number: 2 and '2' both become
  // '2'.
  const winner = question.type === 'choice' ? choice : typeof level === 'number' ? String(level) : level
  if (!isOption(winner, question)) throw invalid(key, question.type === 'choice' ? 'choice' : 'level')
  if (!unit(confidence)) throw invalid(key, 'confidence')
  // The winner has to be a known option by now, or no entry would receive the confidence.
  const probabilities = spread(optionsOf(question), winner, confidence)
  if (question.type === 'choice') return { type: 'choice', choice: winner, probabilities, confidence }
  // The mean of the levels, weighted by their shares. Confidence 0.6 in level 2 of three gives
  // 0.2, 0.2 and 0.6, hence 1.4.
  const score = Object.entries(probabilities).reduce((sum, [number, share]) => sum + Number(number) * share, 0)
  return { type: 'score', score, probabilities, confidence }
}

/** The winner gets the confidence, and the other options share the rest. */
function spread(options: string[], winner: string, confidence: number): Probabilities {
  // With no other option to take the rest, the division below would be by zero.
  if (options.length === 1) return { [winner]: 1 }
  // Confidence 0.7 among four options leaves 0.3 for three, about 0.1 each.
  const rest = (1 - confidence) / (options.length - 1)
  return Object.fromEntries(options.map((option) => [option, option === winner ? confidence : rest]))
}

function isOption(value: unknown, question: JudgmentQuestion): value is string {
  // Looking in the list of own keys keeps out inherited names such as `constructor`, which `in`
  // would accept.
  return typeof value === 'string' && optionsOf(question).includes(value)
}

function unit(value: unknown): value is number {
  // Both ends are allowed, and NaN fails the comparisons.
  return typeof value === 'number' && value >= 0 && value <= 1
}

/**
 * Returns the error and leaves the `throw` to the caller, which lets the compiler narrow the types
 * after each check.
 */
function invalid(key: string, reason: string): Error {
  return failureOf(`judge_invalid_answer:${key}:${reason}`)
}
