import {
  classifyGuideError,
  FALLBACK,
  type GuideErrorRow,
  guideErrorStatus,
} from '../../core/guides/connectionErrors.ts'
import { type GuideText, guideTexts } from '../../locales/guides.ts'
import { failureText } from '../store/bridge.ts'
import { plainSentence } from '../store/explainFailure.ts'
import { currentLanguage, useText } from '../store/interfaceLanguage.ts'
import { providerName } from '../store/models/modelStatus.ts'

/** The guides' texts in the interface language. */
export function useGuideText(): GuideText {
  useText()
  return guideTexts[currentLanguage()]
}

/** The sentence that explains a failure at this provider. */
export function guideFailureText(raw: unknown, provider: string, translate: GuideText): string {
  const text = failureText(raw ?? '')
  const row = classifyGuideError(text, provider)
  return (
    unlistedReason(row, text) ??
    translate(row.message, { brand: providerName(provider), status: guideErrorStatus(text) ?? '' })
  )
}

/** Where no row knows one of our own codes, it is not the network either, and has its plain sentence. */
export function unlistedReason(row: GuideErrorRow, error: string): string | undefined {
  return row === FALLBACK ? plainSentence(error) : undefined
}
