// What the names of files and sheets tell of their lists: a place, or another word that one of two like lists lacks.

import { normalize } from '../search/withoutAccents.ts'
import { differInPlace, placesIn } from './actionPlace.ts'

/** Where a list stands: the file's name, and the sheet's unless the program gave it. */
export interface NamedList {
  path: string
  sheet: string
}

export function nameOfList({ path, sheet }: NamedList): string {
  return [fileName(path), /^(?:feuil(?:le)?|sheet|tabelle)\s?\d*$/i.test(sheet) ? '' : sheet]
    .filter(Boolean)
    .join(' · ')
}

/** A file's name without its ending, and without what a computer adds to the copy that it makes of one. */
function fileName(path: string): string {
  const name = path
    .slice(Math.max(path.lastIndexOf('/'), path.lastIndexOf('\\')) + 1)
    .replace(/\.\w+$/, '')
    .replace(/^(?:copie de|copy of) |[ -]+(?:copie|copy)(?: ?\(\d+\))?$/i, '')
  return name.replace(
    /[\s([-]*(?:copie (?:en |de )?)?\b(?:en )?confli(?:t|ct)\w*\b.*$|[\s([-]*[^\s([-]*(?:'s)? conflicted copy.*$/i,
    '',
  )
}

/** The words of a name, less those that tell one copy from the next: numbers, days, versions. */
function wordsOf(name: string): string[] {
  return normalize(name)
    .split(/[ -]/)
    .filter((word) => /^[a-z]{2,}$/.test(word))
}

/** Whether two names differ in numbers alone, or one of them is the other with the name of a machine behind it. */
export function isSameName(one: NamedList, other: NamedList): boolean {
  const [name, another] = [nameOfList(one), nameOfList(other)]
  const [words, others] = [wordsOf(name), wordsOf(another)]
  const isMachines = (long: string, short: string) =>
    long.startsWith(`${short}-`) && !long.slice(short.length).includes(' ')
  return words.join() === others.join() || isMachines(name, another) || isMachines(another, name)
}

/** Whether the names of two lists tell of different places. */
export function areApart(one: NamedList, other: NamedList): boolean {
  return differInPlace(placesIn(nameOfList(one)), placesIn(nameOfList(other)))
}

/** What sets a list's name apart from that of a like one: "Appt 12", "Rubis". */
export function ownNameOf(list: NamedList, other: NamedList): string {
  const [name, another] = [nameOfList(list), nameOfList(other)]
  if (areApart(list, other)) {
    const places = [...placesIn(name).values()]
    return places.filter((place) => !places.some((whole) => whole !== place && whole.includes(place))).join(', ')
  }
  const others = wordsOf(another)
  const own = name.split(/[\s·_-]+/).filter((word) => wordsOf(word).some((part) => !others.includes(part)))
  return [...new Set(own)].join(' ')
}
