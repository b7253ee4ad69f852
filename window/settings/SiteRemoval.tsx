/*
 * Asks before removing a site and tells in a notice how it went. ConfirmButton draws the question,
 * while the state of the question and of the work is held here, so that remove can close it when
 * the work is over.
 */
import { useState } from 'react'
import type { CatalogEntry } from '../../bridge/bridgeRecords.ts'
import { codeIn } from '../../core/failureCodes.ts'
import { failureText } from '../store/bridge.ts'
import { useText } from '../store/interfaceLanguage.ts'
import { deleteSite } from '../store/opening/openArchiveOrDeleteSite.ts'
import { toast } from '../store/showNotices.ts'
import { ConfirmButton } from '../views/shared/ConfirmButton.tsx'

/** Takes a site off the desk. Its folder stays. */
export function SiteRemoval({ site }: { site: CatalogEntry }) {
  const t = useText()
  const [confirming, setConfirming] = useState(false)
  const [busy, setBusy] = useState(false)

  async function remove(): Promise<void> {
    setBusy(true)
    try {
      await deleteSite(site.id)
      toast(t('settings.toast.siteRemoved'), t('settings.toast.siteRemovedDetail', { name: site.name }))
    } catch (error) {
      // A site whose state belongs to an unsupported version gets its own explanation; other
      // failures share the general one.
      const ofAnotherVersion = codeIn(failureText(error)) === 'state_version_unsupported'
      toast(
        t('settings.toast.removeFailed'),
        ofAnotherVersion ? t('lifecycle.errors.unsupported') : t('settings.toast.removeFailedDetail'),
      )
    }
    // Reached after a failure too, since the catch does not throw again: the question closes and
    // the user can start over.
    setBusy(false)
    setConfirming(false)
  }

  return (
    <ConfirmButton
      action={t('settings.sites.remove')}
      about={site.name}
      title={t('settings.sites.removeTitle')}
      question={t('settings.sites.removeConfirm')}
      yes={t('settings.sites.confirmRemove')}
      asking={confirming}
      onAsking={setConfirming}
      busy={busy}
      onYes={() => void remove()}
    />
  )
}
