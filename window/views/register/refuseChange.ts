import { t } from '../../store/interfaceLanguage.ts'
import { getState } from '../../store/state.ts'
import { toast } from '../../store/showNotices.ts'

// A change that the register cannot take is refused with its reason, before anything of it is written.

/** Tells the user why nothing can change on a site that is read-only. */
export function isReadOnly(): boolean {
  const { frozen } = getState()
  if (frozen) toast(t('store.frozen.title'), t(`store.frozen.${frozen}`))
  return frozen !== null
}

/** Tells the user that an action was closed or removed since its row was opened. */
export function isNoLongerOpen(ref: string): boolean {
  const open = getState().actions.some((action) => action.ref === ref && action.status === 'open')
  if (!open) toast(t('register.refused.title'), t('register.refused.notOpen', { ref }))
  return !open
}
