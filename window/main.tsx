import { lazy, type ReactNode, StrictMode, Suspense } from 'react'
import { createRoot } from 'react-dom/client'
import { App } from './shell/App.tsx'
import { Boundary } from './shell/Boundary.tsx'
import { keepPageOnDrop } from './shell/dropping.ts'
import { reportUncaughtErrors } from './shell/errors.ts'
import { startShutdownGuard } from './shell/shutdownGuard.ts'
import { views } from './shell/views.tsx'
import './look/look.css'

const Parts = lazy(async () => ({ default: (await import('./look/Parts.tsx')).Parts }))

reportUncaughtErrors()
keepPageOnDrop()

const root = document.getElementById('root')
if (!root) throw new Error('The page has no place for the window')
createRoot(root).render(<StrictMode>{page()}</StrictMode>)

/** The window itself, or a single report that a hidden page prints. */
function page(): ReactNode {
  const [, siteId, reportId] = /^#print=([^/]+)\/(.+)$/.exec(location.hash) ?? []
  if (siteId && reportId) {
    return (
      <Suspense>
        <views.reportPrint siteId={decodeURIComponent(siteId)} reportId={decodeURIComponent(reportId)} />
      </Suspense>
    )
  }
  if (location.hash === '#parts') {
    return (
      <Suspense>
        <Parts />
      </Suspense>
    )
  }
  startShutdownGuard()
  return (
    <Boundary>
      <App />
    </Boundary>
  )
}
