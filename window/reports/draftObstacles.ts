import type { ReportComposition, ReportDraft } from '../../core/siteState.ts'
import { actionsWithoutDeadline, isCompleteDate } from '../../core/reports/missingDeadlines.ts'
import { openLists } from '../shell/openScreen.ts'
import { leadTo } from '../look/leadTo.ts'
import { t } from '../store/interfaceLanguage.ts'
import { updateReportDraft } from '../store/reports/reportDrafts.ts'
import type { Obstacle } from './DraftBar.tsx'
import { newActionId } from './NewActionFields.tsx'
import { NUMBER_FIELD } from './ReportNumberField.tsx'

interface Corrected {
  draft: ReportDraft
  composition: ReportComposition
  /** Why its number cannot be given; empty when it can. */
  unnumbered: string
  /** The register holds what a list has brought of which the user has still to say whether it stays. */
  waitsForLists: boolean
  /** The new actions that need no deadline. */
  undated: ReadonlySet<string>
  /** Under which reference a new action is shown. */
  refOf: (ref: string) => string
}

/** What a draft still lacks before it can be issued, each with the way to its field. */
export function draftObstacles({
  draft,
  composition,
  unnumbered,
  waitsForLists,
  undated,
  refOf,
}: Corrected): Obstacle[] {
  const { report, newActions } = composition
  const { siteId, number, date } = report
  const obstacles: Obstacle[] = []
  if (!isCompleteDate(date)) {
    // It was asked for with the source.
    const onMend = () => updateReportDraft(siteId, { phase: 'source' }, draft.id)
    obstacles.push({ text: t('report.gate.dateMissing'), onMend })
  }
  if (unnumbered) {
    const text = number > 0 ? t('report.sheet.numberTaken', { number }) : unnumbered
    obstacles.push({ text, onMend: () => leadTo(NUMBER_FIELD) })
  }
  const wanting = actionsWithoutDeadline(newActions, undated)
  if (wanting[0]) {
    const text = t('report.gate.deadlineMissing', { refs: wanting.map(refOf).join(', ') })
    const action = newActionId(wanting[0])
    obstacles.push({ text, onMend: () => leadTo(action, '.day-field input') })
  }
  if (waitsForLists) obstacles.push({ text: t('register.lists.sayFirst'), onMend: openLists })
  return obstacles
}
