/*
 * Edits the names that go on documents, and in the demonstration lists the firm's members below.
 * FirmSection prepares the stored names for the fields; FirmForm holds a draft of them and writes
 * it back through setSettings on submit. The draft starts from the stored names and is replaced
 * whenever those change, so the store has the last word.
 */
import { type FormEvent, useState } from 'react'
import { Button } from '../look/Button.tsx'
import { Field } from '../look/Field.tsx'
import { typeset } from '../look/typeset.tsx'
import { documentLanguage, useText } from '../store/interfaceLanguage.ts'
import {
  coordinatorTitle,
  DEFAULT_COORDINATOR_NAME,
  DEFAULT_FIRM_NAME,
  definedName,
} from '../store/firmAndCoordinator.ts'
import { setSettings } from '../store/settings/saveSettings.ts'
import { useDesk } from '../store/state.ts'
import { toast } from '../store/showNotices.ts'
import { Section } from './Section.tsx'
import './Firm.css'

/** The names that the user's documents bear. */
export function FirmSection() {
  const t = useText()
  const settings = useDesk((state) => state.settings)
  const demo = useDesk((state) => state.mode === 'demo')
  // A new object at each render, which is why FirmForm compares the names one by one and not the
  // objects.
  const stored = {
    firmName: definedName(settings.firmName, DEFAULT_FIRM_NAME),
    coordinatorName: definedName(settings.coordinatorName, DEFAULT_COORDINATOR_NAME),
    coordinatorTitle: settings.coordinatorTitle.trim(),
  }
  return (
    <Section id="settings-firm" title={t('settings.firm.title')}>
      <FirmForm
        stored={stored}
        usualTitle={coordinatorTitle({ coordinatorTitle: '' }, documentLanguage(settings))}
        hint={t(demo ? 'settings.firm.hintDemo' : 'settings.firm.hint')}
      />
      {demo && <Members />}
    </Section>
  )
}

/**
 * The keys are those of the settings, so that save can pass the names to setSettings as they are.
 */
type Names = Record<'firmName' | 'coordinatorName' | 'coordinatorTitle', string>

interface FirmFormProps {
  stored: Names
  /**
   * Shown as the placeholder while the title field is empty; it is not saved.
   */
  usualTitle: string
  hint: string
}

function FirmForm({ stored, usualTitle, hint }: FirmFormProps) {
  const t = useText()
  const [names, setNames] = useState(stored)
  // The stored names that the draft was last started from. Comparing them with the present ones
  // tells a change in the store from the user's typing.
  const [taken, setTaken] = useState(stored)
  const [saving, setSaving] = useState(false)
  const keys = Object.keys(stored) as (keyof Names)[]
  // Setting state while rendering makes React render again at once, before the old names are
  // painted. If the stored firm name goes from A to B, taken still holds A, so both states take
  // the new names; on the next pass taken equals stored and the branch is skipped. A change to one
  // stored name replaces the whole draft, unsaved typing included.
  if (keys.some((key) => taken[key] !== stored[key])) {
    setTaken(stored)
    setNames(stored)
  }
  // Compared before trimming, so a space added at the end already counts as a change.
  const changed = keys.some((key) => names[key] !== stored[key])
  const bind = (key: keyof Names) => ({
    value: names[key],
    onChange: (event: { target: { value: string } }) => setNames({ ...names, [key]: event.target.value }),
  })

  async function save(event: FormEvent): Promise<void> {
    event.preventDefault()
    if (!changed || saving) return
    // A field with nothing but spaces is saved as empty.
    const trimmed = Object.fromEntries(keys.map((key) => [key, names[key].trim()])) as Names
    setSaving(true)
    try {
      await setSettings(trimmed)
      // Empty names are left out: Atelier, nothing and Architecte give "Atelier · Architecte".
      // With all three empty the notice has no detail.
      toast(t('settings.toast.firmSaved'), Object.values(trimmed).filter(Boolean).join(' · ') || undefined, 'ok')
    } finally {
      // Also reached when setSettings rejects; the button would otherwise stay disabled.
      setSaving(false)
    }
  }

  return (
    <form className="firm" onSubmit={(event) => void save(event)}>
      <Field label={t('settings.firm.name')} placeholder={t('settings.firm.namePlaceholder')} {...bind('firmName')} />
      <Field
        label={t('settings.firm.yourName')}
        placeholder={t('settings.firm.yourNamePlaceholder')}
        {...bind('coordinatorName')}
      />
      <Field
        label={t('settings.firm.yourTitle')}
        placeholder={usualTitle}
        hint={t('settings.firm.yourTitleHint')}
        {...bind('coordinatorTitle')}
      />
      <p className="firm-save">
        <Button type="submit" kind="main" disabled={!changed || saving}>
          {t('common.save')}
        </Button>
        <span className="second-line">{typeset(hint)}</span>
      </p>
    </form>
  )
}

/** The demonstration's made-up firm. */
function Members() {
  // Read from the firm in the store, not from the settings that the form above edits.
  const members = useDesk((state) => state.firm.members)
  return (
    <ul className="ruled firm-members">
      {members.map(({ id, initials, name, role }) => (
        <li key={id}>
          <span className="firm-badge" aria-hidden>
            {initials}
          </span>
          <span>{name}</span>
          <span className="second-line">{role}</span>
        </li>
      ))}
    </ul>
  )
}
