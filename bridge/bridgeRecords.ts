import type { ActionEntry, IsoDay, Language, Report, SiteRecord } from '../core/siteRecords.ts'
import type { PieceKind } from '../core/pieceKinds.ts'
import type { Treatment, TreatmentsOutcome } from '../core/models/treatments.ts'
import type { WorksheetContext } from '../core/worksheetRecords.ts'
import type { ModelRecord } from '../core/settings.ts'
import type { SiteState, Transcription } from '../core/siteState.ts'

// The records that only exist to cross the bridge. What both parts also work with lies in core.

/** A site of the catalogue: a folder on the user's disk. */
export interface CatalogEntry {
  id: string
  name: string
  code: string
  /** Null for the demonstration site alone. */
  dir: string | null
  createdAt: string
  tutorial?: true
  archivedAt?: string
  previousDir?: string
  mail?: MailLink | null
  demo?: true
}

export type SiteRefusal = 'busy' | 'conflict' | 'unsupported' | 'unavailable' | 'cancelled'
export type SiteResult = { ok: true; site: CatalogEntry } | { ok: false; reason: SiteRefusal }

export interface AppInfo {
  version: string
  platform: string
  journal: string | null
  locale: string
  /** Where the tutorial's films lie, when they do not come with the application. */
  filmHosting?: string
}

export interface UpdateState {
  current: string
  channel: 'latest' | 'beta'
  outcome: 'unknown' | 'checking' | 'available' | 'up-to-date' | 'error'
  available: string | null
  downloaded: string | null
  checkedAt: string | null
  message: string | null
}

/** A notice about versions with a known problem. */
export interface Bulletin {
  id: string
  date: string
  affects: string
  fr: string
  en: string
  actionFr: string
  actionEn: string
  url?: string
}

export interface MailAccount {
  name: string
  email: string
}

export interface MailLink {
  folderId: string | null
  folderName: string
  inbox: boolean
  account?: string
  delta?: string | null
  lastReceived?: string | null
  fetchedAt?: string | null
  /** Why the mailbox is no longer read since then. */
  failure?: string
  /** Whom the inbox was last asked for. */
  senders?: string[]
  /** The messages that could not be fetched; every fetch tries them again. */
  failed?: MailEntry[]
}

/** A message as the mailbox lists it. */
export interface MailEntry {
  id: string
  subject?: string | null
  receivedDateTime?: string | null
  /** Who wrote it, where the inbox was asked for that. */
  sender?: string
  hasAttachments?: boolean
}

export interface MailFolder {
  id: string
  name: string
  depth: number
  total: number
}

export interface OutgoingMail {
  to: string
  subject: string
  body: string
  kind?: string
  attachments?: string[]
}

export interface MailFetchResult {
  siteId: string
  newCount: number
  /** The files of the new messages in the site's folder, from which they come into the dossier a little later. */
  messages?: string[]
  error?: string
  /** Why the fetch before failed, if it did. */
  before?: string
}

/** How the small test call to a model went. A model that answered, but not what was asked, leaves no `error`. */
export interface ProbeResult {
  ok: boolean
  /** The provider's kind and the model; "—" when nothing was asked. */
  id: string
  ms: number
  error?: string
}

/** A connection that got as far as its test. Only when that passed was anything saved or proposed. */
export interface TestedConnection extends TreatmentsOutcome {
  ok: boolean
  model: ModelRecord
  models: string[]
  test: ProbeResult
  error?: string
}

export type ConnectResult = TestedConnection | { ok: false; error: string }

export type ActivationAnswer = { ok: true; activated: Treatment[] } | { ok: false; error: string }

/** What the router says of an account and of its key, in US dollars. */
export interface AccountReading {
  balance: number | null
  keyLimit: 'uncapped' | number | null
  keyRemaining: number | null
  keyUsage: number | null
  readBalance: boolean
  readKey: boolean
  readAt: string
}

/** What a worksheet is reviewed against. A list that is left out is the saved one: the texts of a site need not travel. */
export type ReviewContext = Omit<WorksheetContext, SavedList> & Partial<Pick<WorksheetContext, SavedList>>

type SavedList = 'pieces' | 'offTopic' | 'reports' | 'register' | 'emails'

export interface CommitmentsInput {
  language: Language
  today: IsoDay
  site: Pick<SiteRecord, 'code' | 'name' | 'commune'>
  piece: { ref: string; kind: PieceKind; title: string; date: string; text: string; author?: string }
  register: Pick<ActionEntry, 'ref' | 'description' | 'owner' | 'tradeCode' | 'status' | 'deadline'>[]
  stakeholders: { company: string; contact: string; tradeCode: string }[]
  trades: { code: string; label: string }[]
  /** The text is what was added to the piece since it was last looked at, and may be short. */
  isAddition?: true
}

export interface ReportExtractionInput {
  transcript: string
  language: Language
  today: IsoDay
  openRegister: { ref: string; description: string; owner?: string }[]
  /** Who is who. */
  stakeholders?: CommitmentsInput['stakeholders']
}

export type { ReportExtraction } from '../core/reports/draftFromMeeting.ts'

/** What the page that prints needs of a site, and none of its dossier. */
export interface PrintedSite extends Pick<SiteState, 'firm' | 'site' | 'today'> {
  report: Report | null
  /** Only for a report that froze none. */
  actions: ActionEntry[]
}

export interface TranscriptionResult extends Transcription {
  /** By which the report's PDF finds the models that worked on it. */
  operationId: string
}

export interface ReportPrintRequest {
  siteId: string
  reportId: string
  dir: string
  reference: string
  locale?: Language
  operationIds?: string[]
  validatedBy?: string
}

export interface IssuanceAnnouncement {
  siteId: string
  reportId: string
  dir: string
}
export interface IssuanceRank {
  ordinal: 'first' | 'second' | 'later' | null
  count: number
}

export interface TelemetryStatus {
  configured: boolean
  installId: string | null
  queued: number
  lastSentAt: string | null
  lastError: string | null
}

/** Something that went wrong, as this machine remembers it. */
export interface DiagnosticRecord {
  at: string
  process: 'main' | 'renderer' | 'utility' | 'gpu' | 'other'
  kind: 'exception' | 'process_exit' | 'unresponsive' | 'unclean_exit' | 'update_failed'
  type?: string
  code?: string
  /** How many frames of our own code its stack had. */
  frames?: number
  version: string
}

/** An error of the window. */
export interface ErrorReport {
  name: string
  message: string
  stack?: string
  handled: boolean
}

export interface FeedbackDraft {
  kind: string
  channel: string
  message: string
  includeInstallId: boolean
  exportPath: string | null
}

export interface MonthlyQuery {
  from: string
  to: string
  kind?: Treatment | 'connection_test' | null
}

export interface UsageBucket {
  kind: string
  attempts: number
  operations: number
  incomplete: number
  pending: number
  byOutcome: { ok: number; refused: number; interrupted: number; invalid: number; unknown: number }
  inputTokens: number
  outputTokens: number
  cachedInputTokens: number
  cacheCreationInputTokens: number
  reasoningTokens: number
  audioSeconds: number
  audioTokens: number
  reportedCostAmount: number
  reportedCostAttempts: number
}

/** What one model consumed for one kind of work. */
interface ModelUsageBucket extends UsageBucket {
  provider: string
  modelRequested: string
  modelResolved: string
  modelSource: string | null
  audioSecondsSource: string | null
  knownUnits: string[] | null
  billingEndpoint: string | null
}

export interface MonthlyUsage {
  from: string
  to: string
  kind: string | null
  total: UsageBucket
  byKind: UsageBucket[]
  byModel: ModelUsageBucket[]
  unrecorded: number
  retention?: { detailFrom: string; historyFrom: string; monthlyOnly: boolean }
}

/** The numbers of the records that came new with a site's document; or nothing was stored, for it names some that are gone. */
export type DocumentAnswer = { added: number[] } | { missing: number[] }
