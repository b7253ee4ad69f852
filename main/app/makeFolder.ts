import { mkdir } from 'node:fs/promises'

/**
 * Makes a folder inside a site's, without its parents. A site's folder that has gone, with a drive that was unplugged for
 * instance, would be back empty, and its pieces taken for deleted.
 */
export function makeFolder(folder: string): Promise<void> {
  return mkdir(folder).catch((error: NodeJS.ErrnoException) => {
    if (error.code !== 'EEXIST') throw error
  })
}
