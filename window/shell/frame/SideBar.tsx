/*
 * Draws the rail at the side of the window: the sites, a button to open another, the views of the
 * open site, and settings at the end. Sites, counts and the archived state come from the store,
 * while the current view is passed in by the caller. Clicks go out through openSite, openNewSite
 * and show, and the rail follows when the store or that prop changes. The one state it keeps
 * itself is which site is being opened.
 */
import {
  BookOpen,
  FileText,
  FolderOpen,
  GraduationCap,
  Inbox,
  ListChecks,
  type LucideIcon,
  ScrollText,
  Settings,
} from 'lucide-react'
import { type CSSProperties, useEffect, useRef, useState } from 'react'
import type { CatalogEntry } from '../../../bridge/bridgeRecords.ts'
import { registerBadge } from '../../../core/register/countActions.ts'
import { classes } from '../../look/classes.ts'
import { Dot } from '../../look/Dot.tsx'
import { Icon } from '../../look/Icon.tsx'
import { ONE_STOP } from '../../look/listArrowKeys.ts'
import { Count } from '../../look/Tag.tsx'
import { bridge } from '../../store/bridge.ts'
import { useText } from '../../store/interfaceLanguage.ts'
import { mailsToSort } from '../../store/mail/mailsToSort.ts'
import { openSite } from '../../store/opening/openArchiveOrDeleteSite.ts'
import { isArchived } from '../../store/site/catalogEntry.ts'
import { sitesInSideBar } from '../../store/site/siteCatalog.ts'
import { useDesk, useRegister } from '../../store/state.ts'
import { openNewSite } from '../openNewSite.ts'
import type { ViewId } from '../screenRequests.ts'
import { show } from '../openScreen.ts'
import './SideBar.css'

/**
 * Each id is at once the view to show, the key of its count and the end of its text key, as in
 * shell.rail.inbox. A new entry therefore needs a text of that name. The order here is the order
 * of the buttons.
 */
const RAIL_ITEMS = [
  { id: 'dossier', icon: BookOpen },
  { id: 'register', icon: ListChecks },
  { id: 'reports', icon: FileText },
  { id: 'inbox', icon: Inbox },
  { id: 'journal', icon: ScrollText },
] as const

/**
 * The views are left out while no site is listed, and the tutorial has a button only in the
 * application. The number of sites goes to the stylesheet as --sites.
 */
export function Rail({ view }: { view: ViewId }) {
  const t = useText()
  const { native } = bridge()
  const catalog = useDesk((state) => state.catalog)
  const late = registerBadge(useRegister())
  const unsorted = useDesk(mailsToSort)
  // Until the first site has loaded, the application still holds the demonstration's, which it does not show.
  const unseen = useDesk((state) => native && state.mode === 'demo')
  // A view without an entry gets undefined, which the button reads as 0 and draws without a count.
  // The empty object thus takes the counts off both views at once.
  const counts: Partial<Record<ViewId, number>> = unseen ? {} : { register: late, inbox: unsorted }
  const archived = useDesk(isArchived)
  const sites = sitesInSideBar(catalog)
  return (
    <nav className="rail" aria-label={t('shell.rail.nav')}>
      <div className="rail-sites" style={{ '--sites': sites.length } as CSSProperties}>
        <SiteButtons sites={sites} />
        <button
          type="button"
          className="rail-open"
          title={t('shell.rail.openSiteTitle')}
          aria-label={t('shell.rail.openSite')}
          onClick={() => void openNewSite()}
        >
          <Icon of={FolderOpen} />
        </button>
      </div>
      {sites.length > 0 && (
        <div className="rail-views" {...ONE_STOP}>
          {RAIL_ITEMS.map(({ id, icon }) => (
            <SideBarButton
              key={id}
              icon={icon}
              label={t(`shell.rail.${id}`)}
              current={view === id}
              count={counts[id]}
              late={id === 'register'}
              // An archive is one page, which has no section of these.
              disabled={archived && (id === 'inbox' || id === 'journal')}
              onClick={() => show(id)}
            />
          ))}
        </div>
      )}
      <div className="rail-end">
        {native && (
          <SideBarButton
            icon={GraduationCap}
            label={t('tutorial.help')}
            current={view === 'tutorial'}
            onClick={() => show('tutorial')}
          />
        )}
        <SideBarButton
          icon={Settings}
          label={t('shell.rail.settings')}
          title={t('shell.rail.settingsTitle')}
          current={view === 'settings'}
          onClick={() => show('settings')}
        />
      </div>
    </nav>
  )
}

/**
 * The open site comes from the store and the one being opened from local state, so during a change
 * two different buttons can be marked.
 */
function SiteButtons({ sites }: { sites: CatalogEntry[] }) {
  const t = useText()
  const open = useDesk((state) => state.site.id)
  // The id chosen last while its opening is under way, otherwise null.
  const [opening, setOpening] = useState<string | null>(null)
  const list = useRef<HTMLDivElement>(null)
  useEffect(() => {
    // Effects run after the list has been updated, so aria-current already sits on the new button.
    // With "nearest", a button that is fully in view causes no scrolling.
    list.current?.querySelector('[aria-current]')?.scrollIntoView({ block: 'nearest' })
  }, [open])

  async function choose({ id, tutorial }: CatalogEntry): Promise<void> {
    setOpening(id)
    // Started here but awaited only after the view has changed, so the click shows its effect
    // without waiting for the site to load.
    const opened = openSite(id)
    // Pressing the site that is already open keeps the current view.
    if (id !== open) show(tutorial ? 'tutorial' : 'dossier')
    // Choose A, then B before A has loaded: when A ends, the mark holds B and stays; when B ends,
    // it is cleared.
    await opened
    // Another one may have been chosen meanwhile.
    setOpening((last) => (last === id ? null : last))
  }

  // The "|| undefined" leaves the attributes out altogether. A false would be written as
  // aria-current="false", and the selector [aria-current] in the effect above would then find the
  // first button instead of the open site. The dot is for a site that is not open yet, whereas
  // aria-busy also marks a repeated press on the open one.
  return (
    <div ref={list} className="rail-list" {...ONE_STOP}>
      {sites.map((entry) => (
        <button
          key={entry.id}
          type="button"
          className="rail-site"
          title={entry.demo ? t('shell.rail.siteDemo', { name: entry.name }) : `${entry.name}\n${entry.dir ?? ''}`}
          aria-current={entry.id === open || undefined}
          aria-busy={entry.id === opening || undefined}
          onClick={() => void choose(entry)}
        >
          <span className="cut">{entry.code}</span>
          {entry.id === opening && entry.id !== open && <Dot kind="working" />}
        </button>
      ))}
    </div>
  )
}

interface SideBarButtonProps {
  icon: LucideIcon
  label: string
  /**
   * Falls back to the label.
   */
  title?: string
  current: boolean
  /**
   * Missing and 0 are the same: no count is drawn.
   */
  count?: number
  /** The count is of what is late. */
  late?: boolean
  /**
   * Hides the count as well, so an archived site shows none on its inbox.
   */
  disabled?: boolean
  onClick: () => void
}

function SideBarButton({
  icon,
  label,
  title = label,
  current,
  count = 0,
  late,
  disabled,
  onClick,
}: SideBarButtonProps) {
  // A label of ten characters or more gets the class "long"; one of nine does not.
  return (
    <button
      type="button"
      className={classes('rail-item', label.length > 9 && 'long')}
      title={title}
      aria-current={current ? 'page' : undefined}
      disabled={disabled}
      onClick={onClick}
    >
      <Icon of={icon} size={20} />
      <span>{label}</span>
      {count > 0 && !disabled && <Count red={late}>{count}</Count>}
    </button>
  )
}
