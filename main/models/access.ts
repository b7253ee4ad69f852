import type { Handlers } from '../../bridge/operations.ts'
import type { MonthlyQuery } from '../../bridge/records.ts'
import { emptyRouting, isUsableRouting, TREATMENTS, type Routing } from '../../core/routing.ts'
import type { Base } from '../app/database.ts'
import { usage } from './usage.ts'

// No model can be connected yet: every treatment is without a route, and answers as it will for a user who has none.

/** The routing document, a member of the settings that only the model requests change. */
export function readRouting(base: Base): Routing {
  const stored = base.getDoc<{ routing?: unknown }>('settings', 'app')?.routing ?? emptyRouting()
  if (!isUsableRouting(stored)) throw new Error('routage_illisible')
  return stored
}

export const modelRequests = {
  modelConfigured: () => false,
  connectModel: () => ({ ok: false, error: 'fournisseur_inconnu' }),
  cancelSignInModel: () => ({ ok: true }),
  signInModel: () => ({ ok: false, error: 'fournisseur_inconnu' }),
  activateModel: () => ({ ok: false, error: 'aucune_proposition' }),
  readModelAccount: () => null,
  assignTreatment: () => ({ ok: false, error: 'connexion_absente' }),
  testModel: () => ({ ok: false, id: '—', ms: 0, error: 'traitement_non_configure' }),
  usageMonthly: (query) => usage().monthly(parseMonthlyQuery(query)),
} satisfies Partial<Handlers>

const LONGEST_QUERY_MS = 400 * 24 * 60 * 60 * 1000
const USAGE_KINDS: readonly unknown[] = [...TREATMENTS, 'connection_test']

function parseMonthlyQuery(query: MonthlyQuery): { from: string; to: string; kind?: string } {
  const { from, to, kind, ...rest } = query ?? {}
  const [start, end] = [Date.parse(from), Date.parse(to)]
  const isPeriod = start < end && end - start <= LONGEST_QUERY_MS
  if (!isPeriod || Object.keys(rest).length > 0 || !(kind == null || USAGE_KINDS.includes(kind))) {
    throw new Error('requete_invalide')
  }
  return { from: new Date(start).toISOString(), to: new Date(end).toISOString(), ...(kind && { kind }) }
}
