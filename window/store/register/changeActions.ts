import { isValidIsoDate } from '../../../core/dates.ts'
import { refuse } from '../../../core/failureCodes.ts'
import type { ActionEntry, IsoDay, Moment, Postponement } from '../../../core/siteRecords.ts'
import { nameKey } from '../../../core/register/firmNames.ts'
import { actionId, nextActionRef } from '../../../core/register/actionNumbers.ts'
import { delaysOf } from '../../../core/register/postponedActions.ts'
import { exportRow } from '../../../core/register/registerExport.ts'
import { wordingFor } from '../../../core/wording/wording.ts'
import { bridge } from '../bridge.ts'
import { formatDateShort, time } from '../interfaceDates.ts'
import { activity, journal } from '../writeJournal.ts'
import { documentLanguage, t } from '../interfaceLanguage.ts'
import { type RegisterContext, registerCtx } from '../siteContext.ts'
import { type DeskState, edit, getState } from '../state.ts'
import { toast } from '../showNotices.ts'
import { stakeholderFor, stakeholderOfNew, takeUpActions } from './changeStakeholders.ts'

// How an action is opened, closed and postponed: first for whoever writes into the register, then by the user's hand.

interface NewAction {
  description: string
  tradeCode: string
  owner: string
  deadline?: IsoDay
  source: ActionEntry['source']
  stakeholderId?: string
}

/** Opens an action under the next reference. */
export function createAction(context: RegisterContext, { deadline, ...input }: NewAction): ActionEntry {
  const ref = nextActionRef([...context.actions, ...context.retired])
  const action: ActionEntry = {
    ...input,
    id: actionId(context.siteId, ref),
    siteId: context.siteId,
    ref,
    openedInReport: context.lastReport,
    ...(!context.inMeeting && { openedAfterReport: true, openedAt: time(context.today) }),
    status: 'open',
    postponements: [],
    ...(deadline && { deadline }),
  }
  context.actions.push(action)
  activity(context, 'action-opened', t('store.activity.opened', { ref }), action.description)
  return action
}

/** Opens an action for whomever its owner names: a company that is new to the site joins its stakeholders. Part of a write. */
export function openAction(state: DeskState, input: NewAction): ActionEntry {
  const stakeholder = stakeholderOfNew(state, input)
  const action = createAction(registerCtx(state), { ...input, ...(stakeholder && { stakeholderId: stakeholder.id }) })
  takeUpActions(state)
  return action
}

/** An action that is closed already stays as it is. `at` is when it was said to be done. */
export function closeAction(
  context: RegisterContext,
  ref: string,
  reason = '',
  at: Moment = time(context.today),
): ActionEntry {
  const action = actionOf(context, ref)
  if (action.status === 'closed') return action
  activity(context, 'action-closed', t('store.activity.closed', { ref }), reason)
  return replace(context, {
    ...action,
    status: 'closed',
    closedInReport: context.lastReport,
    ...(!context.inMeeting && { closedAfterReport: true, closedAt: at }),
  })
}

/** Also gives an undated action its first deadline. `saidAt` is when that was promised, if it was before. */
export function postponeAction(
  context: RegisterContext,
  ref: string,
  deadline: IsoDay,
  reason = '',
  saidAt?: IsoDay,
): ActionEntry {
  const action = actionOf(context, ref)
  if (action.status !== 'open') refuse(`action_soldee:${ref}`)
  const postponement = { ...postponementOf(context, action, reason), ...(saidAt && { saidAt }) }
  const date = formatDateShort(deadline).slice(0, 5)
  activity(context, 'action-postponed', t('store.activity.postponed', { ref, date }), reason)
  return replace(context, { ...action, deadline, postponements: [...action.postponements, postponement] })
}

function postponementOf(context: RegisterContext, { deadline }: ActionEntry, reason: string): Postponement {
  return {
    report: context.lastReport,
    ...(!context.inMeeting && { afterReport: true, at: time(context.today) }),
    ...(deadline && { previousDeadline: deadline }),
    ...(reason && { reason }),
  }
}

function actionOf({ actions }: RegisterContext, ref: string): ActionEntry {
  const action = actions.find((entry) => entry.ref === ref)
  if (!action) refuse(`action_unknown:${ref}`)
  return action
}

function replace({ actions }: RegisterContext, action: ActionEntry): ActionEntry {
  actions[actions.findIndex(({ ref }) => ref === action.ref)] = action
  return action
}

interface ActionInput {
  description: string
  owner?: string
  tradeCode?: string
  deadline: string
}

/** Opens an action that was decided outside a meeting. Null without a description or a real deadline. */
export function addAction({ description, owner, tradeCode, deadline }: ActionInput): ActionEntry | null {
  const text = description.trim()
  const day = isValidIsoDate(deadline)
  if (!text || !day) return null
  return edit((state) => {
    const trade = (tradeCode || 'TCE').toUpperCase()
    const name = owner?.trim() || wordingFor(documentLanguage(state.settings)).register.unassignedOwner
    const input = { description: text, tradeCode: trade, owner: name, deadline: day, source: 'manual' } as const
    const action = openAction(state, input)
    journal(state, {
      kind: 'validation',
      title: t('store.journal.openedByHand', { ref: action.ref }),
      link: { type: 'action', ref: action.ref },
      detail: t('store.journal.actionDetail', {
        description: text,
        owner: name,
        trade,
        deadline: formatDateShort(day),
      }),
    })
    return action
  })
}

type Correction = Partial<Pick<ActionEntry, 'description' | 'owner' | 'tradeCode'>> & { isUndated?: boolean }

/** Corrects what an action says. An emptied field keeps its text, and another deadline goes through a postponement. */
export function updateAction(ref: string, patch: Correction): ActionEntry | null {
  return edit((state) => {
    const current = state.actions.find((action) => action.ref === ref)
    if (!current) return null
    const { stakeholderId: before, deadline, ...kept } = current
    const description = patch.description?.trim() || current.description
    const owner = patch.owner?.trim() || current.owner
    const tradeCode = (patch.tradeCode?.trim() || current.tradeCode).toUpperCase()
    // Who "Hamon" is in a list of two of them, only the whole list told. Nobody comes back whom the user has removed.
    const isSame = owner === current.owner && (before === '' || tradeCode === current.tradeCode)
    const corrected = {
      ...kept,
      description,
      ...(deadline &&
        (patch.isUndated
          ? {
              postponements: [...kept.postponements, undated(state, current, t('store.reason.postponedByCoordinator'))],
            }
          : { deadline })),
      ...givenTo(state, current, { owner, tradeCode }, isSame ? before : undefined),
    }
    state.actions = state.actions.map((action) => (action === current ? corrected : action))
    journal(state, {
      kind: 'validation',
      title: t('store.journal.correctedByHand', { ref }),
      link: { type: 'action', ref },
      detail: `${description} — ${owner} · ${tradeCode}`,
    })
    return corrected
  })
}

/** What an action has of its owner. A firm that takes it over answers for no delay of before. Part of a write. */
export function givenTo(
  state: DeskState,
  action: ActionEntry,
  { owner, tradeCode }: Pick<ActionEntry, 'owner' | 'tradeCode'>,
  stakeholderId = stakeholderFor(state, owner, tradeCode)?.id,
): Pick<ActionEntry, 'owner' | 'tradeCode' | 'stakeholderId' | 'takenOver' | 'takenOverLate'> {
  const { stakeholderId: before, deadline, postponements } = action
  const firmOf = (who?: string) => nameKey(state.stakeholders.find(({ id }) => id === who)?.company ?? '')
  const isTakenOver = firmOf(stakeholderId) !== firmOf(before)
  return {
    ...{ owner, tradeCode },
    ...(stakeholderId !== undefined && { stakeholderId }),
    ...(isTakenOver && { takenOver: { at: time(state.today), postponed: postponements.length } }),
    ...(isTakenOver && deadline && deadline < state.today && { takenOverLate: deadline }),
  }
}

/** A day that was taken away was one of the action's, too. */
export function undated(state: DeskState, action: ActionEntry, reason: string): Postponement {
  return postponementOf(registerCtx(state), action, reason)
}

/** Answers what was done, in words; null for an unknown action. */
export function closeManually(ref: string): string | null {
  const reason = t('store.reason.closedByCoordinator')
  return decide(ref, reason, (context) => {
    closeAction(context, ref, reason)
    return t('store.proposal.closed', { ref })
  })
}

/** Answers what was done, in words; null where the register refuses the day, or the action is closed or unknown. */
export function postponeManually(ref: string, deadline: string): string | null {
  const day = isValidIsoDate(deadline)
  if (!day || getState().actions.find((action) => action.ref === ref)?.status !== 'open') return null
  const reason = t('store.reason.postponedByCoordinator')
  return decide(ref, reason, (context) => postponedTo(postponeAction(context, ref, day, reason)))
}

export function postponedTo(action: ActionEntry): string {
  const { ref, deadline } = action
  const n = delaysOf(action).length
  return t(n > 0 ? 'store.proposal.postponed' : 'store.proposal.dated', { ref, date: formatDateShort(deadline), n })
}

function decide(ref: string, reason: string, change: (context: RegisterContext) => string): string | null {
  if (!getState().actions.some((action) => action.ref === ref)) return null
  return edit((state) => {
    const title = change(registerCtx(state))
    journal(state, { kind: 'validation', title, detail: reason, link: { type: 'action', ref } })
    return title
  })
}

/** Writes the register as a workbook where the user wants it. Null when none was written. */
export async function exportRegister(): Promise<string | null> {
  const { actions, site } = getState()
  const path = await bridge().exportRegister(site.id, actions.map(exportRow), site.code)
  if (path) toast(t('store.toast.registerExported'), path.split(/[\\/]/).pop(), 'ok')
  return path
}
