const LONGEST_NAME = 120

/** A file name that is safe to join to a folder. A long one is cut before its extension. */
export function fileNameOn(name: string): string {
  const safe = name
    .replace(/[\\/:*?"<>|]+/g, '_')
    .replace(/\.{2,}/g, '')
    .replace(/_+/g, '_')
    .replace(/^\.+/, '')
    .trim()
  if (safe.length <= LONGEST_NAME) return safe || 'document'
  const extension = /\.[\p{L}\p{N}]{1,10}$/u.exec(safe)?.[0] ?? ''
  return safe.slice(0, LONGEST_NAME - extension.length) + extension
}
