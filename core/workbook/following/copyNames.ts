// What the name of a copy tells. Firms return a list as "RE Suivi" or "Retour Abgrall", colleagues keep it as "Suivi (1)", and
// an older state of it is put aside as "Archives/Suivi 12-12".

import type { RegisterRow } from '../../intakeRecords.ts'
import { ownWords, wordsOf } from '../../register/firmAddresses.ts'
import { isState, momentsBeyond, saysAllOf } from './comparedNames.ts'
import { isOfMeeting, nameOf, numbersIn, readName, withoutOrder } from './momentsInNames.ts'

/**
 * Whether a file is called like one that was made of another: "RE CR 31" of "CR 31", "Archives/Suivi" of "Listes/Suivi", and
 * "RE Suivi" of "Suivi S51".
 */
export function isMadeOf(path: string, other: string): boolean {
  const words = wordsOf(nameOf(path))
  const [own, others] = [path, other].map((file) => readName(nameOf(file), true).words)
  return (
    (wordsOf(nameOf(other)).every((word) => words.includes(word)) && countWords(path) > countWords(other)) ||
    (saysAllOf(path, other) && own!.length > others!.length)
  )
}

/** Whether a file is called after the minutes of a meeting, wherever it lies: "Diffusion/CR 12", "CR 12 signé" of "CR 12". */
export function isCalledAfterMinutes(path: string, other: string): boolean {
  const [name, minutes] = [path, other].map((file) => file.replace(/^.*[/\\]/, '')) as [string, string]
  return isOfMeeting(minutes) && (isState(name, minutes) || isMadeOf(name, minutes))
}

/** Whether a file bears a moment that a newer one lacks, and lies no higher: "Archives/Suivi 12-12" was put aside beside "Suivi". */
export function wasPutAside(path: string, newer: string): boolean {
  const others = momentsBeyond(newer, path)
  return depthOf(path) >= depthOf(newer) && momentsBeyond(path, newer).some((moment) => !others.includes(moment))
}

/**
 * What the name of an older file tells, beside a newer one with its lines: it was made of that ("RE Suivi"), sent to or returned
 * by a firm ("Retour Abgrall"), or put aside ("Archives/Relevé 12-12").
 */
export function copyByName(
  { path, rows }: { path: string; rows: readonly Owned[] },
  newer: string,
): 'made of it' | 'for a firm' | 'put aside' | undefined {
  if (isMadeOf(path, newer)) return 'made of it'
  if (isCalledAfterFirm(path, rows)) return 'for a firm'
  return wasPutAside(path, newer) ? 'put aside' : undefined
}

/** Whether a sheet is called like a copy of another one beside it: "Actions 19-12", "Copie d’Actions". */
export function isCopyOfSheet(sheet: string, other: string): boolean {
  const more = numbersIn(sheet).length - numbersIn(other).length
  return more > 0 || (more === 0 && sheet.includes(other))
}

/** Of two files that say the same: whether this one lies deeper in the folders, or as deep under a name that is no shorter. */
export function isOtherNameOf(path: string, other: string): boolean {
  const [depth, others] = [path, other].map(depthOf)
  return depth! > others! || (depth === others && nameOf(path).length >= nameOf(other).length)
}

function depthOf(path: string): number {
  return path.split(/[/\\]+/).length
}

/**
 * How many words a file is called by, and then its folders, moments twice: what was made of another file has more of them.
 * "Archives" says as much as a day in the file's own name.
 */
export function countWords(path: string): number {
  const names = path.split(/[/\\]+/).map(withoutOrder)
  return names.reduce((sum, name, at) => {
    const { isDated } = readName(name)
    const count = wordsOf(name).length + Number(isDated)
    return sum + (isDated || at === names.length - 1 ? 100 : 1) * count
  }, 0)
}

type Owned = Pick<RegisterRow, 'owner'>

/** Whether a file is called after a firm in its lines: "Extrait Abgrall", and "Corlay" for Corlay Fluides. */
export function isCalledAfterFirm(path: string, rows: readonly Owned[]): boolean {
  return ownersOf(rows).some(isIn(path))
}

/** Whether a file or a sheet is an extract for the firm of all its lines: "Réserves LUCAS", "LUCAS". */
export function isForFirm(name: string, rows: readonly Owned[]): boolean {
  return rows.length > 0 && ownersOf(rows).every(isIn(name))
}

function ownersOf(rows: readonly Owned[]): string[] {
  return [...new Set(rows.map(({ owner }) => owner))]
}

function isIn(name: string): (owner: string) => boolean {
  const said = wordsOf(nameOf(name))
  return (owner) => ownWords(owner, 3).some((word) => said.includes(word))
}
