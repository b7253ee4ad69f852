/*
 * Starts the window: the page-wide set-up runs first, then the hash decides whether a printed
 * report is drawn, and React takes over the root element.
 */
import { StrictMode } from 'react'
import { createRoot } from 'react-dom/client'
import { keepPageOnDrop } from './shell/dropFiles.ts'
import { AppOrPrintedReport, printedReport } from './shell/AppOrPrintedReport.tsx'
import { reportUncaughtErrors } from './shell/windowErrors.ts'
import { startShutdownGuard } from './shell/answerClosing.ts'
import { pressOnce } from './look/pressOnce.ts'
import './look/look.css'

reportUncaughtErrors()
keepPageOnDrop()
pressOnce()

const printed = printedReport(location.hash)
// A printed report goes without the guard, so the hash is read before this.
if (!printed) startShutdownGuard()

const root = document.getElementById('root')
if (!root) throw new Error('The page has no place for the window')
createRoot(root).render(
  <StrictMode>
    <AppOrPrintedReport printed={printed} />
  </StrictMode>,
)
