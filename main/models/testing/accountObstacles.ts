import type { Call } from './calls.ts'
import { refusalBy, Reply } from './providerReplies.ts'

/** What the owner of an account has left undone or forbidden, with its provider's answer to the calls that this stops. */
export const OBSTACLES = {
  'no pay-as-you-go': () => mistralRefusal(402, 'billing_no_api_budget_configured'),
  'no credit': (call) =>
    call.provider === 'mistral'
      ? mistralRefusal(402, 'billing_wallet_depleted')
      : call.service === 'chat' &&
        refusalBy(
          call,
          400,
          'Your credit balance is too low to access the Anthropic API. Please go to Plans & Billing.',
        ),
  'spending limit': (call) =>
    call.service === 'chat' &&
    refusalBy(
      call,
      400,
      'You have reached your specified API usage limits. You will regain access on 2027-01-01 at 00:00 UTC.',
    ),
  'may not list models': (call) =>
    call.service === 'models' &&
    refusalBy(call, 403, 'You have insufficient permissions for this operation. Missing scopes: api.model.read.'),
  'may not call models': (call) =>
    call.service === 'chat' &&
    refusalBy(call, 401, 'You have insufficient permissions for this operation. Missing scopes: model.request.'),
  'bound to a region': (call) =>
    refusalBy(call, 401, 'This project must be accessed through its regional hostname.', 'incorrect_hostname'),
  'privacy leaves no host': (call) =>
    call.service === 'chat' &&
    refusalBy(
      call,
      404,
      'No endpoints found matching your data policy. Configure: https://openrouter.ai/settings/privacy',
    ),
  'no host at all': (call) => call.service === 'chat' && refusalBy(call, 404, `No endpoints found for ${call.model}.`),
} satisfies Record<string, (call: Call) => Reply | false>

export type Obstacle = keyof typeof OBSTACLES

/** Mistral names its reasons in `type`. */
export function mistralRefusal(status: number, type: string): Reply {
  return new Reply(status, { object: 'error', message: type.replaceAll('_', ' '), type, param: null, code: null })
}
