/*
 * Turns a meeting transcript into a structured report whose action items may point to open actions
 * of the register. The transcript and register go to the model as messages with a response schema;
 * the answer is parsed, validated and repaired, and the language is set from the input. If a judge
 * is given, it then checks the links to actions and fills in trades. An unusable answer ends the
 * extraction, whereas a failed check does not.
 */
import { z } from 'zod'
import type { ReportExtraction, ReportExtractionInput } from '../../bridge/bridgeRecords.ts'
import { formatDateLong, isValidIsoDate } from '../../core/dates.ts'
import { refuse } from '../../core/failureCodes.ts'
import type { Language } from '../../core/siteRecords.ts'
import { TRADES } from '../../core/register/trades.ts'
import { wordingFor } from '../../core/wording/wording.ts'
import { REPORT_MS } from '../../core/models/modelTimeLimits.ts'
import type { ModelMessage, Transport } from '../models/askProvider.ts'
import {
  listOf,
  NULLABLE_STRING,
  oneOf,
  orNull,
  parseAnswer,
  request,
  strict,
  STRING,
  type Usage,
} from './answerSchema.ts'
import { ask, type Judge } from './judges.ts'
import { readReport, type ReportItem, reportJudgment } from './judgments/reportJudgments.ts'
import type { Trade } from './judgments/judgmentQuestions.ts'

// What a meeting said, read from its transcript and tied to the open actions of the register.

type Extraction = Omit<ReportExtraction, 'operationId'>
/**
 * Without `trades`, the check by the judge falls back on `TRADES`.
 */
type Input = ReportExtractionInput & { trades?: readonly Trade[] }

const LEVELS = ['low', 'medium', 'high'] as const
const LEVEL = orNull(oneOf(LEVELS))

/**
 * The shape demanded from the provider, with unknown values written as null. The zod schemas below
 * check what comes back and are more lenient, so a new field has to be added to both, and to the
 * key list in the prompt.
 */
const COMPANY_RESPONSE_SCHEMA = strict({
  language: oneOf(['fr', 'en']),
  attendees: listOf(strict({ name: STRING, role: NULLABLE_STRING, company: NULLABLE_STRING })),
  decisions: listOf(strict({ description: STRING, context: NULLABLE_STRING })),
  actionItems: listOf(
    strict({
      description: STRING,
      owner: NULLABLE_STRING,
      deadline: NULLABLE_STRING,
      priority: LEVEL,
      trade: NULLABLE_STRING,
      actionRef: NULLABLE_STRING,
    }),
  ),
  blockers: listOf(strict({ description: STRING, owner: NULLABLE_STRING, severity: LEVEL })),
  nextMeeting: orNull(strict({ date: NULLABLE_STRING, location: NULLABLE_STRING, agenda: orNull(listOf(STRING)) })),
  summary: NULLABLE_STRING,
  defects: listOf(strict({ description: STRING, location: NULLABLE_STRING, trade: NULLABLE_STRING, severity: LEVEL })),
})

const description = z.string()
const text = z.string().nullish()
/**
 * A level outside the list, such as "urgent", becomes undefined instead of invalidating the whole
 * answer.
 */
const level = z.enum(LEVELS).nullish().catch(undefined)

const ExtractionResultSchema = z.object({
  language: z.enum(['fr', 'en']),
  summary: text,
  attendees: z.array(z.object({ name: z.string(), role: text, company: text })),
  decisions: z.array(z.object({ description, context: text })),
  blockers: z.array(z.object({ description, owner: text, severity: level })),
  nextMeeting: z.object({ date: text, location: text, agenda: z.array(z.string()).nullish() }).nullish(),
})

/**
 * An answer without `defects` is read as having none, but one without `actionItems` is rejected.
 */
const CompanyExtractionSchema = ExtractionResultSchema.extend({
  actionItems: z.array(
    z.object({ description, owner: text, deadline: text, priority: level, trade: text, actionRef: text }),
  ),
  defects: z.array(z.object({ description, location: text, trade: text, severity: level })).default([]),
})

/**
 * The judge is optional: without one, the repaired extraction is returned with the references that
 * the model gave.
 */
export async function extractReport(
  input: Input,
  transport: Pick<Transport, 'complete'>,
  usage: Usage,
  judge?: Judge,
): Promise<Extraction> {
  const answer = await transport.complete(buildExtractionMessages(input), {
    name: 'ExtractionCompteRendu',
    schema: COMPANY_RESPONSE_SCHEMA,
    timeoutMs: REPORT_MS,
    maxTokens: 16_000,
    ...usage,
  })
  // The open register passed here is the one shown to the model, so a reference that survives the
  // repair names an entry the model could see.
  const repaired = repairExtraction(parseAnswer(answer, 'extraction_unrepairable'), input.openRegister)
  if (!repaired) refuse('extraction_unrepairable')
  // A model may name the language that was spoken; its texts are in the one that it was asked to write.
  const extraction = { ...repaired, language: input.language }
  return judge ? verifyReport(extraction, input, judge, usage) : extraction
}

const ATTACHMENT_RULE =
  'When a discussed point is an OPEN REGISTRE ACTION (list provided), set actionRef to its ref ("A-121") instead of describing new work — the registre reports it, never duplicates it.'

const PEOPLE_RULE =
  'A meeting mostly calls people by their first name. Where that is one of the STAKEHOLDERS (list provided), give the attendee the full name and the company listed there, and the action that company as its owner. Where it fits several of them or none, write the name as it was said.'

/**
 * The keys listed in this prompt mirror the response schema and the zod schemas. The language
 * changes just the last line, which sets the language of the free-text fields.
 */
function buildExtractionSystemPrompt(language: Language): string {
  return `You are the extraction engine of Quillbeam, a desktop application for the coordinator of a construction site: it turns a site meeting into its written report and keeps the action register that follows it.
From the meeting transcript, extract a JSON object with EXACTLY these keys:
{ "language", "summary", "attendees": [{name, role, company}], "decisions": [{description, context}],
  "actionItems": [{description, owner, deadline, priority, trade, actionRef}], "blockers": [{description, owner, severity}],
  "defects": [{description, location, trade, severity}], "nextMeeting": {date, location, agenda} }
Rules: decisions are arbitrated outcomes, actions are assigned work. deadline is ISO YYYY-MM-DD.
attendees are those who were at the meeting, not who sent apologies or was only spoken of.
${ATTACHMENT_RULE}
${PEOPLE_RULE}
trade is the French trade-lot code when identifiable (GO, CVC, ELEC, MEX, MIN, PLA, PEI, ETA, SER, ASC, VRD, OPC).
defects are the localized réserves with their location. priority/severity: low|medium|high.
Unknown optional fields are null. Write every free-text field in ${wordingFor(language).promptLanguageName}.`
}

/**
 * Sent as JSON, which keeps the transcript a quoted value apart from the register and the
 * stakeholders. An action without an owner is listed without that key.
 */
export function buildExtractionUserMessage(input: Input): string {
  const { today, language, openRegister, stakeholders = [], transcript } = input
  return JSON.stringify({
    today,
    // "Friday week" counts from the day of the week.
    day: formatDateLong(today, 'en'),
    language,
    stakeholders: stakeholders.map(({ company, contact, tradeCode: trade }) => ({ company, contact, trade })),
    openRegister: openRegister.map(({ ref, description, owner }) => ({ ref, description, ...(owner && { owner }) })),
    transcript,
  })
}

export function buildExtractionMessages(input: Input): ModelMessage[] {
  return request(buildExtractionSystemPrompt(input.language), buildExtractionUserMessage(input))
}

/** Keeps only references of open actions and days that the calendar has. Null for an answer of another shape. */
export function repairExtraction(raw: unknown, openRegister: Input['openRegister']): Extraction | null {
  // `safeParse` does not throw: `data` is undefined for an answer of the wrong shape, and that
  // becomes the null result.
  const answer = CompanyExtractionSchema.safeParse(raw).data
  if (!answer) return null
  const { nextMeeting, ...rest } = answer
  const open = new Set(openRegister.map(({ ref }) => ref))
  // An item whose description is blank is dropped entirely, while an unknown reference costs the
  // item just that reference.
  const actionItems = answer.actionItems
    .filter(({ description }) => description.trim())
    .map(({ deadline: given, actionRef, ...item }) => {
      const deadline = isValidIsoDate(given)
      // With `A-121` as the one open action, an item naming `A-999` is kept without `actionRef`,
      // as if the model had named none. The judge can then still propose an action for it.
      return { ...item, ...(deadline && { deadline }), ...(actionRef && open.has(actionRef) && { actionRef }) }
    })
  const extraction = { ...rest, actionItems }
  // An explicit null is kept as null, and a missing `nextMeeting` stays missing.
  if (!nextMeeting) return { ...extraction, ...(nextMeeting === null && { nextMeeting }) }
  const { date: given, ...meeting } = nextMeeting
  const date = isValidIsoDate(given)
  return { ...extraction, nextMeeting: { ...meeting, ...(date && { date }) } }
}

/** Has a judge tie items to open actions and give them their trades. Where it fails, the extraction stays as it is. */
async function verifyReport(
  extraction: Extraction,
  { openRegister, trades = TRADES }: Input,
  judge: Judge,
  usage: Usage,
): Promise<Extraction> {
  // Positions link everything from here on: `itemsOf` lists action items first and defects after
  // them, and the questions and readings follow that order.
  const items = itemsOf(extraction)
  const actions = openRegister.map(({ ref, description }) => ({ ref, description, owner: '', trade: '' }))
  const judgment = reportJudgment(items, actions, trades)
  // Happens when there is nothing to ask, for instance with no items, and saves a request to the
  // judge.
  if (Object.keys(judgment.questions).length === 0) return extraction
  const verdicts = await ask(judge, judgment, { name: 'Verification', timeoutMs: 60_000, ...usage }).catch(() => {})
  if (!verdicts) return extraction

  // A trade is only asked for where the item has no known one, and an action only where it names none.
  const readings = readReport(verdicts, items)
  const actionItems = extraction.actionItems.map(({ actionRef: named, ...item }, i) => {
    // A missing `ref` verdict counts as 1, so silence from the judge leaves the named reference in
    // place.
    const { ref = 1, attach, trade } = readings[i]!
    // A named reference scored 0.5 or more is kept. At 0.4 it is removed, with nothing put in its
    // place, since `attach_` was not asked for that item. An item that named none takes the
    // judge's choice, if there is one.
    const actionRef = named ? ref >= 0.5 && named : attach
    // The item's own trade is overwritten only by a trade that passed its gate; otherwise it
    // stays, even if it is not a known code.
    return { ...item, ...(trade && { trade }), ...(actionRef && { actionRef }) }
  })
  const defects = extraction.defects.map((defect, k) => {
    // Defects come after the action items: with three action items, the first defect reads
    // `readings[3]`. The offset holds because the map above neither adds nor removes items.
    const { trade } = readings[actionItems.length + k]!
    return { ...defect, ...(trade && { trade }) }
  })
  return { ...extraction, actionItems, defects }
}

/**
 * Gives both lists the one shape that the judge is asked about, with null for fields that are
 * absent. `index` equals the position in the combined list, and a defect's location is appended to
 * its description, where the trade question can use it.
 */
function itemsOf({ actionItems, defects }: Extraction): ReportItem[] {
  return [
    ...actionItems.map(({ description, owner = null, trade = null, actionRef = null }, index) => ({
      index,
      description,
      owner,
      trade,
      actionRef,
    })),
    ...defects.map(({ description, location, trade = null }, k) => ({
      index: actionItems.length + k,
      attachable: false as const,
      description: location ? `${description} — ${location}` : description,
      owner: null,
      trade,
      actionRef: null,
    })),
  ]
}
