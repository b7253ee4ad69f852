import { statSync } from 'node:fs'
import { resolve } from 'node:path'
import type { Handlers } from '../../bridge/operations.ts'
import { base, getWin } from '../app/engine.ts'
import { accessible, canonicalDestination, isUnderRoot, isWithin, requireAccessible, roots } from '../app/paths.ts'
import { shell } from '../app/platform.ts'
import { documentLanguage } from '../app/settings.ts'
import { resolvedPath } from '../app/sites.ts'
import { tm } from '../app/texts.ts'
import { watchFolder } from './folders.ts'
import { indexer } from './indexer.ts'
import { readPage } from './pageReading.ts'
import { LOCAL_FOLDER, stop } from './watches.ts'

const MAX_DROPPED = 50

/** What the window asks about files and their content. */
export const intakeRequests = {
  async readFiles(paths) {
    const files = paths
      .slice(0, MAX_DROPPED)
      .filter(isDroppable)
      .map((path) => resolve(path))
    const language = documentLanguage()
    return Promise.all(files.map((path) => indexer.read(path, language)))
  },

  async pickFolder() {
    const parent = getWin()
    if (!parent) return null
    const title = tm('main.dialog.localFolderTitle')
    const dir = await shell().desk.pick({ what: 'folder', parent, create: true, title })
    if (!dir) return null
    base().putDoc('settings', 'demo-folder', null, { dir })
    return (await watchFolder(dir, null)) ? dir : null
  },

  async watchFolder() {
    const dir = base().getDocField('settings', 'demo-folder', 'dir')
    return typeof dir === 'string' && (await watchFolder(dir, null)) ? dir : null
  },

  stopWatching() {
    stop(LOCAL_FOLDER)
    return true
  },

  readPiece: readPage,

  /** No model judges yet, so the question stays open. */
  judgeKind(path) {
    requireAccessible(path)
    return 'pending'
  },

  extractCommitments: () => [],
} satisfies Partial<Handlers>

/** A file that the user dropped, and not one of the application's own, unless it lies in a site's folder. */
function isDroppable(path: string): boolean {
  if (!accessible(path)) return false
  try {
    const isOwn = isWithin(canonicalDestination(path), resolvedPath(shell().folder('userData')))
    return statSync(path).isFile() && (!isOwn || isUnderRoot(path, roots()))
  } catch {
    return false
  }
}
