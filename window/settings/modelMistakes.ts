/*
 * Holds the measurements shown in the guide on what models get wrong and right, together with the
 * keys of its texts. Title, body and value of a measurement are text keys too, built by told,
 * while system and corpus are shown data. The two functions prepare the days for display.
 */
import { formatDate, isValidIsoDate } from '../../core/dates.ts'
import type { Language } from '../../core/siteRecords.ts'

// What models were measured to get wrong and right. The texts are keys of the guides' texts.

interface LiteracyMeasurement {
  id: string
  measuredOn: string
  system: string
  corpus: string
  value: string
  title: string
  body: string
}

export const LITERACY_REVISION = '2026-09-21'

/**
 * Calls told while the module loads, which works because function declarations are hoisted; a
 * const arrow function would fail here.
 */
export const LITERACY_MEASUREMENTS: readonly LiteracyMeasurement[] = [
  { id: 'transcription', measuredOn: '2026-07-18', system: 'Azure Speech batch', corpus: 'f5-jargon', ...told('i1') },
  { id: 'citations', measuredOn: '2026-09-05', system: 'Azure OpenAI gpt-5-mini', corpus: 'KPR', ...told('i2') },
  { id: 'answers', measuredOn: '2026-09-05', system: 'Azure OpenAI gpt-5-mini', corpus: 'KPR', ...told('i3') },
]

export const LITERACY_KEYS = {
  heading: 'literacy.heading',
  lede: 'literacy.lede',
  doesTitle: 'literacy.does.title',
  doesBody: 'literacy.does.body',
  measures: 'literacy.measures',
  humanTitle: 'literacy.human.title',
  humanBody: 'literacy.human.body',
  rule: 'literacy.rule',
}

export function literacySpan(): { from: string; through: string } {
  // ISO days sort correctly as plain text, so the first and last are the earliest and latest. An
  // empty list gives two empty strings.
  const days = LITERACY_MEASUREMENTS.map(({ measuredOn }) => measuredOn).toSorted()
  return { from: days[0] ?? '', through: days.at(-1) ?? '' }
}

export function literacyDay(day: string, language: Language): string {
  // A day that is not a valid ISO date is returned unchanged.
  return isValidIsoDate(day) ? formatDate(day, language) : day
}

function told(name: string): Pick<LiteracyMeasurement, 'value' | 'title' | 'body'> {
  return { value: `literacy.${name}.value`, title: `literacy.${name}.title`, body: `literacy.${name}.body` }
}
