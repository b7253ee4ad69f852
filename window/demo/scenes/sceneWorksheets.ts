// The worksheets that the scenes end in, fitted to the register as it stands at that moment. They are French, like the
// demonstration's dossier.

import { formatDateShort } from '../../../core/dates.ts'
import { WORKSHEETS } from '../../../core/demo/demoDossier.ts'
import type { ActionEntry, ActionView, Commitment, IsoDay, Piece } from '../../../core/siteRecords.ts'
import { deriveRegister } from '../../../core/register/register.ts'
import { wordingFor } from '../../../core/wording/wording.ts'
import type {
  InlineRun,
  ProposalContent,
  WorkflowId,
  Worksheet,
  WorksheetSection,
} from '../../../core/worksheetRecords.ts'
import { time } from '../../store/interfaceDates.ts'
import type { OcrSample } from '../../store/demo/demoArrivals.ts'
import { AGENT_QUESTION } from './agentScript.ts'

export interface DemoBuilderContext {
  siteId: string
  today: IsoDay
  /**
   * Closed ones belong here too, since `prune` drops a proposed creation whose description any
   * action already has.
   */
  actions: ActionEntry[]
  /**
   * Counted before the new worksheet: `worksheetRef` adds one to it.
   */
  worksheetCount: number
  /** The companies that were sent a reminder. */
  reminded: ReadonlySet<string>
}

/** The agenda of the morning's meeting, headed by the reminders that have not left yet. */
export function agentWorksheet(ctx: DemoBuilderContext): Worksheet {
  // This is a deep copy, so the citations pushed below reach the returned worksheet through
  // `...agenda` and leave `WORKSHEETS` as it was.
  const agenda = rekeyWorksheet(ctx, WORKSHEETS.prepare, AGENT_QUESTION, 'prepare')
  const { citations, proposals } = agenda
  const letters = structuredClone(WORKSHEETS.reminders)

  // The letters count their citations on their own, so their numbers are mapped to the agenda's.
  // With agenda pieces A, B, C as 1 to 3 and letters citing C as 1 and D as 2, 1 becomes 3, D is
  // appended as 4 and 2 becomes 4.
  const renumbered = new Map<number, number>()
  for (const citation of letters.citations) {
    const known = citations.find(({ pieceId }) => pieceId === citation.pieceId)
    if (!known) citations.push({ ...citation, n: citations.length + 1 })
    // Read after the push, when the length is the number just given. This holds while the agenda's
    // citations are numbered from 1 without a gap.
    renumbered.set(citation.n, known?.n ?? citations.length)
  }
  // The `-r` ids are counted after pruning and cannot meet the `-p` ids that `rekeyWorksheet` gave
  // the agenda's own proposals.
  const reminders = prune(ctx, letters.proposals)
    .filter(({ kind }) => kind === 'reminder')
    .map((reminder, i) => ({
      ...reminder,
      id: `${agenda.id}-r${i + 1}`,
      status: 'proposed' as const,
      cites: reminder.cites.map((n) => renumbered.get(n) ?? n),
    }))
  return {
    ...agenda,
    title: 'Ordre du jour n°19 et relances',
    proposals: [
      ...reminders,
      ...proposals.filter(({ kind }) => kind !== 'archive'),
      ...proposals.filter(({ kind }) => kind === 'archive'),
    ],
  }
}

/** A prepared worksheet as a new one of the site, without what has been done since it was prepared. */
function rekeyWorksheet(ctx: DemoBuilderContext, base: Worksheet, question: string, workflow: WorkflowId): Worksheet {
  const { archived: _, ...copy } = structuredClone(base)
  const { id, ref } = worksheetRef(ctx)
  // Pruned before numbering, so the ids run on without gaps: if the second of three falls away,
  // the others are p1 and p2.
  const proposals = prune(ctx, copy.proposals).map((proposal, i) => ({
    ...proposal,
    id: `${id}-p${i + 1}`,
    status: 'proposed' as const,
  }))
  return { ...copy, id, ref, question, workflow, createdAt: time(ctx.today), proposals }
}

/** The proposals that would still change something. */
function prune<Proposal extends ProposalContent>(ctx: DemoBuilderContext, proposals: Proposal[]): Proposal[] {
  // Undefined for a closed or unknown ref, which drops postponements and closures of such actions.
  const open = (ref: string) => ctx.actions.find((action) => action.ref === ref && action.status === 'open')
  return proposals.filter((proposal: ProposalContent) => {
    switch (proposal.kind) {
      case 'postpone': {
        const action = open(proposal.ref)
        return action && action.deadline !== proposal.newDeadline
      }
      case 'close':
        return open(proposal.ref)
      case 'create':
        return !ctx.actions.some(({ description }) => description === proposal.description)
      case 'reminder':
        return !ctx.reminded.has(proposal.company)
      case 'archive':
        return true
    }
  })
}

/** What a photographed page says, and what it would change in the register. */
export function ocrWorksheet(
  ctx: DemoBuilderContext,
  piece: Pick<Piece, 'id' | 'ref' | 'refs'>,
  { title, rows, commitments }: OcrSample,
): Worksheet {
  const { id, ref } = worksheetRef(ctx)
  // Here the ids follow the commitments and pruning comes last, so numbers may be missing: p1 and
  // p3 when the second gives nothing. They stay unique all the same.
  const proposals = commitments.flatMap((commitment, i) => {
    const content = proposalOf(commitment, piece.ref, title, ctx.today)
    return content ? [{ ...content, id: `${id}-p${i + 1}`, status: 'proposed' as const, cites: [1] }] : []
  })
  // Derived first because `registerLine` words the due status from an `ActionView`, not from the
  // stored entry.
  const linked = deriveRegister(ctx.actions, ctx.today).filter((action) => piece.refs.includes(action.ref))
  // Needs at least one row, as the mean of none is NaN. Confidences of 0.9 and 0.8 give 0.85,
  // shown as 85 %.
  const confidence = rows.reduce((sum, row) => sum + row.confidence, 0) / rows.length
  return {
    id,
    ref,
    siteId: ctx.siteId,
    question: `Lire ${piece.ref} — ${title}`,
    workflow: 'question',
    title,
    subtitle: `${rows.length} lignes lues · confiance moyenne ${Math.round(confidence * 100)} %`,
    createdAt: time(ctx.today),
    readPieces: [piece.id],
    sections: [
      section(
        'Ce que dit la page',
        rows.map(({ text }) => [text, { cite: 1 }]),
      ),
      section('Engagements détectés', commitments.map(commitmentLine)),
      ...(linked.length > 0 ? [section('Au registre', linked.map(registerLine))] : []),
    ],
    citations: [{ n: 1, pieceId: piece.id, excerpts: rows.slice(0, 3).map(({ text }) => text) }],
    proposals: prune(ctx, proposals),
  }
}

/**
 * Null when there is nothing to propose: a closure or postponement without a ref, or a
 * postponement without a day. A creation needs neither, and falls due today if no day was read.
 */
function proposalOf(commitment: Commitment, pieceRef: string, title: string, today: IsoDay): ProposalContent | null {
  const { disposition, actionRef: ref, description, owner, deadline, tradeCode = 'OPC' } = commitment
  if (disposition === 'new-action')
    return { kind: 'create', description, tradeCode, owner, deadline: deadline ?? today }
  if (!ref) return null
  if (disposition === 'close-action') return { kind: 'close', ref, reason: `${description} (${pieceRef})` }
  return deadline ? { kind: 'postpone', ref, newDeadline: deadline, reason: `lu sur ${pieceRef} — ${title}` } : null
}

function commitmentLine({ actionRef, owner, description, deadline }: Commitment): InlineRun[] {
  return [
    ...(actionRef ? [{ ref: actionRef }, ' — '] : []),
    { em: owner },
    ` : ${description}${deadline ? ` · ${dayAndMonth(deadline)}` : ''}`,
    { cite: 1 },
  ]
}

function registerLine(action: ActionView): InlineRun[] {
  const { ref, description, owner, deadline } = action
  const words = wordingFor('fr').register
  const due = deadline ? `échéance ${dayAndMonth(deadline)}, ${words.dueStatus(action)}` : words.noDeadline
  return [{ ref }, ` — ${description} · `, { em: owner }, ` · ${due}`]
}

function section(title: string, items: InlineRun[][]): WorksheetSection {
  return { title, blocks: [{ kind: 'list', items }] }
}

/**
 * Cuts off the year, which relies on the French short date beginning with a two-digit day, a
 * separator and a two-digit month.
 */
function dayAndMonth(day: IsoDay): string {
  return formatDateShort(day, 'fr').slice(0, 5)
}

function worksheetRef({ siteId, worksheetCount }: DemoBuilderContext): Pick<Worksheet, 'id' | 'ref'> {
  // A count of 18 gives F-019; beyond 999 the number grows a digit. The time in the id tells apart
  // worksheets made under the same count, unless in the same millisecond.
  const ref = `F-${String(worksheetCount + 1).padStart(3, '0')}`
  return { ref, id: `f-${siteId}-${ref.toLowerCase()}-${Date.now().toString(36)}` }
}
