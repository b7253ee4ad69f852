import { useMemo } from 'react'
import type { Commitment } from '../../../core/siteRecords.ts'
import type { ListFile } from '../../../core/siteState.ts'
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
 * The actions that the dossier says to be done, and that still wait for the user's word; or those that some files have as done,
 * or no longer have.
 */
export function useClosings(files?: readonly Pick<ListFile, 'path'>[], as?: 'done' | 'gone'): Closings {
  const found = useDesk((state) => {
    const { promises, pieces } = waiting(state)
    if (pieces.size === 0) return ''
    const paths = files && new Set(files.map(({ path }) => path))
    const here = state.pieces.filter(({ id, href = '' }) => pieces.has(id) && (!paths || paths.has(href)))
    const closings = new Map(
      here.flatMap(({ commitments = [], file = '' }) =>
        commitments.flatMap((one) => {
          const { disposition, actionRef = '', isGone = false, description } = one
          const isAsked = disposition === 'close-action' && promises.has(one) && (!as || isGone === (as === 'gone'))
          return isAsked ? [[actionRef, { description, file }] as const] : []
        }),
      ),
    )
    const sorted = [...closings].toSorted(([one], [other]) => (one < other ? -1 : 1))
    return JSON.stringify(sorted.map(([ref, { description, file }]) => [ref, description, file]))
  })
  return useMemo(() => {
    const closings = (found ? JSON.parse(found) : []) as [ref: string, said: string, file: string][]
    const [refs, said, names] = [0, 1, 2].map((at) => closings.map((closing) => closing[at]!))
    return { refs: refs!, said: said!, names: [...new Set(names)] }
  }, [found])
}

interface Closings {
  refs: string[]
  /** In the words of whoever says so. */
  said: string[]
  /** The files that say so. */
  names: string[]
}
