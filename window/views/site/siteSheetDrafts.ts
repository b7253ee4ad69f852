import { useState } from 'react'
import type { SiteRecord } from '../../../core/siteRecords.ts'

// What the user has typed into a site's sheet and not saved yet, by site. The sheet comes and goes with what the centre shows.
const drafts = new Map<string, Partial<Fields>>()

type Fields = ReturnType<typeof fieldsOf>

/** Until the user changes it, a field says what the site's record says. */
export function useSheetDraft(site: SiteRecord): [Fields, (change: Partial<Fields>) => void] {
  const [changed, setChanged] = useState(() => drafts.get(site.id))
  const change = (part: Partial<Fields>): void => {
    const next = { ...changed, ...part }
    drafts.set(site.id, next)
    setChanged(next)
  }
  return [{ ...fieldsOf(site), ...changed }, change]
}

function fieldsOf(site: SiteRecord) {
  const { name, code, commune, meetingCadence, client, clientEmail = '', designer, designerEmail = '' } = site
  return { name, code, commune, meetingCadence, client, clientEmail, designer, designerEmail }
}

/** It was saved or given up, or the site begins anew. */
export function forgetSheetDraft(siteId: string): void {
  drafts.delete(siteId)
}
