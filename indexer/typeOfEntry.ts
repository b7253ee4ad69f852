import type { Dirent, Stats } from 'node:fs'
import { lstat } from 'node:fs/promises'
import { join } from 'node:path'

/**
 * What an entry of a listed folder is. Windows lists as links whatever OneDrive has synchronised, and what a server keeps
 * only once for several: those are asked themselves. A real link stays one.
 */
export async function typeOfEntry(entry: Dirent): Promise<Dirent | Stats> {
  return entry.isSymbolicLink() ? lstat(join(entry.parentPath, entry.name)) : entry
}
