import { setTimeout as sleep } from 'node:timers/promises'
import { failureOf, refuse } from '../../core/failureCodes.ts'
import type { Page } from '../../desktop/shell.ts'
import { printReaders } from '../app/gateway.ts'
import { shell } from '../app/runningShell.ts'

/** For the whole print: a browser that never answers must not hold the issue, and with it the quit. */
const PRINT_LIMIT_MS = 60_000
const SETTLE_MS = 400

/** Runs in the page, until that has marked itself or has had its time. */
const READINESS = `new Promise((resolve) => {
  const began = performance.now()
  const look = () => {
    const mark = document.documentElement.dataset.print
    if (mark || performance.now() - began > 15000) resolve(mark ?? 'late')
    else setTimeout(look, 100)
  }
  look()
})`

/** Lays a stored report out in a hidden page of its own, and prints that. */
export async function printPage(siteId: string, reportId: string, limit = PRINT_LIMIT_MS): Promise<Uint8Array> {
  const page = shell().open({ hidden: true, width: 900, height: 1200 })
  printReaders.set(page.id, siteId)
  const late = Promise.withResolvers<never>()
  const timer = setTimeout(() => late.reject(failureOf('pdf_delai')), limit)
  page.on('gone', () => late.reject(failureOf('window_gone')))
  try {
    return await Promise.race([print(page, siteId, reportId), late.promise])
  } finally {
    clearTimeout(timer)
    printReaders.delete(page.id)
    page.destroy()
  }
}

async function print(page: Page, siteId: string, reportId: string): Promise<Uint8Array> {
  await page.load(`/#print=${encodeURIComponent(siteId)}/${encodeURIComponent(reportId)}`)
  const mark = await page.run<string>(READINESS)
  if (mark !== 'ready') refuse(mark === 'not-found' ? 'cr_introuvable' : 'pdf_delai')
  await sleep(SETTLE_MS)
  return page.pdf({ format: 'A4', background: true, margin: 0, cssPageSize: true })
}
