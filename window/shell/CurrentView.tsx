import { Activity } from 'react'
import { bridge } from '../store/bridge.ts'
import { isArchived } from '../store/site/catalogEntry.ts'
import { hiddenBy, useDesk } from '../store/state.ts'
import { NotShown } from './NotShown.tsx'
import type { ViewId } from './screenRequests.ts'
import { change, closeConnect, useScreen } from './openScreen.ts'
import { views } from './views.tsx'

interface CurrentViewProps {
  view: ViewId
  /** Files are being dragged over the window. */
  dragging: boolean
}

/** The screen of the current view. Dossier, register and reports stay as they were left while another one shows. */
export function CurrentView({ view, dragging }: CurrentViewProps) {
  const { beat, focus, report, connect } = useScreen()
  const siteId = useDesk((state) => state.site.id)
  const archived = useDesk(isArchived)
  const hidden = useDesk(hiddenBy)
  const { dossier: Dossier, register: Register, reports: Reports, archive: Archive } = views
  const aboutSite = view !== 'settings' && view !== 'literacy' && view !== 'tutorial'
  const dossierShows = view === 'dossier' && !connect
  const shows = (id: ViewId) => view === id && !connect && !hidden
  return (
    <main className="desk-view">
      {!archived && (
        <>
          <div key={`dossier ${siteId}`} hidden={!dossierShows}>
            <Dossier active={dossierShows} beat={beat} onBeatDone={endBeat} dragging={dragging} />
          </div>
          {/* It may be long: while it is hidden, no change draws it again. */}
          <Activity key={`register ${siteId}`} mode={shows('register') ? 'visible' : 'hidden'}>
            <Register focus={focus} />
          </Activity>
          <div key={`reports ${siteId}`} hidden={!shows('reports')}>
            <Reports open={report} />
          </div>
        </>
      )}
      {archived && aboutSite ? <Archive /> : <Passing view={view} siteId={siteId} />}
    </main>
  )
}

/** What these show comes from the site's document alone; the dossier says by itself that it is not shown. */
const OF_THE_SITE: ViewId[] = ['register', 'reports', 'inbox', 'journal']

/** The screens that begin anew each time they are opened. */
function Passing({ view, siteId }: { view: ViewId; siteId: string }) {
  const { connect, section, treatment } = useScreen()
  const hidden = useDesk(hiddenBy)
  if (connect) {
    return (
      <views.connect api={bridge()} entry={connect.entry} forTreatment={connect.treatment} onClose={closeConnect} />
    )
  }
  if (hidden && OF_THE_SITE.includes(view)) return <NotShown view={view} by={hidden} />
  switch (view) {
    case 'dossier':
    case 'register':
    case 'reports':
      return null
    case 'inbox':
      return <views.inbox key={siteId} />
    case 'journal':
      return <views.journal key={siteId} />
    case 'tutorial':
      return <views.tutorial key={siteId} />
    case 'settings':
      return (
        <views.settings
          api={bridge()}
          section={section}
          onSectionShown={() => change({ section: null })}
          openTreatment={treatment}
          onTreatmentOpened={() => change({ treatment: null })}
        />
      )
    case 'literacy':
      return <views.literacy />
  }
}

function endBeat(): void {
  change({ beat: null })
}
