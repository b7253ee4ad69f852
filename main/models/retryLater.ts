import { messageOf } from '../../core/failureCodes.ts'

// When work in the background is tried again after a model brought no answer.

/** How long a connection that failed waits at first. Each further wait is twice as long, up to the longest. */
export const FIRST_WAIT_MS = 5000
export const LONGEST_WAIT_MS = 60 * 60_000

/** A piece that fails so often while others are answered is itself the reason. */
export const MOST_FAILURES = 3

/** The model answered, or refused this very request: the same words would end alike. */
const UNUSABLE =
  /^(?:model_(?:empty_response|truncated|budget_exceeded)|judge_invalid_answer|model_upstream_(?:400|413|415|422)(?::context_length_exceeded)?$)/

/**
 * No connection, no credit, a refused key, a busy provider, or the user has just changed or switched off what is asked:
 * another time it may go through.
 */
const PASSING =
  /^(?:model_upstream_|model_timeout|fetch failed|redirection_|traitement_|autorisation_|connexion_|profil_|cle_|routage_|point_de_terminaison_|azure_)/

/** How an attempt ended that brought no answer: the one rule for all work in the background. */
export function endOf(failure: unknown): 'unusable' | 'passing' | 'other' {
  const message = messageOf(failure)
  if (UNUSABLE.test(message)) return 'unusable'
  return PASSING.test(message) ? 'passing' : 'other'
}
