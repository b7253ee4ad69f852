import type { EventName } from '../../bridge/measuredEventNames.ts'
import type { ModelChange, ModelRecord } from '../../core/settings.ts'

// The ground uses no feature. What it has to tell one goes through these functions, which the start hands it.

interface Features {
  /** Counts an event of use, where the user has agreed to that. */
  track(event: EventName, props?: Record<string, unknown>): void
  /** From now on nothing may leave this machine. */
  localOnlyBegins(): void
  /** The settings were saved with another model or key; an empty key takes the model away. */
  changeModel(model: ModelRecord | null, key: string | undefined): ModelChange
  /** A request came upon damage in the database. */
  foundDamage(failure: unknown): void
}

let handed: Features = {
  track() {},
  localOnlyBegins() {},
  changeModel: () => ({ ok: false, error: 'profil_inconnu' }),
  foundDamage() {},
}

export function setFeatures(next: Partial<Features>): void {
  handed = { ...handed, ...next }
}

export function features(): Features {
  return handed
}

export function track(event: EventName, props?: Record<string, unknown>): void {
  handed.track(event, props)
}
