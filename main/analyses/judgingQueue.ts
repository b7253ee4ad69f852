import type { CatalogEntry } from '../../bridge/bridgeRecords.ts'
import { revisionOf } from '../../core/fileRevision.ts'
import { COMMITMENT_DAYS } from '../../core/register/commitmentSearchLimits.ts'
import type { IndexedFile, JudgedPatch } from '../../core/intakeRecords.ts'
import { createModelQueue } from '../../core/models/modelQueueOrder.ts'
import type { PieceKind } from '../../core/pieceKinds.ts'
import { base, isEngineRunning, send } from '../app/engine.ts'
import { codeOf, logEntry } from '../app/log.ts'
import { forTreatment } from '../models/callModel.ts'
import { type Asked, somethingChanges } from '../models/modelTurns.ts'
import {
  askedOf,
  judgeable,
  judgedPatch,
  judgeIndexedFile,
  judgeKind,
  JudgmentFailed,
  MIN_TEXT,
} from './askAboutFile.ts'
import type { JudgedSite } from './judgments/mailAboutSite.ts'
import { analyseInTurn, turnOf } from './runAnalysis.ts'
import { forgetOwed, noteOwed, owedTo } from './owedJudgments.ts'

// Files are judged in the background, two at a time. A judgment is stored under the file's revision, so that no question
// is asked twice; what is still to be judged is written down as well, for the next start or visit of the site.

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

/** `unansweredBy` names the model whose answers could not be used: it is not asked about this revision again. */
type StoredJudgment = JudgedPatch & { unansweredBy?: string }

/** A closing that ended the wait for a turn may be called off. */
const judgeQueue = createModelQueue(2, (treatment) => turnOf(treatment).catch(() => somethingChanges(60_000)))
/** What waits or runs, by the id of its judgment. */
const judging = new Map<string, Judging>()
/** The revision of each file that was handed over last: a verdict on an earlier one must not follow it. */
const latestSent = new Map<string, string>()
/** What stops one file stops thousands: it is journalled once, until a file gets through. */
let lastFailure = ''

/**
 * What a model finds out about the file goes to the window as `onJudged`. A null site is the linked folder. A pass that the
 * user has asked for is "anew".
 */
export function judgeLater(
  file: IndexedFile,
  siteId: string | null,
  stillWanted: () => boolean,
  pass: 'index' | 'anew' | 'watch' = 'watch',
): void {
  const revision = revisionOf(file)
  latestSent.set(keyOf(siteId, file.path), revision)
  const entry = siteId === null ? null : base().getDoc<CatalogEntry>('site', siteId)
  const site = entry ? { code: entry.code, name: entry.name } : undefined
  if (entry?.tutorial || (pass !== 'watch' && tooOldForAPass(file)) || !judgeable(file, site)) return

  const id = keyOf(siteId, revision)
  const stored = base().getDoc<StoredJudgment>('judgment', id)
  if (stored) {
    const { unansweredBy, ...patch } = stored
    tell(siteId, file.path, revision, patch)
    if (!unansweredBy || (pass !== 'anew' && unansweredBy === modelName())) return
  }
  const work = { id, siteId, site, revision, file: askedOf(file), stillWanted }
  if (enqueue(work)) noteOwed(work)
}

/** Takes up what was still to be judged when the site was left, or the application ended. */
export function judgeOwed(siteId: string | null, stillWanted: () => boolean): void {
  const entry = siteId === null ? null : base().getDoc<CatalogEntry>('site', siteId)
  const site = entry ? { code: entry.code, name: entry.name } : undefined
  for (const { id, revision, file } of owedTo(siteId)) {
    const key = keyOf(siteId, file.path)
    if (!latestSent.has(key)) latestSent.set(key, revision)
    enqueue({ id, siteId, site, revision, file, stillWanted })
  }
}

/**
 * Apart from `judgeLater`, so that nothing that waits holds on to the whole file. Answers whether it did not wait already.
 */
function enqueue(work: Judging): boolean {
  const { id } = work
  const underWay = judging.get(id)
  if (underWay) {
    // The pass that brought it first may be over by its turn.
    underWay.stillWanted = work.stillWanted
    return false
  }
  judging.set(id, work)
  judgeQueue.add(() => judgeInTurn(work), { name: id, treatment: TREATMENT, date: null })
  return true
}

async function judgeInTurn(work: Judging): Promise<unknown> {
  let asked: unknown
  try {
    if (isEngineRunning()) asked = await judge(work)
    lastFailure = ''
  } catch (error) {
    const code = codeOf(error)
    // A closing may be called off.
    if (code === 'app_closing') return 'pending'
    if (code !== lastFailure) logEntry('error', 'jugement', code)
    lastFailure = code
  }
  if (asked !== 'pending') judging.delete(work.id)
  return asked
}

async function judge(work: Judging): Promise<Asked<IndexedFile> | void> {
  const { id, siteId, site, revision, file } = work
  if (!work.stillWanted()) return
  const model = modelName()
  let judged = file
  const asked = await analyseInTurn(
    TREATMENT,
    id,
    async ({ judge, usage }) => {
      try {
        judged = await judgeIndexedFile(file, judge, usage, site)
      } catch (error) {
        // What was found beside a failure holds.
        if (error instanceof JudgmentFailed) judged = error.file
        throw error
      }
      return judged
    },
    siteId,
  )
  if (!work.stillWanted()) return
  const patch = judgedPatch(file, judged) ?? {}
  if (asked !== 'pending') {
    base().transaction(() => {
      base().putDoc('judgment', id, siteId, asked ? patch : { ...patch, unansweredBy: model })
      forgetOwed(id)
    })
  }
  if (latestSent.get(keyOf(siteId, file.path)) === revision) tell(siteId, file.path, revision, patch)
  return asked
}

function modelName(): string {
  const config = forTreatment(TREATMENT)
  return config ? `${config.kind}:${config.model}` : ''
}

function tell(siteId: string | null, path: string, revision: string, patch: JudgedPatch): void {
  if (Object.keys(patch).length > 0) send('onJudged', { siteId, path, revision, patch })
}

/** A file has changed its place. What was judged of it, or is still to be, is kept under its path. */
export function judgmentsFollow(siteId: string | null, from: string, to: string): void {
  base().renameDocs('judgment', `${keyOf(siteId, from)}|`, `${keyOf(siteId, to)}|`)
  for (const work of judging.values()) {
    if (work.siteId !== siteId || work.file.path !== from) continue
    const revision = to + work.revision.slice(from.length)
    const moved = { ...work, id: keyOf(siteId, revision), revision, file: { ...work.file, path: to } }
    work.stillWanted = () => false
    forgetOwed(work.id)
    latestSent.set(keyOf(siteId, to), revision)
    if (enqueue(moved)) noteOwed(moved)
  }
}

function keyOf(siteId: string | null, name: string): string {
  return `${siteId ?? ''}|${name}`
}

function tooOldForAPass({ date }: IndexedFile, now = Date.now()): boolean {
  return now - Date.parse(date) > COMMITMENT_DAYS * DAY_MS
}

/** The kind of a piece whose text has only now been read. Null when none is sure enough, "pending" when no model answers. */
export async function judgedKind(name: string, text: string): Promise<Asked<PieceKind>> {
  if (!forTreatment(TREATMENT)) return 'pending'
  if (text.trim().length < MIN_TEXT) return null
  return analyseInTurn(TREATMENT, name, ({ judge, usage }) => judgeKind(name, text, judge, usage))
}
