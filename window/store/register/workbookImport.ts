import type { DateConvention, IndexedFile, RegisterRow } from '../../../core/intakeRecords.ts'
import { actionsOfRows } from '../../../core/workbook/knownRows.ts'
import type { ActionEntry } from '../../../core/records.ts'
import { actionId, nextActionRef } from '../../../core/register/register.ts'
import { refsIn } from '../../../core/search/search.ts'
import type { HeldRegister, RegisterDecision } from '../../../core/siteState.ts'
import { wordingFor } from '../../../core/wording/wording.ts'
import { applyDateConvention } from '../../../core/workbook/workbookDates.ts'
import { journal } from '../journal.ts'
import { currentLanguage, t } from '../language.ts'
import { knownRefs } from '../siteContext.ts'
import { type DeskState, edit } from '../state.ts'
import { stakeholderFor } from './stakeholders.ts'

// Registers that are kept in workbooks. Their rows join the site's register once. A workbook whose dates can be read two
// ways is held, and nothing of it enters before the user says how they are written.

/** Takes over a workbook that arrives, or holds it. Answers how many actions came with it. Part of a write. */
export function takeRegister(state: DeskState, file: IndexedFile): number {
  reconcileHeld(state, file)
  if (!file.register?.length || file.registerDates) return 0
  return importOnce(state, file.path, file.name, file.register)
}

/** Holds a workbook whose dates nobody has settled yet, and lifts the hold of its earlier state. Part of a write. */
export function reconcileHeld(state: DeskState, { path, name, register, registerDates }: IndexedFile): void {
  if (state.heldRegisters.some((held) => held.path === path)) {
    state.heldRegisters = state.heldRegisters.filter((held) => held.path !== path)
  }
  if (!registerDates || !register?.length || decisionOn(state, path, register)) return
  const { reason, samples } = registerDates
  const held: HeldRegister = { path, file: name, revision: revisionOfRows(register), reason, samples, rows: register }
  state.heldRegisters = [...state.heldRegisters, held]
  journal(state, {
    kind: 'dossier',
    title: t('store.journal.registerHeld', { file: name, count: register.length }),
    detail: samples.join(' · '),
    tools: ['Indexeur'],
  })
}

/** The user says how a held workbook writes its dates, or sets it aside. Answers how many actions were imported. */
export function resolveHeldRegister(path: string, convention: DateConvention | null): number {
  const imported = edit((state) => {
    const held = state.heldRegisters.find((entry) => entry.path === path)
    if (!held) return 0
    state.heldRegisters = state.heldRegisters.filter((entry) => entry !== held)
    const count = convention ? importOnce(state, path, held.file, applyDateConvention(held.rows, convention)) : 0
    if (!convention) {
      decide(state, { path, revision: held.revision, answer: 'dismissed' })
      journal(state, {
        kind: 'dossier',
        title: t('store.journal.registerDismissed', { file: held.file }),
        detail: held.file,
        tools: ['Indexeur'],
      })
    }
    const text = summary(state, path, held.rows, held.file, convention ? 'imported' : 'dismissed')
    const refs = refsIn(text, knownRefs(state))
    state.pieces = state.pieces.map((piece) => (piece.href === path ? { ...piece, text, refs } : piece))
    return count
  })
  return imported ?? 0
}

/** What the dossier says of a workbook register; nothing for another file. */
export function registerText(
  state: Pick<DeskState, 'registerDecisions' | 'actions'>,
  { path, name, register, registerDates }: IndexedFile,
): string | undefined {
  if (!register?.length) return undefined
  return summary(
    state,
    path,
    register,
    name,
    registerDates ? (decisionOn(state, path, register)?.answer ?? 'held') : 'imported',
  )
}

function summary(
  { actions }: Pick<DeskState, 'actions'>,
  path: string,
  rows: RegisterRow[],
  file: string,
  answer: RegisterDecision['answer'] | 'held',
): string {
  const count = rows.length
  const heading = wordingFor(currentLanguage()).register.workbookHeading
  if (answer === 'held') return t('store.piece.registerHeld', { heading, count })
  if (answer === 'dismissed') return t('store.journal.registerDismissed', { file })
  if (rows.some(({ ref }) => ref)) {
    const refs = actionsOfRows(actions, rows, path).flatMap((action) => action?.ref ?? [])
    return t('store.piece.registerImported', { heading, count, refs: refs.join(', ') })
  }
  return t(rows.some(({ refCell }) => refCell) ? 'store.piece.registerRenumbered' : 'store.piece.registerLines', {
    heading,
    count,
  })
}

/** Imports a workbook's rows, unless it stands as it did when they were. */
function importOnce(state: DeskState, path: string, file: string, rows: RegisterRow[]): number {
  const revision = revisionOfRows(rows)
  const isImported = (entry: RegisterDecision) =>
    entry.path === path && entry.answer === 'imported' && entry.revision === revision
  if (state.registerDecisions.some(isImported)) return 0
  const count = importRegisterInto(state, rows, file, path)
  decide(state, { path, revision, answer: 'imported' })
  return count
}

/** Adds the rows that the register does not hold yet. `since` names their workbook. Part of a write. */
export function importRegisterInto(state: DeskState, rows: RegisterRow[], since: string, path: string): number {
  giveWay(state, rows)
  const known = actionsOfRows(state.actions, rows, path)
  rememberRows(state, known, rows, path)
  const refs = new Set(state.actions.map(({ ref }) => ref))
  let free = nextActionRef([...state.actions, ...rows])
  const added: ActionEntry[] = []
  for (const row of rows.filter((_, at) => !known[at])) {
    const ref = row.ref && !refs.has(row.ref) ? row.ref : free
    if (ref === free) free = nextActionRef([{ ref }])
    refs.add(ref)
    const stakeholderId = stakeholderFor(state, row.owner, row.tradeCode)?.id
    added.push({
      id: actionId(state.site.id, ref),
      siteId: state.site.id,
      ref,
      description: row.description,
      tradeCode: row.tradeCode,
      ...(stakeholderId && { stakeholderId }),
      owner: row.owner,
      openedInReport: 0,
      ...(row.deadline && { deadline: row.deadline }),
      status: row.status,
      postponements: [],
      source: 'meeting',
      fromRow: originOf(row, path),
    })
  }
  if (added.length === 0) return 0
  state.actions = [...state.actions, ...added]
  linkPieces(
    state,
    added.flatMap(({ ref, fromRow }) => (fromRow?.ref === ref ? ref : [])),
  )
  const undated = added.filter(({ deadline }) => !deadline).length
  const renumbered = added.flatMap(({ ref, fromRow }) =>
    fromRow?.ref && fromRow.ref !== ref ? t('store.journal.registerRefTaken', { before: fromRow.ref, ref }) : [],
  )
  journal(state, {
    kind: 'dossier',
    title: t('store.journal.registerImported', { count: added.length }),
    detail: [
      since,
      ...(undated > 0 ? [t('store.journal.registerUndated', { count: undated })] : []),
      ...renumbered,
    ].join(' · '),
    tools: ['Indexeur'],
  })
  return added.length
}

/**
 * A folder is read in no useful order. The numbers that the register has just given to an unnumbered list, and that nobody
 * has used yet, go to the workbook that has always borne them: mails and reports mean its rows.
 */
function giveWay(state: DeskState, rows: RegisterRow[]): void {
  const { actions, lastIndexing, worksheets, reports, activity } = state
  if (lastIndexing || worksheets.length + reports.length + activity.length > 0) return
  const wanted = new Set(rows.map(({ ref }) => ref))
  const numbered = new Set(actions.flatMap(({ fromRow }) => (fromRow?.ref ? fromRow.path : [])))
  const yields = ({ fromRow }: ActionEntry) => !!fromRow && !numbered.has(fromRow.path)
  if (!actions.some((action) => yields(action) && wanted.has(action.ref))) return
  let last = [...actions.filter((action) => !yields(action)), ...rows].map(({ ref }) => ({ ref }))
  state.actions = actions.map((action) => {
    if (!yields(action)) return action
    const ref = nextActionRef(last)
    last = [{ ref }]
    return { ...action, ref, id: actionId(state.site.id, ref) }
  })
}

/** Pieces that came before their register find the actions that they name. */
function linkPieces(state: DeskState, refs: string[]): void {
  if (refs.length === 0) return
  state.pieces = state.pieces.map((piece) => {
    const found = refsIn(`${piece.title} ${piece.text}`, refs).filter((ref) => !piece.refs.includes(ref))
    return found.length > 0 ? { ...piece, refs: [...piece.refs, ...found] } : piece
  })
}

function originOf({ ref, description, owner }: RegisterRow, path: string): ActionEntry['fromRow'] {
  return { path, ref, description, owner }
}

/** The register keeps its own version of a known row, and notes how the workbook writes it by now. */
function rememberRows(state: DeskState, known: (ActionEntry | undefined)[], rows: RegisterRow[], path: string): void {
  const changed = new Map<ActionEntry, ActionEntry>()
  for (const [at, action] of known.entries()) {
    const row = rows[at]!
    const before = action?.fromRow
    if (!action || (before?.ref === row.ref && before.description === row.description && before.owner === row.owner))
      continue
    changed.set(action, { ...action, fromRow: originOf(row, path) })
  }
  if (changed.size > 0) state.actions = state.actions.map((action) => changed.get(action) ?? action)
}

const CELL_END = '\u0001'
const ROW_END = '\u0002'

/** All that the user wrote in the rows, so that any change of theirs shows. */
export function revisionOfRows(rows: RegisterRow[]): string {
  return rows
    .map(({ ref, description, owner, tradeCode, status, deadlineCell = '' }) =>
      [ref, description, owner, tradeCode, status, deadlineCell].join(CELL_END),
    )
    .join(ROW_END)
}

function decisionOn(
  { registerDecisions }: Pick<DeskState, 'registerDecisions'>,
  path: string,
  rows: RegisterRow[],
): RegisterDecision | undefined {
  const revision = revisionOfRows(rows)
  return registerDecisions.find((entry) => entry.path === path && entry.revision === revision)
}

function decide(state: DeskState, decision: RegisterDecision): void {
  state.registerDecisions = [...state.registerDecisions.filter(({ path }) => path !== decision.path), decision]
}
