import type { ReaderTasks } from './readers/thread.ts'
import { Threads } from './threads.ts'

/** Seconds after which a reader is given up. The process can be started with another number. */
const READING_SECONDS = Number(process.argv[2]) || 60

/** Four requests run at a time. The other threads help with long PDFs. */
export const readers = new Threads<ReaderTasks>(new URL('./readers/thread.ts', import.meta.url), {
  most: 7,
  seconds: READING_SECONDS,
})
