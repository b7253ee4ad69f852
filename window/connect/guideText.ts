import { classifyGuideError, guideErrorStatus } from '../../core/guides/errors.ts'
import { type GuideText, guideTexts } from '../../locales/guides.ts'
import { failureText } from '../store/bridge.ts'
import { currentLanguage, useText } from '../store/language.ts'
import { providerName } from '../store/models/status.ts'

/** The guides' texts in the interface language. */
export function useGuideText(): GuideText {
  useText()
  return guideTexts[currentLanguage()]
}

/** The sentence that explains a failure at this provider. */
export function guideFailureText(raw: unknown, provider: string, translate: GuideText): string {
  const text = failureText(raw ?? '')
  const { message } = classifyGuideError(text, provider)
  return translate(message, { brand: providerName(provider), status: guideErrorStatus(text) ?? '' })
}
