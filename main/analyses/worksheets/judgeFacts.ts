/*
 * Has a judge read the pieces of a site and gathers what it finds for the rules of a worksheet.
 * The workflow chooses the families of questions; they run one after the other on a shared
 * Hearing, and write their findings into its facts. A family is listed in read only once it has
 * finished, which tells "nothing found" from "not looked at". One that fails is passed over and
 * the next still runs. Penalties found in contracts are also remembered between calls.
 */
import { textDigest } from '../../../core/fileRevision.ts'
import { ownText } from '../../../core/search/dropQuotesAndSignatures.ts'
import type { ActionView, Piece, Report } from '../../../core/siteRecords.ts'
import type { PieceKind } from '../../../core/pieceKinds.ts'
import { piecesOn } from '../../../core/search/search.ts'
import { TRADES } from '../../../core/register/trades.ts'
import type { FactFamily, JudgedFacts, WorkflowId, WorksheetContext } from '../../../core/worksheetRecords.ts'
import { decisionKey } from '../../../core/worksheets/composeWorksheet.ts'
import { issuedReportsAfter, lastMeetingReport } from '../../../core/worksheets/issuedReports.ts'
import { isEvidence } from '../../../core/worksheets/quotedPassages.ts'
import { ask, type Judge, type JudgeOptions, type Judgment, type Verdicts } from '../judges.ts'
import {
  type Contract,
  defectContractsJudgment,
  penaltiesJudgment,
  penaltyPassageJudgment,
  readDefectContracts,
  readPenalties,
  readPenaltyPassage,
} from '../judgments/penaltyAndDefectClauses.ts'
import { candidateSentences, type JudgedAction, openActions, passagesOf } from '../judgments/judgmentQuestions.ts'
import { readRegisterFacts, registerJudgment } from '../judgments/scheduleAndPenalties.ts'
import { pieceActionJudgment, type PieceActionPair, readPieceAction } from '../judgments/doneOrMissingWork.ts'
import { decisionsJudgment, readDecisions } from '../judgments/decisionJudgments.ts'

// The facts that the rules can only use once somebody has read the pieces.

const FAMILIES: Record<WorkflowId, readonly FactFamily[]> = {
  delta: ['decisions'],
  outstanding: ['penalties'],
  reminders: ['penalties'],
  prepare: ['decisions', 'defects'],
  compare: [],
  inconsistencies: ['decisions', 'penalties', 'pieces', 'register'],
  question: ['register'],
}

/**
 * Caps on what is put before a judge. What lies beyond them is dropped without a trace in the
 * facts.
 */
export const LIMITS = {
  decisions: 40,
  contracts: 8,
  pairs: 40,
  defects: 15,
  sentencesPerPiece: 16,
  contractSentences: 24,
  confirmingPieces: 3,
}

/** What the families of one worksheet work on, and the facts that they add to. */
interface Hearing {
  ctx: WorksheetContext
  workflow: WorkflowId
  actions: JudgedAction[]
  /**
   * Undefined when there is no meeting report yet; defects are then skipped.
   */
  base: Report | undefined
  contracts: Piece[]
  judgeId: string
  /**
   * Rejects when the judge fails. The families don't catch that, so it ends the one that asked.
   */
  put(judgment: Judgment): Promise<Verdicts>
  /**
   * The same object that judgeFacts returns, so what a family wrote before it failed stays in it.
   */
  facts: JudgedFacts
}

/**
 * A family without applies is always run. The two halves of pieces run in order: if the
 * confirmations fail, the shortfalls already found stay, but pieces isn't listed as read.
 */
const JUDGING: Record<FactFamily, { applies?(hearing: Hearing): boolean; run(hearing: Hearing): Promise<void> }> = {
  decisions: { run: judgeDecisions },
  penalties: { applies: ({ contracts }) => contracts.length > 0, run: judgePenalties },
  pieces: { run: (hearing) => judgeShortfalls(hearing).then(() => judgeConfirmations(hearing)) },
  defects: { applies: ({ base, contracts }) => !!base && contracts.length > 0, run: judgeDefects },
  register: { applies: ({ actions }) => actions.length > 0, run: judgeRegister },
}

export async function judgeFacts(
  ctx: WorksheetContext,
  workflow: WorkflowId,
  judge: Judge,
  options: JudgeOptions,
): Promise<JudgedFacts> {
  const facts: JudgedFacts = {}
  const hearing: Hearing = {
    ctx,
    workflow,
    actions: openActions(ctx),
    base: lastMeetingReport(ctx),
    contracts: ctx.pieces.filter(({ kind }) => kind === 'contract').slice(0, LIMITS.contracts),
    judgeId: judge.id,
    put: (judgment) => ask(judge, judgment, options),
    facts,
  }
  for (const family of FAMILIES[workflow]) {
    // A family that doesn't apply isn't listed as read either.
    if (JUDGING[family].applies?.(hearing) === false) continue
    try {
      await JUDGING[family].run(hearing)
      facts.read = [...(facts.read ?? []), family]
    } catch {
      // The family stays unread, and the worksheet says so where it matters.
    }
  }
  return facts
}

/** Whether anything was found; to have read is not enough. */
export function hasFacts(facts: JudgedFacts): boolean {
  const { decisions, penalties, negatives, confirmations, defectContracts } = facts
  const findings = [decisions, penalties, negatives, confirmations, defectContracts]
  // A null value is an answer without a finding: penalties of { c1: null } count for nothing,
  // unlike { c1: 'x' }.
  if (findings.some((found) => Object.values(found ?? {}).some((value) => value !== null))) return true
  return !!(facts.scheduleUpdateRef || facts.actionRef || facts.basePenalties)
}

async function judgeDecisions({ ctx, workflow, base, actions, put, facts }: Hearing): Promise<void> {
  // What has changed since a meeting leaves that meeting's own decisions out.
  const after = base && { number: workflow === 'delta' ? base.number : base.number - 1 }
  // With a last meeting numbered 12, delta passes 12 and the other workflows 11, so that the
  // decisions of meeting 12 count for them. Without one, no number is passed.
  const decisions = issuedReportsAfter(ctx, after)
    .flatMap(({ id, decisions }) =>
      decisions.map(({ description, context }, index) => {
        // The index is the decision's place in its own report, so the key has to be made before
        // the lists are joined and cut.
        return { key: decisionKey(id, index), description, ...(context && { context }) }
      }),
    )
    .slice(0, LIMITS.decisions)
  // Returns without asking, and the family still counts as read.
  if (decisions.length === 0) return
  facts.decisions = readDecisions(await put(decisionsJudgment(decisions, actions, TRADES)), decisions)
}

const MEMO_CAP = 64

/** A contract is long and rarely changes: each judge looks for its penalty once. */
const penaltyMemo = new Map<string, string | null>()

/**
 * The digest of the text makes an edited contract a new question, and the judge's id keeps one
 * model's finding from passing for another's.
 */
function penaltyKey(judgeId: string, { id, text }: Piece): string {
  return `${judgeId}|${id}|${textDigest(text)}`
}

function remember(key: string, finding: string | null): void {
  // A Map keeps the order of insertion, so the first key is the one that was entered earliest.
  // Looking a finding up doesn't renew its place.
  if (penaltyMemo.size >= MEMO_CAP) penaltyMemo.delete(penaltyMemo.keys().next().value!)
  penaltyMemo.set(key, finding)
}

async function judgePenalties({ contracts, judgeId, put, facts }: Hearing): Promise<void> {
  const findings: Record<string, string | null> = {}
  const pending: Contract[] = []
  for (const piece of contracts) {
    const known = penaltyMemo.get(penaltyKey(judgeId, piece))
    findings[piece.id] = known ?? null
    // Null is a known answer too: this judge looked and found no penalty. Only undefined means
    // that the contract has still to be read.
    if (known !== undefined) continue
    const contract = { pieceId: piece.id, passages: passagesOf(piece.text) }
    // With several passages a first question picks the one to read; a single passage needs no
    // choice.
    const sentences =
      contract.passages.length > 1
        ? readPenaltyPassage(await put(penaltyPassageJudgment(contract)), contract)
        : contract.passages[0]
    // A contract where no passage was picked isn't asked about further and keeps its null.
    if (sentences) pending.push({ pieceId: piece.id, sentences })
  }
  // The contracts left are put in one question, whose findings replace the nulls set above.
  if (pending.length > 0) Object.assign(findings, readPenalties(await put(penaltiesJudgment(pending)), pending))
  // Reached only when no question has failed, so a contract whose reading broke off isn't
  // remembered as having no penalty.
  for (const piece of contracts) remember(penaltyKey(judgeId, piece), findings[piece.id] ?? null)
  facts.penalties = findings
}

/** These say what is to be done, not what was found on site. */
const NO_FINDINGS: readonly PieceKind[] = ['report', 'email', 'contract']

/**
 * Pairs each open action with the pieces that refer to it, to learn whether one reports it as not
 * done. References that match no open action give no pair.
 */
async function judgeShortfalls({ ctx, put, facts }: Hearing): Promise<void> {
  const open = new Map(ctx.register.filter(({ status }) => status === 'open').map((action) => [action.ref, action]))
  const pairs = ctx.pieces
    .filter((piece) => !NO_FINDINGS.includes(piece.kind) && isEvidence(piece))
    .flatMap((piece) => piece.refs.flatMap((ref) => open.get(ref) ?? []).map((action) => ({ piece, action })))
    .slice(0, LIMITS.pairs)
    .map(({ piece, action }) => pairOf(`${piece.id}:${action.ref}`, action, piece))
  if (pairs.length > 0) facts.negatives = readPieceAction(await put(pieceActionJudgment(pairs, 'negative')), pairs)
}

async function judgeConfirmations({ ctx, put, facts }: Hearing): Promise<void> {
  // Emails and contracts may confirm that an action is done, though they are left out when looking
  // for shortfalls.
  const witnesses = ctx.pieces.filter((piece) => piece.kind !== 'report' && isEvidence(piece))
  const pairs: PieceActionPair[] = []
  for (const action of ctx.register) {
    // Up to three pieces per action, while the total lasts: after 39 pairs the next closed action
    // gets one, after 40 none.
    const room = Math.min(LIMITS.confirmingPieces, LIMITS.pairs - pairs.length)
    if (action.status !== 'closed' || room === 0) continue
    const latest = piecesOn(witnesses, action.ref).slice(0, room)
    pairs.push(...latest.map((piece) => pairOf(`${action.ref}:${piece.id}`, action, piece)))
  }
  if (pairs.length === 0) return
  const found = readPieceAction(await put(pieceActionJudgment(pairs, 'positive')), pairs)
  facts.confirmations = {}
  // The first finding in the order of the pairs wins. If the first piece gives null and the second
  // a finding, the second replaces the null; an action without a finding ends as null.
  for (const { key, action } of pairs) facts.confirmations[action.ref] ??= found[key] ?? null
}

/**
 * The caller chooses the key, by which the answer is found again, so it must be unique among the
 * pairs of one question. Only the sentences picked for the action's description are sent, not the
 * whole piece.
 */
function pairOf(key: string, { ref, description }: ActionView, piece: Piece): PieceActionPair {
  const sentences = candidateSentences(ownText(piece), description, LIMITS.sentencesPerPiece)
  return {
    key,
    action: { ref, description },
    piece: { pieceId: piece.id, ref: piece.ref, kind: piece.kind, sentences },
  }
}

async function judgeDefects({ base, contracts, put, facts }: Hearing): Promise<void> {
  const defects = (base?.defects ?? [])
    .filter(({ status }) => status === 'open')
    .slice(0, LIMITS.defects)
    .map(({ id, description, location, tradeCode }) => ({ id, description, location, trade: tradeCode }))
  if (defects.length === 0) return
  // The descriptions are joined because each contract offers one set of sentences for all the
  // defects together.
  const subject = defects.map(({ description }) => description).join(' ')
  const offered = contracts.map(({ id, text }) => {
    return { pieceId: id, sentences: candidateSentences(text, subject, LIMITS.contractSentences) }
  })
  // The reader gets the same defects and sentences as the question, to relate the answers to them.
  facts.defectContracts = readDefectContracts(await put(defectContractsJudgment(defects, offered)), defects, offered)
}

async function judgeRegister({ actions, base, put, facts }: Hearing): Promise<void> {
  // An empty summary is passed as null, like a missing report. What is read goes straight into the
  // facts, under the names that the reader gives it.
  Object.assign(facts, readRegisterFacts(await put(registerJudgment(actions, base?.summary || null))))
}
