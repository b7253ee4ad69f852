import { useId } from 'react'
import { typeset } from './typeset.tsx'
import './Switch.css'

interface SwitchProps {
  title: string
  detail?: string
  on: boolean
  disabled?: boolean
  onSwitch: (on: boolean) => void
}

/** A choice that is on or off, with what it means. The whole row turns it over. */
export function Switch({ title, detail, on, disabled, onSwitch }: SwitchProps) {
  const name = useId()
  return (
    <label className="switch-row">
      <button
        type="button"
        className="switch"
        role="switch"
        aria-checked={on}
        aria-labelledby={name}
        // A button that is really disabled loses the keyboard.
        aria-disabled={disabled}
        onClick={() => !disabled && onSwitch(!on)}
      />
      <span>
        <span className="switch-name" id={name}>
          {title}
        </span>
        {detail && <span className="switch-detail">{typeset(detail)}</span>}
      </span>
    </label>
  )
}
