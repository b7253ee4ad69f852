import type { Arbitrary } from 'fast-check'
import { vi } from 'vitest'
import { addDaysIso } from '../../core/dates.ts'
import type { IndexedFile } from '../../core/intakeRecords.ts'
import type { ActionEntry, IsoDay } from '../../core/siteRecords.ts'
import { pathOf } from '../../core/workbook/following/copies.ts'
import { pendingCommitments } from '../../core/register/pendingCommitments.ts'
import { readLists } from '../../core/workbook/reading/readLists.ts'
import { defaultSettings, seedReal } from '../store/initialState.ts'
import { addFiles } from '../store/pieces/addFiles.ts'
import { indexingDone } from '../store/pieces/afterFolderReading.ts'
import { closeManually } from '../store/register/changeActions.ts'
import { closeAsListed, takeOut } from '../store/register/chooseLists.ts'
import { furtherLists, keepFurther } from '../store/register/furtherLists.ts'
import { mendOldDocument } from '../store/older/mendOldDocuments.ts'
import { restore } from '../store/opening/restoreDocument.ts'
import { serialize } from '../store/site/serializeSite.ts'
import { context } from '../store/siteContext.ts'
import { getState, replaceState, set } from '../store/state.ts'
import { PARC } from './openSites.ts'

// A site on which tests play months by chance (window/lives/). Each keeps an account of its own, as the coordinator would, and
// holds the register against it. A life that comes out wrong is cut down to the few steps that matter.

/** The same lives each time, or as many others as the variable says. */
export const lives = process.env.LIVES ? { numRuns: Number(process.env.LIVES) } : { seed: 1, numRuns: 250 }

/** What an arbitrary makes. */
export type Drawn<Made> = Made extends Arbitrary<infer Value> ? Value : never

export const FIRST_DAY = '2026-03-02'
/** The coordinator's own files lie there. */
export const OWN = 'Pilotage'
const folder = new Map<string, IndexedFile>()

export function beginSite(): void {
  folder.clear()
  replaceState(emptySite())
  goTo(FIRST_DAY)
}

function emptySite() {
  return seedReal(PARC, { ...defaultSettings(), localFolder: PARC.dir })
}

/** A morning on the site. */
export function goTo(day: IsoDay): void {
  vi.setSystemTime(`${day}T09:00:00`)
  set((state) => void (state.today = day), false)
}

type Rows = readonly (readonly string[])[]

/** A workbook that was saved in the morning of a day, with the rows of each sheet, as the application reads it. */
export function workbook(path: string, sheets: Readonly<Record<string, Rows>>, day: IsoDay): IndexedFile {
  const name = path.replace(/^.*\//, '')
  const text = JSON.stringify(sheets)
  const read = Object.entries(sheets).map(([sheet, rows]) => ({
    name: sheet,
    lines: rows.map((cells) => ({ cells: [...cells] })),
  }))
  return {
    ...{ name, path: `${PARC.dir}/${path}`, size: text.length, date: `${day}T08:00:00`, ext: '.xlsx', kind: 'note' },
    ...{ text, pages: 1, toRead: false },
    lists: readLists(read, { language: 'fr', today: getState().today, savedOn: day, name: name.replace(/\.\w+$/, '') }),
  }
}

/** Files are laid into the folder while the application is closed. */
export function lay(...files: IndexedFile[]): void {
  for (const file of files) folder.set(file.path, file)
}

/** Files are saved, or moved into the folder, while the window is open. */
export function arrive(...files: IndexedFile[]): void {
  lay(...files)
  addFiles(files, 'local-folder')
}

/** The folder is read whole, as when it is opened for the first time, and at each start. */
export function readFolder(): void {
  addFiles([...folder.values()], 'indexing')
  indexingDone(folder.size, [...folder.keys()])
}

/** The application is ended, and started again on what it has stored. */
export function startAgain(): void {
  const { today } = getState()
  const restored = restore(emptySite(), structuredClone(serialize(getState())), false)
  mendOldDocument(restored)
  replaceState({ ...restored, today })
  readFolder()
}

/** Of lists that came beside each other the user is asked which ones stay. It is their own. */
export function keepOwnLists(): void {
  for (const lists of furtherLists(getState())) {
    if (pathOf(lists[0]!).startsWith(`${PARC.dir}/${OWN}/`)) keepFurther(lists[0]!.id)
    else takeOut(...lists.map(({ id }) => id))
  }
}

/** The user agrees to close what their own lists say to be done or no longer have, and what others say of work that is done. */
export function agreeToClose(isDone: (description: string) => boolean): void {
  const own = getState().folderLists.filter(({ isIn, copyOf }) => isIn && !copyOf)
  for (const { id } of own) for (const as of ['done', 'gone'] as const) closeAsListed(id, as)
  const said = new Set(pendingCommitments(context(getState())).map(({ commitment }) => commitment.actionRef))
  for (const { ref, description } of getState().actions) if (said.has(ref) && isDone(description)) closeManually(ref)
}

type Said = Pick<ActionEntry, 'description' | 'owner' | 'deadline'>

/** What the register asks for, as `inWords` says it. */
export function openActions(): string[] {
  return inWords(getState().actions.filter(({ status }) => status === 'open'))
}

export function inWords(some: readonly Said[]): string[] {
  return some.map(({ description, owner, deadline = '' }) => `${description}, ${owner}, ${deadline}`).toSorted()
}

/** What a list has of an action, and what is true of it by now. */
export interface Task extends Said {
  deadline: IsoDay | ''
  /** The day that the list gives. */
  written: IsoDay | ''
  isDone: boolean
}

const VERBS = 'Poser Régler Reprendre Nettoyer Peindre Isoler Contrôler Protéger Raccorder Sceller Déposer'.split(' ')
const THINGS = 'verrière clôture toiture façade trappe gaine murette pergola vanne fenêtre rampe marche serre'.split(
  ' ',
)
/** Whoever waits for something, or checks it, says so in the words of what is done. */
const CHECKS = ['Vérifier que la # est terminée', 'Attendre que la # soit levée', 'Faire solder la # par l’entreprise']
const NOBODY = 'À affecter'
export const FIRMS = ['Rozec', 'Baral', 'Corlay']

/** The tasks of a site, each in words of its own. Whoever types in a hurry fills in nothing else at times. */
export function tasksOfSite({ mayBeBare = false, rooms = [''] as readonly string[] } = {}): (day: IsoDay) => Task {
  let count = 0
  return (day) => {
    const check = count % 5 === 2 ? CHECKS[count % CHECKS.length] : undefined
    const words = (check ?? `${VERBS[count % VERBS.length]} la #`).replace('#', THINGS[count % THINGS.length]!)
    const room = rooms[count % rooms.length]!
    const description = room ? `${room} — ${words}` : words
    const isBare = mayBeBare && check !== undefined
    const deadline = isBare ? '' : addDaysIso(day, 10 + (count % 4))
    const owner = isBare ? NOBODY : FIRMS[count % FIRMS.length]!
    count++
    return { description, owner, deadline, written: deadline, isDone: false }
  }
}

/**
 * The rows of a list of actions, below the titles of their rooms, if they are in any. What is done may stand below the others,
 * under headings of its own.
 */
export function rowsOf(tasks: readonly Task[], isDoneBelow = false): string[][] {
  const headings = ['Action', 'Entreprise', 'Échéance']
  const rowOf = ({ description, owner, written }: Task) => [
    description.replace(/^.* — /, ''),
    owner === NOBODY ? '' : owner,
    written,
  ]
  function inRooms(some: readonly Task[], toRow: (task: Task) => string[]): string[][] {
    const byRoom = Map.groupBy(some, ({ description }) => /^(.*) — /.exec(description)?.[1] ?? '')
    return [...byRoom].flatMap(([room, theirs]) => [...(room ? [[room]] : []), ...theirs.map(toRow)])
  }
  if (!isDoneBelow) {
    const stateOf = ({ isDone, owner }: Task) => (isDone ? 'Fait' : owner === NOBODY ? '' : 'En cours')
    return [[...headings, 'Statut'], ...inRooms(tasks, (task) => [...rowOf(task), stateOf(task)])]
  }
  const [open, done] = [false, true].map((isDone) => tasks.filter((task) => task.isDone === isDone))
  const doneRows = done!.map((task) => rowOf(task).with(2, FIRST_DAY))
  return [headings, ...inRooms(open!, rowOf), ['Fait'], headings.with(2, 'Fait le'), ...doneRows]
}
