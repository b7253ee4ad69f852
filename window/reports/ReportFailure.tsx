import { textOf } from '../../locales/text.ts'
import { Button } from '../look/Button.tsx'
import { typeset } from '../look/typeset.tsx'
import { plainSentence } from '../store/explainFailure.ts'
import { currentLanguage, useText } from '../store/interfaceLanguage.ts'
import { classifyFailure, type FailureKind } from './reportFailureKinds.ts'
import { knownReason } from './explainReportFailure.ts'
import './ReportFailure.css'

interface ReportFailureProps {
  error: unknown
  /** The run read a recording. */
  transcribed: boolean
  onRetry?: () => void
  /** Why the run cannot start as things are. */
  blocked?: string
  onTreatments?: () => void
}

const MAYBE_BILLED: FailureKind[] = ['no-answer', 'unknown', 'service-error', 'service-timeout']

/** What a run failed with, and what can be done about it. */
export function ReportFailure({ error, transcribed, onRetry, blocked, onTreatments }: ReportFailureProps) {
  const t = useText()
  const { kind, status = '' } = classifyFailure(error)
  const detail = textOf(`report.failure.${kind}.detail`, currentLanguage(), { status }).replace(' ()', '')
  // This kind has several causes, and each its own remedy.
  const advice = kind === 'not-the-model' && knownReason(error)
  // No known kind, but a refusal of our own that says what happened.
  const ours = kind === 'unknown' && plainSentence(error)
  return (
    <section className="panel report-failure" role="alert">
      <h3 className="panel-title">{typeset(ours || t(`report.failure.${kind}.title`))}</h3>
      {!ours && <p className="panel-text">{typeset(detail)}</p>}
      {advice && <p className="panel-text">{typeset(advice)}</p>}
      {!ours && MAYBE_BILLED.includes(kind) && <p className="second-line">{t('report.failure.maybeBilled')}</p>}
      {transcribed && <p className="second-line">{typeset(t('report.failure.partsLost'))}</p>}
      <p className="second-line">{t('report.failure.noSwitch')}</p>
      {(onRetry || onTreatments) && (
        <div className="panel-buttons">
          {onRetry && (
            <Button disabled={Boolean(blocked)} onClick={onRetry}>
              {t('report.failure.retry')}
            </Button>
          )}
          {blocked && <span className="report-wanting">{blocked}</span>}
          {onTreatments && <Button onClick={onTreatments}>{t('report.failure.changeTreatment')}</Button>}
        </div>
      )}
    </section>
  )
}
