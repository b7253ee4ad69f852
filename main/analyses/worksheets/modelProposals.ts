import { isValidIsoDate } from '../../../core/dates.ts'
import { liesWithMail } from '../../../core/siteFolderNames.ts'
import { mailSubject } from '../../../core/cutMailSubject.ts'
import type { ActionView, IsoDay, Stakeholder } from '../../../core/siteRecords.ts'
import { companyOfAction, isOurAction, readerOfAction } from '../../../core/register/firmOfAction.ts'
import { nameKey } from '../../../core/register/firmNames.ts'
import { addressOf } from '../../../core/register/sitePeople.ts'
import { type PendingCommitment, promisesBehind } from '../../../core/register/pendingCommitments.ts'
import { TRADE_LABEL } from '../../../core/register/trades.ts'
import { onOneLine } from '../../../core/search/search.ts'
import { refsIn } from '../../../core/search/findReferences.ts'
import { normalize } from '../../../core/search/withoutAccents.ts'
import { passages } from '../../../core/search/sentences.ts'
import { wordingFor } from '../../../core/wording/wording.ts'
import { lineSaidAgain } from '../../../core/register/continuedLines.ts'
import type {
  ProposalContent,
  Worksheet,
  WorksheetCitation,
  WorksheetContext,
  WorksheetProposal,
} from '../../../core/worksheetRecords.ts'
import { writerOf } from '../../../core/worksheets/citeCommitments.ts'
import { answeredRefs } from '../../../core/worksheets/dueReminders.ts'
import { type Dossier, openDossier } from '../../../core/worksheets/indexDossier.ts'
import { contactOf, reminder } from '../../../core/worksheets/reminderLetter.ts'
import { Rewrite } from '../../../core/worksheets/worksheetBuilder.ts'
import type { AnswerProposal } from './parseWorksheet.ts'
import { addsNothing, isTrueTo } from './reminderChecks.ts'
import { piecesShown } from './piecesForModel.ts'

// What a model may propose: changes of open actions, on days that exist, and letters to the site's own companies.

const QUOTATION = /«(?:[^»\n]|\n(?!\n))*»|“(?:[^”\n]|\n(?!\n))*”/g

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
    if (!content) continue
    const cited = [...new Set(proposal.cites.flatMap((n) => renumbered.get(n) ?? []))]
    const cites = cited.length > 0 ? cited : sourcesOf(content, draft, citations)
    if (!cites) continue
    const sources = citations.flatMap(({ n, pieceId }) => (cites.includes(n) ? pieceId : []))
    if (repair.isSettled(content, sources)) continue
    kept.push({
      id: `${draft.id}-m${kept.length + 1}`,
      status: 'proposed',
      cites,
      ...withWriters(content, ctx, sources),
    })
  }
  return kept
}

/**
 * What stands behind a proposal that cites nothing. A closing or a postponement takes the source of the draft's own;
 * without one it is made up, unless the user asked for it.
 */
function sourcesOf(content: Proposed, draft: Worksheet, citations: WorksheetCitation[]): number[] | undefined {
  if (content.kind !== 'postpone' && content.kind !== 'close') return []
  const drafted = draft.proposals.find(
    (one) =>
      one.kind === content.kind &&
      one.ref === content.ref &&
      (one.kind !== 'postpone' || content.kind !== 'postpone' || one.newDeadline === content.newDeadline),
  )
  if (!drafted) return isAskedFor(content, draft.question) ? [] : undefined
  return draft.citations
    .filter(({ n }) => drafted.cites.includes(n))
    .map((source) => {
      const known = citations.find(({ pieceId }) => pieceId === source.pieceId)
      if (known) return known.n
      const n = citations.length + 1
      citations.push({ ...source, n })
      return n
    })
}

const ASKS_TO = {
  close: /(?<!\p{L})(?:(?:sold|cl[ôo]tur|ferm|l[eè]v)(?:e|er|ez)|clos|close(?! to)|clear|settle)(?!\p{L})/iu,
  postpone: /(?<!\p{L})(?:(?:report|repouss|d[ée]cal)(?:e|er|ez)|postpone|put off|push back|move)(?!\p{L})/iu,
}

/** "Solde A-012", but not "Qu’est-ce qui est soldé ?" */
function isAskedFor({ kind, ref }: { kind: keyof typeof ASKS_TO; ref: string }, question: string): boolean {
  const named = refsIn(question)
  return ASKS_TO[kind].test(question.normalize()) && (named.length === 0 || named.includes(ref))
}

/** Whoever reads what is asked of the register reads who said so. The model may have left that out. */
function withWriters(content: Proposed, { pieces }: WorksheetContext, sources: readonly string[]): Proposed {
  if (content.kind !== 'postpone' && content.kind !== 'close') return content
  const writers = pieces.flatMap((piece) => (sources.includes(piece.id) ? writerOf(piece) : []))
  const unnamed = [...new Set(writers)].filter((writer) => !content.reason.includes(writer))
  return { ...content, reason: [content.reason, ...unnamed].join(' — ') }
}

class ProposalRepair {
  private readonly ctx: WorksheetContext
  private readonly dossier: Dossier
  private readonly draft: Worksheet
  private readonly actions: Map<string, ActionView>
  private readonly open: ActionView[]
  private readonly waiting: PendingCommitment[]
  private readonly answered: Set<string>
  private readonly seen = new Set<string>()

  constructor(ctx: WorksheetContext, draft: Worksheet) {
    this.ctx = ctx
    this.draft = draft
    this.dossier = openDossier(ctx)
    this.waiting = this.dossier.pending
    this.answered = answeredRefs(this.dossier)
    this.open = ctx.register.filter(({ status }) => status === 'open')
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
        return description?.trim() ? this.creation(proposal, description) : undefined
      case 'reminder':
        return this.reminder(proposal)
      case 'archive':
        return this.isFirst(kind) ? { kind, title: proposal.title ?? this.draft.title, text: '' } : undefined
    }
  }

  private creation(proposal: AnswerProposal, description: string): Proposed | undefined {
    const owner = proposal.owner?.trim() || wordingFor(this.ctx.language).register.unassignedOwner
    const known = lineSaidAgain({ description, owner }, this.open, (line) => companyOfAction(this.ctx, line))
    // What is open in the same words is that action, and another day is its new one.
    if (known) return this.of({ ...proposal, kind: 'postpone', ref: known.ref, newDeadline: proposal.deadline ?? null })
    if (!this.isFirst('create', description)) return undefined
    const deadline = dayOf(proposal.deadline) ?? this.ctx.today
    return { kind: 'create', description, tradeCode: this.tradeOf(proposal), owner, deadline }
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

  /** The model's letter, the draft's where that one isn't for its reader, or else the one that the rules write. */
  private reminder({ to, company, subject: title, body: text, refs }: AnswerProposal): Proposed | undefined {
    const chased = (refs ?? []).flatMap((ref) => this.actions.get(ref) ?? [])
    const party = chased[0] && readerOfAction(this.ctx.stakeholders, chased[0])
    if (!party || chased.some(({ deadline }) => !deadline) || !title?.trim() || !text) return undefined
    if (!this.isFirst('reminder', party.id)) return undefined

    const email = addressOf(this.ctx.site, party)
    const addressed = { kind: 'reminder' as const, to: email, toName: contactOf(party), company: party.company }
    const drafted = this.draft.proposals
      .filter((proposal) => proposal.kind === 'reminder')
      .find((letter) => letter.to === email && letter.company === party.company && letter.toName === addressed.toName)
    const isTheirs =
      chased.every((action) => readerOfAction(this.ctx.stakeholders, action)?.id === party.id) &&
      (!to?.trim() || to.trim().toLowerCase() === email.toLowerCase()) &&
      (!company?.trim() || nameKey(company) === nameKey(party.company))
    const mayBeChased = chased.every((action) => this.isToChase(action))
    const ruled = drafted ?? (isTheirs && mayBeChased ? this.ruled(party, chased) : undefined)
    if (ruled?.kind !== 'reminder' || !ruled.refs.length) return undefined

    // A second line would reach the mail program as another of the mail's fields.
    const subject = mailSubject(title.replace(/\s+/g, ' '))
    // A clause brings the line breaks of its PDF along.
    const body = text.replace(QUOTATION, (quoted) => onOneLine(quoted))
    // Some models only write hyphens at which no line is broken.
    const written = body.replace(/[\u2010\u2011]/g, '-')
    const folded = normalize(written)
    const shown = { ...this.ctx, pieces: piecesShown(this.ctx, this.draft) }
    const given = [
      ruled.subject,
      ruled.body,
      this.draft.question,
      ...this.clausesFor(party),
      ...chased.map(lineOf),
    ].join('\n')
    if (
      isTheirs &&
      mayBeChased &&
      chased.every(({ description }) => folded.includes(normalize(description))) &&
      [subject, written].every((text) => isTrueTo(shown, text, given, chased)) &&
      addsNothing(this.ctx, `${subject}\n${written}`, given, party)
    ) {
      const isKept = subject === ruled.subject && body.trim() === ruled.body.trim()
      const { quoted } = ruled
      return {
        ...{ ...addressed, subject, body, refs: chased.map(({ ref }) => ref) },
        ...(isKept ? quoted && { quoted } : { reworded: true }),
      }
    }
    // The model's citations are not about this one.
    const { subject: ruledSubject, body: ruledBody, refs: ruledRefs, quoted } = ruled
    return {
      ...addressed,
      subject: ruledSubject,
      body: ruledBody,
      refs: ruledRefs,
      ...(quoted && { quoted }),
      cites: [],
    }
  }

  private ruled(party: Stakeholder, chased: ActionView[]): WorksheetProposal {
    return reminder(this.dossier, new Rewrite(this.draft.id), party, chased)
  }

  /** What the contracts of a firm say of penalties. */
  private clausesFor({ company }: Stakeholder): string[] {
    const contracts = this.ctx.pieces.filter(({ kind, href = '' }) => kind === 'contract' && !liesWithMail(href))
    return contracts
      .filter(({ text }) => normalize(text).includes(normalize(company)))
      .flatMap((contract) => passages(contract.text).filter((sentence) => /p[ée]nalit|penalt|damages/i.test(sentence)))
  }

  /** Nobody is chased for what is done or the user's own, nor for what they have answered for in writing. */
  private isToChase(action: ActionView): boolean {
    return action.status === 'open' && !this.answered.has(action.ref) && !isOurAction(this.ctx, action)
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

function lineOf({ ref, description, owner }: ActionView): string {
  return `${ref} ${description} ${owner}`
}

/** A day of the calendar, with nothing after it. */
function dayOf(text: string | null | undefined): IsoDay | undefined {
  return text?.length === 10 ? isValidIsoDate(text) : undefined
}
