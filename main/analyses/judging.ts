import type { CatalogEntry } from '../../bridge/records.ts'
import { revisionOf } from '../../core/fileRevision.ts'
import { COMMITMENT_DAYS } from '../../core/files.ts'
import type { IndexedFile, JudgedPatch } from '../../core/intakeRecords.ts'
import type { PieceKind } from '../../core/records.ts'
import { base, isEngineRunning, send } from '../app/engine.ts'
import { logEntry } from '../app/log.ts'
import { shutdownWork } from '../app/shutdown.ts'
import { forTreatment } from '../models/operation.ts'
import { askedOf, judgeable, judgedPatch, judgeIndexedFile, judgeKind, JudgmentFailed, MIN_TEXT } from './files.ts'
import type { JudgedSite } from './judgments/files.ts'
import { analyse, codeOf } from './operation.ts'
import { recentRefusal } from './refusedKeys.ts'

// Files are judged in the background, two at a time. A complete judgment is stored under the file's revision, so that no
// question is asked twice; whatever was cut short is asked again at the next pass.

const TREATMENT = 'commitment_extraction'
const DAY_MS = 86_400_000

interface Judging {
  id: string
  siteId: string | null
  site: JudgedSite | undefined
  revision: string
  file: IndexedFile
  /** Of the pass or the watch that handed the file over last. */
  stillWanted: () => boolean
}

const judgeQueue = limiter(2)
/** What waits or runs, by the id of its judgment. */
const judging = new Map<string, Judging>()
/** The revision of each file that was handed over last: a verdict on an earlier one must not follow it. */
const latestSent = new Map<string, string>()
/** What stops one file stops thousands: it is journalled once, until a file gets through. */
let lastFailure = ''

/** What a model finds out about the file goes to the window as `onJudged`. A null site is the linked folder. */
export function judgeLater(
  file: IndexedFile,
  siteId: string | null,
  stillWanted: () => boolean,
  pass: 'index' | 'watch' = 'watch',
): void {
  const revision = revisionOf(file)
  latestSent.set(keyOf(siteId, file.path), revision)
  const entry = siteId === null ? null : base().getDoc<CatalogEntry>('site', siteId)
  const site = entry ? { code: entry.code, name: entry.name } : undefined
  if (entry?.tutorial || (pass === 'index' && tooOldForAPass(file)) || !judgeable(file, site)) return

  const id = keyOf(siteId, revision)
  const stored = base().getDoc<JudgedPatch>('judgment', id)
  if (stored) return tell(siteId, file.path, revision, stored)
  const underWay = judging.get(id)
  if (underWay) {
    // The pass that brought it first may be over by its turn.
    underWay.stillWanted = stillWanted
    return
  }
  enqueue({ id, siteId, site, revision, file: askedOf(file), stillWanted })
}

/** Apart from `judgeLater`, so that nothing that waits holds on to the whole file. */
function enqueue(work: Judging): void {
  const { signal } = shutdownWork
  judging.set(work.id, work)
  void judgeQueue(async () => {
    try {
      if (!signal.aborted && isEngineRunning()) await judge(work)
      lastFailure = ''
    } catch (error) {
      const code = codeOf(error)
      if (!signal.aborted && code !== lastFailure) logEntry('error', 'jugement', code)
      lastFailure = code
    } finally {
      judging.delete(work.id)
    }
  })
}

async function judge(work: Judging): Promise<void> {
  const { id, siteId, site, revision, file } = work
  const config = work.stillWanted() && forTreatment(TREATMENT)
  if (!config || recentRefusal(TREATMENT, config)) return
  let isComplete = true
  const judged = await analyse(
    TREATMENT,
    ({ judge, usage }) => judgeIndexedFile(file, judge, usage, site),
    siteId,
  ).catch((error: unknown) => {
    if (!(error instanceof JudgmentFailed)) throw error
    isComplete = false
    return error.file
  })
  if (!work.stillWanted()) return
  const patch = judgedPatch(file, judged) ?? {}
  if (isComplete) base().putDoc('judgment', id, siteId, patch)
  if (latestSent.get(keyOf(siteId, file.path)) === revision) tell(siteId, file.path, revision, patch)
}

function tell(siteId: string | null, path: string, revision: string, patch: JudgedPatch): void {
  if (Object.keys(patch).length > 0) send('onJudged', { siteId, path, revision, patch })
}

/** A file has changed its place. What was judged of it is kept under its path. */
export function judgmentsFollow(siteId: string | null, from: string, to: string): void {
  base().renameDocs('judgment', `${keyOf(siteId, from)}|`, `${keyOf(siteId, to)}|`)
}

function keyOf(siteId: string | null, name: string): string {
  return `${siteId ?? ''}|${name}`
}

export function tooOldForAPass({ date }: IndexedFile, now = Date.now()): boolean {
  return now - Date.parse(date) > COMMITMENT_DAYS * DAY_MS
}

/** The kind of a piece whose text has only now been read. Null when none is sure enough, nothing when no model answers. */
export async function judgedKind(name: string, text: string): Promise<PieceKind | null | undefined> {
  if (!forTreatment(TREATMENT)) return undefined
  if (text.trim().length < MIN_TEXT) return null
  return analyse(TREATMENT, ({ judge, usage }) => judgeKind(name, text, judge, usage)).catch(() => undefined)
}

/** Lets so many works run at once, and the others in the order in which they came. */
export function limiter(most: number): <Result>(work: () => Promise<Result>) => Promise<Result> {
  const waiting: (() => void)[] = []
  let running = 0
  return async (work) => {
    if (running < most) running++
    else await new Promise<void>((resolve) => waiting.push(resolve))
    try {
      return await work()
    } finally {
      const next = waiting.shift()
      // Thousands may end at once, when their treatment is switched off: other requests get their turn between them.
      if (next) setImmediate(next)
      else running--
    }
  }
}
