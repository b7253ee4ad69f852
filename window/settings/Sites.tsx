/*
 * Draws the settings list of the sites in the side bar, with a button below it that opens another
 * folder as a site. The section reads the catalog and the id of the open site from the store, then
 * hands each line its entry and whether it is the open one. What a line offers depends on that
 * flag and on whether the site is a demo, has a folder or is archived.
 */
import { FolderOpen } from 'lucide-react'
import { memo } from 'react'
import type { CatalogEntry } from '../../bridge/bridgeRecords.ts'
import { Button } from '../look/Button.tsx'
import { handOnFocus } from '../look/handOnFocus.ts'
import { typeset } from '../look/typeset.tsx'
import { useFocusAfter } from '../look/useFocusAfter.ts'
import { bridge } from '../store/bridge.ts'
import { t, useText } from '../store/interfaceLanguage.ts'
import { newSite, openSite } from '../store/opening/openArchiveOrDeleteSite.ts'
import { sitesInSideBar } from '../store/site/siteCatalog.ts'
import { showFolder } from '../store/site/showFolder.ts'
import { useDesk } from '../store/state.ts'
import { toast } from '../store/showNotices.ts'
import { SiteLifecycle } from '../views/archive/ArchiveAndReconnect.tsx'
import { Section } from './Section.tsx'
import { SiteRemoval } from './SiteRemoval.tsx'
import './Sites.css'

/** Every site of the desk: open it, archive it, find its folder again, remove it. */
export function SitesSection() {
  const t = useText()
  const sites = sitesInSideBar(useDesk((state) => state.catalog))
  const open = useDesk((state) => state.site.id)
  return (
    <Section id="settings-sites" title={t('settings.sites.title')} tagline={t('settings.sites.tagline')}>
      {sites.length > 0 && (
        <ul className="ruled settings-sites">
          {sites.map((site) => (
            <SiteLine key={site.id} site={site} open={site.id === open} />
          ))}
        </ul>
      )}
      <Button icon={FolderOpen} onClick={() => void openAnother()}>
        {t('settings.sites.openFolder')}
      </Button>
      <p className="settings-hint">{typeset(t('settings.sites.hint'))}</p>
    </Section>
  )
}

/**
 * Memoized, so that a change of the open site redraws just the two lines whose flag changes, as
 * long as the other catalog entries keep their identity.
 */
const SiteLine = memo(function SiteLine({ site, open }: { site: CatalogEntry; open: boolean }) {
  const t = useText()
  // A null dir shows no path and no folder button. Otherwise the last two parts stand for it:
  // /work/sites/parc reads "sites / parc", with the full path in the title.
  const { id, code, name, dir, demo, archivedAt } = site
  // Its button has gone.
  const opened = useFocusAfter<HTMLParagraphElement>(open)
  // The name takes the ref only while its site is open. Its tabIndex of -1 lets a script focus the
  // paragraph without making it a stop of the Tab key.
  return (
    <li className="settings-site" aria-label={name} ref={handOnFocus}>
      <span className="settings-site-code">{code}</span>
      <div>
        <p className="settings-site-name" ref={open ? opened : null} tabIndex={open ? -1 : undefined}>
          {name}
          {open && <span className="second-line"> · {t('settings.sites.open')}</span>}
        </p>
        <p className="second-line cut" title={dir ?? undefined}>
          {demo ? t('settings.sites.demo') : dir?.split(/[\\/]/).filter(Boolean).slice(-2).join(' / ')}
        </p>
        <div className="settings-site-tools">
          {!open && (
            <Button small about={name} onClick={() => void openSite(id)}>
              {t('common.open')}
            </Button>
          )}
          {!demo && dir && (
            <Button
              small
              about={name}
              title={t('settings.sites.revealTitle', { dir })}
              onClick={() => void showFolder(dir)}
            >
              {t('settings.sites.folder')}
            </Button>
          )}
          <SiteLifecycle site={site} />
          {!demo && !archivedAt && <SiteRemoval site={site} />}
        </div>
      </div>
    </li>
  )
})

/**
 * Without the native shell a notice is all that happens. When newSite yields no site, the function
 * ends silently, since the closing notice needs a code and a name.
 */
async function openAnother(): Promise<void> {
  if (!bridge().native) return toast(t('shell.native.title'), t('shell.native.openFolder'))
  const site = await newSite()
  if (!site) return
  toast(t('shell.toast.siteOpened'), t('shell.toast.siteOpenedDetail', { code: site.code, name: site.name }), 'ok')
}
