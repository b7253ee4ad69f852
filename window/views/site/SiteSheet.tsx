/*
 * Shows the open site's fields in a form whose text lives in a draft keyed by site, so leaving the
 * sheet without pressing a button keeps what was typed. Each field reads and writes the draft
 * through bind; saving sends all the values to the store, tells the result and ends like
 * cancelling, by forgetting the draft and calling onClose. Once the site has a report, its code
 * can no longer be edited here.
 */
import type { FormEvent } from 'react'
import { Button } from '../../look/Button.tsx'
import { Cells, Field } from '../../look/Field.tsx'
import { PageHead } from '../../look/Page.tsx'
import { useText } from '../../store/interfaceLanguage.ts'
import { tellFrozen } from '../../store/opening/loadSite.ts'
import { updateSite } from '../../store/site/updateSiteSheet.ts'
import { getState, useDesk } from '../../store/state.ts'
import { toast } from '../../store/showNotices.ts'
import { forgetSheetDraft, useSheetDraft } from './siteSheetDrafts.ts'
import './SiteSheet.css'

/** The form of the open site's sheet, from which its reports take their header and their fixed recipients. */
export function SiteSheet({ onClose }: { onClose: () => void }) {
  const t = useText()
  const site = useDesk((state) => state.site)
  const hasReport = useDesk((state) => state.reports.length > 0)
  const [values, change] = useSheetDraft(site)
  const bind = (key: keyof typeof values) => ({
    value: values[key],
    // Passes on only the changed key; the draft hook merges it over what was typed before, so the
    // other fields keep following the record until touched.
    onChange: (event: { target: { value: string } }) => change({ [key]: event.target.value }),
  })

  function save(event: FormEvent): void {
    event.preventDefault()
    // Read at the moment of submitting; on a frozen desk it returns before close, so the sheet
    // stays open with its draft.
    if (getState().frozen) return tellFrozen()
    // The notice uses the returned record, not the typed values, since the store may rewrite them:
    // 'é-c 12x' is saved as EC12.
    const { code, name } = updateSite(values)
    toast(t('site.saved'), `${code} — ${name}`, 'ok')
    close()
  }

  function close(): void {
    // Saving and cancelling both pass here: a draft left behind would cover the record at the next
    // opening.
    forgetSheetDraft(site.id)
    onClose()
  }

  return (
    <section className="table-pane site-sheet" aria-label={t('site.aria')}>
      <PageHead over={t('site.eyebrow', { code: site.code })} title={site.name} intro={t('site.intro')} />
      <form onSubmit={save}>
        <Cells className="site-sheet-name">
          <Field label={t('site.field.name')} autoFocus {...bind('name')} />
          <Field
            label={t('site.field.code')}
            placeholder={t('site.placeholder.code')}
            {...bind('code')}
            {...(hasReport && { value: site.code, disabled: true, title: t('site.codeFrozen') })}
          />
        </Cells>
        <Cells>
          <Field label={t('site.field.commune')} placeholder={t('site.placeholder.commune')} {...bind('commune')} />
          <Field
            label={t('site.field.cadence')}
            placeholder={t('site.placeholder.cadence')}
            {...bind('meetingCadence')}
          />
        </Cells>
        <Cells>
          <Field label={t('site.field.client')} placeholder={t('site.placeholder.client')} {...bind('client')} />
          <Field
            type="email"
            label={t('site.field.clientEmail')}
            placeholder={t('site.placeholder.clientEmail')}
            {...bind('clientEmail')}
          />
        </Cells>
        <Cells>
          <Field label={t('site.field.designer')} placeholder={t('site.placeholder.designer')} {...bind('designer')} />
          <Field
            type="email"
            label={t('site.field.designerEmail')}
            placeholder={t('site.placeholder.designerEmail')}
            {...bind('designerEmail')}
          />
        </Cells>
        <p className="site-sheet-buttons">
          <Button type="submit" kind="main">
            {t('common.save')}
          </Button>
          <Button kind="plain" onClick={close}>
            {t('common.cancel')}
          </Button>
        </p>
      </form>
    </section>
  )
}
