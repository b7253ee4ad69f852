/*
 * Draws a labelled column of radio inputs, each with a name and optional remarks, and hands the
 * value of a newly picked one to the caller. The caller keeps the choice and passes it back as
 * `value`.
 */
import { useId } from 'react'
import { typeset } from './typeset.tsx'
import './Options.css'

export interface Option<Value> {
  /**
   * Serves as React's key too, so no two options of a list may share it.
   */
  value: Value
  name: string
  /** Beside the name. */
  remark?: string | false
  detail?: string
  /** At the right. */
  side?: string | false
  disabled?: boolean
}

interface OptionsProps<Value> {
  label: string
  options: Option<Value>[]
  /** Undefined while none is chosen. */
  value: Value | undefined
  onChoose: (value: Value) => void
}

/** Choices that each need a sentence, one under the other. */
export function Options<Value extends string | null>({ label, options, value, onChoose }: OptionsProps<Value>) {
  // Ties these radios together and apart from other groups. They listen to `onChange`, so pressing
  // the chosen one again calls nothing.
  const group = useId()
  return (
    <div role="radiogroup" aria-label={label} className="options">
      {options.map((option) => (
        <label key={option.value} className="option">
          <input
            type="radio"
            name={group}
            checked={option.value === value}
            disabled={option.disabled}
            onChange={() => onChoose(option.value)}
          />
          <span>
            <span className="option-name">{option.name}</span>
            {option.remark && <span className="second-line"> · {option.remark}</span>}
            {option.detail && <span className="option-detail second-line">{typeset(option.detail)}</span>}
          </span>
          <span className="second-line">{option.side}</span>
        </label>
      ))}
    </div>
  )
}
