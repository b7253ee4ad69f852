/*
 * Records what the user declares about a spending limit: an amount, a currency and whom the limit
 * covers. Edits live in a local draft and reach the parent only through the save button. The
 * sentence underneath is built from the parent's saved value, so it keeps telling the last saved
 * state while the draft changes.
 */
import { useState } from 'react'
import { Button } from '../look/Button.tsx'
import { OneOf } from '../look/Choice.tsx'
import { Cells, Field } from '../look/Field.tsx'
import { typeset } from '../look/typeset.tsx'
import { useFocusAfter } from '../look/useFocusAfter.ts'
import { useText } from '../store/interfaceLanguage.ts'
import { type DeclaredCap, LONGEST } from './guideProgress.ts'
import './MonthlyLimit.css'

interface MonthlyLimitProps {
  brand: string
  /**
   * Null means that nothing is declared; the clear button sends null back.
   */
  cap: DeclaredCap | null
  onCap: (cap: DeclaredCap | null) => void
}

/**
 * The order here is the order of the choices on screen, and each value is also the end of a text
 * key.
 */
const SCOPES = ['dedicated', 'shared', 'unknown'] as const

/** The limit that the user says they have set at the provider. */
export function DeclaredCapForm({ brand, cap, onCap }: MonthlyLimitProps) {
  const t = useText()
  // The saved cap is read at the first render only. Clearing it later leaves the typed values in
  // the fields, ready to be saved again.
  const [draft, setDraft] = useState<DeclaredCap>(cap ?? { amount: '', currency: 'EUR', scope: 'dedicated' })
  // The clear button disappears together with the cap, so the save button is given as the place
  // for the focus when the cap changes.
  const save = useFocusAfter<HTMLButtonElement>(cap)
  // The amount stays free text, cut to the length in LONGEST and not parsed. Choosing "unknown"
  // disables both fields but keeps their values in the draft, so they return with another scope.
  const field = (name: 'amount' | 'currency') => (
    <Field
      label={t(`connect.cap.${name}`)}
      inputMode={name === 'amount' ? 'decimal' : undefined}
      disabled={draft.scope === 'unknown'}
      value={draft[name]}
      onChange={(event) => setDraft({ ...draft, [name]: event.target.value.slice(0, LONGEST[name]) })}
    />
  )
  // A cap saved with an empty amount in EUR is told with "—" as its amount.
  const saved = ({ amount, currency, scope }: DeclaredCap): string =>
    scope === 'unknown'
      ? t('connect.cap.savedUnknown')
      : t('connect.cap.saved', { amount: amount || '—', currency, scope: t(`connect.cap.${scope}`) })
  return (
    <div className="panel guide-cap">
      <h3 className="panel-title">{typeset(t('connect.cap.title', { brand }))}</h3>
      <Cells>
        {field('amount')}
        {field('currency')}
      </Cells>
      <div>
        <p className="smallest">{t('connect.cap.scope')}</p>
        <OneOf
          label={t('connect.cap.scope')}
          options={SCOPES.map((value) => ({ value, text: t(`connect.cap.${value}`) }))}
          value={draft.scope}
          onChoose={(scope) => setDraft({ ...draft, scope })}
        />
      </div>
      <Button ref={save} onClick={() => onCap(draft)}>
        {t('connect.cap.save')}
      </Button>
      {cap && (
        <p>
          <span role="status">{typeset(saved(cap))}</span>{' '}
          <Button kind="plain" small onClick={() => onCap(null)}>
            {t('connect.cap.clear')}
          </Button>
        </p>
      )}
      <p className="second-line">{t('connect.cap.hint')}</p>
    </div>
  )
}
