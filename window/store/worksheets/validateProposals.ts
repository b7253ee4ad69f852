/*
 * Settles the proposals of a worksheet: each is either carried out or set aside, and only while
 * its status is still "proposed". Validation is one write: the proposal is looked up, carried out,
 * its source marked, its settled copy put in its place and a journal line added. A refusal is
 * thrown out of that write and comes back as a sentence for the user. Ignoring marks and replaces
 * the proposal too, but carries nothing out.
 */
import { refuse } from '../../../core/failureCodes.ts'
import { worksheetText } from '../../../core/worksheets/worksheetAsText.ts'
import type { Worksheet, WorksheetProposal } from '../../../core/worksheetRecords.ts'
import { formatDateShort, time } from '../interfaceDates.ts'
import { journal } from '../writeJournal.ts'
import { t } from '../interfaceLanguage.ts'
import { addPiece, nextRef } from '../pieces/addPiece.ts'
import { closeAction, openAction, postponeAction, postponedTo } from '../register/changeActions.ts'
import { registerCtx } from '../siteContext.ts'
import { type DeskState, edit, getState, set } from '../state.ts'
import { proposedRefs } from './askQuestion.ts'
import { refusalOf, saidOn } from './outdatedProposals.ts'
import { markAnswered, markSource } from './answeredCommitments.ts'

/** A proposal of a worksheet that still waits for the user. */
export function openProposal(
  { worksheets }: Pick<DeskState, 'worksheets'>,
  worksheetId: string,
  proposalId: string,
): { worksheet: Worksheet; proposal: WorksheetProposal } | undefined {
  const worksheet = worksheets.find(({ id }) => id === worksheetId)
  const proposal = worksheet?.proposals.find(({ id }) => id === proposalId)
  // One check covers an unknown worksheet, an unknown proposal and one that is settled already, so
  // a second click does not carry out the same proposal again.
  return worksheet && proposal?.status === 'proposed' ? { worksheet, proposal } : undefined
}

/** Part of a write. */
export function replaceProposal(state: Pick<DeskState, 'worksheets'>, proposal: WorksheetProposal): void {
  // Only the worksheet that holds the proposal is copied; the others keep their identity. An id
  // found nowhere changes no worksheet.
  state.worksheets = state.worksheets.map((worksheet) =>
    worksheet.proposals.some(({ id }) => id === proposal.id)
      ? { ...worksheet, proposals: worksheet.proposals.map((each) => (each.id === proposal.id ? proposal : each)) }
      : worksheet,
  )
}

/**
 * Does what a proposal proposes, and says what was done. Where the register refuses, the sentence says so and the proposal
 * is still "proposed". Null when there was nothing to do. A reminder goes through `sendReminder`.
 */
export function validateProposal(worksheetId: string, proposalId: string): string | null {
  try {
    return edit((state) => {
      const open = openProposal(state, worksheetId, proposalId)
      if (!open || open.proposal.kind === 'reminder') return null
      const { worksheet, proposal } = open
      // Comes before the marking and the replacing: when this throws, neither they nor the journal
      // line run, and the proposal stays open.
      const result = carryOut(state, worksheet, open.proposal)
      markSource(state, worksheet, proposal)
      replaceProposal(state, { ...proposal, status: 'validated', result })
      journal(state, {
        kind: 'validation',
        title: result,
        link: { type: 'worksheet', id: worksheetId },
        detail: t('store.journal.validatedBy', {
          ref: worksheet.ref,
          who: state.firm.members[0]?.name || t('store.theCoordinator'),
        }),
      })
      return result
    })
  } catch (error) {
    // The message is cut at its first colon: `locked:AC-12` would give `locked`. An empty message,
    // or something thrown that is no Error, gives `error`.
    const reason = (error instanceof Error && error.message.split(':')[0]) || 'error'
    return t('store.proposal.refused', { reason })
  }
}

function carryOut(
  state: DeskState,
  worksheet: Worksheet,
  proposal: Exclude<WorksheetProposal, { kind: 'reminder' }>,
): string {
  // Filing a note changes no action of the register, so it does not pass the refusal check below.
  if (proposal.kind === 'archive') return fileNote(state, worksheet, proposal.title)
  const refusal = refusalOf(state, worksheet, proposal)
  // The code stands before the colon because `validateProposal` shows only that part as the
  // reason.
  if (refusal) refuse(`${refusal.code}:${refusal.ref}`)
  switch (proposal.kind) {
    case 'postpone': {
      const { ref, newDeadline, reason } = proposal
      const saidAt = saidOn(state, worksheet, proposal) || undefined
      return postponedTo(postponeAction(registerCtx(state), ref, newDeadline, reason, saidAt))
    }
    case 'close': {
      const { ref, reason } = proposal
      closeAction(registerCtx(state), ref, reason)
      return t('store.proposal.closed', { ref })
    }
    case 'create': {
      const { description, tradeCode, owner, deadline, emailId } = proposal
      // The origin is not stored as such: a proposal with an `emailId` counts as coming from an
      // email, any other from a meeting.
      const source = emailId ? 'email' : 'meeting'
      const { ref } = openAction(state, { description, tradeCode, owner, deadline, source })
      // Keeps the first five characters: a date written 15/07/2026 would be shown as 15/07.
      return t('store.proposal.opened', { ref, date: formatDateShort(deadline).slice(0, 5) })
    }
  }
}

function fileNote(state: DeskState, worksheet: Worksheet, title: string): string {
  // Taken once, since the piece's id, its ref and the returned sentence must agree. Site `kpr`,
  // ref `NT-7` and worksheet `CR-3` give `pc-kpr-nt-7-cr-3`.
  const ref = nextRef(state, 'NT')
  addPiece(state, {
    id: `pc-${state.site.id}-${ref.toLowerCase()}-${worksheet.ref.toLowerCase()}`,
    siteId: state.site.id,
    kind: 'note',
    ref,
    title,
    date: time(state.today),
    meta: t('store.piece.fromWorksheet', { ref: worksheet.ref }),
    author: 'Quillbeam',
    text: worksheetText(worksheet),
    refs: proposedRefs(worksheet),
  })
  return t('store.proposal.filed', { ref })
}

export function ignoreProposal(worksheetId: string, proposalId: string): void {
  // Looked up before the write, so that nothing is written when the proposal is no longer open.
  const open = openProposal(getState(), worksheetId, proposalId)
  if (!open) return
  set((state) => {
    markAnswered(state, open.worksheet, open.proposal)
    replaceProposal(state, { ...open.proposal, status: 'ignored', result: t('store.proposal.ignored') })
  })
}
