import type { RegisterRow } from '../../../core/intakeRecords.ts'
import type { ActionEntry } from '../../../core/records.ts'
import { actionId, nextActionRef } from '../../../core/register/register.ts'
import { refsIn } from '../../../core/search/search.ts'
import { actionsOfRows } from '../../../core/workbook/knownRows.ts'
import { isLater } from '../../../core/workbook/listStates.ts'
import { journal } from '../journal.ts'
import { t } from '../language.ts'
import type { DeskState } from '../state.ts'
import { stakeholderFor } from './stakeholders.ts'

/**
 * Adds the rows that the register does not hold yet. `since` names their workbook. `written` tells when it was written,
 * while the folder is being read: of several states of a list that come together, the newest holds. Part of a write.
 */
export function importRegisterInto(
  state: DeskState,
  rows: RegisterRow[],
  since: string,
  path: string,
  written?: string,
): number {
  giveWay(state, rows)
  const originOf = (row: RegisterRow) => origin(row, path, written)
  const known = actionsOfRows(state.actions, rows, path)
  const followed = new Map(known.flatMap((action, at) => (action ? [[action, rows[at]!]] : [])))
  const current = state.actions.map((action) => {
    const row = followed.get(action)
    return row ? follow(state, action, row, originOf(row)) : action
  })
  if (current.some((action, at) => action !== state.actions[at])) state.actions = current

  const refs = new Set(state.actions.map(({ ref }) => ref))
  let free = nextActionRef([...state.actions, ...rows])
  const added: ActionEntry[] = []
  for (const row of rows.filter((_, at) => !known[at])) {
    const ref = row.ref && !refs.has(row.ref) ? row.ref : free
    if (ref === free) free = nextActionRef([{ ref }])
    refs.add(ref)
    added.push({
      id: actionId(state.site.id, ref),
      siteId: state.site.id,
      ref,
      ...contentOf(state, row),
      openedInReport: 0,
      postponements: [],
      source: 'meeting',
      fromRow: originOf(row),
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

type Origin = NonNullable<ActionEntry['fromRow']>

function origin(
  { ref, description, owner, places, deadline, status }: RegisterRow,
  path: string,
  date?: string,
): Origin {
  const line = { path, ref, description, owner, ...(places && { places }) }
  return date ? { ...line, reading: { date, deadline, status } } : line
}

/** What a row says of its action. */
function contentOf(state: DeskState, { description, tradeCode, owner, deadline, status }: RegisterRow) {
  const stakeholderId = stakeholderFor(state, owner, tradeCode)?.id
  return {
    description,
    tradeCode,
    ...(stakeholderId && { stakeholderId }),
    owner,
    ...(deadline && { deadline }),
    status,
  }
}

/**
 * The register keeps its own version of an action that it holds, and notes how the workbook writes it by now. One that
 * came a moment ago, from an older state of the list, is written anew.
 */
function follow(state: DeskState, action: ActionEntry, row: RegisterRow, now: Origin): ActionEntry {
  const before = action.fromRow
  if (!before?.reading || !now.reading) {
    const { reading: _, ...line } = now
    return isSameLine(before, line) ? action : { ...action, fromRow: line }
  }
  if (!isLater({ path: now.path, date: now.reading.date }, { path: before.path, date: before.reading.date }))
    return action
  if (!isAsRead(action, before)) return { ...action, fromRow: now }
  const { stakeholderId: _, deadline: __, ...kept } = action
  return { ...kept, ...contentOf(state, row), fromRow: now }
}

function isSameLine(before: Origin | undefined, line: Origin): boolean {
  return (
    before?.path === line.path &&
    before.ref === line.ref &&
    before.description === line.description &&
    before.owner === line.owner
  )
}

/** Nobody has changed it since it came. */
function isAsRead({ description, owner, deadline = '', status, postponements }: ActionEntry, row: Origin): boolean {
  const { reading } = row
  return (
    description === row.description &&
    owner === row.owner &&
    deadline === reading?.deadline &&
    status === reading.status &&
    postponements.length === 0
  )
}

/** The folder has been read: from now on the register keeps its own version of what came. Part of a write. */
export function settleRows(state: DeskState): void {
  if (!state.actions.some(({ fromRow }) => fromRow?.reading)) return
  state.actions = state.actions.map((action) => {
    if (!action.fromRow?.reading) return action
    const { reading: _, ...line } = action.fromRow
    return { ...action, fromRow: line }
  })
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
