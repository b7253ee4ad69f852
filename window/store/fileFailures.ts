import { t } from './language.ts'

// What the main part and the reading process say when a file or a folder cannot be read, in the user's words.

const WORDS = [
  [/^pdf_password$/, 'password'],
  [/^(?:docx|xlsx)_(?:not_a_zip|no_workbook)$/, 'otherFormat'],
  [/_(?:damaged|zip_corrupt|zip_duplicate_part)$|^heic_decode_failed/, 'damaged'],
  [/_too_large$|memory limit|^reading_memory$/, 'tooLarge'],
  [/_unsupported(?:_platform)?$/, 'unsupported'],
  [/^reading_timeout$/, 'tooLong'],
  [/^(?:EACCES|EPERM)\b/, 'denied'],
  [/^EBUSY\b/, 'inUse'],
  [/^ENOENT\b/, 'notFound'],
  [/^surveillance_refusee$/, 'notWatched'],
] as const

/** A reason that has no words of its own is cut to `most` characters. */
export function failureWords(reason: string, most = 80): string {
  const [, words] = WORDS.find(([pattern]) => pattern.test(reason)) ?? []
  return words ? t(`store.fileFailure.${words}`) : reason.slice(0, most)
}
