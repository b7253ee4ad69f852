/*
 * Derives from the draft what ReportDocument needs. The new actions pass through `openedActions`
 * for their references, the register's others through `carryOver`, `deriveRegister` and
 * `reportSections`. These steps are memoised and the composition is deferred, so a keystroke is
 * first drawn with the old lists, and the new ones are worked out afterwards.
 */
import { useDeferredValue, useMemo } from 'react'
import { carryOver, openedActions } from '../../core/reports/updateRegister.ts'
import { deriveRegister } from '../../core/register/register.ts'
import { reportSections } from '../../core/reports/actionsInReport.ts'
import type { ReportComposition, TutorialProgress } from '../../core/siteState.ts'
import { useText } from '../store/interfaceLanguage.ts'
import { reportRecipients } from '../store/reports/reportRecipients.ts'
import { isTutorial } from '../store/site/catalogEntry.ts'
import { retiredOf } from '../store/siteContext.ts'
import { useDesk } from '../store/state.ts'
import { ReportDocument } from './ReportDocument.tsx'
import { rowOf } from './reportOnPaper.ts'
import { coordinatorOf, firmOnPaper } from './reportSignature.ts'
import './DraftPreview.css'

/** The draft with the references, the deadlines and the day that its issue will give it. It follows the typing, never holds it up. */
export function DraftPreview(props: { composition: ReportComposition; progress?: TutorialProgress }) {
  const t = useText()
  // What is derived below has to read this one and not `props.composition`, or the lists would be
  // worked out within the keystroke.
  const composition = useDeferredValue(props.composition)
  const { report, newActions } = composition
  const { site, firm, actions, folderLists, today } = useDesk((state) => state)
  const paperFirm = useMemo(() => firmOnPaper(firm), [firm])
  const tutorial = useDesk(isTutorial)
  const example = tutorial && (props.progress?.prepared ? 'prepared' : 'generated')
  const coordinator = tutorial && coordinatorOf({ site, firm })
  const { number } = report

  const shown = useMemo(() => {
    // While `example` is false, the spread adds no field at all.
    return { ...report, diffusedAt: today, ...(example && ({ example } as const)) }
  }, [report, example, today])
  const opened = useMemo(() => {
    return openedActions({ actions, retired: retiredOf({ folderLists }) }, newActions)
  }, [actions, folderLists, newActions])
  const carried = useMemo(() => {
    const refs = new Set(opened.map(({ ref }) => ref))
    // An action that already stands among the new ones is left out, or it could be on the page
    // twice.
    const others = actions.filter(({ ref }) => !refs.has(ref))
    return reportSections(deriveRegister(carryOver(others, composition, ''), today), number).carriedOver
  }, [actions, opened, composition, number, today])

  return (
    <section className="draft-preview" aria-label={t('report.sheet.preview')} tabIndex={0}>
      <ReportDocument
        report={shown}
        firm={paperFirm}
        site={site}
        newActions={opened.map(rowOf)}
        postponed={carried}
        recipients={reportRecipients().length}
        {...(coordinator && { coordinatorName: coordinator.name, coordinatorTitle: coordinator.role })}
        status="draft"
      />
    </section>
  )
}
