import type { ComponentProps, InputEvent, InvalidEvent, ReactNode } from 'react'
import { useText } from '../store/interfaceLanguage.ts'
import { classes } from './classes.ts'
import './Field.css'

export interface FieldLabels {
  label?: ReactNode
  hint?: ReactNode
  /** Something is needed here that the user has not given yet, such as an address. */
  missing?: boolean
  className?: string
}

/** A label over its control. Inside `Cells` it is drawn as a cell of a title block. */
export function FieldFrame({ label, hint, missing, className, children }: FieldLabels & { children: ReactNode }) {
  return (
    <label className={classes('field', missing && 'missing', className)}>
      {label && <span className="field-label">{label}</span>}
      {children}
      {hint && <span className="field-hint">{hint}</span>}
    </label>
  )
}

/** Says what is wrong in the user's language; the browser would say it in its own. */
function useExplained() {
  const t = useText()
  return {
    onInvalid({ currentTarget: field }: InvalidEvent<HTMLInputElement | HTMLTextAreaElement>): void {
      const { valueMissing, typeMismatch } = field.validity
      if (valueMissing) field.setCustomValidity(t('common.needed'))
      else if (typeMismatch) field.setCustomValidity(t('common.notAnAddress'))
    },
    onInput: ({ currentTarget: field }: InputEvent<HTMLInputElement | HTMLTextAreaElement>) =>
      field.setCustomValidity(''),
  }
}

export function Field({ label, hint, missing, className, ...input }: FieldLabels & ComponentProps<'input'>) {
  const explained = useExplained()
  return (
    <FieldFrame {...{ label, hint, missing, className }}>
      <input className="field-control" type="text" autoComplete="off" spellCheck={false} {...explained} {...input} />
    </FieldFrame>
  )
}

export function TextArea({ label, hint, missing, className, ...area }: FieldLabels & ComponentProps<'textarea'>) {
  const explained = useExplained()
  return (
    <FieldFrame {...{ label, hint, missing, className }}>
      <textarea className="field-control" {...explained} {...area} />
    </FieldFrame>
  )
}

export function Select({ label, hint, missing, className, ...select }: FieldLabels & ComponentProps<'select'>) {
  return (
    <FieldFrame {...{ label, hint, missing, className }}>
      <select className="field-control" {...select} />
    </FieldFrame>
  )
}

/** Fields side by side as one line of a form. */
export function Cells({ className, children }: { className?: string; children: ReactNode }) {
  return <div className={classes('cells', className)}>{children}</div>
}
