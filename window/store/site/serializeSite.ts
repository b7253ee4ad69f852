import { PERSISTED, type SiteState, STATE_VERSION } from '../../../core/siteState.ts'
import type { DeskState } from '../state.ts'

/** What is stored of the state: the site's own fields, in their order, and the linked folder. */
export function serialize(state: DeskState): SiteState {
  const fields = Object.fromEntries(PERSISTED.map((key) => [key, state[key]]))
  return {
    ...(fields as Pick<DeskState, (typeof PERSISTED)[number]>),
    version: STATE_VERSION,
    localFolder: state.settings.localFolder,
  }
}
