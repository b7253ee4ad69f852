/*
 * Builds the question of whether one mail concerns one construction site, and reads the verdict
 * back as a probability; the `about` key ties the two together.
 */
import type { Judgment, Verdicts } from '../judges.ts'
import { noul, probabilityOf } from './judgmentQuestions.ts'

/** How much of a mail's text is shown. */
export const MAIL_LENGTH = 1500

export interface JudgedSite {
  code: string
  name: string
}

export function mailRelevanceJudgment(
  site: JudgedSite,
  { from, subject, text }: { from?: string; subject?: string; text: string },
): Judgment {
  const about = noul(
    'Is `message` about the construction site `site` — its works, its planning, its meetings, its documents, its stakeholders acting on it?',
    {
      true: 'The message concerns this site, by name, by code, by its works or its meetings',
      false: 'The message concerns another site, a different matter, or nothing site-related',
    },
  )
  // An absent or empty sender or subject is left out of the state, and a text of 2000 characters
  // is cut to its first 1500.
  const message = { ...(from && { from }), ...(subject && { subject }), text: text.slice(0, MAIL_LENGTH) }
  return { state: { site, message }, questions: { about } }
}

/**
 * Null means that no probability came back, which a caller can tell apart from a probability of 0.
 */
export function readMailRelevance(verdicts: Verdicts): number | null {
  return probabilityOf(verdicts.about) ?? null
}
