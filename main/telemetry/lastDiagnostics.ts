import type { DiagnosticRecord } from '../../bridge/bridgeRecords.ts'
import { isRecord } from '../../core/json.ts'
import { readQuietly, writeQuietly } from './telemetryFiles.ts'

const KEPT = 100
/** In a storm of errors the file is written no more often. */
const PAUSE_MS = 250

/** The last hundred things that went wrong. They stay on this machine, whatever the user agreed to. */
export class DiagnosticsRing {
  /** The oldest first. */
  readonly records: DiagnosticRecord[]
  private readonly file: string
  private pause: NodeJS.Timeout | undefined
  private unsaved = false

  constructor(file: string) {
    const stored = readQuietly(file)
    this.file = file
    this.records = Array.isArray(stored) ? stored.filter((one) => isRecord(one) && typeof one.at === 'string') : []
  }

  add(record: DiagnosticRecord): void {
    this.records.push(record)
    this.records.splice(0, this.records.length - KEPT)
    this.unsaved = true
    if (!this.pause) this.save()
  }

  save(): void {
    clearTimeout(this.pause)
    this.pause = undefined
    if (!this.unsaved) return
    this.unsaved = false
    writeQuietly(this.file, JSON.stringify(this.records))
    this.pause = setTimeout(() => this.save(), PAUSE_MS).unref()
  }
}
