import { isRecord } from '../../core/json.ts'
import { type Properties, type Purpose } from './measuredEvents.ts'
import { readQuietly, removeQuietly, writeQuietly } from './telemetryFiles.ts'

export interface EventRow {
  uuid: string
  purpose: Purpose
  /** The generation of the consent under which it was queued. */
  consent: number
  event: string
  timestamp: string
  properties: Properties
}

interface Limits {
  maxBytes: number
  maxEventBytes: number
  maxAgeMs: number
  now: () => number
}

const LIMITS: Limits = {
  maxBytes: 1024 * 1024,
  maxEventBytes: 16 * 1024,
  maxAgeMs: 7 * 86_400_000,
  now: () => Date.now(),
}

/** A row with what would otherwise be worked out for all of them at every change. */
interface Kept {
  row: EventRow
  json: string
  bytes: number
  at: number
}

/** The events that wait to be sent, the oldest first, on the disk and within bounds. */
export class EventQueue {
  private readonly file: string
  private readonly limits: Limits
  private rows: Kept[] = []

  constructor(file: string, limits: Partial<Limits> = {}) {
    this.file = file
    this.limits = { ...LIMITS, ...limits }
  }

  /** A file with anything in it that is no row is deleted whole. */
  load(): void {
    const stored = readQuietly(this.file)
    const isSound = Array.isArray(stored) && stored.every(rowOk)
    this.rows = isSound ? stored.map(keptOf) : []
    if (isSound) this.evict()
    else removeQuietly(this.file)
  }

  push(row: EventRow): 'too_large' | 'queued' {
    const kept = keptOf(row)
    if (kept.bytes > this.limits.maxEventBytes) return 'too_large'
    this.rows.push(kept)
    this.evict()
    this.save()
    return 'queued'
  }

  pending(limit = 50): EventRow[] {
    return this.rows.slice(0, limit).map(({ row }) => row)
  }

  ack(uuids: string[]): void {
    const sent = new Set(uuids)
    this.purge(({ uuid }) => !sent.has(uuid))
  }

  /** Answers how many rows went. */
  purge(keep: (row: EventRow) => boolean = () => false): number {
    const before = this.rows.length
    this.rows = this.rows.filter(({ row }) => keep(row))
    if (this.rows.length < before) this.save()
    return before - this.rows.length
  }

  size(): number {
    return this.rows.length
  }

  private evict(): void {
    const { maxAgeMs, maxBytes, now } = this.limits
    const oldest = now() - maxAgeMs
    this.rows = this.rows.filter(({ at }) => at >= oldest)
    // Each row is followed by a comma or the closing bracket.
    let bytes = this.rows.reduce((sum, row) => sum + row.bytes + 1, 1)
    while (bytes > maxBytes && this.rows.length > 0) bytes -= this.rows.shift()!.bytes + 1
  }

  private save(): void {
    writeQuietly(this.file, `[${this.rows.map(({ json }) => json).join()}]`)
  }
}

function keptOf(row: EventRow): Kept {
  const json = JSON.stringify(row)
  return { row, json, bytes: Buffer.byteLength(json), at: Date.parse(row.timestamp) }
}

function rowOk(row: unknown): row is EventRow {
  if (!isRecord(row)) return false
  const { uuid, purpose, consent, event, timestamp, properties } = row
  return (
    typeof uuid === 'string' &&
    (purpose === 'usage' || purpose === 'errors') &&
    Number.isInteger(consent) &&
    typeof event === 'string' &&
    typeof timestamp === 'string' &&
    !Number.isNaN(Date.parse(timestamp)) &&
    typeof properties === 'object' &&
    properties !== null
  )
}
