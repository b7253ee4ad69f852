import { type Guide, MISTRAL, OPENAI, AZURE, ANTHROPIC, OLLAMA } from './guides.ts'

/** The providers on the first page of "Connect a model", and those that unfold below them. */
export const ENTRY_ROWS = [entryRow(MISTRAL, true), entryRow(OPENAI)]
export const ADVANCED_ROWS = [entryRow(AZURE), entryRow(ANTHROPIC), entryRow(OLLAMA)]

export type GuideEntryRow = Pick<Guide, 'provider' | 'brand' | 'summary' | 'footnote' | 'depth'> & {
  recommended: boolean
}

function entryRow({ provider, brand, summary, footnote, depth }: Guide, recommended = false): GuideEntryRow {
  return { provider, brand, summary, footnote, depth, recommended }
}
