import { CONSENT_REGISTER, RECORDINGS_FOLDER, REPORTS_FOLDER } from '../core/siteFolderNames.ts'
import type {
  FileChangedEvent,
  FileLeftEvent,
  FileIndexedEvent,
  FileJudgedEvent,
  FolderWatchedEvent,
  DossierFile,
  IndexedFile,
  IndexingDoneEvent,
  PieceReading,
} from '../core/intakeRecords.ts'
import type { Commitment, Language } from '../core/siteRecords.ts'
import type { PieceKind } from '../core/pieceKinds.ts'
import type { Treatment } from '../core/models/treatments.ts'
import type { ModelRecord, SavedSettings, Settings } from '../core/settings.ts'
import type { RegisterExportRow } from '../core/register/registerExport.ts'
import type { SiteState } from '../core/siteState.ts'
import type { Worksheet } from '../core/worksheetRecords.ts'
import type { UiEvent } from './measuredEventNames.ts'
import type { ChangeOutcome } from './partialDocument.ts'
import type {
  AccountReading,
  ActivationAnswer,
  AppInfo,
  Bulletin,
  CatalogEntry,
  CommitmentsInput,
  ConnectResult,
  DiagnosticRecord,
  DocumentAnswer,
  ErrorReport,
  FeedbackDraft,
  IssuanceAnnouncement,
  IssuanceRank,
  MailAccount,
  MailFetchResult,
  MailFolder,
  MailLink,
  OutgoingMail,
  MonthlyQuery,
  MonthlyUsage,
  PrintedSite,
  ProbeResult,
  ReportExtraction,
  ReportExtractionInput,
  ReportPrintRequest,
  ReviewContext,
  SiteResult,
  TelemetryStatus,
  TranscriptionResult,
  UpdateState,
} from './bridgeRecords.ts'

// The one list of what the window may ask of the main part. Each operation is declared once: its name, its types and
// the way in which the gateway finds its site and checks its paths. Handlers and callers take their types from here.

/** How a request names its site. */
type SiteRule =
  /** No site. */
  | 'none'
  /** The first argument, taken off before the handler runs. */
  | 'scoped'
  /** The first argument, passed on. */
  | 'byId'
  /** The `siteId` member of the first argument. */
  | 'byPayload'
  /** The first argument, passed on; null means no site. */
  | 'optional'

/** Which checks stand before the handler: all of the gateway's, its journal alone, or only the sender's. */
type Road = 'engine' | 'journal' | 'direct'

/** What the gateway checks of the paths that a request names, once the site's id is taken off. */
type PathRule =
  /** None may lie in another site's folder. */
  | { reads: (...args: any[]) => unknown[] }
  /** The file must also lie in the site's own folder. */
  | { writes: (...args: any[]) => WrittenFile }
  /** The handler checks them itself, or touches none. */
  | 'handler'

/** What the closing of the application means for a request. */
export type Closing =
  /** It waits for one that runs, and lets in no other. */
  | 'waits'
  /** The same, but it lets them in up to the end. */
  | 'admits'
  /** It waits for none. What they only ask of a folder is asked again at the next start, and a share may hang. */
  | 'leaves'

interface WrittenFile {
  dir: string
  folder: string
  name: string
  extension?: string
}

interface Operation<Signature = unknown, Site extends SiteRule = SiteRule> {
  kind: 'request'
  site: Site
  road: Road
  closing: Closing
  paths?: PathRule
  signature?: Signature
}

interface Subscription<Payload = unknown> {
  kind: 'event'
  payload?: Payload
}

const declare =
  <const Site extends SiteRule>(site: Site, road: Road = 'engine', closing: Closing = 'waits') =>
  <Signature>(paths?: PathRule): Operation<Signature, Site> => ({ kind: 'request', site, road, closing, paths })

const onePath: PathRule = { reads: (path: unknown) => [path] }

const request = declare('none')
const scopedRequest = declare('scoped')
const scopedWhileClosing = declare('scoped', 'engine', 'admits')
const siteRequest = declare('byId')
const siteLookup = declare('byId', 'engine', 'leaves')
const payloadRequest = declare('byPayload')
const journalled = declare('none', 'journal')
const direct = declare('none', 'direct')
const event = <Payload>(): Subscription<Payload> => ({ kind: 'event' })

export const operations = {
  // Site documents
  loadState: declare('none', 'engine', 'admits')<(siteId: string) => SiteState | null>(),
  saveState: declare('byId', 'engine', 'admits')<(siteId: string, state: SiteState) => boolean>(),
  deleteState: siteRequest<(siteId: string) => boolean>(),

  // Sites
  listSites: request<() => CatalogEntry[]>(),
  openSite: request<() => SiteResult | null>(),
  createTutorial: request<() => CatalogEntry | null>(),
  archiveSite: request<(id: string, archived: boolean) => SiteResult>(),
  reconnectSite: request<(id: string) => SiteResult>(),
  recordingSite: request<(id: string, active: boolean) => boolean>(),
  /** `anew` when the user wants it: a model is then asked again about what it could not tell. */
  indexSite: siteLookup<(id: string, known?: DossierFile[], anew?: boolean) => { total: number }>(),
  /** Also reads every file that is not among those that the dossier holds. */
  watchSite: siteLookup<(id: string, known: DossierFile[]) => boolean>(),
  renameSite: siteRequest<(id: string, patch: { code: string; name: string }) => boolean>(),
  deleteSite: request<(id: string) => boolean>(),
  exportSite: request<(id: string) => string | null>(),
  exportArchivedRegister: request<(id: string) => string | null>(),
  exportArchivedReport: request<(id: string, reportId: string) => string | null>(),

  // The system and the application
  openFile: request<(path: string) => string>('handler'),
  reveal: request<(path: string) => boolean>('handler'),
  logEntry: declare('none', 'engine', 'admits')<(source: string, message: string) => boolean>(),
  quit: request<() => boolean>(),
  info: direct<() => AppInfo>(),

  // Settings and terms of use
  loadSettings: request<() => Settings>(),
  saveSettings: request<(patch: Partial<SavedSettings>, key?: string | null) => Settings>(),
  acceptTerms: request<(version: string, language: Language) => Settings>(),
  saveTerms: request<(text: string, language: Language) => string | null>(),

  // Models and treatments
  modelConfigured: request<() => boolean>(),
  /** `unasked` when nobody waits for it. */
  rewriteWithModel:
    scopedRequest<
      (siteId: string, ctx: ReviewContext, question: string, draft: Worksheet, unasked?: boolean) => Worksheet
    >(),
  /** Settles when pieces may be asked about again, after an answer was "pending". */
  modelTurn: request<(treatment: Treatment) => void>(),
  prepareReview: siteRequest<(siteId: string) => void>(),
  testModel: request<() => ProbeResult>(),
  signInModel: request<() => ConnectResult>(),
  cancelSignInModel: request<() => { ok: true }>(),
  /** Of a model typed by hand, the name that its provider says it doesn't have. */
  missingModel: request<(model: ModelRecord, key?: string) => string | null>(),
  /** Proposes to a saved connection the treatments that it could take over. */
  proposeConnection: request<(connectionId: string) => { ok: boolean; error?: string }>(),
  activateModel: request<(reviewed: Partial<Record<Treatment, number>>) => ActivationAnswer>(),
  readModelAccount: request<() => AccountReading | null>(),
  demoWithModel: request<() => { draft: Worksheet; rewritten: Worksheet }>(),
  assignTreatment:
    request<(treatment: Treatment, connectionId: string | null, reviewedRevision: number) => ActivationAnswer>(),
  connectModel: request<(text: string, endpoint?: string, expectedProvider?: string) => ConnectResult>(),

  // Reading and dropped files. Null where nothing usable was found; "pending" where the model has to be asked again.
  /** One that no model may see is read on this machine. */
  readPiece: scopedRequest<(siteId: string, path: string, here?: boolean) => PieceReading | null | 'pending'>(onePath),
  judgeKind: scopedRequest<(siteId: string, path: string, text: string) => PieceKind | null | 'pending'>(onePath),
  extractCommitments: scopedRequest<(siteId: string, input: CommitmentsInput) => Commitment[] | null | 'pending'>(),
  readFiles: scopedRequest<(siteId: string, paths: string[]) => IndexedFile[]>({
    reads: (paths: unknown) => (Array.isArray(paths) ? paths.slice(0, 50) : []),
  }),

  // Mail
  composeMail: scopedRequest<(siteId: string, m: OutgoingMail) => boolean>('handler'),
  microsoftAccount: request<() => MailAccount | null>(),
  connectMicrosoft: request<() => MailAccount>(),
  disconnectMicrosoft: request<() => boolean>(),
  mailFolders: request<() => MailFolder[]>(),
  linkMail: siteRequest<(siteId: string, mailLink: MailLink | null) => boolean>(),
  fetchMail: siteRequest<(siteId: string, senders: string[]) => Omit<MailFetchResult, 'error'>>(),
  trackMail: declare('optional')<(siteId: string | null, senders: string[]) => boolean>(),
  sendMail: scopedRequest<(siteId: string, m: OutgoingMail) => boolean>({
    reads: (mail: OutgoingMail) => mail.attachments ?? [],
  }),

  // Recordings and reports
  pickAudio: request<() => string | null>(),
  requestMicrophone: request<() => boolean>(),
  /** With `from`, the bytes follow so many that the recording's file holds already. */
  saveAudio: scopedWhileClosing<
    (siteId: string, dir: string, name: string, bytes: Uint8Array, from?: number) => string
  >({
    writes: (dir: string, name: string) => ({ dir, folder: RECORDINGS_FOLDER, name }),
  }),
  recordConsent: scopedRequest<(siteId: string, dir: string, line: string) => string>({
    writes: (dir: string) => ({ dir, folder: RECORDINGS_FOLDER, name: CONSENT_REGISTER }),
  }),
  transcribe: siteRequest<(siteId: string, path: string) => TranscriptionResult>({
    reads: (_siteId: string, path: unknown) => [path],
  }),
  stopTranscribing: siteRequest<(siteId: string) => void>(),
  extractReport: scopedRequest<(siteId: string, input: ReportExtractionInput) => ReportExtraction>(),
  /** The names of the reports that the site's folder holds where reports are filed. */
  filedReports: siteRequest<(siteId: string) => string[]>(),
  /** The page of a print that closing waits for has yet to ask it. */
  loadReport: declare('none', 'engine', 'admits')<(siteId: string, reportId: string) => PrintedSite | null>(),
  printReport: payloadRequest<(d: ReportPrintRequest) => string>({
    writes: ({ dir, reference }: ReportPrintRequest) => ({
      dir,
      folder: REPORTS_FOLDER,
      name: reference,
      extension: '.pdf',
    }),
  }),
  reportIssued: payloadRequest<(d: IssuanceAnnouncement) => IssuanceRank>('handler'),
  exportRegister: scopedRequest<(siteId: string, rows: RegisterExportRow[], name: string) => string | null>(),

  // The demonstration site's linked folder
  pickFolder: request<() => string | null>(),
  watchFolder: declare('none', 'engine', 'leaves')<() => string | null>(),
  stopWatching: request<() => boolean>(),

  // Updates and security bulletins
  updateState: direct<() => UpdateState>(),
  checkForUpdate: direct<() => UpdateState>(),
  installUpdate: direct<() => boolean>(),
  bulletins: direct<() => Bulletin[]>(),

  // Telemetry, diagnostics, feedback and usage
  telemetryStatus: journalled<() => TelemetryStatus>(),
  telemetryConsent:
    journalled<
      (choice: { usageAnalytics: boolean; errorReports: boolean; source: 'first_launch' | 'settings' }) => Settings
    >(),
  diagnostics: journalled<() => DiagnosticRecord[]>(),
  trackUi: journalled<(event: UiEvent, props?: Record<string, unknown>) => void>(),
  reportError: journalled<(r: ErrorReport) => boolean>(),
  exportDiagnostics: journalled<(includeInstallId: boolean) => { path: string; json: string }>(),
  composeFeedback: journalled<(d: FeedbackDraft) => boolean>('handler'),
  usageMonthly: request<(query: MonthlyQuery) => MonthlyUsage>(),
}

export const subscriptions = {
  onShutdown: event<number>(),
  /** The user's session ends, whatever runs: what is there is stored at once. Answered as the one above. */
  onSessionEnd: event<number>(),
  onShutdownCancelled: event<void>(),
  onFetch: event<MailFetchResult>(),
  onFile: event<FileChangedEvent>(),
  onFileLeft: event<FileLeftEvent>(),
  onIndexed: event<FileIndexedEvent>(),
  onJudged: event<FileJudgedEvent>(),
  onIndexingDone: event<IndexingDoneEvent>(),
  onWatched: event<FolderWatchedEvent>(),
  /** All that had changed in a watched folder while nobody watched it has been told. */
  onCaughtUp: event<{ siteId: string }>(),
  onBeat: event<string>(),
  onUpdate: event<UpdateState>(),
  onBulletins: event<Bulletin[]>(),
}

/**
 * How a site's document travels beneath `loadState` and `saveState` (sendChangedRecords.ts): by itself, its records apart
 * and by their numbers. They pass the same checks, and are no part of the object that the page finds.
 */
export const slices = {
  openDocument: declare('none', 'engine', 'admits')<(siteId: string) => string | null>(),
  readRecords: declare('none', 'engine', 'admits')<(siteId: string, numbers: number[]) => (string | null)[]>(),
  addRecords: declare('byId', 'engine', 'admits')<(siteId: string, records: string[]) => number[]>(),
  saveDocument: declare('byId', 'engine', 'admits')<(siteId: string, document: string) => DocumentAnswer>(),
}

/** Everything that the main part serves. */
export const requests = { ...operations, ...slices }

type Operations = typeof operations
type OperationName = keyof Operations
type Subscriptions = typeof subscriptions
export type SubscriptionName = keyof Subscriptions

export type RequestName = keyof typeof requests

type SignatureOf<Name extends RequestName> =
  (typeof requests)[Name] extends Operation<infer Signature extends (...args: never[]) => unknown, SiteRule>
    ? Signature
    : never
export type PayloadOf<Name extends SubscriptionName> =
  Subscriptions[Name] extends Subscription<infer Payload> ? Payload : never

type Calls<Names extends RequestName> = {
  [Name in Names]: (...args: Parameters<SignatureOf<Name>>) => Promise<Awaited<ReturnType<SignatureOf<Name>>>>
}
/** The road that slices take to the main part. */
export type SliceCalls = Calls<keyof typeof slices>
type Listeners = { [Name in SubscriptionName]: (listener: (payload: PayloadOf<Name>) => void) => () => void }

/** The object that the page finds under `quillbeam`. */
export interface QuillbeamBridge extends Calls<OperationName>, Listeners {
  platform: string
  filePath(file: unknown): string
  shutdownReady(id: number, ok: boolean): void
  /** Changes the stored document of a site that is not open (sendChangedRecords.ts). The store's way to it is `changeSite`. */
  changeState(siteId: string, change: (site: SiteState) => void): Promise<ChangeOutcome>
}

/** The window's one road to the main part; `native` is false in an ordinary browser page. */
export interface Bridge extends QuillbeamBridge {
  native: boolean
}

type WithoutFirst<Args extends unknown[]> = Args extends [unknown, ...infer Rest] ? Rest : []

/** What the main part writes for each operation: the site's id is gone where the gateway takes it off. */
export type Handlers = {
  [Name in RequestName]: (
    ...args: (typeof requests)[Name]['site'] extends 'scoped'
      ? WithoutFirst<Parameters<SignatureOf<Name>>>
      : Parameters<SignatureOf<Name>>
  ) => ReturnType<SignatureOf<Name>> | Promise<ReturnType<SignatureOf<Name>>>
}
