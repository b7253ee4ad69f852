import { RECORDINGS_FOLDER } from './siteFolderNames.ts'

/** Folders that hold no document of the site, or the recordings of its meetings. */
const IGNORED: ReadonlySet<string> = new Set(['node_modules', '.git', 'Boîte envoyée', RECORDINGS_FOLDER])

/** Whether a file or folder of this name is skipped. "~$" begins the lock files of office suites. */
export function ignoredSegment(segment: string): boolean {
  return segment.startsWith('.') || segment.startsWith('~$') || IGNORED.has(segment.normalize())
}
