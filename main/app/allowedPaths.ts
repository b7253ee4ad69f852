import { dirname, resolve } from 'node:path'
import { refuse } from '../../core/failureCodes.ts'
import { catalog } from './engine.ts'
import { journalPath } from './log.ts'
import { findSilent, folderAnswers } from './lookAtFolder.ts'
import { shell } from './runningShell.ts'
import { canonicalDestination, climbsOutOfLink, isUnderRoot, isWithin, resolvedPath } from './realPaths.ts'

// Which places on the disk the window may name. Every comparison is between real paths: a link that lies in a shared
// folder opens nothing outside it.

/** What the user picked or dropped outside the site folders. It grows for as long as the process lives. */
export const allowedPaths = new Set<string>()

/** The demonstration site's linked folder while it is watched. */
let demoFolder: string | null = null

export function setDemoFolder(folder: string | null): void {
  demoFolder = folder
}

/** The site folders, then the demonstration site's linked folder while it is watched. */
export function roots(): string[] {
  const folders = catalog().flatMap((site) => site.dir ?? [])
  return demoFolder ? [...folders, demoFolder] : folders
}

export function accessible(path: string): boolean {
  return (allowedPaths.has(resolve(path)) && !climbsOutOfLink(path)) || isUnderRoot(path, roots())
}

export function requireAccessible(path: unknown): asserts path is string {
  if (typeof path !== 'string' || !accessible(path)) refuse('chemin_non_autorise')
}

/** As `requireAccessible`; the journal, which the settings offer to show, may be revealed as well. */
export function requireRevealable(path: unknown): asserts path is string {
  if (path !== journalPath()) requireAccessible(path)
}

/** Before a path is checked: the checks would hold up everything until its share answers. */
export async function placeAnswers(path: string): Promise<void> {
  const root = roots().find((each) => isWithin(path, each))
  await folderAnswers(root ?? dirname(path))
  // What the system says of the folder may be from before.
  await folderAnswers(path)
  if (!root) await findSilent(roots())
}

/** A place that may be written: not in an archived site's folder, nor among the application's own files. */
export async function requireMutableDestination(path: string): Promise<void> {
  await requireOutside(
    path,
    catalog().flatMap((site) => (site.archivedAt && site.dir ? site.dir : [])),
  )
}

/** A place for an export: outside every site folder and the application's own files. */
export async function requireExportDestination(path: string): Promise<void> {
  await requireOutside(path, roots())
}

async function requireOutside(path: string, folders: string[]): Promise<void> {
  await placeAnswers(path)
  await findSilent(folders)
  const target = canonicalDestination(path)
  const closed = [...folders, shell().folder('userData')]
  if (closed.some((folder) => isWithin(target, resolvedPath(folder)))) refuse('archive_export_outside_dossier')
}
