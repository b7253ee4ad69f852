import type { ReportDraft } from '../../core/siteState.ts'
import { confirm } from '../shell/openScreen.ts'
import { t } from '../store/interfaceLanguage.ts'
import { isRecording, stopRecording, unfiledParts } from './recordMeeting.ts'
import { textSource } from './transcriptLength.ts'

/** Whether the draft may go. The user is asked where something would be lost with it; a recording is stopped first. */
export async function mayAbandon(siteId: string, draft: ReportDraft): Promise<boolean> {
  const losses = [
    isRecording(siteId) ? t('report.gate.discardRecording') : draft.recorded && t('report.gate.discardRecorded'),
    unfiledParts(siteId) > 0 && t('report.gate.discardUnfiled'),
    !draft.tutorial && draft.composition && t('report.gate.discardDraft'),
    !draft.tutorial && textSource(draft.pastedText) && t('report.gate.discardNotes'),
  ].filter(Boolean)
  const question = { title: t('report.gate.discardTitle'), text: losses.join(' '), yes: t('report.gate.discard') }
  if (losses.length > 0 && !(await confirm(question))) return false
  await stopRecording(siteId)
  return true
}
