import { useEffect, useState } from 'react'
import type { Bridge } from '../../../bridge/operations.ts'
import type { UpdateState } from '../../../bridge/bridgeRecords.ts'
import { t } from '../interfaceLanguage.ts'
import { deskBusy } from '../reports/keepFromQuitting.ts'
import { persistNow } from '../autosave.ts'
import { toast } from '../showNotices.ts'

/** What the main part knows of new versions, and the way to have it look for one. */
export function useUpdate(api: Bridge): [update: UpdateState | null, check: () => Promise<void>] {
  const [update, setUpdate] = useState<UpdateState | null>(null)
  useEffect(() => {
    void api.updateState().then(setUpdate)
    return api.onUpdate(setUpdate)
  }, [api])
  return [update, () => api.checkForUpdate().then(setUpdate)]
}

/** Saves, then restarts as the version that was downloaded; not in the middle of a meeting. */
export async function restartToInstall(api: Bridge): Promise<void> {
  const busy = deskBusy()
  if (busy) return toast(t('shell.toast.restartLater'), t(`shell.toast.restartLater_${busy}`))
  try {
    await persistNow()
    await api.installUpdate()
  } catch {
    toast(t('store.saveFailed.title'), t('store.saveFailed.detail'))
  }
}
