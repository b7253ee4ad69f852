/*
 * Chooses one label and one title from the reports, trying the cases in a fixed order. A real site
 * without any report speaks of its pieces; next comes a site meeting issued today; failing both,
 * the next meeting is announced by its number. The wording differs between demonstration and real
 * site, but both count the numbers the same way.
 */
import type { IsoDay, Piece, Report, SiteRecord } from '../../../core/siteRecords.ts'
import type { Translate } from '../../../locales/text.ts'
import { formatDateShort } from '../../store/interfaceDates.ts'
import { isBeingRead } from '../../store/pieces/scannedPieces.ts'
import { amongParticulars } from '../../store/inEitherLanguage.ts'

interface Site {
  mode: 'demo' | 'real'
  site: SiteRecord
  today: IsoDay
  reports: readonly Report[]
  pieces: readonly Piece[]
  /**
   * Set while the folder's pieces are still on their way, so that an empty list isn't taken for an
   * empty dossier.
   */
  firstReading?: boolean
}

/** Where the site stands between two meetings: a label beside the dossier, and the title of its home. */
export function meetingLine(
  { mode, site, today, reports, pieces, firstReading }: Site,
  t: Translate,
): { label: string; title: string } {
  const real = mode === 'real'
  // Of any type and status: a visit or a draft uses up a number too.
  const last = highest(reports)
  // A demonstration without reports goes on below and announces meeting n°1.
  if (real && !last) {
    const isEmpty = pieces.length === 0 && !firstReading
    return {
      label: pieces.length > 0 ? pieceCounts(pieces, t) : t('dossier.view.noPiece'),
      title: isEmpty ? t('dossier.view.addFirstPieces') : t('dossier.view.onTheDesk', { code: site.code }),
    }
  }
  // A draft of today announces nothing yet.
  const latest = highest(
    reports.filter(({ type, date, status }) => type === 'site-meeting' && date === today && status === 'issued'),
  )
  if (latest) {
    const n = latest.number
    return real
      ? { label: t('dossier.view.heldRealLabel', { n }), title: t('dossier.view.heldRealTitle', { n }) }
      : { label: t('dossier.view.heldDemoLabel', { n }), title: t('dossier.view.heldDemoTitle', { n }) }
  }
  // One past the highest number: with reports 17 and 18 the next is 19. The label of a real site
  // takes the one off again to name the last report.
  const n = (last?.number ?? 0) + 1
  if (!real)
    return { label: t('dossier.view.thisMorningLabel', { n }), title: t('dossier.view.thisMorningTitle', { n }) }
  const cadence = site.meetingCadence
  return {
    label: t('dossier.view.lastReportLabel', { n: n - 1, date: ` · ${formatDateShort(last?.date)}` }),
    title: cadence ? t('dossier.view.nextMeetingCadence', { n, cadence }) : t('dossier.view.nextMeeting', { n }),
  }
}

/**
 * The order of the list doesn't matter. Of two reports with the same number the earlier in the
 * list wins, and an empty list gives undefined.
 */
function highest(reports: readonly Report[]): Report | undefined {
  return reports.reduce<Report | undefined>(
    (found, report) => (found && found.number >= report.number ? found : report),
    undefined,
  )
}

/**
 * The note on a piece stays in the language it was read in, so it is matched in either one,
 * whatever `t` speaks.
 */
const UNREADABLE = amongParticulars('store.piece.stateUnreadable')

function pieceCounts(pieces: readonly Piece[], t: Translate): string {
  const beingRead = pieces.filter(isBeingRead).length
  const unread = pieces.filter(({ meta }) => UNREADABLE.test(meta)).length
  // A count of zero leaves `false` here, which the filter drops, so no separator is left dangling.
  return [
    t('dossier.view.pieceAvailable', { count: pieces.length }),
    beingRead > 0 && t('dossier.feed.beingRead', { count: beingRead }),
    unread > 0 && t('dossier.view.unread', { count: unread }),
  ]
    .filter(Boolean)
    .join(' · ')
}
