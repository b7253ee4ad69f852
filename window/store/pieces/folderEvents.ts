import type {
  FileJudgedEvent,
  FileLeftEvent,
  FileSource,
  IndexedFile,
  IndexingDoneEvent,
} from '../../../core/intakeRecords.ts'
import type { Piece } from '../../../core/siteRecords.ts'
import { isWorkbookPath } from '../../../core/acceptedFiles.ts'
import { inReadingOrder } from '../../../core/workbook/following/readingOrder.ts'
import { DEMO_SITE_ID } from '../../../core/settings.ts'
import { bridge } from '../bridge.ts'
import { isCatchingUp, noteCaughtUp } from '../site/folderProgress.ts'
import { folderUnreachable } from './folderUnreachable.ts'
import { type DeskState, getState, set } from '../state.ts'
import { addFiles } from './addFiles.ts'
import { indexingDone } from './afterFolderReading.ts'
import { applyJudged, retryPendingKinds } from './applyJudgments.ts'
import { filesLeft } from './followMovedFiles.ts'
import { announceNewFiles } from './announceNewFiles.ts'
import { setLocalFolder } from './rereadFolder.ts'

// What the main part tells while it reads folders. A folder of thousands of files comes as thousands of events: they wait
// here in their order, and the site takes them in lots that are few enough and small enough for a fluid window.

const GATHER_MS = 100
/** So long do workbooks that are saved, or moved into the folder, wait for each other: they may be states of one list. */
const TOGETHER_MS = 1000
const LOT_FILES = 200
/** The texts of a lot are searched for references, so their length counts as well. */
const LOT_CHARACTERS = 500_000
/** Comparing a row of a workbook register with the site's own takes as long as searching so much text. */
const ROW_CHARACTERS = 2000

type Arrival =
  | { kind: FileSource; siteId: string | null; file: IndexedFile }
  | { kind: 'left'; siteId: string | null; left: FileLeftEvent }
  | { kind: 'verdict'; siteId: string | null; verdict: FileJudgedEvent }
  | { kind: 'end'; siteId: string; end: IndexingDoneEvent }
  | { kind: 'caughtUp'; siteId: string }

let waiting: Arrival[] = []
let timer: ReturnType<typeof setTimeout> | undefined

/** Brings what happens in folders to the open site, until the answer is called. */
export function followFolders(): () => void {
  const desk = bridge()
  const subscriptions = [
    desk.onFile(({ siteId, file }) => gather({ kind: 'local-folder', siteId, file })),
    desk.onFileLeft((left) => gather({ kind: 'left', siteId: left.siteId, left })),
    desk.onIndexed(({ siteId, file, total }) => {
      if (eventOfOpenSite(getState(), siteId)) showPass(total)
      gather({ kind: 'indexing', siteId, file })
    }),
    desk.onJudged((verdict) => gather({ kind: 'verdict', siteId: verdict.siteId, verdict })),
    desk.onIndexingDone((end) => gather({ kind: 'end', siteId: end.siteId, end })),
    desk.onCaughtUp(({ siteId }) => gather({ kind: 'caughtUp', siteId })),
    desk.onWatched(({ siteId, path, gone }) => {
      if (!eventOfOpenSite(getState(), siteId)) return
      if (gone) return folderUnreachable(path, 'ENOENT')
      set((state) => void (state.folderLost = false), false)
      if (siteId === null) setLocalFolder(path)
    }),
  ]
  return () => {
    for (const off of subscriptions) off()
    while (waiting.length > 0) takeLot()
  }
}

/** Adds many files without holding up the window. */
export async function addGradually(files: IndexedFile[], source: FileSource, siteId: string): Promise<Piece[]> {
  const pieces: Piece[] = []
  for (let rest = files; rest.length > 0;) {
    const count = lotSize(rest)
    pieces.push(...addFiles(rest.slice(0, count), source, siteId))
    rest = rest.slice(count)
    if (rest.length > 0) await new Promise((resolve) => setTimeout(resolve))
  }
  return pieces
}

/** Events without a site are about the folder that is linked to the demonstration site. */
function eventOfOpenSite({ site }: Pick<DeskState, 'site'>, siteId: string | null): boolean {
  return site.id === (siteId ?? DEMO_SITE_ID)
}

function gather(arrival: Arrival): void {
  if (!eventOfOpenSite(getState(), arrival.siteId)) return
  // Neither other files nor what a model says of the first workbook part it from the next ones.
  const isBehind = (one: Arrival) => one.kind === 'verdict' || ('file' in one && !hasWorkbook(one))
  const at = hasWorkbook(arrival) ? waiting.findLastIndex((one) => !isBehind(one)) + 1 : waiting.length
  waiting.splice(at, 0, arrival)
  const isSaved = arrival.kind === 'local-folder' && hasWorkbook(arrival)
  if (isSaved) {
    clearTimeout(timer)
    timer = undefined
  }
  timer ??= setTimeout(takeNext, isSaved ? TOGETHER_MS : GATHER_MS)
}

function hasWorkbook(arrival: Arrival): boolean {
  return 'file' in arrival && isWorkbookPath(arrival.file.path)
}

/** The main part also reads a folder of its own accord, when it is back in its place. */
function showPass(total: number): void {
  if (getState().indexing) return
  set((state) => {
    state.indexing = { rank: 0, total, added: 0, imported: 0 }
  }, false)
}

function takeNext(): void {
  try {
    if (isLotDue()) takeLot()
  } finally {
    timer = isLotDue() ? setTimeout(takeNext) : undefined
  }
}

/** A folder's workbooks come first, and what the newest of them says counts: they wait for each other, and verdicts for them. */
function isLotDue(): boolean {
  const workbooks = workbooksWaiting().length
  const others = waiting.slice(workbooks)
  if (workbooks === 0) return others.length > 0
  const isBeingRead = waiting[0]!.kind === 'indexing' || isCatchingUp()
  return !isBeingRead || others.some(({ kind }) => kind !== 'verdict')
}

/** The workbooks that have come together, as far as nothing else has come since. */
function workbooksWaiting(): IndexedFile[] {
  const [first] = waiting
  const isOther = (arrival: Arrival) =>
    arrival.kind !== first!.kind || arrival.siteId !== first!.siteId || !hasWorkbook(arrival)
  const end = waiting.findIndex(isOther)
  return waiting.slice(0, end < 0 ? waiting.length : end).flatMap((arrival) => ('file' in arrival ? arrival.file : []))
}

/** The first of what waits, with as much of what follows as goes with it. */
function takeLot(): void {
  const { kind, siteId } = waiting[0]!
  const other = waiting.findIndex((arrival) => arrival.kind !== kind || arrival.siteId !== siteId)
  const alike = waiting.slice(0, other < 0 ? LOT_FILES : Math.min(other, LOT_FILES))
  if (kind === 'verdict' || kind === 'end' || kind === 'left' || kind === 'caughtUp') {
    waiting = waiting.slice(alike.length)
    if (!eventOfOpenSite(getState(), siteId)) return
    filesLeft(alike.flatMap((arrival) => (arrival.kind === 'left' ? arrival.left : [])))
    applyJudged(...alike.flatMap((arrival) => (arrival.kind === 'verdict' ? arrival.verdict : [])))
    for (const arrival of alike) if (arrival.kind === 'end') endPass(arrival.end)
    if (kind === 'caughtUp') noteCaughtUp()
    return
  }
  const workbooks = inReadingOrder(workbooksWaiting())
  const files = workbooks.length > 0 ? workbooks : alike.flatMap((arrival) => ('file' in arrival ? arrival.file : []))
  const lot = files.slice(0, lotSize(files))
  const toCome = workbooks.slice(lot.length)
  waiting = [...toCome.map((file) => ({ kind, siteId, file })), ...waiting.slice(lot.length + toCome.length)]
  const pieces = addFiles(lot, kind, siteId ?? DEMO_SITE_ID, toCome)
  if (kind === 'local-folder') announceNewFiles(pieces)
}

function endPass({ total, paths, unread }: IndexingDoneEvent): void {
  // It takes the place of a comparison that was under way.
  noteCaughtUp()
  indexingDone(total, paths, unread)
  retryPendingKinds()
}

/** How many of the files make up a lot. */
function lotSize(files: IndexedFile[]): number {
  let characters = 0
  const full = files.findIndex(({ text, lists = [] }, at) => {
    const rows = lists.reduce((sum, list) => sum + list.rows.length, 0)
    characters += text.length + ROW_CHARACTERS * rows
    return at >= LOT_FILES || characters > LOT_CHARACTERS
  })
  return full < 0 ? files.length : Math.max(full, 1)
}
