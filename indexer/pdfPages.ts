// Shares the pages of a PDF out among the threads that have nothing else to do.

import { availableParallelism } from 'node:os'
import { refuse } from '../core/failureCodes.ts'
import type { PageImage } from '../core/intakeRecords.ts'
import type { PageResult } from './readers/pdfReader.ts'
import { pdfReaders } from './readerThreads.ts'
import { room } from './memoryLimit.ts'
import { clean } from './cleanText.ts'

/** A document takes no more threads than this, and leaves one for each of the three requests that may run beside it. */
const MOST_THREADS = Math.min(4, availableParallelism())
/** Each thread holds a copy of the document. */
const COPIES_SIZE = 32 * 1024 * 1024

export async function readPdf(path: string, size: number): Promise<{ text: string; pages: number }> {
  const { count, pages } = await sharePages(size, (next) => pdfReaders.run('pdfText', { path, next }))
  return { text: clean(pages.join('\n')), pages: Math.max(1, count) }
}

export async function rasterizePdf(path: string, size: number, maxPages: number): Promise<PageImage[]> {
  return (await sharePages(size, (next) => pdfReaders.run('pdfImages', { path, next, maxPages }))).pages
}

async function sharePages<T>(
  size: number,
  take: (next: Int32Array) => Promise<PageResult<T>>,
): Promise<{ count: number; pages: T[] }> {
  const next = new Int32Array(new SharedArrayBuffer(4))
  const threads = Math.max(
    1,
    Math.min(room.isCrowded ? 1 : MOST_THREADS, pdfReaders.free - 3, Math.floor(COPIES_SIZE / size)),
  )
  try {
    const shares = await Promise.all(Array.from({ length: threads }, () => take(next)))
    const pages = shares.flatMap((share) => share.pages).sort(([a], [b]) => a - b)
    // One damaged page costs no other.
    if (pages.length === 0) refuse('pdf_damaged')
    return { count: shares[0]?.count ?? 0, pages: pages.map(([, content]) => content) }
  } finally {
    // Where one thread failed, the others need not go on.
    Atomics.store(next, 0, 0x7fff0000)
  }
}
