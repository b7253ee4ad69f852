/*
 * Collects a description, an owner, a trade and a deadline in one state object and has the store
 * make an action of them. On success the form is emptied for the next one; on refusal what was
 * typed stays. The caller owns the ref `first` and so can lead the keyboard to the description
 * too.
 */
import { type RefObject, useState } from 'react'
import { Button } from '../../look/Button.tsx'
import { DayField } from '../../look/DayField.tsx'
import { Cells, Field } from '../../look/Field.tsx'
import { useText } from '../../store/interfaceLanguage.ts'
import { addAction } from '../../store/register/changeActions.ts'
import { toast } from '../../store/showNotices.ts'
import { isReadOnly } from './refuseChange.ts'
import { TradeField } from './TradeField.tsx'
import './NewAction.css'

/**
 * Serves as the first state, as the reset after each success and as the type of a patch.
 */
const BLANK = { description: '', owner: '', tradeCode: 'TCE', deadline: '' }

/** Opens an action that was decided outside a meeting. */
export function NewAction({ first }: { first: RefObject<HTMLInputElement | null> }) {
  const t = useText()
  const [values, setValues] = useState(BLANK)
  // Builds on the values of the current render, so fields that change together belong in one
  // patch: of two calls in a row the second would undo the first.
  const change = (patch: Partial<typeof BLANK>) => setValues({ ...values, ...patch })

  function open(): void {
    if (isReadOnly()) return
    const action = addAction(values)
    if (!action) return toast(t('register.new.failedTitle'), t('register.new.failedDetail'))
    // The ref exists only once the store has made the action, so the notice reads from the result.
    toast(t('register.new.opened', { ref: action.ref }), `${action.description} — ${action.owner}`, 'ok')
    setValues(BLANK)
    first.current?.focus()
  }

  return (
    <form
      className="new-action"
      aria-label={t('register.new.label')}
      onSubmit={(event) => {
        // Otherwise the browser would submit the form itself and load the page anew.
        event.preventDefault()
        open()
      }}
    >
      <Cells>
        <Field
          ref={first}
          label={t('register.new.label')}
          placeholder={t('register.new.placeholder')}
          required
          value={values.description}
          onChange={(event) => change({ description: event.target.value })}
        />
        <Field
          label={t('register.field.owner')}
          placeholder={t('register.new.ownerPlaceholder')}
          value={values.owner}
          onChange={(event) => change({ owner: event.target.value })}
        />
        <TradeField value={values.tradeCode} onTrade={(tradeCode) => change({ tradeCode })} />
        <DayField
          label={t('register.field.deadline')}
          required
          value={values.deadline}
          onDay={(deadline) => change({ deadline })}
        />
        <Button type="submit">{t('register.new.submit')}</Button>
      </Cells>
    </form>
  )
}
