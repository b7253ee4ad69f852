/*
 * Pins down what the demonstration's dossier leads to: its register, its feed, its reports and the
 * worksheets composed from them. The register and the context are derived once from DOSSIER and
 * shared by the tests, so no test may change them. Days are counted from the dossier's own day,
 * not from the clock. Most worksheets come from ask; listedRefs, citedPieces and proposed reduce
 * them to short strings that are the same in French and in English. The expected lists hang
 * together: one changed deadline in the dossier can move several of them.
 */
import { expect, test } from 'vitest'
import { inlineText } from '../pieces.ts'
import type { Language } from '../records.ts'
import { deriveRegister, nextActionRef, registerStats, reportRefs, sortOpen } from '../register.ts'
import { DEMO_SITE_ID } from '../settings.ts'
import { nextMeeting } from '../worksheets/meeting.ts'
import type { InlineRun, JudgedFacts, WorkflowId, Worksheet } from '../worksheetRecords.ts'
import { compose } from '../worksheets/compose.ts'
import { DOSSIER, WORKSHEETS } from './dossier.ts'

const { actions, emails, pieces, reports, site, today } = DOSSIER
const register = deriveRegister(actions, today)
/**
 * Without the cast, language would widen to string and no longer be a Language. No commitment
 * counts as processed yet, so the four below are still proposed.
 */
const context = { ...DOSSIER, language: 'fr' as Language, register, processed: new Set<string>() }

/**
 * Written in the format of proposed, in the order of the feed, newest piece first. Worksheets put
 * their own proposals before or after this block.
 */
const EVERYTHING_PENDING = [
  'close A-118 — EM-03',
  'postpone A-121 2026-07-16 — NT-09',
  'postpone A-124 2026-07-24 — EM-02',
  'create OPC 2026-07-15 em-kpr-3 — EM-01',
]

test('the open site is the demonstration site, on the morning of its meeting no. 19', () => {
  expect(site.id).toBe(DEMO_SITE_ID)
  expect(DOSSIER.sites[0]).toEqual(site)
  expect(nextMeeting(context)).toEqual({
    number: 19,
    date: today,
    time: '9h00',
    place: 'Bungalow OPC — base vie',
  })
})

test('the register shows every urgency', () => {
  // Late are the three with negative days below; due this week are those at 1, 2, 2 and 6 days.
  // A-127, at 9 days, is neither and makes the eighth open action.
  expect(registerStats(register)).toEqual({ open: 8, late: 3, dueThisWeek: 4, closed: 4, postponed: 1 })
  expect(sortOpen(register).map((action) => `${action.ref} ${action.daysRemaining}`)).toEqual([
    'A-104 -5',
    'A-118 -5',
    'A-121 -1',
    'A-126 1',
    'A-098 2',
    'A-124 2',
    'A-125 6',
    'A-127 9',
  ])
  // One above the highest number in use, A-127, and not a count: the register holds only 12
  // actions.
  expect(nextActionRef(actions)).toBe('A-128')
})

// A-098 can be followed through the table: opened in report 11 and postponed in 13, 15 and 17, it
// stands in both columns for those three, and in the second alone for 12, 14 and 16.
test.each([
  // report, what it opened, closed or postponed, and what it carried over
  [18, '', ''],
  [17, 'A-098 A-101 A-115 A-125 A-126 A-127', 'A-104 A-118 A-121 A-098 A-124'],
  [16, 'A-092 A-104 A-113 A-121 A-124', 'A-104 A-118 A-098'],
  [15, 'A-098 A-118', 'A-104 A-098'],
  [14, 'A-092 A-113 A-115', 'A-104 A-098'],
  [13, 'A-098', 'A-104 A-098'],
  [12, 'A-101 A-104', 'A-098'],
  [11, 'A-092 A-098', ''],
  [10, '', ''],
  [9, '', ''],
])('report %i touched %s and carried over %s', (number, touched, carriedOver) => {
  const report = reports.find((each) => each.number === number)!
  expect(reportRefs(report, register).join(' ')).toBe(touched)
  // A report without frozen actions would give undefined here, not an empty string, so even the
  // reports that carried nothing over must hold the list.
  expect(report.frozenActions?.carriedOver.map((action) => action.ref).join(' ')).toBe(carriedOver)
})

test('the feed holds 25 pieces, newest first, four of them read for commitments', () => {
  expect(pieces.map((piece) => piece.ref).join(' ')).toBe(
    'TM-02 EM-03 NT-09 PH-22 EM-02 EM-01 PL-14 KPR-018 TM-01 DO-01 KPR-017 PH-21 PG-07 PL-12 KPR-016 PV-04 ' +
      'KPR-015 KPR-014 KPR-013 KPR-012 KPR-011 KPR-010 KPR-009 MA-03 MA-05',
  )
  // An empty list is truthy and would pass the filter, so the other 21 pieces must have no list at
  // all: not read is different from read without result.
  expect(pieces.filter((piece) => piece.commitments).map((piece) => piece.ref)).toEqual([
    'EM-03',
    'NT-09',
    'EM-02',
    'EM-01',
  ])
  expect(pieces.find((piece) => piece.ref === 'EM-03')?.text).toMatch(/^Les plans de réservation/)
})

test.each([
  ['an action', actions.map((action) => action.description), 38, 77],
  ['a subject', emails.map((email) => email.subject), 32, 38],
  ['the start of an e-mail', emails.map((email) => email.excerpt), 189, 193],
  ['a commitment', emails.flatMap((email) => email.commitments.map((each) => each.description)), 64, 77],
  ['the title of an online meeting', DOSSIER.teams.map((meeting) => meeting.title), 34, 36],
  ['the summary of an earlier report', reports.slice(2).map((report) => report.summary), 57, 77],
])('%s fits its place on the screen', (_, texts, shortest, longest) => {
  expect(texts.filter(({ length }) => length < shortest || length > longest)).toEqual([])
})

test('the texts keep French typography', () => {
  // Rejects a straight apostrophe after a letter, three dots in place of an ellipsis, and both
  // no-break spaces. Searching the dossier as one JSON string covers new fields too.
  expect(JSON.stringify(DOSSIER)).not.toMatch(/\p{L}'|\.\.\.|\u00a0|\u202f/u)
})

test.each(['fr', 'en'] as const)('what changed since report 17 (%s)', (language) => {
  const sheet = ask('delta', {}, language)
  // The first list is the feed down to the piece just above KPR-017. In the second, the blank is
  // the commitment that would create an action and so has no ref yet. The last two hold the late
  // actions and those due within the week, which leaves out A-127.
  expect(sheet.sections.map(listedRefs)).toEqual([
    ['TM-02', 'EM-03', 'NT-09', 'PH-22', 'EM-02', 'EM-01', 'PL-14', 'KPR-018', 'TM-01', 'DO-01'],
    ['A-118', 'A-121', 'A-124', ''],
    ['A-104', 'A-118', 'A-121'],
    ['A-126', 'A-098', 'A-124', 'A-125'],
  ])
  expect(proposed(sheet)).toEqual(EVERYTHING_PENDING)
})

test.each(['fr', 'en'] as const)('seven points drag, the one postponed three times first (%s)', (language) => {
  const sheet = ask('outstanding', {}, language)
  expect(sheet.sections.map(listedRefs)).toEqual([
    ['A-098', 'A-104', 'A-118', 'A-121', 'A-126', 'A-124', 'A-125'],
    ['A-098'],
  ])
  expect(proposed(sheet)).toEqual([...EVERYTHING_PENDING, 'reminder A-104 — DO-01', 'reminder A-098 — NT-09'])
})

test.each([
  ['fr', 'courtois — confirmation demandée', 'ferme — pénalités rappelées'],
  ['en', 'courteous — confirmation requested', 'firm — penalties recalled'],
] as const)('two companies are reminded, each in its tone (%s)', (language, courteous, firm) => {
  const sheet = ask('reminders', {}, language)
  const [letters, committed, own] = sheet.sections
  const table = letters?.blocks[0]
  const rows = table?.kind === 'table' ? table.rows.map((row) => row.slice(2).map(inlineText)) : []
  expect(rows).toEqual([
    ['A-104', courteous],
    ['A-098', firm],
  ])
  expect(listedRefs(committed!)).toEqual(['A-118', 'A-121', 'A-124', ''])
  expect(listedRefs(own!)).toEqual(['A-126'])
  expect(proposed(sheet)).toEqual(['reminder A-104 — DO-01', 'reminder A-098 — NT-09', ...EVERYTHING_PENDING])
})

test.each(['fr', 'en'] as const)('the agenda of meeting no. 19 without a model (%s)', (language) => {
  const sheet = ask('prepare', {}, language)
  expect(sheet.sections.map((section) => listedRefs(section).join(' ').trim())).toEqual([
    'A-104 A-118 A-121',
    'A-126 A-098 A-124 A-125',
    'A-118 A-121 A-124',
    '', // the client's committee
    '', // two defects
    'A-124', // two absences, one of which matters
  ])
  // Trimming the joined strings hides lines without a ref, so the last three sections are counted
  // as well: A-124 and one blank line make 2.
  expect(sheet.sections.slice(3).map((section) => listedRefs(section).length)).toEqual([1, 2, 2])
  expect(citedPieces(sheet)).toEqual(['DO-01', 'EM-03', 'NT-09', 'PG-07', 'EM-02', 'EM-01', 'TM-02', 'KPR-017'])
  expect(proposed(sheet)).toEqual([...EVERYTHING_PENDING, 'archive'])
})

test('the last two reports side by side', () => {
  const { title, sections, proposals } = ask('compare')
  const table = sections[0]?.blocks[0]
  expect(title).toBe('Comparaison KPR-016 → KPR-017')
  // The fourth row follows from the first two: 7 open after report 16, plus three opened and minus
  // two closed in report 17, makes 8.
  expect(table?.kind === 'table' && table.rows.map((row) => row.slice(1).map(inlineText))).toEqual([
    ['A-121, A-124', 'A-125, A-126, A-127'],
    ['A-092, A-113', 'A-101, A-115'],
    ['A-104', 'A-098'],
    ['7', '8'],
    ['16', '16'],
  ])
  expect(sections.slice(1).map((section) => listedRefs(section).length)).toEqual([5, 0, 4, 3])
  expect(listedRefs(sections[1]!)).toEqual(['A-098', 'A-104', 'A-118', 'A-121', 'A-124'])
  expect(proposals).toEqual([])
})

test('the dossier contradicts the register in four places, in five once the contract is read', () => {
  const sheet = ask('inconsistencies')
  expect(sheet.title).toBe('Incohérences entre le dossier et le registre')
  expect(listedRefs(sheet.sections[0]!)).toEqual(['A-118', 'A-121', 'A-124', 'A-124'])
  expect(citedPieces(sheet).slice(0, 6)).toEqual(['EM-03', 'PL-14', 'NT-09', 'EM-02', 'PG-07', 'KPR-017'])
  expect(proposed(sheet)).toEqual([...EVERYTHING_PENDING, 'reminder A-098 — NT-09'])

  // The second citation is MA-03, which holds the penalty clause; if the order of citations
  // changes, this index must follow. Handing over its excerpt as a judged fact adds A-098 to the
  // contradictions.
  const clause = WORKSHEETS.reminders.citations[1]!
  const withContract = ask('inconsistencies', { penalties: { [clause.pieceId]: clause.excerpts[0]! } })
  expect(listedRefs(withContract.sections[0]!)).toEqual(['A-118', 'A-121', 'A-124', 'A-098', 'A-124'])
})

test('a question about A-098 tells its history', () => {
  const sheet = compose(context, 'Où en est a-098 ?', 'F-000', '09:00:00')
  const [answer, history] = sheet.sections
  expect(listedRefs(history!).join(' ')).toBe('MA-03 KPR-011 KPR-013 KPR-015 PG-07 KPR-017 PH-22 NT-09')
  expect(JSON.stringify(answer)).toContain('Reportée 3 fois')
  expect(sheet.citations[0]?.pieceId).toBe('pc-kpr-nt-1307')
  expect(sheet.proposals).toEqual([])
})

test('a free question finds when stair C is delivered, and what the register should say', () => {
  const sheet = compose(context, 'Quand est livrée la cage C ?', 'F-000', '09:00:00')
  const [, history, inRegister] = sheet.sections
  expect(listedRefs(history!).join(' ')).toBe('MA-05 KPR-016 PG-07 KPR-017 KPR-018 EM-02 NT-09')
  expect(citedPieces(sheet)[0]).toBe('EM-02')
  expect(listedRefs(inRegister!)).toEqual(['A-124'])
  expect(proposed(sheet)).toEqual(['postpone A-124 2026-07-24 — EM-02'])
})

test('the agent hands over an agenda of seven sections, with reminders that can join it', () => {
  const { prepare, reminders } = WORKSHEETS
  expect(prepare).toMatchObject({ id: 'f-kpr-f-001', title: 'Ordre du jour — réunion de chantier n°19' })
  expect(prepare.subtitle).toBe('Mercredi 15 juillet à 9h00 · Bungalow OPC — base vie')
  expect(prepare).not.toHaveProperty('model')
  expect(prepare.readPieces).toEqual(pieces.map((piece) => piece.id))
  expect(prepare.sections.map((section) => listedRefs(section).length)).toEqual([3, 4, 4, 3, 2, 1, 2])
  expect(citedPieces(prepare).join(' ')).toBe('DO-01 EM-03 NT-09 PG-07 EM-02 EM-01 KPR-017 TM-02 MA-05 KPR-018')
  // The judged facts add one proposal to those made without a model: the decision of report 18
  // marked as operational becomes an action for GO.
  expect(proposed(prepare)).toEqual([...EVERYTHING_PENDING, 'create GO 2026-07-22 — KPR-018', 'archive'])

  expect(citedPieces(reminders).join(' ')).toBe('DO-01 MA-03 NT-09 EM-03 EM-02 EM-01')
  expect(proposed(reminders)).toEqual(['reminder A-104 — DO-01', 'reminder A-098 — MA-03 NT-09', ...EVERYTHING_PENDING])

  const passages = [prepare, reminders].map(({ citations }) =>
    citations.map(({ excerpts }) => excerpts.length).join(' '),
  )
  expect(passages).toEqual(['1 1 3 2 1 2 6 0 1 1', '1 1 2 1 1 1'])
  // Each excerpt must stand word for word in its piece. TM-02 has none and would pass this loop
  // unnoticed, which the counts above prevent.
  for (const { pieceId, excerpts } of [...prepare.citations, ...reminders.citations]) {
    const { text } = pieces.find((piece) => piece.id === pieceId)!
    for (const excerpt of excerpts) expect(text).toContain(excerpt)
  }
  const ids = [...prepare.proposals, ...reminders.proposals].map((proposal) => proposal.id)
  // Six proposals on each side, four of them alike in content. They still need different ids,
  // because the agent merges both worksheets.
  expect(new Set(ids).size).toBe(12)
})

function ask(workflow: WorkflowId, facts: JudgedFacts = {}, language: Language = 'fr'): Worksheet {
  // The workflow's id doubles as the question, and the fixed number and time keep the result
  // repeatable. Empty facts stand for a dossier that no model has judged.
  return compose({ ...context, language }, workflow, 'F-000', '09:00:00', workflow, { facts })
}

/** What each line of a section's lists and tables is about: its first reference, to an action or in bold to a piece. */
function listedRefs(section: Worksheet['sections'][number]): string[] {
  const lines = section.blocks.flatMap((block): InlineRun[][] => {
    if (block.kind === 'list') return block.items
    return block.kind === 'table' ? block.rows.map((row) => row.flat()) : []
  })
  // A line without a reference gives an empty string rather than being dropped, so the length of
  // the result counts the section's lines.
  return lines.map((line) => {
    const run = line.find((each) => typeof each === 'object' && ('ref' in each || 'strong' in each))
    return typeof run === 'object' ? inlineText([run]) : ''
  })
}

function citedPieces({ citations }: Pick<Worksheet, 'citations'>): string[] {
  return citations.map(({ pieceId }) => pieces.find((piece) => piece.id === pieceId)!.ref)
}

/** The proposals, each with the pieces that it leans on. */
function proposed(sheet: Pick<Worksheet, 'citations' | 'proposals'>): string[] {
  const cited = citedPieces(sheet)
  return sheet.proposals.map((proposal) => {
    // The numbers in cites start at 1 and follow the order of citations: 2 means cited[1].
    const sources = proposal.cites.map((n) => cited[n - 1]).join(' ')
    switch (proposal.kind) {
      case 'close':
        return `close ${proposal.ref} — ${sources}`
      case 'postpone':
        return `postpone ${proposal.ref} ${proposal.newDeadline} — ${sources}`
      case 'create':
        // Missing parts are left out: an action that comes from a report has no e-mail, hence
        // 'create GO 2026-07-22'.
        return `create ${[proposal.tradeCode, proposal.deadline, proposal.emailId].filter(Boolean).join(' ')} — ${sources}`
      case 'reminder':
        return `reminder ${proposal.refs.join(' ')} — ${sources}`
      case 'archive':
        return 'archive'
    }
  })
}
