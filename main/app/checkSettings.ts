import { refuse } from '../../core/failureCodes.ts'
import type { ModelRecord, SavedSettings, Settings } from '../../core/settings.ts'

// What is stored is read at every start, by code that trusts its types.

type Check = (value: unknown) => boolean

const isText: Check = (value) => typeof value === 'string'
const isFlag: Check = (value) => typeof value === 'boolean'
const orNull =
  (check: Check): Check =>
  (value) =>
    value === null || check(value)
const orAbsent =
  (check: Check): Check =>
  (value) =>
    value === undefined || check(value)

function isModel(value: unknown): boolean {
  const { kind, endpoint, model, audioModel } = value as Partial<ModelRecord>
  return isText(kind) && isText(model) && [endpoint, audioModel].every(orAbsent(orNull(isText)))
}

function isLastCall(value: unknown): boolean {
  const { a, ok, reason } = value as Partial<SavedSettings['lastCall'] & {}>
  return isText(a) && isFlag(ok) && orAbsent(isText)(reason)
}

const CHECKS: { [Name in keyof SavedSettings]-?: Check } = {
  model: orNull(isModel),
  localOnly: isFlag,
  firmName: isText,
  coordinatorName: isText,
  coordinatorTitle: isText,
  language: orNull(isText),
  documentLanguage: orNull(isText),
  notesSeenVersion: orNull(isText),
  bulletinsRead: (value) => Array.isArray(value) && value.every(isText),
  lastCall: orNull(isLastCall),
}

/** Whether the window may save a setting of this name. */
export function isSetting(name: string): boolean {
  return Object.hasOwn(CHECKS, name)
}

/** The settings of a record that are of the type that they should be. */
export function soundSettings(record: Partial<Settings> | null): Partial<Settings> {
  return Object.fromEntries(Object.entries(record ?? {}).filter(isSound))
}

export function requireSoundSettings(patch: Partial<SavedSettings>): void {
  if (!Object.entries(patch).every(isSound)) refuse('requete_invalide')
}

function isSound([name, value]: [string, unknown]): boolean {
  return !isSetting(name) || orAbsent(CHECKS[name as keyof SavedSettings])(value)
}
