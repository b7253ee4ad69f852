import { ClipboardPaste, FileAudio, Mic } from 'lucide-react'
import { useState } from 'react'
import type { ReportDraft } from '../../core/siteState.ts'
import { Button } from '../look/Button.tsx'
import { Marked } from '../look/Dot.tsx'
import { useText } from '../store/interfaceLanguage.ts'
import { DEFAULT_FIRM_NAME, definedName } from '../store/firmAndCoordinator.ts'
import { folderOf } from '../store/site/catalogEntry.ts'
import { useDemo } from '../store/state.ts'
import { isRecorded } from './recordingFileName.ts'
import { RecordingConsent } from './RecordingConsent.tsx'
import { isRecording, isStopping, stopRecording } from './recordMeeting.ts'
import { missingTreatment } from './generateReport.ts'
import { chooseSource, pickRecording, recordedSource, start, textSource } from './chooseReportSource.ts'
import { useUnderWay } from './reportUnderWay.ts'
import { UnsavedRecording } from './UnsavedRecording.tsx'
import './MeetingSources.css'
import { type Prerequisite, SourceRow } from './SourceRow.tsx'

export const NEEDS = { report: 'report.source.needsModel', transcription: 'report.source.needsAudioModel' } as const

interface RowsProps {
  draft: ReportDraft
  onSettings: () => void
}

/** The three ways in which a meeting comes in. The tutorial has only its text. */
export function MeetingSources({ draft, tutorial, onSettings }: RowsProps & { tutorial: boolean }) {
  const t = useText()
  const siteId = useDemo((state) => state.site.id)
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

function RecordingRow({ draft, prerequisite }: { draft: ReportDraft; prerequisite?: Prerequisite }) {
  const t = useText()
  const siteId = useDemo((state) => state.site.id)
  const dir = useDemo(folderOf)
  const firmName = useDemo(({ settings }) => definedName(settings.firmName, DEFAULT_FIRM_NAME))
  const live = useUnderWay(() => isRecording(siteId))
  const stopping = useUnderWay(() => isStopping(siteId))
  const [asking, setAsking] = useState(false)
  const { source, recorded } = draft
  const chosen = source?.kind === 'audio' && isRecorded(source) ? source.label : null
  const setAside = recorded && recorded.label !== chosen
  const filed = draft.recording?.parts ?? 0

  function begin(folder: string): void {
    setAsking(false)
    void start(siteId, folder, draft.date)
  }

  return (
    <>
      <SourceRow
        active={live || chosen !== null}
        icon={Mic}
        title={t('report.source.record')}
        detail={
          live ? t('report.source.recordInProgress') : (chosen ?? recorded?.label ?? t('report.source.recordHint'))
        }
        prerequisite={prerequisite}
      >
        {live && (
          <Marked kind="recording">
            {filed > 0 ? t('report.source.partsFiled', { count: filed }) : t('report.gate.inProgress')}
          </Marked>
        )}
        {live || stopping ? (
          <StopButton siteId={siteId} />
        ) : (
          <>
            {setAside && (
              <Button onClick={() => chooseSource(siteId, draft.id, recordedSource(draft))}>
                {t('report.source.useRecording')}
              </Button>
            )}
            <Button disabled={!dir} onClick={() => setAsking(true)}>
              {t(recorded ? 'report.source.continue' : 'report.source.start')}
            </Button>
          </>
        )}
      </SourceRow>
      <UnsavedRecording siteId={siteId} />
      {asking && dir && (
        <RecordingConsent
          firmName={firmName || t('report.consent.ownFirm')}
          meetingDate={draft.date}
          dossier={dir}
          onCancel={() => setAsking(false)}
          onConfirmed={() => begin(dir)}
        />
      )}
    </>
  )
}

export function StopButton({ siteId }: { siteId: string }) {
  const t = useText()
  const stopping = useUnderWay(() => isStopping(siteId))
  return (
    <Button disabled={stopping} onClick={() => void stopRecording(siteId)}>
      {t(stopping ? 'report.source.stopping' : 'report.source.stop')}
    </Button>
  )
}

function usePrerequisite(audio: boolean, open: () => void): Prerequisite | undefined {
  const t = useText()
  const missing = useDemo(({ settings }) => missingTreatment(settings, audio))
  return missing ? { text: t(NEEDS[missing]), open } : undefined
}
