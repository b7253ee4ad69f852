/*
 * Asks the router for the account's credit and for the key's limit at the same time, and merges
 * both into one reading. A request that fails counts as an empty answer, so one half can be
 * missing while the other is still shown. Missing figures pass through the arithmetic as null and
 * are not taken for zero.
 */
import type { AccountReading } from '../../../bridge/bridgeRecords.ts'
import { recordOf } from '../../../core/json.ts'
import { DEFAULT_BASE } from '../../../core/models/providers.ts'
import { keyHeaders } from '../askProvider.ts'
import { isSuccess, send } from '../wire/sendToProvider.ts'

const LIMIT_MS = 10_000

/** The account's credit and the key's own limit. What the router does not tell stays null. */
export async function readAccount(key: string, now: string, signal?: AbortSignal): Promise<AccountReading> {
  const [credits, own] = await Promise.all([get('/credits', key, signal), get('/key', key, signal)])
  const [bought, spent] = [money(credits.total_credits), money(credits.total_usage)]
  // An ordinary key is told two zeros, whatever the account holds.
  const balance = bought === 0 && spent === 0 ? null : minus(bought, spent)
  const keyUsage = money(own.usage)
  // The router's own remainder is preferred. Without it, a limit of 10 and a usage of 4 give 6.
  const keyRemaining = money(own.limit_remaining) ?? minus(money(own.limit), keyUsage)
  // Null is a statement that there is no limit, while an absent field becomes null, meaning
  // unknown.
  const keyLimit = own.limit === null ? 'uncapped' : money(own.limit)
  const readKey = keyLimit === 'uncapped' || keyRemaining !== null
  return { balance, keyLimit, keyRemaining, keyUsage, readBalance: balance !== null, readKey, readAt: now }
}

/**
 * A refusal, a timeout or an unreadable body ends as `{}`, so `Promise.all` in `readAccount` does
 * not lose the other answer.
 */
async function get(path: string, key: string, signal?: AbortSignal): Promise<Record<string, unknown>> {
  const headers = keyHeaders({ kind: 'openrouter', key })
  try {
    const address = `${DEFAULT_BASE.openrouter}/v1${path}`
    const answer = await send(address, { method: 'GET', headers, limitMs: LIMIT_MS, signal })
    return isSuccess(answer) ? recordOf(recordOf(answer.json()).data) : {}
  } catch {
    return {}
  }
}

function money(value: unknown): number | null {
  // `Number.isFinite` converts nothing: the text "20" gives null, as NaN does.
  return Number.isFinite(value) ? (value as number) : null
}

function minus(amount: number | null, part: number | null): number | null {
  return amount === null || part === null ? null : amount - part
}
