/*
 * Draws a row of choices in two ways: as pressed or unpressed buttons inside one labelled group,
 * or as radio inputs of which one holds. Neither keeps state: the caller passes what is chosen and
 * sets it anew when told of a click.
 */
import { type ComponentProps, type ReactNode, useId } from 'react'
import { classes } from './classes.ts'
import { ONE_STOP } from './listArrowKeys.ts'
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
    <div
      role="group"
      aria-label={label}
      className={classes('choices', underlined && 'underlined', className)}
      {...ONE_STOP}
    >
      {children}
    </div>
  )
}

interface ChoiceProps extends Omit<ComponentProps<'button'>, 'children'> {
  text: string
  chosen?: boolean
}

/**
 * `rest` comes last, so a `className` given here replaces "choice" instead of joining it.
 */
export function Choice({ text, chosen = false, ...rest }: ChoiceProps) {
  return (
    <button type="button" className="choice" aria-pressed={chosen} data-text={text} {...rest}>
      {text}
    </button>
  )
}

interface OneOfProps<Value> {
  label: string
  options: readonly { value: Value; text: string }[]
  value: Value
  /** Also called for the one that holds already. */
  onChoose: (value: Value) => void
}

/** Choices of which exactly one holds; the arrow keys lead from one to the next. */
export function OneOf<Value extends string | null>({ label, options, value, onChoose }: OneOfProps<Value>) {
  // A name of its own for each group, so two groups on a page do not uncheck each other.
  const name = useId()
  // The radios listen to clicks, since React sends no change for a radio already checked; the
  // empty `onChange` keeps React from warning about a fixed `checked`.
  return (
    <div role="radiogroup" aria-label={label} className="choices">
      {options.map((option) => (
        <label key={option.value} className="choice" data-text={option.text}>
          <input
            type="radio"
            name={name}
            checked={option.value === value}
            onChange={() => {}}
            onClick={() => onChoose(option.value)}
          />
          {option.text}
        </label>
      ))}
    </div>
  )
}
