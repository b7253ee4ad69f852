import { type FailureCode, forCode } from '../../../core/failureCodes.ts'
import { OUT_OF_REACH } from '../../../core/outOfReach.ts'
import { plainReason } from '../explainFailure.ts'
import { t } from '../interfaceLanguage.ts'

// Why a file or a folder cannot be read, in the user's words.

const WORDS = {
  pdf_password: 'password',
  docx_not_a_zip: 'otherFormat',
  xlsx_not_a_zip: 'otherFormat',
  xlsx_no_workbook: 'otherFormat',
  pdf_damaged: 'damaged',
  docx_zip_corrupt: 'damaged',
  xlsx_zip_corrupt: 'damaged',
  docx_zip_duplicate_part: 'damaged',
  xlsx_zip_duplicate_part: 'damaged',
  heic_decode_failed: 'damaged',
  pdf_too_large: 'tooLarge',
  pdf_page_too_large: 'tooLarge',
  docx_too_large: 'tooLarge',
  xlsx_too_large: 'tooLarge',
  reading_memory: 'tooLarge',
  docx_zip_method_unsupported: 'unsupported',
  xlsx_zip_method_unsupported: 'unsupported',
  docx_zip64_unsupported: 'unsupported',
  xlsx_zip64_unsupported: 'unsupported',
  heic_unsupported_platform: 'unsupported',
  reading_timeout: 'tooLong',
  chemin_non_autorise: 'dropAgain',
  surveillance_refusee: 'notWatched',
} as const satisfies Partial<Record<FailureCode, string>>

/** What the readers' libraries and the system say. */
const FOREIGN_WORDS = [
  [/^Unsupported file type|unsupported image format/, 'otherFormat'],
  [/memory limit/, 'tooLarge'],
  [/^(?:EACCES|EPERM)\b/, 'denied'],
  [/^EBUSY\b/, 'inUse'],
  [/^ENOENT\b/, 'notFound'],
  [OUT_OF_REACH, 'outOfReach'],
] as const

/** What a library says in its own words is for the application's journal, which has it. */
export function failureWords(reason: string): string {
  const words = forCode(WORDS, reason) ?? FOREIGN_WORDS.find(([pattern]) => pattern.test(reason))?.[1]
  return words ? t(`store.fileFailure.${words}`) : (plainReason(reason) ?? t('store.fileFailure.unknown'))
}
