import { anthropic } from './guides/anthropic.ts'
import { azure } from './guides/azure.ts'
import { keyAndConnectionErrors } from './guides/keyAndConnectionErrors.ts'
import { mistral } from './guides/mistral.ts'
import { modelMistakes } from './guides/modelMistakes.ts'
import { ollama } from './guides/ollama.ts'
import { openai } from './guides/openai.ts'
import { whatToPrepare } from './guides/whatToPrepare.ts'
import { filled, type Language } from './text.ts'
import type { Pair } from './pair.ts'

// The long texts that only the window shows, and only on request: they stand outside the catalogue, which every start loads.

export const guides: Record<string, Pair> = {
  ...anthropic,
  ...azure,
  ...keyAndConnectionErrors,
  ...mistral,
  ...modelMistakes,
  ...ollama,
  ...openai,
  ...whatToPrepare,
}

export type GuideText = (key: string, values?: Record<string, string>) => string

export const guideTexts: Record<Language, GuideText> = {
  fr: (key, values = {}) => filled(guides[key]?.[0] ?? key, values),
  en: (key, values = {}) => filled(guides[key]?.[1] ?? key, values),
}
