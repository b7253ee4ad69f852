import type { Worksheet, WorksheetProposal } from '../worksheetRecords.ts'

// The letters that worksheets propose, or have sent.

export type Reminder = Extract<WorksheetProposal, { kind: 'reminder' }>

export function remindersOf(worksheets: readonly Worksheet[]): Reminder[] {
  return worksheets.flatMap(({ proposals }) => proposals).filter((proposal) => proposal.kind === 'reminder')
}
