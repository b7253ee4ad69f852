/*
 * Draws the top of the feed: the site's code and name, a line on who stands behind it, its meeting
 * line and the way into the search palette. The line depends on the mode: a demo site tells its
 * phase and progress, a real one its coordinator and client. A real site also gets buttons for its
 * folder and its sheet. Whether the sheet is open is the caller's state, and the button asks for
 * the opposite.
 */
import { FolderOpen, List, Search } from 'lucide-react'
import type { SiteRecord } from '../../../core/siteRecords.ts'
import type { Translate } from '../../../locales/text.ts'
import { Button } from '../../look/Button.tsx'
import { Icon } from '../../look/Icon.tsx'
import { typeset } from '../../look/typeset.tsx'
import { openPalette } from '../../shell/openScreen.ts'
import { useText } from '../../store/interfaceLanguage.ts'
import { folderOf } from '../../store/site/catalogEntry.ts'
import { showFolder } from '../../store/site/showFolder.ts'
import { type DeskState, hiddenBy, useDesk } from '../../store/state.ts'
import './FeedHead.css'

export interface FeedHeadProps {
  site: SiteRecord
  mode: 'real' | 'demo'
  /** Where the site stands between two meetings. */
  meeting: string
  /**
   * On a real site '' leaves the coordinator out of the line.
   */
  coordinatorName: string
  onHome: () => void
  /** The site sheet is open. */
  sheet: boolean
  onSiteSheet: (open: boolean) => void
}

/** The site over its feed: who coordinates it, its folder and its sheet, and the search. */
export function FeedHead(props: FeedHeadProps) {
  const { site, mode, meeting, onHome, sheet, onSiteSheet } = props
  const t = useText()
  // Without a folder path the folder button is left out, even on a real site.
  const dir = useDesk(folderOf)
  const role = useDesk(roleOf)
  // Needs || rather than ??, because roleOf says '' and not null when there is no role.
  const title = role || t('labels.coordinatorTitle')
  const hidden = useDesk(hiddenBy) !== null
  // Also set as the tooltip, so a line that is cut off can still be read whole.
  const people = identity(props, title, hidden, t)
  const { code, commune, name } = site
  return (
    <header className="feed-head">
      <div className="feed-site">
        <p className="over-title">{commune ? `${code} — ${commune}` : code}</p>
        <h2>
          <button type="button" title={name} onClick={onHome}>
            <span>{name}</span>
          </button>
        </h2>
      </div>
      <p className="feed-identity">
        <span title={people}>{typeset(people)}</span>
        {mode === 'real' && dir && (
          <Button
            kind="link"
            icon={FolderOpen}
            title={t('dossier.feed.openFolderTitle', { dir })}
            onClick={() => void showFolder(dir)}
          >
            {t('dossier.feed.folder')}
          </Button>
        )}
        {mode === 'real' && (
          <Button
            kind="link"
            icon={List}
            title={t('dossier.feed.sheetTitle')}
            aria-expanded={sheet}
            onClick={() => onSiteSheet(!sheet)}
          >
            {t('dossier.feed.sheet')}
          </Button>
        )}
      </p>
      <p className="feed-meeting">{typeset(meeting)}</p>
      <button type="button" className="feed-search" onClick={openPalette}>
        <Icon of={Search} />
        <span className="cut">{t('dossier.feed.search')}</span>
        <kbd>⌘K</kbd>
      </button>
    </header>
  )
}

function identity(
  { site, mode, coordinatorName: name }: FeedHeadProps,
  title: string,
  hidden: boolean,
  t: Translate,
): string {
  // The demo line is one sentence with all its parts filled in, so none of the omissions below
  // apply to it.
  if (mode === 'demo') {
    const phase = t(`labels.sitePhase.${site.phase}`)
    return t('dossier.feed.demoLine', { phase, progress: site.progress, title, opc: name })
  }
  // A missing client is what marks the sheet as incomplete, except while the content is hidden,
  // when its absence proves nothing. With a coordinator but no client the line reads “Fiche à
  // compléter · OPC Ana Roy”, with both “OPC Ana Roy · MOA SCI du Parc”.
  const parts = [
    // A small window cuts the end of the line off.
    !site.client && !hidden && t('dossier.feed.sheetToComplete'),
    name && t('dossier.feed.coordinator', { title, name }),
    site.client && t('dossier.feed.client', { name: site.client }),
  ]
  // May be '' when the content is hidden and neither name is known.
  return parts.filter(Boolean).join(' · ')
}

/** The coordinator's own title on a real site; '' where the usual one serves. */
function roleOf({ mode, firm, site }: DeskState): string {
  if (mode === 'demo') return ''
  // Where the site's referent is not among the members, the first member's role serves instead; a
  // firm without members ends at ''.
  const member = firm.members.find(({ id }) => id === site.coordinatorReferentId) ?? firm.members[0]
  return member?.role ?? ''
}
