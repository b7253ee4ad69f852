/*
 * Plays one random event a day and checks three outputs against a model: the register, the action
 * lists frozen in an issued report and the sections of the next agenda. `play` keeps the model in
 * `tasks`, beside the meetings that wait. A meeting's words reach the model only in `issue`, which
 * may come days after `compose` has fixed the draft, and there the later word on a deadline wins.
 * The register is compared after each event, paper and agenda after each report.
 */
import fc from 'fast-check'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { addDaysIso } from '../../core/dates.ts'
import { closedSince, composeReport } from '../../core/reports/draftFromMeeting.ts'
import type { IsoDay } from '../../core/siteRecords.ts'
import type { ReportComposition } from '../../core/siteState.ts'
import { closeManually, postponeManually } from '../store/register/changeActions.ts'
import { issueReport, nextReportNumber } from '../store/reports/issueReport.ts'
import { getState } from '../store/state.ts'
import { answerByRule } from '../store/worksheets/askQuestion.ts'
import * as site from '../testing/siteByChance.ts'

// Meetings are held, and their reports drafted and issued soon or late, while the register goes on.

beforeAll(() => void vi.useFakeTimers({ toFake: ['Date'] }))
afterAll(() => void vi.useRealTimers())

interface Task extends site.Task {
  /** The day on which somebody last said until when. */
  saidOn: IsoDay
  /**
   * False for a task that arose at a meeting: it is left out of the workbook, so the list cannot
   * change it.
   */
  isListed: boolean
}

interface Meeting {
  date: IsoDay
  said: Task[]
}

/** Each happens on a day of its own, to one of the open tasks. */
const event = fc.record({
  what: fc.constantFrom(
    'a meeting puts it off',
    'a meeting is drafted',
    'a report is issued',
    'the list gives another day',
    'put off by hand',
    'closed by hand',
    'started again',
  ),
  to: fc.nat(6),
})

test('what was said last holds, and register, paper and agenda say it alike after each report', async () => {
  await fc.assert(fc.asyncProperty(fc.array(event, { maxLength: 24, size: 'max' }), play), site.lives)
})

/** Whoever says until when says another day than the others. */
async function play(events: site.Drawn<typeof event>[]): Promise<void> {
  const newTask = site.tasksOfSite()
  let day = site.FIRST_DAY
  const add = (isListed: boolean): Task => ({ ...newTask(day), saidOn: day, isListed })
  const tasks = Array.from({ length: 4 }, () => add(true))
  const open = () => tasks.filter(({ isDone }) => !isDone)
  const give = (task: Task, deadline: IsoDay, saidOn = day) => Object.assign(task, { deadline, saidOn })
  /** Several may wait for their reports, and these leave in any order. One is drafted at a time. */
  let meetings: Meeting[] = []
  let draft: { of: Meeting; composition: ReportComposition } | undefined

  const refOf = ({ description }: Task) => getState().actions.find((one) => one.description === description)!.ref
  const save = () => {
    const rows = site.rowsOf(tasks.filter(({ isListed }) => isListed))
    site.arrive(site.workbook(`${site.OWN}/Suivi.xlsx`, { Actions: rows }, day))
  }
  /** As a model reads the notes: what it finds among the known actions has its number there. */
  function compose({ date, said }: Meeting): ReportComposition {
    const state = getState()
    // Actions closed since the meeting are included, so that an item closed by the time of
    // drafting still finds its ref.
    const known = [...state.actions.filter(({ status }) => status === 'open'), ...closedSince(state.actions, { date })]
    const actionItems = said.map(({ description, owner, deadline }) => {
      const found = known.find((action) => action.description === description)
      return { description, owner, deadline, ...(found && { actionRef: found.ref }) }
    })
    const found = { attendees: [], decisions: [], blockers: [], defects: [], actionItems }
    const extraction = { ...found, language: 'fr' as const, summary: 'Le chantier avance.' }
    return composeReport({ ...state, extraction, number: nextReportNumber()!, date, sources: [] })
  }
  async function issue({ date, said }: Meeting, composition: ReportComposition): Promise<void> {
    const { frozenActions } = (await issueReport(composition, { recipients: 0, integrityHash: '' }))!
    // The model takes in the report before anything is compared. A meeting of day 3 does not undo
    // a day set by hand on day 5, even if its report leaves on day 8; a task not known yet joins
    // as it was said.
    for (const item of said) {
      const task = tasks.find(({ description }) => description === item.description)
      if (!task) tasks.push(item)
      else if (date > task.saidOn) give(task, item.deadline, date)
    }
    const { opened, carriedOver } = frozenActions!
    expect(site.inWords([...opened, ...carriedOver].filter(({ status }) => status === 'open'))).toEqual(
      site.inWords(open()),
    )
    // The first two sections are searched as text, since a ref may sit anywhere in their nested
    // runs.
    const [late, soon] = answerByRule('Prochaine réunion', 'prepare').sections.map(({ blocks }) =>
      JSON.stringify(blocks),
    )
    for (const task of open()) {
      const isLate = task.deadline < day
      // Due today counts as soon, and so does the seventh day from now; on the eighth the task
      // belongs to neither section.
      expect([late!.includes(refOf(task)), soon!.includes(refOf(task))]).toEqual([
        isLate,
        !isLate && task.deadline <= addDaysIso(day, 7),
      ])
    }
  }

  site.beginSite()
  save()
  for (const { what, to } of events) {
    // A day for each event keeps two words on one deadline from falling on the same day, which the
    // strict comparison in `issue` could not settle.
    day = addDaysIso(day, 1)
    site.goTo(day)
    const task = open()[to]
    if (what === 'started again') site.startAgain()
    if (what === 'a meeting puts it off' && meetings.length < 3) {
      // The meeting must say a new day: four days ahead, or five where the task is already due on
      // the fourth. The copy leaves the model's task alone until the report is issued.
      const again = task && { ...task, deadline: addDaysIso(day, task.deadline === addDaysIso(day, 4) ? 5 : 4) }
      meetings.push({ date: day, said: [add(false), ...(again ? [again] : [])] })
    }
    // With `to` at 4 this is the second waiting meeting, or none if only one waits.
    const meeting = meetings[to % 3]
    const isDrafted = what === 'a meeting is drafted' || (what === 'a report is issued' && !draft)
    // A new draft replaces one that was not issued, whose meeting goes on waiting.
    if (isDrafted && meeting) draft = { of: meeting, composition: compose(meeting) }
    if (what === 'a report is issued' && draft) {
      const { of, composition } = draft
      await issue(of, composition)
      meetings = meetings.filter((one) => one !== of)
      draft = undefined
    }
    if (task && what === 'the list gives another day' && task.isListed) {
      task.written = addDaysIso(day, 60)
      give(task, task.written)
      save()
    }
    // Only the deadline moves: `written` keeps its day, so the next workbooks repeat the older
    // one.
    if (task && what === 'put off by hand') postponeManually(refOf(task), give(task, addDaysIso(day, 30)).deadline)
    if (task && what === 'closed by hand') task.isDone = closeManually(refOf(task)) !== null
    expect(site.openActions()).toEqual(site.inWords(open()))
  }
}
