import { formatTime } from '../../../core/dates.ts'
import type { DraftSending, ReportDraft } from '../../../core/siteState.ts'
import { localToday } from '../interfaceDates.ts'
import { t } from '../interfaceLanguage.ts'
import { changeSite } from '../site/changeSite.ts'
import { isTutorial } from '../site/catalogEntry.ts'
import { getState } from '../state.ts'
import { toast } from '../showNotices.ts'

// Each site has at most one report in preparation. A recording or a run goes on while another site is on screen, and its
// draft is then written straight into its own site's document.

/** The drafts of this session by site, null once cleared. They win over the stored ones when a site loads. */
export const drafts = new Map<string, ReportDraft | null>()
const clearings = new Set<(siteId: string) => void>()
let lastNumber = 0

const NOT_SENT: DraftSending = { state: 'none', n: 0 }

/** A draft under another id is another draft: what was still being written for the former one is dropped. */
export function newDraftId(): string {
  return `b-${Date.now().toString(36)}-${(++lastNumber).toString(36)}`
}

export function blankReportDraft(): ReportDraft {
  return {
    id: newDraftId(),
    phase: 'source',
    source: null,
    pastedText: '',
    date: localToday(),
    step: 0,
    detail: null,
    error: null,
    failure: null,
    transcription: null,
    composition: null,
    frozenReport: null,
    pdf: null,
    pdfError: null,
    sending: NOT_SENT,
    recording: null,
  }
}

export function readReportDraft(siteId: string): ReportDraft | null {
  const draft = drafts.get(siteId)
  if (draft !== undefined) return draft
  const { site, reportDraft } = getState()
  return site.id === siteId ? reportDraft : null
}

/** The open site's draft, a new one when it has none. */
export function openReportDraft(): ReportDraft {
  const { reportDraft, site } = getState()
  if (reportDraft) return reportDraft
  const draft = blankReportDraft()
  if (isTutorial(getState())) {
    draft.tutorial = { sourceOpened: false, prepared: false, reviewed: false, pdfOpened: false }
  }
  keep(site.id, draft)
  return draft
}

/**
 * The open site's draft takes today's date while nothing was done with it, unless the user has given it another than that
 * on which it was begun, which its id tells.
 */
export function redateReportDraft(): void {
  const { site, reportDraft: draft } = getState()
  if (draft?.phase !== 'source' || draft.tutorial) return
  const { id, date, source, pastedText, recording, recorded, composition } = draft
  if (source || pastedText.trim() || recording || recorded || composition) return
  const [begun, today] = [localToday(new Date(parseInt(id.split('-')[1] ?? '', 36))), localToday()]
  if (date === begun && date !== today) keep(site.id, { ...draft, id: newDraftId(), date: today })
}

/**
 * Changes a site's draft, whichever site is open. Null when there is none, when the site is archived, or when the draft
 * has been replaced since the writer started with `id`.
 */
export function updateReportDraft(
  siteId: string,
  patch: Partial<ReportDraft> | ((draft: ReportDraft) => Partial<ReportDraft>),
  id?: string,
): ReportDraft | null {
  if (isArchived(siteId)) return null
  const current = readReportDraft(siteId)
  if (!current || (id !== undefined && id !== current.id)) return null
  const draft = { ...current, ...(typeof patch === 'function' ? patch(current) : patch) }
  keep(siteId, draft)
  return draft
}

function isArchived(siteId: string): boolean {
  return getState().catalog.some(({ id, archivedAt }) => id === siteId && archivedAt)
}

export function clearReportDraft(siteId: string): void {
  const beneath = readReportDraft(siteId)?.beneath
  if (beneath) return keep(siteId, beneath)
  keep(siteId, null)
  for (const told of clearings) told(siteId)
}

/** Puts a draft before the site's own, which comes back once this one is cleared. Not while that one is at work. */
export function putOnTop(siteId: string, draft: Partial<ReportDraft>): boolean {
  const own = readReportDraft(siteId)
  if (own && (own.phase === 'run' || own.phase === 'issued' || own.recording)) return false
  keep(siteId, { ...blankReportDraft(), ...draft, ...(own && { beneath: own }) })
  return true
}

/** The recorder stops a site's recording when its draft goes. */
export function onReportDraftCleared(told: (siteId: string) => void): () => void {
  clearings.add(told)
  return () => clearings.delete(told)
}

function keep(siteId: string, draft: ReportDraft | null): void {
  drafts.set(siteId, draft)
  void changeSite(siteId, (site) => {
    site.reportDraft = draft
  })
}

/** The draft that a site opens with: the one of this session, else the stored one. */
export function draftOf(siteId: string, stored: ReportDraft | null): ReportDraft | null {
  const draft = drafts.get(siteId)
  if (draft !== undefined) return draft
  if (stored) drafts.set(siteId, stored)
  // What was cut short is on a screen that nobody may open today.
  const { error } = stored ?? {}
  if (error && !isArchived(siteId)) queueMicrotask(() => toast(t('report.list.resume'), error))
  return stored
}

/** The stored draft counts again: the main part has changed it. */
export function forgetReportDraft(siteId: string): void {
  drafts.delete(siteId)
}

export function isMailPending({ state }: DraftSending): boolean {
  return state === 'due' || state === 'in-progress'
}

/** The label of a recording that was cut short; French in both languages. */
export function interruptedSourceLabel(baseName: string, parts: number): string {
  return `${baseName} · ${parts} ${parts > 1 ? 'parties' : 'partie'} · interrompu`
}

/** What becomes of a stored draft after a restart: its recording, its run and its sending are over. */
export function normalizeReportDraft(draft: ReportDraft | null): ReportDraft | null {
  if (!draft) return null
  const kept = { ...blankReportDraft(), ...draft, recording: null, step: 0, detail: null }
  if (draft.phase === 'issued') {
    const sending = draft.sending ?? NOT_SENT
    if (draft.pdf && !isMailPending(sending) && sending.state !== 'failed')
      return normalizeReportDraft(draft.beneath ?? null)
    const [reason, perhapsSent] =
      sending.state === 'due' ? [t('report.gate.notSent')] : [t('store.draft.sendInterrupted'), true as const]
    return {
      ...kept,
      pdfError: draft.pdf ? kept.pdfError : (draft.pdfError ?? t('store.draft.pdfInterrupted')),
      sending: isMailPending(sending)
        ? { state: 'failed', n: 0, reason, ...(perhapsSent && { perhapsSent }) }
        : sending,
    }
  }
  const { recording } = draft
  if (recording) {
    const { baseName, paths, seconds = 0, until } = recording
    if (paths.length > 0) {
      const label = interruptedSourceLabel(baseName, paths.length)
      kept.source = { kind: 'audio', paths, label }
      kept.recorded = { paths, label, seconds }
    }
    const time = until && formatTime(until)
    const loss = time ? t('store.draft.recordingCut', { time }) : paths.length === 0 && t('store.draft.recordingLost')
    kept.error = [draft.error, loss].filter(Boolean).join(' ') || null
  }
  if (draft.phase !== 'run') return kept
  return { ...kept, phase: 'source', error: t('store.draft.runInterrupted'), failure: null }
}
