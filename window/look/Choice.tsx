import type { ComponentProps, ReactNode } from 'react'
import { classes } from './classes.ts'
import './Choice.css'

interface ChoicesProps {
  label: string
  /** Small and underlined: the filters above a list. */
  underlined?: boolean
  className?: string
  children: ReactNode
}

export function Choices({ label, underlined, className, children }: ChoicesProps) {
  return (
    <div role="group" aria-label={label} className={classes('choices', underlined && 'underlined', className)}>
      {children}
    </div>
  )
}

interface ChoiceProps extends Omit<ComponentProps<'button'>, 'children'> {
  text: string
  chosen?: boolean
}

export function Choice({ text, chosen = false, ...rest }: ChoiceProps) {
  return (
    <button type="button" className="choice" aria-pressed={chosen} data-text={text} {...rest}>
      {text}
    </button>
  )
}
