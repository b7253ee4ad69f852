import { partiesOf } from '../register/clientAndDesigner.ts'
import { isOurAction, readerOfAction } from '../register/firmOfAction.ts'
import { isCalled } from '../register/firmNames.ts'
import type { ActionView } from '../siteRecords.ts'
import { delaysOf } from '../register/postponedActions.ts'
import { type Dossier, action } from './indexDossier.ts'
import { liesWithMail } from '../siteFolderNames.ts'
import { meetingSetDay } from '../register/daysGivenSince.ts'
import { isFrom } from '../register/whoHasWritten.ts'
import { confirmedRefs, type PendingCommitment, saidAt } from '../register/pendingCommitments.ts'

/** Late actions, and postponed ones due within 3 days, unless somebody already answered for them in writing. */
export function actionsToRemind(dossier: Dossier): ActionView[] {
  const answered = answeredRefs(dossier)
  return dossier.openActions.filter((action) => {
    const { urgency, daysRemaining } = action
    if (daysRemaining === null || answered.has(action.ref)) return false
    return (urgency === 'late' || (daysRemaining <= 3 && delaysOf(action).length > 0)) && !isOurAction(dossier, action)
  })
}

/** The actions that somebody who may do so has already answered for in writing. */
export function answeredRefs(dossier: Dossier): Set<string> {
  const answered = dossier.pending.filter((pending) => holdsOff(dossier, pending))
  return new Set([...answered.map(({ commitment }) => commitment.actionRef!), ...confirmedRefs(dossier)])
}

/**
 * Whether a word keeps a letter back. That something is done, a mail says for its own firm, the client or the designer
 * alone, and only until the day that a meeting has given it since.
 */
export function holdsOff(dossier: Dossier, pending: PendingCommitment): boolean {
  const { piece, commitment } = pending
  const { actionRef, disposition } = commitment
  const target = action(dossier, actionRef)
  if (!target || disposition !== 'close-action') return !!actionRef
  if (target.urgency === 'late' && meetingSetDay(target, saidAt(pending), dossier.reports)) return false
  if (piece.kind !== 'email') return !liesWithMail(piece.href ?? '')
  const firm = readerOfAction(dossier.stakeholders, target)
  const colleagues = dossier.stakeholders.filter((one) => firm && isCalled(one, firm.company))
  return [...colleagues, ...partiesOf(dossier.site)].some((one) => isFrom(piece, one))
}
