/*
 * Decides when to look for a new version and holds the one state that the window sees. Timers, a
 * return from sleep and a focus lead to check, which asks the updater; its events come back
 * through publish, which logs them, reduces them into a new state and sends that on. The notices
 * are fetched after a check. Requests from the window read the same state, even where no updater
 * exists.
 */
import { readFileSync } from 'node:fs'
import { rm } from 'node:fs/promises'
import { join } from 'node:path'
import type { Handlers } from '../../bridge/operations.ts'
import type { UpdateState } from '../../bridge/bridgeRecords.ts'
import { failureCode } from '../../core/failureCodes.ts'
import type { Channel, Page, UpdateEvent } from '../../desktop/shell.ts'
import { serve } from '../app/gateway.ts'
import { logEntry } from '../app/log.ts'
import { shell } from '../app/runningShell.ts'
import { requestShutdown } from '../app/quitApplication.ts'
import { FEED_PUBLIC_KEY, FEED_URL } from '../build.ts'
import { telemetry } from '../telemetry/startTelemetry.ts'
import { Bulletins } from './bulletins.ts'
import { feedAt } from './fetchUpdateFeed.ts'
import { reduce, stageOf } from './updateState.ts'

const HOUR = 60 * 60 * 1000

/** Keeps a packaged build current, with or without an engine. A run from the sources and a self-check only answer. */
export function startUpdates(window: () => Page | null): void {
  const folder = shell().folder('userData')
  const bulletins = new Bulletins(join(folder, 'bulletins.json'), (list) => window()?.send('onBulletins', list))
  // Any time minus this is more than an hour, so a focus before the first check already starts
  // one.
  let lastCheck = -Infinity
  let state: UpdateState = {
    current: shell().version,
    channel: currentChannel(folder),
    outcome: 'unknown',
    available: null,
    downloaded: null,
    checkedAt: null,
    message: null,
  }
  // Comes after the state is declared, since publish reads it and an event could not be handled
  // before that.
  const updater = shell().startUpdater(feedAt(FEED_URL, FEED_PUBLIC_KEY), publish)

  function publish(event: UpdateEvent): void {
    // Given the state from before the event, so that a failure is reported at the stage where it
    // struck.
    record(event, state)
    if (event.type === 'warning') return
    state = reduce(state, event, new Date().toISOString())
    window()?.send('onUpdate', state)
  }

  async function check(): Promise<void> {
    if (!updater) return publish({ type: 'not-available' })
    // The channel is read again at each check, so a change to the file needs no restart.
    state = { ...state, channel: currentChannel(folder) }
    // Set before the wait, so a focus during a slow check does not start another.
    lastCheck = Date.now()
    await updater.check(state.channel)
    if (FEED_URL) void bulletins.fetchBulletins(FEED_URL)
  }

  function checkIfOverdue(): void {
    if (Date.now() - lastCheck > HOUR) void check()
  }

  serve({
    updateState: () => state,
    // Reads the state after the check is over, not the one held when the request came.
    checkForUpdate: () => check().then(() => state),
    bulletins: () => bulletins.list,
    installUpdate() {
      // False tells the window that nothing is ready to install and no restart will follow.
      if (!updater || !state.downloaded) return false
      logEntry('info', 'maj', `redémarrage demandé pour installer ${state.downloaded}`)
      // The window has its answer before it is asked to stand still.
      setImmediate(() => void requestShutdown(window(), () => updater.quitAndInstall()))
      return true
    },
  } satisfies Partial<Handlers>)

  // The requests above are already served, so a run from the sources can answer without timers.
  if (!updater) return
  // A check says nothing of who asks. Earlier versions kept a number for that.
  rm(join(folder, '.updaterId')).catch(() => {})
  // Unref keeps a waiting timer from holding the process open.
  setTimeout(() => void check(), 5000).unref()
  setInterval(() => void check(), 6 * HOUR).unref()
  shell().on('resume', checkIfOverdue)
  shell().on('page', (page) => page.on('focus', checkIfOverdue))
}

/** The user writes this file, the application never does. */
function currentChannel(folder: string): Channel {
  try {
    // Case and surrounding spaces do not matter: " Beta\n" gives beta, while "beta-2" gives
    // latest, as does a missing file.
    return readFileSync(join(folder, 'update-channel'), 'utf8').trim().toLowerCase() === 'beta' ? 'beta' : 'latest'
  } catch {
    return 'latest'
  }
}

function record(event: UpdateEvent, before: UpdateState): void {
  if (event.type === 'available') {
    logEntry('info', 'maj', `version ${event.version} disponible (canal ${before.channel}) — téléchargement`)
  } else if (event.type === 'downloaded') {
    logEntry('info', 'maj', `version ${event.version} prête — installation au redémarrage`)
  } else if (event.type === 'warning') {
    logEntry('info', 'maj', `avertissement : ${event.message}`)
  } else if (event.type === 'error') {
    logEntry('error', 'maj', event.message)
    // Telemetry gets a stage and a code, not the message, which stays in the log. "fetch failed"
    // after an available version gives download and network.
    telemetry().report('update_failed', 'update_failed', { stage: stageOf(before), code: failureCode(event.message) })
  }
}
