import type { ReportComposition, SiteState } from '../../core/siteState.ts'
import type { Firm, FirmMember } from '../../core/siteRecords.ts'
import { coordinatorTitle } from '../store/firmAndCoordinator.ts'
import type { DeskState } from '../store/state.ts'
import { inEitherLanguage } from '../store/inEitherLanguage.ts'

type Practice = Pick<DeskState, 'site' | 'firm' | 'settings'>

/** What the paper names of the practice and the site. */
export type Sheet = Pick<SiteState, 'site' | 'firm'>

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

/** A practice whose name the user has not given has none on paper. */
export function firmOnPaper(firm: Firm): Firm {
  const { name, footerLine } = firm.branding
  const placeholders = inEitherLanguage('store.defaultFirmName')
  if (!placeholders.includes(name)) return firm
  const line = placeholders.includes(footerLine) ? '' : footerLine
  return { ...firm, branding: { ...firm.branding, name: '', footerLine: line } }
}

/** Who signs for the firm on this site. */
export function coordinatorOf({ site, firm }: Sheet): FirmMember | undefined {
  return firm.members.find(({ id }) => id === site.coordinatorReferentId) ?? firm.members[0]
}
