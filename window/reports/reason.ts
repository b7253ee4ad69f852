import type { TextKey } from '../../locales/text.ts'
import { failureText } from '../store/bridge.ts'
import { t } from '../store/language.ts'

type Plain = Exclude<Extract<TextKey, `report.reason.${string}`>, 'report.reason.providerAnswered'>

/** The first that a failure's text contains gives its sentence. */
const REASONS: [RegExp, Plain][] = [
  [/redirection_refusee/, 'report.reason.redirectRefused'],
  [/chemin_non_autorise/, 'report.reason.fileAccessLost'],
  [/model_not_configured/, 'report.reason.noModel'],
  [/transcription_non_configuree/, 'report.reason.noAudioModel'],
  [/audio_trop_lourd/, 'report.reason.audioTooHeavy'],
  [/audio_conversion_impossible|audio_format_invalide/, 'report.reason.audioConversion'],
  [/fichier_trop_lourd/, 'report.reason.fileTooHeavy'],
  [/fetch failed|ECONNREFUSED/i, 'report.reason.endpointDown'],
  [/extraction_unrepairable|model_empty_response/, 'report.reason.unusable'],
]
const LONGEST = 160

/** Why work on a report failed, in one sentence. */
export function reason(error: unknown): string {
  return knownReason(error) ?? failureText(error).slice(0, LONGEST)
}

export function knownReason(error: unknown): string | undefined {
  const text = failureText(error)
  const status = /model_upstream_(\d+)/.exec(text)?.[1]
  if (status) return t('report.reason.providerAnswered', { status })
  const known = REASONS.find(([pattern]) => pattern.test(text))
  return known && t(known[1])
}

const PRINT_REASONS: [RegExp, Plain][] = [
  [/ENOENT|ENOTDIR|chemin_non_autorise/, 'report.reason.noFolder'],
  [/ENOSPC|EDQUOT|disk is full/, 'report.reason.diskFull'],
  [/EACCES|EPERM|EBUSY|EROFS/, 'report.reason.notWritable'],
  [/cr_introuvable|state_save_failed/, 'report.reason.notSaved'],
  [/pdf_delai|window_gone/, 'report.reason.printTimeout'],
]

/** Why a report's PDF was not filed. */
export function printReason(error: unknown): string {
  const known = PRINT_REASONS.find(([pattern]) => pattern.test(failureText(error)))
  return known ? t(known[1]) : reason(error)
}

/** Whether a failure says something of the model, and not of a file or of our own refusal. */
export function isModelError(message: string): boolean {
  return /fetch failed|ECONNREFUSED|model_upstream|model_empty_response|extraction_unrepairable|redirection_refusee|timeout|abort/i.test(
    message,
  )
}
