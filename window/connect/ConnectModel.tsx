/*
 * Draws the page on which a model connection is made, checked and managed, and holds what its
 * screens share: which screen is up, and the proof of the connection last tested here.
 * CurrentScreen draws the screen named by `screen` and reports back through callbacks. A tested
 * connection arrives in onConnected, which moves on to activation or, when the page was opened for
 * one treatment, shows a notice and closes. After activation, onActivated renews the proof and
 * closes too. The back button goes through close, which also records where an unfinished attempt
 * stopped.
 */
import { ArrowLeft } from 'lucide-react'
import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react'
import type { Bridge } from '../../bridge/operations.ts'
import type { TestedConnection } from '../../bridge/bridgeRecords.ts'
import { routeFor } from '../../core/models/routeTreatments.ts'
import type { Treatment } from '../../core/models/treatments.ts'
import { Button } from '../look/Button.tsx'
import { Marked } from '../look/Dot.tsx'
import { PageHead } from '../look/Page.tsx'
import type { ConnectEntry } from '../shell/screenRequests.ts'
import { useText } from '../store/interfaceLanguage.ts'
import { callLabel, modelIdentity, modelPossible, modelState, providerName } from '../store/models/modelStatus.ts'
import { setSettings } from '../store/settings/saveSettings.ts'
import { setModelDeclined } from '../store/settings/firstStepsState.ts'
import { getState, useDesk } from '../store/state.ts'
import { toast } from '../store/showNotices.ts'
import { type ConnectionProof, connectionFor, proofOf } from './proposeConnection.ts'
import { type ConnectScreen, CurrentScreen } from './CurrentScreen.tsx'
import { readProgress } from './guideProgress.ts'
import type { Review } from './reviewActivation.ts'
import { OpenReview, SavedConnections } from './SavedConnections.tsx'
import { useShown } from './useShown.ts'
import { hasModel, named, trackWith, useVisit } from './trackConnecting.ts'
import './ConnectModel.css'

export interface ConnectModelViewProps {
  api: Bridge
  entry: ConnectEntry
  /** What a new connection is for. */
  forTreatment?: Treatment
  onClose: () => void
}

/** Leads from no model to one in service, and manages the one that is. */
export function ConnectModelView({ api, entry, forTreatment, onClose }: ConnectModelViewProps) {
  const t = useText()
  const settings = useDesk((state) => state.settings)
  const configured = modelPossible(settings)
  const status = modelState(settings)
  // Whoever comes to add a connection has no use for the one that is there.
  const home = configured && !forTreatment ? 'manage' : 'entry'
  // `home` only seeds this state. When the settings change later, the place Escape leads to may
  // change, but the screen that is up stays, except for the check below that leaves 'manage'.
  const [screen, setScreen] = useState<ConnectScreen>({ name: home })
  const [connected, setConnected] = useState<ConnectionProof | null>(null)
  // The proof counts only while it matches the model in the settings. When another model takes its
  // place the ids differ, and the verified line goes away without anyone having to reset
  // `connected`.
  const verified = connected?.id === modelIdentity(settings.model) ? connected : null
  const track = trackWith(api)
  const onAttempt = useVisit(api, entry)
  const isShown = useShown()
  const scroller = useRef<HTMLDivElement>(null)
  // The technical form has removed the last connection in service: nothing is left to manage.
  if (screen.name === 'manage' && !settings.model) setScreen({ name: 'entry' })

  // The button that led here is gone: eyes and keyboard begin again at the top.
  useLayoutEffect(() => {
    scroller.current?.scrollTo(0, 0)
    // The container can take the focus because of its tabIndex of -1, which keeps it out of the
    // Tab order. preventScroll stops this call from moving the page again after the scroll to the
    // top.
    scroller.current?.focus({ preventScroll: true })
  }, [screen])
  // On an inner screen Escape goes back to `home`, and only from there does it close the page.
  // With a model configured and no treatment given, `home` is 'manage', so Escape on 'entry' leads
  // there and not out.
  useEscapeOutsideFields(() => (screen.name === home ? close() : setScreen({ name: home })))

  // Records a pause only when there is no model and the user stops at the key form or inside a
  // guide; the other screens close without a trace.
  function close(): void {
    // After a wait the user may be elsewhere, and closing would take them away from there.
    if (!isShown()) return
    if (!hasModel() && screen.name === 'paste') track('model_guide_paused', { step: 'key', reason: 'later' })
    if (!hasModel() && screen.name === 'guide') {
      // A guide with no open step counts as stopped at 'choice', the same word CurrentScreen uses
      // when it reports a guide as resumed.
      const step = readProgress(screen.guide.provider).open ?? 'choice'
      track('model_guide_paused', { ...named(screen.guide), step, reason: 'later' })
    }
    onClose()
  }

  // Leaves by onClose directly. Going through close from the paste or guide screen could track a
  // second pause, with the reason 'later', for the same departure.
  function continueWithout(): void {
    setModelDeclined(true)
    track('model_guide_paused', { step: 'choice', reason: 'without_model' })
    toast(t('connect.withoutToast'), t('connect.withoutToastDetail'))
    onClose()
  }

  function review(connection: Review): void {
    setScreen({ name: 'activation', connection })
  }

  function onConnected(connection: TestedConnection): void {
    // The OpenRouter screen is given no onAttempt, so the attempt is reported here as well. For a
    // connection from KeyForm this is the second call.
    onAttempt()
    setConnected(proofOf(connection.model))
    if (!forTreatment) return review(connection)
    // Read afresh from the store: the `settings` of this render may date from before the
    // connection was made.
    const saved = connectionFor(getState().settings, connection.model)
    const detail =
      saved && routeFor(saved, forTreatment)
        ? t('connect.activation.chooseItThere')
        : t('connect.activation.servesOthers', { treatment: t(`treatments.${forTreatment}.title`) })
    toast(t('connect.activation.savedForTreatment'), detail, 'ok')
    close()
  }

  // Only the length of the list is used: three activated treatments give a `count` of 3 for the
  // wording of the notice.
  async function onActivated({ length: count }: Treatment[]): Promise<void> {
    await setSettings({})
    // Taken after the await, so that the proof describes the model as the settings hold it once
    // activation is over.
    const { model } = getState().settings
    if (model) setConnected(proofOf(model))
    toast(t('connect.activation.doneToast', { count }), t('connect.activation.doneToastDetail'), 'ok')
    close()
  }

  return (
    <div ref={scroller} className="scroller" tabIndex={-1}>
      <OpenReview value={forTreatment ? null : review}>
        <div className="page connect">
          <PageHead
            over={t('settings.model.title')}
            title={t('connect.title')}
            intro={screen.name === 'entry' ? t('connect.lead.one') : undefined}
            side={
              <Button kind="plain" icon={ArrowLeft} onClick={close}>
                {t('connect.back')}
              </Button>
            }
          />
          {(screen.name === 'entry' || screen.name === 'manage') && !forTreatment && <SavedConnections />}
          <CurrentScreen
            {...{ api, track, screen, onAttempt, onConnected, onActivated }}
            onScreen={setScreen}
            onWithout={continueWithout}
            onClose={close}
          />
          {verified && (
            <p className="connect-verified">
              <Marked kind="reachable">
                {t('connect.proof.verified', { name: providerName(verified.kind) })}
                {status.state === 'reachable' && ` · ${callLabel(status.a)}`}
              </Marked>
            </p>
          )}
          {screen.name !== 'entry' && (
            <footer className="connect-foot">
              <Button kind="link" onClick={configured ? close : continueWithout}>
                {t(configured ? 'connect.keepConnection' : 'connect.without')}
              </Button>
            </footer>
          )}
        </div>
      </OpenReview>
    </div>
  )
}

/** In a field, Escape only leaves the field: a key half pasted is not thrown away by a reflex. */
function useEscapeOutsideFields(then: () => void): void {
  // An effect event sees the `then` of the latest render, so the listener below is registered once
  // and still acts on the screen that is up now.
  const onKey = useEffectEvent((event: KeyboardEvent) => {
    if (event.key !== 'Escape') return
    if (event.target instanceof HTMLElement && event.target.matches('input, textarea, select'))
      return event.target.blur()
    event.preventDefault()
    then()
  })
  useEffect(() => {
    const listener = (event: KeyboardEvent): void => onKey(event)
    addEventListener('keydown', listener)
    // Removal needs the very function that was added, which is why it is kept in a constant.
    return () => removeEventListener('keydown', listener)
  }, [])
}
