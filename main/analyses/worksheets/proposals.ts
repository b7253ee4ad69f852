import { isValidIsoDate } from '../../../core/dates.ts'
import type { ActionView, IsoDay } from '../../../core/records.ts'
import { addressOf, inCharge } from '../../../core/register/people.ts'
import { type PendingCommitment, pendingCommitments, promisesBehind } from '../../../core/register/promises.ts'
import { TRADE_LABEL } from '../../../core/register/trades.ts'
import { normalize } from '../../../core/search/search.ts'
import { wordingFor } from '../../../core/wording/wording.ts'
import type {
  ProposalContent,
  Worksheet,
  WorksheetCitation,
  WorksheetContext,
  WorksheetProposal,
} from '../../../core/worksheetRecords.ts'
import { contactOf } from '../../../core/worksheets/dossier.ts'
import type { AnswerProposal } from './answer.ts'
import { isTrueTo } from './letters.ts'
import { piecesShown } from './prompt.ts'

// What a model may propose: changes of open actions, on days that exist, and letters to the site's own companies.

type Proposed = ProposalContent & { cites?: number[] }

export function repairProposals(
  given: readonly AnswerProposal[],
  ctx: WorksheetContext,
  draft: Worksheet,
  { citations, renumbered }: { citations: WorksheetCitation[]; renumbered: ReadonlyMap<number, number> },
): WorksheetProposal[] {
  const repair = new ProposalRepair(ctx, draft)
  const kept: WorksheetProposal[] = []
  for (const proposal of given) {
    const content = repair.of(proposal)
    const cites = [...new Set(proposal.cites.flatMap((n) => renumbered.get(n) ?? []))]
    const sources = citations.flatMap(({ n, pieceId }) => (cites.includes(n) ? pieceId : []))
    if (!content || repair.isSettled(content, sources)) continue
    kept.push({ id: `${draft.id}-m${kept.length + 1}`, status: 'proposed', cites, ...content })
  }
  return kept
}

class ProposalRepair {
  private readonly ctx: WorksheetContext
  private readonly draft: Worksheet
  private readonly actions: Map<string, ActionView>
  private readonly waiting: PendingCommitment[]
  private readonly seen = new Set<string>()

  constructor(ctx: WorksheetContext, draft: Worksheet) {
    this.ctx = ctx
    this.draft = draft
    this.waiting = pendingCommitments(ctx)
    this.actions = new Map(ctx.register.map((action) => [action.ref, action]))
  }

  of(proposal: AnswerProposal): Proposed | undefined {
    const { kind, description } = proposal
    const words = wordingFor(this.ctx.language)
    const action = this.actions.get(proposal.ref ?? '')
    const reason = proposal.reason ?? words.worksheetRepair.proposedByQuillbeam
    switch (kind) {
      case 'postpone': {
        const newDeadline = dayOf(proposal.newDeadline)
        if (action?.status !== 'open' || !newDeadline || newDeadline === action.deadline) return undefined
        if (newDeadline < this.ctx.today) return undefined
        return this.isFirst(kind, action.ref) ? { kind, ref: action.ref, newDeadline, reason } : undefined
      }
      case 'close':
        if (action?.status !== 'open') return undefined
        return this.isFirst(kind, action.ref) ? { kind, ref: action.ref, reason } : undefined
      case 'create':
        if (!description?.trim() || !this.isFirst(kind, description)) return undefined
        return {
          kind,
          description,
          tradeCode: this.tradeOf(proposal),
          owner: proposal.owner?.trim() || words.register.unassignedOwner,
          deadline: dayOf(proposal.deadline) ?? this.ctx.today,
        }
      case 'reminder':
        return this.reminder(proposal)
      case 'archive':
        return this.isFirst(kind) ? { kind, title: proposal.title ?? this.draft.title, text: '' } : undefined
    }
  }

  /** A model reads a promise again that waits no longer: the user has answered it, or the site has moved on. */
  isSettled(proposal: ProposalContent, sources: readonly string[]): boolean {
    const { pieces, emails } = this.ctx
    const promises = [...pieces, ...emails]
      .filter(({ id }) => sources.includes(id))
      .flatMap(({ commitments }) => promisesBehind(proposal, commitments ?? []))
      .filter(({ deadline }) => proposal.kind !== 'postpone' || deadline === proposal.newDeadline)
    return promises.length > 0 && !this.waiting.some(({ commitment }) => promises.includes(commitment))
  }

  private reminder({ subject: title, body, refs }: AnswerProposal): Proposed | undefined {
    // A second line would reach the mail program as another of the mail's fields.
    const subject = title?.replace(/\s+/g, ' ').trim()
    const chased = (refs ?? []).flatMap((ref) => this.actions.get(ref) ?? [])
    if (chased.length === 0 || chased.some(({ deadline }) => !deadline)) return undefined
    const party = inCharge(this.ctx.stakeholders, chased[0]!)
    if (!party || !subject || !body || !this.isFirst('reminder', party.id)) return undefined

    const email = addressOf(this.ctx.site, party)
    const addressed = { kind: 'reminder' as const, to: email, toName: contactOf(party), company: party.company }
    // Some models only write hyphens at which no line is broken.
    const written = body.replace(/[\u2010\u2011]/g, '-')
    const folded = normalize(written)
    if (
      chased.every((action) => this.isToChase(action) && folded.includes(normalize(action.description))) &&
      isTrueTo({ ...this.ctx, pieces: piecesShown(this.ctx, this.draft) }, written, party, chased)
    ) {
      return { ...addressed, subject, body, refs: chased.map(({ ref }) => ref) }
    }
    // One that isn't true, or doesn't name its actions, gives way to the draft's. The model's citations are not about that.
    const letter = this.draft.proposals
      .filter((proposal) => proposal.kind === 'reminder')
      .find(({ to, company, toName }) => to === email && company === party.company && toName === addressed.toName)
    if (!letter?.refs.length) return undefined
    return { ...addressed, subject: letter.subject, body: letter.body, refs: letter.refs, cites: [] }
  }

  /** Nobody is chased for what is done, nor for what they have answered for in writing. */
  private isToChase({ ref, status }: ActionView): boolean {
    return status === 'open' && !this.waiting.some(({ commitment }) => commitment.actionRef === ref)
  }

  /** A model is given no list of codes, so it may only use those that the register can show. */
  private tradeOf({ tradeCode }: AnswerProposal): string {
    const code = tradeCode?.trim().toUpperCase() ?? ''
    const isKnown = code === 'TCE' || code in TRADE_LABEL || this.ctx.register.some((row) => row.tradeCode === code)
    return isKnown ? code : 'OPC'
  }

  private isFirst(kind: AnswerProposal['kind'], about = ''): boolean {
    const key = `${kind}:${about}`
    if (this.seen.has(key)) return false
    this.seen.add(key)
    return true
  }
}

/** A day of the calendar, with nothing after it. */
function dayOf(text: string | null | undefined): IsoDay | undefined {
  return text?.length === 10 ? isValidIsoDate(text) : undefined
}
