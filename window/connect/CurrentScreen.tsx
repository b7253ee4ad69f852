/*
 * Turns the name of the current screen into the component that draws it, and wires that component
 * to the callbacks of the page. It does not move by itself: a change of screen goes up through
 * onScreen and comes back as the `screen` prop. Its own state sits above the switch, so it
 * outlasts each single screen for as long as this component stays mounted. The guide, paste and
 * OpenRouter screens are all given the same onConnected, while activation ends in onActivated.
 */
import { useState } from 'react'
import type { Bridge } from '../../bridge/operations.ts'
import type { TestedConnection } from '../../bridge/bridgeRecords.ts'
import type { Guide } from '../../core/guides/guides.ts'
import type { Treatment } from '../../core/models/treatments.ts'
import { Button } from '../look/Button.tsx'
import { SectionHead } from '../look/Page.tsx'
import { useText } from '../store/interfaceLanguage.ts'
import { modelPossible, modelState } from '../store/models/modelStatus.ts'
import { useDesk } from '../store/state.ts'
import { ActivationScreen } from './Activation.tsx'
import { DemoProof } from './TryOnDemoSite.tsx'
import { EntryScreen } from './ProviderChoice.tsx'
import { GuideScreen } from './ProviderGuide.tsx'
import { KeyForm } from './KeyForm.tsx'
import { ManageScreen } from './ManageConnection.tsx'
import { OpenRouterDisclosure } from './OpenRouter.tsx'
import { readProgress, started } from './guideProgress.ts'
import type { Review } from './reviewActivation.ts'
import { named, type Track } from './trackConnecting.ts'

/** How far the user is on the way to a model. */
export type ConnectScreen =
  | { name: 'entry' | 'openrouter' | 'paste' | 'manage' }
  | { name: 'guide'; guide: Guide }
  | { name: 'activation'; connection: Review }

interface CurrentScreenProps {
  api: Bridge
  track: Track
  screen: ConnectScreen
  onScreen: (screen: ConnectScreen) => void
  onAttempt: () => void
  onConnected: (connection: TestedConnection) => void
  onActivated: (treatments: Treatment[]) => Promise<void>
  /** The user does without a model. */
  onWithout: () => void
  onClose: () => void
}

export function CurrentScreen(props: CurrentScreenProps) {
  const { api, track, screen, onScreen, onAttempt, onConnected, onActivated, onWithout, onClose } = props
  const t = useText()
  const settings = useDesk((state) => state.settings)
  // What was unfolded stays so when one comes back to the choice.
  const [advanced, setAdvanced] = useState(false)
  const [technical, setTechnical] = useState(false)
  // Holds the connection whose demonstration was asked for, not a mere flag. It is compared by
  // reference with the one on screen, so activation of another connection starts without the
  // demonstration and nothing needs resetting.
  const [demonstrated, setDemonstrated] = useState<Review | null>(null)
  // The bundle that KeyForm declares as Connecting; the guide screen receives the same one.
  const connecting = { api, track, onAttempt, onConnected }
  const toEntry = (): void => onScreen({ name: 'entry' })

  // Reports a guide as resumed only if its stored progress says it was started. With progress but
  // no open step, the step reported is 'choice'.
  function openGuide(guide: Guide): void {
    const progress = readProgress(guide.provider)
    if (started(progress)) track('model_guide_resumed', { ...named(guide), step: progress.open ?? 'choice' })
    onScreen({ name: 'guide', guide })
  }

  // The name narrows the union: `guide` and `connection` can be read only inside their own case. A
  // new name in ConnectScreen needs a case here, or nothing is drawn for it.
  switch (screen.name) {
    case 'entry':
      return (
        <EntryScreen
          {...{ api, advanced, technical, onWithout }}
          configured={modelPossible(settings)}
          onAdvanced={() => setAdvanced(!advanced)}
          onTechnical={() => setTechnical(!technical)}
          onRouter={() => onScreen({ name: 'openrouter' })}
          onGuide={openGuide}
          onPaste={() => onScreen({ name: 'paste' })}
          onKeep={onClose}
          onPayer={() => track('model_guide_paused', { step: 'choice', reason: 'payer' })}
        />
      )
    case 'guide': {
      const { guide } = screen
      return (
        <GuideScreen
          {...connecting}
          guide={guide}
          onBack={() => {
            track('model_guide_step_action', { ...named(guide), step: 'choice', action: 'back' })
            toEntry()
          }}
        />
      )
    }
    // Gets neither `track` nor onAttempt, unlike the other ways to connect; the page's onConnected
    // makes up for the missing attempt.
    case 'openrouter':
      return <OpenRouterDisclosure api={api} onConnected={onConnected} onBack={toEntry} />
    case 'paste':
      return (
        <section>
          <SectionHead ink title={t('connect.haveKey')} />
          <KeyForm {...connecting} guide={null} />
          <div className="connect-buttons">
            <Button onClick={toEntry}>{t('connect.guide.back')}</Button>
          </div>
        </section>
      )
    case 'activation': {
      const { connection } = screen
      return (
        <ActivationScreen
          {...{ api, connection, onActivated }}
          onDemo={() => setDemonstrated(connection)}
          onLater={onClose}
        >
          {demonstrated === connection && <DemoProof api={api} provider={connection.model.kind} track={track} />}
        </ActivationScreen>
      )
    }
    // The model can be removed while this screen is up. Then nothing is drawn here, and
    // ConnectModelView moves on to 'entry'.
    case 'manage':
      return (
        settings.model && (
          <ManageScreen
            {...{ api, track }}
            model={settings.model}
            state={modelState(settings)}
            onGuide={openGuide}
            onChange={toEntry}
          />
        )
      )
  }
}
