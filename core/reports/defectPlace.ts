import type { ReportDefect } from '../siteRecords.ts'

/** What a report keeps as the place of a defect for which the meeting named none. */
export const NO_PLACE = '—'

/** Empty when it is not known. */
export function placeOf({ location }: Pick<ReportDefect, 'location'>): string {
  return location === NO_PLACE ? '' : location.trim()
}
