// People copy a list on: to a sheet for each meeting, to a file for each week. What such names tell: when the copy was
// made, and which place or firm it is about. Lists of different places hold different actions, however alike they read.

import { plainHeading } from './headings.ts'

/** When a copy was made, as its name says. Moments of different kinds can't be compared. */
export interface NamedMoment {
  kind: 'day' | 'day of the year' | 'meeting'
  at: number
}

const MONTHS = [
  ['janvier', 'janv', 'january', 'jan'],
  ['fevrier', 'fevr', 'fev', 'february', 'feb'],
  ['mars', 'march', 'mar'],
  ['avril', 'avr', 'april', 'apr'],
  ['mai', 'may'],
  ['juin', 'june', 'jun'],
  ['juillet', 'juil', 'july', 'jul'],
  ['aout', 'august', 'aug'],
  ['septembre', 'september', 'sept', 'sep'],
  ['octobre', 'october', 'oct'],
  ['novembre', 'november', 'nov'],
  ['decembre', 'december', 'dec'],
]
const MONTH = MONTHS.flat().join('|')
/** What a number belongs to that stands behind it. */
const PLACE =
  'appt|apt|appart(?:ement)?|apartment|logt|logement|lot|villa|maison|house|flat|plot|unit|bat|batiment|building|bloc|block|escalier|esc|cage|stair|hall|zone|secteur|tranche|niveau|level|etage|floor|chambre|ch|room|local|porte|facade'
const NOT_OF_A_PLACE = String.raw`(?<!\b(?:${PLACE})\.? ?(?:n[°º])? ?)\b`

/** The ways to write a moment, the most telling first. */
const MOMENTS: [RegExp, (groups: Record<string, string | undefined>) => NamedMoment | undefined][] = [
  [/\b(?<year>20\d\d)[-./ ]?(?<month>[01]\d)[-./ ]?(?<day>[0-3]\d)\b/, dayNamed],
  [/\b(?<day>[0-3]?\d)[-./ ](?<month>[01]?\d)[-./ ](?<year>20\d\d|\d\d)\b/, dayNamed],
  [/\b(?<day>[0-3]\d)(?<month>[01]\d)(?<year>20\d\d)\b/, dayNamed],
  [
    new RegExp(String.raw`\b(?<day>[0-3]?\d)(?:er|st|nd|rd|th)?[-./ ](?<name>${MONTH})\b(?:[-./ ](?<year>20\d\d))?`),
    dayNamed,
  ],
  [
    /\b(?:s|sem|semaine|w|wk|week)[-./ ]*(?:n[°º] ?)?(?<week>[0-5]?\d)\b(?:[-./ ](?<year>20\d\d))?/,
    ({ week, year }) => dayOf(year, 0, 1 + 7 * Number(week)),
  ],
  [
    /\b(?:cr|rc|compte.?rendu|reunion|meeting|mtg)[-./ ]*(?:de chantier )?(?:n[°º#] ?|no\.? ?)?(?<number>\d{1,4})\b/,
    ({ number }) => ({ kind: 'meeting', at: Number(number) }),
  ],
  [new RegExp(String.raw`${NOT_OF_A_PLACE}(?<day>[0-3]\d)[-./ ](?<month>[01]\d)\b`), dayNamed],
  [new RegExp(String.raw`${NOT_OF_A_PLACE}(?<name>${MONTH})\b(?:[-./ ](?<year>20\d\d))?`), dayNamed],
]

function dayNamed({ day = '1', month, name, year }: Record<string, string | undefined>): NamedMoment | undefined {
  const at = month ? Number(month) - 1 : MONTHS.findIndex((names) => names.includes(name ?? ''))
  return at < 12 && Number(day) < 32 ? dayOf(year, at, Number(day)) : undefined
}

function dayOf(year: string | undefined, month: number, day: number): NamedMoment {
  // A leap year stands for the year that isn't named.
  const at = Date.UTC(year ? Number(year.slice(-2)) + 2000 : 2000, month, day) / 86_400_000
  return { kind: year ? 'day' : 'day of the year', at }
}

/** What a name says of its list: when it was copied, and what else it is about. */
export function readName(name: string): { moment?: NamedMoment; about: string[] } {
  const text = plainHeading(name)
    .replace(/['’]/g, ' ')
    .replace(/\ba jour\b/, ' ')
  for (const [pattern, momentOf] of MOMENTS) {
    const found = pattern.exec(text)
    const moment = found && momentOf(found.groups!)
    if (moment) return { moment, about: subjectsIn(text.replace(found[0], ' ')) }
  }
  return { about: subjectsIn(text) }
}

const NUMBERED_PLACE = new RegExp(
  String.raw`\b(${PLACE})s?[-./:| ]*(?:n[°º] ?)?(r\+\d+|nord|sud|est|ouest|north|south|east|west|[a-z]?\d+(?:[-.]\d+)?[a-z]?|[a-z])\b`,
  'g',
)

/** Words that any list may bear, and those that tell one copy from the next. */
const OF_ANY_LIST = new RegExp(
  String.raw`^(?:\d{1,2}|\d{5,}|20\d\d|v\d+|feuil(?:le)?\d*|sheet\d*|${words(`
    liste list suivi tableau registre register log plan fichier xlsx action tache task reserve defect defaut snag punch
    point chantier site opc reunion meeting semaine lundi mardi mercredi jeudi vendredi samedi monday tuesday wednesday
    thursday friday copie copy version final finale def maj mise jour nouveau nouvelle new old ancien relance provisoire
    projet bis ind indice rev de des du la le les et en au pour par sur of the and for to`)})s?$`,
)

function words(list: string): string {
  return list.trim().split(/\s+/).join('|')
}

/** Places, firms and whatever else tells one list from another: "appt 12", "dupont". */
function subjectsIn(text: string): string[] {
  const places = placesIn(text)
  const words = text.replace(NUMBERED_PLACE, ' ').match(/r\+\d+|[a-z\d]+/g) ?? []
  return [...places, ...words.filter((word) => !OF_ANY_LIST.test(word))]
}

/** The numbered places that a plain text names. */
export function placesIn(text: string): string[] {
  return Array.from(text.matchAll(NUMBERED_PLACE), ([, kind, name]) => `${kind!.slice(0, 3)} ${name}`)
}

/** Whether each of two lists is about something that the other isn't. */
export function differ(one: readonly string[], other: readonly string[]): boolean {
  return one.some((word) => !other.includes(word)) && other.some((word) => !one.includes(word))
}

/**
 * The positions of moments of one kind, the earliest first. Weeks and months that name no year may run over New Year: they
 * begin after the longest pause then.
 */
export function inOrder(moments: NamedMoment[]): number[] {
  const order = moments.map((_, at) => at).sort((a, b) => moments[a]!.at - moments[b]!.at)
  if (moments[0]?.kind !== 'day of the year') return order
  const days = order.map((at) => moments[at]!.at)
  const pauses = days.map((day, rank) => day - (days[rank - 1] ?? days.at(-1)! - 366))
  const longest = Math.max(...pauses)
  const first = longest > 2.5 * pauses[0]! ? pauses.indexOf(longest) : 0
  return [...order.slice(first), ...order.slice(0, first)]
}

/** A file that holds a state of a list. */
export interface ListFile {
  path: string
  /** The moment at which it was last written. */
  date: string
}

const SEASON = 60 * 86_400_000

/** Whether a file holds the later state of a list: as the names tell, or else the moments of writing. */
export function isLater(file: ListFile, other: ListFile): boolean {
  const [name, otherName] = [fileName(file.path), fileName(other.path)]
  const [moment, otherMoment] = [readName(name).moment, readName(otherName).moment]
  const apart = Date.parse(file.date) - Date.parse(other.date)
  if (moment && moment.kind === otherMoment?.kind && moment.at !== otherMoment.at && Math.abs(apart) < SEASON) {
    return inOrder([otherMoment, moment])[1] === 1
  }
  // Files that were copied together were all written in that minute.
  return Math.abs(apart) > 60_000 ? apart > 0 : name.localeCompare(otherName, 'en', { numeric: true }) > 0
}

/** The places and firms that the names of files, and of their folders, tell of. The site that they share is none. */
export function subjectsOfFiles(paths: string[]): Map<string, string[]> {
  const folders = paths.map((path) => path.split(/[/\\]/).slice(0, -1))
  const shared = folders[0]?.filter((name, at) => folders.every((folder) => folder[at] === name)) ?? []
  const site = shared.flatMap((name) => readName(name).about)
  return new Map(
    paths.map((path, at) => {
      const places = folders[at]!.slice(shared.length).flatMap((name) => placesIn(plainHeading(name)))
      return [path, [...places, ...readName(fileName(path)).about].filter((word) => !site.includes(word))]
    }),
  )
}

function fileName(path: string): string {
  return path.slice(Math.max(path.lastIndexOf('/'), path.lastIndexOf('\\')) + 1).replace(/\.\w+$/, '')
}
