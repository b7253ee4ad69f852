import { ArrowUpRight } from 'lucide-react'
import type { ComponentProps } from 'react'
import { classes } from './classes.ts'
import { Icon } from './Icon.tsx'
import './Button.css'

interface OutsideProps extends ComponentProps<'a'> {
  href: string
  kind?: 'main' | 'ordinary' | 'link'
}

/** Leads out of the application, to a page in the user's own browser. */
export function Outside({ kind = 'link', className, children, ...rest }: OutsideProps) {
  return (
    <a className={classes('button', kind, className)} target="_blank" rel="noreferrer" {...rest}>
      {children}
      <Icon of={ArrowUpRight} size={14} />
    </a>
  )
}
