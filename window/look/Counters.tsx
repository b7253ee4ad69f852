import { classes } from './classes.ts'
import './Counters.css'

export interface Counter {
  label: string
  value: number | string
  tone?: 'red' | 'amber' | 'muted'
  /** Said under the pointer. */
  title?: string
}

/** Figures drawn like the title block of a drawing. A coloured tone says nothing at 0 and falls away. */
export function Counters({ counters, className }: { counters: Counter[]; className?: string }) {
  return (
    <dl className={classes('counters', className)}>
      {counters.map(({ label, value, tone, title }) => (
        <div key={label} title={title} className={classes('counter', value !== 0 && tone)}>
          <dt>{label}</dt>
          <dd>{value}</dd>
        </div>
      ))}
    </dl>
  )
}
