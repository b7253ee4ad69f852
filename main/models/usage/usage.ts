import type { MonthlyQuery, MonthlyUsage } from '../../../bridge/bridgeRecords.ts'
import { logEntry } from '../../app/log.ts'
import { nothingUsed } from './monthlyCosts.ts'
import type { UsageRecord } from './usageRecord.ts'
import { UsageStore } from './costHistory.ts'

// What the models consumed, attempt by attempt. The register never stands in a call's way: what it cannot write, for a
// damaged file or a full disk, is only counted.

interface UsageRegister {
  /** Never throws; tells whether the row was written. */
  record(attempt: UsageRecord): boolean
  monthly(query: MonthlyQuery): MonthlyUsage
}

const MAINTENANCE_MS = 60 * 60 * 1000

let store: UsageStore | null = null
let timer: NodeJS.Timeout | undefined
let unrecorded = 0

const register: UsageRegister = {
  record(attempt) {
    try {
      if (store?.record(attempt)) return true
    } catch (error) {
      logEntry('error', 'usage', `record_failed: ${classOf(error)}`)
    }
    unrecorded += 1
    return false
  },
  monthly: (query) => ({ ...(store?.monthly(query) ?? nothingUsed(query)), unrecorded }),
}

export function usage(): UsageRegister {
  return register
}

export function startUsage(path: string): void {
  stopUsage()
  try {
    store = UsageStore.open(path)
    timer = setInterval(maintain, MAINTENANCE_MS).unref()
  } catch (error) {
    logEntry('error', 'usage', `open_failed: ${classOf(error)}`)
  }
}

export function stopUsage(): void {
  clearInterval(timer)
  const open = store
  store = null
  try {
    open?.close()
  } catch {
    logEntry('error', 'usage', 'close_failed')
  }
}

function maintain(): void {
  try {
    store?.maintain()
  } catch {
    logEntry('error', 'usage', 'retention_failed')
  }
}

function classOf(error: unknown): string {
  return error instanceof Error ? error.constructor.name : 'unknown'
}
