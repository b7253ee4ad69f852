import { useEffect } from 'react'
import { isCompleteDate } from '../../core/reports/missingDeadlines.ts'
import type { ReportDraft } from '../../core/siteState.ts'
import { Button } from '../look/Button.tsx'
import { DayField } from '../look/DayField.tsx'
import { TextArea } from '../look/Field.tsx'
import { typeset } from '../look/typeset.tsx'
import { useFocusAfter } from '../look/useFocusAfter.ts'
import { confirm } from '../shell/openScreen.ts'
import { useText } from '../store/interfaceLanguage.ts'
import { redateReportDraft, updateReportDraft } from '../store/reports/reportDrafts.ts'
import { readFiledReports } from '../store/reports/issueReport.ts'
import { isTutorial } from '../store/site/catalogEntry.ts'
import { getState, useDesk } from '../store/state.ts'
import { DraftBar } from './DraftBar.tsx'
import { isRecording, isStopping } from './recordMeeting.ts'
import { ReportFailure } from './ReportFailure.tsx'
import { launch, missingTreatment } from './generateReport.ts'
import { typeTranscript } from './chooseReportSource.ts'
import { mayAbandon } from './askBeforeAbandoning.ts'
import { NEEDS, MeetingSources } from './MeetingSources.tsx'
import { StopButton } from './RecordingRow.tsx'
import { useUnderWay } from './reportUnderWay.ts'
import './NewReportForm.css'

interface NewReportFormProps {
  draft: ReportDraft
  onSettings: () => void
  onClose: () => void
}

/** What the report is to be written from, and the day of its meeting. */
export function NewReportForm({ draft, onSettings, onClose }: NewReportFormProps) {
  const t = useText()
  const siteId = useDesk((state) => state.site.id)
  const tutorial = useDesk(isTutorial)
  const today = useDesk((state) => state.today)
  // The screen may have been left open since another day.
  useEffect(redateReportDraft, [today])
  useEffect(() => void readFiledReports(), [siteId])
  const audio = draft.source?.kind === 'audio'
  const missing = useDesk(({ settings }) => missingTreatment(settings, audio))
  const recording = useUnderWay(() => isRecording(siteId) || isStopping(siteId))
  // Whoever has begun to record will stop, and whoever has a source will go on.
  const next = useFocusAfter<HTMLButtonElement>(recording || draft.source)
  const undated = !isCompleteDate(draft.date)
  const obstacle = [
    missing && t(missing === 'report' ? 'report.gate.configureModel' : 'report.gate.configureAudioModel'),
    recording && t('report.gate.stopFirst'),
    undated && t('report.gate.dateMissing'),
  ].find((sentence) => typeof sentence === 'string')

  async function generate(): Promise<void> {
    const [title, text] = [t('report.gate.replaceTitle'), t('report.gate.replaceDraft')]
    if (draft.composition && !tutorial && !(await confirm({ title, text, yes: t('report.gate.generate') }))) return
    if (getState().site.id === siteId) await launch()
  }

  async function cancel(): Promise<void> {
    if (await mayAbandon(siteId, draft)) onClose()
  }

  /** The meeting's day may have been corrected meanwhile. */
  function resume(): void {
    const { composition, date } = draft
    const redated = composition &&
      !tutorial && { composition: { ...composition, report: { ...composition.report, date } } }
    updateReportDraft(siteId, { phase: 'sheet', ...redated }, draft.id)
  }

  return (
    <>
      <DraftBar
        draft={draft}
        headline={t(tutorial ? 'tutorial.reviewSource' : 'report.gate.source')}
        hint={t(tutorial ? 'tutorial.generateHint' : 'report.gate.sourceHint')}
      >
        {recording ? (
          <StopButton ref={next} siteId={siteId} />
        ) : (
          <Button kind="plain" onClick={() => void cancel()}>
            {t('common.cancel')}
          </Button>
        )}
        {draft.composition && (
          <Button disabled={recording || undated} onClick={resume}>
            {t('report.gate.resumeDraft')}
          </Button>
        )}
        <Button
          ref={recording ? null : next}
          kind="main"
          disabled={!draft.source || Boolean(obstacle)}
          title={obstacle}
          onClick={() => void generate()}
        >
          {t('report.gate.generate')}
        </Button>
      </DraftBar>
      {draft.failure ? (
        <ReportFailure
          error={draft.failure}
          transcribed={audio}
          onRetry={draft.source ? () => void generate() : undefined}
          blocked={missing ? t(NEEDS[missing]) : obstacle}
          onTreatments={onSettings}
        />
      ) : (
        draft.error && (
          <p className="panel" role="status">
            {typeset(draft.error)}
          </p>
        )
      )}
      <MeetingSources draft={draft} tutorial={tutorial} onSettings={onSettings} />
      <TextArea
        className="draft-transcript"
        aria-label={t('report.source.paste')}
        placeholder={t('report.source.pastePlaceholder')}
        value={draft.pastedText}
        onChange={(event) => typeTranscript(siteId, draft.id, event.target.value)}
      />
      <div className="draft-day">
        <DayField
          alone
          label={t('report.source.meetingDate')}
          aria-label={t('report.source.meetingDate')}
          value={undated ? '' : draft.date}
          missing={undated}
          onDay={(date) => updateReportDraft(siteId, { date }, draft.id)}
        />
        {undated && <p className="report-wanting">{t('report.gate.dateMissing')}</p>}
      </div>
    </>
  )
}
