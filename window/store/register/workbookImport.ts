import type { DateConvention, IndexedFile, RegisterDates, RegisterRow } from '../../../core/intakeRecords.ts'
import { refsIn } from '../../../core/search/search.ts'
import type { HeldRegister, RegisterDecision } from '../../../core/siteState.ts'
import { wordingFor } from '../../../core/wording/wording.ts'
import { actionsOfRows } from '../../../core/workbook/knownRows.ts'
import { applyDateConvention, readDateConvention } from '../../../core/workbook/workbookDates.ts'
import { journal } from '../journal.ts'
import { currentLanguage, t } from '../language.ts'
import { knownRefs } from '../siteContext.ts'
import { type DeskState, edit } from '../state.ts'
import { importRegisterInto, settleRows } from './importedRows.ts'

// Registers that are kept in workbooks. Their rows join the site's register once. What only the user can tell is asked in
// the register's view, and nothing of it enters before the answer: how a workbook writes its dates, and whether a list in
// it is one of actions. The second answer holds for the list wherever it is met again.

/** Takes over a workbook that arrives, or holds it. Answers how many actions came with it. Part of a write. */
export function takeRegister(state: DeskState, file: IndexedFile, whileReading = false): number {
  reconcileHeld(state, file)
  const { rows, dates } = registerIn(state, file)
  if (rows.length === 0 || dates) return 0
  return importOnce(state, file, rows, whileReading)
}

/** What of a workbook is for the register, by all that the user has said of its lists. */
function registerIn(
  { listAnswers }: Pick<DeskState, 'listAnswers'>,
  { register = [], registerDates, doubtful = [] }: IndexedFile,
): { rows: RegisterRow[]; dates: RegisterDates | undefined; open: RegisterRow[] } {
  const answerOn = (row: RegisterRow) => listAnswers.find(({ list }) => list === row.list)?.isRegister
  const accepted = doubtful.filter(answerOn)
  const rows = [...register.filter((row) => answerOn(row) !== false), ...accepted]
  return {
    rows,
    dates: accepted.length > 0 ? openDates(rows) : registerDates,
    open: doubtful.filter((row) => answerOn(row) === undefined),
  }
}

function openDates(rows: RegisterRow[]): RegisterDates | undefined {
  const dates = readDateConvention(rows)
  return dates.kind === 'undecidable' ? dates : undefined
}

/** Holds what nobody has settled yet of a workbook, and lifts the holds of its earlier state. Part of a write. */
export function reconcileHeld(state: DeskState, file: IndexedFile): void {
  if (state.heldRegisters.some((held) => held.path === file.path)) {
    state.heldRegisters = state.heldRegisters.filter((held) => held.path !== file.path)
  }
  const { rows, dates, open } = registerIn(state, file)
  if (dates && rows.length > 0 && !decisionOn(state, file.path, rows)) holdForDates(state, file, rows, dates)
  for (const list of Map.groupBy(open, (row) => row.list).values()) {
    const samples = list.slice(0, 2).map(({ description }) => description)
    hold(state, file, { rows: list, reason: 'doubtful', samples, date: file.date })
  }
}

type Held = Pick<HeldRegister, 'rows' | 'reason' | 'samples' | 'date'>

function holdForDates(
  state: DeskState,
  file: Pick<IndexedFile, 'path' | 'name'>,
  rows: RegisterRow[],
  { reason, samples }: RegisterDates,
): void {
  hold(state, file, { rows, reason, samples })
}

function hold(state: DeskState, { path, name }: Pick<IndexedFile, 'path' | 'name'>, held: Held): void {
  const count = held.rows.length
  state.heldRegisters = [...state.heldRegisters, { path, file: name, revision: revisionOfRows(held.rows), ...held }]
  journal(state, {
    kind: 'dossier',
    title: t(held.reason === 'doubtful' ? 'store.journal.listHeld' : 'store.journal.registerHeld', {
      file: name,
      count,
    }),
    detail: held.samples.join(' · '),
    tools: ['Indexeur'],
  })
}

/** The user says how a held workbook writes its dates, or sets it aside. Answers how many actions were imported. */
export function resolveHeldRegister(path: string, convention: DateConvention | null): number {
  const imported = edit((state) => {
    const held = state.heldRegisters.find((entry) => entry.path === path && entry.reason !== 'doubtful')
    if (!held) return 0
    state.heldRegisters = state.heldRegisters.filter((entry) => entry !== held)
    const file = { path, name: held.file }
    const count = convention ? importOnce(state, file, applyDateConvention(held.rows, convention)) : 0
    if (!convention) {
      decide(state, { path, revision: held.revision, answer: 'dismissed' })
      journalDismissed(state, held.file)
    }
    describe(state, file, held.rows, convention ? 'imported' : 'dismissed')
    return count
  })
  return imported ?? 0
}

/**
 * The user says whether a doubtful list is one of actions, in every workbook that holds it. Answers how many actions were
 * imported.
 */
export function answerList(list: string, isRegister: boolean): number {
  const imported = edit((state) => {
    const asked = state.heldRegisters.filter((held) => listOf(held) === list)
    state.heldRegisters = state.heldRegisters.filter((held) => !asked.includes(held))
    state.listAnswers = [...state.listAnswers.filter((answer) => answer.list !== list), { list, isRegister }]
    let count = 0
    for (const { path, file: name, rows, date } of asked) {
      const file = { path, name, date }
      const dates = isRegister && openDates(rows)
      if (!isRegister) journalDismissed(state, name)
      else if (dates) holdForDates(state, file, rows, dates)
      else count += importOnce(state, file, rows, true)
      if (isRegister) describe(state, file, rows, dates ? 'held' : 'imported')
    }
    if (!state.indexing) settleRows(state)
    return count
  })
  return imported ?? 0
}

/** The doubtful list that a workbook is held for. */
export function listOf({ reason, rows }: HeldRegister): string | undefined {
  return reason === 'doubtful' ? rows[0]?.list : undefined
}

function journalDismissed(state: DeskState, file: string): void {
  journal(state, {
    kind: 'dossier',
    title: t('store.journal.registerDismissed', { file }),
    detail: file,
    tools: ['Indexeur'],
  })
}

function describe(
  state: DeskState,
  { path, name }: Pick<IndexedFile, 'path' | 'name'>,
  rows: RegisterRow[],
  answer: RegisterDecision['answer'] | 'held',
): void {
  const text = summary(state, path, rows, name, answer)
  const refs = refsIn(text, knownRefs(state))
  state.pieces = state.pieces.map((piece) => (piece.href === path ? { ...piece, text, refs } : piece))
}

/** What the dossier says of a workbook register; nothing for another file. */
export function registerText(
  state: Pick<DeskState, 'registerDecisions' | 'listAnswers' | 'actions'>,
  file: IndexedFile,
): string | undefined {
  const { path, name } = file
  const { rows, dates } = registerIn(state, file)
  if (rows.length === 0) return undefined
  return summary(state, path, rows, name, dates ? (decisionOn(state, path, rows)?.answer ?? 'held') : 'imported')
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
function importOnce(
  state: DeskState,
  { path, name, date }: Pick<IndexedFile, 'path' | 'name'> & { date?: string | undefined },
  rows: RegisterRow[],
  whileReading = false,
): number {
  const revision = revisionOfRows(rows)
  const isImported = (entry: RegisterDecision) =>
    entry.path === path && entry.answer === 'imported' && entry.revision === revision
  if (state.registerDecisions.some(isImported)) return 0
  const count = importRegisterInto(state, rows, name, path, whileReading ? date : undefined)
  decide(state, { path, revision, answer: 'imported' })
  return count
}

/** Under which references the register holds the numbered rows of a workbook, as it was imported. */
export function registerRefs({ actions, registerDecisions }: DeskState, path: string): Map<string, string> {
  const decision = registerDecisions.find((entry) => entry.path === path && entry.answer === 'imported')
  const rows = decision ? rowsOfRevision(decision.revision) : []
  const became = actionsOfRows(actions, rows, path)
  return new Map(rows.flatMap(({ ref }, at) => (ref && became[at] ? [[ref, became[at].ref]] : [])))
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

function rowsOfRevision(revision: string): RegisterRow[] {
  return revision.split(ROW_END).map((row) => {
    const [ref = '', description = '', owner = '', tradeCode = '', status, deadlineCell = ''] = row.split(CELL_END)
    return {
      ref,
      description,
      owner,
      tradeCode,
      status: status === 'closed' ? status : 'open',
      deadline: '',
      deadlineCell,
    }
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
