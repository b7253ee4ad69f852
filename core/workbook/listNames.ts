// What the names of files, folders and sheets tell of their lists. A name may say when a list was saved, which copy of
// it this is, or how far its lines are: "S51", "relu MOA", "Soldées". These are moments, and a closed set. What is
// left of the name tells what the list is about.

import { withoutAccents } from '../search/withoutAccents.ts'
import { PLACE_NOUNS } from './actionPlace.ts'
import { isAboutDefects } from './columnHeadings.ts'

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
  const sheets = [one, other].map(({ sheet }) => readSheet(sheet))
  const isOneFile = one.path === other.path
  const isNamed = sheets.every(({ isProgramsOwn }) => !isProgramsOwn)
  if (isOneFile && !isNamed) return withoutCopy(one.sheet) === withoutCopy(other.sheet) ? 'perhaps' : 'other'
  const [names, others] = isOneFile ? [[], []] : [partsBeyond(one.path, other.path), partsBeyond(other.path, one.path)]
  const [all, allOthers] = [names, others].map((parts, at) =>
    sheets[at]!.isProgramsOwn ? parts : [...parts, sheets[at]!],
  )
  if (nameMore(all!, allOthers!) && nameMore(allOthers!, all!)) return 'apart'
  // "Feuil1" may be called anything in the next file.
  const [mine, theirs] = isNamed ? [all!, allOthers!] : [names, others]
  if (said(mine, 'words') !== said(theirs, 'words') || names.at(-1)?.isProgramsOwn) return 'other'
  const [doubt, otherDoubt] = [said(mine, 'doubtful'), said(theirs, 'doubtful')]
  const isSure = !doubt || !otherDoubt || doubt === otherDoubt
  return isSure && (isNamed || one.sheet === other.sheet) ? 'same' : 'perhaps'
}

/** Whether the names allow that two tables are states of one list. */
export function isSameName(one: NamedList, other: NamedList): boolean {
  return ['same', 'perhaps'].includes(compareNames(one, other))
}

function withoutCopy(sheet: string): string {
  return sheet.replace(/ \(\d+\)$/, '')
}

/** Whether some names tell of a place that others don't. */
function nameMore(some: ReadName[], others: ReadName[]): boolean {
  return some.some(({ places }) => places.some((place) => !others.some((name) => name.places.includes(place))))
}

/** What several names say together. */
function said(names: ReadName[], what: 'words' | 'doubtful'): string {
  return names
    .map((name) => name[what])
    .filter(Boolean)
    .join(' ')
}

/** A file's name, behind those of its folders in which the other file doesn't lie. */
function partsBeyond(path: string, other: string): ReadName[] {
  const [parts, others] = [path, other].map((each) => each.split(/[/\\]+/))
  const name = readFile(parts!.pop()!.replace(/\.\w+$/, ''))
  const own = parts!.filter((folder, at) => folder !== others![at])
  return [...own.map(readFile), name]
}

/** What a list's name tells where another one has the same columns: "Palier 5", "Aile est", "Jade". */
export function ownNameOf(one: NamedList, other: NamedList): string {
  const sheet = readSheet(one.sheet)
  const ofSheet = sheet.isProgramsOwn ? '' : sheet.text
  if (one.path === other.path || (ofSheet && nameMore([sheet], [readSheet(other.sheet)]))) return ofSheet
  const [parts, others] = [partsBeyond(one.path, other.path), partsBeyond(other.path, one.path)]
  const folder = parts.slice(0, -1).find(({ words }) => words && !others.some((part) => part.words === words))
  if (folder) return folder.text
  const [name, theirs] = [parts, others].map((names) => names.at(-1)!.text)
  if (name === theirs) return ofSheet
  // "Réserves Jade", but "Couverture points".
  const [own, otherOwn] = [name, theirs].map((text) => text!.replace(/^\S+[\s-]*/, ''))
  return own && own !== otherOwn ? own : ofSheet || name!
}

/** Whether two files list the defects of two places: "Réserves Jade", "Réserves Rubis". */
export function nameDefects(one: NamedList, other: NamedList): boolean {
  return [one, other].every(({ path }) => isAboutDefects(partsBeyond(path, '').at(-1)!.words))
}

/** Whether a file goes on where a list's others stopped: it is called like one of them but for the moment, and copies none. */
export function isNextFile(path: string, others: readonly string[]): boolean {
  const copyOf = (of: string) => {
    const name = of.slice(Math.max(of.lastIndexOf('/'), of.lastIndexOf('\\')) + 1)
    return name.slice(withoutMachines(name).length) + readFile(name).copy
  }
  const namesakes = others.filter((other) => isSameName({ path, sheet: '' }, { path: other, sheet: '' }))
  const copy = copyOf(path)
  return namesakes.length > 0 && namesakes.every((other) => copyOf(other).length >= copy.length)
}

/** Whether a sheet is named after the state of its lines alone: "En cours", "Soldées". */
export function isSheetOfStates(sheet: string): boolean {
  const { words, isOfStates } = readSheet(sheet)
  return isOfStates && words === ''
}

/** Whether a numbered or dated sheet is older than another one: negative if so, 0 if nobody can tell. */
export function compareMoments(sheet: string, other: string): number {
  const [one, another] = [momentOf(sheet), momentOf(other)]
  // After week 52 comes week 1.
  const halfYear = Math.max(one, another) > 53 ? 186 : 26
  return Math.abs(one - another) > halfYear ? another - one : one - another
}

function momentOf(sheet: string): number {
  const name = withoutAccents(sheet).toLowerCase()
  const [, date = '', month] = new RegExp(`(?:(\\d+)${ORDINAL}?[ -]?)?(?<![a-z])(${MONTH})(?![a-z])`).exec(name) ?? []
  if (month) return dayOfYear(MONTHS.findIndex((each) => new RegExp(`^(?:${each})$`).test(month)) + 1, Number(date))
  const [, day, monthNumber] = /(\d+)[-./](\d+)(?![-./\d])/.exec(name) ?? []
  const isIso = /\d{4}-\d+-\d+/.test(name)
  if (monthNumber)
    return isIso ? dayOfYear(Number(day), Number(monthNumber)) : dayOfYear(Number(monthNumber), Number(day))
  return Number(/\d+/.exec(name)?.[0] ?? 0)
}

function dayOfYear(month: number, day: number): number {
  return month * 31 + day
}

interface ReadName {
  /** As it is written, without moments. */
  text: string
  /** Its words in any order, but its places in theirs. */
  words: string
  /** Its numbers, single letters and sides. */
  places: string[]
  /** A moment to some, a place to others. */
  doubtful: string
  isOfStates: boolean
  /** What tells that it is a copy: "relu", "(2)". */
  copy: string
  isProgramsOwn: boolean
}

const MONTHS = [
  ...['jan(?:v|vier|uary)?', 'fev(?:r|rier)?|feb(?:ruary)?', 'mar(?:s|ch)?', 'avr(?:il)?|apr(?:il)?', 'mai|may'],
  ...['juin|june?', 'juil(?:let)?|july?', 'aout|aug(?:ust)?', 'sept?(?:embre|ember)?', 'oct(?:obre|ober)?'],
  ...['nov(?:embre|ember)?', 'dec(?:embre|ember)?'],
]
const MONTH = `(?:${MONTHS.join('|')})`
const WEEKDAY =
  '(?:lun(?:di)?|mar(?:di)?|mer(?:credi)?|jeu(?:di)?|ven(?:dredi)?|sam(?:edi)?|dim(?:anche)?' +
  '|mon(?:day)?|tue(?:s|sday)?|wed(?:nesday)?|thu(?:rs|rsday)?|fri(?:day)?|sat(?:urday)?|sun(?:day)?)'
const [DAY, MONTH_NUMBER, YEAR] = ['(?:0?[1-9]|[12]\\d|3[01])', '(?:0?[1-9]|1[0-2])', '(?:20)?[2-4]\\d']
const [DD, MM] = ['(?:0[1-9]|[12]\\d|3[01])', '(?:0[1-9]|1[0-2])']
const ORDINAL = '(?:er|ere|e|eme|st|nd|rd|th)'

const DATES = [
  `(?:(?:${WEEKDAY}|w/?c) )?${DAY}${ORDINAL}?[ -]?${MONTH}(?:[ -]?${YEAR})?`,
  `${WEEKDAY} ${DAY}`,
  `${MONTH}(?:[ -]${DAY}${ORDINAL}?)?(?:,?[ -]?${YEAR})?`,
  `20\\d\\d[-./ ]${MONTH_NUMBER}[-./ ]${DAY}`,
  `${DAY}[-./ ]${MONTH_NUMBER}[-./ ]${YEAR}`,
  `(?:20)?[2-4]\\d${MM}${DD}`,
  `${DD} ${MM}`,
  `${DD}${MM}(?:20)?[2-4]\\d`,
  `20[2-4]\\d`,
  // The sixth of December, but flats 6 to 12.
  `0\\d[-./]${MONTH_NUMBER}|${DAY}[-./]0[1-9]|(?:1[2-9]|[23]\\d)[-./]${MONTH_NUMBER}`,
]

const VERSIONS = '(?:versions?|vers?|rev(?:ision)?|indice|ind|issue)'
const ROUNDS = [
  `(?:semaine|sem|week|wk|crc?|rc|pv|[ps]m|reu|(?<!salles? de )reunion|mtg|meeting|relance|maj|visite?` +
    `|update|${VERSIONS})[ .]*(?:n[°º]?[ .]*|no[ .]+|#)?\\d+[a-z]?(?:bis|ter)?(?![-./]\\d)`,
  `${VERSIONS}[ .]+[a-z]`,
  `\\d+${ORDINAL} (?:reunion|meeting|visite?|relance|version|passage)`,
  `contre-visite`,
  // Weeks and versions, but basements and villas have one digit.
  `[sw](?:0[1-9]|[1-4]\\d|5[0-3])|v\\d\\d`,
]

/** What tells of a second file beside the list's own. */
const COPIES =
  '\\(\\d+\\)|cop(?:ie|y)(?: (?:de|of))?|backup|sauvegarde|(?:annote|commente)e?s?|vus?|relue?s?|marked[ -]?up|comment(?:s|aires?)'
const VERSIONS_IN_WORDS =
  '(?:corrige|modifie|diffuse|valide|signe|envoye)e?s?|issued|sent|revised|updated?|avant(?!-)|apres|before|after|maj|a jour' +
  '|finale?|def(?:initif)?|draft|brouillon|previous|precedente?|passee?|(?:ancienne|nouvelle|old|new|last|derniere) version|(?:ancien|old)(?=\\W*$)'

const STATES =
  'en cours|en retard|en attente|(?:reste )?a (?:faire|lever|traiter)|urgente?s?|ouverte?s?|(?:non )?(?:solde|leve|cloture)e?s?' +
  '|clos(?:es?)?$|terminee?s?|faite?s?|synthese|recap|historique|archives?|open|closed?|done|overdue|pending|outstanding|completed?'

/** Who has looked at a copy stands behind the word for it. */
const READER = /(?<=\0)[ ,(-]*(?:(?:par|by) )?(?:[A-Z]{2,3}|archi(?:tecte?)?|client|contractor|entreprise)(?![A-Za-z])/g

const whole = (...parts: string[]) => `(?<![a-z\\d])(?:${parts.join('|')})(?![a-z\\d])`

function partsOfNames(places: string[], doubtful: string[]): RegExp {
  const parts = {
    places: whole(...places),
    // "Appt 12-01" is a door, "logements 12-01" a day.
    door: `(?<=\\b(?:appt|apt|logement|flat|chambre|room) )${DAY}-${MONTH_NUMBER}(?![-\\d])`,
    moment: whole(`(?:(?:au|du|le|of|on) )?(?:${DATES.join('|')})`, ...ROUNDS),
    copy: `(?<![a-z\\d])(?:${COPIES})(?![a-z\\d])`,
    version: `(?<![a-z\\d])(?:${VERSIONS_IN_WORDS})(?![a-z\\d])`,
    state: whole(STATES),
    doubtful: whole(`[svw]\\d+[a-z]?(?:bis|ter)?`, `passage \\d+`, `${DAY}[-./]${MONTH_NUMBER}`, ...doubtful),
  }
  return new RegExp(
    Object.entries(parts)
      .map(([name, part]) => `(?<${name}>${part})`)
      .join('|'),
    'gi',
  )
}

const NUMBER = '-?\\d+[a-z]?'
const PLACE =
  `(?:${PLACE_NOUNS}|lot|phase|palier|parking)[ .-]*(?:n[°º]? ?)?(?![svw]\\d)` + `(?:[a-z]?${NUMBER}|[a-z])(?![-./]\\d)`
const IN_SHEETS = partsOfNames([PLACE], [])
const IN_FILES = partsOfNames([PLACE], [`${DD}${MM}`])
/**
 * Files are counted at the beginning or at the end of their names. "Theatre 2 defects" are those of another theatre.
 */
const COUNTS = new RegExp(
  `(?<places>${whole(PLACE)})|(?<![a-z\\d+-])\\d{1,2}(?![a-z\\d-]|.*[a-z])` +
    `|^\\W*\\d{1,2}(?![a-z\\d-]| (?:rue|avenue|boulevard|road|street))`,
  'gi',
)

const PROGRAMS_OWN =
  /^(?:(?:feuil(?:le)?|sheet|tabelle|classeur|book)\s?\d*|(?:nouveau|new)\b.*\b(?:excel|calcul))(?: \(\d+\))?$/i

const SIDES = new Set('nord sud est ouest north south east west rdc ground first second third'.split(' '))

const LITTLE_WORDS = new Set('a au aux d de des du en et l la le les n no of on pour the for and sur'.split(' '))

const known = new Map<string, ReadName>()

/** Each name is compared with many. */
function once(key: string, read: () => ReadName): ReadName {
  const name = known.get(key) ?? read()
  known.set(key, name)
  return name
}

function readSheet(sheet: string): ReadName {
  return once(`\n${sheet}`, () => readName(sheet, IN_SHEETS))
}

function readFile(file: string): ReadName {
  return once(file, () => readName(withoutMachines(file), IN_FILES, COUNTS))
}

/** A file's name without what a shared folder adds to one of two versions. */
function withoutMachines(name: string): string {
  return name.replace(
    /[\s([-]*(?:copie (?:en |de )?)?\b(?:en )?confli(?:t|ct)\w*\b.*$|[\s([-]*[^\s([-]*(?:'s)? conflicted copy.*$/i,
    '',
  )
}

function readName(name: string, ...moments: RegExp[]): ReadName {
  const written = name.normalize('NFC').replaceAll('_', ' ').trim()
  let isOfStates = false
  let copy = ''
  const doubtful: string[] = []
  const plain = withoutAccents(written.replaceAll('À', 'à'))
  const masked = moments.reduce((text, parts) => {
    return text.replace(parts, (part, ...more) => {
      const found = more.at(-1) as Record<string, string | undefined>
      if (found.places) return part
      if (found.state) isOfStates = true
      // Nobody writes a villa "v2".
      if (found.copy) copy += part.toLowerCase()
      const isSure = found.moment || found.copy || found.version || found.state || part.startsWith('v')
      if (!isSure) doubtful.push(part.trim().toLowerCase())
      return '\0'.repeat(part.length)
    })
  }, plain)
  const left = masked.replace(READER, (part) => '\0'.repeat(part.length))
  const words = (left.match(/[a-z]\+\d+|(?<![a-z\d])-\d+|\d+[a-z]*|[a-z]+\d*/gi) ?? []).flatMap(wordOf)
  const isPlace = (word: string) => /\d|^[a-z]$/.test(word) || SIDES.has(word)
  const places = words.filter(isPlace)
  return {
    text: Array.from(left, (letter, at) => (letter === '\0' ? ' ' : written[at]))
      .join('')
      .replace(/(?<=^|\s)[\s([–-]+(?=\s|$)/g, ' ')
      .replace(/[()\s]+/g, ' ')
      .trim(),
    words: [...words.filter((word) => !isPlace(word)).toSorted(), ...places].join(' '),
    places,
    doubtful: doubtful.join(' '),
    isOfStates,
    copy,
    isProgramsOwn: PROGRAMS_OWN.test(written),
  }
}

const WRITTEN_ORDINAL = new RegExp(`(?<=\\d)${ORDINAL}$`)

/** "Lot 05" is lot 5, and "2e" the second. Only a capital letter alone is a name: "Bât A", "à voir". */
function wordOf(written: string): string[] {
  const word = written
    .toLowerCase()
    .replace(/^0+(?=\d)/, '')
    .replace(WRITTEN_ORDINAL, '')
  return LITTLE_WORDS.has(word) && !/^[A-Z]$/.test(written) ? [] : [word]
}
