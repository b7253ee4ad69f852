/*
 * Shows the connection in service: the outcome of its last call, its provider and models, and what
 * the user can do with it. The demo proof and the technical panel unfold in place from local
 * state, while opening the guide or changing the connection is handed to the parent through
 * callbacks. Removal runs here and ends in the same callback as a change, so the parent decides
 * what is shown next.
 */
import { useState } from 'react'
import type { Bridge } from '../../bridge/operations.ts'
import { type Guide, guideFor } from '../../core/guides/guides.ts'
import type { ModelRecord } from '../../core/settings.ts'
import { Button } from '../look/Button.tsx'
import { Marked } from '../look/Dot.tsx'
import { Outside } from '../look/Outside.tsx'
import { SectionHead } from '../look/Page.tsx'
import { worksHere } from '../shell/frame/allModelsLocal.ts'
import { useText } from '../store/interfaceLanguage.ts'
import { type ModelStatus, providerName } from '../store/models/modelStatus.ts'
import { lastCallLine } from '../store/models/describeConnection.ts'
import { useDesk } from '../store/state.ts'
import { removeConnection } from './removeConnection.ts'
import { DemoProof } from './TryOnDemoSite.tsx'
import { Block } from './Block.tsx'
import { TechnicalPanel } from './TechnicalSettings.tsx'
import type { Track } from './trackConnecting.ts'

interface ManageConnectionProps {
  api: Bridge
  model: ModelRecord
  state: ModelStatus
  track: Track
  onGuide: (guide: Guide) => void
  onChange: () => void
}

/**
 * One dot for each model state. A missing model and an untested one share the dull dot, so the
 * sentence beside it has to tell the difference.
 */
const DOTS = { none: 'off', untested: 'off', reachable: 'reachable', failed: 'failing' } as const

/** The model in service. Which treatment goes where is the business of the settings' register. */
export function ManageScreen({ api, model, state, track, onGuide, onChange }: ManageConnectionProps) {
  const t = useText()
  // True when the settings keep the work on this machine; it changes the spending text alone.
  const here = useDesk(({ settings }) => worksHere(settings))
  // Nothing sets this back to false, so the proof stays open until the screen is left.
  const [trying, setTrying] = useState(false)
  const [technical, setTechnical] = useState(false)
  const [removing, setRemoving] = useState(false)
  const { kind } = model
  // A kind without a guide gives nothing here, and the guide button and both outside links then
  // disappear with it.
  const guide = guideFor(kind)
  const brand = providerName(kind)

  // A second click would remove the next connection in service.
  async function remove(): Promise<void> {
    // Set before the first await, so the button is already disabled while the removal runs.
    setRemoving(true)
    // Null names no particular model and stands for the connection in service, whereas the list of
    // saved connections passes the model it means. The button comes back on failure too, but a
    // rejected removal never reaches onChange and the screen stays.
    await removeConnection(null).finally(() => setRemoving(false))
    onChange()
  }

  // Empty parts are filtered out of the lead line: without an audio model it reads "brand ·
  // model", with no trailing separator.
  return (
    <section>
      <SectionHead ink title={t('connect.manage.title')}>
        <span className="second-line">
          <Marked kind={DOTS[state.state]}>{lastCallLine(t, state)}</Marked>
        </span>
      </SectionHead>
      <p className="connect-lead">
        {[brand, model.model, model.audioModel && `audio ${model.audioModel}`].filter(Boolean).join(' · ')}
      </p>
      <div className="connect-buttons">
        <Button kind="main" onClick={() => setTrying(true)}>
          {t('connect.manage.try')}
        </Button>
        {guide && <Button onClick={() => onGuide(guide)}>{t('connect.manage.guide', { brand: guide.brand })}</Button>}
        <Button onClick={onChange}>{t('connect.manage.change')}</Button>
        {guide?.billingUrl && <Outside href={guide.billingUrl}>{t('settings.model.follow', { brand })}</Outside>}
      </div>
      {trying && <DemoProof api={api} provider={kind} track={track} />}
      <TechnicalPanel api={api} open={technical} onToggle={() => setTechnical(!technical)} />
      <div className="connect-aside">
        <Block
          title={t('connect.manage.spend')}
          lines={[t(here ? 'connect.cost.local' : 'connect.manage.spendComing')]}
        />
        <Block
          title={t('connect.manage.remove')}
          lines={[t(kind === 'ollama' ? 'connect.manage.removeHintNoKey' : 'connect.manage.removeHint')]}
        >
          <div className="connect-buttons">
            <Button disabled={removing} onClick={() => void remove()}>
              {t('connect.manage.remove')}
            </Button>
            {guide?.keysUrl && <Outside href={guide.keysUrl}>{t('connect.manage.revoke', { brand })}</Outside>}
          </div>
        </Block>
      </div>
    </section>
  )
}
