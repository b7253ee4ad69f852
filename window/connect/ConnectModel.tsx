import { ArrowLeft } from 'lucide-react'
import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react'
import type { Bridge } from '../../bridge/operations.ts'
import type { TestedConnection } from '../../bridge/records.ts'
import type { Guide } from '../../core/guides/guides.ts'
import type { Treatment } from '../../core/models/routing.ts'
import { Button } from '../look/Button.tsx'
import { Marked } from '../look/Dot.tsx'
import { PageHead, SectionHead } from '../look/Page.tsx'
import type { ConnectEntry } from '../shell/requests.ts'
import { useText } from '../store/language.ts'
import { callLabel, modelIdentity, modelPossible, modelState, providerName } from '../store/models/status.ts'
import { setSettings } from '../store/settings.ts'
import { setModelDeclined } from '../store/site/firstSteps.ts'
import { getState, useDemo } from '../store/state.ts'
import { toast } from '../store/toasts.ts'
import { ActivationScreen } from './Activation.tsx'
import { type ConnectionProof, proofOf } from './connection.ts'
import { DemoProof } from './DemoProof.tsx'
import { EntryScreen } from './Entry.tsx'
import { GuideScreen } from './Guide.tsx'
import { KeyForm } from './KeyForm.tsx'
import { ManageScreen } from './Manage.tsx'
import { OpenRouterDisclosure } from './OpenRouter.tsx'
import { readProgress, started } from './progress.ts'
import type { Review } from './review.ts'
import { OpenReview, SavedConnections } from './Saved.tsx'
import { useShown } from './useShown.ts'
import { hasModel, named, trackWith, useVisit } from './visit.ts'
import './ConnectModel.css'

export interface ConnectModelViewProps {
  api: Bridge
  entry: ConnectEntry
  /** What a new connection is for. */
  forTreatment?: Treatment
  onClose: () => void
}

type ConnectScreen =
  | { name: 'entry' | 'openrouter' | 'paste' | 'manage' }
  | { name: 'guide'; guide: Guide }
  | { name: 'activation'; connection: Review }

/** Leads from no model to one in service, and manages the one that is. */
export function ConnectModelView({ api, entry, forTreatment, onClose }: ConnectModelViewProps) {
  const t = useText()
  const settings = useDemo((state) => state.settings)
  const configured = modelPossible(settings)
  const status = modelState(settings)
  // Whoever comes to add a connection has no use for the one that is there.
  const home = configured && !forTreatment ? 'manage' : 'entry'
  const [screen, setScreen] = useState<ConnectScreen>({ name: home })
  const [advanced, setAdvanced] = useState(false)
  const [technical, setTechnical] = useState(false)
  const [connected, setConnected] = useState<ConnectionProof | null>(null)
  const [demonstrating, setDemonstrating] = useState(false)
  const verified = connected?.id === modelIdentity(settings.model) ? connected : null
  const track = trackWith(api)
  const onAttempt = useVisit(api, entry)
  const isShown = useShown()
  const scroller = useRef<HTMLDivElement>(null)
  const toEntry = (): void => setScreen({ name: 'entry' })
  // The technical form has removed the last connection in service: nothing is left to manage.
  if (screen.name === 'manage' && !settings.model) toEntry()

  // The button that led here is gone: eyes and keyboard begin again at the top.
  useLayoutEffect(() => {
    scroller.current?.scrollTo(0, 0)
    scroller.current?.focus({ preventScroll: true })
  }, [screen])
  useEscapeOutsideFields(() => (screen.name === home ? close() : setScreen({ name: home })))

  function close(): void {
    // After a wait the user may be elsewhere, and closing would take them away from there.
    if (!isShown()) return
    if (!hasModel() && screen.name === 'paste') track('model_guide_paused', { step: 'key', reason: 'later' })
    if (!hasModel() && screen.name === 'guide') {
      const step = readProgress(screen.guide.provider).open ?? 'choice'
      track('model_guide_paused', { ...named(screen.guide), step, reason: 'later' })
    }
    onClose()
  }

  function continueWithout(): void {
    setModelDeclined(true)
    track('model_guide_paused', { step: 'choice', reason: 'without_model' })
    toast(t('connect.withoutToast'), t('connect.withoutToastDetail'))
    onClose()
  }

  function openGuide(guide: Guide): void {
    const progress = readProgress(guide.provider)
    if (started(progress)) track('model_guide_resumed', { ...named(guide), step: progress.open ?? 'choice' })
    setScreen({ name: 'guide', guide })
  }

  function review(connection: Review): void {
    setDemonstrating(false)
    setScreen({ name: 'activation', connection })
  }

  function onConnected(connection: TestedConnection): void {
    onAttempt()
    setConnected(proofOf(connection.model))
    if (!forTreatment) return review(connection)
    toast(t('connect.activation.savedForTreatment'), t('connect.activation.chooseItThere'), 'ok')
    close()
  }

  async function onActivated({ length: count }: Treatment[]): Promise<void> {
    await setSettings({})
    const { model } = getState().settings
    if (model) setConnected(proofOf(model))
    toast(t('connect.activation.doneToast', { count }), t('connect.activation.doneToastDetail'), 'ok')
    close()
  }

  const connecting = { api, track, onAttempt, onConnected }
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
          {screen.name === 'entry' && (
            <EntryScreen
              {...{ api, configured, advanced, technical }}
              onAdvanced={() => setAdvanced(!advanced)}
              onTechnical={() => setTechnical(!technical)}
              onRouter={() => setScreen({ name: 'openrouter' })}
              onGuide={openGuide}
              onPaste={() => setScreen({ name: 'paste' })}
              onWithout={continueWithout}
              onKeep={close}
              onPayer={() => track('model_guide_paused', { step: 'choice', reason: 'payer' })}
            />
          )}
          {screen.name === 'guide' && (
            <GuideScreen
              {...connecting}
              guide={screen.guide}
              onBack={() => {
                track('model_guide_step_action', { ...named(screen.guide), step: 'choice', action: 'back' })
                toEntry()
              }}
            />
          )}
          {screen.name === 'openrouter' && (
            <OpenRouterDisclosure api={api} onConnected={onConnected} onBack={toEntry} />
          )}
          {screen.name === 'paste' && (
            <section>
              <SectionHead ink title={t('connect.haveKey')} />
              <KeyForm {...connecting} guide={null} />
              <div className="connect-buttons">
                <Button onClick={toEntry}>{t('connect.guide.back')}</Button>
              </div>
            </section>
          )}
          {screen.name === 'activation' && (
            <ActivationScreen
              api={api}
              connection={screen.connection}
              onActivated={onActivated}
              onDemo={() => setDemonstrating(true)}
              onLater={close}
            >
              {demonstrating && <DemoProof api={api} provider={screen.connection.model.kind} track={track} />}
            </ActivationScreen>
          )}
          {screen.name === 'manage' && settings.model && (
            <ManageScreen
              api={api}
              model={settings.model}
              state={status}
              track={track}
              onGuide={openGuide}
              onChange={toEntry}
            />
          )}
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
    return () => removeEventListener('keydown', listener)
  }, [])
}
