import { MEGABYTE } from '../../../core/files.ts'
import { currentLanguage, t } from '../language.ts'

// A file's size, and why a file or a folder cannot be read, in the user's words.

/** The disk or the share that the folder lies on is away, or another program holds the file. */
const OUT_OF_REACH = /^(?:ENOENT|EBUSY|EACCES|EPERM|EIO|ENODEV|ENXIO|ENOTCONN|ESTALE|EMFILE|ENFILE|UNKNOWN)\b/

/** Whether a failure says nothing of what the file holds. */
export function isOutOfReach(reason = ''): boolean {
  return OUT_OF_REACH.test(reason)
}

const WORDS = [
  [/^pdf_password$/, 'password'],
  [/^(?:docx|xlsx)_(?:not_a_zip|no_workbook)$|^Unsupported file type|unsupported image format/, 'otherFormat'],
  [/_(?:damaged|zip_corrupt|zip_duplicate_part)$|^heic_decode_failed/, 'damaged'],
  [/_too_large$|memory limit|^reading_memory$/, 'tooLarge'],
  [/_unsupported(?:_platform)?$/, 'unsupported'],
  [/^reading_timeout$/, 'tooLong'],
  [/^(?:EACCES|EPERM)\b/, 'denied'],
  [/^EBUSY\b/, 'inUse'],
  [/^ENOENT\b/, 'notFound'],
  [OUT_OF_REACH, 'outOfReach'],
  [/^chemin_non_autorise$/, 'dropAgain'],
  [/^surveillance_refusee$/, 'notWatched'],
] as const

/** What a library says in its own words is for the application's journal, which has it. */
export function failureWords(reason: string): string {
  const [, words = 'unknown'] = WORDS.find(([pattern]) => pattern.test(reason)) ?? []
  return t(`store.fileFailure.${words}`)
}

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
