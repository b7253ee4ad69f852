/*
 * Brings the engine up in a fixed order and takes it down again. The database opens first, then
 * the engine is registered, usage starts, the language is read and the requests are served. Any
 * failure on the way goes through closeEngine, which copes with a start that stopped halfway, and
 * comes back as a value. Mail is set up once, when the module loads, and is shared by the
 * requests, the stopping of a site and telemetry.
 */
import { join } from 'node:path'
import { resolveLanguage } from '../../core/chosenLanguage.ts'
import type { Page } from '../../desktop/shell.ts'
import { analysisRequests } from '../analyses/analysisRequests.ts'
import { Base, ENCRYPTION_REFUSED, type Encryption } from '../app/database.ts'
import { base, isEngineRunning, setEngine, setWindow } from '../app/engine.ts'
import { setFeatures } from '../app/tellFeatures.ts'
import { removeEngineRequests, serve } from '../app/gateway.ts'
import { logEntry } from '../app/log.ts'
import { shell } from '../app/runningShell.ts'
import { hasUsableRouting, settingsRequests, settingsStore } from '../app/storedSettings.ts'
import { openFolder, siteRequests } from '../app/siteRequests.ts'
import { Sites } from '../app/sites.ts'
import { systemRequests } from '../app/systemRequests.ts'
import { mainLanguage, setMainLanguage } from '../app/lookUpText.ts'
import { tutorialRequests } from '../demo/tutorialRequests.ts'
import { intakeRequests } from '../intake/fileRequests.ts'
import { stop, stopAll } from '../intake/watchedFolders.ts'
import { modelRequests } from '../models/modelRequests.ts'
import { mailSetup, startMicrosoft } from '../mail/mailRequests.ts'
import { changeModel } from '../models/saveTypedModel.ts'
import { startUsage } from '../models/usage/usage.ts'
import { reportRequests } from '../reports/reportRequests.ts'
import { startTelemetry, telemetry } from '../telemetry/startTelemetry.ts'
import { BaseStartupError, databasePath } from './offerRepair.ts'

/** Starts the engine, or undoes what had started of it and answers why. */
export function startEngineSafely(window: () => Page | null): Error | null {
  try {
    startEngine(window)
    return null
  } catch (thrown) {
    const failure = thrown instanceof Error ? thrown : new Error(String(thrown))
    // Undone before the failure is returned, so the caller finds no open database or served
    // request.
    closeEngine()
    logEntry('error', 'engine', `démarrage interrompu : ${failure.message}`)
    return failure
  }
}

function startEngine(window: () => Page | null): void {
  setWindow(window)
  // These look telemetry up at each call, because startTelemetryOnEngine runs after the engine has
  // started.
  setFeatures({
    track: (event, props) => telemetry().track(event, props),
    localOnlyBegins: () => telemetry().purge(),
    changeModel,
  })
  // The system's language serves until the stored choice can be read, and remains if the database
  // does not open.
  setMainLanguage(resolveLanguage(null, shell().locale))
  const opened = openBase()
  // Registered right after opening, so that closeEngine can find the database and close it if a
  // later step throws.
  setEngine({ base: opened, sites: new Sites(opened, stopSite) })
  startUsage(join(shell().folder('userData'), 'usage.db'))
  try {
    // The language alone: one field that cannot be read must not lock the user out at every start.
    setMainLanguage(resolveLanguage(opened.getDocField('settings', 'app', 'language'), shell().locale))
    // A packaged build ignores the variable.
    const folder = shell().packaged ? undefined : process.env.QUILLBEAM_DOSSIER
    if (folder) openFolder(folder)
  } catch (error) {
    // Database errors get the same type as a failed opening; others pass unchanged.
    throw isDatabaseError(error) ? new BaseStartupError(error) : error
  }
  // Last, so that no request arrives before the engine can answer it.
  for (const requests of engineRequests) serve(requests)
  // Unusable routing is logged and does not stop the start.
  if (!hasUsableRouting()) logEntry('error', 'reglages', 'routage_illisible')
}

/**
 * Runs on import, so the environment it reads must be set by then.
 */
const mail = startMicrosoft(mailSetup())

const engineRequests = [
  siteRequests,
  settingsRequests,
  systemRequests,
  mail.requests,
  modelRequests,
  intakeRequests,
  reportRequests,
  analysisRequests,
  tutorialRequests,
]

function openBase(): Base {
  try {
    return Base.open(databasePath(), encryption())
  } catch (error) {
    throw new BaseStartupError(error)
  }
}

/** A damaged file may only show at the first query. */
function isDatabaseError(error: unknown): boolean {
  // The code that Node's own SQLite module puts on its errors. The optional access allows for a
  // thrown null.
  return (error as { code?: string } | null)?.code === 'ERR_SQLITE_ERROR'
}

/**
 * Handed to Sites, and ends both the watch on the site's folders and its mail tracking.
 */
function stopSite(siteId: string): void {
  stop(siteId)
  mail.stopMailTracking(siteId)
}

/** The system's key store, or nothing: without one no secret is kept. */
function encryption(): Encryption {
  const { vault } = shell().desk
  if (!vault.available()) return ENCRYPTION_REFUSED
  // Wrapped in functions so that each method is still called on the vault.
  return { encrypt: (text) => vault.encrypt(text), decrypt: (secret) => vault.decrypt(secret) }
}

/**
 * Watching and requests end before the database closes, so neither can reach a closed one. The
 * reference is dropped last because base() needs it. Without a running engine the close is
 * skipped, which allows a call after a failed start.
 */
export function closeEngine(): void {
  stopAll()
  removeEngineRequests()
  if (isEngineRunning()) base().close()
  setEngine(null)
}

/**
 * Needs a started engine, as its name says, and passes the language as a function, so a later
 * change is seen.
 */
export function startTelemetryOnEngine(): void {
  const { read, write, allowPath } = settingsStore()
  startTelemetry({
    settings: read,
    saveSettings: write,
    allowPath,
    language: mainLanguage,
    sendMail: mail.send,
  })
}
