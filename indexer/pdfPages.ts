// Shares the pages of a PDF out among the threads that have nothing else to do.

import { availableParallelism } from 'node:os'
import type { PageImage } from '../core/intakeRecords.ts'
import type { PageResult } from './readers/pdf.ts'
import { readers } from './readerThreads.ts'
import { clean } from './text.ts'

/** A document takes no more threads than this, and leaves one for each of the three requests that may run beside it. */
const MOST_THREADS = Math.min(4, availableParallelism())

export async function readPdf(bytes: Uint8Array): Promise<{ text: string; pages: number }> {
  const { count, pages } = await sharePages((next) => readers.run('pdfText', { bytes, next }))
  return { text: clean(pages.join('\n')), pages: Math.max(1, count) }
}

export async function rasterizePdf(bytes: Uint8Array, maxPages: number): Promise<PageImage[]> {
  return (await sharePages((next) => readers.run('pdfImages', { bytes, next, maxPages }))).pages
}

async function sharePages<T>(
  take: (next: Int32Array) => Promise<PageResult<T>>,
): Promise<{ count: number; pages: T[] }> {
  const next = new Int32Array(new SharedArrayBuffer(4))
  const threads = Math.max(1, Math.min(MOST_THREADS, readers.free - 3))
  try {
    const shares = await Promise.all(Array.from({ length: threads }, () => take(next)))
    const pages = shares.flatMap((share) => share.pages).sort(([a], [b]) => a - b)
    // One damaged page costs no other.
    if (pages.length === 0) throw new Error('pdf_damaged')
    return { count: shares[0]?.count ?? 0, pages: pages.map(([, content]) => content) }
  } finally {
    // Where one thread failed, the others need not go on.
    Atomics.store(next, 0, 0x7fff0000)
  }
}
