/*
 * Offers a recording made here as the source of a report draft: start or continue one, stop it, or
 * go back to a recorded source that is not the chosen one. Whether sound is being taken or stopped
 * is asked of recordMeeting.ts per site through useUnderWay, while the draft holds what has been
 * recorded so far. Pressing start only opens the consent dialog, and recordHere runs once that is
 * confirmed.
 */
import { Mic } from 'lucide-react'
import { type Ref, useState } from 'react'
import type { ReportDraft } from '../../core/siteState.ts'
import { Button } from '../look/Button.tsx'
import { Marked } from '../look/Dot.tsx'
import { useText } from '../store/interfaceLanguage.ts'
import { DEFAULT_FIRM_NAME, definedName } from '../store/firmAndCoordinator.ts'
import { folderOf } from '../store/site/catalogEntry.ts'
import { useDesk } from '../store/state.ts'
import { isRecorded } from './recordingFileName.ts'
import { RecordingConsent } from './RecordingConsent.tsx'
import { isRecording, isStopping, stopRecording } from './recordMeeting.ts'
import { chooseSource, recordedSource, recordHere } from './chooseReportSource.ts'
import { useUnderWay } from './reportUnderWay.ts'
import { UnsavedRecording } from './UnsavedRecording.tsx'
import { type Prerequisite, SourceRow } from './SourceRow.tsx'

export function RecordingRow({ draft, prerequisite }: { draft: ReportDraft; prerequisite?: Prerequisite }) {
  const t = useText()
  const siteId = useDesk((state) => state.site.id)
  const dir = useDesk(folderOf)
  const firmName = useDesk(({ settings }) => definedName(settings.firmName, DEFAULT_FIRM_NAME))
  const live = useUnderWay(() => isRecording(siteId))
  const stopping = useUnderWay(() => isStopping(siteId))
  const [asking, setAsking] = useState(false)
  const { source, recorded } = draft
  // An audio source that isRecorded does not accept leaves this null, so the row is not marked as
  // chosen for it.
  const chosen = source?.kind === 'audio' && isRecorded(source) ? source.label : null
  // The comparison is by label. With a recording "A" and another kind of source chosen, chosen is
  // null and differs from "A", so the button to use the recording appears. Once "A" is the source,
  // the two match and it goes.
  const setAside = recorded && recorded.label !== chosen
  const filed = draft.recording?.parts ?? 0

  // The folder is an argument because dir may be missing. The dialog is only drawn when there is
  // one, and hands it on.
  function begin(folder: string): void {
    setAsking(false)
    void recordHere(siteId, folder, draft.date)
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

/**
 * Reads the stopping state itself, so it needs nothing but the site. The row keeps it in place
 * while stopping lasts, even if recording is no longer live, so a new start is not offered before
 * the stop has ended.
 */
export function StopButton({ ref, siteId }: { ref?: Ref<HTMLButtonElement>; siteId: string }) {
  const t = useText()
  const stopping = useUnderWay(() => isStopping(siteId))
  return (
    <Button ref={ref} busy={stopping} onClick={() => void stopRecording(siteId)}>
      {t(stopping ? 'report.source.stopping' : 'report.source.stop')}
    </Button>
  )
}
