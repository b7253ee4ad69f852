import { GUIDE_PROVIDERS, type GuideProvider } from './guideStepNames.ts'

/** When the guides were last compared with the providers' own pages. */
export const VERIFIED_ON = '2026-09-15'

export const GUIDE_REVISIONS = GUIDE_PROVIDERS.map(revisionOf)

export function revisionOf(provider: GuideProvider): string {
  return `${provider}-${VERIFIED_ON}`
}
