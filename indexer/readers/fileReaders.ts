// A thread that reads files. Each reader is loaded when its first file comes. It takes a file from the disk itself: what
// threads share is only freed once each of them has cleared up.

import { readFile } from 'node:fs/promises'
import type { Language } from '../../core/siteRecords.ts'
import type { PdfShare } from './pdfReader.ts'
import { serve } from './serve.ts'
import type { WorkbookToRead } from './workbookReader.ts'

export type ReaderTasks = typeof tasks

const tasks = {
  pdfText: async (share: PdfShare) => (await import('./pdfReader.ts')).readPages(share),
  pdfImages: async (share: PdfShare) => (await import('./pdfReader.ts')).renderPages(share),
  '.docx': async ({ path }: FileToRead) => (await import('./wordReader.ts')).readDocx(await readFile(path)),
  '.eml': async ({ path, beside }: FileToRead & { beside: string[] }) =>
    (await import('./mailReader.ts')).readEml(await readFile(path), beside),
  '.msg': async ({ path }: FileToRead) => (await import('./outlookReader.ts')).readMsg(await readFile(path)),
  '.xlsx': async ({ path, ...workbook }: FileToRead & WorkbookToRead) =>
    (await import('./workbookReader.ts')).readRegisterWorkbook(await readFile(path), workbook),
  text: async ({ path }: FileToRead) => (await import('./plainTextReader.ts')).readText(await readFile(path)),
}

export interface FileToRead {
  path: string
  language: Language
}

serve(tasks)
