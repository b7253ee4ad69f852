import type {
  ActionView,
  Firm,
  IsoDay,
  Language,
  MailboxEmail,
  Moment,
  OnlineMeeting,
  Piece,
  Report,
  SiteRecord,
  Stakeholder,
} from './siteRecords.ts'

export type WorkflowId = 'delta' | 'outstanding' | 'reminders' | 'prepare' | 'compare' | 'inconsistencies' | 'question'

/** The answer to one question about a site. */
export interface Worksheet {
  id: string
  ref: string
  siteId: string
  question: string
  workflow: WorkflowId
  title: string
  subtitle?: string
  createdAt: Moment
  readPieces: string[]
  sections: WorksheetSection[]
  citations: WorksheetCitation[]
  proposals: WorksheetProposal[]
  /** "demo" when the builders wrote it, else the id of the model that rewrote it. Scenes of the demonstration name none. */
  model?: string
  /** A model's version with a citation that was not judged, or not borne out. Not each of these is marked. */
  unchecked?: true
  origin?: 'scheduled'
  workflowChosen?: true
  archived?: true
}

export interface WorksheetSection {
  title: string
  blocks: WorksheetBlock[]
}

export type WorksheetBlock =
  | { kind: 'p'; inline: InlineRun[] }
  | { kind: 'list'; items: InlineRun[][] }
  | { kind: 'table'; columns: string[]; rows: InlineRun[][][] }
  | { kind: 'empty'; text: string }

export type InlineRun = string | { cite: number } | { ref: string } | { em: string } | { strong: string }

export interface WorksheetCitation {
  n: number
  pieceId: string
  excerpts: string[]
}

type ProposalStatus = 'proposed' | 'validated' | 'ignored' | 'sent'

/** What a proposal would do, by kind. */
export type ProposalContent =
  | { kind: 'postpone'; ref: string; newDeadline: IsoDay; reason: string }
  | { kind: 'close'; ref: string; reason: string }
  | { kind: 'create'; description: string; tradeCode: string; owner: string; deadline: IsoDay; emailId?: string }
  | {
      kind: 'reminder'
      to: string
      toName: string
      company: string
      subject: string
      body: string
      refs: string[]
      /** What it holds up to its reader, out of the dossier. */
      quoted?: string[]
      /** A model worded it. */
      reworded?: true
    }
  | { kind: 'archive'; title: string; text: string }

export type WorksheetProposal = ProposalContent & {
  id: string
  status: ProposalStatus
  cites: number[]
  result?: string
  /** When this letter left, or may have. */
  sentAt?: Moment
  /** The user has written in this letter. */
  edited?: true
}
export type ProposalKind = WorksheetProposal['kind']

/** What the worksheet builders read. */
export interface WorksheetContext {
  language: Language
  site: SiteRecord
  firm: Firm
  today: IsoDay
  /** Those that answer for the site. */
  pieces: Piece[]
  /** The others: mails about something else, and what came with them. An answer only tells that it left some out. */
  offTopic?: Piece[]
  register: ActionView[]
  reports: Report[]
  emails: MailboxEmail[]
  stakeholders: Stakeholder[]
  teams: OnlineMeeting[]
  processed: ReadonlySet<string>
}

export interface WorksheetHints {
  facts?: JudgedFacts
  preferredPieceId?: string
}

export interface DecisionFact {
  carriedBy: string | null
  operational: boolean
  pending: boolean
  tradeCode: string | null
}

export interface JudgedSentence {
  pieceId: string
  sentence: string
}

export type FactFamily = 'decisions' | 'penalties' | 'pieces' | 'defects' | 'register'

/** What a model judged for one workflow; a missing family is as if nothing had been judged. */
export interface JudgedFacts {
  decisions?: Record<string, DecisionFact>
  penalties?: Record<string, string | null>
  negatives?: Record<string, JudgedSentence | null>
  confirmations?: Record<string, JudgedSentence | null>
  defectContracts?: Record<string, JudgedSentence | null>
  scheduleUpdateRef?: string | null
  basePenalties?: boolean
  actionRef?: string
  read?: FactFamily[]
}

export interface WorksheetHeader {
  title: string
  subtitle?: string
}
