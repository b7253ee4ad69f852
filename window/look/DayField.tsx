import { Calendar } from 'lucide-react'
import { useRef, useState } from 'react'
import { formatDateShort, workbookDate } from '../../core/dates.ts'
import type { IsoDay } from '../../core/records.ts'
import { useText } from '../store/language.ts'
import { FieldFrame, type FieldLabels } from './Field.tsx'
import { Icon } from './Icon.tsx'

interface DayFieldProps extends FieldLabels {
  value: IsoDay | ''
  /** Called with every whole day, and with '' when the field is emptied. */
  onDay: (day: IsoDay | '') => void
  disabled?: boolean
}

/** A day written as 17/07/2026 in both languages. The browser's own field would follow the browser's language. */
export function DayField({ value, onDay, disabled, ...labels }: DayFieldProps) {
  const t = useText()
  const [typed, setTyped] = useState<string>()
  const picker = useRef<HTMLInputElement>(null)

  function type(text: string): void {
    setTyped(text)
    const day = /\d{4}\s*$/.test(text) ? workbookDate(text, 'day-first') : ''
    if (day || text.trim() === '') onDay(day)
  }

  return (
    <FieldFrame {...labels}>
      <span className="day-field">
        <input
          className="field-control"
          autoComplete="off"
          inputMode="numeric"
          disabled={disabled}
          placeholder={t('common.dayPlaceholder')}
          value={typed ?? (value && formatDateShort(value, 'fr'))}
          onChange={(event) => type(event.target.value)}
          onBlur={() => setTyped(undefined)}
        />
        <button
          type="button"
          tabIndex={-1}
          disabled={disabled}
          aria-label={t('common.pickDay')}
          onClick={() => picker.current?.showPicker()}
        >
          <Icon of={Calendar} />
        </button>
        <input
          ref={picker}
          type="date"
          tabIndex={-1}
          aria-hidden
          value={value}
          onChange={(event) => onDay(event.target.value)}
        />
      </span>
    </FieldFrame>
  )
}
