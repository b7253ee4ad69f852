import { ClipboardPaste, FileAudio } from 'lucide-react'
import type { ReportDraft } from '../../core/siteState.ts'
import { Button } from '../look/Button.tsx'
import { useText } from '../store/interfaceLanguage.ts'
import { useDesk } from '../store/state.ts'
import { isRecorded } from './recordingFileName.ts'
import { missingTreatment } from './generateReport.ts'
import { chooseSource, pickRecording } from './chooseReportSource.ts'
import { textSource } from './transcriptLength.ts'
import { type Prerequisite, SourceRow } from './SourceRow.tsx'
import { RecordingRow } from './RecordingRow.tsx'

interface MeetingSourcesProps {
  draft: ReportDraft
  onSettings: () => void
}

/** The three ways in which a meeting comes in. The tutorial has only its text. */
export function MeetingSources({ draft, tutorial, onSettings }: MeetingSourcesProps & { tutorial: boolean }) {
  const t = useText()
  const siteId = useDesk((state) => state.site.id)
  const forText = usePrerequisite(false, onSettings)
  const forAudio = usePrerequisite(true, onSettings)
  const { source } = draft
  const picked = source?.kind === 'audio' && !isRecorded(source) ? source.label : null
  const notes = source?.kind === 'text' ? null : textSource(draft.pastedText)
  return (
    <div className="source-rows">
      {!tutorial && <RecordingRow draft={draft} prerequisite={forAudio} />}
      {!tutorial && (
        <SourceRow
          active={picked !== null}
          icon={FileAudio}
          title={t('report.source.existing')}
          detail={picked ?? t('report.source.existingHint')}
          prerequisite={forAudio}
        >
          <Button onClick={() => void pickRecording(siteId, draft.id)}>{t('report.source.pick')}</Button>
        </SourceRow>
      )}
      <SourceRow
        active={source?.kind === 'text'}
        icon={ClipboardPaste}
        title={t('report.source.paste')}
        detail={t('report.source.pasteHint')}
        prerequisite={forText}
      >
        {notes && <Button onClick={() => chooseSource(siteId, draft.id, notes)}>{t('report.source.useText')}</Button>}
      </SourceRow>
    </div>
  )
}

/** The text that names the model which is missing. */
export const NEEDS = { report: 'report.source.needsModel', transcription: 'report.source.needsAudioModel' } as const

function usePrerequisite(audio: boolean, open: () => void): Prerequisite | undefined {
  const t = useText()
  const missing = useDesk(({ settings }) => missingTreatment(settings, audio))
  return missing ? { text: t(NEEDS[missing]), open } : undefined
}
