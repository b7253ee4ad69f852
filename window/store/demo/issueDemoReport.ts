/*
 * Builds report 19 from REPORT_19 and the open site, puts it at the head of the reports, files it
 * as a piece and then applies its decisions to the register. Everything happens on the one state
 * that set hands over. Existing actions are closed or postponed first, then the new ones are
 * created, each step checking what the register already holds.
 */
import type { Report } from '../../../core/siteRecords.ts'
import { REPORT_19 } from '../../../core/demo/demoReports.ts'
import { time } from '../interfaceDates.ts'
import { activity } from '../writeJournal.ts'
import { addPiece } from '../pieces/addPiece.ts'
import { closeAction, createAction, postponeAction } from '../register/changeActions.ts'
import { stakeholderOfNew } from '../register/changeStakeholders.ts'
import { registerCtx } from '../siteContext.ts'
import { set } from '../state.ts'

// The meeting report that the demonstration issues on its day.

/** Issues the report of the day, once, with what the meeting decided about the register. */
export function addReport(): void {
  set((state) => {
    const { number, reference, summary, openActions } = REPORT_19
    // The number is what tells that the report was issued: a second call returns here, before the
    // reports, the pieces or the register are touched.
    if (state.reports.some((report) => report.number === number)) return
    const diffusedAt = time(state.today)
    const report: Report = {
      id: 'cr-kpr-019',
      siteId: state.site.id,
      number,
      reference,
      type: 'site-meeting',
      date: state.today,
      title: 'Réunion de chantier n°19',
      status: 'issued',
      authorId: state.site.coordinatorReferentId,
      summary,
      attendees: [],
      decisions: [],
      defects: [],
      sources: [
        { kind: 'audio', label: 'Réunion enregistrée', meta: '52 min' },
        { kind: 'note', label: 'Notes de séance', meta: '2 pages' },
      ],
      diffusionCount: 16,
      diffusedAt,
      integrityHash: '7c2e…a91f',
    }
    state.reports = [report, ...state.reports]
    addPiece(state, {
      id: report.id,
      siteId: report.siteId,
      kind: 'report',
      ref: reference,
      title: report.title,
      date: diffusedAt,
      meta: 'réunion de chantier · 16 dest.',
      text: summary,
      refs: ['A-124', 'A-126', 'A-098', 'A-121'],
    })

    // The flag is set on a copy of the context, which all the register calls below receive.
    const register = { ...registerCtx(state), inMeeting: true as const }
    activity(register, 'report-issued', `CR ${reference} diffusé`, '16 destinataires — réunion de chantier n°19')
    // The user may have dealt with these actions before the report was issued.
    const open = (ref: string) => register.actions.find((action) => action.ref === ref && action.status === 'open')
    // A closed action is not found by open, so it is passed over instead of being closed twice.
    if (open('A-121')) closeAction(register, 'A-121', 'alimentation provisoire stabilisée — CR n°19')
    const delivery = open('A-124')
    // If the user already chose 2026-07-24, postponeAction is not called; any other deadline is
    // moved to that day.
    if (delivery && delivery.deadline !== '2026-07-24') {
      postponeAction(register, 'A-124', '2026-07-24', 'acté en séance — CR n°19')
    }
    for (const { description, trade: tradeCode, owner, deadline } of openActions) {
      // The comparison is on the exact description and ignores the status, so a closed action with
      // the same words also prevents a new one.
      if (register.actions.some((action) => action.description === description)) continue
      const stakeholderId = stakeholderOfNew(state, { owner, tradeCode })?.id
      createAction(register, { description, tradeCode, owner, deadline, source: 'meeting', stakeholderId })
    }
  })
}
