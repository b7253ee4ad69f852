import type { DraftSource, ReportDraft } from '../../core/siteState.ts'
import { bridge, failureText } from '../store/bridge.ts'
import { t } from '../store/interfaceLanguage.ts'
import { updateReportDraft } from '../store/reports/reportDrafts.ts'
import { toast } from '../store/showNotices.ts'
import { startRecording } from './recordMeeting.ts'
import { textSource } from './transcriptLength.ts'

// What a report is written from: a recording made here, a file, or a text.

/** Records the meeting here, once the consent is filed, or says why it cannot. */
export async function recordHere(siteId: string, dir: string, meetingDate: string): Promise<void> {
  try {
    await startRecording(siteId, dir, meetingDate)
  } catch (error) {
    const text = failureText(error)
    if (text === 'micro_refuse') toast(t('report.toast.micRefused'), t('report.toast.micRefusedDetail'))
    else toast(t('report.toast.micUnavailable'), text)
  }
}

export async function pickRecording(siteId: string, draftId: string): Promise<void> {
  const path = await bridge().pickAudio()
  if (path) chooseSource(siteId, draftId, { kind: 'audio', paths: [path], label: path.replace(/^.*[\\/]/, '') })
}

/** A new source starts a new attempt. */
export function chooseSource(siteId: string, draftId: string, source: DraftSource | null): void {
  updateReportDraft(siteId, { source, error: null, failure: null }, draftId)
}

/** A text that is too short to be a source leaves a recording in its place. */
export function typeTranscript(siteId: string, draftId: string, pastedText: string): void {
  const patch = (draft: ReportDraft): Partial<ReportDraft> => {
    const audio = draft.source?.kind === 'audio' ? draft.source : recordedSource(draft)
    return { pastedText, source: textSource(pastedText) ?? audio, error: null, failure: null }
  }
  updateReportDraft(siteId, patch, draftId)
}

export function recordedSource({ recorded }: ReportDraft): DraftSource | null {
  return recorded ? { kind: 'audio', paths: recorded.paths, label: recorded.label } : null
}
