/** Extensions are compared in lower case, with their dot. */
export const EXT_TEXT: ReadonlySet<string> = new Set(['.txt', '.md', '.csv', '.rtf'])
export const EXT_IMAGE: ReadonlySet<string> = new Set([
  '.jpg',
  '.jpeg',
  '.png',
  '.heic',
  '.heif',
  '.webp',
  '.tif',
  '.tiff',
])
export const EXT_READABLE: ReadonlySet<string> = new Set([
  '.pdf',
  '.docx',
  '.eml',
  '.msg',
  '.xlsx',
  ...EXT_TEXT,
  ...EXT_IMAGE,
])

/** It may hold lists of actions. */
export function isWorkbookPath(path: string): boolean {
  return path.toLowerCase().endsWith('.xlsx')
}

/** The kinds of recording that a meeting may come in, by lower-cased extension. */
export const MIME_AUDIO: Readonly<Record<string, string>> = {
  '.mp3': 'audio/mpeg',
  '.m4a': 'audio/mp4',
  '.mp4': 'video/mp4',
  '.wav': 'audio/wav',
  '.webm': 'audio/webm',
  '.ogg': 'audio/ogg',
}

const EXT_AUDIO = new Map([
  ['audio/mpeg', 'mp3'],
  ['audio/mp4', 'm4a'],
  ['audio/x-m4a', 'm4a'],
  ['audio/wav', 'wav'],
  ['audio/x-wav', 'wav'],
  ['audio/webm', 'webm'],
  ['audio/ogg', 'ogg'],
  ['video/mp4', 'mp4'],
])

/** What a request for a transcription calls a recording's format. */
export function audioFormat(mime: string): string {
  return EXT_AUDIO.get(mime) ?? 'mp3'
}
