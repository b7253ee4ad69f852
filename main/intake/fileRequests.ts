import { statSync } from 'node:fs'
import { resolve } from 'node:path'
import type { Handlers } from '../../bridge/operations.ts'
import type { CatalogEntry } from '../../bridge/bridgeRecords.ts'
import type { DossierFile } from '../../core/intakeRecords.ts'
import { base, catalog, getWin } from '../app/engine.ts'
import { accessible, roots } from '../app/allowedPaths.ts'
import { shell } from '../app/runningShell.ts'
import { canonicalDestination, isUnderRoot, isWithin, resolvedPath } from '../app/realPaths.ts'
import { documentLanguage } from '../app/storedSettings.ts'
import { tm } from '../app/lookUpText.ts'
import { knowFiles, runIndexing, watchAgain, watchFolder } from './readFolder.ts'
import { indexer } from './indexerClient.ts'
import { readPage } from './readScan.ts'
import { LOCAL_FOLDER, stop } from './watchedFolders.ts'

const MAX_DROPPED = 50

/** What the window asks about files and their content. */
export const intakeRequests = {
  async indexSite(id, files?: DossierFile[], anew = false) {
    const site = siteWithFolder(id)
    if (!site) return { total: 0 }
    if (files) knowFiles(id, files)
    return { total: await runIndexing(site, watchFolder(site.dir, id), anew) }
  },

  async watchSite(id, files) {
    const site = siteWithFolder(id)
    if (!site) return false
    knowFiles(id, files)
    return watchAgain(site)
  },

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

function siteWithFolder(id: string): (CatalogEntry & { dir: string }) | null {
  const site = catalog().find((entry) => entry.id === id)
  return site?.dir ? { ...site, dir: site.dir } : null
}
