import { lstat } from 'node:fs/promises'
import { basename, dirname } from 'node:path'
import type { DossierFile } from '../../core/intakeRecords.ts'
import { sameFolder } from '../app/realPaths.ts'

const MOST_COPIES = 5

/**
 * The files that a dossier holds. One that comes up in another place is known again by its size and by when it was written:
 * neither changes when a file is renamed or moved.
 */
export class KnownFiles {
  private readonly states = new Map<string, string>()
  private readonly places = new Map<string, Set<string>>()

  constructor(files: DossierFile[] = []) {
    for (const file of files) this.add(file)
  }

  has(path: string): boolean {
    return this.states.has(path)
  }

  /** Whether a file is known as it is now. */
  holds(file: DossierFile): boolean {
    return this.states.get(file.path) === stateOf(file)
  }

  add(file: DossierFile): void {
    const { path } = file
    this.remove(path)
    const state = stateOf(file)
    this.states.set(path, state)
    const places = this.places.get(state)
    if (places) places.add(path)
    else this.places.set(state, new Set([path]))
  }

  /** False for a file that is not known, or not any more. */
  remove(path: string): boolean {
    const state = this.states.get(path)
    if (state === undefined) return false
    const places = this.places.get(state)
    places?.delete(path)
    if (places?.size === 0) this.places.delete(state)
    return this.states.delete(path)
  }

  /** The dossier lets go of all others. */
  keepOnly(paths: string[]): void {
    const kept = new Set(paths)
    for (const path of [...this.states.keys()]) if (!kept.has(path)) this.remove(path)
  }

  /** Those that lay in one of these places: files by their own names, and all that was in a folder. */
  in(places: string[]): string[] {
    const left = new Set(places)
    const isIn = (path: string): boolean => left.has(path) || (dirname(path) !== path && isIn(dirname(path)))
    return [...this.states.keys()].filter(isIn)
  }

  /** Where a file that is new in its place lay before. Undefined for one that is new, or a copy. */
  async formerPlace(file: DossierFile): Promise<string | undefined> {
    const { path, size } = file
    const alike = [...(this.places.get(stateOf(file)) ?? [])]
    const namesakes = alike.filter((place) => basename(place) === basename(path))
    // Of several copies in a folder that was moved, each follows its own.
    for (const place of namesakes.toSorted((a, b) => commonEnd(b, path) - commonEnd(a, path)))
      if (await hasLeft(place, path)) return place
    // Many files that were written at once tell nothing of each other.
    if (size === 0 || alike.length > MOST_COPIES) return undefined
    const left = await Promise.all(alike.map((place) => hasLeft(place, path)))
    const renamed = alike.filter((_place, at) => left[at])
    return renamed.length === 1 ? renamed[0] : undefined
  }
}

function stateOf({ size, date }: DossierFile): string {
  return `${size}|${date}`
}

/** A drive that does not answer tells nothing of its files. */
export async function isGone(path: string): Promise<boolean> {
  return lstat(path).then(
    () => false,
    ({ code }: NodeJS.ErrnoException) => code === 'ENOENT' || code === 'ENOTDIR',
  )
}

/** Some disks find a file under its former name too when only the case of its letters has changed. */
async function hasLeft(place: string, to: string): Promise<boolean> {
  return (await isGone(place)) || (place.toLowerCase() === to.toLowerCase() && sameFolder(place, to))
}

function commonEnd(one: string, other: string): number {
  let length = 0
  while (length < one.length && one.at(-1 - length) === other.at(-1 - length)) length++
  return length
}
