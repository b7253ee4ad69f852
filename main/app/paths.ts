import { existsSync, lstatSync, readlinkSync } from 'node:fs'
import { basename, dirname, join, resolve, sep } from 'node:path'
import { demoFolder } from '../intake/watches.ts'
import { journalPath } from './journal.ts'
import { shell } from './platform.ts'
import { canonical, catalog, resolvedPath } from './sites.ts'

// Which places on the disk the window may name. Every comparison is between real paths: a link that lies in a shared
// folder opens nothing outside it.

/** What the user picked or dropped outside the site folders. It grows for as long as the process lives. */
export const allowedPaths = new Set<string>()

/** The site folders, then the demonstration site's linked folder while it is watched. */
export function roots(): string[] {
  const folders = catalog().flatMap((site) => site.dir ?? [])
  return demoFolder ? [...folders, demoFolder] : folders
}

export function accessible(path: string): boolean {
  return allowedPaths.has(resolve(path)) || isUnderRoot(path, roots())
}

export function requireAccessible(path: unknown): asserts path is string {
  if (typeof path !== 'string' || !accessible(path)) throw new Error('chemin_non_autorise')
}

/** As `requireAccessible`; the journal, which the settings offer to show, may be revealed as well. */
export function requireRevealable(path: unknown): asserts path is string {
  if (path !== journalPath()) requireAccessible(path)
}

/** A place that may be written: not in an archived site's folder, nor among the application's own files. */
export function requireMutableDestination(path: string): void {
  requireOutside(
    path,
    catalog().flatMap((site) => (site.archivedAt && site.dir ? site.dir : [])),
  )
}

/** A place for an export: outside every site folder and the application's own files. */
export function requireExportDestination(path: string): void {
  requireOutside(path, roots())
}

function requireOutside(path: string, folders: string[]): void {
  const target = canonicalDestination(path)
  const closed = [...folders, shell().folder('userData')]
  if (closed.some((folder) => isWithin(target, resolvedPath(folder)))) throw new Error('archive_export_outside_dossier')
}

/** Whether the path, once its links are followed, is one of the folders or lies in it. */
export function isUnderRoot(path: string, folders: string[]): boolean {
  const target = realPlace(path)
  return target !== null && folders.some((folder) => isWithin(target, resolvedPath(folder)))
}

/** Compares two paths as they are written. */
export function isWithin(path: string, folder: string): boolean {
  return path === folder || path.startsWith(folder.endsWith(sep) ? folder : folder + sep)
}

function realPlace(path: string): string | null {
  try {
    return canonicalDestination(path)
  } catch {
    return null
  }
}

/** The real path of a place that may not exist yet: that of its nearest existing parent, with the rest joined on. */
export function canonicalDestination(path: string, steps = 0): string {
  if (steps > 64) throw new Error('chemin_non_autorise')
  if (existsSync(path)) return canonical(path)
  const target = danglingTarget(path)
  if (target) return canonicalDestination(resolve(dirname(path), target), steps + 1)
  const full = resolve(path)
  const parent = dirname(full)
  if (parent === full) throw new Error('chemin_non_autorise')
  return join(canonicalDestination(parent, steps + 1), basename(full))
}

/** Where a link leads whose target does not exist; null when the path is no link. */
function danglingTarget(path: string): string | null {
  const stat = lstatSync(path, { throwIfNoEntry: false })
  return stat?.isSymbolicLink() ? readlinkSync(path) : null
}

const LONGEST_NAME = 120

/** A file name that is safe to join to a folder. A long one is cut before its extension. */
export function fileNameOn(name: string): string {
  const safe = name
    .replace(/[\\/:*?"<>|]+/g, '_')
    .replace(/\.{2,}/g, '')
    .replace(/_+/g, '_')
    .replace(/^\.+/, '')
    .trim()
  if (safe.length <= LONGEST_NAME) return safe || 'document'
  const extension = /\.[\p{L}\p{N}]{1,10}$/u.exec(safe)?.[0] ?? ''
  return safe.slice(0, LONGEST_NAME - extension.length) + extension
}
