import { messageOf } from '../../core/failureCodes.ts'
import { cameByMail, MESSAGE_FILE } from '../../core/siteFolderNames.ts'
import type { IndexedFile, JudgedPatch, RegisterRow } from '../../core/intakeRecords.ts'
import type { Commitment } from '../../core/siteRecords.ts'
import type { PieceKind } from '../../core/pieceKinds.ts'
import type { Usage } from './answerSchema.ts'
import { ask, type Judge, JUDGE_TIMEOUT_MS } from './judges.ts'
import { type JudgedSite, MAIL_LENGTH, mailRelevanceJudgment, readMailRelevance } from './judgments/mailAboutSite.ts'
import { readStatusCells, statusCellsJudgment } from './judgments/doneCells.ts'
import { FIRST_LINES, kindJudgment, readKind } from './judgments/kindFromText.ts'

// What a model is asked about one file of a site's folder, and what its verdicts change.

export const MIN_TEXT = 40
const MAX_CELLS = 200
const MAX_CELL_LENGTH = 300

/** Asks every question, also after one has failed. */
export async function judgeIndexedFile(
  file: IndexedFile,
  judge: Judge,
  usage: Usage,
  site?: JudgedSite,
): Promise<IndexedFile> {
  const judged = { ...file }
  const failures: unknown[] = []
  const failed = (error: unknown): undefined => void failures.push(error)

  if (kindUnknown(file)) judged.kind = (await judgeKind(file.name, file.text, judge, usage).catch(failed)) ?? file.kind
  if (mailToJudge(file, site)) {
    const judgment = mailRelevanceJudgment(site, { from: file.author, subject: file.subject, text: file.text })
    const about = await ask(judge, judgment, named('Chantier', usage)).then(readMailRelevance, failed)
    if (typeof about === 'number') judged.aboutSite = about
  }
  const closings = await closeProposals(file, judge, usage).catch(failed)
  if (closings?.length) judged.commitments = [...(file.commitments ?? []), ...closings]

  if (failures.length > 0) throw new JudgmentFailed(failures[0], judged)
  return judged
}

/** At least one question went unanswered; `file` holds what the others found. */
export class JudgmentFailed extends Error {
  override readonly name = 'JudgmentFailed'
  readonly file: IndexedFile

  constructor(cause: unknown, file: IndexedFile) {
    super(messageOf(cause), { cause })
    this.file = file
  }
}

export function judgeable(file: IndexedFile, site?: JudgedSite): boolean {
  return kindUnknown(file) || openCells(file).length > 0 || mailToJudge(file, site)
}

function kindUnknown(file: IndexedFile): boolean {
  return file.kind === 'note' && !holdsActions(file) && hasText(file)
}

/** It lies where the mailbox puts what it fetches. A mail that the user filed by hand is about the site. */
function isFetchedMail({ path }: IndexedFile): boolean {
  return cameByMail(path) && path.endsWith(MESSAGE_FILE)
}

function mailToJudge(file: IndexedFile, site?: JudgedSite): site is JudgedSite {
  return !!site && file.kind === 'email' && isFetchedMail(file) && file.aboutSite === undefined && hasText(file)
}

function hasText({ text }: IndexedFile): boolean {
  return text.trim().length >= MIN_TEXT
}

function holdsActions({ lists = [] }: IndexedFile): boolean {
  return lists.some(({ kind }) => kind === 'actions')
}

/**
 * The actions of a workbook, each as the last of its lists has it. Lines that differ in their place alone are left out: a
 * proposal couldn't say which of them it means.
 */
function actionsIn({ lists = [] }: IndexedFile): RegisterRow[] {
  const rows = lists.flatMap((list) => (list.kind === 'actions' ? list.rows : []))
  const same = Map.groupBy(rows, ({ ref, description, owner }) => [ref, description, owner].join('\n'))
  return Array.from(same.values()).flatMap((lines) =>
    lines.every(({ place }) => place === lines[0]!.place) ? lines.at(-1)! : [],
  )
}

/** What the status cells of a workbook's open actions say, each once. */
export function openCells(file: IndexedFile): string[] {
  const cells = actionsIn(file)
    .map(openCell)
    .filter((cell) => cell && cell.length <= MAX_CELL_LENGTH)
  return [...new Set(cells)].slice(0, MAX_CELLS)
}

function openCell({ status, statusCell = '' }: RegisterRow): string {
  return status === 'open' ? statusCell.trim() : ''
}

/** The file without what no question shows. Thousands may wait for their turn. */
export function askedOf({ lists = [], ...file }: IndexedFile): IndexedFile {
  const cells = new Set(openCells({ ...file, lists }))
  const asked = new Set(actionsIn({ ...file, lists }).filter((row) => cells.has(openCell(row))))
  const ofActions = lists.flatMap((list) =>
    list.kind === 'actions' ? { ...list, rows: list.rows.filter((row) => asked.has(row)) } : [],
  )
  const length = file.kind === 'email' ? MAIL_LENGTH : ofActions.length > 0 ? 0 : FIRST_LINES
  // A copy, since a slice of a text keeps all of the text in memory.
  return structuredClone({
    ...file,
    text: file.text.trimStart().slice(0, length),
    ...(ofActions.length > 0 && { lists: ofActions }),
  })
}

/** Null when the judge is not sure enough of any kind. */
export async function judgeKind(name: string, text: string, judge: Judge, usage: Usage): Promise<PieceKind | null> {
  return readKind(await ask(judge, kindJudgment(name, text), named('Genre', usage)))
}

/** One proposal for each action whose status cell says, in words that no rule knows, that it is done. */
async function closeProposals(file: IndexedFile, judge: Judge, usage: Usage): Promise<Commitment[]> {
  const cells = openCells(file)
  if (cells.length === 0) return []
  const verdicts = await ask(judge, statusCellsJudgment(cells), named('Statuts', usage))
  const readings = new Map(readStatusCells(verdicts, cells, judge.calibrated).map((reading, i) => [cells[i], reading]))
  return actionsIn(file).flatMap((row): Commitment | [] => {
    const { ref, description, owner, tradeCode } = row
    const reading = readings.get(openCell(row))
    if (reading?.status !== 'closed') return []
    const verified = reading.confidence
    return { description, owner, tradeCode, actionRef: ref, disposition: 'close-action', verified }
  })
}

function named(name: string, usage: Usage) {
  return { name, timeoutMs: JUDGE_TIMEOUT_MS, ...usage }
}

export function judgedPatch(before: IndexedFile, after: IndexedFile): JudgedPatch | null {
  const { kind, aboutSite, commitments } = after
  const patch: JudgedPatch = {
    ...(kind !== before.kind && { kind }),
    ...(aboutSite !== undefined && aboutSite !== before.aboutSite && { aboutSite }),
    ...(commitments && commitments !== before.commitments && { commitments }),
  }
  return Object.keys(patch).length > 0 ? patch : null
}
