/*
 * Shows the store's notices in a polite live region, which stays mounted even when empty so that
 * screen readers announce later additions. Kinds without an entry in `TOAST_TAG` get no tag.
 */
import { Notice } from '../../look/Notice.tsx'
import { type Toast, useDemo } from '../../store/state.ts'
import './Toasts.css'

const TOAST_TAG: Partial<Record<Toast['kind'], string>> = { field: 'PH', email: 'EM', ok: 'OK' }

export function Toasts() {
  const toasts = useDemo((state) => state.toasts)
  return (
    <div className="toasts" role="status" aria-live="polite">
      {toasts.map(({ id, kind, title, detail }) => (
        <Notice key={id} tag={TOAST_TAG[kind]} ok={kind === 'ok'} title={title} detail={detail} />
      ))}
    </div>
  )
}
