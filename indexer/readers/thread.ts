// A thread that reads files. Each reader is loaded when its first file comes.

import type { Language, PieceKind } from '../../core/records.ts'
import type { PdfShare } from './pdf.ts'
import { serve } from './serve.ts'

export type ReaderTasks = typeof tasks

/**
 * serve looks tasks up by these keys; a reader that fails to load rejects inside its task and
 * becomes an error reply.
 */
const tasks = {
  // Takes a path and a shared page counter, not bytes, so several threads can split one document.
  pdfText: async (share: PdfShare) => (await import('./pdf.ts')).readPages(share),
  pdfImages: async (share: PdfShare) => (await import('./pdf.ts')).renderPages(share),
  '.docx': async ({ bytes }: FileContent) => (await import('./word.ts')).readDocx(bytes),
  '.eml': async ({ bytes }: FileContent) => (await import('./mail.ts')).readEml(bytes),
  '.msg': async ({ bytes }: FileContent) => (await import('./outlook.ts')).readMsg(bytes),
  '.xlsx': async ({ bytes, language, kind }: FileContent) =>
    (await import('./sheets.ts')).readRegisterWorkbook(bytes, language, kind),
  text: async ({ bytes }: FileContent) => (await import('./plainText.ts')).readText(bytes),
}

/**
 * Only the workbook task passes on language and kind.
 */
export interface FileContent {
  bytes: Uint8Array
  language: Language
  kind?: PieceKind
}

// Must stay below the initialisation of tasks.
serve(tasks)
