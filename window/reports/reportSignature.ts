import type { ReportComposition } from '../../core/siteState.ts'
import { coordinatorTitle } from '../store/firmAndCoordinator.ts'
import type { DeskState } from '../store/state.ts'
import { coordinatorOf, firmOnPaper } from './reportOnPaper.ts'

type Practice = Pick<DeskState, 'site' | 'firm' | 'settings'>

/** A draft that was made before the user gave their name is signed with it all the same. */
export function signed(composition: ReportComposition, { site, firm, settings }: Practice): ReportComposition {
  const { report } = composition
  const name = coordinatorOf({ site, firm })?.name
  if (!name || report.signatory?.name) return composition
  const signatory = { name, title: coordinatorTitle(settings, report.language ?? 'fr') }
  return { ...composition, report: { ...report, signatory } }
}

/** Whether the paper would leave without the name of the coordinator, or of the practice. */
export function isUnsigned({ report }: ReportComposition, { firm }: Pick<Practice, 'firm'>): boolean {
  return !report.signatory?.name || !firmOnPaper(firm).branding.name
}
