/*
 * Draws one selectable source of a report as a labelled group: icon, title, detail, and whatever
 * buttons the caller passes as children. It holds no state, so the caller decides whether the row
 * is active and what its buttons do.
 */
import type { LucideIcon } from 'lucide-react'
import type { ReactNode } from 'react'
import { Button } from '../look/Button.tsx'
import { classes } from '../look/classes.ts'
import { Icon } from '../look/Icon.tsx'
import { typeset } from '../look/typeset.tsx'
import { useText } from '../store/interfaceLanguage.ts'
import './SourceRow.css'

/**
 * Something that is still missing for this source. It adds a link that calls open, but does not
 * disable the children: that is up to the caller.
 */
export interface Prerequisite {
  text: string
  open: () => void
}

interface SourceRowProps {
  active: boolean
  icon: LucideIcon
  title: string
  detail: string
  prerequisite?: Prerequisite
  children?: ReactNode
}

export function SourceRow({ active, icon, title, detail, prerequisite, children }: SourceRowProps) {
  const t = useText()
  return (
    <div className={classes('source-row', active && 'chosen')} role="group" aria-label={title} aria-current={active}>
      <Icon of={icon} size={20} />
      <div>
        <strong>{title}</strong>
        <p className="second-line">{typeset(detail)}</p>
        {prerequisite && (
          <Button kind="link" onClick={prerequisite.open}>
            {t('report.source.missing', { what: prerequisite.text })}
          </Button>
        )}
      </div>
      {children}
    </div>
  )
}
