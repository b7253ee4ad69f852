/*
 * Renders the folding form in which a model connection is typed by hand. The form shows one draft,
 * worked out on each render: what was typed, else the stored model, else a blank Azure record.
 * Choosing a provider replaces the draft and empties the key, typing puts a changed copy in its
 * place, and saving hands draft and key to `saveManual`. `manualRows` decides which fields a
 * provider gets, and a single `busy` state covers saving, testing and removing a key.
 */
import { ChevronDown, ChevronUp } from 'lucide-react'
import { useState } from 'react'
import type { Bridge } from '../../bridge/operations.ts'
import { isCloudOllamaModel, isLoopback, OLLAMA_BASE } from '../../core/models/modelsOnThisMachine.ts'
import type { ModelRecord } from '../../core/settings.ts'
import { DEFAULT_BASE } from '../../core/models/providers.ts'
import { EXAMPLE_MODELS, MODEL_NAMES } from '../../core/models/preferredModels.ts'
import type { Translate } from '../../locales/text.ts'
import { Button } from '../look/Button.tsx'
import { Field } from '../look/Field.tsx'
import { Options } from '../look/Options.tsx'
import { typeset } from '../look/typeset.tsx'
import { useText } from '../store/interfaceLanguage.ts'
import { modelIdentity, modelPossible, providerName } from '../store/models/modelStatus.ts'
import { useDesk } from '../store/state.ts'
import { connectionFor, sameSeat } from './proposeConnection.ts'
import { removeConnection } from './removeConnection.ts'
import { saveManual, testManual } from './manualConnection.ts'
import { ReviewButton } from './SavedConnections.tsx'
import './TechnicalSettings.css'

/** The manual form, folded away. It keeps what was typed while it is folded. */
export function TechnicalPanel({ api, open, onToggle }: { api: Bridge; open: boolean; onToggle: () => void }) {
  // The form stays mounted and is merely hidden when folded; unmounting it would lose the draft
  // and the key.
  const t = useText()
  return (
    <div className="technical">
      <Button kind="link" icon={open ? ChevronUp : ChevronDown} aria-expanded={open} onClick={onToggle}>
        {t(open ? 'connect.manage.technicalHide' : 'connect.manage.technical')}
      </Button>
      <div className="technical-form" hidden={!open}>
        <p className="second-line">{typeset(t('connect.technicalHint'))}</p>
        <TechnicalSettings api={api} />
      </div>
    </div>
  )
}

/** Saves a connection as it is typed and proposes it. It never activates anything. */
function TechnicalSettings({ api }: { api: Bridge }) {
  const t = useText()
  const settings = useDesk((state) => state.settings)
  const stored = settings.model
  // Until something is typed the form follows the settings; after that, reading them again takes nothing away.
  const [edited, setEdited] = useState<ModelRecord | null>(null)
  // Kept apart from the draft. An empty string means that no new key was typed, not that none is
  // stored; `keySet` answers that.
  const [key, setKey] = useState('')
  // Names the task that is running, so that the right button can change its label while the others
  // are held back.
  const [busy, setBusy] = useState<'saving' | 'testing' | 'removing' | null>(null)
  // With 'mistral' stored and nothing typed, the draft is the stored record itself; after one
  // keystroke it is a copy that no longer follows the settings.
  const draft = edited ?? stored ?? blank('azure')
  const rows = manualRows(t)
  // A key alone is enough to make the form savable. The draft is compared by its identity and not
  // by reference, so typing the old model name back leaves nothing to save.
  const modified = key !== '' || modelIdentity(draft) !== modelIdentity(stored)
  const inService = sameSeat(draft, stored)
  // `settings.keySet` speaks for the stored model only. For a draft on another seat, the saved
  // connection that matches it has to be asked.
  const keySet = inService ? settings.keySet : Boolean(connectionFor(settings, draft)?.credential)
  // A secret is stored but no key is set from it. Both flags concern the stored model, so a draft
  // for another connection never shows this warning.
  const unreadable = inService && !settings.keySet && settings.secretStored

  // Going back to the stored provider drops the draft, and the form follows the settings again.
  // With 'mistral' stored, choosing 'openai' gives a blank record, and choosing 'mistral'
  // afterwards gives null.
  function choose(kind: string): void {
    setEdited(stored?.kind === kind ? null : blank(kind))
    // A key that was pasted for one provider must not go to the next.
    setKey('')
  }

  // Typing a key also pins the draft. Were it left null, a fresh reading of the settings could
  // change the provider under a half-typed key.
  function typeKey(typed: string): void {
    setEdited(draft)
    setKey(typed)
  }

  // `busy` is cleared whether the task succeeds or fails, so the buttons do not stay disabled.
  function run(work: NonNullable<typeof busy>, task: () => Promise<void>): void {
    setBusy(work)
    void task().finally(() => setBusy(null))
  }

  async function save(): Promise<void> {
    const saved = await saveManual(draft, key)
    // Once `saveManual` has returned, the key leaves the form's state, whatever the result was.
    setKey('')
    // The draft is let go only if it is still the object that was saved; anything typed during the
    // save made a new object and is kept. For a connection that is not the stored one the draft
    // stays, because null would throw the form back to the stored provider.
    if (saved && inService) setEdited((now) => (now === draft ? null : now))
  }

  // Shared by the ordinary removal and by that of an unreadable key. It acts on the draft's
  // connection, which need not be the one in service.
  const remove = (label: string) => (
    <Button disabled={busy !== null} onClick={() => run('removing', () => removeConnection(draft))}>
      {label}
    </Button>
  )
  // Judged by the stored model and not by the draft; with no model stored the note is shown as
  // well.
  const remoteOff = settings.localOnly && stored?.kind !== 'ollama'
  return (
    <>
      <Options
        label={t('settings.provider.choose')}
        options={rows.map(({ kind, name }) => ({
          value: kind,
          name,
          detail: t(`settings.provider.${kind}.detail`),
          side: t(`settings.provider.${kind}.or`),
          ...(kind === draft.kind &&
            servedElsewhere(draft) && { detail: t('settings.provider.ollama.elsewhere'), side: false as const }),
        }))}
        value={draft.kind}
        onChoose={choose}
      />
      {rows
        .find(({ kind }) => kind === draft.kind)
        ?.fields.map(([name, label, placeholder]) => (
          <Field
            key={name}
            label={label}
            placeholder={placeholder}
            hint={name === 'audioModel' && t('settings.provider.audioHint')}
            value={draft[name] ?? ''}
            onChange={(event) => setEdited({ ...draft, [name]: event.target.value })}
          />
        ))}
      {draft.kind !== 'ollama' && (
        <>
          <div className="technical-key">
            <Field
              type="password"
              label={`${t('settings.key.label')} · ${providerName(draft.kind)}`}
              placeholder={t(keySet ? 'settings.key.placeholderReplace' : 'settings.key.placeholder')}
              disabled={!settings.encryptedKey}
              value={key}
              onChange={(event) => typeKey(event.target.value)}
            />
            {keySet && remove(t('settings.key.remove'))}
          </div>
          {draft.kind === 'openai' && <p className="second-line">{typeset(t('settings.key.anyText'))}</p>}
          {!settings.encryptedKey && <p className="technical-warning">{typeset(t('settings.key.noKeychain'))}</p>}
          {unreadable && <p className="technical-warning">{typeset(t('settings.key.unreadable'))}</p>}
          {unreadable && <div>{remove(t('settings.key.removeUnreadable'))}</div>}
        </>
      )}
      <div className="connect-buttons">
        <Button disabled={!modified || busy === 'saving'} onClick={() => run('saving', save)}>
          {t(busy === 'saving' ? 'settings.saving' : 'common.save')}
        </Button>
        <Button
          disabled={!modelPossible(settings) || modified || busy !== null}
          title={t(modified ? 'settings.test.saveFirst' : 'settings.test.title')}
          onClick={() => run('testing', () => testManual(api))}
        >
          {t(busy === 'testing' ? 'settings.test.running' : 'settings.test.action')}
        </Button>
        {key === '' && <ReviewButton model={draft} />}
      </div>
      <p className="second-line">
        {typeset(t('settings.model.hint'))} {remoteOff && typeset(t('settings.model.localOnlyNote'))}
      </p>
    </>
  )
}

/** A model server on another machine, or a model that the local one hands on. */
function servedElsewhere({ kind, endpoint, model }: ModelRecord): boolean {
  return kind === 'ollama' && (!isLoopback(endpoint, OLLAMA_BASE) || isCloudOllamaModel(model))
}

/**
 * `audioModel` is left out, and the form shows a missing field as an empty string.
 */
function blank(kind: string): ModelRecord {
  return { kind, endpoint: '', model: '' }
}

/** A provider, and what it asks for when its connection is typed in. */
interface ManualRow {
  /**
   * Narrower than the plain string in `ModelRecord`. A stored kind without a row, such as
   * 'openrouter', selects no option and gets no fields but the one for the key.
   */
  kind: 'azure' | 'mistral' | 'anthropic' | 'openai' | 'ollama'
  name: string
  /**
   * The first entry is the property of the draft that the field reads and writes. The order of the
   * list is the order on screen.
   */
  fields: [name: 'endpoint' | 'model' | 'audioModel', label: string, placeholder: string][]
}

/**
 * Built on each render, so the labels follow the interface language. Placeholders are examples
 * only: a field left empty stays '' in the draft and does not take on the text shown in it.
 */
function manualRows(text: Translate): ManualRow[] {
  const { mistral, anthropic, openai } = MODEL_NAMES
  const model = text('settings.provider.field.model')
  const audio = text('settings.provider.field.audioModel')
  return [
    {
      kind: 'azure',
      name: 'Azure OpenAI',
      fields: [
        ['endpoint', text('settings.provider.field.endpoint'), text('connect.key.endpointPlaceholder')],
        ['model', text('settings.provider.field.deployment'), EXAMPLE_MODELS.azure],
        [
          'audioModel',
          text('settings.provider.field.audioDeployment'),
          text('settings.provider.field.audioDeploymentPlaceholder'),
        ],
      ],
    },
    {
      kind: 'mistral',
      name: 'Mistral',
      fields: [
        ['model', model, mistral.text[0]],
        ['audioModel', audio, mistral.audio[0]],
      ],
    },
    { kind: 'anthropic', name: 'Anthropic', fields: [['model', model, anthropic.text[0]]] },
    {
      kind: 'openai',
      name: text('settings.provider.openai.name'),
      fields: [
        ['endpoint', text('settings.provider.field.endpointOptional'), DEFAULT_BASE.openai],
        ['model', model, openai.text[0]],
        ['audioModel', audio, openai.audio[0]],
      ],
    },
    {
      kind: 'ollama',
      name: text('settings.provider.ollama.name'),
      fields: [
        ['endpoint', text('settings.provider.field.host'), DEFAULT_BASE.ollama],
        ['model', model, EXAMPLE_MODELS.ollama],
      ],
    },
  ]
}
