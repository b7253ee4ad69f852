import { use, useEffect } from 'react'
import { bridge } from '../store/bridge.ts'
import { followFolders } from '../store/pieces/folderEvents.ts'
import { scheduleRounds } from '../store/worksheets/dailyWorksheets.ts'
import { initialize } from '../store/opening/openLastSite.ts'
import { useDesk } from '../store/state.ts'
import { followFetchedMail } from './followFetchedMail.ts'
import { followCommands, play } from './commands.ts'
import { chooseFirstView } from './chooseFirstView.ts'
import { CurrentView } from './CurrentView.tsx'
import { useDropping } from './dropFiles.ts'
import { Rail } from './frame/SideBar.tsx'
import { StatusBar } from './frame/StatusBar.tsx'
import { TitleBar } from './frame/TitleBar.tsx'
import { Toasts } from './frame/CornerNotices.tsx'
import { useFolded } from './palette/prepareSearch.ts'
import { Palette } from './palette/SearchWindow.tsx'
import { ask, change, launch, openPiece, show, useScreen, viewOn } from './openScreen.ts'
import { Confirm } from './sheets/Confirm.tsx'
import { FirstSheets } from './sheets/FirstSheets.tsx'
import './App.css'

/**
 * The window: its frame, the current screen, and the sheets that come first. Until the store has started, the empty
 * frame of index.html stays in view.
 */
export function App() {
  use(started())
  return <Desk />
}

let start: Promise<void> | undefined

/** Starts the store once. Its failure is the window's. */
function started(): Promise<void> {
  return (start ??= begin())
}

function begin(): Promise<void> {
  // A small folder is compared with its dossier before the desk is drawn, and nothing of that is told twice.
  followFolders()
  return initialize().then(chooseFirstView)
}

function Desk() {
  const { native } = bridge()
  const screen = useScreen()
  const mode = useDesk((state) => state.mode)
  const ready = useDesk((state) => state.ready)
  const localFolder = useDesk((state) => state.settings.localFolder)
  const demo = mode === 'demo'
  const view = viewOn({ mode, ready }, screen.view)
  const dragging = useDropping()
  useEffect(scheduleRounds, [])
  useEffect(followCommands, [])
  useEffect(followFetchedMail, [])

  return (
    <div className="app desk">
      <TitleBar native={native} view={view} />
      <Rail view={view} />
      <CurrentView view={view} dragging={dragging} />
      {view === 'tutorial' && demo ? (
        <footer className="status-bar" />
      ) : (
        <StatusBar native={native} localFolder={demo ? localFolder : null} />
      )}
      <Toasts />
      <FirstSheets />
      <SearchAhead />
      {screen.question && <Confirm question={screen.question} />}
      <Palette
        open={screen.palette && !(native && demo)}
        onClose={() => change({ palette: false })}
        onAsk={(question, workflow) => close(() => ask(question, workflow))}
        onPiece={(id) => close(() => openPiece(id))}
        onWorksheet={(worksheetId) => close(() => launch({ id: 'worksheet', worksheetId }))}
        onView={(id) => close(() => show(id))}
        onBeat={(id) => close(() => void play(id))}
      />
    </div>
  )
}

/** Prepares the search, so that it is ready before its window opens. */
function SearchAhead() {
  useFolded(useDesk((state) => state.pieces))
  return null
}

/** A choice in the search window, which closes first. */
function close(then: () => void): void {
  change({ palette: false })
  then()
}
