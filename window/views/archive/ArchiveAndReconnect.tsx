/*
 * Offers the moves that fit a site's state: an archived one can be brought back, another can be
 * archived after a question or reconnected to its folder. Each move goes through `run`, and one
 * busy flag covers both buttons of a site that is not archived.
 */
import { useState } from 'react'
import type { CatalogEntry } from '../../../bridge/bridgeRecords.ts'
import { Button } from '../../look/Button.tsx'
import { handOnFocus } from '../../look/handOnFocus.ts'
import { useText } from '../../store/interfaceLanguage.ts'
import { changeSiteLifecycle } from '../../store/opening/openArchiveOrDeleteSite.ts'
import { toast } from '../../store/showNotices.ts'
import { ConfirmButton } from '../shared/ConfirmButton.tsx'

/**
 * Derived from the store's function, so the moves offered here cannot drift from those it accepts.
 */
type Move = Parameters<typeof changeSiteLifecycle>[1]

/** Archives a site, brings it back, or finds its folder again. */
export function SiteLifecycle({ site }: { site: CatalogEntry }) {
  const t = useText()
  const [confirming, setConfirming] = useState(false)
  const [busy, setBusy] = useState(false)
  // Stands after the hooks, which React needs in the same order at each render.
  if (site.demo || site.tutorial) return null

  async function run(move: Move): Promise<void> {
    setBusy(true)
    try {
      await changeSiteLifecycle(site.id, move)
    } catch {
      toast(t('lifecycle.failed'), t('lifecycle.errors.busy'))
    }
    // Reached after success and failure alike, so a failed move also frees the buttons and closes
    // the question.
    setBusy(false)
    setConfirming(false)
  }

  if (site.archivedAt) {
    return (
      <Button ref={handOnFocus} small about={site.name} busy={busy} onClick={() => void run('activate')}>
        {t('lifecycle.activate')}
      </Button>
    )
  }
  return (
    <>
      <ConfirmButton
        action={t('lifecycle.archive')}
        about={site.name}
        question={t('lifecycle.archiveConfirm')}
        yes={t('lifecycle.confirmArchive')}
        asking={confirming}
        onAsking={setConfirming}
        busy={busy}
        onYes={() => void run('archive')}
      />
      <Button small about={site.name} busy={busy} onClick={() => void run('reconnect')}>
        {t('lifecycle.reconnect')}
      </Button>
    </>
  )
}
