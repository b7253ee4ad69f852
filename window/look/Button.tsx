import type { LucideIcon } from 'lucide-react'
import type { ComponentProps } from 'react'
import { classes } from './classes.ts'
import { Icon } from './Icon.tsx'
import './Button.css'

interface ButtonProps extends ComponentProps<'button'> {
  /** `main` stands once in a screen area, `plain` is the way out, `link` stands in a text. */
  kind?: 'main' | 'ordinary' | 'plain' | 'link'
  /** Inside rows. */
  small?: boolean
  icon?: LucideIcon
  /** What tells it from others of the same words, for those who hear the screen. */
  about?: string
  /** What it leads to is under way: it takes no click meanwhile, and keeps the keyboard. */
  busy?: boolean
}

export function Button({
  kind = 'ordinary',
  small,
  icon,
  about,
  busy,
  className,
  children,
  onClick,
  ...rest
}: ButtonProps) {
  return (
    <button
      type="button"
      className={classes('button', kind, small && 'small', className)}
      aria-disabled={busy || undefined}
      onClick={busy ? undefined : onClick}
      {...rest}
    >
      {icon && <Icon of={icon} />}
      {children}
      {about && <span className="unseen">{` — ${about}`}</span>}
    </button>
  )
}
