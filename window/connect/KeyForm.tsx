/*
 * Takes pasted text, works out whose key or which server address it is, and sends it to be tested.
 * Provider, brand and readiness are derived on each render from the text, the choice and the
 * endpoint, so none of them can fall out of step. connect checks the shape and the plan before it
 * calls the bridge, then shows the failure under the form or hands the connection to onConnected.
 * If the form is no longer on screen when a refusal arrives, a notice tells it instead.
 */
import { type FormEvent, useEffect, useEffectEvent, useRef, useState } from 'react'
import type { Bridge } from '../../bridge/operations.ts'
import type { TestedConnection } from '../../bridge/bridgeRecords.ts'
import type { Guide } from '../../core/guides/guides.ts'
import { isAzureEndpoint } from '../../core/models/acceptedModelAddresses.ts'
import {
  detectByShape,
  isAmbiguousKey,
  isAzureKey,
  isServerAddress,
  looksLikeKey,
  planConnection,
} from '../../core/models/readPastedKey.ts'
import { isLoopback, OLLAMA_BASE } from '../../core/models/modelsOnThisMachine.ts'
import type { Translate } from '../../locales/text.ts'
import { Button } from '../look/Button.tsx'
import { OneOf } from '../look/Choice.tsx'
import { Field } from '../look/Field.tsx'
import { Panel } from '../look/Page.tsx'
import { typeset } from '../look/typeset.tsx'
import { useText } from '../store/interfaceLanguage.ts'
import { providerName } from '../store/models/modelStatus.ts'
import { setSettings } from '../store/settings/saveSettings.ts'
import { useDesk } from '../store/state.ts'
import { toast } from '../store/showNotices.ts'
import { announceProposed, takeOver } from './proposeConnection.ts'
import { guideFailureText, useGuideText } from './guideText.ts'
import { type KeyFailure, KeyFailureBox, LeaveLocalOnly } from './KeyFailure.tsx'
import { useShown } from './useShown.ts'
import { named, type Track } from './trackConnecting.ts'
import './KeyForm.css'

/** What the page hands to each of its screens that can make a connection. */
export interface Connecting {
  api: Bridge
  track: Track
  /** The request is about to leave. */
  onAttempt: () => void
  onConnected: (connection: TestedConnection) => void
}

const AMBIGUOUS_CHOICES = [
  { value: 'mistral', text: 'Mistral' },
  { value: 'azure', text: 'Azure OpenAI' },
] as const

/** Takes a key or a model server's address. What can be refused without the network is refused here, before it leaves. */
export function KeyForm({ api, guide, track, onAttempt, onConnected }: Connecting & { guide: Guide | null }) {
  const t = useText()
  const guideText = useGuideText()
  const localOnly = useDesk((state) => state.settings.localOnly)
  const localModel = guide?.provider === 'ollama'
  // In the Ollama guide the field starts with the default local address, so the form can be sent
  // as it stands.
  const [pasted, setPasted] = useState(localModel ? OLLAMA_BASE : '')
  const [endpoint, setEndpoint] = useState('')
  const [choice, setChoice] = useState<'mistral' | 'azure' | null>(null)
  const [busy, setBusy] = useState(false)
  const [failure, setFailure] = useState<KeyFailure | null>(null)
  const isShown = useShown()
  // Never reset, so one mounted form reports at most one local-only pause, however often it
  // refuses.
  const paused = useRef(false)

  const text = pasted.trim()
  const isAddress = isServerAddress(text)
  // A guide has already named the provider, so the question comes up only without one.
  const ambiguous = !guide && isAmbiguousKey(text)
  // An ambiguous key tells nothing until the user chooses. A choice made earlier stays in the
  // state but is ignored once the text is no longer ambiguous.
  const told = ambiguous ? choice : isAzureKey(text) ? 'azure' : null
  const expected = guide?.provider ?? told ?? undefined
  const needsEndpoint = expected === 'azure'
  // An address whose field is hidden takes no part.
  const url = (needsEndpoint && endpoint.trim()) || undefined
  // An Azure host given with plain http fails this check, for example, which keeps the button
  // disabled and shows the hint.
  const endpointOk = !needsEndpoint || isAzureEndpoint(url)
  const ready = text !== '' && (!ambiguous || choice !== null) && endpointOk
  // An ambiguous key without a choice counts as 'unknown', and the brand then falls back to a
  // general wording.
  const provider = expected ?? (ambiguous ? 'unknown' : detectByShape(text).kind)
  const brand = guide?.brand ?? (provider === 'unknown' ? t('connect.key.yourProvider') : providerName(provider))
  // Only a guide for a provider elsewhere is blocked outright. Without a guide the form stays
  // usable under localOnly, since the text may be the address of a model on this machine;
  // planConnection decides that in connect.
  const blocked = localOnly && guide !== null && !localModel

  function pause(): void {
    if (paused.current) return
    paused.current = true
    // Inside a guide the pause is put down to its last step; without one it is 'key'.
    const step = guide?.steps.at(-1)?.id ?? 'key'
    track('model_guide_paused', { ...(guide && named(guide)), step, reason: 'local_only' })
  }
  // As an effect event, `pause` stays out of the dependencies, and the effect runs only when
  // `blocked` changes.
  const pauseOnBlock = useEffectEvent(pause)
  useEffect(() => {
    if (blocked) pauseOnBlock()
  }, [blocked])

  async function connect(event: FormEvent): Promise<void> {
    event.preventDefault()
    if (!ready || busy) return
    // Keeps the provider and brand as they were on submission, even if the field is edited while
    // the answer is awaited.
    const fail = (error: string): void => setFailure({ error, provider, brand })
    setFailure(null)
    if (!api.native) return toast(t('settings.native.title'), t('settings.native.connect'))
    // An address is spared the test for keys. Text that is neither is refused here, before a plan
    // is made.
    if (!isAddress && !looksLikeKey(text)) return fail('fournisseur_inconnu')
    const plan = planConnection({ text, endpoint: url, expectedProvider: expected, localOnly })
    // Has to precede the return below, which would otherwise leave the refusal without its pause.
    if (!plan.ok && plan.code === 'traitement_local_uniquement') pause()
    if (!plan.ok) return fail(plan.code)
    // Called only now, so a text refused above does not count as an attempt.
    onAttempt()
    setBusy(true)
    try {
      const reply = await api.connectModel(text, url, expected)
      if (!reply.ok) {
        await setSettings({})
        // A model that answered, but not what was asked, leaves a sentence in place of a code.
        const error = 'test' in reply ? (reply.test.error ?? 'model_empty_response') : reply.error
        // Asked after the awaits, because the user may have left the form in the meantime.
        if (isShown()) return fail(error)
        return toast(t('settings.toast.modelRefused'), guideFailureText(error, provider, guideText))
      }
      await takeOver(reply)
      // Reached only after takeOver has succeeded; a refusal returns earlier and leaves the text
      // in place.
      setPasted('')
      setEndpoint('')
      if (isShown()) onConnected(reply)
      else if (reply.proposed.length > 0) announceProposed()
    } finally {
      // Runs after the early returns as well; without it a refused key would leave the button
      // disabled.
      setBusy(false)
    }
  }

  if (blocked) {
    return (
      <div className="key-form">
        <Panel title={t('connect.localOnly.title')} text={t('connect.localOnly.body')}>
          <LeaveLocalOnly />
        </Panel>
      </div>
    )
  }
  const label = guide ? t('connect.key.label', { brand }) : t('connect.key.labelGeneric')
  const placeholder = t(guide ? 'connect.key.placeholder' : 'connect.key.placeholderGeneric')
  const submit = t(guide ? 'connect.key.submit' : 'connect.key.submitGeneric')
  return (
    <div className="key-form">
      <form onSubmit={(event) => void connect(event)}>
        <Field
          label={localModel ? t('connect.key.address') : label}
          type={localModel || isAddress ? 'text' : 'password'}
          placeholder={localModel ? t('connect.key.addressPlaceholder') : placeholder}
          value={pasted}
          onChange={(event) => setPasted(event.target.value)}
        />
        {ambiguous && (
          <div className="key-form-question">
            <strong>{typeset(t('connect.provider.question'))}</strong>
            <OneOf
              label={t('connect.provider.question')}
              options={AMBIGUOUS_CHOICES}
              value={choice}
              onChoose={setChoice}
            />
            <p className="second-line">{typeset(t('connect.provider.hint'))}</p>
          </div>
        )}
        {needsEndpoint && (
          <Field
            label={t('connect.key.endpoint')}
            placeholder={t('connect.key.endpointPlaceholder')}
            missing={Boolean(url) && !endpointOk}
            hint={url && !endpointOk && typeset(t('connect.key.endpointInvalid'))}
            value={endpoint}
            onChange={(event) => setEndpoint(event.target.value)}
          />
        )}
        <Button kind="main" type="submit" disabled={!ready || busy}>
          {busy ? t('connect.key.submitting') : submit}
        </Button>
      </form>
      <p className="second-line">{typeset(whatLeaves(t, provider === 'ollama' ? text : null, brand))}</p>
      {failure && <KeyFailureBox api={api} failure={failure} />}
    </div>
  )
}

/** `server` is the address of a model server, or null for a key. */
function whatLeaves(t: Translate, server: string | null, brand: string): string {
  if (server === null) return `${t('connect.key.protection')} ${t('connect.key.notice', { brand })}`
  // An address still being typed does not pass isServerAddress and gets the local wording. The
  // other notice appears once the address is complete and points away from this machine, as with a
  // server on the office network.
  if (isServerAddress(server) && !isLoopback(server, OLLAMA_BASE)) return t('connect.key.noticeElsewhere')
  return `${t('connect.key.addressHint')} ${t('connect.key.noticeLocal')}`
}
