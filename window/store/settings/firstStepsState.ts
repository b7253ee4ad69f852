import { modelPossible } from '../models/modelStatus.ts'
import { remember, remembered } from '../remembered.ts'
import { DEFAULT_COORDINATOR_NAME, DEFAULT_FIRM_NAME, definedName } from '../firmAndCoordinator.ts'
import { type DeskState, type FirstIssuedInvitation, set } from '../state.ts'

// What the first steps show, and what this machine remembers of them whatever site is open.

export type ModelStep = 'configured' | 'verified' | 'to_verify' | 'without' | 'none'

interface FirstStepsState {
  model: ModelStep
  inbox: boolean
  dossier: boolean
  identity: boolean
}

export function firstSteps(state: DeskState): FirstStepsState {
  const { settings, catalog, microsoftAccount } = state
  return {
    model: modelStep(state),
    inbox: microsoftAccount !== null,
    dossier: catalog.some((entry) => !entry.demo && !entry.tutorial),
    identity:
      definedName(settings.firmName, DEFAULT_FIRM_NAME) !== '' &&
      definedName(settings.coordinatorName, DEFAULT_COORDINATOR_NAME) !== '',
  }
}

export function modelStep({ settings, modelDeclined }: Pick<DeskState, 'settings' | 'modelDeclined'>): ModelStep {
  if (!modelPossible(settings)) return modelDeclined ? 'without' : 'none'
  if (!settings.lastCall) return 'configured'
  return settings.lastCall.ok ? 'verified' : 'to_verify'
}

/** The user works without a model on this machine, or has changed their mind. */
export function setModelDeclined(declined: boolean): void {
  remember('quillbeam:model-declined', declined ? '1' : null)
  set((state) => {
    state.modelDeclined = declined
  }, false)
}

export function firstStepsHidden(): boolean {
  return [remembered('quillbeam:first-steps'), remembered('quillbeam:premiers-pas')].includes('plus-tard')
}

export function hideFirstSteps(): void {
  remember('quillbeam:first-steps', 'plus-tard')
}

/** The invitation that follows the first report issued on this machine, until it is answered. */
export function firstIssuedInvitation(): FirstIssuedInvitation | null {
  if (remembered('quillbeam:first-cr-invitation') === 'done') return null
  try {
    const { siteId, reportId } = JSON.parse(remembered('quillbeam:first-cr') ?? '{}') as Record<string, unknown>
    return typeof siteId === 'string' && typeof reportId === 'string' ? { siteId, reportId } : null
  } catch {
    return null
  }
}

/** A report was issued. Only the first one of the machine is ever recorded. */
export function markFirstIssued(siteId: string, reportId: string): void {
  const first = remembered('quillbeam:first-cr') === null && remembered('quillbeam:first-cr-invitation') !== 'done'
  if (first) remember('quillbeam:first-cr', JSON.stringify({ siteId, reportId }))
  showInvitation(first ? { siteId, reportId } : firstIssuedInvitation())
}

export function answerFirstIssuedInvitation(): void {
  remember('quillbeam:first-cr-invitation', 'done')
  showInvitation(null)
}

function showInvitation(owed: FirstIssuedInvitation | null): void {
  set((state) => {
    state.firstIssued = owed
  }, false)
}
