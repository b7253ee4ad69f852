import { reportPiece, sortFeed } from '../../../core/pieces.ts'
import type { ActionEntry, Report, Stakeholder } from '../../../core/records.ts'
import { activity, deriveRegister, reportSections, time } from '../../../core/register.ts'
import type { ReportComposition } from '../../../core/siteState.ts'
import { journal, registerCtx } from '../journal.ts'
import { t } from '../language.ts'
import { plainAddress } from '../mail/addresses.ts'
import { actionId } from '../register/actions.ts'
import { stakeholderFor } from '../register/stakeholders.ts'
import { type DeskState, edit, getState } from '../state.ts'

/** Whom a report of the open site goes to: the client, the designer, then every stakeholder with another address. */
export function reportRecipients(): Stakeholder[] {
  const { site, stakeholders } = getState()
  const party = (id: string, company: string, email?: string): Stakeholder => ({
    id,
    siteId: site.id,
    tradeCode: id.toUpperCase(),
    company,
    contact: '',
    email: plainAddress(email),
    summoned: true,
  })
  const parties = [
    party('moa', site.client || t('store.recipient.client'), site.clientEmail),
    party('moe', site.designer || t('store.recipient.designer'), site.designerEmail),
  ].filter(({ email }) => email)
  const named = new Set(parties.map(({ email }) => email.toLowerCase()))
  const others = stakeholders.filter(({ email }) => plainAddress(email) && !named.has(email.trim().toLowerCase()))
  return [...parties, ...others]
}

export function nextReportNumber(): number {
  return Math.max(0, ...getState().reports.map((report) => report.number)) + 1
}

/**
 * Writes a composed report into the site: its actions into the register, the report itself with the register that it
 * froze, its piece, and who was told. Null on a read-only site.
 */
export function issueReport(
  { report, newActions, postponed }: ReportComposition,
  { recipients, integrityHash }: { recipients: number; integrityHash: string },
): Report | null {
  return edit((state) => {
    for (const action of newActions) openAction(state, action)
    for (const { ref, deadline } of postponed) carryOver(state, report.number, ref, deadline)

    const register = deriveRegister(state.actions, state.today)
    const issued: Report = {
      ...report,
      status: 'issued',
      diffusedAt: time(state.today),
      diffusionCount: recipients,
      integrityHash,
      frozenActions: reportSections(register, report.number),
    }
    state.reports = [issued, ...state.reports.filter(({ id }) => id !== issued.id)]
    const piece = { ...reportPiece(issued, register, issued.language ?? 'fr'), href: '' }
    state.pieces = sortFeed([piece, ...state.pieces.filter(({ id }) => id !== issued.id)])

    const { id, reference, title } = issued
    activity(
      registerCtx(state),
      'report-issued',
      t('store.activity.reportIssued', { reference }),
      t('store.activity.reportIssuedDetail', { count: recipients, title }),
    )
    journal(state, {
      kind: 'report',
      title: t('store.journal.reportIssued', { reference }),
      link: { type: 'report', id },
      detail: [
        t('store.journal.openedCount', { count: newActions.length }),
        t('store.journal.postponedCount', { count: postponed.length }),
        t('report.recipient', { count: recipients }),
      ].join(' · '),
      tools: ['Transcription', 'Extraction', 'PDF', 'Messagerie'],
    })
    return issued
  })
}

/** The reference was proposed when the report was composed; another action may have taken it since. */
function openAction(state: DeskState, { deadline, ...action }: ActionEntry): void {
  const taken = new Set(state.actions.map(({ ref }) => ref))
  let { ref } = action
  while (taken.has(ref)) ref = `A-${String(Number(ref.slice(2)) + 1).padStart(3, '0')}`
  const stakeholder = stakeholderFor(state, action.owner, action.tradeCode)
  const opened: ActionEntry = {
    ...action,
    ref,
    id: actionId(state.site.id, ref),
    ...(deadline && { deadline }),
    ...(stakeholder && { stakeholderId: stakeholder.id }),
  }
  state.actions = [...state.actions, opened]
}

/** An action that was closed since the report was composed is left alone. */
function carryOver(state: DeskState, report: number, ref: string, deadline?: string): void {
  const reason = t('store.reason.carriedInMeeting')
  state.actions = state.actions.map((action) => {
    if (action.ref !== ref || action.status !== 'open') return action
    const postponement = { report, ...(action.deadline && { previousDeadline: action.deadline }), reason }
    return { ...action, ...(deadline && { deadline }), postponements: [...action.postponements, postponement] }
  })
}
