/*
 * Shows a running report generation: a bar with the current step, the models at work and a button
 * to interrupt, above the list of steps. Everything is derived from the draft, whose step is an
 * index into STEPS, and from the settings, which tell where transcription and writing take place.
 * The component keeps no state of its own.
 */
import { Check } from 'lucide-react'
import type { Settings } from '../../core/settings.ts'
import type { ReportDraft } from '../../core/siteState.ts'
import { Button } from '../look/Button.tsx'
import { classes } from '../look/classes.ts'
import { Dot, Working } from '../look/Dot.tsx'
import { Icon } from '../look/Icon.tsx'
import { t, useText } from '../store/interfaceLanguage.ts'
import { treatmentPlace } from '../store/models/modelStatus.ts'
import { accessName } from '../store/models/describeConnection.ts'
import { useDesk } from '../store/state.ts'
import { DraftBar } from './DraftBar.tsx'
import { interrupt, STEPS } from './generateReport.ts'
import './ReportProgress.css'

/**
 * In characters, cut from the start of the transcription.
 */
const EXCERPT = 140

export function ReportProgress({ draft }: { draft: ReportDraft }) {
  const t = useText()
  const siteId = useDesk((state) => state.site.id)
  const settings = useDesk((state) => state.settings)
  // With step at 2, entries 0 and 1 are ticked, entry 2 is marked as working and the rest are
  // still to come. The excerpt sits under entry 0, once that step is past.
  const { step, detail, transcription, source } = draft
  // An index outside STEPS falls back to the label of the rewrite step, so the headline is never
  // without one.
  const label = t(`report.steps.${STEPS[step] ?? 'rewrite'}`)
  // False for a source that is not audio. The filter on the hint then drops it, and only the
  // sentence about the report's model remains.
  const heardBy = source?.kind === 'audio' && t('report.gate.transcribedBy', workplace(settings, 'transcription'))
  return (
    <>
      <DraftBar
        draft={draft}
        headline={detail ? `${label} — ${detail}` : label}
        hint={[heardBy, t('report.gate.runHint', workplace(settings, 'report'))].filter(Boolean).join(' ')}
      >
        <Working>{t('report.gate.inProgress')}</Working>
        <Button onClick={() => interrupt(siteId)}>{t('report.gate.interrupt')}</Button>
      </DraftBar>
      <ol className="run-steps" aria-label={t('report.run.aria')}>
        {STEPS.map((id, index) => (
          <li key={id} className={classes(index > step && 'to-come')} aria-current={index === step && 'step'}>
            <span className="run-mark">
              {index < step ? <Icon of={Check} /> : <Dot kind={index === step ? 'working' : 'off'} />}
            </span>
            <div>
              <p>{t(`report.steps.${id}`)}</p>
              {index === 0 && step > 0 && transcription && (
                <p className="quoted">{`${transcription.text.slice(0, EXCERPT)}…`}</p>
              )}
            </div>
            <span className="smallest">{id}</span>
          </li>
        ))}
      </ol>
    </>
  )
}

/** The model and the connection that a treatment goes to, which need not be those of any other. */
function workplace(settings: Settings, treatment: 'transcription' | 'report'): { model: string; where: string } {
  const assignment = settings.routing?.assignments[treatment]
  // A route counts only while its assignment is active. Otherwise the connection is left out too,
  // and the general wording for the model is used.
  const route = assignment?.state === 'active' ? assignment.route : undefined
  // A label of nothing but spaces becomes empty here, so the model's name is shown without
  // brackets after it.
  const connection = route && settings.routing?.connections[route.connectionId]?.label.trim()
  const model = route?.requestedModel || t('report.gate.theModel')
  // Anything but this device, an unknown place included, is worded as being at the provider.
  const here = treatmentPlace(settings, treatment)?.kind === 'this-device'
  return {
    model: connection ? `${model} (${accessName(t, connection)})` : model,
    where: t(here ? 'report.gate.onThisMachine' : 'report.gate.atProvider'),
  }
}
