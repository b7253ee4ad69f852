import { GUIDE_STEPS, type GuideProvider, type GuideStepId } from '../../core/guides/guideStepNames.ts'
import { isRecord, recordOf } from '../../core/json.ts'
import { remember, remembered } from '../store/remembered.ts'

// How far the user says they have come in each guide. Nothing of it is verified, and none of it leaves the window.

export interface GuideProgress {
  /** In the order in which they were declared. */
  done: GuideStepId[]
  open: GuideStepId | null
  cap: DeclaredCap | null
  at: string | null
}

/** The monthly limit set at the provider, as it was typed. */
export interface DeclaredCap {
  amount: string
  currency: string
  scope: 'dedicated' | 'shared' | 'unknown'
}

export const LONGEST = { amount: 16, currency: 8 }

const KEY = 'quillbeam:model-guide'

export function readProgress(provider: GuideProvider): GuideProgress {
  return sanitize(readAll()[provider])
}

/** Answers the record whether or not it could be stored. */
export function writeProgress(provider: GuideProvider, progress: GuideProgress): GuideProgress {
  const written = { ...progress, at: new Date().toISOString() }
  remember(KEY, JSON.stringify({ ...readAll(), [provider]: written }))
  return written
}

export function started({ done, cap, open }: GuideProgress): boolean {
  return done.length > 0 || cap !== null || open !== null
}

function readAll(): Record<string, unknown> {
  try {
    return recordOf(JSON.parse(remembered(KEY) ?? ''))
  } catch {
    return {}
  }
}

function sanitize(value: unknown): GuideProgress {
  const { done, open, cap, at } = recordOf(value)
  const declared = isRecord(cap) ? cap : null
  return {
    done: Array.isArray(done) ? [...new Set(done.filter(isStep))] : [],
    open: isStep(open) ? open : null,
    cap: declared && {
      amount: cut(declared.amount, LONGEST.amount),
      currency: cut(declared.currency, LONGEST.currency),
      scope: declared.scope === 'dedicated' || declared.scope === 'shared' ? declared.scope : 'unknown',
    },
    at: typeof at === 'string' ? at : null,
  }
}

function isStep(value: unknown): value is GuideStepId {
  return (GUIDE_STEPS as readonly unknown[]).includes(value)
}

function cut(value: unknown, length: number): string {
  return typeof value === 'string' ? value.slice(0, length) : ''
}
