import type { IndexedFile } from '../../intakeRecords.ts'

/** Workbooks are read in this order: a copy after what it was made of, and the states of a list as they were saved. */
export function byReadingOrder(one: SavedFile, other: SavedFile): number {
  return (
    byName(one.path, other.path) || compare(savedAt(one), savedAt(other)) || compare(numbered(one), numbered(other))
  )
}

type SavedFile = Pick<IndexedFile, 'path' | 'date' | 'savedAt'>

/** "Suivi - Roy" has more words than "Suivi". */
export function byName(path: string, other: string): number {
  const [one, another] = [path, other].map((each) => each.split(/[\s_/\\]+/).length)
  return one! - another!
}

function savedAt({ date, savedAt = date }: SavedFile): string {
  return savedAt.slice(0, 16)
}

function numbered({ path }: SavedFile): string {
  return path.replace(/\d+/g, (number) => number.padStart(9, '0'))
}

function compare(one: string, other: string): number {
  return one < other ? -1 : Number(one > other)
}
