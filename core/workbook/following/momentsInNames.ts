// What the name of a file, a folder or a sheet says by itself. It may tell when a list was saved, which copy of it this is, or
// how far its lines are: "S51", "relu", "Soldées". These are moments, and a closed set. What is left of the name tells what
// the list is about. A moment that isn't known here is taken for that: a new one joins the patterns below, and `dayInName`
// if sheets are put in order by it.

import { PLACE_NOUNS } from '../../register/actionPlace.ts'
import { withoutAccents } from '../../search/withoutAccents.ts'
import type { IsoDay } from '../../siteRecords.ts'
import { workbookDate } from '../reading/workbookDates.ts'

const MONTH =
  '(?:jan(?:v|vier|uary)?|fevr?(?:ier)?|feb(?:ruary)?|mar(?:s|ch)?|avr(?:il)?|apr(?:il)?|mai|may|juin|june?|juil(?:let)?' +
  '|july?|aout|aug(?:ust)?|sept?(?:embre|ember)?|oct(?:obre|ober)?|nov(?:embre|ember)?|dec(?:embre|ember)?)'
const [DD, MM, YEAR] = ['[0-3]\\d', '(?:0\\d|1[0-2])', '(?:20)?[2-4]\\d']
const ORDINAL = '(?:er|ere|e|eme|st|nd|rd|th)'
const MEETING =
  '(?:semaine|sem|week|wk|comptes?[ -]rendus?|crc?|rc|reu|(?<!salle[ -](?:de )?)reunion|copil|mtg|meeting)'
const ROUND = `(?:${MEETING}|pv|pm|relance|visite?|report|rapport|rpt|version|rev|indice|ind|issue)`
const STATES =
  'en cours|en retard|en attente|a faire|a lever|urgente?s?|ouverte?s?|solde?e?s?|levee?s?|clos(?!.couvert)|cloturee?s?|reglee?s?|traitee?s?|terminee?s?|finie?s?|faite?s?' +
  '|synthese|historique|archives?|anciens|open|closed(?: out)?|signed off|cleared|resolved|finished|done|overdue|outstanding|completed?'
const STATES_ALONE = new RegExp(`^\\s*(?:${STATES})[\\s\\d]*$`, 'i')

const OF_MEETING = new RegExp(`\\b(?:${MEETING}|pv|minutes)(?![a-z])`, 'i')

/** What a list and its versions are called. "Log-12" with its hyphen is a French flat. */
const LIST =
  '(?:suivi|liste|points?|actions?|tableau|tracker|register|(?:actions?|issues?|snags?)[ -]log|chantier|opc|rev|ind|version)'
/** "Suivi-12" is "Suivi 12", and "Réunion de chantier 12" or "CR-OPC-12" a meeting's. But "PV-101" and "RC-1" are flats. */
const JOINTS = new RegExp(
  [
    String.raw`(?<=\b${LIST})-(?=\w{1,3}\b)`,
    String.raw`(?<=\b(?:(?!rc)${MEETING}|minutes))(?:[ -](?:de )?(?:chantier|opc))?[ -](?=(?:n[°o]? ?)?\d{1,3}\b)`,
  ].join('|'),
  'gi',
)

/** A number behind a noun of a place belongs to it: "Appt 12", and perhaps "Appt 12-01". */
const notBehind = (site: string, log: string) =>
  String.raw`(?<!\b(?:${PLACE_NOUNS}|lot|palier|phase|parking|${site}|${log})[ .-]*(?:n[°o]? ?)?)`
const SITE = '(?:immeuble|plateau|section)'
/** "Log 2.03" is a flat ("logement"), "Action log 2.03" a list. */
const LOG = String.raw`(?<!\b(?:actions?|issues?|snags?|defects?|site)[ -])log`
const FREE = notBehind(SITE, LOG)
/**
 * A file is rather called after a list or the whole site: "Log 12", "Suivi immeuble 14-12". But "OPR log 12" and "Bât A log 12"
 * are flats there, too, since visits go to flats and buildings have them, and "Immeuble 12" is a place.
 */
const FREE_IN_FILES = notBehind(
  String.raw`${SITE}(?![ -]+[0-3]?\d[-. ]${MM}\b)`,
  String.raw`(?<=\b(?:opr|reserves?|levees?|suivi|visites?|livraisons?|bat(?:iment)?)\b.*)${LOG}`,
)
/** "S 51" is "S51", but "Bât S 12" is a flat, and "V 12" a villa. */
const SPACED_WEEK = new RegExp(String.raw`${FREE}\b([sw]) (?=\d\d?\b)`, 'gi')

/** What others follow. */
const COUNTED = new RegExp(
  String.raw`\b(?:${[
    // "S51-26", "CR 14-26". But "V13-24" are villas, and "Visite 21-24" goes to flats.
    `(?:${MEETING}[ .]*(?:n[°o]?[ .]*)?\\d?|[sw]\\d)\\d-${YEAR}`,
    // "14 décembre", "Dec 14", "Décembre 2026"
    `(?:\\d\\d?${ORDINAL}?[ -]?)?${MONTH}(?:[ -]\\d\\d?(?!\\d))?(?:[ -]?${YEAR})?`,
    `(?:lundi|mardi|mercredi|jeudi|vendredi|samedi|monday|tuesday|wednesday|thursday|friday|mon|tue|wed|thu|fri)(?: \\d\\d?${ORDINAL}?(?![-./\\d]))?`,
    // "261214", "14-12-2026", "14-12", "12-2026", "2026-51"
    `${YEAR}[-./ ]?${MM}[-./ ]?${DD}|${DD}[-./ ]?${MM}[-./ ]?${YEAR}|${FREE}${DD}[-. ]${MM}|${MM}[-. ]20[2-4]\\d|20[2-4]\\d[-. ][0-5]\\d`,
    // quarters and years: "T4 2026", "Q4 2026", "2026"
    '(?:[tq][1-4] )?20[2-4]\\d',
    // "S51", "W51", "V12"
    '[svw]\\d\\d(?!\\.\\d)',
    // "CR 31", "réunion n° 14", "rev B", "CR 14-12", "3e relance"
    `${ROUND}(?:[ .]*(?:n[°o]?[ .]*)?(?:${DD}[-.]${MM}(?:[-.]${YEAR})?|20[2-4]\\d(?:[-. ]\\d\\d?)+|\\d+[a-z]*)|[ .]+[a-z]\\d*)|\\d+${ORDINAL} ${ROUND}`,
  ].join('|')})\b|\(\d+\)`,
  'gi',
)
const OTHER_MOMENTS = new RegExp(
  String.raw`\b(?:${[
    'copie|copy|backup|sauvegarde|corrigee?|modifiee?|envoyee?|issued|updated?|marked up|vue?|relue?|annotee?|diffusee?',
    'avant|apres|before|after|maj|a jour|current|actuel(?:le)?s?|superseded|final|def|definitif|draft|brouillon|previous',
    STATES,
  ].join('|')})\b`,
  'gi',
)
/** "5.12" may be a day, but "2.01" alone is a flat on the second floor. */
const inDoubt = (free: string) => String.raw`\b[svw]\d[a-z]*\b|\bpassage \d+|${free}\b(?!^\d\.\d\d$)\d\d?[-./]\d\d?\b`
const DOUBT_IN_SHEETS = new RegExp(inDoubt(FREE), 'gi')
/** A number in the name of a file counts it, unless it stands behind a place or a letter: "Suivi 12", but "A12". */
const DOUBT_IN_FILES = new RegExp(
  String.raw`(?<=\b(?:${LIST}|log) (?:.* )?)v\d+\.\d+\b|${inDoubt(FREE_IN_FILES)}|${FREE_IN_FILES}(?<![\w+-]|\d\.)(?:\d\d?|\d{4})(?!\w)`,
  'gi',
)

export interface ReadName {
  /** As it is written, without moments. */
  text: string
  /** What it is about, its words in any order. */
  words: string[]
  /** Of these its numbers, single letters and sides. */
  places: string[]
  /** Whether it tells of any moment. */
  isDated: boolean
  /** The moments that others follow: days, months and counted rounds. */
  moments: string[]
  /** A moment to some, a place to others. */
  doubt: string[]
}

const SIDES = /^(?:nord|sud|est|ouest|north|south|east|west)$/

const readNames = new Map<string, ReadName>()

/** Each name is compared with many. */
export function readName(name: string, isFile = false): ReadName {
  const key = `${isFile}${name}`
  const before = readNames.get(key)
  if (before) return before
  const written = name.normalize('NFC').replaceAll('_', ' ')
  const [moments, doubt, others] = [[], [], []] as [string[], string[], string[]]
  const leaveOut =
    (...notes: string[][]) =>
    (moment: string) => {
      for (const note of notes) note.push(moment.trim().toLowerCase())
      return ' '.repeat(moment.length)
    }
  const left = withoutAccents(written)
    .replace(JOINTS, (joint) => ' '.repeat(joint.length))
    .replace(SPACED_WEEK, ' $1')
    .replace(COUNTED, leaveOut(moments))
    .replace(isFile ? DOUBT_IN_FILES : DOUBT_IN_SHEETS, leaveOut(moments, doubt))
    .replace(OTHER_MOMENTS, leaveOut(others))
  // Only a capital letter alone is a name: "Bât A", "à voir". "Lot 05" is lot 5.
  const words = left
    .split(/[^\w+.-]+|\.(?!\d)/)
    .filter((word) => /\w/.test(word) && !/^[a-z]{1,2}$/.test(word))
    .map((word) => word.toLowerCase().replace(/^0+(?=\d)/, ''))
    .toSorted()
  const text = Array.from(left, (letter, at) => (letter === ' ' ? ' ' : written[at]))
    .join('')
    .replace(/(?<=^|\s)(?:[\s(),–-]+|au|du|of|(?<=^\s*)de)(?=\s|$)/g, ' ')
    .replace(/\s+/g, ' ')
    .trim()
  const telling = isUnnamed(text) ? [] : words
  const read = {
    text: isUnnamed(text) ? '' : text,
    words: telling,
    places: telling.filter((word) => /\d|^[a-z]$/.test(word) || SIDES.test(word)),
    isDated: moments.length + others.length > 0,
    moments,
    doubt,
  }
  readNames.set(key, read)
  return read
}

/** The day after which something is called, or the first one of its month: "Lundi 14", "CR du 14-12", "Dec 14", "Décembre". */
export function dayInName(name: string, near: IsoDay): IsoDay | '' {
  const turned = name.replace(/^(\p{L}+) (\d\d?)$/u, '$2 $1')
  const days = [name, turned.replaceAll('_', '-').replace(/^\D+/, ''), `1 ${name}`]
  return days.map((day) => workbookDate(day, 'day-first', near)).find(Boolean) ?? ''
}

export function numbersIn(name: string): string[] {
  return name.match(/\d+/g) ?? []
}

/** Whether the program named it. */
export function isUnnamed(name: string): boolean {
  return /^(?:feuil|sheet|classeur|book)\s?\d*$/i.test(name)
}

/** Whether a name speaks of a meeting: "CR 12", "Compte-rendu du 14-12". */
export function isOfMeeting(name: string): boolean {
  return OF_MEETING.test(withoutAccents(name).replaceAll('_', ' '))
}

/** Whether a sheet is named after the state of its lines alone: "En cours", "Soldées". */
export function isSheetOfStates(sheet: string): boolean {
  return STATES_ALONE.test(withoutAccents(sheet))
}

/** The name of a file, without its folders and its ending. */
export function nameOf(path: string): string {
  return path.replace(/^.*[/\\]|\.\w+$/g, '')
}

/** "01 Plans" and "02 Listes" are in order, and no places. */
export function withoutOrder(folder: string): string {
  return folder.replace(/^\d\d?[\s._-]+(?=\p{L}{2})/u, '')
}
