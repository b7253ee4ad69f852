import { createHash } from 'node:crypto'
import type { MailEntry } from '../../bridge/bridgeRecords.ts'
import { withoutAccents } from '../../core/search/withoutAccents.ts'

// What a message and its attachments are called in the site's folder. Subjects and file names are a stranger's word.

/** What no file name may hold on one system or another. */
const FORBIDDEN = /[\\/:*?"<>|\p{Cc}]+/gu
/** Unseen signs. One of them turns the writing round, so that "devis\u202efdp.exe" shows as "devisexe.pdf". */
const UNSEEN = /\p{Cf}+/gu
/** Windows takes these for devices, whatever follows the dot. */
const DEVICE = /^(?:con|prn|aux|nul|com\d|lpt\d)\s*(?:\.|$)/i
const LONGEST_NAME = 100
/** Windows' own programs open no path over 259 characters; some are left for a number. */
const LONGEST_PATH = 255
/** Shorter, a name would say nothing. */
const SHORTEST_CUT = 40
/** Most disks allow a name 255 bytes; some are left for a number. */
const LONGEST_BYTES = 240

/**
 * "2026-03-12 3f9a1c5b7d0e2468": the day and the fingerprint of a message. It is known from the list alone, so a message
 * that came costs nothing, and stays the same when the subject is edited.
 */
export function messageMark({ id, receivedDateTime }: MailEntry): string {
  const day = /^\d{4}-\d{2}-\d{2}/.exec(receivedDateTime ?? '')?.[0] ?? 'sans-date'
  return `${day} ${createHash('sha1').update(id).digest('hex').slice(0, 16)}`
}

/** A mark as far as the name of a message's folder tells it: "2026-03-12 3f9a1c". */
export function shortMark(mark: string): string {
  return mark.replace(/(?<= [0-9a-f]{6})[0-9a-f]+$/, '')
}

/** The day and the subject in the name of a message's folder. */
export function withoutMark(folder: string): string {
  return folder.replace(/ [0-9a-f]{6}$/, '')
}

/** "2026-03-12 Reunion lot CVC planning 3f9a1c" */
export function messageFolderName(entry: MailEntry): string {
  const [day, fingerprint] = shortMark(messageMark(entry)).split(' ')
  const slug = withoutAccents(entry.subject ?? '')
    .replace(FORBIDDEN, ' ')
    .replace(/\s+/g, ' ')
    .trim()
  return `${day} ${cut(slug, 60) || 'sans objet'} ${fingerprint}`
}

/** `index` counts the attachments that are written, from 0. `folder` is where it will lie. */
export function attachmentFileName(name: string, index: number, folder = ''): string {
  const safe = name
    .replace(UNSEEN, '')
    .replace(FORBIDDEN, '_')
    .replace(/^[.\s]+|[.\s]+$/g, '')
  if (!safe) return `piece-jointe-${index + 1}`
  const [stem, extension] = parted(DEVICE.test(safe) ? `_${safe}` : safe)
  const room = Math.max(SHORTEST_CUT, LONGEST_PATH - folder.length - 1)
  let kept = cut(stem, Math.min(LONGEST_NAME, room) - extension.length)
  while (Buffer.byteLength(kept + extension) > LONGEST_BYTES) kept = cut(kept, kept.length - 1)
  return (kept + extension).replace(/[.\s]+$/, '')
}

/** The name, or "plan (2).pdf" where it is taken; some disks tell neither letter case nor the form of accents apart. */
export function freeName(name: string, taken: string[]): string {
  const plain = (text: string): string => text.normalize().toLowerCase()
  const known = new Set(taken.map(plain))
  const [stem, extension] = parted(name)
  let free = name
  for (let count = 2; known.has(plain(free)); count++) free = `${stem} (${count})${extension}`
  return free
}

function parted(name: string): [stem: string, extension: string] {
  const extension = /\.[\p{L}\p{N}]{1,10}$/u.exec(name)?.[0] ?? ''
  return [name.slice(0, name.length - extension.length), extension]
}

/** Never through the middle of an emoji. */
function cut(text: string, length: number): string {
  return text.slice(0, length).replace(/\p{Surrogate}/gu, '')
}
