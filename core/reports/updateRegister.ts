import type { ActionEntry, IsoDay, Postponement, Report } from '../siteRecords.ts'
import { actionId, nextActionRef, numberOf } from '../register/actionNumbers.ts'
import { continuedLines, type Line } from '../register/continuedLines.ts'
import { isLater } from '../register/daysGivenSince.ts'
import type { ReportComposition } from '../siteState.ts'

interface Register {
  actions: readonly ActionEntry[]
  retired?: readonly Pick<ActionEntry, 'ref'>[]
}

/**
 * New actions as they enter the register. A reference that was taken since the draft gives way to the next free one; an
 * action that the coordinator's own list has brought since is the same one.
 */
export function openedActions({ actions, retired = [] }: Register, newActions: readonly ActionEntry[]): ActionEntry[] {
  const taken = new Set([...actions, ...retired].map(({ ref }) => ref))
  const drafted = Math.min(...newActions.map(numberOf))
  const since = actions.filter((action) => numberOf(action) >= drafted)
  // A list may call the firm otherwise than the meeting did: "DP".
  const firms = new Map(newActions.map(({ stakeholderId, owner }) => [stakeholderId ?? '', owner]))
  const lineOf = ({ description, owner, stakeholderId = '', deadline = '', status }: ActionEntry): Line => {
    return { ref: '', description, owner: (stakeholderId && firms.get(stakeholderId)) || owner, deadline, status }
  }
  const same = continuedLines(newActions.map(lineOf), since.map(lineOf))
  return newActions.map(({ deadline, ...action }, at) => {
    const there = since[same[at] ?? -1]
    if (there) {
      const { openedAfterReport: _, importedAfterReport: __, ...known } = there
      return { ...(deadline && { deadline }), ...known, openedInReport: action.openedInReport }
    }
    let { ref } = action
    while (taken.has(ref)) ref = nextActionRef([{ ref }])
    taken.add(ref)
    return { ...action, ref, id: actionId(action.siteId, ref), ...(deadline && { deadline }) }
  })
}

type Drafted = Pick<ReportComposition, 'postponed'> & { report: Pick<Report, 'date' | 'number'> }

export interface NamedAction {
  ref: string
  /** The day that the meeting gave it. */
  deadline?: IsoDay
  /** It gets another day, or has none to go on with. */
  moves: boolean
  /** The register has given it another day since the meeting, or taken its day away, or has closed it, and that stays. */
  stays?: true
  isClosed?: true
}

/**
 * The actions that a meeting came back to. What was settled there, and closed since the draft, is no longer one of them: no
 * day was named for it.
 */
export function namedAgain(register: readonly ActionEntry[], { report: { date }, postponed }: Drafted): NamedAction[] {
  const actions = new Map(register.map((action) => [action.ref, action]))
  const named = new Map<string, Drafted['postponed'][number]>()
  for (const again of postponed) if (actions.has(again.ref)) named.set(again.ref, { ...named.get(again.ref), ...again })
  return Array.from(named).flatMap(([ref, { deadline, before }]): NamedAction | [] => {
    const { status, deadline: now, postponements, openedAt } = actions.get(ref)!
    if (status === 'closed') {
      const isSettled = before !== undefined && !deadline
      return isSettled ? [] : { ref, ...(deadline && { deadline }), moves: false, stays: true, isClosed: true }
    }
    const { at, saidAt = at, byList }: Partial<Postponement> = postponements.at(-1) ?? { at: openedAt }
    // Of the meeting's own day, what has changed since the draft is newer, and the mail that was agreed to on a later day.
    const hasChanged = before !== undefined && (now ?? '') !== before
    const isSince = hasChanged || (!byList && isLater(at, date))
    const isNewer = isLater(saidAt, date) || (isSince && !isLater(date, saidAt ?? date))
    if (isNewer && deadline && deadline !== now) return { ref, deadline, moves: false, stays: true }
    return { ref, ...(deadline && { deadline }), moves: !now || (deadline ?? now) !== now }
  })
}

/** The register once a meeting has carried its actions over. */
export function carryOver(register: readonly ActionEntry[], drafted: Drafted, reason: string): ActionEntry[] {
  const { number: report, date: saidAt } = drafted.report
  const named = new Map(namedAgain(register, drafted).map((action) => [action.ref, action]))
  return register.map((action) => {
    const again = named.get(action.ref)
    if (!again || again.stays) return action
    const { deadline, moves } = again
    const postponement = { report, saidAt, ...(action.deadline && { previousDeadline: action.deadline }), reason }
    return {
      ...action,
      ...(deadline && { deadline, dayNamedInReport: report }),
      postponements: moves ? [...action.postponements, postponement] : action.postponements,
    }
  })
}
