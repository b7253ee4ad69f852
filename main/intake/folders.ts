import type { Stats } from 'node:fs'
import { lstat } from 'node:fs/promises'
import type { CatalogEntry } from '../../bridge/records.ts'
import type { HeldFile } from '../../core/intakeRecords.ts'
import type { Language } from '../../core/records.ts'
import { base, deliver, send } from '../app/engine.ts'
import { logEntry } from '../app/journal.ts'
import { setDemoFolder } from '../app/paths.ts'
import { documentLanguage } from '../app/settings.ts'
import { followPresence } from './folderPresence.ts'
import { FolderWatch } from './folderWatch.ts'
import { heldFiles } from './heldFiles.ts'
import { indexer } from './indexer.ts'
import { judgeLater } from './judging.ts'
import { QuietFiles } from './quietFiles.ts'
import { askTwice, readForDossier } from './reading.ts'
import { folderGenerations, LOCAL_FOLDER, stopFor, watchers } from './watches.ts'

// The dossier in step with a folder: a pass reads all that is there, the watch what changes from then on.

/** What the watch has read since a site's pass began: the pass did not find it in its list, but it is there. */
const readMeanwhile = new Map<string, Set<string>>()

/** Whether everything in the folder is being watched; a null site means the folder linked to the demonstration site. */
export async function watchFolder(dir: string, siteId: string | null, noticed?: Set<string>): Promise<boolean> {
  const key = siteId ?? LOCAL_FOLDER
  stopFor(key)
  if (siteId === null) setDemoFolder(dir)

  const stillWanted = currentWork(key)
  const files = new QuietFiles((path) => readChanged(siteId, path, stillWanted))
  const failed = (error: Error): void => logEntry('error', 'surveiller', error.message)
  const changed = (path: string): void => {
    noticed?.add(path)
    files.changed(path)
  }
  const watch = new FolderWatch(dir, { changed, failed })
  const endPresence = followPresence(dir, (isThere) => {
    if (isThere) return void startAgain(dir, siteId)
    failed(new Error(`le dossier n’est plus à sa place : ${dir}`))
    send('onWatched', { siteId, path: dir, gone: true })
  })
  const watcher = {
    close() {
      endPresence()
      watch.close()
      files.clear()
    },
  }
  watchers.set(key, watcher)
  try {
    await watch.start()
  } catch (error) {
    // One that is not there yet, on a drive that is still to be connected, is followed as soon as it is.
    watch.close()
    failed(error as Error)
    return false
  }
  if (!stillWanted()) return false
  send('onWatched', { siteId, path: dir })
  return true
}

/** Watches a site's folder, and reads what its dossier does not hold as it lies there now: nobody watched meanwhile. */
export async function watchAgain({ id, dir }: { id: string; dir: string }, held: HeldFile[]): Promise<boolean> {
  const noticed = new Set<string>()
  if (!(await watchFolder(dir, id, noticed))) return false
  const isHeld = heldFiles(held)
  // What changes from now on is left to the watch, which waits until it is written whole.
  const isOwed = (path: string, entry: Stats) => !noticed.has(path) && !isHeld(path, entry)
  catchUp(id, dir, isOwed).catch((error: Error) => logEntry('error', 'surveiller', error.message))
  return true
}

async function catchUp(siteId: string, dir: string, isOwed: (path: string, entry: Stats) => boolean): Promise<void> {
  const stillWanted = currentWork(siteId)
  const { paths } = await askTwice(() => indexer.list(dir), stillWanted)
  for (const path of paths) {
    if (!stillWanted()) return
    const entry = await lstat(path).catch(() => null)
    if (entry && isOwed(path, entry)) await readChanged(siteId, path, stillWanted)
  }
}

/** A folder that has been away may hold anything by now. */
async function startAgain(dir: string, siteId: string | null): Promise<void> {
  const watched = watchFolder(dir, siteId)
  if (siteId !== null) await runIndexing({ id: siteId, dir }, watched).catch(() => {})
}

async function readChanged(siteId: string | null, path: string, stillWanted: () => boolean): Promise<void> {
  const entry = await lstat(path).catch(() => null)
  if (!entry?.isFile() || !stillWanted()) return
  const file = await readForDossier(siteId, path, stillWanted)
  if (!file) return
  if (siteId !== null) readMeanwhile.get(siteId)?.add(path)
  await deliver('onFile', { siteId, file })
  judgeLater(file, siteId, stillWanted)
}

/** Begins to read the whole folder of a site, once `watched` has settled. Answers how many files there are to read. */
export async function runIndexing(
  { id, dir }: Pick<CatalogEntry, 'id' | 'dir'>,
  watched?: Promise<unknown>,
): Promise<number> {
  if (!dir) return 0
  const stillWanted = currentWork(id)
  await watched
  const meanwhile = new Set<string>()
  if (stillWanted()) readMeanwhile.set(id, meanwhile)
  const { paths, unread } = await indexer.list(dir)
  for (const folder of unread) logEntry('error', 'indexer', `dossier non lu, ses pièces restent : ${folder}`)
  void readAll(id, paths, documentLanguage(), stillWanted).then(() => {
    if (!stillWanted()) return
    readMeanwhile.delete(id)
    const there = [...new Set([...paths, ...meanwhile])]
    send('onIndexingDone', { siteId: id, total: paths.length, paths: there, ...(unread.length > 0 && { unread }) })
  })
  return paths.length
}

async function readAll(siteId: string, paths: string[], language: Language, stillWanted: () => boolean): Promise<void> {
  for (const [at, path] of paths.entries()) {
    if (!stillWanted()) return
    const file = await readForDossier(siteId, path, stillWanted, language)
    if (!file) continue
    await deliver('onIndexed', { siteId, file, rank: at + 1, total: paths.length })
    judgeLater(file, siteId, stillWanted, 'index')
  }
}

/** Tells, for as long as it is asked, whether the folder's work that begins now has neither been stopped nor replaced. */
function currentWork(key: string): () => boolean {
  const generation = folderGenerations.get(key)
  return () => folderGenerations.get(key) === generation && !base().getDocField('site', key, 'archivedAt')
}
