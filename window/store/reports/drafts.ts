import type { DraftSending, ReportDraft } from '../../../core/siteState.ts'
import { bridge, failureText } from '../bridge.ts'
import { localToday } from '../days.ts'
import { t } from '../language.ts'
import { getState, set } from '../state.ts'

// Each site has at most one report in preparation. A recording or a run goes on while another site is on screen, and its
// draft is then written straight into its own site's document.

/** The drafts of this session by site, null once cleared. They win over the stored ones when a site loads. */
const drafts = new Map<string, ReportDraft | null>()
/** The last write of each site's draft that was not shown; one site's writes follow one another. */
const writes = new Map<string, Promise<void>>()
/** The sites whose draft could not be written. They are tried again until it is. */
const unwritten = new Set<string>()
const RETRY_MS = 5000
let retry: ReturnType<typeof setTimeout> | undefined
const clearings = new Set<(siteId: string) => void>()
let lastNumber = 0

const NOT_SENT: DraftSending = { state: 'none', n: 0 }

export function blankReportDraft(): ReportDraft {
  return {
    id: `b-${Date.now().toString(36)}-${(++lastNumber).toString(36)}`,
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
  const { reportDraft, site, catalog } = getState()
  if (reportDraft) return reportDraft
  const draft = blankReportDraft()
  if (catalog.find((entry) => entry.id === site.id)?.tutorial) {
    draft.tutorial = { sourceOpened: false, prepared: false, reviewed: false, pdfOpened: false }
  }
  keep(site.id, draft)
  return draft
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
  if (getState().catalog.find((entry) => entry.id === siteId)?.archivedAt) return null
  const current = readReportDraft(siteId)
  if (!current || (id !== undefined && id !== current.id)) return null
  const draft = { ...current, ...(typeof patch === 'function' ? patch(current) : patch) }
  keep(siteId, draft)
  return draft
}

export function clearReportDraft(siteId: string): void {
  keep(siteId, null)
  for (const told of clearings) told(siteId)
}

/** The recorder stops a site's recording when its draft goes. */
export function onReportDraftCleared(told: (siteId: string) => void): () => void {
  clearings.add(told)
  return () => clearings.delete(told)
}

function keep(siteId: string, draft: ReportDraft | null): void {
  drafts.set(siteId, draft)
  if (getState().site.id !== siteId) return persistOffscreenDraft(siteId)
  set((state) => {
    state.reportDraft = draft
  })
}

/** Writes the draft of a site that is not open into its document, after its earlier writes. */
function persistOffscreenDraft(siteId: string): void {
  const write = (writes.get(siteId) ?? Promise.resolve()).then(() => writeDraft(siteId))
  writes.set(siteId, write)
}

async function writeDraft(siteId: string): Promise<void> {
  unwritten.delete(siteId)
  const draft = drafts.get(siteId) ?? null
  // The site was opened meanwhile, and is saved with its draft.
  if (getState().site.id === siteId) return set((state) => void (state.reportDraft = draft))
  try {
    // Without a document to write into, the site was deleted or begun anew, and the draft went with it.
    await bridge().saveDraft(siteId, draft)
  } catch (error) {
    if (GONE.has(failureText(error))) return
    unwritten.add(siteId)
    retry ??= setTimeout(() => {
      retry = undefined
      settleDrafts().catch(() => {})
    }, RETRY_MS)
  }
}

/** A site that takes no draft any more, now or ever. */
const GONE = new Set(['site_unknown', 'site_archived', 'state_version_unsupported'])

/** Tries again what failed, and waits for every write of a site that is not open. */
export async function settleDrafts(): Promise<void> {
  for (const siteId of unwritten) persistOffscreenDraft(siteId)
  await Promise.all(writes.values())
  if (unwritten.size > 0) throw new Error('state_save_failed')
}

/** Waits for the writes of a site that is about to be read. */
export async function draftWritten(siteId: string): Promise<void> {
  await writes.get(siteId)
}

/** The draft that a site opens with: the one of this session, else the stored one. */
export function draftOf(siteId: string, stored: ReportDraft | null): ReportDraft | null {
  const draft = drafts.get(siteId)
  if (draft !== undefined) return draft
  if (stored) drafts.set(siteId, stored)
  return stored
}

/** The stored draft counts again: the main part has changed it. */
export function forgetReportDraft(siteId: string): void {
  drafts.delete(siteId)
}

/** What keeps the window busy with reports and reviews, on any site. */
export function reportWorkInProgress(): 'sending' | 'run' | null {
  const { reportDraft, rewrites } = getState()
  const all = [...drafts.values(), reportDraft]
  if (all.some((draft) => draft?.sending.state === 'in-progress')) return 'sending'
  const reviewing = Object.values(rewrites).some((review) => review.state === 'in-progress')
  return reviewing || all.some((draft) => draft?.phase === 'run') ? 'run' : null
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
    const interrupted = sending.state === 'in-progress'
    if (draft.pdf && !interrupted && sending.state !== 'failed') return null
    return {
      ...kept,
      pdfError: draft.pdf ? kept.pdfError : (draft.pdfError ?? t('store.draft.pdfInterrupted')),
      sending: interrupted ? { state: 'failed', n: 0, reason: t('store.draft.sendInterrupted') } : sending,
    }
  }
  const { recording } = draft
  if (!kept.source && recording && recording.paths.length > 0) {
    const label = interruptedSourceLabel(recording.baseName, recording.paths.length)
    kept.source = { kind: 'audio', paths: recording.paths, label }
  }
  if (draft.phase !== 'run') return kept
  return { ...kept, phase: 'source', error: t('store.draft.runInterrupted'), failure: null }
}
