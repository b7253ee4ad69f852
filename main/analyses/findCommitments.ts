/*
 * Extracts the promises one piece contains and fits them to the action register. The model's
 * answer is validated as a whole, then each entry is repaired against the register: wording that
 * repeats an open action wins over the ref the model gave, and an impossible move becomes a new
 * action. If there is a judge, it checks the repaired list against the same shortened piece, and
 * what it denies is taken away. Duplicates go last in that case, because a verdict can change
 * which move an entry makes.
 */
import { z } from 'zod'
import type { CommitmentsInput } from '../../bridge/bridgeRecords.ts'
import { LEAST_PROMISE } from '../../core/register/commitmentSearchLimits.ts'
import { isValidIsoDate } from '../../core/dates.ts'
import { refuse } from '../../core/failureCodes.ts'
import type { Commitment, Disposition, Language } from '../../core/siteRecords.ts'
import { nameKey } from '../../core/register/firmNames.ts'
import { STATED } from '../../core/register/pendingCommitments.ts'
import { normalize } from '../../core/search/withoutAccents.ts'
import { wordingFor } from '../../core/wording/wording.ts'
import { lineSaidAgain } from '../../core/register/continuedLines.ts'
import type { ModelMessage, Transport } from '../models/askProvider.ts'
import { listOf, NULLABLE_STRING, oneOf, parseAnswer, request, strict, STRING, type Usage } from './answerSchema.ts'
import { ask, type Judge } from './judges.ts'
import { readVerification, type Verification, verificationJudgment } from './judgments/commitmentJudgments.ts'
import { openActions, type RegisterLine, type Trade } from './judgments/judgmentQuestions.ts'

// Who promises what in one piece. A model proposes, the register and a judge cut that down, and the user decides.

const MAX_TEXT = 6000
/**
 * Applied after the repair, which bounds what the judge is asked, and once more after the
 * duplicates are gone.
 */
const MAX_COMMITMENTS = 12
const TIMEOUT_MS = 60_000
const DISPOSITIONS = ['new-action', 'close-action', 'postpone-deadline'] as const

const COMMITMENTS_RESPONSE_SCHEMA = strict({
  commitments: listOf(
    strict({
      description: STRING,
      owner: STRING,
      deadline: NULLABLE_STRING,
      tradeCode: NULLABLE_STRING,
      actionRef: NULLABLE_STRING,
      disposition: oneOf(DISPOSITIONS),
      citation: STRING,
    }),
  ),
})

const text = z.string().nullish()
/**
 * More lenient than the schema sent to the provider: the optional texts may be null or absent. A
 * missing description, owner or disposition still fails the whole answer.
 */
const Answer = z.object({
  commitments: z.array(
    z.object({
      description: z.string(),
      owner: z.string(),
      deadline: text,
      tradeCode: text,
      actionRef: text,
      disposition: z.enum(DISPOSITIONS),
      citation: text,
    }),
  ),
})

/** An empty list is kept for good, so an answer that cannot be read must not pass for one. */
const UNUSABLE = 'model_empty_response'

export async function extractCommitments(
  input: CommitmentsInput,
  transport: Pick<Transport, 'complete'>,
  usage: Usage,
  judge?: Judge,
): Promise<Commitment[]> {
  // An addition is read however short it is; any other piece must reach the minimum length once
  // trimmed, or no model is asked.
  if (!input.isAddition && input.piece.text.trim().length < LEAST_PROMISE) return []
  const answer = await transport.complete(buildCommitmentsMessages(input), {
    name: 'Engagements',
    schema: COMMITMENTS_RESPONSE_SCHEMA,
    timeoutMs: TIMEOUT_MS,
    maxTokens: 6000,
    ...usage,
  })
  const { register, trades, language, stakeholders } = input
  // Duplicates survive until the judge has spoken. Given A-012 postponed to the 24th and to the
  // 25th, it may deny the first day only; dropping the second entry early would lose the valid
  // one.
  const found = repairCommitments(parseAnswer(answer, UNUSABLE), register, trades, language, {
    keepDuplicates: !!judge,
    stakeholders,
  })
  if (!judge || found.length === 0) return found
  return dedupeCommitments(await verifyCommitments(found, input, judge, usage))
}

function buildCommitmentsSystemPrompt(language: Language): string {
  return `You read one piece of a construction chantier’s dossier (a site note, a delivery slip, a PV, an email, a CR page) for the OPC coordinator.
Extract the ENGAGEMENTS it carries: a named party commits to do something, by a date, or reports something done. Nothing else — no summaries, no opinions.
The dossier is that of "site": leave out what the piece says of another chantier.
${wordingFor(language).commitments.descriptionInstruction}
disposition: "postpone-deadline" when an existing open action gets a new date (actionRef required, deadline required); "close-action" when an existing action is reported done (actionRef required); "new-action" when the commitment matches no registre action.
Only refs from the provided registre. Only dates the piece states or clearly implies from its own date. When nothing commits anyone, return an empty list.`
}

export function buildCommitmentsMessages(input: CommitmentsInput): ModelMessage[] {
  const { language, today, site, piece, stakeholders, trades } = input
  // Only open actions are shown, so a closed one can come back only as a ref the model made up or
  // took from the piece.
  const material = { today, site, piece: shortened(piece), register: openActions(input), stakeholders, trades }
  return request(buildCommitmentsSystemPrompt(language), JSON.stringify(material))
}

/**
 * Used for the extraction and for the judge alike, so a promise is checked against exactly the
 * text it was drawn from.
 */
function shortened(piece: CommitmentsInput['piece']): CommitmentsInput['piece'] {
  return { ...piece, date: piece.date.slice(0, 10), text: piece.text.slice(0, MAX_TEXT) }
}

type People = CommitmentsInput['stakeholders']

/** The open action that a promise speaks of in its very words. A model may name another one for it, or none. */
function actionSaidAgain(
  { actionRef: ref = '', description, owner }: Pick<Commitment, 'actionRef' | 'description' | 'owner'>,
  register: readonly RegisterLine[],
  people: People,
): RegisterLine | undefined {
  // Turns a contact into the firm, so that 'Paul Petit' and 'Serrurerie Petit' count as the same
  // owner. A name that is no known contact stays as it is, and stakeholders without a contact are
  // skipped.
  const firmOf = (said: { owner: string }) =>
    people.find(({ contact }) => contact && nameKey(contact) === nameKey(said.owner))?.company ?? said.owner
  const open = register.filter(({ status }) => status === 'open')
  return lineSaidAgain({ ref, description, owner: firmOf({ owner }) }, open, firmOf)
}

/**
 * Fits an answer to the register: what says an open action again is about that one, and what names none, or no real day, is
 * at most a new action.
 */
function repairCommitments(
  raw: unknown,
  register: readonly RegisterLine[],
  trades: readonly Trade[],
  language: Language = 'fr',
  { keepDuplicates = false, stakeholders = [] }: { keepDuplicates?: boolean; stakeholders?: People } = {},
): Commitment[] {
  const answer = Answer.safeParse(raw).data
  // One malformed entry discards the whole answer, since a partial list could not be told from a
  // complete one.
  if (!answer) refuse(UNUSABLE)
  // Closed actions are included on purpose: they are found here and then fail the status check
  // below.
  const actions = new Map(register.map((action) => [action.ref, action]))
  const seen = new Set<string>()
  const commitments = answer.commitments.flatMap((entry): Commitment[] => {
    const description = entry.description.trim()
    // This holds what isValidIsoDate returns, and that value is stored as the deadline, not the
    // model's text. The tests expect '2026-07-24T10:00' to end as '2026-07-24'.
    const deadline = isValidIsoDate(entry.deadline)
    if (!description) return []
    const actionRef = entry.actionRef ?? ''
    const again = actionSaidAgain({ actionRef, description, owner: entry.owner }, register, stakeholders)
    // A new action in the words of an open one can only mean another day for it. It is therefore
    // treated as a postponement, which then needs a deadline.
    const asked = again && entry.disposition === 'new-action' ? 'postpone-deadline' : entry.disposition
    const action = again ?? actions.get(actionRef)
    // Closing needs an open action; postponing needs a usable day as well. A 'new-action' that
    // names an open ref passes too, but keeps its disposition and gets no actionRef.
    const isPossible = action?.status === 'open' && (asked !== 'postpone-deadline' || deadline)
    // Without another day it tells the register nothing new.
    if (again && !isPossible) return []
    const disposition: Disposition = isPossible ? asked : 'new-action'

    const key = moveKey({ disposition, description, actionRef: action?.ref })
    if (seen.has(key) && !keepDuplicates) return []
    seen.add(key)
    const tradeCode = trades.find(({ code }) => code === entry.tradeCode?.toUpperCase())?.code
    const citation = entry.citation?.trim()
    // Optional members are left out when there is nothing to put in them. An actionRef appears
    // only beside a disposition that acts on the register.
    return [
      {
        description,
        owner: entry.owner.trim() || wordingFor(language).register.unassignedOwner,
        ...(deadline && { deadline }),
        ...(tradeCode && { tradeCode }),
        ...(action && disposition !== 'new-action' && { actionRef: action.ref }),
        disposition,
        ...(citation && { citation }),
      },
    ]
  })
  return commitments.slice(0, MAX_COMMITMENTS)
}

/** Where the judge fails, the candidates stay as they are. */
async function verifyCommitments(
  commitments: Commitment[],
  input: CommitmentsInput,
  judge: Judge,
  usage: Usage,
): Promise<Commitment[]> {
  const { ref, kind, title, date, author, text } = shortened(input.piece)
  const judgment = verificationJudgment({
    today: input.today,
    piece: { ref, kind, title, date, ...(author && { author }), text },
    register: openActions(input),
    stakeholders: input.stakeholders.map(({ company, contact, tradeCode }) => ({ company, contact, trade: tradeCode })),
    commitments,
  })
  // A failed request becomes undefined, so the candidates are returned without a verified value
  // instead of losing the extraction.
  const verdicts = await ask(judge, judgment, { name: 'Verification', timeoutMs: TIMEOUT_MS, ...usage }).catch(() => {})
  if (!verdicts) return commitments
  // The register's own words tell which action is meant better than any judge.
  const readings = readVerification(verdicts, commitments).map(({ ref, ...reading }, i) => {
    // Leaving ref out of the reading makes it count as passed below, so the judge can't detach an
    // action recognised by its wording. Its opinions on the statement and the day still apply.
    return actionSaidAgain(commitments[i]!, input.register, input.stakeholders) ? reading : { ...reading, ref }
  })
  return applyVerification(commitments, readings)
}

/** Takes from each commitment what the piece does not bear out. */
function applyVerification(
  commitments: readonly Commitment[],
  verifications: readonly Verification[],
  gates = { stated: STATED, ref: 0.5, deadline: 0.5 },
): Commitment[] {
  return commitments.map((candidate, i) => {
    const reading = verifications[i] ?? {}
    // A question without a verdict counts as 1 and so passes: only an explicit low value takes
    // something away.
    const fails = (what: keyof Verification): boolean => (reading[what] ?? 1) < gates[what]
    // The copy keeps the deletions below from reaching the candidates.
    const commitment = { ...candidate, ...(reading.stated !== undefined && { verified: reading.stated }) }
    if (fails('stated') || fails('deadline')) delete commitment.deadline
    // A postponement whose day is denied has nothing left to change, so it becomes a new action
    // without ref or deadline. A closing with a denied day loses only the day. A denied ref alone
    // leaves the deadline in place.
    if (fails('stated') || fails('ref') || (fails('deadline') && candidate.disposition === 'postpone-deadline')) {
      delete commitment.actionRef
      commitment.disposition = 'new-action'
    }
    return commitment
  })
}

/** Two commitments with the same key would do the same to the register. */
function moveKey(commitment: Pick<Commitment, 'disposition' | 'actionRef' | 'description'>): string {
  // The deadline is not part of the key: 'postpone-deadline:A-012' is the same move for the 24th
  // and the 25th. Without a ref the normalized description stands in for it.
  return `${commitment.disposition}:${commitment.actionRef ?? normalize(commitment.description)}`
}

function dedupeCommitments(list: readonly Commitment[]): Commitment[] {
  const keys = list.map(moveKey)
  // The first entry of each key stays, so the model's order decides which of two days for one
  // action is kept.
  return list.filter((_, i) => keys.indexOf(keys[i]!) === i).slice(0, MAX_COMMITMENTS)
}
