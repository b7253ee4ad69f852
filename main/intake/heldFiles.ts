import type { Stats } from 'node:fs'
import type { HeldFile } from '../../core/intakeRecords.ts'

/** The date of a mail is the one that it was written at, and tells nothing of its file. */
const MAIL = /\.(?:eml|msg)$/i

/** Tells whether a dossier holds a file as it lies on the disk now. */
export function heldFiles(held: HeldFile[]): (path: string, entry: Stats) => boolean {
  const byPath = new Map(held.map((file) => [file.path, file]))
  return (path, { size, mtime }) => {
    const file = byPath.get(path)
    return file?.size === size && (MAIL.test(path) || file.date === mtime.toISOString().slice(0, 19))
  }
}
