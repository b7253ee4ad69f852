import type { DateConvention, IndexedFile, RegisterRow } from '../../../core/intakeRecords.ts'
import type { ActionEntry } from '../../../core/records.ts'
import { nextActionRef } from '../../../core/register.ts'
import { refsIn } from '../../../core/search.ts'
import type { HeldRegister, RegisterDecision } from '../../../core/siteState.ts'
import { applyDateConvention } from '../../../core/workbookDates.ts'
import { journal, knownRefs } from '../journal.ts'
import { t } from '../language.ts'
import { type DeskState, edit } from '../state.ts'
import { actionId } from './actions.ts'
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
    const text = summary(held.rows, held.file, convention ? 'imported' : 'dismissed')
    const refs = refsIn(text, knownRefs(state))
    state.pieces = state.pieces.map((piece) => (piece.href === path ? { ...piece, text, refs } : piece))
    return count
  })
  return imported ?? 0
}

/** What the dossier says of a workbook register; nothing for another file. */
export function registerText(
  state: Pick<DeskState, 'registerDecisions'>,
  { path, name, register, registerDates }: IndexedFile,
): string | undefined {
  if (!register?.length) return undefined
  return summary(register, name, registerDates ? (decisionOn(state, path, register)?.answer ?? 'held') : 'imported')
}

function summary(rows: RegisterRow[], file: string, answer: RegisterDecision['answer'] | 'held'): string {
  const count = rows.length
  if (answer === 'held') return t('store.piece.registerHeld', { count })
  if (answer === 'dismissed') return t('store.journal.registerDismissed', { file })
  const refs = rows.flatMap(({ ref }) => ref || []).join(', ')
  return refs ? t('store.piece.registerImported', { count, refs }) : t('store.piece.registerLines', { count })
}

/** Imports a workbook's rows, unless it stands as it did when they were. */
function importOnce(state: DeskState, path: string, file: string, rows: RegisterRow[]): number {
  const revision = revisionOfRows(rows)
  const isImported = (entry: RegisterDecision) =>
    entry.path === path && entry.answer === 'imported' && entry.revision === revision
  if (state.registerDecisions.some(isImported)) return 0
  const count = importRegisterInto(state, rows, file)
  decide(state, { path, revision, answer: 'imported' })
  return count
}

/** Adds the rows that the register does not hold yet. `since` names their workbook. Part of a write. */
export function importRegisterInto(state: DeskState, rows: RegisterRow[], since: string): number {
  const refs = new Set(state.actions.map(({ ref }) => ref))
  const isHeld = rowsHeld(state, rows)
  /** Holds the highest reference; the whole register is not asked at each row. */
  let numbered: Pick<ActionEntry, 'ref'>[] = [...state.actions]
  const added: ActionEntry[] = []
  for (const row of rows) {
    if (row.ref ? refs.has(row.ref) : isHeld(row)) continue
    const ref = row.ref || nextActionRef(numbered)
    if (row.ref) numbered.push(row)
    else numbered = [{ ref }]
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
    })
  }
  if (added.length === 0) return 0
  state.actions = [...state.actions, ...added]
  const undated = added.filter(({ deadline }) => !deadline).length
  journal(state, {
    kind: 'dossier',
    title: t('store.journal.registerImported', { count: added.length }),
    detail: [since, ...(undated > 0 ? [t('store.journal.registerUndated', { count: undated })] : [])].join(' · '),
    tools: ['Indexeur'],
  })
  return added.length
}

/**
 * Tells of one row without a reference after the other whether the register holds it. Such a row is known by its words
 * alone, and a list may well say "Porte qui frotte" twenty times: the first one meets the first action of these words, the
 * second one the second. Rows that an earlier workbook brought are held too: the user may have corrected their words in the
 * register since, or saved the workbook under another name.
 */
function rowsHeld({ actions, registerDecisions }: DeskState, rows: RegisterRow[]): (row: RegisterRow) => boolean {
  if (rows.every(({ ref }) => ref)) return () => false
  const named = new Set(rows.map(({ ref }) => ref))
  const inRegister = countLines(actions.filter(({ ref }) => !named.has(ref)))
  const brought = linesBrought(registerDecisions)
  const left = new Map<string, number>()
  return (row) => {
    const line = lineOf(row)
    const count = left.get(line) ?? Math.max(inRegister.get(line) ?? 0, brought.get(line) ?? 0)
    left.set(line, count - 1)
    return count > 0
  }
}

/** How often each line stands in the workbook that holds it most often, for as many decisions as were looked at. */
let known = { decisions: [] as RegisterDecision[], lines: new Map<string, number>() }

function linesBrought(decisions: RegisterDecision[]): Map<string, number> {
  // A folder may hold hundreds of workbooks. Each adds its decision at the end, and only that one is new.
  if (known.decisions.some((entry, at) => entry !== decisions[at])) known = { decisions: [], lines: new Map() }
  const { lines } = known
  for (const { answer, revision } of decisions.slice(known.decisions.length)) {
    if (answer !== 'imported') continue
    for (const [line, count] of countLines(rowsOfRevision(revision))) {
      if (count > (lines.get(line) ?? 0)) lines.set(line, count)
    }
  }
  known.decisions = decisions
  return lines
}

type Line = Pick<RegisterRow, 'description' | 'owner'>

function countLines(entries: Line[]): Map<string, number> {
  const counts = new Map<string, number>()
  for (const entry of entries) {
    const line = lineOf(entry)
    counts.set(line, (counts.get(line) ?? 0) + 1)
  }
  return counts
}

/** Each action is compared with the rows of every workbook. */
const lines = new WeakMap<Line, string>()

/** Whose task it is, and which, however it is spaced and capitalised. */
function lineOf(entry: Line): string {
  let line = lines.get(entry)
  if (line === undefined) {
    const description = entry.description.trim().replace(/\s+/g, ' ').toLowerCase()
    lines.set(entry, (line = `${entry.owner}${CELL_END}${description}`))
  }
  return line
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

/** The rows without a reference. */
function rowsOfRevision(revision: string): Line[] {
  return revision.split(ROW_END).flatMap((row) => {
    const [ref, description = '', owner = ''] = row.split(CELL_END)
    return ref ? [] : { description, owner }
  })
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
