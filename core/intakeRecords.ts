import type { Commitment } from './siteRecords.ts'
import type { PieceKind } from './pieceKinds.ts'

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
  /** The lists of a workbook, of actions or of anything else. */
  lists?: WorkbookList[]
  /** When a workbook says that it was last saved. Copying a file changes its own moment. */
  savedAt?: string
  aboutSite?: number
  commitments?: Commitment[]
}

/** The state of a file that a dossier holds; its date is always the modification moment. */
export type DossierFile = Pick<IndexedFile, 'path' | 'date' | 'size'>

/** A pass over the site's folder, the watch of a folder, or the user's own hand. */
export type FileSource = 'indexing' | 'local-folder' | 'drop'

/** A table of a workbook, from its headings down. */
export interface WorkbookList {
  sheet: string
  /** By them it is known among the lists of its file. */
  headings: string
  /** Whether it says what is to be done, may say so, or is surely about something else. */
  kind: 'actions' | 'perhaps' | 'other'
  /** It was exported from a register of ours. */
  isExport?: true
  /** Only the user can say how its deadlines are written. */
  dates?: RegisterDates
  /** Where it has headings: which of them were read. */
  columns?: ReadColumns
  rows: RegisterRow[]
  /** Stands for all that its lines say, also where no row has it. */
  cells?: string
}

/** The headings, as written, of what a list says of its actions. What no column says is left out. */
export type ReadColumns = Partial<Record<'what' | 'who' | 'deadline' | 'state', string>>

/** A line of a list: an action, if the list is one of actions. */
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
  /** Where it is to be done, as the list says it: "D01, Séjour". */
  place?: string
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
  /** What its new name tells, if the old one told something else. */
  kind?: PieceKind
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
