import { currentLanguage, t } from '../language.ts'

// A file's size, and why a file or a folder cannot be read, in the user's words.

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

const MEGABYTE = 1024 * 1024

/** "850 Ko", "2,3 Mo" */
export function readableSize(bytes: number): string {
  if (bytes < 1024) return t('store.size.bytes', { n: bytes })
  if (bytes < MEGABYTE) return t('store.size.kb', { n: Math.round(bytes / 1024) })
  const n = (bytes / MEGABYTE).toFixed(1)
  return t('store.size.mb', { n: currentLanguage() === 'fr' ? n.replace('.', ',') : n })
}

/** A limit on files, "100 Mo". */
export function readableLimit(bytes: number): string {
  return t('store.size.mb', { n: bytes / MEGABYTE })
}
