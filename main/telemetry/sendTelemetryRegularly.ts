/*
 * Checks, stamps and queues telemetry events, and notes diagnostics on this machine whether or not
 * the user agreed to send anything. Events enter the queue through track; report and captureError
 * note a diagnostic first and then call it. BatchSender empties the queue on timers and asks for
 * the settings and the consent generation at each flush. The generation, the last version and the
 * day's error count live in state.json and outlast a restart. end has to run on quitting, or the
 * next start can take the run for one that broke off.
 */
import { randomUUID } from 'node:crypto'
import { join } from 'node:path'
import type { EventName } from '../../bridge/measuredEventNames.ts'
import type { DiagnosticRecord, TelemetryStatus } from '../../bridge/bridgeRecords.ts'
import { localDay } from '../../core/dates.ts'
import { isRecord } from '../../core/json.ts'
import type { Settings } from '../../core/settings.ts'
import { logEntry } from '../app/log.ts'
import { FINGERPRINT, PLATFORMS, type Properties, validate } from './measuredEvents.ts'
import { CodeFiles } from './codeFiles.ts'
import { CONSENT_VERSION, consented, nextConsent, type TelemetryChoice } from './telemetryConsent.ts'
import { DiagnosticsRing } from './lastDiagnostics.ts'
import { readQuietly, removeQuietly, writeQuietly } from './telemetryFiles.ts'
import { EventQueue } from './unsentEvents.ts'
import { fingerprintOf, type Mechanism, type RawError, sanitizeError } from './anonymizeErrors.ts'
import { BatchSender, type Destination } from './postTelemetry.ts'
import type { TelemetryDependencies, TelemetryService } from './telemetryInterface.ts'

const SENDS_PER_DAY = 100
const FLUSH_EVERY = 30_000
const FIRST_FLUSH = 5000
const RETIRED_KEPT = 5

interface TelemetryState {
  /**
   * Stamped on each queued event; flush drops the rows that carry another generation than the
   * current one.
   */
  consentGeneration: number
  lastVersion: string | null
  activeDay: string | null
  /** How many errors were reported on that day. */
  sent: { day: string; count: number }
  retiredInstallIds?: string[]
}

export interface TelemetrySetup extends Pick<TelemetryDependencies, 'settings' | 'saveSettings' | 'language'> {
  folder: string
  appRoot: string
  version: string
  destination: Destination
}

/** The one owner of the user's consent, of what waits to be sent, and of the diagnostics on this machine. */
export class Telemetry implements TelemetryService {
  readonly folder: string
  private readonly setup: TelemetrySetup
  private readonly queue: EventQueue
  private readonly sender: BatchSender
  private readonly ring: DiagnosticsRing
  private readonly files: CodeFiles
  private readonly state: TelemetryState
  /**
   * Fingerprints already reported today. It is held in memory only, so after a restart an equal
   * error can be sent once more, within the day's limit.
   */
  private readonly seenToday = new Set<string>()
  private readonly timers: NodeJS.Timeout[]
  /** The settings for as long as nothing else can have changed them: a storm of errors reads them once. */
  private recent: Settings | null = null

  constructor(setup: TelemetrySetup) {
    const { folder, version } = setup
    this.setup = setup
    this.folder = folder
    this.files = new CodeFiles(setup.appRoot)
    this.queue = new EventQueue(join(folder, 'queue.json'))
    this.queue.load()
    this.state = stateFrom(readQuietly(join(folder, 'state.json')))
    this.ring = new DiagnosticsRing(join(folder, 'diagnostics.json'))
    this.sender = new BatchSender(this.queue, setup.destination, () => ({
      settings: setup.settings(),
      generation: this.state.consentGeneration,
    }))

    // A run that quits takes its marker away.
    const marker = readQuietly(join(folder, 'run.json'))
    // Reads the marker of the previous run before markRun replaces it. Error reports must have
    // been on then and be on now.
    if (isRecord(marker) && marker.errors === true && setup.settings().errorReports) {
      this.report('unclean_exit', 'unclean_exit_detected')
    }
    const { lastVersion } = this.state
    // Null at a first start, which is therefore no change of version.
    if (lastVersion && lastVersion !== version) {
      this.track('version_changed', { from_version: lastVersion, to_version: version })
    }
    // Written even if the event above was not queued for want of consent, so a later start does
    // not tell of the same change.
    this.change({ lastVersion: version })
    this.markRun()

    const begin = (): void => {
      this.active()
      void this.flush()
    }
    // Neither timer keeps the process alive.
    this.timers = [setInterval(() => void this.flush(), FLUSH_EVERY).unref(), setTimeout(begin, FIRST_FLUSH).unref()]
  }

  /** The application quits in good order. */
  end(): void {
    removeQuietly(join(this.folder, 'run.json'))
    // In Node clearTimeout ends intervals too, so one call serves both timers.
    for (const timer of this.timers) clearTimeout(timer)
    this.sender.cancelFlush()
    this.ring.save()
  }

  /**
   * Validates first, so a malformed event is logged even without consent. The common properties
   * are added after the check, because the catalogue does not list them and would refuse them as
   * unknown.
   */
  track(event: EventName, props?: Properties): void {
    const checked = validate(event, props)
    if (!checked.ok) return logEntry('error', 'telemetry', `refused ${event}: ${checked.reason}`)
    if (!consented(checked.purpose, this.setup.settings())) return
    const answer = this.queue.push({
      uuid: randomUUID(),
      purpose: checked.purpose,
      consent: this.state.consentGeneration,
      event,
      timestamp: new Date().toISOString(),
      properties: { ...this.superProperties(), ...checked.properties },
    })
    if (answer === 'queued') this.sender.scheduleFlush()
  }

  /**
   * The note is made before and regardless of consent, which track checks by itself. A code that
   * is text goes into the diagnostic as well.
   */
  report(...[kind, event, props, extra]: Parameters<TelemetryService['report']>): void {
    const code = props?.code
    this.note({ process: 'main', kind, ...extra, ...(typeof code === 'string' && { code }) })
    this.track(event, props)
  }

  captureError(process: 'main' | 'renderer' | 'utility', raw: RawError, mechanism: Mechanism): void {
    const platform = PLATFORMS[process === 'renderer' ? 1 : 0]
    // Both the diagnostic and the event are built from this sanitized form, not from the raw
    // error.
    const exception = sanitizeError(raw, { files: this.files, platform }, mechanism)
    const { type, value: code, stacktrace } = exception
    this.note({ process, kind: 'exception', type, code, frames: stacktrace.frames.length })
    if (!consented('errors', this.recentSettings())) return

    const day = localDay(new Date())
    // A new day starts the count at zero and lets yesterday's errors be reported again.
    if (this.state.sent.day !== day) {
      this.state.sent = { day, count: 0 }
      this.seenToday.clear()
    }
    const fingerprint = fingerprintOf(exception)
    const { count } = this.state.sent
    // A repeated error uses up none of the day's hundred. With 99 sent, one more new error passes
    // and makes the count 100; the next is left out.
    if (this.seenToday.has(fingerprint) || count >= SENDS_PER_DAY) return
    this.seenToday.add(fingerprint)
    // Saved before the event is queued, so that restarting does not give a fresh allowance.
    this.change({ sent: { day, count: count + 1 } })
    // The fingerprint is optional in the catalogue. One that does not fit is left out, since
    // validate would otherwise refuse the whole event.
    this.track('$exception', {
      $exception_list: [exception],
      $exception_level: 'error',
      ...(FINGERPRINT.test(fingerprint) && { $exception_fingerprint: fingerprint }),
      process,
    })
  }

  /**
   * The order matters: the batch under way is stopped and the queue cut down first, then the new
   * generation and settings are stored, and only then are events tracked, as track reads both.
   */
  consent(choice: TelemetryChoice): Settings {
    const { settings, saveSettings } = this.setup
    const next = nextConsent(settings(), choice, this.state.consentGeneration, new Date(), randomUUID())
    const { retiredInstallId: retired, purge } = next
    // Takes the identifier out of its old place, so that it is appended once, as the newest, and
    // slice drops the oldest beyond five.
    const others = this.state.retiredInstallIds?.filter((id) => id !== retired) ?? []
    if (purge !== 'none') this.sender.withdraw()
    // The predicate tells which rows stay: 'all' keeps none, a purpose drops only its own rows,
    // and 'none' keeps every row.
    this.queue.purge(({ purpose }) => purge !== 'all' && purge !== purpose)
    this.change({
      consentGeneration: next.generation,
      ...(retired && { retiredInstallIds: [...others, retired].slice(-RETIRED_KEPT) }),
    })
    const { usageAnalytics, errorReports } = choice
    saveSettings({ usageAnalytics, errorReports, telemetryInstallId: next.installId, telemetryConsent: next.consent })
    // An error captured right after this must not be judged by the settings of before.
    this.recent = null
    // Rewrites the marker, so that the next start sees whether error reports were on under the new
    // choice.
    this.markRun()
    if (next.usageStarted) {
      this.track('usage_started')
      this.active()
    }
    return settings()
  }

  status(): TelemetryStatus {
    const { configured, lastSentAt, lastError } = this.sender
    const installId = this.setup.settings().telemetryInstallId
    return { configured, installId, queued: this.queue.size(), lastSentAt, lastError }
  }

  diagnostics(): DiagnosticRecord[] {
    return this.ring.records.toReversed()
  }

  flush(): Promise<void> {
    return this.sender.flush()
  }

  /**
   * Stops the batch under way as well, since emptying the queue alone would not call back what is
   * already being sent.
   */
  purge(): number {
    this.sender.withdraw()
    return this.queue.purge()
  }

  active(): void {
    const activeDay = localDay(new Date())
    // Without consent the day is not marked, so a user who agrees later that day is still counted.
    if (this.state.activeDay === activeDay || !consented('usage', this.setup.settings())) return
    this.change({ activeDay })
    this.track('app_active')
  }

  /** The identifiers under which this machine's events were sent, the current one first. */
  citableInstallIds(): string[] {
    const current = this.setup.settings().telemetryInstallId
    // Retired identifiers are stored oldest first. filter makes a copy, so reverse leaves the
    // stored order alone.
    const retired = (this.state.retiredInstallIds ?? []).filter((id) => id !== current).reverse()
    return current ? [current, ...retired] : retired
  }

  private superProperties(): Properties {
    const { version, language } = this.setup
    return {
      schema_version: 1,
      consent_version: CONSENT_VERSION,
      app_version: version,
      os: process.platform,
      arch: process.arch,
      language: language(),
      $lib: 'quillbeam-desktop',
      $lib_version: version,
      $process_person_profile: true,
      // The service would otherwise work out a town from the sender's network address.
      $geoip_disable: true,
    }
  }

  private note(record: Omit<DiagnosticRecord, 'at' | 'version'>): void {
    this.ring.add({ at: new Date().toISOString(), ...record, version: this.setup.version })
  }

  /**
   * Merges into the state in memory and writes all of it, so the file also receives members that
   * this call did not name.
   */
  private change(changed: Partial<TelemetryState>): void {
    writeQuietly(join(this.folder, 'state.json'), JSON.stringify(Object.assign(this.state, changed)))
  }

  private markRun(): void {
    const { version, settings } = this.setup
    const marker = { startedAt: new Date().toISOString(), version, errors: settings().errorReports }
    writeQuietly(join(this.folder, 'run.json'), JSON.stringify(marker))
  }

  private recentSettings(): Settings {
    // Arms one reset for each reading. Errors captured in the same turn of the event loop share
    // the settings, and the next turn reads them afresh.
    if (!this.recent) setImmediate(() => (this.recent = null))
    return (this.recent ??= this.setup.settings())
  }
}

/** What the file holds, as far as it is of the right kind. */
function stateFrom(stored: unknown): TelemetryState {
  // Anything but a record counts as empty, so a file that is absent or unreadable as a record
  // leads to the defaults below.
  const { consentGeneration, lastVersion, activeDay, sent, retiredInstallIds } = isRecord(stored) ? stored : {}
  const { day, count } = isRecord(sent) ? sent : {}
  // Each member is judged by itself: { "sent": null, "retiredInstallIds": 7 } gives generation 1,
  // no last version, a count of 0 for today and no retired identifiers.
  return {
    consentGeneration: Number.isInteger(consentGeneration) ? Number(consentGeneration) : 1,
    lastVersion: typeof lastVersion === 'string' ? lastVersion : null,
    activeDay: typeof activeDay === 'string' ? activeDay : null,
    sent:
      typeof day === 'string' && typeof count === 'number' ? { day, count } : { day: localDay(new Date()), count: 0 },
    ...(Array.isArray(retiredInstallIds) && { retiredInstallIds: retiredInstallIds.map(String) }),
  }
}
