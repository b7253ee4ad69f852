import type { CatalogEntry, MailAccount } from '../../bridge/bridgeRecords.ts'
import type { Settings } from '../../core/settings.ts'
import type { SiteState } from '../../core/siteState.ts'

/** The open site's document, and what the window keeps in memory beside it. */
export interface DeskState extends Omit<SiteState, 'version' | 'localFolder'> {
  settings: DeskSettings
  toasts: Toast[]
  /** A tutorial site is "real". */
  mode: 'demo' | 'real'
  /** The sites to choose from, the demonstration site first. */
  catalog: CatalogEntry[]
  indexing: IndexingProgress | null
  /** The open site's folder is away, or cannot be watched. */
  folderLost: boolean
  /** The models' reviews by worksheet id, since the site was loaded. */
  rewrites: Record<string, RewriteStatus>
  /** Worksheets that were edited by hand since the site was loaded: no model rewrites them. */
  protected: string[]
  /** The state belongs to a loaded site and may be saved. */
  ready: boolean
  frozen: FrozenReason
  microsoftAccount: MailAccount | null
  /** The names of the files that lie where the open site's reports are filed. */
  filedReports: string[]
  /** The user chose to work without a model on this machine. */
  modelDeclined: boolean
  /** The invitation that follows the first report issued on this machine, while it is owed. */
  firstIssued: FirstIssuedInvitation | null
}

/** The settings as the main part returned them, and the demonstration site's linked folder. */
export interface DeskSettings extends Settings {
  localFolder: string | null
}

/**
 * Why the open site is read-only: its document is of another version, the site is archived, or the main part is changing
 * what is stored of it.
 */
export type FrozenReason = null | 'newer' | 'older' | 'archived' | 'changing'

export interface Toast {
  id: number
  title: string
  kind: 'info' | 'ok' | 'field' | 'email'
  detail?: string
}

/** A running pass over the site's folder. */
export interface IndexingProgress {
  rank: number
  total: number
  /** How many of the files were new to the dossier. */
  added: number
  /** How many actions their registers brought. */
  imported: number
  /** To these the coordinator's own list has given another day or another firm. */
  followed?: string[]
}

export interface RewriteStatus {
  state: 'in-progress' | 'rewritten' | 'failed' | 'kept'
  since: number
  /** In seconds. */
  duration?: number
  model?: string
  reason?: string
  /** It is too long for any model. */
  tooLong?: true
  /** Under way without the user's asking: nothing waits for it. */
  unasked?: true
}

export interface FirstIssuedInvitation {
  siteId: string
  reportId: string
}
