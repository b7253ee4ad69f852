// The tutorial's exercise. How far the learner is lies in the report draft of the tutorial site, and is saved with it.

import { refuse } from '../../core/failureCodes.ts'
import type { ReportDraft, TutorialProgress } from '../../core/siteState.ts'
import { RECORDING_FILE, TRANSCRIPT_FILE, TUTORIAL_DATE, TUTORIAL_TRANSCRIPT } from '../../core/demo/tutorialMeeting.ts'
import { bridge } from '../store/bridge.ts'
import { openReportDraft, updateReportDraft } from '../store/reports/reportDrafts.ts'
import { persistNow } from '../store/autosave.ts'
import { getState } from '../store/state.ts'
import { suppliedComposition } from './tutorialReport.ts'

/** A tutorial site and its folder. */
export interface Example {
  id: string
  dir: string
}

type TutorialStep = 0 | 1 | 2 | 3

export function stepOf(draft: ReportDraft | null): TutorialStep {
  if (!draft?.tutorial?.sourceOpened) return 0
  if (!draft.composition) return 1
  return draft.tutorial.reviewed ? 3 : 2
}

/** Reads the meeting's transcript, which ends the first step. Null when another site was opened meanwhile. */
export async function openTranscript(example: Example): Promise<string | null> {
  const text = await readTranscript(example)
  if (getState().site.id !== example.id) return null
  noteProgress(example, { sourceOpened: true }, openReportDraft().id)
  await persistNow()
  return text
}

/** Gives the draft its source: with the supplied report, or for the user's model to write one. */
export async function prepareDraft(example: Example, supplied: boolean): Promise<void> {
  if (!mayPrepare()) return
  const text = await readTranscript(example)
  if (getState().site.id !== example.id) refuse('source_unavailable')
  // The supplied report tells of that meeting alone.
  if (supplied && text.trim() !== TUTORIAL_TRANSCRIPT) refuse('source_changed')
  // The generation may have been launched while the file was read.
  if (!mayPrepare()) return
  const draft = openReportDraft()
  const patch: Partial<ReportDraft> = {
    date: TUTORIAL_DATE,
    error: null,
    failure: null,
    source: { kind: 'text', text },
    pastedText: text,
    tutorial: { ...NOT_BEGUN, sourceOpened: draft.tutorial?.sourceOpened ?? false, prepared: supplied },
    ...(supplied ? { phase: 'sheet', composition: suppliedComposition() } : { phase: 'source' }),
  }
  updateReportDraft(example.id, patch, draft.id)
  await persistNow()
}

export function listen({ dir }: Example): Promise<void> {
  return open(`${dir}/${RECORDING_FILE}`)
}

export function setReviewed(example: Example, reviewed: boolean): void {
  noteProgress(example, { reviewed, pdfOpened: false })
}

export async function openPdf(example: Example, draftId: string, pdf: string): Promise<void> {
  await open(pdf)
  // A correction made while the PDF opened calls for another review, and another PDF.
  updateReportDraft(
    example.id,
    (draft) => (draft.pdf === pdf ? { tutorial: { ...NOT_BEGUN, ...draft.tutorial, pdfOpened: true } } : {}),
    draftId,
  )
  await persistNow()
}

const NOT_BEGUN: TutorialProgress = { sourceOpened: false, prepared: false, reviewed: false, pdfOpened: false }

function noteProgress({ id }: Example, change: Partial<TutorialProgress>, draftId?: string): void {
  updateReportDraft(id, ({ tutorial }) => ({ tutorial: { ...NOT_BEGUN, ...tutorial, ...change } }), draftId)
}

function mayPrepare(): boolean {
  const { frozen, reportDraft } = getState()
  return !frozen && !reportDraft?.composition && reportDraft?.phase !== 'run'
}

async function readTranscript({ id, dir }: Example): Promise<string> {
  const [file] = await bridge().readFiles(id, [`${dir}/${TRANSCRIPT_FILE}`])
  if (!file?.text || file.error) refuse('source_unavailable')
  return file.text
}

async function open(path: string): Promise<void> {
  const failure = await bridge().openFile(path)
  if (failure) throw new Error(failure)
}
