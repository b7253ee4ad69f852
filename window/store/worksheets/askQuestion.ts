/*
 * Turns questions into worksheets and looks after those that the state holds. An answer is
 * composed by rule, put in front of the list and journalled in one write; a model's review starts
 * only after that write, with the context taken in it. The last answer is remembered per state
 * object, so that one composed ahead is given at once if nothing was written in between. Ask
 * outside any other write: inside one, `edit` queues the change and answers null before it has
 * run.
 */
import { worksheetText } from '../../../core/worksheets/worksheetAsText.ts'
import type { WorkflowId, Worksheet, WorksheetContext } from '../../../core/worksheetRecords.ts'
import { compose } from '../../../core/worksheets/composeWorksheet.ts'
import { bridge } from '../bridge.ts'
import { clockTime, time } from '../interfaceDates.ts'
import { journal } from '../writeJournal.ts'
import { t } from '../interfaceLanguage.ts'
import { treatmentPossible } from '../models/modelStatus.ts'
import { addPiece, nextRef } from '../pieces/addPiece.ts'
import { context } from '../siteContext.ts'
import { type DeskState, edit, getState, set } from '../state.ts'
import { isUntouched, startReview, withoutReview } from './reviewWorksheet.ts'

/** The quick questions: the texts of their label and of the question that they ask. */
export const WORKFLOW_COPY = {
  delta: { label: 'dossier.ask.workflowLabel.delta', question: 'dossier.ask.workflowQuestion.delta' },
  prepare: { label: 'dossier.ask.workflowLabel.prepare', question: 'dossier.ask.workflowQuestion.prepare' },
  outstanding: { label: 'dossier.ask.workflowLabel.outstanding', question: 'dossier.ask.workflowQuestion.outstanding' },
  inconsistencies: {
    label: 'dossier.ask.workflowLabel.inconsistencies',
    question: 'dossier.ask.workflowQuestion.inconsistencies',
  },
  reminders: { label: 'dossier.ask.workflowLabel.reminders', question: 'dossier.ask.workflowQuestion.reminders' },
  compare: { label: 'dossier.ask.workflowLabel.compare', question: 'dossier.ask.workflowQuestion.compare' },
} as const

/** Answers a question by rule, at once, and has a model review the answer where one can. Null on a read-only site. */
export function ask(
  question: string,
  origin: 'question' | 'scheduled' = 'question',
  workflow?: WorkflowId,
): Worksheet | null {
  const asked = edit((state) => {
    const ctx = context(state)
    // The spread makes a new record, so the remembered answer gets neither mark. `workflowChosen`
    // tells a workflow that the caller passed from one that was found from the question.
    const worksheet: Worksheet = {
      ...answerByRule(question, workflow),
      ...(origin === 'scheduled' && { origin }),
      ...(workflow && { workflowChosen: true }),
    }
    state.worksheets = [worksheet, ...state.worksheets]
    const { id, ref, title, readPieces, citations, proposals } = worksheet
    journal(state, {
      kind: origin === 'scheduled' ? 'agent' : 'worksheet',
      title: `${ref} — ${title}`,
      link: { type: 'worksheet', id },
      detail: [
        t('dossier.worksheet.read', { count: readPieces.length }),
        t('dossier.worksheet.cited', { count: citations.length }),
        t('store.journal.proposals', { count: proposals.length }),
      ].join(' · '),
    })
    return { ctx, worksheet }
  })
  if (!asked) return null
  const { ctx, worksheet } = asked
  haveReviewed(ctx, worksheet)
  return worksheet
}

function haveReviewed(ctx: WorksheetContext, worksheet: Worksheet): void {
  // Without the native bridge or a usable model, the answer by rule simply stands.
  if (!bridge().native || !treatmentPossible(getState().settings, 'worksheet')) return
  startReview(worksheet.id, ctx, worksheet, worksheet.origin === 'scheduled')
}

/**
 * Every write replaces the state object that is the key here, so an entry can't be found after a
 * change and nothing has to clear it.
 */
const composed = new WeakMap<DeskState, { question: string; workflow?: WorkflowId; worksheet: Worksheet }>()

/** What the open site answers as it stands. The last answer is remembered until anything changes. */
export function answerByRule(question: string, workflow?: WorkflowId, ref = nextWorksheetRef()): Worksheet {
  // Inside a write this is still the state before it, not the copy being changed. Answers composed
  // ahead are remembered under that one; the copy is a new object and would never find them.
  const state = getState()
  const last = composed.get(state)
  // The ref counts too, since a sheet written anew keeps its old one. The clock time doesn't: a
  // remembered answer keeps the time of its composing.
  if (last?.question === question && last.workflow === workflow && last.worksheet.ref === ref) return last.worksheet
  const worksheet = compose(context(state), question, ref, clockTime(), workflow)
  composed.set(state, { question, workflow, worksheet })
  return worksheet
}

/** Answers a worksheet's question again, in its place, unless the user has begun to work with it. */
export function writeAnew({ id, ref, question, workflow, origin, workflowChosen }: Worksheet): void {
  const written = edit((state) => {
    // Asked of the state being written, as the sheet passed in may come from an earlier one.
    if (!isUntouched(state, id)) return null
    const ctx = context(state)
    const chosen = { ...(origin && { origin }), ...(workflowChosen && { workflowChosen }) }
    // Passing the ref keeps F-001 as F-001; the default would number it after the last sheet.
    const worksheet: Worksheet = { ...answerByRule(question, workflow, ref), ...chosen }
    state.worksheets = state.worksheets.map((sheet) => (sheet.id === id ? worksheet : sheet))
    state.rewrites = withoutReview(state, id)
    return { ctx, worksheet }
  })
  if (written) haveReviewed(written.ctx, written.worksheet)
}

function nextWorksheetRef({ worksheets } = getState()): string {
  // With 2 worksheets the next is F-003; with 999 it is F-1000, as padding never shortens.
  return `F-${String(worksheets.length + 1).padStart(3, '0')}`
}

/** Shows a worksheet that was written elsewhere. */
export function addWorksheet(worksheet: Worksheet): void {
  set((state) => {
    state.worksheets = [worksheet, ...state.worksheets]
  })
}

/** Files a worksheet in the dossier, once, and says so. */
export function archiveWorksheet(id: string): string | null {
  return edit((state) => {
    const worksheet = state.worksheets.find((sheet) => sheet.id === id)
    // Null for an unknown id or a sheet already filed, so that a second call adds no second piece.
    if (!worksheet || worksheet.archived) return null
    const ref = nextRef(state, 'FT')
    addPiece(state, {
      id: `pc-${state.site.id}-${ref.toLowerCase()}`,
      siteId: state.site.id,
      kind: 'worksheet',
      ref,
      title: worksheet.title,
      date: time(state.today),
      meta: t('store.piece.worksheetMeta', { ref: worksheet.ref, count: worksheet.citations.length }),
      author: 'Quillbeam',
      text: worksheetText(worksheet),
      refs: proposedRefs(worksheet),
    })
    state.worksheets = state.worksheets.map((sheet) => (sheet === worksheet ? { ...sheet, archived: true } : sheet))
    return t('store.proposal.filed', { ref })
  })
}

/** The actions that a worksheet would do something with. */
export function proposedRefs({ proposals }: Worksheet): string[] {
  const refs = proposals.flatMap((proposal) => {
    if (proposal.kind === 'reminder') return proposal.refs
    return 'ref' in proposal ? [proposal.ref] : []
  })
  // A reminder for A-001 and A-002 with a closing of A-001 gives A-001, A-002: the first of each
  // stays, in order.
  return [...new Set(refs)]
}
