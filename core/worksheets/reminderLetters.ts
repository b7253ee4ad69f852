// Reminder letters: which actions are chased, and one letter for each company.

import { formatDateLong, proseDate } from '../dates.ts'
import { addressOf, inCharge, isOurs } from '../register/people.ts'
import type { ActionView, Stakeholder } from '../records.ts'
import { delaysOf, reportThatSays } from '../register/register.ts'
import { onOneLine } from '../search/search.ts'
import type { JudgedFacts, WorksheetProposal } from '../worksheetRecords.ts'
import { promisedRefs } from './commitments.ts'
import { isFitFor, mayBeTheirWords } from './discretion.ts'
import { contactOf } from './dossier.ts'
import type { Dossier } from './dossier.ts'
import { nextMeeting } from './meeting.ts'
import { contractWithPenalties, folderSays, penaltyQuote } from './passages.ts'
import type { Rewrite } from './rewrite.ts'

/** Late actions, and postponed ones due within 3 days, unless somebody already answered for them in writing. */
export function actionsToRemind(dossier: Dossier): ActionView[] {
  const promised = promisedRefs(dossier)
  return dossier.openActions.filter((action) => {
    const { urgency, daysRemaining } = action
    if (daysRemaining === null || promised.has(action.ref)) return false
    return (urgency === 'late' || (daysRemaining <= 3 && delaysOf(action).length > 0)) && !isOurs(dossier.firm, action)
  })
}

/** One letter for each stakeholder, in the order of their first action. */
export function remindersFor(
  dossier: Dossier,
  builder: Rewrite,
  actions: readonly ActionView[],
  facts?: JudgedFacts,
): WorksheetProposal[] {
  const byReader = Map.groupBy(actions, (action) => inCharge(dossier.stakeholders, action))
  return Array.from(byReader, ([reader, theirs]) =>
    reader ? [reminder(dossier, builder, reader, theirs, facts)] : [],
  ).flat()
}

export function reminder(
  dossier: Dossier,
  builder: Rewrite,
  stakeholder: Stakeholder,
  actions: readonly ActionView[],
  facts?: JudgedFacts,
): WorksheetProposal {
  const { site, firm, language } = dossier
  const words = dossier.words.reminder
  const cites = new Set<number>()
  const paragraphs = [words.greeting(contactOf(stakeholder)), '']

  for (const action of actions) {
    paragraphs.push(registerLine(dossier, action))
    const contract = delaysOf(action).length > 0 && contractWithPenalties(dossier, action, facts)
    if (contract) {
      cites.add(builder.cite(contract.piece, contract.sentence))
      paragraphs.push(words.contractualDeadline(penaltyQuote(contract.sentence)))
    }
    const onRecord = folderSays(dossier, action)
    if (
      onRecord &&
      onRecord.piece.kind !== 'contract' &&
      !mayBeTheirWords(stakeholder, dossier, onRecord.piece) &&
      isFitFor(stakeholder, dossier.stakeholders, action.ref, onRecord.sentence)
    ) {
      cites.add(builder.cite(onRecord.piece, onRecord.sentence))
      paragraphs.push(words.onRecord(onRecord.sentence))
    }
    paragraphs.push('')
  }

  const meeting = nextMeeting(dossier)
  const referent = firm.members.find((member) => member.id === site.coordinatorReferentId)
  paragraphs.push(
    meeting
      ? words.closing(meeting.number, formatDateLong(meeting.date, language), meeting.time)
      : words.closingWithoutMeeting,
    '',
    referent?.name || words.coordinatorFallback,
    referent?.role || words.coordinatorRole,
    firm.branding.name,
  )

  const refs = actions.map((action) => action.ref)
  const only = actions.length === 1 ? onOneLine(actions[0]!.description) : null
  return builder.prop({
    kind: 'reminder',
    to: addressOf(site, stakeholder),
    toName: contactOf(stakeholder),
    company: stakeholder.company,
    subject: words.subject(site.code, refs.join(', '), only, actions.length),
    body: paragraphs.join('\n'),
    refs,
    cites: [...cites],
  })
}

function registerLine({ site, language, words }: Dossier, action: ActionView): string {
  return words.reminder.registerLine(
    site.name,
    action.ref,
    onOneLine(action.description),
    delaysOf(action).map(({ report, afterReport }) => reportThatSays(report, afterReport)),
    action.urgency === 'late'
      ? { overdue: true, date: proseDate(action.deadline, language), days: -action.daysRemaining! }
      : { overdue: false, date: formatDateLong(action.deadline, language) },
  )
}
