import fc from 'fast-check'
import { vi } from 'vitest'
import { addDaysIso } from '../../core/dates.ts'
import type { IndexedFile } from '../../core/intakeRecords.ts'
import type { ActionEntry, IsoDay, Stakeholder } from '../../core/siteRecords.ts'
import { pathOf } from '../../core/workbook/following/copies.ts'
import { readLists } from '../../core/workbook/reading/readLists.ts'
import { defaultSettings, seedReal } from '../store/initialState.ts'
import { addFiles } from '../store/pieces/addFiles.ts'
import { indexingDone } from '../store/pieces/afterFolderReading.ts'
import { closeAsListed, takeOut } from '../store/register/chooseLists.ts'
import { furtherLists, keepFurther } from '../store/register/furtherLists.ts'
import { mendOldDocument } from '../store/site/mendOldDocuments.ts'
import { restore } from '../store/site/restoreDocument.ts'
import { serialize } from '../store/site/serializeSite.ts'
import { getState, replaceState, set } from '../store/state.ts'
import { PARC } from './openSites.ts'

// A site on which a test plays months. What happens there is drawn by chance, and the test keeps an account of its own, as the
// coordinator would. A life that comes out wrong is cut down to the few steps that matter.

/** The same lives each time. `LIVES=5000 npx vitest run window/lives` plays other ones, and more. */
export const lives = {
  seed: 1,
  numRuns: 300,
  ...(process.env.LIVES && { seed: Date.now(), numRuns: Number(process.env.LIVES) }),
}

/** The folder of the coordinator’s own lists. */
export const OWN = 'Pilotage'
export const FIRST_DAY = '2026-03-02'
const folder = new Map<string, IndexedFile>()

/** Opens the site with an empty folder. */
export function beginSite(people: Pick<Stakeholder, 'company' | 'email'>[] = []): void {
  folder.clear()
  goTo(FIRST_DAY)
  replaceState(emptySite())
  set((state) => {
    state.stakeholders = people.map((one, at) => ({
      ...one,
      id: `p-${at}`,
      siteId: PARC.id,
      contact: '',
      tradeCode: 'TCE',
      summoned: true,
    }))
  }, false)
}

const emptySite = () => seedReal(PARC, { ...defaultSettings(), localFolder: PARC.dir })

export function goTo(day: IsoDay, hour = '09'): void {
  vi.setSystemTime(`${day}T${hour}:00:00`)
  set((state) => void (state.today = day), false)
}

type Rows = readonly (readonly string[])[]

/** A workbook that was saved on the evening of a day, as the application reads it. */
export function workbook(path: string, sheets: Readonly<Record<string, Rows>>, day: IsoDay): IndexedFile {
  const name = path.replace(/^.*\//, '')
  const read = Object.entries(sheets).map(([sheet, rows]) => ({
    name: sheet,
    lines: rows.map((cells) => ({ cells: [...cells] })),
  }))
  const text = JSON.stringify(sheets)
  return {
    ...{ name, path: `${PARC.dir}/${path}`, size: text.length, date: `${day}T18:00:00`, ext: '.xlsx', kind: 'note' },
    ...{ text, pages: 1, toRead: false },
    lists: readLists(read, { language: 'fr', today: getState().today, savedOn: day, name: name.replace(/\.\w+$/, '') }),
  }
}

/** These files lie in the folder by now. Nobody has read them yet. */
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

/** The user agrees to close all that the site's own lists say to be done or gone. */
export function agreeToClose(): void {
  const own = getState().folderLists.filter(({ isIn, copyOf }) => isIn && !copyOf)
  for (const { id } of own) for (const as of ['done', 'gone'] as const) closeAsListed(id, as)
}

/** Of lists that came beside each other the user is asked which are theirs: those in this folder stay. */
export function keepOwnLists(): void {
  for (const [list, ...others] of furtherLists(getState())) {
    if (pathOf(list!).startsWith(`${PARC.dir}/${OWN}/`)) keepFurther(list!.id)
    else takeOut(...[list!, ...others].map(({ id }) => id))
  }
}

/** What the register asks for, a line each, in the order of the alphabet. */
export function openActions(): string[] {
  return getState()
    .actions.filter(({ status }) => status === 'open')
    .map(asLine)
    .toSorted()
}

export function asLine({
  description,
  owner,
  deadline = '',
}: Pick<ActionEntry, 'description' | 'owner' | 'deadline'>): string {
  return `${description}, ${owner}, ${deadline}`
}

const WORKS = [
  'Poser',
  'Régler',
  'Reprendre',
  'Nettoyer',
  'Peindre',
  'Isoler',
  'Contrôler',
  'Protéger',
  'Raccorder',
  'Sceller',
  'Déposer',
]
const THINGS = [
  'la verrière',
  'un regard',
  'les seuils',
  'le bardage',
  'une trappe',
  'les gaines',
  'le muret',
  'la pergola',
  'un siphon',
  'les volets',
  'le faîtage',
  'la rampe',
  'un auvent',
]
export const FIRMS = ['Rozec', 'Baral', 'Corlay']

/** Each number has words of its own, up to 143. */
export const work = (number: number) => `${WORKS[number % WORKS.length]} ${THINGS[number % THINGS.length]}`

export const inDays = addDaysIso
export { fc }
