// Large believable sites, to measure and try the application on. The texts are the dossier's own sentences, moved to other
// stairs, floors and dates; the same size always gives the same site.

import { addDaysIso } from '../dates.ts'
import { reportPiece } from '../reportsAndMailsInFeed.ts'
import { sortFeed } from '../feedOrder.ts'
import type { ActionEntry, ActionView, Commitment, JournalEntry, Piece, Report } from '../siteRecords.ts'
import { deriveRegister } from '../register/register.ts'
import { reportSections } from '../reports/actionsInReport.ts'
import { actionId } from '../register/actionNumbers.ts'
import { formatReportRef } from '../reports/reportNumbering.ts'
import { sentences } from '../search/search.ts'
import { type SiteState, STATE_VERSION } from '../siteState.ts'
import { DOSSIER } from './demoDossier.ts'

interface LargeSiteSize {
  /**
   * Reports included: 60 gives 15 reports and 45 other pieces.
   */
  pieces: number
  /** How many characters each piece's text holds, to the nearest sentence. */
  length: number
  actions: number
  journal: number
}

const { today, firm, reports: modelReports, pieces: modelPieces, actions: modelActions, stakeholders } = DOSSIER
const DAYS_ON_SITE = 546
/**
 * Comes to 78, a whole number, as a count of meetings must be.
 */
const WEEKS_ON_SITE = DAYS_ON_SITE / 7

/** A site of a year and a half, on the demonstration's day. */
export function largeSite(size: LargeSiteSize, siteId = 'gqu'): SiteState {
  // One generator serves the whole site, so a draw added, removed or moved changes the texts and
  // dates that come after it. It is made anew on each call, which is why two calls with the same
  // size agree.
  const chance = new Chance(17)
  const site = {
    ...DOSSIER.site,
    id: siteId,
    code: 'GQU',
    name: 'Quartier du Grand-Quai',
    description: '412 logements, une crèche et douze commerces en huit bâtiments',
  }
  // Weekly meetings, but never more than a quarter of the pieces.
  const meetings = Math.min(WEEKS_ON_SITE, Math.floor(size.pieces / 4))
  // With fewer than four pieces there are no meetings, and the actions are opened in report 0.
  // Actions come first because the register is derived from them, and both reports and pieces need
  // the register.
  const actions = Array.from({ length: size.actions }, (_, i) => anAction(siteId, i, size.actions, meetings, chance))
  const register = deriveRegister(actions, today)
  const reports = Array.from({ length: meetings }, (_, i) =>
    aReport(siteId, site.code, meetings - i, meetings, register, chance),
  )
  const stock = Array.from({ length: 24 }, () => SENTENCES.map((sentence) => elsewhere(sentence, chance))).flat()
  const filed = Array.from({ length: size.pieces - meetings }, (_, i) =>
    aPiece(siteId, i, size.length, stock, register, chance),
  )
  const pieces = sortFeed([...reports.map((report) => reportPiece(report, register, 'fr')), ...filed])

  return {
    today,
    firm,
    sites: [site],
    site,
    stakeholders: stakeholders.map((stakeholder) => ({ ...stakeholder, siteId })),
    actions,
    reports,
    emails: [],
    teams: [],
    pieces,
    worksheets: [],
    activity: [],
    journal: Array.from({ length: size.journal }, (_, i) => aJournalEntry(i, size.journal, pieces)),
    commitmentsProcessed: [],
    kindPending: [],
    reminded: [],
    seq: size.journal,
    lastRound: today,
    lastIndexing: null,
    reportDraft: null,
    folderLists: [],
    version: STATE_VERSION,
    localFolder: null,
  }
}

/** Two actions in three are closed; the open ones fall due from three weeks ago to six weeks ahead. */
function anAction(siteId: string, i: number, count: number, meetings: number, chance: Chance): ActionEntry {
  const model = chance.oneOf(modelActions)
  const ref = `A-${String(i + 1).padStart(3, '0')}`
  // Spreads the openings in order of ref: for 50 actions over 15 meetings, the first gets
  // ceil(0.3) = 1 and the last gets 15.
  const openedInReport = Math.ceil(((i + 1) / count) * meetings)
  const closed = chance.below(3) > 0
  // Each postponement takes one report after the opening, so the cap keeps them within the
  // meetings held. An action opened in report 5 with two moves is postponed in 6 and 7 and, if
  // closed, is closed in 7 to 11, or in the last meeting if that comes sooner.
  const moves = Math.min(chance.oneOf([0, 0, 0, 1, 1, 2, 3]), meetings - openedInReport)
  return {
    ...model,
    id: actionId(siteId, ref),
    siteId,
    ref,
    description: elsewhere(model.description, chance),
    openedInReport,
    deadline: closed
      ? addDaysIso(meetingDay(openedInReport, meetings), 7 + chance.below(28))
      : addDaysIso(today, chance.below(63) - 21),
    status: closed ? 'closed' : 'open',
    ...(closed && { closedInReport: Math.min(meetings, openedInReport + moves + chance.below(5)) }),
    postponements: Array.from({ length: moves }, (_, move) => ({
      report: openedInReport + move + 1,
      previousDeadline: meetingDay(openedInReport + move + 1, meetings),
      reason: chance.oneOf(['intempéries', 'attente du visa', 'approvisionnement', 'effectif réduit']),
    })),
  }
}

function aReport(
  siteId: string,
  code: string,
  number: number,
  meetings: number,
  register: readonly ActionView[],
  chance: Chance,
): Report {
  // The first report with defects is the model for all, so that each has some to relocate. The
  // dossier must hold one, and it must have a next meeting.
  const model = modelReports.find((report) => report.defects.length > 0)!
  const date = meetingDay(number, meetings)
  // The next meeting falls on the day that meetingDay gives the following number; for the last
  // report, that is today.
  return {
    ...model,
    id: `cr-${siteId}-${String(number).padStart(3, '0')}`,
    siteId,
    number,
    reference: formatReportRef(code, number),
    title: `Réunion de chantier n°${number}`,
    date,
    diffusedAt: `${date}T18:05:00`,
    summary: elsewhere(model.summary, chance),
    decisions: model.decisions.map(({ description }) => ({ description: elsewhere(description, chance) })),
    defects: model.defects.map((defect, i) => ({
      ...defect,
      id: `res-${siteId}-${number}-${i + 1}`,
      location: elsewhere(defect.location, chance),
    })),
    nextMeeting: { ...model.nextMeeting!, date: addDaysIso(date, 7) },
    frozenActions: reportSections(register, number),
  }
}

const FILED = modelPieces.filter((piece) => piece.kind !== 'report' && piece.kind !== 'teams')
const SENTENCES = modelPieces
  .filter((piece) => piece.kind !== 'teams')
  .flatMap((piece) => sentences(piece.text))
  .filter((sentence) => /[a-z].*\.$/.test(sentence))

function aPiece(
  siteId: string,
  i: number,
  length: number,
  stock: readonly string[],
  register: readonly ActionView[],
  chance: Chance,
): Piece {
  const model = FILED[i % FILED.length]!
  // Numbers run on within a kind from one round of FILED to the next, which keeps the refs apart.
  // With three models of a kind, the first gets 01 in the first round; in the second, rank 3 and
  // place 0 give 04.
  const rank = Math.floor(i / FILED.length) * FILED.filter(({ kind }) => kind === model.kind).length
  const place = FILED.slice(0, i % FILED.length).filter(({ kind }) => kind === model.kind).length
  const ref = `${model.ref.slice(0, 2)}-${String(rank + place + 1).padStart(2, '0')}`
  // The same action can be drawn twice, so the refs are made unique below. An empty register is
  // skipped because oneOf would have nothing to return.
  const named = register.length > 0 ? Array.from({ length: chance.below(4) }, () => chance.oneOf(register)) : []
  const text = named.map((action) => `${action.ref} : ${action.description}.`)
  // The added 1 is the space that join puts between sentences. The loop ends with the sentence
  // that reaches the length, so no sentence is cut.
  for (let written = text.join(' ').length; written < length; written += text.at(-1)!.length + 1) {
    text.push(chance.oneOf(stock))
  }
  // Only every twelfth piece can carry a commitment, and only if it names an action. The others
  // get an empty list, so they count as read for commitments.
  return {
    id: `pc-${siteId}-${ref.toLowerCase()}`,
    siteId,
    kind: model.kind,
    ref,
    title: elsewhere(model.title, chance),
    date: addDaysIso(today, -chance.below(DAYS_ON_SITE)),
    meta: model.meta,
    author: model.author,
    file: `${ref}.pdf`,
    text: text.join(' '),
    refs: [...new Set(named.map((action) => action.ref))],
    commitments: named.slice(0, i % 12 === 0 ? 1 : 0).map(aCommitment),
  }
}

function aCommitment(action: ActionView): Commitment {
  // An open action is to be postponed to two weeks from today; a closed one leads to a new action,
  // without a ref or a deadline.
  return {
    description: `Terminer : ${action.description}`,
    owner: action.owner,
    tradeCode: action.tradeCode,
    ...(action.status === 'open'
      ? { actionRef: action.ref, deadline: addDaysIso(today, 14), disposition: 'postpone-deadline' }
      : { disposition: 'new-action' }),
  }
}

function aJournalEntry(i: number, count: number, pieces: readonly Piece[]): JournalEntry {
  // Without pieces the index is NaN and piece is undefined, which gives an entry without detail or
  // link.
  const piece = pieces[i % pieces.length]
  return {
    id: `j-${count - 1 - i}`,
    date: `${addDaysIso(today, -Math.floor(i / 20))}T${String(18 - (i % 10)).padStart(2, '0')}:00:00`,
    kind: 'dossier',
    title: piece ? `${piece.ref} lue` : 'Dossier relu',
    ...(piece && { detail: piece.title, link: { type: 'piece', id: piece.id } }),
  }
}

/** The day of a weekly meeting, the last of which was held a week ago. */
function meetingDay(number: number, meetings: number): string {
  // Of 15 meetings, the last was 7 days ago and the first 105 days ago.
  return addDaysIso(today, -7 * (meetings - number + 1))
}

/** The same words about another stair, floor, zone, flat and day. */
function elsewhere(text: string, chance: Chance): string {
  // Days stop at 28 so that the date exists in February too. A text that matches no pattern comes
  // back unchanged and uses up no draw.
  return text
    .replace(/\b(cages?|zone) [A-C]\b/gi, (_, place: string) => `${place} ${chance.oneOf('ABCDEFGH')}`)
    .replace(/\bR\+\d/g, () => `R+${1 + chance.below(7)}`)
    .replace(/\b[ABC]\d\d\b/g, () => `${chance.oneOf('ABCDEFGH')}${11 + chance.below(60)}`)
    .replace(/\b\d{1,2} (?:juin|juillet)\b/g, () => `${1 + chance.below(28)} ${chance.oneOf(MONTHS)}`)
}

const MONTHS = ['janvier', 'février', 'mars', 'avril', 'mai', 'juin', 'juillet', 'septembre', 'octobre', 'novembre']

/** Numbers that look drawn by lot and are the same at every run. */
class Chance {
  #state: number

  constructor(seed: number) {
    this.#state = seed
  }

  below(limit: number): number {
    // Math.imul keeps the low 32 bits exact, where a plain product could pass 2 ** 53 and lose
    // them. The unsigned shift rules out a negative state, so the quotient below stays under 1 and
    // never under 0. From seed 17 the first state is 1,042,201,148, a quotient of about 0.243, so
    // below(3) gives 0.
    this.#state = (Math.imul(this.#state, 1_664_525) + 1_013_904_223) >>> 0
    return Math.floor((this.#state / 2 ** 32) * limit)
  }

  /**
   * A string works too and yields one of its characters. The choices must not be empty, or the
   * result is undefined despite its type.
   */
  oneOf<T>(choices: ArrayLike<T>): T {
    return choices[this.below(choices.length)]!
  }
}
