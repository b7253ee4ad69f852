import type { IndexedFile, OcrResult, PageImage } from '../core/intakeRecords.ts'
import type { Language } from '../core/siteRecords.ts'

/** What the main part asks of the indexer process. The client numbers the requests; replies may come in any order. */
export type IndexerRequest = { id: number } & IndexerTask

export type IndexerTask =
  | { type: 'read'; path: string; language?: Language }
  | { type: 'list'; dir: string }
  | { type: 'pages'; path: string; maxPages?: number; forModel?: true }
  // The cache is a folder for an engine's own files. The present one keeps none.
  | { type: 'ocr'; images: PageImage[]; cache: string; language: Language; langPath?: string }

/** What each task answers. */
export interface IndexerResults {
  read: IndexedFile
  list: FolderList
  pages: PageImage[]
  ocr: OcrResult
}

export interface FolderList {
  /** Sorted. */
  paths: string[]
  /** Folders that could not be listed, or not to the end. They may hold files all the same. */
  unread: string[]
}

export type IndexerReply =
  | { id: number; ok: true; result: IndexerResults[IndexerTask['type']] }
  | { id: number; ok: false; error: string }

/** The process's last words, sent just before it ends after an uncaught failure. Replies have no `type`. */
export interface IndexerDiagnostic {
  type: 'diagnostic'
  name: string
  message: string
  stack?: string
  handled: false
}
