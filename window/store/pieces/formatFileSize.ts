/*
 * Puts byte counts into words for the interface: measured sizes are rounded, limits are divided as
 * they are.
 */
import { MEGABYTE } from '../../../core/fileSizeLimits.ts'
import { currentLanguage, t } from '../interfaceLanguage.ts'

/** "850 Ko", "2,3 Mo" */
export function readableSize(bytes: number): string {
  if (bytes < 1024) return t('store.size.bytes', { n: bytes })
  if (bytes < MEGABYTE) return t('store.size.kb', { n: Math.round(bytes / 1024) })
  // toFixed writes a point in any language; French needs a comma.
  const n = (bytes / MEGABYTE).toFixed(1)
  return t('store.size.mb', { n: currentLanguage() === 'fr' ? n.replace('.', ',') : n })
}

/** A limit on files, "100 Mo". */
export function readableLimit(bytes: number): string {
  return t('store.size.mb', { n: bytes / MEGABYTE })
}
