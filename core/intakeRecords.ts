import type { Commitment, PieceKind } from './records.ts'

/** One file of a site's folder, as the indexer process read it. */
export interface IndexedFile {
  name: string
  path: string
  size: number
  /** 19 characters: the modification moment in UTC, or an e-mail's own date. */
  date: string
  /** The modification moment of an e-mail's file, of which its own date tells nothing. */
  modified?: string
  /** In lower case with its dot; empty when the name has none. */
  ext: string
  kind: PieceKind
  text: string
  pages: number
  /** The content has to be read from the page images. */
  toRead: boolean
  error?: string
  author?: string
  subject?: string
  /** The files in a message that has no text. */
  attachments?: string[]
  /** No person wrote this mail: a machine answered by itself, to tell of an absence for instance. */
  automatic?: true
  register?: RegisterRow[]
  registerDates?: RegisterDates
  /** Rows of lists that may hold something else than actions. */
  doubtful?: RegisterRow[]
  aboutSite?: number
  commitments?: Commitment[]
}

/** The state of a file that a dossier holds; its date is always the modification moment. */
export type HeldFile = Pick<IndexedFile, 'path' | 'date' | 'size'>

/** An action read from a workbook. */
export interface RegisterRow {
  ref: string
  /** The row's number as written, where that cannot be its reference. */
  refCell?: string
  description: string
  tradeCode: string
  owner: string
  deadline: string
  deadlineCell?: string
  status: 'open' | 'closed'
  statusCell?: string
  /** What the row is about beside its words: the flat that its sheet is named after, a room, a firm. */
  places?: string[]
  /** The headings of its list. What the user answers about the list is remembered by them. */
  list?: string
  /** Only the user can tell whether its list is one of actions. */
  doubtful?: true
}

export type DateConvention = 'day-first' | 'month-first'

/** The verdict on a workbook whose dates can be read two ways. */
export interface RegisterDates {
  kind: 'undecidable'
  reason: 'conflicting' | 'ambiguous'
  samples: string[]
}

export interface PageImage {
  mime: string
  base64: string
}

export interface OcrResult {
  text: string
  confidence: number
  pages: number
}

export interface JudgedPatch {
  kind?: PieceKind
  aboutSite?: number
  commitments?: Commitment[]
}

export interface FileIndexedEvent {
  siteId: string
  file: IndexedFile
  rank: number
  total: number
}
export interface IndexingDoneEvent {
  siteId: string
  total: number
  paths: string[]
  /** Folders that could not be read: what the dossier holds of them is not missing. */
  unread?: string[]
}
/** `siteId` is null for the demonstration site's linked folder, here and below. */
export interface FileChangedEvent {
  siteId: string | null
  file: IndexedFile
}
/** A file is not in its place any more: it lies in another one, or is gone. */
export interface FileLeftEvent {
  siteId: string | null
  path: string
  to?: string
}
export interface FolderWatchedEvent {
  siteId: string | null
  path: string
  /** The folder has left its place while it was watched. */
  gone?: true
}
/** Names one state of a file: its path, date, size and the digest of its text. */
export type FileRevision = string

export interface FileJudgedEvent {
  siteId: string | null
  path: string
  revision: FileRevision
  patch: JudgedPatch
}

/** The answer to the reading of a scan or a photo. */
export interface PieceReading {
  readable: boolean
  text: string
  nature: string
  date?: string
  model: string
  pages: number
  kindPending?: true
}
