import { useSyncExternalStore } from 'react'
import { fix } from '../../bridge/copyAndCompare.ts'
import type { ActionEntry, ActionView, IsoDay } from '../../core/siteRecords.ts'
import { deriveActionView } from '../../core/register/lateOrDueSoon.ts'
import type { DeskState } from './deskState.ts'
import { seed } from './initialState.ts'

export type * from './deskState.ts'

type Change = (state: DeskState) => void

let state: DeskState = seed()
let writing = false
const waiting: { change: Change; saving: boolean }[] = []
const listeners = new Set<() => void>()
let onSavingWrite = (): void => {}

export function getState(): DeskState {
  return state
}

/** Why nothing of the open site is shown: its document is of another version. */
export function hiddenBy({ frozen }: DeskState): 'newer' | 'older' | null {
  return frozen === 'newer' || frozen === 'older' ? frozen : null
}

/**
 * The one way to change the state. `change` works on a shallow copy and gives each field that it changes a new value;
 * records are replaced, never changed in place, so that a change which throws leaves everything as it was. With `saving`
 * the site is saved afterwards, and nothing happens while it is read-only.
 */
export function set(change: Change, saving = true): void {
  waiting.push({ change, saving })
  // Issued inside another write: it runs after that one and sees its result.
  if (writing) return
  writing = true
  const failures: unknown[] = []
  for (let write = waiting.shift(); write; write = waiting.shift()) {
    try {
      apply(write.change, write.saving)
    } catch (error) {
      failures.push(error)
    }
  }
  writing = false
  if (failures.length > 0) throw failures[0]
}

/** A write that is saved and answers something. Null where it is not made: the site is read-only. */
export function edit<Answer>(change: (state: DeskState) => Answer): Answer | null {
  let answer: Answer | null = null
  set((next) => {
    answer = change(next)
  })
  return answer
}

function apply(change: Change, saving: boolean): void {
  if (saving && state.frozen) return
  const next = { ...state }
  change(next)
  replaceState(next)
  if (saving) onSavingWrite()
}

/** Shows another state whole: another site, or the same one from its start. */
export function replaceState(next: DeskState): void {
  // A record that is changed in place fails here and now, and saving need not look for such changes.
  fix(next)
  state = next
  emit()
}

function emit(): void {
  for (const listener of listeners) listener()
}

/** Called after every write that has to be saved. */
export function whenChanged(save: () => void): void {
  onSavingWrite = save
}

/** A field or a record of the state, or a plain value. The component is drawn again when it becomes another one. */
export function useDesk<Value>(select: (state: DeskState) => Value): Value {
  return useSyncExternalStore(subscribe, () => select(state))
}

/** The open site's register on its day. */
export function useRegister(): ActionView[] {
  return useDesk(registerOf)
}

let register: { actions: ActionEntry[]; today: IsoDay; views: ActionView[] } | undefined
let views = new WeakMap<ActionEntry, ActionView>()

/** Derived anew only for the actions that changed, so that a list draws only their rows again. */
export function registerOf({ actions, today }: Pick<DeskState, 'actions' | 'today'>): ActionView[] {
  if (register?.actions === actions && register.today === today) return register.views
  if (register?.today !== today) views = new WeakMap()
  register = { actions, today, views: actions.map((action) => viewOf(action, today)) }
  return register.views
}

function viewOf(action: ActionEntry, today: IsoDay): ActionView {
  const known = views.get(action)
  if (known) return known
  const view = deriveActionView(action, today)
  views.set(action, view)
  return view
}

function subscribe(listener: () => void): () => void {
  listeners.add(listener)
  return () => listeners.delete(listener)
}
