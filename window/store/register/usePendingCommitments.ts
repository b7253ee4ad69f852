import type { Commitment } from '../../../core/siteRecords.ts'
import type { KnownList } from '../../../core/siteState.ts'
import { pendingCommitments } from '../../../core/register/pendingCommitments.ts'
import { type DeskState, registerOf, useDesk } from '../state.ts'

// What the screens show of the promises that wait for the user.

type Inputs = Pick<
  DeskState,
  'today' | 'site' | 'firm' | 'pieces' | 'actions' | 'reports' | 'emails' | 'stakeholders' | 'commitmentsProcessed'
>

let last: { of: Inputs; promises: ReadonlySet<Commitment>; pieces: ReadonlySet<string> } | undefined

/** Worked out anew only when something changed that the rule reads. */
export function waiting(state: Inputs): NonNullable<typeof last> {
  const { today, site, firm, pieces, actions, reports, emails, stakeholders, commitmentsProcessed } = state
  const of = { today, site, firm, pieces, actions, reports, emails, stakeholders, commitmentsProcessed }
  const before = last?.of
  if (last && before && (Object.keys(of) as (keyof Inputs)[]).every((key) => of[key] === before[key])) return last
  const pending = pendingCommitments({ ...of, register: registerOf(state), processed: new Set(commitmentsProcessed) })
  last = {
    of,
    promises: new Set(pending.map(({ commitment, asRead = commitment }) => asRead)),
    pieces: new Set(pending.map(({ piece }) => piece.id)),
  }
  return last
}

/** Tells of each promise of a piece whether it waits. Draws anew only when that changes. */
export function useWaiting(promises: readonly Commitment[]): (promise: Commitment) => boolean {
  const marks = useDesk((state) => promises.map((promise) => Number(waiting(state).promises.has(promise))).join(''))
  return (promise) => marks[promises.indexOf(promise)] === '1'
}

/**
 * The actions that the dossier says to be done, and that still wait for the user's word; or those that the files of one list
 * have as done, or no longer have.
 */
export function useClosings(list?: Pick<KnownList, 'files' | 'lines'>, as?: 'done' | 'gone'): Closings {
  const found = useDesk((state) => {
    const { promises, pieces } = waiting(state)
    if (pieces.size === 0) return ''
    const paths = list && new Set(list.files.map(({ path }) => path))
    const own = list && new Set(list.lines.map(({ action }) => action))
    const here = state.pieces.filter(({ id, href = '' }) => pieces.has(id) && (!paths || paths.has(href)))
    const closings = here.flatMap(({ commitments = [], file = '' }) =>
      commitments.flatMap((one) =>
        one.disposition === 'close-action' &&
        promises.has(one) &&
        (!own || own.has(one.actionRef)) &&
        (!as || (one.isGone ?? false) === (as === 'gone'))
          ? { ref: one.actionRef, file }
          : [],
      ),
    )
    const [refs, names] = [closings.map(({ ref }) => ref), closings.map(({ file }) => file)]
    return [[...new Set(refs)].toSorted().join(' '), ...new Set(names)].join('\n')
  })
  const [refs = '', ...names] = found.split('\n')
  return { refs: refs ? refs.split(' ') : [], names }
}

interface Closings {
  refs: string[]
  /** The files that say so. */
  names: string[]
}
