// How worksheets and the dossier word the register's lines. Fragments are joined by their callers, so the spaces and the
// punctuation at their ends belong to them. Days arrive formatted.

import type { ActionView } from '../siteRecords.ts'

type DueAction = Pick<ActionView, 'urgency' | 'daysRemaining'>

/** Headings that earlier versions put above a workbook register's summary. */
export const FORMER_WORKBOOK_HEADINGS: string[] = []

export const REGISTER_FR = {
  /** Opens all that the dossier says of a workbook register, which is known by it. */
  workbookHeading: 'Registre d’actions —',
  noDeadline: 'sans date',
  unassignedOwner: 'À affecter',
  dueStatus({ urgency, daysRemaining }: DueAction): string {
    if (urgency === 'closed') return 'soldée'
    if (daysRemaining === null) return 'sans date'
    if (urgency === 'late') return `en retard de ${-daysRemaining} j`
    if (daysRemaining === 0) return 'aujourd’hui'
    return daysRemaining === 1 ? 'demain' : `dans ${daysRemaining} j`
  },
  rowTail: (trade: string, date: string | null, status: string) =>
    ` (${trade}) · ${date === null ? '' : `échéance ${date}, `}${status}`,
  postponedTimes: (times: number) => ` · reportée ×${times}`,
  folderSays: (sentence: string) => `. Dossier : « ${sentence} »`,
  inRegisterLead: ' · au registre ',
  dueAfterRef: (date: string | null, status: string) => ` : ${date === null ? '' : `échéance ${date}, `}${status}`,
  ownerSays: (owner: string, description: string) => `${owner} : ${description}`,
  noneWithin7Days: 'Aucune échéance sous 7 jours.',
}

export const REGISTER_EN: typeof REGISTER_FR = {
  workbookHeading: 'Action register —',
  noDeadline: 'no date',
  unassignedOwner: 'Unassigned',
  dueStatus({ urgency, daysRemaining }) {
    if (urgency === 'closed') return 'closed'
    if (daysRemaining === null) return 'no date'
    if (urgency === 'late') return daysRemaining === -1 ? '1 day late' : `${-daysRemaining} days late`
    if (daysRemaining === 0) return 'today'
    return daysRemaining === 1 ? 'tomorrow' : `in ${daysRemaining} days`
  },
  rowTail: (trade, date, status) => ` (${trade}) · ${date === null ? '' : `due ${date}, `}${status}`,
  postponedTimes: (times) => ` · postponed ×${times}`,
  folderSays: (sentence) => `. On file: “${sentence}”`,
  inRegisterLead: ' · in the register ',
  dueAfterRef: (date, status) => `: ${date === null ? '' : `due ${date}, `}${status}`,
  ownerSays: (owner, description) => `${owner}: ${description}`,
  noneWithin7Days: 'Nothing due within 7 days.',
}
