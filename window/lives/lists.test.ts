/*
 * Plays random histories of one task list and checks that the open actions of the register equal
 * the open tasks of a model. `play` holds that model in `tasks`, and the list as written at each
 * meeting in `states`. A step is either a meeting, which changes the tasks and saves a new state,
 * or an event, which may add files, alter a saved state or act by hand. Files are laid down unread
 * until the folder is opened; from then on they arrive as they are written, and the register is
 * checked after each step.
 */
import fc from 'fast-check'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { addDaysIso } from '../../core/dates.ts'
import type { IsoDay } from '../../core/siteRecords.ts'
import { closeManually, postponeManually } from '../store/register/changeActions.ts'
import { getState } from '../store/state.ts'
import * as site from '../testing/siteByChance.ts'

// Whatever a coordinator does to their list over weeks or a year, and whatever others make of it: the register asks for each of
// its open lines once.

beforeAll(() => void vi.useFakeTimers({ toFake: ['Date'] }))
afterAll(() => void vi.useRealTimers())

/** How the sheet or the file of a meeting is called, by its day and its number. */
const CALLED: Record<string, (day: IsoDay, number: number) => string> = {
  'CR du 07-12': (day) => `CR du ${dayAndMonth(day)}`,
  '07-12': (day) => dayAndMonth(day),
  '2026-12-07': (day) => day,
  'Réunion 14': (_, number) => `Réunion ${number}`,
}
/**
 * '2026-12-07' gives '07-12'. With at most 16 steps of 21 days a life spans 336 days, under a
 * year, so meetings named this way do not clash.
 */
const dayAndMonth = (day: IsoDay) => `${day.slice(8)}-${day.slice(5, 7)}`

/** The days since the last meeting, which line is done by then, which one is put off, and how many are new. */
const meeting = fc.record({
  days: fc.constantFrom(7, 14, 21),
  // The first line goes on all the year.
  done: fc.integer({ min: 1, max: 6 }),
  putOff: fc.nat(6),
  added: fc.integer({ min: 1, max: 3 }),
})
const event = fc.constantFrom(
  'a copy of the sheet is put aside',
  'a remark is written on the last sheet but one',
  'a firm sends the list back',
  'older states are moved in',
  'the application is started again',
  'the first line is put off by hand',
  'the first line is closed by hand',
)
const life = fc.record({
  kept: fc.constantFrom('on one sheet', 'on a sheet for each meeting', 'in a file for each meeting'),
  called: fc.constantFrom(...Object.keys(CALLED)),
  rooms: fc.constantFrom([''], ['Hall', 'Parking']),
  isDoneBelow: fc.boolean(),
  isNewestFirst: fc.boolean(),
  /** Until then the folder grows, and nobody reads it. */
  openedAfter: fc.nat(9),
  steps: fc.array(fc.oneof({ weight: 5, arbitrary: meeting }, { weight: 3, arbitrary: event }), {
    maxLength: 16,
    size: 'max',
  }),
})

test('each open line of a list stands in the register once, for its firm and its day', () => {
  fc.assert(fc.property(life, play), site.lives)
})

function play({ kept, called, rooms, isDoneBelow, isNewestFirst, openedAfter, steps }: site.Drawn<typeof life>): void {
  const newTask = site.tasksOfSite({ mayBeBare: true, rooms })
  let day = site.FIRST_DAY
  let tasks = Array.from({ length: 4 }, () => newTask(day))
  // Oldest first. The rows are shared with `aside` and changed in place by a remark, so later
  // saves carry the change.
  const states: { day: IsoDay; name: string; rows: string[][] }[] = []
  const aside: [string, string[][]][] = []
  let isOpened = false
  const come: typeof site.lay = (...files) => (isOpened ? site.arrive(...files) : site.lay(...files))

  function hold(): void {
    states.push({ day, name: CALLED[called]!(day, states.length + 1), rows: site.rowsOf(tasks, isDoneBelow) })
    save()
  }
  function save(): void {
    const { name, rows } = states.at(-1)!
    // A file for each meeting leaves the earlier ones as they are; the two other ways rewrite the
    // same workbook whole.
    if (kept === 'in a file for each meeting')
      return come(site.workbook(`${site.OWN}/${name}.xlsx`, { Feuil1: rows }, day))
    const ofMeetings = states.map((state): [string, string[][]] => [state.name, state.rows])
    const sheets = kept === 'on one sheet' ? [['Actions', rows] as const, ...aside] : ofMeetings
    come(site.workbook(`${site.OWN}/Suivi.xlsx`, Object.fromEntries(isNewestFirst ? sheets.toReversed() : sheets), day))
  }
  function meet({ days, done, putOff, added }: site.Drawn<typeof meeting>): void {
    day = addDaysIso(day, days)
    site.goTo(day)
    // Lines done at the last meeting were written once as done and now leave the list.
    tasks = tasks.filter(({ isDone }) => !isDone).map((task) => ({ ...task }))
    if (tasks[done]) tasks[done].isDone = true
    if (tasks[putOff]) tasks[putOff].deadline = tasks[putOff].written = addDaysIso(day, 15)
    for (let n = 0; n < added; n++) tasks.push(newTask(day))
    hold()
  }
  function happen(what: site.Drawn<typeof event>): void {
    const [first] = tasks.filter(({ isDone }) => !isDone)
    // A function, because the lookup would throw where the register does not hold the line, as
    // before the folder is read.
    const refOfFirst = () => getState().actions.find(({ description }) => description === first!.description)!.ref
    const newest = states.at(-1)!.rows
    const [line, another] = newest.slice(1).filter((row) => row[1])
    switch (what) {
      case 'a copy of the sheet is put aside':
        // Nothing is saved here: the copy shows up with the next save, and only where the list is
        // kept on one sheet.
        aside.push([`Actions ${dayAndMonth(day)}`, newest])
        return
      case 'a remark is written on the last sheet but one':
        if (kept !== 'on a sheet for each meeting' || states.length < 2) return
        // An old sheet changes while the tasks stay the same, so the register must not gain a line
        // from it.
        states
          .at(-2)!
          .rows.slice(1)
          .find((row) => row[1])![0] += ' (vu)'
        return save()
      case 'a firm sends the list back': {
        // `with` copies the row, so the saved state stays intact. The model stays too: the firm's
        // other day and its 'Fait' are expected to leave the register alone.
        const answer = newest.map((row) =>
          row === line ? row.with(2, addDaysIso(day, 60)) : row === another && row[3] ? row.with(3, 'Fait') : row,
        )
        return come(site.workbook('Reçus/RE Suivi.xlsx', { Feuil1: answer }, day))
      }
      case 'older states are moved in':
        // Each older state goes in under its own day; with a single state there is none to move.
        return come(
          ...states
            .slice(0, -1)
            .map((state) => site.workbook(`Archives/Suivi ${state.day}.xlsx`, { Feuil1: state.rows }, state.day)),
        )
      case 'the application is started again':
        return isOpened ? site.startAgain() : undefined
      case 'the first line is put off by hand':
        if (!isOpened || !first) return
        // `written` is left alone, so the next lists repeat the old day, and the day set by hand
        // must hold against them.
        first.deadline = addDaysIso(day, 30)
        postponeManually(refOfFirst(), first.deadline)
        return
      case 'the first line is closed by hand':
        if (!isOpened || !first) return
        first.isDone = true
        closeManually(refOfFirst())
    }
  }
  function open(): void {
    isOpened = true
    site.readFolder()
    site.keepOwnLists()
    check()
  }
  function check(): void {
    const open = tasks.filter(({ isDone }) => !isDone)
    site.agreeToClose((description) => !open.some((task) => task.description === description))
    expect(site.openActions()).toEqual(site.inWords(open))
  }

  site.beginSite()
  hold()
  for (const [at, step] of steps.entries()) {
    // Opening comes before the step of that number: with 3, three steps go by unread. If there are
    // no more than that, the folder is opened after the last one, so each life is checked at least
    // once.
    if (at === openedAfter) open()
    if (typeof step === 'string') happen(step)
    else meet(step)
    if (isOpened) check()
  }
  if (!isOpened) open()
}
