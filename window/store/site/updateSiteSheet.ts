import type { SiteRecord } from '../../../core/siteRecords.ts'
import { siteCode } from '../../../core/siteCode.ts'
import { bridge } from '../bridge.ts'
import { journal } from '../writeJournal.ts'
import { t } from '../interfaceLanguage.ts'
import { edit, getState } from '../state.ts'

type SheetPatch = Partial<
  Pick<
    SiteRecord,
    'code' | 'name' | 'commune' | 'client' | 'designer' | 'meetingCadence' | 'clientEmail' | 'designerEmail'
  >
>

/** Saves the sheet of a real site, and answers it as it then stands. */
export function updateSite(patch: SheetPatch): SiteRecord {
  const before = getState().site
  if (getState().mode !== 'real') return before
  const site = edit((state) => {
    const site = patched(before, patch, state.reports.length > 0)
    const { id, code, name } = site
    state.site = site
    state.sites = state.sites.map((one) => (one.id === id ? site : one))
    if (isRenamed(before, site)) {
      state.catalog = state.catalog.map((entry) => (entry.id === id ? { ...entry, code, name } : entry))
    }
    const detail = [name, site.client && `MOA ${site.client}`, site.designer && `MOE ${site.designer}`]
    journal(state, {
      kind: 'validation',
      title: t('store.journal.sheetUpdated'),
      detail: detail.filter(Boolean).join(' · '),
    })
    return site
  })
  if (!site) return before
  if (isRenamed(before, site)) void bridge().renameSite(site.id, { code: site.code, name: site.name })
  return site
}

function isRenamed(before: SiteRecord, { code, name }: SiteRecord): boolean {
  return before.code !== code || before.name !== name
}

/** An emptied name or code stays as it was; the code is fixed once it stands in a report's reference. */
function patched(site: SiteRecord, patch: SheetPatch, hasReport: boolean): SiteRecord {
  const { clientEmail = site.clientEmail, designerEmail = site.designerEmail } = patch
  const { clientEmail: _, designerEmail: __, ...kept } = site
  const given = (key: 'commune' | 'client' | 'designer' | 'meetingCadence') => patch[key]?.trim() ?? site[key]
  return {
    ...kept,
    code: (!hasReport && siteCode(patch.code)) || site.code,
    name: patch.name?.trim() || site.name,
    commune: given('commune'),
    client: given('client'),
    designer: given('designer'),
    meetingCadence: given('meetingCadence'),
    ...(clientEmail?.trim() && { clientEmail: clientEmail.trim() }),
    ...(designerEmail?.trim() && { designerEmail: designerEmail.trim() }),
  }
}
