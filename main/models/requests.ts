/*
 * Answers the window's model requests where no provider can be reached: whatever would need a
 * connection is refused with a fixed code, and only the monthly usage is really read.
 */
import type { Handlers } from '../../bridge/operations.ts'
import { parseMonthlyQuery } from './usage/periods.ts'
import { usage } from './usage/register.ts'

export const modelRequests = {
  modelConfigured: () => false,
  connectModel: () => ({ ok: false, error: 'fournisseur_inconnu' }),
  // No sign-in can begin here, so there is nothing to end and cancelling succeeds.
  cancelSignInModel: () => ({ ok: true }),
  signInModel: () => ({ ok: false, error: 'fournisseur_inconnu' }),
  activateModel: () => ({ ok: false, error: 'aucune_proposition' }),
  readModelAccount: () => null,
  assignTreatment: () => ({ ok: false, error: 'connexion_absente' }),
  testModel: () => ({ ok: false, id: '—', ms: 0, error: 'traitement_non_configure' }),
  usageMonthly: (query) => usage().monthly(parseMonthlyQuery(query)),
} satisfies Partial<Handlers>
