/*
 * Handlers that take raw values from the window, pass them to the connection, routing and usage
 * functions with the shared `base()` and the present time, and cut the results down to what the
 * window needs. The two that change treatments test the shape of their arguments first, so a
 * malformed value ends here with a code and changes nothing. Calls that may run long get the
 * shutdown signal, so quitting can end them.
 */
import type { Handlers } from '../../bridge/operations.ts'
import { isRecord } from '../../core/json.ts'
import { isTreatment, secretRefFor, TREATMENTS } from '../../core/models/treatments.ts'
import { base } from '../app/engine.ts'
import { track } from '../app/tellFeatures.ts'
import { shutdownWork } from '../app/quitApplication.ts'
import { readRouting, routedConfig } from './allowTreatment.ts'
import { activateProposed, assignTreatment, proposeConnection, type Target } from './activateOrRemoveConnections.ts'
import { forTreatment, isLocalOnly } from './callModel.ts'
import { parseMonthlyQuery } from './usage/monthlyCosts.ts'
import { usage } from './usage/usage.ts'

// What the window asks about models. A refusal that the user can act on is an answer, with its code; all that talks to
// a provider is loaded at its first use.

const INVALID = { ok: false, error: 'requete_invalide' } as const

const connecting = (): Promise<typeof import('./connectProvider.ts')> => import('./connectProvider.ts')

export const modelRequests = {
  modelConfigured: () => TREATMENTS.some((treatment) => forTreatment(treatment)),

  connectModel: async (text, endpoint?, expected?) => (await connecting()).connectModel(text, endpoint, expected),

  signInModel: async () => (await connecting()).signInModel(),

  // A repeated import yields the same module, so this reaches the state that `signInModel` works
  // on.
  async cancelSignInModel() {
    const { cancelSignIn } = await connecting()
    cancelSignIn()
    return { ok: true }
  },

  missingModel: async (model, key) => (await connecting()).missingModel(model, key),

  proposeConnection(connectionId) {
    const result = proposeConnection(base(), connectionId, now())
    return result.ok ? { ok: true } : { ok: false, error: result.code }
  },

  activateModel(reviewed) {
    // Accepts `{ document_reading: 3 }`, but not `{ document_reading: '3' }` or a key that is no
    // treatment. An empty record passes too, since `every` holds for no entries;
    // `activateProposed` then decides.
    const isReviewed = ([treatment, revision]: [string, unknown]): boolean =>
      isTreatment(treatment) && Number.isInteger(revision)
    if (!isRecord(reviewed) || !Object.entries(reviewed).every(isReviewed)) return INVALID
    const result = activateProposed(base(), reviewed, now())
    if (!result.ok) return { ok: false, error: result.code }
    // Taken from the outcome and not from `reviewed`, so the answer and the count follow what was
    // carried out.
    const activated = result.outcome.proposed.map(({ treatment }) => treatment)
    track('model_treatments_activated', { count: String(activated.length) })
    return { ok: true, activated }
  },

  assignTreatment(treatment, connectionId, reviewedRevision) {
    if (!isTreatment(treatment)) return { ok: false, error: 'traitement_inconnu' }
    if (!Number.isInteger(reviewedRevision) || (connectionId != null && typeof connectionId !== 'string'))
      return INVALID
    // Null and undefined both switch the treatment off. An empty string is still a connection id
    // and goes on to `assignTreatment`.
    const target: Target = connectionId == null ? { kind: 'off' } : { kind: 'connection', connectionId }
    const result = assignTreatment(base(), treatment, target, reviewedRevision, now())
    if (!result.ok) return { ok: false, error: result.code }
    track('model_treatment_changed', { treatment, to: target.kind === 'off' ? 'none' : 'access' })
    return { ok: true, activated: target.kind === 'off' ? [] : [treatment] }
  },

  async readModelAccount() {
    const { readAccount } = await import('./router/openRouterCredit.ts')
    // Asked before the key is read, so local-only mode sends no request.
    if (isLocalOnly()) return null
    const router = Object.values(readRouting(base()).connections).find(({ profile }) => profile.id === 'openrouter')
    // Without a router connection or a credential the secret is not looked up, and the answer is
    // null, as it is for an empty key.
    const key = router?.credential && base().getSecret(secretRefFor(router.id))
    return key ? readAccount(key, now(), shutdownWork.signal) : null
  },

  async testModel() {
    const { probe } = await import('./testModel.ts')
    const routed = routedConfig(base(), 'worksheet', isLocalOnly())
    // A refused route takes the shape of a test result, with a dash and 0 ms, because no model was
    // called.
    return routed.ok ? probe(routed.config, shutdownWork.signal) : { ok: false, id: '—', ms: 0, error: routed.code }
  },

  usageMonthly: (query) => usage().monthly(parseMonthlyQuery(query)),
} satisfies Partial<Handlers>

function now(): string {
  return new Date().toISOString()
}
