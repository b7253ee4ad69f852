import { useMemo } from 'react'
import { classes } from '../../look/classes.ts'
import { Notice } from '../../look/Notice.tsx'
import { type Toast, useDesk } from '../../store/state.ts'
import './CornerNotices.css'

const TOAST_TAG: Partial<Record<Toast['kind'], string>> = { field: 'PH', email: 'EM', ok: 'OK' }

/** Of notices that say the same about several things, such as files that are too heavy. */
const MOST_LINES = 3

/** The notices, in the lower corner unless the user is at work there. What has the same title is said together. */
export function Toasts() {
  const toasts = useDesk((state) => state.toasts)
  const last = toasts.at(-1)?.id
  // One that goes away moves no others.
  const isAbove = useMemo(() => last !== undefined && isCornerInUse(), [last])
  const titles = [...new Set(toasts.map(({ title }) => title))]
  return (
    <div className={classes('toasts', isAbove && 'above')} role="status" aria-live="polite">
      {titles.map((title) => {
        const alike = toasts.filter((notice) => notice.title === title)
        const { kind } = alike.at(-1)!
        return <Notice key={title} tag={TOAST_TAG[kind]} ok={kind === 'ok'} title={title} lines={linesOf(alike)} />
      })}
    </div>
  )
}

function linesOf(notices: Toast[]): string[] {
  const lines = notices.flatMap(({ detail }) => detail ?? [])
  const more = lines.length - MOST_LINES
  return more > 0 ? [...lines.slice(-MOST_LINES), `+ ${more}`] : lines
}

/** What two notices cover of the column under them, with the row above. */
const CORNER = { width: 340, height: 240 }

/** Whoever has just filled in or clicked something there is likely to go on beside it. */
function isCornerInUse(): boolean {
  const hand = document.activeElement?.closest('button, input, select, textarea, a')
  if (!hand) return false
  const place = hand.closest('form, li') ?? hand
  return (
    hand.getBoundingClientRect().bottom > innerHeight - CORNER.height &&
    place.getBoundingClientRect().right > innerWidth - CORNER.width
  )
}
