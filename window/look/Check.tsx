import { typeset } from './typeset.tsx'
import './Check.css'

interface CheckProps {
  text: string
  hint?: string
  on: boolean
  disabled?: boolean
  onCheck: (on: boolean) => void
}

/** A box to tick in a form. What takes effect at once is a `Switch`. */
export function Check({ text, hint, on, disabled, onCheck }: CheckProps) {
  return (
    <label className="check">
      <input type="checkbox" checked={on} disabled={disabled} onChange={(event) => onCheck(event.target.checked)} />
      <span>
        {typeset(text)}
        {hint && <span className="check-hint second-line">{typeset(hint)}</span>}
      </span>
    </label>
  )
}
