import { formatTime } from '../../../core/dates.ts'
import { placeOf } from '../../../core/models/modelsOnThisMachine.ts'
import { type Destination, type Treatment, TREATMENTS } from '../../../core/models/treatments.ts'
import type { ModelRecord, Settings } from '../../../core/settings.ts'
import { bridge } from '../bridge.ts'
import { formatDateShort, localToday } from '../interfaceDates.ts'
import { t } from '../interfaceLanguage.ts'
import { getState, set } from '../state.ts'

export type ModelStatus =
  | { state: 'none' }
  | { state: 'untested'; name: string }
  | { state: 'reachable'; name: string; a: string }
  | { state: 'failed'; name: string; a: string; reason?: string }

const PROVIDER_BRAND: Record<string, string> = {
  azure: 'Azure OpenAI',
  anthropic: 'Anthropic',
  openai: 'OpenAI',
  mistral: 'Mistral',
  openrouter: 'OpenRouter',
}

/** Where a treatment's model works, or null when none is chosen for it. */
export function treatmentPlace({ routing }: Pick<Settings, 'routing'>, treatment: Treatment): Destination | null {
  const assignment = routing?.assignments[treatment]
  if (assignment?.state !== 'active' && assignment?.state !== 'proposed') return null
  const { connectionId, evidence, requestedModel } = assignment.route
  const connection = routing?.connections[connectionId]
  return connection ? placeOf(evidence, connection, requestedModel) : null
}

/** Whether a treatment can run: it is active and, where nothing may leave this machine, it works on it. */
export function treatmentPossible(settings: Pick<Settings, 'routing' | 'localOnly'>, treatment: Treatment): boolean {
  if (settings.routing?.assignments[treatment].state !== 'active') return false
  return !settings.localOnly || treatmentPlace(settings, treatment)?.kind === 'this-device'
}

export function modelPossible(settings: Pick<Settings, 'routing' | 'localOnly'>): boolean {
  return TREATMENTS.some((treatment) => treatmentPossible(settings, treatment))
}

export function providerName(kind: string): string {
  return kind === 'ollama' ? t('store.model.ollama') : (PROVIDER_BRAND[kind] ?? kind)
}

/** What the title bar says of the model. */
export function modelState(settings: Pick<Settings, 'routing' | 'localOnly' | 'model' | 'lastCall'>): ModelStatus {
  if (!modelPossible(settings)) return { state: 'none' }
  const { model, lastCall } = settings
  const name = model ? [providerName(model.kind), model.model].filter(Boolean).join(' · ') : ''
  if (!lastCall) return { state: 'untested', name }
  const { a, ok, reason } = lastCall
  return ok ? { state: 'reachable', name, a } : { state: 'failed', name, a, ...(reason && { reason }) }
}

/** "à 14:05", or "le 03/10 à 09:07" for a call of another day. */
export function callLabel(iso: string): string {
  const day = localToday(new Date(iso))
  const time = formatTime(iso)
  if (day === localToday()) return t('store.model.callAt', { time })
  return t('store.model.callOn', { day: formatDateShort(day).slice(0, 5), time })
}

/** Tells whether the answer of a call is still about the configured model. */
export function modelIdentity(model: ModelRecord | null): string {
  return model ? [model.kind, model.endpoint, model.model, model.audioModel ?? ''].join('|') : ''
}

/** Whether a treatment goes to the connection that the title bar speaks of. Another one's calls say nothing about it. */
export function goesToSeat({ routing }: Pick<Settings, 'routing'>, treatment: Treatment): boolean {
  const active = TREATMENTS.flatMap((one) => routing?.assignments[one] ?? []).filter((one) => one.state === 'active')
  const own = active.find((one) => one.treatment === treatment)
  return own !== undefined && own.route.connectionId === active[0]?.route.connectionId
}

/** Remembers how a model's call ended, unless another model has been chosen since it began. */
export function noteModelCall(ok: boolean, reason?: string, identity?: string): void {
  if (identity !== undefined && identity !== modelIdentity(getState().settings.model)) return
  const lastCall = { a: new Date().toISOString(), ok, ...(reason && { reason }) }
  set((state) => {
    state.settings = { ...state.settings, lastCall }
  }, false)
  bridge()
    .saveSettings({ lastCall })
    .catch(() => {})
}
