import type { DateConvention, RegisterDates, RegisterRow, WorkbookList } from './intakeRecords.ts'
import type {
  ActionEntry,
  ActivityEntry,
  Firm,
  IsoDay,
  JournalEntry,
  Language,
  MailboxEmail,
  OnlineMeeting,
  Piece,
  Report,
  Signatory,
  SiteRecord,
  Stakeholder,
} from './siteRecords.ts'
import type { Worksheet } from './worksheetRecords.ts'

/** The version of the site document that this system writes and accepts. */
export const STATE_VERSION = 3

/** The keys of a site document that the window keeps, in the order in which they are written. */
export const PERSISTED = [
  'today',
  'firm',
  'sites',
  'site',
  'stakeholders',
  'actions',
  'reports',
  'emails',
  'teams',
  'pieces',
  'worksheets',
  'activity',
  'journal',
  'commitmentsProcessed',
  'kindPending',
  'reminded',
  'seq',
  'lastRound',
  'lastIndexing',
  'reportDraft',
  'folderLists',
] as const

/** A site's document, one per site: the window owns its content, the main part stores it whole. */
export interface SiteState {
  today: IsoDay
  firm: Firm
  sites: SiteRecord[]
  site: SiteRecord
  stakeholders: Stakeholder[]
  actions: ActionEntry[]
  reports: Report[]
  emails: MailboxEmail[]
  teams: OnlineMeeting[]
  pieces: Piece[]
  worksheets: Worksheet[]
  activity: ActivityEntry[]
  journal: JournalEntry[]
  commitmentsProcessed: string[]
  kindPending: string[]
  reminded: string[]
  seq: number
  lastRound: IsoDay | null
  lastIndexing: string | null
  reportDraft: ReportDraft | null
  folderLists: KnownList[]
  version: number
  localFolder: string | null
}

/** The names of lists begin so, with a number behind. Those of earlier versions have fewer noughts in front. */
export const LIST_ID = 'l-00'

export function newIds(lists: readonly Pick<KnownList, 'id'>[], count = 1): string[] {
  const last = Math.max(0, ...lists.map(({ id }) => Number(id.slice(LIST_ID.length))))
  return Array.from({ length: count }, (_, at) => `${LIST_ID}${last + at + 1}`)
}

/**
 * One list of the folder: its lines are all that it has ever held, each as its newest file has it. Of a copy only what the
 * list itself doesn't say is kept.
 */
export interface KnownList {
  id: string
  /** In which it has gone on, the newest last. */
  files: ListFile[]
  /** The file in which it stood before the user said where it goes on. The next one may be called like that. */
  former?: string
  headings: string
  /** What its newest file says in which column. */
  columns?: WorkbookList['columns']
  kind: WorkbookList['kind']
  /** The register's own exports, all together. What comes into an empty register is a list like any other. */
  isExport?: true
  lines: ListLine[]
  /** How many more lines its file has. Of what isn't in the register only the first are kept. */
  more?: number
  /** What its name tells where a like list of another name is there: "Appt 12". */
  place?: string
  /** Its lines are in the register. */
  isIn: boolean
  /** The user has said so. */
  answered?: true
  /** It came in by itself beside something else, and the user hasn't said yet that it stays. Until then none of it leaves. */
  isFurther?: true
  /** It has come with other workbooks, which haven't all been read yet. */
  fresh?: true
  /** Only the user can say how its deadlines are written. Nothing of it enters before. */
  dates?: RegisterDates & {
    /** When the user was first asked. Earlier versions don't tell. */
    askedAt?: string
  }
  /** How it writes its dates, if the user had to say so. */
  convention?: DateConvention
  /** The list that it is a copy of. */
  copyOf?: string
  /** How many lines of a copy have a later day than the list. */
  laterDays?: number
  /** These lines are of several firms. One that answers changes its own alone. */
  isOfSeveralFirms?: true
  /** A copy was saved again, while the list wasn't, or has later days than one whose file is gone. */
  goesOn?: true
  /** The actions that went when the list was taken out. They keep their numbers, and come back with it. */
  removed?: ActionEntry[]
}

export interface ListFile {
  path: string
  sheet: string
  savedAt: string
  /** Stands for what it said: another program may touch a file without changing it. */
  said?: string
}

/** A line as its newest file has it. */
export interface ListLine extends RegisterRow {
  /** The number of the action that it is. */
  action?: string
  /** What the register made of it, if the action came of this line. */
  taken?: TakenLine
  /** It is in the list no more. */
  isGone?: true
  /** It left with most of the others, or before this version first read the list: that tells nothing of it. */
  isOver?: true
  /** Somebody has typed it into an older file of the list. */
  isAside?: true
  /** It is to be done again: it was done, had gone, or has a later day. */
  isBack?: true
  /** The day and the firm that the list has given the action last. */
  said?: Pick<RegisterRow, 'deadline' | 'owner'>
}

export type TakenLine = Pick<RegisterRow, 'description' | 'owner' | 'status'> &
  Partial<Pick<RegisterRow, 'tradeCode' | 'deadline'>>

/** The one report in preparation on a site. */
export interface ReportDraft {
  id: string
  phase: 'source' | 'run' | 'sheet' | 'issued'
  source: DraftSource | null
  pastedText: string
  date: IsoDay
  step: number
  detail: string | null
  error: string | null
  failure: string | null
  transcription: Transcription | null
  composition: ReportComposition | null
  frozenReport: FrozenReportRef | null
  pdf: string | null
  pdfError: string | null
  sending: DraftSending
  recording: DraftRecording | null
  /** What was recorded for this report. It stays within reach while another source is chosen. */
  recorded?: RecordedMeeting
  /** The last words that the model was given of a transcript that was too long for it. */
  readUpTo?: string | null
  tutorial?: TutorialProgress
  /** The next report, whose preparation waits while this one is sent after all. */
  beneath?: ReportDraft
}

export type DraftSource = { kind: 'audio'; paths: string[]; label: string } | { kind: 'text'; text: string }

interface RecordedMeeting {
  paths: string[]
  label: string
  seconds: number
}

export interface DraftSending {
  /** A mail is `due` from the issue until its PDF is made. */
  state: 'none' | 'due' | 'in-progress' | 'ok' | 'mail-client' | 'failed'
  n: number
  reason?: string
  /** The last attempt failed, but this one or one before it may have reached the recipients. */
  perhapsSent?: true
}

interface DraftRecording {
  baseName: string
  start: number
  /** Those that have ended. The one that is being recorded has its path already. */
  parts: number
  paths: string[]
  /** How long the filed parts last. */
  seconds?: number
  /** Up to when the sound is written, at least. */
  until?: number
}

export interface FrozenReportRef {
  id: string
  reference: string
  number: number
  language?: Language
  signatory?: Signatory
  operationIds?: string[]
}

export interface TutorialProgress {
  sourceOpened: boolean
  prepared: boolean
  reviewed: boolean
  pdfOpened: boolean
}

export interface Transcription {
  text: string
  /** Times are in seconds from the start of the recording. */
  segments?: { text: string; speaker?: string; start?: number; end?: number }[]
  duration?: number
  /** Where the recording was cut. */
  parts?: { seconds: number }[]
}

export interface ReportComposition {
  report: Report
  newActions: ActionEntry[]
  /**
   * The actions that the meeting came back to. `before` is the day that the register had when it was drafted, '' for none;
   * what was closed by then has no `before`.
   */
  postponed: { ref: string; deadline?: IsoDay; before?: string }[]
}

/** Whether a document is of the version that this system reads. */
export function isCurrentState(value: unknown): value is SiteState {
  return typeof value === 'object' && value !== null && 'version' in value && value.version === STATE_VERSION
}
