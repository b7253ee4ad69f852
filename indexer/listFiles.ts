import { readdir } from 'node:fs/promises'
import { extname, join } from 'node:path'
import { EXT_READABLE } from '../core/acceptedFiles.ts'
import { ignoredSegment } from '../core/ignoredFilesAndFolders.ts'
import { MAX_DEPTH } from '../core/folderDepth.ts'
import type { FolderList } from './indexerTasks.ts'
import { typeOfEntry } from './typeOfEntry.ts'

/** The readable files of a site folder. A folder that cannot be listed fails; one inside it is named as unread. */
export async function listFiles(dir: string): Promise<FolderList> {
  const list: FolderList = { paths: [], unread: [] }
  await walkFolder(dir, MAX_DEPTH, list)
  // "Suivi - Roy.xlsx" comes after the "Suivi.xlsx" that it is a copy of.
  list.paths.sort((one, other) => (withoutDot(one) < withoutDot(other) ? -1 : 1))
  return list
}

function withoutDot(path: string): string {
  return path.replace(/\.(?=[^.]*$)/, '\0')
}

async function walkFolder(dir: string, depth: number, list: FolderList): Promise<void> {
  const noteUnread = (folder: string, error: unknown): void => {
    if (!isGone(error) && !list.unread.includes(folder)) list.unread.push(folder)
  }
  for (const entry of await readdir(dir, { withFileTypes: true })) {
    if (ignoredSegment(entry.name)) continue
    const path = join(dir, entry.name)
    const type = await typeOfEntry(entry).catch((error) => noteUnread(dir, error))
    if (type?.isDirectory()) {
      if (depth > 0) await walkFolder(path, depth - 1, list).catch((error) => noteUnread(path, error))
    } else if (type?.isFile() && EXT_READABLE.has(extname(entry.name).toLowerCase())) {
      list.paths.push(path)
    }
  }
}

function isGone(error: unknown): boolean {
  return (error as NodeJS.ErrnoException).code === 'ENOENT'
}
