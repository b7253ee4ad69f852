import { existsSync, lstatSync, readlinkSync, realpathSync, statSync } from 'node:fs'
import { basename, dirname, join, resolve, sep } from 'node:path'
import { refuse } from '../../core/failureCodes.ts'

// Where a path really leads, once its links are followed.

/** Site folders whose shares hang. They are compared as they are written: to ask where they lead would hold up everything. */
export const silentFolders = new Set<string>()

/** The real path, its links followed; fails when there is nothing. */
export function canonical(path: string): string {
  return realpathSync.native(resolve(path))
}

/** The real path of the nearest parent that exists, with the rest joined on. */
export function resolvedPath(path: string): string {
  const full = resolve(path)
  if (silentFolders.has(full)) return full
  try {
    return canonical(full)
  } catch {
    const parent = dirname(full)
    return parent === full ? full : join(resolvedPath(parent), basename(full))
  }
}

export function overlapping(a: string, b: string): boolean {
  return isWithin(a, b) || isWithin(b, a)
}

/** Whether two paths name the same folder, whichever way they lead to it. */
export function sameFolder(a: string, b: string): boolean {
  if (silentFolders.has(a)) return a === b
  try {
    const [first, second] = [statSync(a, { bigint: true }), statSync(b, { bigint: true })]
    if (first.ino && second.ino) return first.dev === second.dev && first.ino === second.ino
    return canonical(a) === canonical(b)
  } catch {
    return resolve(a) === resolve(b)
  }
}

/** Whether the path, once its links are followed, is one of the folders or lies in it. */
export function isUnderRoot(path: string, folders: string[]): boolean {
  const target = realPlace(path)
  if (target === null) return false
  // A real path that begins as a folder is written lies in it. To ask where the others lead waits for a share that is away.
  return (
    folders.some((folder) => isWithin(target, folder)) ||
    folders.some((folder) => isWithin(target, resolvedPath(folder)))
  )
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
  if (steps > 64 || climbsOutOfLink(path)) refuse('chemin_non_autorise')
  if (existsSync(path)) return canonical(path)
  const target = danglingTarget(path)
  if (target) return canonicalDestination(resolve(resolvedPath(dirname(path)), target), steps + 1)
  const full = resolve(path)
  const parent = dirname(full)
  if (parent === full) refuse('chemin_non_autorise')
  return join(canonicalDestination(parent, steps + 1), basename(full))
}

/**
 * For the system "site/link/../x" lies beside the link's target, and for whoever shortens the text it lies in "site".
 * Such a path cannot be checked for both.
 */
export function climbsOutOfLink(path: string): boolean {
  return [...path.matchAll(/[\\/]\.\.(?=[\\/]|$)/g)].some(({ index }) => {
    try {
      return lstatSync(resolve(path.slice(0, index))).isSymbolicLink()
    } catch {
      return false
    }
  })
}

/** Where a link leads whose target does not exist; null when the path is no link. */
function danglingTarget(path: string): string | null {
  const stat = lstatSync(path, { throwIfNoEntry: false })
  return stat?.isSymbolicLink() ? readlinkSync(path) : null
}
