// Reminder letters: which actions are chased, and one letter for each company.

import { isOurs } from '../register/findPeople.ts'
import type { ActionView } from '../siteRecords.ts'
import { delaysOf } from '../register/postponedActions.ts'
import { answeredRefs } from './citeCommitments.ts'
import type { Dossier } from './openDossier.ts'

/** Late actions, and postponed ones due within 3 days, unless somebody already answered for them in writing. */
export function actionsToRemind(dossier: Dossier): ActionView[] {
  const answered = answeredRefs(dossier)
  return dossier.openActions.filter((action) => {
    const { urgency, daysRemaining } = action
    if (daysRemaining === null || answered.has(action.ref)) return false
    return (urgency === 'late' || (daysRemaining <= 3 && delaysOf(action).length > 0)) && !isOurs(dossier.firm, action)
  })
}
