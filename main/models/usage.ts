import type { MonthlyUsage } from '../../bridge/records.ts'
import { emptyUsage } from '../../bridge/usage.ts'

/** What the models consumed, counted attempt by attempt. */
export interface UsageRegister {
  monthly(query: { from: string; to: string; kind?: string }): MonthlyUsage
}

const inert: UsageRegister = {
  monthly: ({ from, to, kind = null }) => ({
    from,
    to,
    kind,
    total: emptyUsage('all'),
    byKind: [],
    byModel: [],
    unrecorded: 0,
  }),
}

/** The register in use: while no model can be called there is nothing to count. */
export function usage(): UsageRegister {
  return inert
}

export function startUsage(_path: string): void {}

export function stopUsage(): void {}
