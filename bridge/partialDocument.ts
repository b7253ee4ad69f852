import type { SiteState } from '../core/siteState.ts'
import { isMark } from './recordMarks.ts'

/** Whether a site had a current document to change, or what the change itself has thrown. */
export type ChangeOutcome = { made: boolean } | { thrown: unknown }

/** Stops a change at a list whose records have not been read. */
class Unread extends Error {}

/**
 * Tries a change on a document of which some lists still stand in marks. Answers the changed document, or the name of the
 * list that has to be read first.
 */
export function tryChange(document: SiteState, change: (site: SiteState) => void): SiteState | string {
  const changed: Record<string, unknown> = { ...document }
  let wanted: string | undefined
  const site = new Proxy(changed, {
    get(members, name: string) {
      const member = members[name]
      if (!Array.isArray(member) || !member.some(isMark)) return member
      wanted ??= name
      throw new Unread()
    },
  })
  try {
    change(site as unknown as SiteState)
  } catch (error) {
    if (!wanted) throw error
  }
  return wanted ?? (changed as unknown as SiteState)
}
