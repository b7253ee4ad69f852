import { refuse } from '../failureCodes.ts'

const LONGEST_QUESTION = 400

export function normalizeQuestion(rawQuestion: string): string {
  const asked = rawQuestion.replace(/\s+/g, ' ').trim().slice(0, LONGEST_QUESTION)
  if (!asked) refuse('question_vide')
  return asked
}
