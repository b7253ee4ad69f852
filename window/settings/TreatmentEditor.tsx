/*
 * Lets the user hand one treatment to another connection or to no model at all. A folded button
 * opens the editor, a choice there shows its consequence, and only Apply sends it through the api.
 * The call carries the revision last read from the settings, and the settings are read again
 * afterwards, whether the change was taken or refused. The parent passes the settings in, so a
 * fresh copy reaches the editor as new props.
 */
import { useState } from 'react'
import type { Bridge } from '../../bridge/operations.ts'
import { routeFor } from '../../core/models/routeTreatments.ts'
import { placeOf } from '../../core/models/modelsOnThisMachine.ts'
import type { Connection, Treatment } from '../../core/models/treatments.ts'
import type { Settings } from '../../core/settings.ts'
import type { Translate } from '../../locales/text.ts'
import { Button } from '../look/Button.tsx'
import { type Option, Options } from '../look/Options.tsx'
import { typeset } from '../look/typeset.tsx'
import { useFocusAfter } from '../look/useFocusAfter.ts'
import { openConnect } from '../shell/openScreen.ts'
import { reasonWithCode } from '../store/explainFailure.ts'
import { useText } from '../store/interfaceLanguage.ts'
import { accessName, carrierOf, placeLabel } from '../store/models/describeConnection.ts'
import { setSettings } from '../store/settings/saveSettings.ts'
import { toast } from '../store/showNotices.ts'
import './TreatmentEditor.css'

interface TreatmentEditorProps {
  api: Bridge
  settings: Settings
  treatment: Treatment
}

/**
 * Error codes after which the alert also says that the treatment is shown anew. They are compared
 * whole, so a longer message containing one of them does not count.
 */
const OUTDATED = ['revision_perimee', 'connexion_inconnue', 'traitement_non_pris_en_charge']

/** Moves one treatment to another connection or switches it off. Each change names its consequence first. */
export function TreatmentEditor({ api, settings, treatment }: TreatmentEditorProps) {
  const t = useText()
  const [editing, setEditing] = useState(false)
  /** A connection's id; null for no model. */
  const [chosen, setChosen] = useState<string | null>()
  // Blocks Apply while a call is running, so that the same revision is not sent twice.
  const [busy, setBusy] = useState(false)
  const [error, setError] = useState<string | null>(null)
  // Both refs follow the same flag because each element exists in only one of its states: the
  // change button while folded, the panel while editing.
  const change = useFocusAfter<HTMLButtonElement>(editing)
  const editor = useFocusAfter<HTMLDivElement>(editing)
  const title = t(`treatments.${treatment}.title`)
  const assignment = settings.routing?.assignments[treatment]
  const connections = Object.values(settings.routing?.connections ?? {})
  // Looked up on each render, so a connection that has vanished or can no longer carry the
  // treatment stops counting as chosen.
  const access = connections.find((one) => one.id === chosen && routeFor(one, treatment))
  // The chosen connection may have gone since.
  const choice = chosen === null ? null : access?.id

  // Chosen goes back to undefined, not null: null would reopen the editor with "no model" already
  // chosen.
  function close(): void {
    setEditing(false)
    setChosen(undefined)
    setError(null)
  }

  // Sends the choice with the revision on display, or 0 when there is no assignment yet. On a
  // refusal the editor stays open and keeps the choice, so a second press repeats it with the
  // revision just read.
  async function apply(): Promise<void> {
    // Undefined means nothing valid is chosen; null passes, as it switches the treatment off.
    if (choice === undefined) return
    setBusy(true)
    setError(null)
    try {
      const answer = await api.assignTreatment(treatment, choice, assignment?.revision ?? 0)
      // After a refusal too: the next try must carry the revision that holds now.
      await setSettings({})
      // The dash stands in for an empty error, which would count as no error and hide the alert.
      // Returning here still runs the finally block, so the button is released.
      if (!answer.ok) return setError(answer.error || '—')
      close()
      toast(title, t('treatments.othersUnchanged'), 'ok')
    } finally {
      setBusy(false)
    }
  }

  if (!editing) {
    return (
      <Button ref={change} onClick={() => setEditing(true)}>
        {t('treatments.change')}
      </Button>
    )
  }
  // The label for the connection that now carries the treatment, which may be merely proposed and
  // not yet active.
  const current = assignment?.state === 'active' ? t('treatments.current') : t('treatments.state.proposed')
  // Connections without a route for this treatment stay in the list, disabled and with the reason,
  // instead of disappearing.
  const options = connections.map((one): Option<string | null> => {
    const route = routeFor(one, treatment)
    return {
      value: one.id,
      name: accessName(t, one.label),
      remark: one.id === carrierOf(settings, treatment)?.connection.id && current,
      detail: route
        ? [route.requestedModel, one.endpoint].filter(Boolean).join(' · ')
        : t('treatments.unavailableReason'),
      disabled: !route,
    }
  })
  options.push({ value: null, name: t('treatments.chooseNone') })
  return (
    <div ref={editor} className="panel treatment-editor">
      <h3 className="panel-title">{t('treatments.chooseTitle')}</h3>
      <Options
        label={t('treatments.chooseTitle')}
        options={options.map((option) => ({ ...option, side: option.value === choice && t('treatments.chosen') }))}
        value={choice}
        onChoose={setChosen}
      />
      {choice === null && <p>{typeset(t('treatments.consequenceOff', { treatment: title }))}</p>}
      {access && <Consequence access={access} treatment={treatment} />}
      <p className="second-line">{t('treatments.othersUnchanged')}</p>
      <div className="treatment-buttons">
        <Button kind="main" disabled={busy || choice === undefined} onClick={() => void apply()}>
          {t('treatments.apply')}
        </Button>
        <Button kind="plain" onClick={close}>
          {t('treatments.cancel')}
        </Button>
        <Button kind="link" onClick={() => openConnect('register', treatment)}>
          {t('treatments.chooseAdd')}
        </Button>
      </div>
      {error && (
        <p role="alert">
          <strong>{typeset(t('treatments.failed', { error: reasonWithCode(error) }))}</strong>
          <br />
          {OUTDATED.includes(error) && typeset(t('treatments.shownAnew'))}
        </p>
      )}
    </div>
  )
}

/** The long list of what is sent stands back, so that the sentence around it can be read at a glance. */
function Consequence({ access, treatment }: { access: Connection; treatment: Treatment }) {
  const t = useText()
  // Fits the text into the middle of a sentence: "Audio files." becomes "audio files". The same
  // altered text is put into the sentence and used to split it, so both must stay identical.
  const sent = t(`treatments.${treatment}.sent`)
    .replace(/^./, (first) => first.toLowerCase())
    .replace(/\.$/, '')
  // Splitting at the inserted text leaves what stands before and after it. This relies on the
  // translated sentence containing it exactly once, as a third part would be dropped.
  const [before = '', after = ''] = t('treatments.consequenceTo', {
    treatment: t(`treatments.${treatment}.title`),
    access: accessName(t, access.label),
    what: t('treatments.consequenceWhat', { sent }),
    where: placeOfAccess(t, access, treatment),
  }).split(sent)
  return (
    <p>
      {typeset(before)}
      <span className="second-line">{typeset(sent)}</span>
      {typeset(after)}
    </p>
  )
}

/**
 * Turns the kind of a place into the last part of a text key, so declared-eu reads
 * treatments.toward.declaredEu. A new kind needs an entry here and a text in the translations.
 */
const TOWARD = { 'this-device': 'device', 'declared-eu': 'declaredEu', 'not-established': 'unknown' } as const

function placeOfAccess(t: Translate, access: Connection, treatment: Treatment): string {
  const route = routeFor(access, treatment)
  // Without a route there is no evidence to judge a place by, so it counts as not established.
  const place = route ? placeOf(route.evidence, access, route.requestedModel) : ({ kind: 'not-established' } as const)
  return t(`treatments.toward.${TOWARD[place.kind]}`, { place: placeLabel(t, place) })
}
