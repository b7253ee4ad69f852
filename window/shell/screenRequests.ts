import type { Treatment } from '../../core/models/treatments.ts'
import type { WorkflowId } from '../../core/worksheetRecords.ts'
import type { TextKey } from '../../locales/text.ts'

// What the window's root asks of a screen, and what a screen asks of it.

const VIEW_IDS = ['dossier', 'register', 'reports', 'inbox', 'journal', 'settings', 'tutorial', 'literacy'] as const
export type ViewId = (typeof VIEW_IDS)[number]

export const VIEWS_TITLE = {
  dossier: 'shell.view.dossier',
  register: 'shell.view.register',
  reports: 'shell.view.reports',
  inbox: 'shell.view.inbox',
  journal: 'shell.view.journal',
  settings: 'shell.view.settings',
  tutorial: 'tutorial.help',
  literacy: 'literacy.title',
} as const satisfies Record<ViewId, TextKey>

export function isView(id: string): id is ViewId {
  return (VIEW_IDS as readonly string[]).includes(id)
}

/** The scenes that play on the demonstration site alone. */
const DEMO_SCENES = ['field', 'email', 'ocr-note', 'ocr-slip', 'pilot', 'agent', 'report'] as const
export type DemoScene = (typeof DEMO_SCENES)[number]

export function isScene(id: string): id is DemoScene {
  return (DEMO_SCENES as readonly string[]).includes(id)
}

export type BeatRequest =
  | { id: 'ask'; question: string; workflow?: WorkflowId }
  | { id: 'piece'; pieceId: string }
  | { id: 'worksheet'; worksheetId: string }
  | { id: 'reset' | 'ocr-note' | 'ocr-slip' | 'agent' | 'pilot' | 'report' }

/** A request to the dossier view, which acts on each number once and then calls `onBeatDone`. */
export type Beat = BeatRequest & { n: number }

/** An action to show in the register. `siteId` is the site that was open when the link was followed. */
export interface ActionFocus {
  /** The action's reference. */
  id: string
  n: number
  siteId: string
}

/** A firm whose address is wanted there. */
export interface FirmFocus {
  company: string
  n: number
  siteId: string
}

/** What is asked about the folder's lists. */
export interface ListsFocus {
  lists: true
  n: number
  siteId: string
}

export type RegisterFocus = ActionFocus | FirmFocus | ListsFocus

/** A report to show in the reports view. */
export interface ReportRequest {
  id: string
  n: number
  siteId: string
}

/** The door through which the user came to the connection page. */
export type ConnectEntry = 'worksheet' | 'first_steps' | 'register' | 'settings'

/** The connection page; `treatment` is what the new connection is for. */
export interface ConnectRequest {
  entry: ConnectEntry
  treatment?: Treatment
}
