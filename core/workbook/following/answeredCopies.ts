// A list goes to its firms, and comes back with their answers typed in it, under a name that is theirs. What they say to be
// done is proposed, and what they add comes in. Days and firms are the coordinator's, who may also go on in a copy.

import type { IndexedFile, RegisterRow, WorkbookList } from '../../intakeRecords.ts'
import { cameByMail } from '../../siteFolderNames.ts'
import type { KnownList, ListFile } from '../../siteState.ts'
import { continuedLines } from '../../register/continuedLines.ts'
import { isNextFile, isNextNumber, isSameName, signatureIn, wordsAdded } from './listNames.ts'
import { signOf } from './lineSigns.ts'

/** Whether a file goes on with a list, or holds what somebody answers in a copy of it. */
export type FileRole = 'own' | 'answer' | 'other'

/**
 * What a workbook is to a list, by its name, and where that leaves it open, by what it changes in all the `lists` known.
 * `initials` are those of whoever keeps the lists.
 */
export function roleOf(
  workbook: Pick<IndexedFile, 'path'> & { tables: readonly Pick<WorkbookList, 'rows'>[]; savedAt: string },
  { files }: Pick<KnownList, 'files'>,
  lists: Iterable<Pick<KnownList, 'said'>>,
  initials: readonly string[],
): FileRole {
  const { path, tables, savedAt } = workbook
  const others = files.flatMap((file) => (file.path === path || isAnswerTo(path, file.path) ? [] : file.path))
  if (others.some((other) => isAnswerTo(other, path))) return 'answer'
  const signature = others.map((other) => signatureIn(path, other)).find(Boolean) ?? ''
  if (initials.includes(signature) || isNextNumber(path, others)) return 'own'
  if (!signature && (others.length === 0 || isNextFile(path, others))) return 'own'
  const last = files.find((file) => file.path === path)
  // Read again, a file is what it was.
  if (last && momentIn(last).startsWith(savedAt)) return isBeside(last) ? 'answer' : 'other'
  // Somebody who saves a copy anew goes on in it, unless the list itself has been saved since.
  if (last && (!isBeside(last) || momentIn(last) >= files.at(-1)!.savedAt)) return 'own'
  const isNamesake = others.some((other) => isSameName({ path, sheet: '' }, { path: other, sheet: '' }))
  return (signature || !isNamesake) && holdsAnswers(tables, lists) ? 'answer' : 'other'
}

/** Whether the name or the folder of a file says that somebody has answered in a copy of another one. */
export function isAnswerTo(path: string, answer: string): boolean {
  const added = wordsAdded(answer, path)
  return added !== undefined && [...added.name, ...added.folders].some((word) => ANSWER.test(word))
}

const ANSWER = new RegExp(
  '^(?:retour|reponse|remarque|observation|commentaire|avis|completee?|remplie?|renvoyee?|' +
    'received|recu|comment|commented|reply|replies|response|returned|answer|answered|feedback|remark)s?$',
)

/** "Suivi 12 Roy" and "Suivi 12 (KR)" are copies of "Suivi 12", if they change little. */
export function isSignedAnswerTo(
  list: Pick<IndexedFile, 'path'> & Pick<KnownList, 'said'>,
  { path, rows }: Pick<IndexedFile, 'path'> & Pick<WorkbookList, 'rows'>,
): boolean {
  const isNamed = signatureIn(path, list.path) !== '' || Boolean(wordsAdded(path, list.path)?.name.length)
  return isNamed && holdsAnswers([{ rows }], [list])
}

/** Whether some tables have little that no list ever had, or say it of one firm alone. Who goes on in a copy changes more. */
export function holdsAnswers(
  tables: readonly Pick<WorkbookList, 'rows'>[],
  lists: Iterable<Pick<KnownList, 'said'>>,
): boolean {
  const said = new Set(Array.from(lists, (list) => list.said?.split(' ') ?? []).flat())
  const rows = tables.flatMap((table) => table.rows)
  const typed = rows.filter((row) => !said.has(signOf(row)))
  const [firms, all] = [typed, rows].map((some) => new Set(some.map(({ owner }) => owner)).size)
  return typed.length * 2 <= rows.length && (typed.length < 3 || (firms === 1 && all! > 1))
}

/**
 * Where somebody sends back on one sheet what stands on several of another workbook, the lists of these with the rows of
 * each. What is new comes to the first of them.
 */
export function sharedOut(
  lists: readonly KnownList[],
  { rows, kind }: WorkbookList,
  path: string,
): Map<string, RegisterRow[]> | undefined {
  const known = lists.filter(({ isIn, isExport, files }) => isIn && !isExport && files.length > 0)
  if (kind === 'other' || cameByMail(path)) return undefined
  for (const [own, sheets] of Map.groupBy(known, ({ files }) => files.at(-1)!.path)) {
    const lines = sheets.flatMap(({ id, lines: theirs, place }) =>
      theirs.map((line) => ({ id, ...line, place: line.place || place })),
    )
    if (own === path || sheets.length < 2 || rows.length * 2 > lines.length) continue
    const same = continuedLines(rows, lines, { reworded: false })
    const [first, ...others] = same.flatMap((at) => (at === undefined ? [] : lines[at]!.id))
    if (others.every((id) => id === first) || (others.length + 1) * 5 < rows.length * 4) continue
    return Map.groupBy(rows, (_, at) => lines[same[at] ?? -1]?.id ?? first!)
  }
  return undefined
}

/** The moment of a file that its list doesn't go on in: it sorts before all that do. */
export function beside(savedAt: string): string {
  return `0 ${momentIn({ savedAt })}`
}

export function isBeside({ savedAt }: Pick<ListFile, 'savedAt'>): boolean {
  return savedAt.startsWith('0')
}

function momentIn({ savedAt }: Pick<ListFile, 'savedAt'>): string {
  return savedAt.replace(/^0 ?/, '')
}
