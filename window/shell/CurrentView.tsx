import { bridge } from '../store/bridge.ts'
import { entryOf } from '../store/site/entry.ts'
import { type DeskState, hiddenBy, useDemo } from '../store/state.ts'
import { NotShown } from './NotShown.tsx'
import type { ConnectEntry, ViewId } from './requests.ts'
import { ask, change, closeConnect, openLink, openPalette, openPiece, openSettings, show, useScreen } from './screen.ts'
import { views } from './views.tsx'

interface CurrentViewProps {
  view: ViewId
  /** Files are being dragged over the window. */
  dragging: boolean
  onNotes: () => void
}

/** The screen of the current view. The dossier and the reports stay as they were left while another one shows. */
export function CurrentView({ view, dragging, onNotes }: CurrentViewProps) {
  const { beat, report, connect } = useScreen()
  const siteId = useDemo((state) => state.site.id)
  const archived = useDemo(isArchived)
  const hidden = useDemo(hiddenBy)
  const { dossier: Dossier, reports: Reports, archive: Archive } = views
  const aboutSite = view !== 'settings' && view !== 'literacy'
  const dossierShows = view === 'dossier' && !connect
  return (
    <main className="desk-view">
      {!archived && (
        <>
          <div key={`dossier ${siteId}`} hidden={!dossierShows}>
            <Dossier
              active={dossierShows}
              beat={beat}
              onBeatDone={endBeat}
              onPalette={openPalette}
              dragging={dragging}
              onSettings={openSettings}
              onConnectModel={openConnect}
              onLiteracy={openLiteracy}
            />
          </div>
          <div key={`reports ${siteId}`} hidden={view !== 'reports' || connect !== null || hidden !== null}>
            <Reports open={report} onSettings={openSettings} />
          </div>
        </>
      )}
      {archived && aboutSite ? <Archive /> : <Passing view={view} siteId={siteId} onNotes={onNotes} />}
    </main>
  )
}

/** What these show comes from the site's document alone; the dossier says by itself that it is not shown. */
const OF_THE_SITE: ViewId[] = ['register', 'reports', 'inbox', 'journal']

/** The screens that begin anew each time they are opened. */
function Passing({ view, siteId, onNotes }: { view: ViewId; siteId: string; onNotes: () => void }) {
  const { connect, focus, section, treatment } = useScreen()
  const hidden = useDemo(hiddenBy)
  if (connect) {
    return (
      <views.connect api={bridge()} entry={connect.entry} forTreatment={connect.treatment} onClose={closeConnect} />
    )
  }
  if (hidden && OF_THE_SITE.includes(view)) return <NotShown view={view} by={hidden} />
  switch (view) {
    case 'dossier':
    case 'reports':
      return null
    case 'register':
      return <views.register key={siteId} onAsk={ask} onConnectModel={openConnect} focus={focus} />
    case 'inbox':
      return <views.inbox key={siteId} onPiece={openPiece} onAsk={ask} />
    case 'journal':
      return <views.journal key={siteId} onLink={openLink} />
    case 'tutorial':
      return (
        <views.tutorial
          key={siteId}
          onDossier={() => show('dossier')}
          onConnect={() => openConnect('first_steps')}
          onLiteracy={openLiteracy}
        />
      )
    case 'settings':
      return (
        <views.settings
          api={bridge()}
          section={section}
          onSectionShown={() => change({ section: null })}
          onConnectModel={() => openConnect('settings')}
          onAddConnection={(added) => change({ connect: { entry: 'register', treatment: added } })}
          openTreatment={treatment}
          onTreatmentOpened={() => change({ treatment: null })}
          onNotes={onNotes}
          onLiteracy={openLiteracy}
        />
      )
    case 'literacy':
      return <views.literacy />
  }
}

function isArchived(state: DeskState): boolean {
  return Boolean(entryOf(state)?.archivedAt)
}

function openConnect(entry: ConnectEntry): void {
  change({ connect: { entry } })
}

function endBeat(): void {
  change({ beat: null })
}

function openLiteracy(): void {
  show('literacy')
}
