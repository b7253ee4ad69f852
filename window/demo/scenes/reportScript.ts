/*
 * Scripts the writing of the report and builds what its sheet shows. The step durations yield the
 * cues, which move an index and a percentage while the scene plays. The other two functions are
 * pure: one shapes the fixed meeting data into a report, the other gives the meeting's actions
 * their references from the register as it stands.
 */
import type { ActionEntry, Firm, Report, ReportAttendee, SiteRecord } from '../../../core/siteRecords.ts'
import { nextActionRef } from '../../../core/register/actionNumbers.ts'
import { REPORT_19 } from '../../../core/demo/demoReports.ts'
import type { Cue } from './cues.ts'

/** Durations are in milliseconds. */
export const REPORT_STEPS = [
  {
    id: 'transcription',
    label: 'Transcription de l’enregistrement',
    detail: '52 min · diarisation 9 locuteurs',
    duration: 2600,
  },
  {
    id: 'stakeholders',
    label: 'Identification des intervenants',
    detail: '9 présents · 1 excusé · 1 absent',
    duration: 900,
  },
  { id: 'decisions', label: 'Décisions et actions par lot', detail: '3 décisions · 4 actions', duration: 1300 },
  {
    id: 'rapprochement',
    label: 'Rapprochement avec le registre',
    detail: 'A-124 reportée · A-121 soldée · 4 nouvelles actions',
    duration: 1100,
  },
  { id: 'defects', label: 'Réserves et localisation', detail: '1 réserve levée · 1 ouverte', duration: 800 },
  { id: 'rewrite', label: 'Rédaction du compte-rendu', detail: 'document-grade · hash d’intégrité', duration: 1200 },
] as const

interface ReportStage {
  /** The index of the current step; their number after the last. */
  step: number
  /** Of the transcription, in percent. */
  progress: number
}

/**
 * The first step is already current when playing starts, so no cue sets step 0.
 */
export const REPORT_START: ReportStage = { step: 0, progress: 4 }

/**
 * Progress rises by 4 every 104 ms, from 8 at 104 ms to 100 at 2496 ms, just before the
 * transcription ends. The step cues fall at the running sums of the durations: 2600, 3500, 4800,
 * 5900, 6700 and 7900 ms.
 */
export const REPORT_CUES: Cue<ReportStage>[] = [
  ...Array.from({ length: 24 }, (_, i) => ({
    at: ((i + 1) * REPORT_STEPS[0].duration) / 25,
    change: { progress: 4 * (i + 2) },
  })),
  ...REPORT_STEPS.map((_, i) => ({
    at: REPORT_STEPS.slice(0, i + 1).reduce((sum, { duration }) => sum + duration, 0),
    change: { step: i + 1 },
  })),
]

/** The report of the day as its document shows it. */
export function previewReport(site: SiteRecord, firm: Firm, title: string, issued: boolean): Report {
  const { number, reference, date, summary, present, apologies, absent, decisions, defects, next } = REPORT_19
  // A firm without members leaves this undefined, and the report then has no `signatory` field at
  // all.
  const [signatory] = firm.members
  const attending = (names: string[], status: ReportAttendee['status']) => names.map((name) => ({ name, status }))
  return {
    id: 'cr-kpr-019',
    siteId: site.id,
    number,
    reference,
    type: 'site-meeting',
    date,
    title,
    status: issued ? 'issued' : 'draft',
    authorId: site.coordinatorReferentId,
    summary,
    attendees: [...attending(present, 'present'), ...attending(apologies, 'excused'), ...attending(absent, 'absent')],
    decisions: decisions.map((description) => ({ description })),
    defects: defects.map(({ trade, ...defect }, i) => ({
      ...defect,
      id: `res-19-${i}`,
      tradeCode: trade,
      severity: 'medium',
    })),
    nextMeeting: next,
    sources: [],
    ...(signatory && { signatory: { name: signatory.name, title: signatory.role } }),
    ...(issued && { integrityHash: '7c2e4b19…a91f' }),
  }
}

/** The meeting's actions under the references that they have in the register, or will get there. */
export function shownActions(register: readonly Pick<ActionEntry, 'ref' | 'description'>[]) {
  // A copy, so that handing out references leaves the caller's register untouched.
  const pool = [...register]
  return REPORT_19.openActions.map((action) => {
    // The wording is the link between the two lists: an action whose description differs by one
    // character counts as new and gets a fresh reference.
    const known = register.find(({ description }) => description === action.description)
    const shown = { ...action, ref: known?.ref ?? nextActionRef(pool) }
    // The next round must see this reference as taken; without the push, two unregistered actions
    // would both get the same one.
    pool.push(shown)
    return shown
  })
}
