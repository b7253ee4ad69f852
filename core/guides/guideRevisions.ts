import { GUIDE_PROVIDERS, type GuideProvider } from './guideStepNames.ts'

/** When each guide was last compared with its provider's own pages. */
export const VERIFIED_ON: Record<GuideProvider, string> = {
  mistral: '2026-12-30',
  openai: '2026-12-30',
  azure: '2026-09-15',
  anthropic: '2026-09-15',
  ollama: '2026-09-15',
}

export const GUIDE_REVISIONS = GUIDE_PROVIDERS.map(revisionOf)

export function revisionOf(provider: GuideProvider): string {
  return `${provider}-${VERIFIED_ON[provider]}`
}
