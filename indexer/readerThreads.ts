import type { ReaderTasks } from './readers/fileReaders.ts'
import { Threads } from './threads.ts'
import { READING_SECONDS } from './readingTimeLimit.ts'

// A thread keeps each library that it has loaded, so the many that PDFs take are given nothing else.

const SCRIPT = new URL('./readers/fileReaders.ts', import.meta.url)
const options = { seconds: READING_SECONDS, keptMegabytes: 150 }

/** Four requests run at a time. */
export const readers = new Threads<ReaderTasks>(SCRIPT, { ...options, most: 4 })

/** The other threads help with long PDFs. */
export const pdfReaders = new Threads<ReaderTasks>(SCRIPT, { ...options, most: 7 })
