import { Calendar } from 'lucide-react'
import { useRef, useState } from 'react'
import { formatDateShort, isValidIsoDate } from '../../core/dates.ts'
import { workbookDate } from '../../core/workbook/reading/workbookDates.ts'
import type { IsoDay } from '../../core/siteRecords.ts'
import { useText } from '../store/interfaceLanguage.ts'
import { FieldFrame, type FieldLabels } from './Field.tsx'
import { Icon } from './Icon.tsx'

interface DayFieldProps extends FieldLabels {
  value: IsoDay | ''
  /** Called with every whole day, and with '' when the field is emptied. */
  onDay: (day: IsoDay | '') => void
  required?: boolean
  disabled?: boolean
  /** Outside a form nothing holds back a text that is no day: the field then counts as emptied. */
  alone?: boolean
  'aria-label'?: string
}

/**
 * A day written as 17/07/2026 in both languages. The browser's own field would follow the browser's language. What is no
 * day stays as it was typed, and the form is not sent before it is mended.
 */
export function DayField({ value, onDay, required, disabled, alone, 'aria-label': name, ...labels }: DayFieldProps) {
  const t = useText()
  const [typed, setTyped] = useState<string>()
  const picker = useRef<HTMLInputElement>(null)
  const wrong = typed !== undefined && typed.trim() !== '' && !dayOf(typed)
  const needed = required && (typed ?? value).trim() === ''

  function type(text: string): void {
    setTyped(text)
    const day = /\d{4}\s*$/.test(text) ? dayOf(text) : ''
    if (day || text.trim() === '') onDay(day)
  }

  /** The user is done typing: 21/07/26 is a day too. */
  function settle(): void {
    if (wrong && alone) onDay('')
    if (typed === undefined || wrong) return
    onDay(dayOf(typed))
    setTyped(undefined)
  }

  function openCalendar(): void {
    picker.current?.showPicker()
  }

  function pick(day: string): void {
    setTyped(undefined)
    onDay(isValidIsoDate(day) ?? '')
  }

  return (
    <FieldFrame {...labels}>
      <span className="day-field">
        <input
          ref={(field) => field?.setCustomValidity(wrong ? t('common.notADay') : needed ? t('common.needed') : '')}
          className="field-control"
          autoComplete="off"
          aria-label={name}
          aria-invalid={labels.missing}
          inputMode="numeric"
          required={required}
          disabled={disabled}
          placeholder={t('common.dayPlaceholder')}
          value={typed ?? (value && formatDateShort(value, 'fr'))}
          onChange={(event) => type(event.target.value)}
          onBlur={settle}
          onKeyDown={(event) => event.key === 'Enter' && settle()}
        />
        <button
          type="button"
          tabIndex={-1}
          disabled={disabled}
          aria-label={t('common.pickDay')}
          onClick={openCalendar}
          // The browser closes its calendar at the second press.
          onDoubleClick={openCalendar}
        >
          <Icon of={Calendar} />
        </button>
        <input
          ref={picker}
          type="date"
          tabIndex={-1}
          aria-hidden
          value={value}
          onChange={(event) => pick(event.target.value)}
        />
      </span>
    </FieldFrame>
  )
}

function dayOf(text: string): IsoDay | '' {
  return workbookDate(text, 'day-first')
}
