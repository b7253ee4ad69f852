import type { Stakeholder } from '../../../core/siteRecords.ts'
import { fingerprint } from '../../../core/fingerprint.ts'
import { remindersOf } from '../../../core/worksheets/remindersOf.ts'
import type { DeskState } from '../state.ts'

type OlderPerson = Stakeholder & { getsReports?: boolean }

/**
 * Earlier versions kept the addresses that a mail had brought among those that the user had typed. The user's hand counts,
 * and a letter that left; all others are asked about on the next report's sheet.
 */
export function recallWords(state: Pick<DeskState, 'mode' | 'stakeholders' | 'worksheets'>): void {
  if (state.stakeholders.every(({ receives }) => receives)) return
  const letters = remindersOf(state.worksheets).filter(({ status }) => status === 'sent')
  const written = new Set(letters.map(({ to }) => to.toLowerCase()))
  state.stakeholders = state.stakeholders.map((one: OlderPerson) => {
    const { getsReports, ...kept } = one
    if (kept.receives) return one
    const email = kept.email.trim().toLowerCase()
    // Somebody who was known by a mail alone bears its address in the id.
    const isTyped = getsReports === true && (kept.summoned || !kept.id.includes(`-${fingerprint(email)}`))
    if (state.mode === 'demo' || isTyped || written.has(email)) return { ...kept, receives: 'all' }
    return getsReports === false ? { ...kept, receives: 'nothing' } : getsReports === undefined ? one : kept
  })
}
