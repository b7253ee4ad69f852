/*
 * Plays random weeks of a site's task list and checks the reminder letters against a small model.
 * The model is `tasks`, whose `owner` is the plain firm name; `save` writes it to a workbook under
 * the spelling then in use, and `check` asks for the reminders and compares them with what the
 * model says is late. Each week changes the model, saves it, may act by hand or restart, and then
 * checks.
 */
import fc from 'fast-check'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { addDaysIso } from '../../core/dates.ts'
import { closeManually, postponeManually } from '../store/register/changeActions.ts'
import { addStakeholder } from '../store/register/changeStakeholders.ts'
import { getState } from '../store/state.ts'
import { ask } from '../store/worksheets/askQuestion.ts'
import * as site from '../testing/siteByChance.ts'

// However a list writes its firms, and whatever the site knows of them: who is late gets one letter, about their own open work.

beforeAll(() => void vi.useFakeTimers({ toFake: ['Date'] }))
afterAll(() => void vi.useRealTimers())

/**
 * Needs an entry for each of `site.FIRMS`, or the bracketed spelling would read undefined.
 */
const WORKERS: Record<string, string> = { Rozec: 'peintre', Baral: 'plombier', Corlay: 'maçon' }
/**
 * The keys are examples for one firm; the function applies the same habit to another, so 'ROZEC'
 * makes BARAL of Baral.
 */
const SPELLINGS: Record<string, (firm: string) => string> = {
  Rozec: (firm) => firm,
  ROZEC: (firm) => firm.toUpperCase(),
  'Rozec (peintre)': (firm) => `${firm} (${WORKERS[firm]})`,
  'Ets Rozec': (firm) => `Ets ${firm}`,
}
const spelling = fc.constantFrom(...Object.keys(SPELLINGS))

/**
 * `known` and `spellings` run in the order of `site.FIRMS` and are read by index.
 */
const life = fc.record({
  /** What the site knows of each firm before its list is read. */
  known: fc.tuple(...site.FIRMS.map(() => fc.constantFrom('nothing', 'its name', 'its address'))),
  spellings: fc.tuple(...site.FIRMS.map(() => spelling)),
  weeks: fc.array(
    fc.record({
      done: fc.nat(6),
      putOff: fc.nat(6),
      /** The firm of the first line is written otherwise from now on. */
      spelling,
      byHand: fc.constantFrom('nothing', 'closed', 'put off'),
      isStartedAgain: fc.boolean(),
    }),
    { maxLength: 8 },
  ),
})

test('each firm that is late gets one letter, about all of its own late work', () => {
  fc.assert(fc.property(life, play), site.lives)
})

function play({ known, spellings, weeks }: site.Drawn<typeof life>): void {
  const newTask = site.tasksOfSite()
  let day = site.FIRST_DAY
  site.beginSite()
  const addresses = site.FIRMS.map((company, at) => {
    const email = known[at] === 'its address' ? `chantier@${company.toLowerCase()}.example` : ''
    if (known[at] !== 'nothing') addStakeholder({ company, contact: '', email, tradeCode: 'TCE' })
    return email
  })
  const called = new Map(site.FIRMS.map((firm, at) => [firm, spellings[at]!]))
  let tasks = Array.from({ length: 6 }, () => newTask(day))
  const open = () => tasks.filter(({ isDone }) => !isDone)

  function save(): void {
    const listed = tasks.map((task) => ({ ...task, owner: SPELLINGS[called.get(task.owner)!]!(task.owner) }))
    site.arrive(site.workbook(`${site.OWN}/Suivi.xlsx`, { Actions: site.rowsOf(listed) }, day))
    site.agreeToClose((description) => !open().some((task) => task.description === description))
  }
  function check(): void {
    // Strictly before: work due today is not late yet. ISO days compare as text in calendar order.
    const late = open().filter(({ deadline }) => deadline < day)
    const expected = site.FIRMS.flatMap((firm, at) => {
      const theirs = late.filter(({ owner }) => owner === firm).map(({ description }) => description)
      return theirs.length > 0 ? [[firm, addresses[at], ...theirs.toSorted()]] : []
    })
    const actions = new Map(getState().actions.map((action) => [action.ref, action]))
    // A letter may name work that is not late; that is left out, and so is a letter with nothing
    // late. Two letters to one firm would give two rows and fail.
    const letters = ask('Relances', 'question', 'reminders')!.proposals.flatMap((letter) => {
      if (letter.kind !== 'reminder') return []
      const theirs = letter.refs.flatMap((ref) =>
        actions.get(ref)!.deadline! < day ? actions.get(ref)!.description : [],
      )
      // The letter may use any of the spellings, yet each contains the firm's name once case is
      // ignored.
      const firm = site.FIRMS.find((name) => letter.company.toLowerCase().includes(name.toLowerCase()))
      return theirs.length > 0 ? [[firm, letter.to, ...theirs.toSorted()]] : []
    })
    expect(letters.toSorted()).toEqual(expected.toSorted())
  }

  save()
  for (const { done, putOff, spelling: other, byHand, isStartedAgain } of weeks) {
    day = addDaysIso(day, 7)
    site.goTo(day)
    tasks = open().map((task) => ({ ...task }))
    if (tasks[done]) tasks[done].isDone = true
    if (tasks[putOff]) tasks[putOff].deadline = tasks[putOff].written = addDaysIso(day, 15)
    tasks.push(newTask(day))
    called.set(tasks[0]!.owner, other)
    save()
    // The task added this week is still open, so there is a first one.
    const [first] = open()
    const { ref } = getState().actions.find(({ description }) => description === first!.description)!
    if (byHand === 'closed') first!.isDone = closeManually(ref) !== null
    // `written` keeps its old day, so the next lists go on stating it while the model holds to the
    // one set by hand.
    if (byHand === 'put off') postponeManually(ref, (first!.deadline = addDaysIso(day, 20)))
    if (isStartedAgain) site.startAgain()
    check()
  }
}
