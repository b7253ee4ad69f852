import { isCurrentState } from '../core/siteState.ts'

// A site's document is kept and sent without its records (sendChangedRecords.ts). In its lists [12] stands for the record
// of that number, and in its text [12, 57] for all from 12 to 57. Whatever is not plain has a number, lists too, so that a
// list of numbers can only be such a mark.

type Mark = [number: number]

/** More than any site holds, and few enough to be counted out. */
const LONGEST_RUN = 1_000_000

export function isMark(item: unknown): item is Mark {
  return Array.isArray(item) && item.length === 1 && typeof item[0] === 'number'
}

export function isRecord(item: unknown): item is object {
  return typeof item === 'object' && item !== null
}

export function itemsOf(document: object): unknown[] {
  return Object.values(document).flatMap((value) => (Array.isArray(value) ? (value as unknown[]) : []))
}

type Change = (value: unknown) => unknown

/** The document with every item of its lists changed, and its other members too where `other` is given. */
export function mapItems(document: object, change: Change, other?: Change): object {
  return mapLists(document, (items) => items.map(change), other)
}

function mapLists(document: object, change: (items: unknown[]) => unknown[], other: Change = (value) => value): object {
  const members = Object.entries(document)
  return Object.fromEntries(members.map(([name, value]) => [name, Array.isArray(value) ? change(value) : other(value)]))
}

/** The text of a document. What was numbered in one go takes no room in it, however large the site. */
export function writeDocument(document: object): string {
  return JSON.stringify(mapLists(document, joinMarks))
}

/** A document from its text, whatever its version; only in a current one are there marks. */
export function readDocument(json: string): unknown {
  const document: unknown = JSON.parse(json)
  return isCurrentState(document) ? mapLists(document, partMarks) : document
}

function joinMarks(items: unknown[]): unknown[] {
  const joined: unknown[] = []
  let run: number[] = []
  for (const item of items) {
    if (isMark(item) && item[0] === run.at(-1)! + 1 && item[0] - run[0]! < LONGEST_RUN) run[1] = item[0]
    else joined.push((run = isMark(item) ? [...item] : []).length > 0 ? run : item)
  }
  return joined
}

export function partMarks(items: unknown[]): unknown[] {
  const parted: unknown[] = []
  for (const item of items) {
    if (isRun(item)) for (let number = item[0]; number <= item[1]; number++) parted.push([number])
    else parted.push(item)
  }
  return parted
}

function isRun(item: unknown): item is [first: number, last: number] {
  if (!Array.isArray(item) || item.length !== 2) return false
  const length = item[1] - item[0]
  return Number.isInteger(length) && length > 0 && length < LONGEST_RUN
}
