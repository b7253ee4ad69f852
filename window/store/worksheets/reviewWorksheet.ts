import { codeIn } from '../../../core/failureCodes.ts'
import type { Worksheet, WorksheetContext } from '../../../core/worksheetRecords.ts'
import { bridge, failureText } from '../bridge.ts'
import { afterNextFrame } from '../afterNextFrame.ts'
import { plainReason } from '../explainFailure.ts'
import { journal } from '../writeJournal.ts'
import { t } from '../interfaceLanguage.ts'
import { modelIdentity, noteModelCall, treatmentPossible } from '../models/modelStatus.ts'
import { saveOpenSite } from '../autosave.ts'
import { context } from '../siteContext.ts'
import { type DeskState, getState, type RewriteStatus, set } from '../state.ts'
import { toast } from '../showNotices.ts'
import { isWithdrawn, modelReason } from '../models/explainModelFailure.ts'

// A worksheet is written by rule first. A model may then review it, and its version takes the first one's place unless
// the user has begun to work with that.

/** Has a model review a worksheet, and shows how that goes. */
export function startReview(id: string, ctx: WorksheetContext, worksheet: Worksheet, unasked = false): void {
  const review: RewriteStatus = { state: 'in-progress', since: Date.now(), ...(unasked && { unasked }) }
  set((state) => note(state, id, review), false)
  void finishReview(id, review, askModel(getState().site.id, ctx, worksheet, unasked))
}

/** The main part has the long lists once they are saved, and they are nearly all of a site's size. */
async function askModel(
  siteId: string,
  ctx: WorksheetContext,
  worksheet: Worksheet,
  unasked: boolean,
): Promise<Worksheet> {
  // The first version is drawn before the site is saved: on a large one, all at a stretch would be felt.
  await afterNextFrame()
  // Where the site cannot be saved, which the user is told by itself, they travel after all.
  const isSaved = await saveOpenSite().then(
    () => true,
    () => false,
  )
  const { pieces, offTopic, reports, register, emails, ...rest } = ctx
  return bridge().rewriteWithModel(siteId, isSaved ? rest : ctx, worksheet.question, worksheet, unasked)
}

async function finishReview(id: string, review: RewriteStatus, answer: Promise<Worksheet>): Promise<void> {
  const identity = modelIdentity(getState().settings.model)
  try {
    const rewritten = await answer
    // Taking in a long one and showing it are not done at a stretch either.
    await afterNextFrame()
    if (!isAwaited(id, review)) return
    replaceWorksheet(id, rewritten)
    noteModelCall(true, undefined, identity)
  } catch (error) {
    if (!isAwaited(id, review)) return
    const code = codeIn(failureText(error))
    if (code === 'app_closing') return forget(id)
    if (code === 'worksheet_incomplete') {
      const reason = plainReason(code)
      return set((state) => note(state, id, { state: 'kept', since: review.since, ...(reason && { reason }) }))
    }
    const reason = modelReason(error)
    const tooLong = code === 'worksheet_too_long'
    set((state) => note(state, id, { state: 'failed', since: review.since, reason, ...(tooLong && { tooLong }) }))
    if (tooLong || isWithdrawn(error)) return
    noteModelCall(false, reason, identity)
    toast(t('store.toast.modelDown'), t('store.toast.modelDownDetail', { reason }))
  }
}

/** Another site may be open by now, or the same one read-only. */
function isAwaited(id: string, review: RewriteStatus): boolean {
  const { rewrites, frozen } = getState()
  if (rewrites[id] !== review) return false
  if (frozen) forget(id)
  return !frozen
}

function forget(id: string): void {
  set((state) => void (state.rewrites = withoutReview(state, id)), false)
}

/** An answer that is still under way is awaited no more. */
export function withoutReview({ rewrites }: Pick<DeskState, 'rewrites'>, id: string): DeskState['rewrites'] {
  const { [id]: _, ...others } = rewrites
  return others
}

function note(state: DeskState, id: string, status: RewriteStatus): void {
  state.rewrites = { ...state.rewrites, [id]: status }
}

export function worksheetRewritable(state: DeskState, id: string): boolean {
  const review = state.rewrites[id]
  return review?.state !== 'in-progress' && !review?.tooLong && isUntouched(state, id)
}

/** Whether the user has done nothing with a worksheet yet. */
export function isUntouched(state: DeskState, id: string): boolean {
  const worksheet = state.worksheets.find((sheet) => sheet.id === id)
  return !!worksheet && !reasonToKeep(state, worksheet)
}

/** Has a model review a worksheet because the user asks for it. */
export function reviewWorksheet(id: string): void {
  const state = getState()
  const worksheet = state.worksheets.find((sheet) => sheet.id === id)
  if (!worksheet || !bridge().native || !treatmentPossible(state.settings, 'worksheet')) return
  if (worksheetRewritable(state, id)) startReview(id, context(state), worksheet)
}

/** The user has begun to edit a worksheet: no model replaces it any more. */
export function protectWorksheet(id: string): void {
  if (getState().protected.includes(id)) return
  set((state) => {
    state.protected = [...state.protected, id]
  }, false)
}

/** Puts a model's version in the place of the first one, unless the user has already worked with that. */
export function replaceWorksheet(id: string, rewritten: Worksheet): void {
  set((state) => {
    const first = state.worksheets.find((sheet) => sheet.id === id)
    if (!first) return
    const since = state.rewrites[id]?.since ?? Date.now()
    const reason = reasonToKeep(state, first)
    if (reason) return note(state, id, { state: 'kept', since, reason })

    const { ref, model, citations, proposals } = rewritten
    state.worksheets = state.worksheets.map((sheet) =>
      sheet === first ? { ...rewritten, createdAt: first.createdAt } : sheet,
    )
    const duration = Math.max(1, Math.round((Date.now() - since) / 1000))
    note(state, id, { state: 'rewritten', since, duration, ...(model && { model }) })
    journal(state, {
      kind: 'worksheet',
      title: t('store.journal.worksheetRewritten', { ref }),
      link: { type: 'worksheet', id },
      detail: t('store.journal.worksheetRewrittenDetail', {
        cited: citations.length,
        proposals: proposals.length,
        model: model ?? '',
      }),
      tools: [model ?? t('store.tool.model')],
    })
  })
}

/** What the user did with the first version, in words; nothing yet, where it may be replaced. */
function reasonToKeep(state: DeskState, { id, archived, proposals }: Worksheet): string | undefined {
  if (archived) return t('store.rewrite.keptArchived')
  if (state.protected.includes(id) || proposals.some(({ edited }) => edited)) return t('store.rewrite.keptEdited')
  // A reminder that may have left is proposed again, and only its result warns against sending it twice.
  if (proposals.some(({ status, result }) => status !== 'proposed' || result)) return t('store.rewrite.keptHandled')
}
