import { codeIn } from '../../core/failureCodes.ts'
import { failureText } from './bridge.ts'
import { t } from './interfaceLanguage.ts'

/** What one of our own codes says, in half a sentence: "le modèle n’a pas répondu à temps". */
export function plainReason(error: unknown): string | undefined {
  const code = codeIn(failureText(error))
  return code && t(`failure.${code}`)
}

/** The same as a sentence of its own: "Le modèle n’a pas répondu à temps." */
export function plainSentence(error: unknown): string | undefined {
  const reason = plainReason(error)
  return reason && `${reason.charAt(0).toUpperCase()}${reason.slice(1)}.`
}

/** For whoever may have to quote the code: "proposition_perimee — la proposition a changé entre-temps". */
export function reasonWithCode(error: unknown): string {
  const text = failureText(error)
  const reason = plainReason(text)
  return reason ? `${text} — ${reason}` : text
}
