import type { SliceCalls } from '../../../bridge/operations.ts'
import { documentRequests } from '../documentRequests.ts'

/** The road between a window and the main part within one process: what travels is copied, and takes its time. */
export function directSlices(): SliceCalls {
  const names = ['openDocument', 'readRecords', 'addRecords', 'saveDocument'] as const
  const calls = names.map((name) => [
    name,
    async (...args: unknown[]) => {
      const sent = structuredClone(args)
      await new Promise(setImmediate)
      return structuredClone((documentRequests[name] as (...args: unknown[]) => unknown)(...sent))
    },
  ])
  return Object.fromEntries(calls) as SliceCalls
}
