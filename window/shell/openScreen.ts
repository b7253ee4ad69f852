import { useSyncExternalStore } from 'react'
import type { JournalLink } from '../../core/siteRecords.ts'
import type { Treatment } from '../../core/models/treatments.ts'
import type { WorkflowId } from '../../core/worksheetRecords.ts'
import { bridge } from '../store/bridge.ts'
import { type DeskState, getState } from '../store/state.ts'
import type {
  Beat,
  BeatRequest,
  ConnectEntry,
  ConnectRequest,
  RegisterFocus,
  ReportRequest,
  ViewId,
} from './screenRequests.ts'

// Where the user is, and every way to somewhere else. A button that leads out of its screen calls one of these.

/** What the window shows, and what its views were asked for. */
export interface Screen {
  view: ViewId
  palette: boolean
  beat: Beat | null
  focus: RegisterFocus | null
  report: ReportRequest | null
  /** The connection page stands in front of the view. */
  connect: ConnectRequest | null
  /** The id of the settings section to scroll to. */
  section: string | null
  /** The treatment to open in the settings, after a connection was added for it. */
  treatment: Treatment | null
  termsAccepted: boolean
  consentDismissed: boolean
  /** The release notes were asked for. */
  notes: boolean
  question: Question | null
}

/** What the user has to confirm before something happens. */
export interface Question {
  title: string
  text: string
  /** The button that goes ahead. */
  yes: string
  answer: (yes: boolean) => void
}

let screen: Screen = {
  view: 'dossier',
  palette: false,
  beat: null,
  focus: null,
  report: null,
  connect: null,
  section: null,
  treatment: null,
  termsAccepted: false,
  consentDismissed: false,
  notes: false,
  question: null,
}
let lastRequest = 0
const listeners = new Set<() => void>()

export function getScreen(): Screen {
  return screen
}

export function useScreen(): Screen {
  return useSyncExternalStore(subscribe, getScreen)
}

function subscribe(listener: () => void): () => void {
  listeners.add(listener)
  return () => listeners.delete(listener)
}

export function change(patch: Partial<Screen>): void {
  screen = { ...screen, ...patch }
  for (const listener of listeners) listener()
}

/** Shows a view, in front of which nothing stays. A request that another view was still to see is dropped. */
export function show(view: ViewId, more: Partial<Screen> = {}): void {
  const dropped = { ...(view !== 'register' && { focus: null }), ...(view !== 'reports' && { report: null }) }
  change({ view, connect: null, section: null, ...dropped, ...more })
}

/** The view that really shows: in the application the demonstration site only serves the tutorial. */
export function viewOn({ mode, ready }: Pick<DeskState, 'mode' | 'ready'>, view: ViewId): ViewId {
  const free = view === 'settings' || view === 'literacy' || view === 'tutorial'
  return bridge().native && ready && mode === 'demo' && !free ? 'tutorial' : view
}

export function openSettings(): void {
  show('settings')
}

export function openLiteracy(): void {
  show('literacy')
}

/** The connection page, in front of the view; `treatment` is what the new connection is for. */
export function openConnect(entry: ConnectEntry, treatment?: Treatment): void {
  change({ connect: { entry, ...(treatment && { treatment }) } })
}

/** What the running version brought. */
export function openNotes(): void {
  change({ notes: true })
}

export function openPalette(): void {
  change({ palette: true })
}

/** Hands a request to the dossier view, which comes to the front. */
export function launch(request: BeatRequest): void {
  if (!getState().frozen) show('dossier', { beat: { ...request, n: ++lastRequest } })
}

/** Without a workflow the question's words choose the worksheet, or a model does. */
export function ask(question: string, workflow?: WorkflowId): void {
  launch({ id: 'ask', question, ...(workflow && { workflow }) })
}

export function openPiece(pieceId: string): void {
  launch({ id: 'piece', pieceId })
}

/** Goes where an entry of the journal points. */
export function openLink(link: JournalLink): void {
  if (link.type === 'worksheet') return launch({ id: 'worksheet', worksheetId: link.id })
  if (link.type === 'piece') return openPiece(link.id)
  const request = { n: ++lastRequest, siteId: getState().site.id }
  if (link.type === 'action') show('register', { focus: { id: link.ref, ...request } })
  else show('reports', { report: { id: link.id, ...request } })
}

/** Goes to where a firm's address is given. */
export function openFirm(company: string): void {
  show('register', { focus: { company, n: ++lastRequest, siteId: getState().site.id } })
}

/** Goes to what is asked about the folder's lists. */
export function openLists(): void {
  show('register', { focus: { lists: true, n: ++lastRequest, siteId: getState().site.id } })
}

/** Leaves the connection page; one opened for a treatment leads back to that treatment. */
export function closeConnect(): void {
  const treatment = screen.connect?.treatment
  if (treatment) show('settings', { treatment })
  else change({ connect: null })
}

const TOGGLE_GUARD_MS = 250
let toggledAt = -Infinity

/** One press of the keys may arrive twice, from the menu and from the page. */
export function togglePalette(now = performance.now()): void {
  if (now - toggledAt < TOGGLE_GUARD_MS) return
  toggledAt = now
  change({ palette: !screen.palette })
}

/** Asks the user to confirm. */
export function confirm(question: Omit<Question, 'answer'>): Promise<boolean> {
  return new Promise((resolve) => {
    const answer = (yes: boolean): void => {
      change({ question: null })
      resolve(yes)
    }
    change({ question: { ...question, answer } })
  })
}
