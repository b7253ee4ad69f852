/*
 * Tells what a model has done or could do with a worksheet. ReviewLine gathers the facts from the
 * store: once a rewrite is recorded for the worksheet it hands them to Review, which words the
 * state; before that it offers a review or a way to connect a model. Review takes its facts as
 * props, and useSecondsSince keeps its clock while the review runs.
 */
import { Check } from 'lucide-react'
import { useEffect, useState } from 'react'
import type { Worksheet } from '../../../core/worksheetRecords.ts'
import { isChecked } from '../../../core/worksheets/sourceMarks.ts'
import { Button } from '../../look/Button.tsx'
import { Dot } from '../../look/Dot.tsx'
import { Icon } from '../../look/Icon.tsx'
import { typeset } from '../../look/typeset.tsx'
import { openConnect } from '../../shell/openScreen.ts'
import { useText } from '../../store/interfaceLanguage.ts'
import { treatmentPossible } from '../../store/models/modelStatus.ts'
import { type RewriteStatus, useDesk } from '../../store/state.ts'
import { reviewWorksheet, worksheetRewritable } from '../../store/worksheets/reviewWorksheet.ts'

/** What a model has to do with the worksheet: its review, or how to have one. */
export function ReviewLine({ worksheet }: { worksheet: Worksheet }) {
  const { id, model } = worksheet
  const t = useText()
  const rewrite = useDesk((state) => state.rewrites[id])
  // An active assignment for worksheets names the model; otherwise the general setting does, and
  // without either the name is empty and Review falls back on a general word.
  const configured = useDesk(({ settings }) => {
    const assignment = settings.routing?.assignments.worksheet
    return assignment?.state === 'active' ? assignment.route.requestedModel : (settings.model?.model ?? '')
  })
  const possible = useDesk((state) => treatmentPossible(state.settings, 'worksheet'))
  const rewritable = useDesk((state) => worksheetRewritable(state, id))
  if (rewrite) {
    return (
      <Review
        rewrite={rewrite}
        model={configured}
        checked={isChecked(worksheet)}
        rewritable={possible && rewritable}
        onReview={() => reviewWorksheet(id)}
      />
    )
  }
  // Without a recorded rewrite, only a worksheet marked 'demo' has something to say here.
  if (model !== 'demo') return null
  // When a model is available but this worksheet cannot be rewritten, neither button fits and only
  // the first sentence remains.
  return (
    <p>
      {typeset(t('dossier.worksheet.firstVersion'))}
      {possible && rewritable && (
        <>
          {' · '}
          <Button kind="link" onClick={() => reviewWorksheet(id)}>
            {t('dossier.worksheet.review')}
          </Button>
          <br />
          {t('dossier.worksheet.reviewHint')}
        </>
      )}
      {!possible && (
        <>
          {' · '}
          <Button kind="link" onClick={() => openConnect('worksheet')}>
            {t('dossier.worksheet.connectModel')}
          </Button>
        </>
      )}
    </p>
  )
}

interface ReviewProps {
  rewrite: RewriteStatus
  /** The configured model's name. */
  model: string
  /** Each citation was found in its piece, and none is in doubt. */
  checked: boolean
  rewritable: boolean
  onReview: () => void
}

/** How a model's review of the worksheet goes. */
export function Review({ rewrite, model, checked, rewritable, onReview }: ReviewProps) {
  const t = useText()
  const { state, since, duration, reason } = rewrite
  // Called in each state because a hook may not be conditional; the second argument decides
  // whether the clock runs.
  const elapsed = useSecondsSince(since, state === 'in-progress')
  // A model's id is its provider's kind, a colon and its name, which may hold colons too.
  const name = rewrite.model?.replace(/^[^:]*:/, '') || model || t('dossier.review.theModel')
  // The name is that of the model which did the work, then the configured one, then a general
  // word. 'ollama:qwen3:8b' becomes 'qwen3:8b', while a configured 'qwen3:8b' is not cut, as it
  // bears no prefix.
  switch (state) {
    case 'in-progress':
      // Only the sentence with the name is a status for screen readers. The seconds stand outside
      // it, or each tick would be announced.
      return (
        <p className="review">
          <Dot kind="working" />
          <span>
            <span role="status">{t('dossier.review.inProgress', { name })}</span>
            {' · '}
            {t('dossier.review.elapsed', { seconds: elapsed })}
          </span>
        </p>
      )
    case 'rewritten':
      return (
        <p className="review done" role="status">
          <Icon of={Check} size={14} />
          {t(checked ? 'dossier.review.done' : 'dossier.review.doneUnchecked', { name, seconds: duration ?? elapsed })}
        </p>
      )
    case 'failed':
      return (
        <p>
          <span role="status">
            {reason ? t('dossier.review.failedReason', { reason }) : t('dossier.review.failed')}
          </span>
          {rewritable && (
            <>
              {' · '}
              <Button kind="link" onClick={onReview}>
                {t('common.retry')}
              </Button>
            </>
          )}
        </p>
      )
    case 'kept':
      return <p role="status">{reason ? t('dossier.review.keptReason', { reason }) : t('dossier.review.kept')}</p>
  }
}

/** Whole seconds since a moment, counted on while `running`. */
function useSecondsSince(since: number, running: boolean): number {
  // Date.now is passed uncalled, so React calls it once, for the first value only.
  const [now, setNow] = useState(Date.now)
  // When the review ends the timer is cleared and the last moment stays, so the count stands
  // still.
  useEffect(() => {
    if (!running) return
    const timer = setInterval(() => setNow(Date.now()), 1000)
    return () => clearInterval(timer)
  }, [running])
  // A review that starts while this is already shown begins later than the moment held here: 5 s
  // later would give -5, which becomes 0 until the first tick.
  return Math.max(0, Math.round((now - since) / 1000))
}
