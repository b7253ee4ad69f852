/*
 * Walks the user from a button press through a timed list of steps to a finished report sheet.
 * What was asked and the step that the cues have reached together give one phase, and the phase
 * picks the hint, the button and the body. Until the sheet is issued nothing goes to the store;
 * issuing adds the report, writes a journal entry and shows a notice. The preview reads the
 * register itself, so it follows what issuing changes there.
 */
import { useState } from 'react'
import { sortOpen } from '../../../core/register/register.ts'
import { REPORT_19 } from '../../../core/demo/demoReports.ts'
import { Button } from '../../look/Button.tsx'
import { Working } from '../../look/Dot.tsx'
import { ReportDocument } from '../../reports/ReportDocument.tsx'
import { addReport } from '../../store/demo/issueDemoReport.ts'
import { log } from '../../store/writeJournal.ts'
import { useText } from '../../store/interfaceLanguage.ts'
import { useDesk, useRegister } from '../../store/state.ts'
import { toast } from '../../store/showNotices.ts'
import { useCues } from './cues.ts'
import { previewReport, REPORT_CUES, REPORT_START, REPORT_STEPS, shownActions } from './reportScript.ts'
import { SceneHead } from './SceneHead.tsx'
import { Progress, stateAt, SceneStep } from './SceneStep.tsx'
import './ReportMachine.css'

/** The morning's recorded meeting becomes report no. 19, and is issued. */
export function ReportMachine({ onClose }: { onClose: () => void }) {
  const t = useText()
  const [asked, setAsked] = useState<'source' | 'run' | 'issued'>('source')
  // Cue times count from the press that sets `run`. Before it the stage stays at its first step,
  // and after issuing it keeps the last one reached.
  const { step, progress } = useCues(REPORT_START, REPORT_CUES, asked === 'run')
  const current = REPORT_STEPS[step]
  // The steps last 7900 ms together. The last cue then sets `step` to 6, one past the end of the
  // list, so `current` is undefined and the phase becomes `sheet` without a timer or a state of
  // its own.
  const phase = asked === 'run' && !current ? 'sheet' : asked

  function hint(): string {
    if (phase !== 'run') return t(`dossier.demoReport.${phase}Hint`)
    return current ? `${current.label} — ${current.detail}` : t('dossier.demoReport.writing')
  }

  function issue(): void {
    // Leaving the `sheet` phase takes the issue button away, so the same showing of the scene
    // offers no second issue.
    setAsked('issued')
    addReport()
    log({
      kind: 'report',
      title: t('dossier.demoReport.logTitle'),
      detail: t('dossier.demoReport.logDetail'),
      tools: ['Transcription', 'Extraction', 'Diffusion'],
    })
    toast(t('dossier.demoReport.toastTitle'), t('dossier.demoReport.toastDetail'), 'ok')
  }

  return (
    <section className="table-pane scene report-machine" aria-label={t('dossier.demoReport.eyebrow')}>
      <SceneHead over={t('dossier.demoReport.eyebrow')} title={t('dossier.demoReport.headline')} hint={hint()}>
        {phase === 'source' && (
          <Button kind="main" onClick={() => setAsked('run')}>
            {t('report.gate.generate')}
          </Button>
        )}
        {phase === 'run' && <Working>{t('report.gate.inProgress')}</Working>}
        {phase === 'sheet' && (
          <Button kind="main" onClick={issue}>
            {t('dossier.demoReport.issue')}
          </Button>
        )}
        {phase === 'issued' && <Button onClick={onClose}>{t('common.close')}</Button>}
      </SceneHead>
      {phase === 'run' && (
        <ol aria-label={t('dossier.demoReport.aria')} lang="fr">
          {REPORT_STEPS.map(({ id, label, detail }, i) => (
            <SceneStep key={id} state={stateAt(i, step)} tool={id} label={label} detail={detail}>
              {i === step && id === 'transcription' && <Progress percent={progress} label={label} />}
            </SceneStep>
          ))}
        </ol>
      )}
      {(phase === 'sheet' || phase === 'issued') && <Preview issued={phase === 'issued'} />}
    </section>
  )
}

function Preview({ issued }: { issued: boolean }) {
  const t = useText()
  const site = useDesk((state) => state.site)
  const firm = useDesk((state) => state.firm)
  const register = useRegister()
  const { number } = REPORT_19
  // The draft and the issued sheet are the same report built anew: `issued` changes its status and
  // adds the hash.
  const report = previewReport(site, firm, t('dossier.demoReport.title', { number }), issued)
  // Before issuing, an action that the register lacks is shown under the reference it would get
  // next; afterwards it is found in the register by its description.
  const newActions = shownActions(register)
  // One of the meeting's actions may have been opened this morning from a worksheet: it stands once, among the new ones.
  const postponed = sortOpen(register).filter(
    ({ ref, openedInReport }) => openedInReport < number && !newActions.some((action) => action.ref === ref),
  )
  return (
    <div className="report-machine-page">
      <ReportDocument
        {...{ report, firm, site, newActions, postponed }}
        recipients={16}
        status={report.status}
        animate
      />
    </div>
  )
}
