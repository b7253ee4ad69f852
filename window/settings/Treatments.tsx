/*
 * Shows for each treatment its state, the connection that carries it, where that runs, what is
 * sent and what it costs. The register reads the settings from the store and passes them down, so
 * the state, the way and the editor of one entry describe the same moment. One entry at most is
 * unfolded, and a caller can name the one to unfold on arrival. Changes are made in the editor
 * inside the unfolded part, and come back through the store.
 */
import { ChevronDown, ChevronUp } from 'lucide-react'
import { useEffect, useEffectEvent, useState } from 'react'
import type { Bridge } from '../../bridge/operations.ts'
import { described } from '../../core/models/routeTreatments.ts'
import { type Treatment, TREATMENTS } from '../../core/models/treatments.ts'
import type { Settings } from '../../core/settings.ts'
import { type DotKind, Marked } from '../look/Dot.tsx'
import { Icon } from '../look/Icon.tsx'
import { typeset } from '../look/typeset.tsx'
import { useText } from '../store/interfaceLanguage.ts'
import { treatmentPlace, treatmentPossible } from '../store/models/modelStatus.ts'
import { accessName, carrierOf, placeLabel } from '../store/models/describeConnection.ts'
import { useDesk } from '../store/state.ts'
import { LocalOnly } from './ModelsOnThisMachineOnly.tsx'
import { Section } from './Section.tsx'
import { TreatmentEditor } from './TreatmentEditor.tsx'
import { cost, treatmentState } from './treatmentState.ts'
import './Treatments.css'

interface TreatmentsProps {
  api: Bridge
  /** The one to open on arrival, after a connection was added for it. */
  openTreatment: Treatment | null
  /**
   * Called once the entry has been unfolded and scrolled to, so that the owner can clear the
   * request.
   */
  onTreatmentOpened: () => void
}

export function TreatmentsSection(props: TreatmentsProps) {
  const t = useText()
  return (
    <Section id="settings-treatments" title={t('treatments.title')} tagline={t('treatments.tagline')}>
      <TreatmentsRegister {...props} />
      <LocalOnly />
    </Section>
  )
}

/** Each purpose for which a model is used: what carries it, where that is, and what is sent. */
function TreatmentsRegister({ api, openTreatment, onTreatmentOpened }: TreatmentsProps) {
  const t = useText()
  const settings = useDesk((state) => state.settings)
  // A single value for the whole list, so unfolding one entry folds the other. The prop is only
  // the starting value here; later requests come in through the effect below.
  const [open, setOpen] = useState(openTreatment)
  // An effect event sees the latest callback without being a dependency, so a parent that passes a
  // new function on each render does not cause another scroll.
  const arrive = useEffectEvent((treatment: Treatment) => {
    setOpen(treatment)
    // The entry can be found because effects run after the list is in the page.
    document.getElementById(`treatment-${treatment}`)?.scrollIntoView()
    onTreatmentOpened()
  })
  useEffect(() => {
    // Runs when the requested treatment changes. Asking for the same one again works only if the
    // prop was something else in between, for instance null.
    if (openTreatment) arrive(openTreatment)
  }, [openTreatment])

  // Folded details are hidden, not removed, so an editor keeps its unfinished choice while its
  // entry is closed.
  return (
    <ul className="treatments">
      {TREATMENTS.map((treatment) => (
        <li key={treatment} id={`treatment-${treatment}`} className="treatment">
          <div className="treatment-line">
            <button
              type="button"
              aria-expanded={open === treatment}
              onClick={() => setOpen(open === treatment ? null : treatment)}
            >
              {t(`treatments.${treatment}.title`)}
              <Icon of={open === treatment ? ChevronUp : ChevronDown} />
            </button>
            <State settings={settings} treatment={treatment} />
            <p className="second-line">{typeset(t(`treatments.${treatment}.what`))}</p>
            <Way settings={settings} treatment={treatment} />
          </div>
          <div className="treatment-detail" hidden={open !== treatment}>
            <dl>
              <dt>{t('treatments.sentTitle')}</dt>
              <dd>{typeset(t(`treatments.${treatment}.sent`))}</dd>
              <dt>{t('treatments.costTitle')}</dt>
              <dd>{typeset(cost(t, settings, treatment))}</dd>
            </dl>
            <TreatmentEditor {...{ api, settings, treatment }} />
          </div>
        </li>
      ))}
    </ul>
  )
}

interface TreatmentProps {
  settings: Settings
  treatment: Treatment
}

/**
 * Words and dot come from the same state, but the dot has fewer kinds. An active treatment is
 * shown as local or reachable according to its place, proposed and blocked ones share the waiting
 * dot, and the remaining states are off.
 */
function State({ settings, treatment }: TreatmentProps) {
  const t = useText()
  const state = treatmentState(settings, treatment)
  const serving = treatmentPlace(settings, treatment)?.kind === 'this-device' ? 'local' : 'reachable'
  const waiting = state === 'proposed' || state === 'blockedLocalOnly'
  const dot: DotKind = state === 'active' ? serving : waiting ? 'due-this-week' : 'off'
  return <Marked kind={dot}>{t(`treatments.state.${state}`)}</Marked>
}

/**
 * Names the connection, model and place. The place alone is marked as a warning when the settings
 * do not allow the treatment to run, as when only this device may be used and the place is not
 * established.
 */
function Way({ settings, treatment }: TreatmentProps) {
  const t = useText()
  const carrier = carrierOf(settings, treatment)
  // A treatment that nothing carries has no way to show; its state label says why.
  if (!carrier) return null
  const { accessLabel, requestedModel, place, voicesUnavailable } = described(
    carrier.connection,
    treatment,
    carrier.route,
    0,
  )
  return (
    <p className="treatment-way">
      {accessName(t, accessLabel)} · {requestedModel} ·{' '}
      <span className={treatmentPossible(settings, treatment) ? undefined : 'treatment-warning'}>
        {placeLabel(t, place)}
      </span>
      {voicesUnavailable && ` · ${t('treatments.voicesUnavailable')}`}
    </p>
  )
}
