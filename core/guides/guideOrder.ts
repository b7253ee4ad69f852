import { type Guide, MISTRAL, OPENAI, AZURE, ANTHROPIC, OLLAMA } from './guides.ts'

export type GuideEntryRow = Pick<Guide, 'provider' | 'brand' | 'summary' | 'footnote' | 'depth'> & {
  recommended: boolean
}

export const ENTRY_ROWS = [entryRow(MISTRAL, true), entryRow(OPENAI)]

export const ADVANCED_ROWS = [entryRow(AZURE), entryRow(ANTHROPIC), entryRow(OLLAMA)]

function entryRow({ provider, brand, summary, footnote, depth }: Guide, recommended = false): GuideEntryRow {
  return { provider, brand, summary, footnote, depth, recommended }
}
