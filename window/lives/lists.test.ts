import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import type { IsoDay } from '../../core/siteRecords.ts'
import * as site from '../testing/siteByChance.ts'
import { fc, inDays } from '../testing/siteByChance.ts'

interface Line {
  description: string
  owner: string
  deadline: IsoDay
  isDone: boolean
}

/** How people call the sheet or the file of a meeting, from its day and its number. */
const CALLED: Record<string, (day: IsoDay, number: number) => string> = {
  'CR du 07-12': (day) => `CR du ${day.slice(8)}-${day.slice(5, 7)}`,
  '07.12': (day) => `${day.slice(8)}.${day.slice(5, 7)}`,
  '2026-12-07': (day) => day,
  'Réunion 14': (_, number) => `Réunion ${number}`,
}

const life = fc.record({
  kept: fc.constantFrom('on one sheet', 'on a sheet for each meeting', 'in a file for each meeting'),
  called: fc.constantFrom(...Object.keys(CALLED)),
  isNewestFirst: fc.boolean(),
  /** Until then the folder grows, and nobody reads it. */
  openedAfter: fc.nat(12),
  steps: fc.array(
    fc.oneof(
      {
        weight: 5,
        arbitrary: fc.record({
          days: fc.constantFrom(7, 14, 21),
          done: fc.nat(6),
          putOff: fc.nat(6),
          added: fc.integer({ min: 1, max: 3 }),
        }),
      },
      fc.constantFrom('put aside', 'returned by a firm', 'archive moved in', 'started again'),
    ),
    { minLength: 1, maxLength: 16 },
  ),
})

beforeAll(() => void vi.useFakeTimers({ toFake: ['Date'] }))
afterAll(() => void vi.useRealTimers())

test('whatever happens to a list, each of its open lines is asked for once, for its firm and its day', () => {
  fc.assert(
    fc.property(life, ({ kept, called, isNewestFirst, openedAfter, steps }) => {
      site.beginSite()
      let day = site.FIRST_DAY
      let words = 0
      const newLine = (): Line => {
        const [description, owner] = [site.work(words), site.FIRMS[words++ % 3]!]
        return { description, owner, deadline: inDays(day, 10 + (words % 4)), isDone: false }
      }
      let lines = Array.from({ length: 4 }, newLine)
      const states: { day: IsoDay; rows: string[][] }[] = []
      const aside: Record<string, string[][]> = {}

      const rowsOf = (some: Line[]) => [
        ['Action', 'Entreprise', 'Échéance', 'Statut'],
        ...some.map(({ description, owner, deadline, isDone }) => [
          description,
          owner,
          deadline,
          isDone ? 'Fait' : 'En cours',
        ]),
      ]
      const nameOf = ({ day: of }: { day: IsoDay }, at: number) => CALLED[called]!(of, at + 1)
      const own = () => {
        if (kept === 'in a file for each meeting') {
          return site.workbook(
            `${site.OWN}/${nameOf(states.at(-1)!, states.length - 1)}.xlsx`,
            { Feuil1: states.at(-1)!.rows },
            day,
          )
        }
        const sheets =
          kept === 'on one sheet'
            ? [['Actions', states.at(-1)!.rows] as const, ...Object.entries(aside)]
            : states.map((state, at) => [nameOf(state, at), state.rows] as const)
        return site.workbook(
          `${site.OWN}/Suivi.xlsx`,
          Object.fromEntries(isNewestFirst ? sheets.toReversed() : sheets),
          day,
        )
      }
      const save = () => states.push({ day, rows: rowsOf(lines) })
      let isOpened = false
      const comes = (...files: Parameters<typeof site.arrive>) =>
        isOpened ? site.arrive(...files) : site.lay(...files)
      const open = () => {
        isOpened = true
        site.readFolder()
      }
      const check = () => {
        site.keepOwnLists()
        site.agreeToClose()
        expect(site.openActions()).toEqual(
          lines
            .filter(({ isDone }) => !isDone)
            .map(site.asLine)
            .toSorted(),
        )
      }

      save()
      comes(own())
      for (const [at, step] of steps.entries()) {
        if (at === openedAfter) open()
        if (step === 'put aside') {
          if (kept === 'on one sheet') aside[`Actions ${day.slice(8)}-${day.slice(5, 7)}`] = states.at(-1)!.rows
        } else if (step === 'returned by a firm') {
          const rows = states.at(-1)!.rows.map((row, nth) => (nth === 1 ? row.with(2, inDays(day, 60)) : row))
          comes(site.workbook('Reçus/RE Suivi.xlsx', { Feuil1: rows }, day))
        } else if (step === 'archive moved in') {
          comes(
            ...states
              .slice(0, -1)
              .map((state) => site.workbook(`Archives/Suivi ${state.day}.xlsx`, { Feuil1: state.rows }, state.day)),
          )
        } else if (step === 'started again') {
          if (isOpened) site.startAgain()
        } else {
          day = inDays(day, step.days)
          site.goTo(day)
          lines = lines
            .filter(({ isDone }) => !isDone)
            .map((line, nth) => ({
              ...line,
              isDone: nth === step.done,
              deadline: nth === step.putOff ? inDays(day, 15) : line.deadline,
            }))
          for (let n = 0; n < step.added; n++) lines.push(newLine())
          save()
          comes(own())
        }
        if (isOpened) check()
      }
      if (!isOpened) open()
      check()
    }),
    site.lives,
  )
})
