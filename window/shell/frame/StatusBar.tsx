/*
 * Draws the footer of the window from the desk store. Each part subscribes to the slices it needs
 * and picks a wording key from them; only `native` and `localFolder` come down as props. The
 * folder part is the one that can be clicked when native, and it leads to `showFolder`. The
 * read-only and update parts render nothing when they have nothing to tell, so the footer's length
 * varies.
 */
import { Button } from '../../look/Button.tsx'
import { classes } from '../../look/classes.ts'
import { formatDateShort } from '../../store/interfaceDates.ts'
import { useText } from '../../store/interfaceLanguage.ts'
import { modelPossible } from '../../store/models/modelStatus.ts'
import { entryOf } from '../../store/site/catalogEntry.ts'
import { shortPath } from '../../store/pieces/folderUnreachable.ts'
import { showFolder } from '../../store/site/showFolder.ts'
import { hiddenBy, useDesk } from '../../store/state.ts'
import { useTelemetryStatus } from '../../store/settings/telemetryStatus.ts'
import { worksHere } from './allModelsLocal.ts'
import { UpdateReady } from './UpdateReady.tsx'
import './StatusBar.css'

interface StatusBarProps {
  native: boolean
  /** The folder linked to the demonstration site. */
  localFolder: string | null
}

/** What the window is doing, for whom, and what leaves the machine. */
export function StatusBar({ native, localFolder }: StatusBarProps) {
  const t = useText()
  const pieces = useDesk((state) => state.pieces.length)
  const indexing = useDesk((state) => state.indexing)
  const today = useDesk((state) => state.today)
  // Counts only while nothing is being indexed: progress comes first, then the wording for hidden
  // pieces, then the count. A site frozen as "newer" thus reads as having no piece available
  // instead of "0 pièce".
  const hidden = useDesk(hiddenBy) !== null
  return (
    <footer className="status-bar">
      <span>
        {indexing
          ? t('shell.status.indexing', { rank: indexing.rank, total: indexing.total })
          : hidden
            ? t('dossier.view.noPiece')
            : t('shell.status.piece', { count: pieces })}
      </span>
      <Folder native={native} localFolder={localFolder} />
      <Model native={native} />
      <ReadOnly />
      <span className="gap" />
      <UpdateReady />
      <Privacy />
      <span>{formatDateShort(today)}</span>
    </footer>
  )
}

function Folder({ native, localFolder }: StatusBarProps) {
  const t = useText()
  const demo = useDesk((state) => state.mode === 'demo')
  const entry = useDesk(entryOf)
  // "changing" does not count as unwatched; `ReadOnly` reports that state in its own words.
  const unwatched = useDesk((state) => state.folderLost || (state.frozen !== null && state.frozen !== 'changing'))
  // Null, undefined and an empty string all count as no folder below.
  const folder = demo ? localFolder : entry?.dir
  if (!folder) {
    const line = demo ? 'demoSite' : native ? 'folderUnlinked' : 'folderBrowser'
    return <span title={t('shell.status.noFolderTitle')}>{t(`shell.status.${line}`)}</span>
  }
  // For a real site whose folder is lost this gives `shell.status.folderUnwatched`; for a watched
  // demonstration folder, `shell.status.folderLocal`. `as const` keeps the literal key type
  // instead of widening it to string.
  const key = `shell.status.${demo ? 'folderLocal' : 'folder'}${unwatched ? 'Unwatched' : ''}` as const
  const path = shortPath(folder)
  const words = t(entry?.archivedAt ? 'lifecycle.archiveFolder' : key, { path })
  // Cuts the sentence before its last separator, so that the watch word can be styled apart:
  // "Dossier · chantiers/Parc · surveillé" becomes "Dossier · chantiers/Parc" and " · surveillé".
  // Taking the last one lets the path hold a separator itself. Every wording of these keys has to
  // keep " · " before the watch word, or the cut falls before the last letter. An archived site
  // has no watch word, so its second span stays empty.
  const end = entry?.archivedAt ? words.length : words.lastIndexOf(' · ')
  const line = (
    <>
      <span className="status-path">{words.slice(0, end)}</span>
      <span className={classes('status-watch', unwatched && 'stopped')}>{words.slice(end)}</span>
    </>
  )
  // Outside the application the path is plain text, with the full folder in the tooltip.
  if (!native) {
    return (
      <span className="status-folder" title={folder}>
        {line}
      </span>
    )
  }
  return (
    <span className="status-folder">
      <Button
        kind="link"
        title={t('shell.status.openFolderTitle', { path: folder })}
        onClick={() => void showFolder(folder)}
      >
        {line}
      </Button>
    </span>
  )
}

function Model({ native }: { native: boolean }) {
  const t = useText()
  const settings = useDesk((state) => state.settings)
  // `filter(Boolean)` drops a missing kind or model, so the name never holds "undefined" or a
  // stray space.
  const name = [settings.model?.kind, settings.model?.model].filter(Boolean).join(' ')
  return (
    <span title={native ? t('shell.status.modelTitle') : undefined}>
      {modelPossible(settings) ? t('shell.status.model', { name }) : t('shell.status.modelNone')}
    </span>
  )
}

function ReadOnly() {
  const t = useText()
  const frozen = useDesk((state) => state.frozen)
  // Any frozen state other than the two named below, such as "newer", falls through to the general
  // wording.
  if (!frozen) return null
  if (frozen === 'archived') return <strong title={t('lifecycle.archiveDetail')}>{t('lifecycle.archiveShort')}</strong>
  if (frozen === 'changing') return <strong title={t('store.frozen.changing')}>{t('shell.status.changing')}</strong>
  return <strong title={t('shell.status.frozenTitle')}>{t('shell.status.frozen')}</strong>
}

/** Says that nothing leaves, or that the model works here, only when that is true of every treatment. */
function Privacy() {
  const t = useText()
  const settings = useDesk((state) => state.settings)
  const withMailbox = useDesk((state) => state.microsoftAccount !== null)
  const withoutModel = withMailbox ? 'privacyMail' : 'privacyNone'
  // The order decides: the local wording wins over the general model wording, and the mailbox
  // changes the line only when neither applies.
  const line = worksHere(settings) ? 'privacyLocal' : modelPossible(settings) ? 'privacyModel' : withoutModel
  const status = useTelemetryStatus()
  // A telemetry status that is not known yet counts as configured, so the line mentions measures
  // until the contrary is known. With `usageAnalytics` on, `localOnly` off, no model and no
  // mailbox, the key is `shell.status.privacyNoneMeasures`.
  const shares =
    (settings.usageAnalytics || settings.errorReports) && !settings.localOnly && status?.configured !== false
  const words = t(`shell.status.${line}${shares ? 'Measures' : ''}`)
  return (
    <span className="privacy" title={words}>
      {words}
    </span>
  )
}
