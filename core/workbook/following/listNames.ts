// What the names of files, folders and sheets tell of their lists. A name may say when a list was saved, which copy of
// it this is, or how far its lines are: "S51", "relu", "Soldées". These are moments, and a closed set. What is left of
// the name tells what the list is about.

import { withoutAccents } from '../../search/withoutAccents.ts'
import { PLACE_NOUNS } from '../../register/actionPlace.ts'
import { isAboutDefects } from '../reading/columnHeadings.ts'

/** Where a list stands. */
export interface NamedList {
  path: string
  sheet: string
}

/**
 * What two names tell of their lists: they differ in moments alone; or in what is a moment or a place ("V1", "V2");
 * each has a number or a letter of its own, so that they are about two places; or they are called otherwise.
 */
export type Likeness = 'same' | 'perhaps' | 'apart' | 'other'

export function compareNames(one: NamedList, other: NamedList): Likeness {
  const [names, others] = [partsBeyond(one, other), partsBeyond(other, one)]
  if (nameMore(names, others) && nameMore(others, names)) return 'apart'
  // "Feuil1" may be called anything in the next file, and "Actions" become "À faire" and "Fait".
  const isDivided = isSheetOfStates(one.sheet) !== isSheetOfStates(other.sheet)
  const isNamed = !isUnnamed(one.sheet) && !isUnnamed(other.sheet) && !isDivided
  const [mine, theirs] = isNamed ? [names, others] : [names.slice(1), others.slice(1)]
  const say = (some: readonly ReadName[], what: 'words' | 'doubt') => some.flatMap((name) => name[what]).join(' ')
  if (mine.length === 0 || say(mine, 'words') !== say(theirs, 'words')) return 'other'
  if (one.path !== other.path && isUnnamed(nameOf(one.path))) return 'other'
  const isSure = !say(mine, 'doubt') || !say(theirs, 'doubt') || say(mine, 'doubt') === say(theirs, 'doubt')
  return isSure && (isNamed || one.sheet === other.sheet) ? 'same' : 'perhaps'
}

/** Whether the names allow that two tables are states of one list. */
export function isSameName(one: NamedList, other: NamedList): boolean {
  return ['same', 'perhaps'].includes(compareNames(one, other))
}

/** "R+1 R+2 R+3" goes on in "R+2 R+3", whatever the list was called before that. */
export function nameOnePlace(one: NamedList, other: NamedList): boolean {
  const [places, others] = [partsBeyond(one, other), partsBeyond(other, one)].map((names) =>
    names.flatMap((name) => name.places),
  )
  return places!.some((place) => others!.includes(place))
}

/** Whether some names tell of a place that others don't. */
function nameMore(some: readonly ReadName[], others: readonly ReadName[]): boolean {
  return some.some(({ places }) => places.some((place) => !others.some((name) => name.places.includes(place))))
}

/** The names of a sheet, of its file, and of the folders in which the other one doesn't lie. */
function partsBeyond({ path, sheet }: NamedList, other: NamedList): ReadName[] {
  const own = readName(isUnnamed(sheet) ? '' : sheet)
  if (path === other.path) return [own]
  const [folders, others] = [path, other.path].map((each) => each.split(/[/\\]+/).slice(0, -1))
  const ownFolders = folders!.filter((folder, at) => folder !== others![at])
  // "01 Plans" and "02 Listes" are in order, and no places.
  const named = ownFolders.map((folder) => readName(folder.replace(/^\d\d?[\s._-]+(?=\p{L}{2})/u, '')))
  return [own, ...named, readName(nameOf(path), true)]
}

function nameOf(path: string): string {
  return path.replace(/^.*[/\\]|\.\w+$/g, '')
}

/** What a list's name tells where another one has the same columns: "Palier 5", "Aile est", "Jade". */
export function ownNameOf(one: NamedList, other: NamedList): string {
  const [names, others] = [partsBeyond(one, other), partsBeyond(other, one)]
  // "Suivi" and "Liste" in two files tell nothing.
  const telling = names.length === 1 || nameMore(names.slice(0, 1), others) ? names : names.slice(1)
  const own = telling.find(({ text }) => text && !others.some((name) => name.text === text))
  if (!own || own !== names.at(-1) || names.length === 1) return own?.text ?? ''
  // "Réserves Jade", but "Jade points".
  const [name, another] = [own, others.at(-1)!].map(({ text }) => text.replace(/^\S+[\s-]*/, ''))
  return name && name !== another ? name : own.text
}

/** Whether two files list the defects of two places: "Réserves Jade", "Réserves Rubis". */
export function nameDefects(one: NamedList, other: NamedList): boolean {
  return [one, other].every(({ path }) => isAboutDefects(nameOf(path)))
}

/** Whether a file goes on where a list's others stopped: it is called like one of them but for the moment, and is no copy. */
export function isNextFile(path: string, others: readonly string[]): boolean {
  const isCopy = (name: string) => /\(\d+\)|\b(?:cop(?:ie|y)|backup|sauvegarde|relu|vu)\b/i.test(nameOf(name))
  const namesakes = others.filter((other) => isSameName({ path, sheet: '' }, { path: other, sheet: '' }))
  return namesakes.length > 0 && (!isCopy(path) || namesakes.every(isCopy))
}

/**
 * The words that a file's name has beside all of another one's, and those of its own folders: "réponses Roy" in "Suivi 12
 * réponses Roy". Undefined where it doesn't say all that the other one says.
 */
export function wordsAdded(path: string, other: string): Record<'name' | 'folders', string[]> | undefined {
  const [words, before] = [path, other].map((each) => readName(nameOf(each), true).words)
  if (before!.length === 0 || !before!.every((word) => words!.includes(word))) return undefined
  const isNew = (word: string) => !before!.includes(word)
  const folders = partsBeyond({ path, sheet: '' }, { path: other, sheet: '' }).slice(1, -1)
  return { name: words!.filter(isNew), folders: folders.flatMap((folder) => folder.words).filter(isNew) }
}

/** "Décisions 3 (après appel)" goes on where "Décisions 2" stopped, "Décisions 2 Roy" doesn't. */
export function isNextNumber(path: string, others: readonly string[]): boolean {
  const numbersIn = (each: string) =>
    nameOf(each)
      .replace(/\(\d+\)/g, '')
      .match(/\d+/g) ?? []
  const before = new Set(others.flatMap(numbersIn))
  const isNew = before.size > 0 && numbersIn(path).some((number) => !before.has(number))
  return isNew && others.some((other) => wordsAdded(path, other) !== undefined)
}

/** The initials by which a file is called otherwise than another one: "KB" in "Suivi S51 (KB)", "RE" in "RE Suivi S51". */
export function signatureIn(path: string, other: string): string {
  const [name, before] = [path, other].map(nameOf)
  const added = name!.includes(before!) ? name!.replace(before!, '').replaceAll('_', ' ') : ''
  return /^\W*(?!NEW|OLD|BIS)([A-Z]{2,3})\W*$/.exec(added)?.[1] ?? ''
}

/** Whether a sheet is named after the state of its lines alone: "En cours", "Soldées". */
export function isSheetOfStates(sheet: string): boolean {
  return STATES_ALONE.test(withoutAccents(sheet))
}

interface ReadName {
  /** As it is written, without moments. */
  text: string
  /** What it is about, its words in any order. */
  words: string[]
  /** Of these its numbers, single letters and sides. */
  places: string[]
  /** A moment to some, a place to others. */
  doubt: string[]
}

const MONTH =
  '(?:jan(?:v|vier|uary)?|fev(?:rier)?|feb(?:ruary)?|mar(?:s|ch)?|avr(?:il)?|apr(?:il)?|mai|may|juin|june?|juil(?:let)?' +
  '|july?|aout|aug(?:ust)?|sept?(?:embre|ember)?|oct(?:obre|ober)?|nov(?:embre|ember)?|dec(?:embre|ember)?)'
const [DD, MM, YEAR] = ['[0-3]\\d', '(?:0\\d|1[0-2])', '(?:20)?[2-4]\\d']
const ORDINAL = '(?:er|ere|e|eme|st|nd|rd|th)'
const ROUND =
  '(?:semaine|sem|week|wk|crc?|rc|pv|pm|reu|reunion|copil|mtg|meeting|relance|visite?|report|rapport|rpt|version|rev|indice|ind|issue)'
const STATES =
  'en cours|en retard|en attente|a faire|a lever|urgente?s?|ouverte?s?|solde?e?s?|levee?s?|clos|cloturee?s?|reglee?s?|traitee?s?|terminee?s?|finie?s?|faite?s?' +
  '|synthese|historique|archives?|open|closed(?: out)?|cleared|resolved|finished|done|overdue|outstanding|completed?'
const STATES_ALONE = new RegExp(`^\\s*(?:${STATES})[\\s\\d]*$`, 'i')

/** A number behind a noun of a place belongs to it: "Appt 12", and perhaps "Appt 12-01". */
const FREE = String.raw`(?<!\b(?:${PLACE_NOUNS}|lot|palier|phase|parking)[ .-]*(?:n[°o]? ?)?)`

const MOMENTS = new RegExp(
  String.raw`\b(?:${[
    `(?:\\d\\d?${ORDINAL}?[ -]?)?${MONTH}(?:[ -]\\d\\d?(?!\\d))?(?:[ -]?${YEAR})?`,
    `(?:lundi|mardi|mercredi|jeudi|vendredi|samedi|monday|tuesday|wednesday|thursday|friday|mon|tue|wed|thu|fri)(?: \\d\\d?${ORDINAL}?(?![-./\\d]))?`,
    `${YEAR}[-./ ]?${MM}[-./ ]?${DD}|${DD}[-./ ]?${MM}[-./ ]?${YEAR}|${FREE}${DD}[-. ]${MM}|${MM}[-. ]20[2-4]\\d|20[2-4]\\d[-. ]${MM}|(?:[tq][1-4] )?20[2-4]\\d|[svw]\\d\\d`,
    `${ROUND}[ .]*(?:n[°o]?[ .]*)?(?:${DD}[-. ]${MM}(?:[-. ]${YEAR})?|\\d+[a-z]*|[a-z]\\d*)|\\d+${ORDINAL} ${ROUND}`,
    'copie|copy|backup|sauvegarde|corrigee?|modifiee?|envoyee?|issued|updated?|marked up|vue?|relue?|annotee?|diffusee?',
    'avant|apres|before|after|maj|a jour|current|actuel(?:le)?s?|superseded|final|def|definitif|draft|brouillon|previous',
    // "Old" also names a wing.
    '(?:old|new|ancienne|nouvelle) version|(?:old|new|newest|latest|ancien(?:ne)?s?)(?=(?:\\W+(?:new|final|copy|\\d))*\\W*$)',
    STATES,
  ].join('|')})\b|\(\d+\)`,
  'gi',
)
const DOUBT = String.raw`\b[svw]\d[a-z]*\b|\bpassage \d+|\b\d\d?[-./]\d\d?\b`
const DOUBT_IN_SHEETS = new RegExp(DOUBT, 'gi')
/** Files are counted at the beginning or at the end of their names: "Suivi 12", "Suivi R12". "A12" is a flat. */
const DOUBT_IN_FILES = new RegExp(
  String.raw`${DOUBT}|\bp[01]\d\b|\b\d\d?(?:st|nd|rd|th)(?=\W*$)|${FREE}(?:\b\d{4}\b|\bn[°o]\.? ?\d+|^\W*\d\d?\b|(?<![\w+-])\d\d?(?=\W*$)|\b(?:r\d\d?|(?:m|n|opc)\d\d)(?=\W*$))`,
  'gi',
)

/** Behind a moment stands who has saved or read it: "S51 KB". */
const INITIALS = /(?<=\s\s)\(?[A-Z]{2,3}\)?(?=\s*$)/

/** The program named it. */
function isUnnamed(name: string): boolean {
  return /^(?:feuil|sheet|classeur|book)\s?\d*$/i.test(name)
}

const SIDES = /^(?:nord|sud|est|ouest|north|south|east|west)$/

const known = new Map<string, ReadName>()

/** Each name is compared with many. */
function readName(name: string, isFile = false): ReadName {
  const key = `${isFile}${name}`
  const before = known.get(key)
  if (before) return before
  const written = name.normalize('NFC').replaceAll('_', ' ')
  const doubt: string[] = []
  function leaveOut(moment: string): string {
    // Only a sheet is named after a villa or a basement.
    if (!isFile || !/^[svw]\d/i.test(moment)) doubt.push(moment.trim())
    return ' '.repeat(moment.length)
  }
  const left = withoutAccents(written)
    .replace(MOMENTS, (moment) => ' '.repeat(moment.length))
    .replace(isFile ? DOUBT_IN_FILES : DOUBT_IN_SHEETS, leaveOut)
    .replace(INITIALS, leaveOut)
  // Only a capital letter alone is a name: "Bât A", "à voir". "Lot 05" is lot 5, and "RDC-R+1" may go on to "R+2".
  const words = left
    .split(/[^\w+-]+/)
    .filter((word) => /\w/.test(word) && !/^[a-z]{1,2}$/.test(word))
    .map((word) =>
      word
        .toLowerCase()
        .replace(/^0+(?=\d)/, '')
        .replace(/^(rdc|r\+\d)-r\+\d$/, '$1'),
    )
    .toSorted()
  const read = {
    text: Array.from(left, (letter, at) => (letter === ' ' ? ' ' : written[at]))
      .join('')
      .replace(/(?<=^|\s)(?:[\s(),–-]+|au|du|of)(?=\s|$)/g, ' ')
      .replace(/\s+/g, ' ')
      .trim(),
    words,
    places: words.filter((word) => /\d|^[a-z]$/.test(word) || SIDES.test(word)),
    doubt,
  }
  known.set(key, read)
  return read
}
