import type { IndexedFile } from '../../intakeRecords.ts'
import { liesWithReports } from '../../siteFolderNames.ts'
import { countWords } from './copyNames.ts'

type SavedFile = Pick<IndexedFile, 'path' | 'date' | 'savedAt'>

/**
 * Workbooks as they are read: in the order in which they were saved. A copy bears the moment of its file, and comes behind it,
 * and behind all others what was filed with the reports of the meetings.
 */
export function inReadingOrder<File extends SavedFile>(files: readonly File[]): File[] {
  const ranks = new Map(
    files.map((file) => {
      const { path, date, savedAt = date } = file
      const numbered = path.replace(/\d+/g, (number) => number.padStart(9, '0'))
      const rank = Number(liesWithReports(path))
      return [file, `${rank} ${savedAt.slice(0, 16)} ${String(countWords(path)).padStart(5)} ${numbered}`]
    }),
  )
  return files.toSorted((one, other) => (ranks.get(one)! < ranks.get(other)! ? -1 : 1))
}
