import type { MonthlyUsage } from '../../../bridge/bridgeRecords.ts'
import type { Treatment } from '../../../core/models/treatments.ts'
import { guardFor, operation, provenanceFor, routeOrRefuse, usageOptionsFor } from '../callModel.ts'
import { createTransport, type CallOptions, type ModelMessage } from '../askProvider.ts'
import { usage } from '../usage/usage.ts'

export const QUESTION: ModelMessage[] = [
  { role: 'system', content: 'Tu lis un dossier de chantier.' },
  { role: 'user', content: 'Qui livre la cage C ?' },
]

export const OPTIONS = {
  name: 'Retards',
  schema: {
    type: 'object',
    additionalProperties: false,
    required: ['late', 'owner'],
    properties: { late: { type: 'array', items: { type: 'string' } }, owner: { type: ['string', 'null'] } },
  },
  timeoutMs: 15_000,
  maxTokens: 8000,
} satisfies CallOptions

/** One call by the road that every feature takes. */
export async function ask(
  treatment: Treatment,
  options: Partial<CallOptions> = {},
  messages = QUESTION,
): Promise<string> {
  const transport = createTransport(routeOrRefuse(treatment))
  const handle = operation(guardFor(treatment), provenanceFor(treatment, 'gqu'))
  return transport.complete(messages, { ...OPTIONS, ...usageOptionsFor(treatment, handle), ...options })
}

export function usedToday(): MonthlyUsage {
  const at = (days: number): string => new Date(Date.now() + days * 86_400_000).toISOString()
  return usage().monthly({ from: at(-1), to: at(1) })
}
