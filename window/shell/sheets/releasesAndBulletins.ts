import type { Bulletin } from '../../../bridge/bridgeRecords.ts'
import { isValidIsoDate } from '../../../core/dates.ts'
import type { IsoDay, Language } from '../../../core/siteRecords.ts'
import { MAKER_SITE } from '../../../core/makerAddresses.ts'
import { formatDateLong } from '../../store/interfaceDates.ts'
import type { ReleaseNote } from './releaseNotes.ts'

// Which releases and security bulletins concern the installed version.

/** What came after the previous version; without one, the current release alone. */
export function notesSince(
  releases: readonly ReleaseNote[],
  previous: string | null | undefined,
  current: string,
): ReleaseNote[] {
  return releases
    .filter(({ version, items }) => {
      const age = compareVersions(version, current)
      return items.length > 0 && (previous ? age <= 0 && compareVersions(version, previous) > 0 : age === 0)
    })
    .toSorted((a, b) => compareVersions(b.version, a.version))
}

/** The bulletins to show, the latest first. */
export function bulletinsFor(bulletins: readonly Bulletin[], version: string, read: readonly string[]): Bulletin[] {
  return bulletins
    .filter((bulletin) => !read.includes(bulletin.id) && affects(bulletin.affects, version))
    .toSorted((a, b) => (a.date < b.date ? 1 : a.date > b.date ? -1 : 0))
}

const COMPARED: Record<string, (difference: number) => boolean> = {
  '>=': (difference) => difference >= 0,
  '<=': (difference) => difference <= 0,
  '>': (difference) => difference > 0,
  '<': (difference) => difference < 0,
  '=': (difference) => difference === 0,
}

/** Whether a version lies in a range such as ">=0.3.0 <0.5.0". A range that cannot be read never holds. */
export function affects(range: string, version: string): boolean {
  const terms = range.split(/\s+/).filter(Boolean)
  return (
    terms.length > 0 &&
    terms.every((term) => {
      const [, operator = '=', limit] = /^(>=|<=|>|<|=)?(\d+\.\d+\.\d+)$/.exec(term) ?? []
      return limit !== undefined && COMPARED[operator]!(compareVersions(version, limit))
    })
  )
}

/** Negative when `a` is older, 0 when they are equal; what follows a dash does not count. */
export function compareVersions(a: string, b: string): number {
  const [left, right] = [parts(a), parts(b)]
  const first = [0, 1, 2].find((at) => (left[at] ?? 0) !== (right[at] ?? 0)) ?? 0
  return (left[first] ?? 0) - (right[first] ?? 0)
}

function parts(version: string): number[] {
  const [numbers = ''] = version.split('-')
  return numbers.split('.').map((part) => Number.parseInt(part, 10) || 0)
}

export function filmUrl(film: string, language: Language): string {
  return `${MAKER_SITE}${language === 'en' ? '/en/tutorials' : '/tutoriels'}#${film}`
}

/** "lundi 28 septembre"; a day that is none stays as it is written. */
export function formatDay(day: IsoDay): string {
  return isValidIsoDate(day) ? formatDateLong(day) : day
}
