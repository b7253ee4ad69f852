import { join, resolve } from 'node:path'
import type { Handlers } from '../../bridge/operations.ts'
import { resolveDocumentLanguage, resolveLanguage } from '../../core/chosenLanguage.ts'
import { refuse } from '../../core/failureCodes.ts'
import { seatOf } from '../../core/models/acceptedModelAddresses.ts'
import type { Language } from '../../core/siteRecords.ts'
import {
  emptyRouting,
  isUsableRouting,
  secretRefFor,
  TREATMENTS,
  type Connection,
  type Routing,
} from '../../core/models/treatments.ts'
import type { ModelRecord, SavedSettings, Settings } from '../../core/settings.ts'
import { DEFAULT_SETTINGS } from '../../core/defaultSettings.ts'
import { base } from './engine.ts'
import { features } from './tellFeatures.ts'
import { replaceFile } from './replaceFile.ts'
import { logEntry } from './log.ts'
import { allowedPaths, requireMutableDestination } from './allowedPaths.ts'
import { shell } from './runningShell.ts'
import { isSetting, requireSoundSettings, soundSettings } from './checkSettings.ts'
import { setMainLanguage } from './lookUpText.ts'

// The settings record: what is stored lies over the defaults, and what only this part can know is worked out at each read.

/** What a save from the window leaves as it is. */
const MAIN_OWNED_SETTINGS = ['routing'] as const

/** The one model key of earlier versions. */
export const SECRET_MODEL_KEY = 'model-key'

export function settings(): Settings {
  return {
    ...DEFAULT_SETTINGS,
    ...soundSettings(base().getDoc<Partial<Settings>>('settings', 'app')),
    model: projectedModel(),
    keySet: activeSecretReadable(),
    encryptedKey: shell().desk.vault.available(),
    secretStored: activeSecretStored(),
    routing: usableRouting(),
    termsAccepted: base().getDoc('settings', 'terms'),
  }
}

/** The access of the main part itself, which may write any field. */
export function settingsStore(): {
  read(): Settings
  write(patch: Partial<Settings>): void
  allowPath(path: string): void
} {
  return {
    read: settings,
    write: (patch) => store({ ...settings(), ...patch }),
    allowPath: (path) => allowedPaths.add(resolve(path)),
  }
}

export function documentLanguage(): Language {
  return resolveDocumentLanguage(settings(), shell().locale)
}

/** Where the stored routing cannot be used, no model can be; the other settings stay within reach. */
function usableRouting(): Routing {
  const stored = storedRouting()
  return isUsableRouting(stored) ? stored : emptyRouting()
}

export function hasUsableRouting(): boolean {
  const stored = storedRouting()
  return stored == null || isUsableRouting(stored)
}

function storedRouting(): unknown {
  return base().getDoc<{ routing?: unknown }>('settings', 'app')?.routing
}

/** The model that writes worksheets, else the first one in use. */
function projectedModel(): ModelRecord | null {
  const { assignments, connections } = usableRouting()
  const active = TREATMENTS.map((treatment) => assignments[treatment]).filter((one) => one.state === 'active')
  const written = active.find((one) => one.treatment === 'worksheet') ?? active[0]
  const connection = written && connections[written.route.connectionId]
  if (!connection) return null
  const audio = active.find(
    (one) => one.treatment === 'transcription' && one.route.connectionId === written.route.connectionId,
  )
  return {
    kind: connection.profile.id,
    endpoint: connection.endpoint,
    model: written.route.requestedModel,
    ...(audio && { audioModel: audio.route.requestedModel }),
  }
}

function activeConnection(): Connection | null {
  const { assignments, connections } = usableRouting()
  const first = TREATMENTS.map((treatment) => assignments[treatment]).find((one) => one.state === 'active')
  return first ? (connections[first.route.connectionId] ?? null) : null
}

function activeSecretReadable(): boolean {
  const connection = activeConnection()
  return Boolean(connection?.credential && base().getSecret(secretRefFor(connection.id)))
}

/** Also true for a key that this machine cannot read. */
function activeSecretStored(): boolean {
  const connection = activeConnection()
  return Boolean(connection?.credential && base().hasSecret(secretRefFor(connection.id)))
}

export function modelSeat(model: ModelRecord | null | undefined): string {
  return model ? seatOf(model.kind, model.endpoint) : ''
}

export const settingsRequests = {
  loadSettings: () => settings(),

  saveSettings(submitted: Partial<SavedSettings>, key?: string | null) {
    const current = settings()
    const patch = permitted(submitted)
    requireSoundSettings(patch)
    const submitsModel = 'model' in patch
    const movesSeat = submitsModel && modelSeat(patch.model) !== modelSeat(current.model)
    if (typeof key !== 'string' && movesSeat) base().putSecret(SECRET_MODEL_KEY, null)
    const isNewModel =
      movesSeat ||
      (submitsModel &&
        (patch.model?.model !== current.model?.model || patch.model?.audioModel !== current.model?.audioModel))
    // An empty key removes the connection that is named, which need not be the one that was last called.
    const keepsCall = !isNewModel || key === ''
    const { lastCall, ...rest } = current
    // A model is kept as a connection, once it is accepted. The address that was typed for it may hold a key.
    // Whoever only wants to know gets an answer on a full disk too.
    if (Object.keys(patch).length > 0 || typeof key === 'string') {
      store({ ...rest, ...(keepsCall && lastCall && { lastCall }), ...patch, model: current.model })
    }
    const submitsKey = typeof key === 'string'
    const modelChange =
      submitsModel || submitsKey
        ? features().changeModel(patch.model ?? current.model, submitsKey ? key : undefined)
        : undefined
    if ('language' in patch) setMainLanguage(resolveLanguage(patch.language, shell().locale))
    if (patch.localOnly === true) features().localOnlyBegins()
    return { ...settings(), ...(modelChange && { modelChange }) }
  },

  acceptTerms(version, language) {
    if (typeof version !== 'string' || typeof language !== 'string') refuse('requete_invalide')
    const acceptance = { version, language, at: new Date().toISOString(), appVersion: shell().version }
    base().putDoc('settings', 'terms', null, acceptance)
    return settings()
  },

  async saveTerms(text, language) {
    const name = language === 'en' ? 'Quillbeam — Terms of Use.txt' : 'Quillbeam — CGU.txt'
    const path = await shell().desk.save({ path: join(shell().folder('documents'), name) })
    if (!path) return null
    await requireMutableDestination(path)
    await replaceFile(path, text)
    return path
  },
} satisfies Partial<Handlers>

/** What the window may change of what it sent: consent goes its own way, the routing is nobody's to send. */
function permitted(submitted: unknown): Partial<SavedSettings> {
  // A long text has as many entries as letters, and each would become a setting.
  if (typeof submitted !== 'object' || submitted === null || Array.isArray(submitted)) refuse('requete_invalide')
  for (const field of MAIN_OWNED_SETTINGS) {
    if (field in submitted) logEntry('error', 'reglages', 'champ_reserve_ignore')
  }
  return Object.fromEntries(Object.entries(submitted).filter(([name, value]) => value !== undefined && isSetting(name)))
}

/** The three facts about keys belong to the moment and are not stored. The routing stays as it lies, usable or not. */
function store({ keySet: _k, encryptedKey: _e, secretStored: _s, ...record }: Settings): void {
  base().putDoc('settings', 'app', null, { ...record, routing: storedRouting() ?? record.routing })
}
