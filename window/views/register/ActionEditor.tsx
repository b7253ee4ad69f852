import { Check } from 'lucide-react'
import type { KeyboardEvent } from 'react'
import type { ActionView } from '../../../core/siteRecords.ts'
import { Button } from '../../look/Button.tsx'
import { DayField } from '../../look/DayField.tsx'
import { Cells, Field, TextArea } from '../../look/Field.tsx'
import { typeset } from '../../look/typeset.tsx'
import { useText } from '../../store/interfaceLanguage.ts'
import { closeManually, postponeManually, updateAction } from '../../store/register/changeActions.ts'
import { toast } from '../../store/showNotices.ts'
import { isNoLongerOpen, isReadOnly } from './refuseChange.ts'
import { TradeField } from './TradeField.tsx'
import './ActionEditor.css'

/** What was typed of an action. A field that nobody has touched follows it: its list may be saved meanwhile. */
export interface ActionEdit {
  ref: string
  description?: string
  owner?: string
  tradeCode?: string
  /** '' for an undated action. */
  deadline?: string
}

interface ActionEditorProps {
  action: ActionView
  edit: ActionEdit
  onChange: (edit: ActionEdit) => void
  onClose: () => void
}

/** Corrects, postpones or closes an open action by hand. Its texts stand under those that they correct. */
export function ActionEditor({ action, edit, onChange, onClose }: ActionEditorProps) {
  const t = useText()
  const { ref } = action
  const { description, owner, tradeCode, deadline } = { ...action, deadline: action.deadline ?? '', ...edit }
  const moved = deadline !== '' && deadline !== action.deadline
  const isCorrected = description !== action.description || owner !== action.owner || tradeCode !== action.tradeCode
  const correct = () => updateAction(ref, { description, owner, tradeCode, isUndated: deadline === '' })

  function save(): void {
    if (!isReadOnly() && !isNoLongerOpen(ref)) {
      // A new day by itself corrects nothing, and the journal tells it as a postponement.
      const corrected = isCorrected || !moved ? correct() : action
      const postponed = moved ? postponeManually(ref, deadline) : null
      if (corrected) toast(postponed ?? t('register.updated', { ref }), corrected.description, 'ok')
    }
    onClose()
  }

  function close(): void {
    if (!isReadOnly() && !isNoLongerOpen(ref)) {
      // What was typed before is meant too.
      if (isCorrected) correct()
      const closed = closeManually(ref)
      if (closed) toast(closed, description, 'ok')
    }
    onClose()
  }

  return (
    <form
      className="action-editor"
      aria-label={`${t('common.edit')} ${ref}`}
      onSubmit={(event) => {
        event.preventDefault()
        save()
      }}
      onKeyDown={(event) => event.key === 'Escape' && onClose()}
    >
      <Cells>
        <TextArea
          label={t('register.field.description')}
          required
          value={description}
          onChange={(event) => onChange({ ...edit, description: event.target.value.replaceAll('\n', ' ') })}
          onKeyDown={saveOnEnter}
        />
        <Field
          label={t('register.field.owner')}
          value={owner}
          onChange={(event) => onChange({ ...edit, owner: event.target.value })}
        />
        <TradeField value={tradeCode} onTrade={(code) => onChange({ ...edit, tradeCode: code })} />
        <DayField
          label={t(moved ? 'register.field.deadlinePostponed' : 'register.field.deadline')}
          value={deadline}
          onDay={(day) => onChange({ ...edit, deadline: day })}
        />
      </Cells>
      <div className="action-editor-foot">
        <Button kind="main" type="submit" icon={Check}>
          {t('common.save')}
        </Button>
        <Button onClick={close}>{t('register.closeAction')}</Button>
        <Button kind="plain" onClick={onClose}>
          {t('common.cancel')}
        </Button>
        <p className="smallest">{typeset(t('register.edit.hint'))}</p>
      </div>
    </form>
  )
}

/** It may take several lines on the screen, but holds no line breaks. */
function saveOnEnter(event: KeyboardEvent<HTMLTextAreaElement>): void {
  if (event.key !== 'Enter') return
  event.preventDefault()
  event.currentTarget.form?.requestSubmit()
}
