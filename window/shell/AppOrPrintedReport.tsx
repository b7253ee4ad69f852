import { lazy, Suspense } from 'react'
import { App } from './App.tsx'
import { Boundary } from './ErrorScreen.tsx'
import { views } from './views.tsx'

const Parts = lazy(async () => ({ default: (await import('../look/Parts.tsx')).Parts }))

interface PrintedReport {
  siteId: string
  reportId: string
}

/** The report that a hidden page is opened for: "#print=", its site, "/" and its id. */
export function printedReport(hash: string): PrintedReport | null {
  const [, siteId, reportId] = /^#print=([^/]+)\/(.+)$/.exec(hash) ?? []
  return siteId && reportId ? { siteId: decodeURIComponent(siteId), reportId: decodeURIComponent(reportId) } : null
}

/** The window itself, a single report to be printed, or the page that shows all small parts. */
export function AppOrPrintedReport({ printed }: { printed: PrintedReport | null }) {
  if (printed || location.hash === '#parts') {
    return <Suspense>{printed ? <views.reportPdf {...printed} /> : <Parts />}</Suspense>
  }
  return (
    <Boundary>
      <App />
    </Boundary>
  )
}
