/*
 * Turns a composed draft and its context into the messages that ask a model to rewrite the
 * worksheet. prepareRewrite gathers the input, the system prompt sets the rules in the site's
 * language, and the user message carries the data as JSON. Narrowing happens in two steps: site,
 * people and draft are reduced while gathering, pieces and register while the user message is
 * written. Nothing is kept between calls.
 */
import { ownText } from '../../../core/search/dropQuotesAndSignatures.ts'
import type { ActionView, IsoDay, Language, Piece, SiteRecord, Stakeholder } from '../../../core/siteRecords.ts'
import { peopleOf } from '../../../core/register/sitePeople.ts'
import { wordingFor } from '../../../core/wording/wording.ts'
import type { WorkflowId, Worksheet, WorksheetContext } from '../../../core/worksheetRecords.ts'
import type { ModelMessage } from '../../models/askProvider.ts'
import { request } from '../answerSchema.ts'
import { BEST_LENGTH, BEST_PIECES, matchingText, PIECE_LENGTH, short } from './shortenPiece.ts'
import { isFreeQuestion, piecesShown } from './piecesForModel.ts'

// What a model is told when it rewrites a worksheet. It never starts from nothing: the draft holds the facts.

interface RewriteInput {
  /**
   * Chooses the system prompt's wording; it is not repeated in the JSON of the user message.
   */
  language: Language
  today: IsoDay
  site: Pick<SiteRecord, 'code' | 'name' | 'commune'>
  question: string
  workflow: WorkflowId
  /**
   * The order counts: the first BEST_PIECES may show more of their text for a free question.
   */
  pieces: Piece[]
  register: ActionView[]
  stakeholders: Pick<Stakeholder, 'company' | 'contact' | 'email' | 'tradeCode'>[]
  draft: Pick<Worksheet, 'title' | 'subtitle' | 'sections' | 'citations' | 'proposals'>
}

/**
 * Each rule stays on one line, because the prompt is joined by line breaks and its tests find
 * rules by line number.
 */
const CITATION_RULE =
  'Every factual claim carries a citation mark {cite: n}; n must appear in "citations" with a pieceId taken from the provided pieces — never invent a piece, a ref or a date.'

/**
 * The wording matters because verbatimExcerpt compares letters and digits in their order: a
 * rephrased sentence would not be found in the piece. The schema has no null for excerpts, so an
 * empty array is the way to give none.
 */
const EXCERPT_RULE =
  'Each citation carries "excerpts": one to three passages copied verbatim from that piece’s text — a sentence as it is written, never rephrased, summarised or commented, never the title; leave the array empty rather than invent one.'

/**
 * The instruction itself is English for both languages; only the section titles are taken from the
 * wording, so a French worksheet is asked for "Historique des pièces" and an English one for
 * "Document history".
 */
function answerRule(language: Language): string {
  const { answer, pieceHistory } = wordingFor(language).worksheet
  return `Answer first. For the "question" workflow the first section is titled "${answer}" and answers the question in one to three cited sentences: the fact the dossier establishes (with its date and who said it), the registre’s current state on the action concerned, and the discrepancy to treat if the two disagree — the proposition below resolves it. Keep the draft’s "${answer}" facts. The chronology of pieces comes after, titled "${pieceHistory}"; never open with it.`
}

/**
 * The French task explains its French terms in English, as the rest of the prompt uses words such
 * as "chantier" and "registre". The Record type demands an entry for every language.
 */
const TASK: Record<Language, string> = {
  fr: 'You write a "feuille de travail" — a working sheet — answering the coordinator’s question from the chantier’s dossier: the project folder of a construction site whose progress meetings they run.',
  en: 'You write a working sheet answering the coordinator’s question from the project folder of a construction site whose progress meetings they run.',
}

/**
 * Only the task, the answer rule and the voice depend on the language. The block, run and proposal
 * fields named here are also those of WORKSHEET_RESPONSE_SCHEMA, so a change to one has to be made
 * in the other.
 */
export function buildDossierSystemPrompt(language: Language): string {
  return `You are Quillbeam, the desk assistant of a construction site-coordination practice.
${TASK[language]}
You receive: today’s date, the chantier, the question and its workflow, the pieces (each with an id), the registre d’actions, the intervenants, and a DRAFT computed deterministically from the same data (verified facts).
Return ONE JSON object: { title, subtitle, sections: [{ title, blocks: [...] }], citations: [{ n, pieceId, excerpts }], proposals: [...] }.
A block is { kind: "p" | "list" | "table" | "empty", inline, items, columns, rows, text } — fill only the fields of its kind, null elsewhere.
An inline run is { t, cite, ref, em, strong } with exactly one non-null field: t = plain text, cite = citation number, ref = a registre ref such as "A-124", em/strong = emphasis.
${CITATION_RULE}
${EXCERPT_RULE}
${answerRule(language)}
A proposal is one of: postpone (ref, newDeadline ISO, reason) · close (ref, reason) · create (description, tradeCode, owner, deadline ISO) · reminder (to, toName, company, subject, body, refs) · archive (title). Its refs must exist in the registre; postpone/close only on OPEN actions; reminder only to a listed intervenant’s address. Every proposal lists the citation numbers (cites) that justify it. A reminder keeps to the facts of the draft’s letter: never hold the recipient’s own words up to them, call postponed only what the draft’s letter calls so, call no day contractual, and recall penalties only by quoting the contract’s own clause.
Return every reminder of the draft, each with all of its refs, without exception. Keep every other proposal of the draft unless the pieces contradict it. Keep the draft’s facts; improve the prose, the order and the synthesis. Add what the draft missed only if a piece says it.
${wordingFor(language).promptVoice}
Sections: 2 to 7, each with a short title. Prefer a "list" of short claims to long paragraphs. An "empty" block states plainly that nothing was found.`
}

/**
 * Members are picked by name, so a field added to the site, a stakeholder or the worksheet does
 * not reach the model by itself. The workflow is the draft's, while the question is the argument.
 * An empty subtitle is left out altogether.
 */
export function prepareRewrite(ctx: WorksheetContext, question: string, draft: Worksheet): ModelMessage[] {
  const { title, subtitle, sections, citations, proposals, workflow } = draft
  const { code, name, commune } = ctx.site
  return buildDossierMessages({
    language: ctx.language,
    today: ctx.today,
    site: { code, name, commune },
    question,
    workflow,
    pieces: piecesShown(ctx, draft),
    register: ctx.register,
    stakeholders: peopleOf(ctx).map(({ company, contact, email, tradeCode }) => ({
      company,
      contact,
      email,
      tradeCode,
    })),
    draft: { title, ...(subtitle && { subtitle }), sections, citations, proposals },
  })
}

function buildDossierMessages(input: RewriteInput): ModelMessage[] {
  return request(buildDossierSystemPrompt(input.language), buildDossierUserMessage(input))
}

function buildDossierUserMessage(input: RewriteInput): string {
  const { today, site, question, workflow, stakeholders, draft } = input
  // The position is needed for the length limit, so the list must arrive already sorted by
  // importance.
  const pieces = input.pieces.map((piece, at) => {
    const { id, ref, kind, title, date } = piece
    // Quoted mail is dropped before the text is shortened; otherwise it would use up the allowance
    // and could match the question.
    const own = ownText(piece)
    // For a free question, pieces 0 to 9 get up to 1,500 characters and later ones up to 700,
    // chosen by what matches. For other workflows each piece gets its opening, up to 700.
    const text = isFreeQuestion(input)
      ? matchingText(own, question, at < BEST_PIECES ? BEST_LENGTH : PIECE_LENGTH)
      : short(own, PIECE_LENGTH)
    // Only the day is kept: "2026-07-13T08:00:00" becomes "2026-07-13".
    return { id, ref, kind, title, date: date.slice(0, 10), text }
  })
  // A missing deadline leaves the member out instead of sending an empty value.
  const register = input.register.map((action) => {
    const { ref, description, owner, tradeCode: trade, deadline, status, openedInReport, daysRemaining } = action
    return { ref, description, owner, trade, ...(deadline && { deadline }), status, openedInReport, daysRemaining }
  })
  return JSON.stringify({ today, site, question, workflow, pieces, register, stakeholders, draft })
}
