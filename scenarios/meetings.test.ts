import { execFileSync } from 'node:child_process'
import { readdirSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'vitest'
import { delaysOf } from '../core/register/postponedActions.ts'
import { wordingFor } from '../core/wording/wording.ts'
import { day, startWeeks } from './weeksOnSite.ts'

// Three meetings whose drafts wait while the site moves on: register, paper, agenda and letters tell one story each time.

const WORDS = {
  fr: {
    actions: ['Reprendre le relevé de la terrasse', 'Poser les châssis du préau', 'Reprendre le seuil du réfectoire'],
    roof: (on: string) => `Pour A-001, nous reprendrons le relevé le ${on}.`,
    joiner: (on: string) => `Pour A-002, nous poserons les châssis le ${on}.`,
    mason: (on: string) => `Pour A-003, nous reprendrons le seuil le ${on}.`,
    defect: 'Une fissure est relevée cage A.',
  },
  en: {
    actions: ['Rework the terrace upstand', 'Fit the porch frames', 'Redo the canteen threshold'],
    roof: (on: string) => `For A-001, we will rework the upstand on ${on}.`,
    joiner: (on: string) => `For A-002, we will fit the frames on ${on}.`,
    mason: (on: string) => `For A-003, we will redo the threshold on ${on}.`,
    defect: 'A defect was found in the north wall.',
  },
}

/** How often a line says that an action was put off: "×2", "reportée 2 fois", "postponed twice". */
function timesIn(line: string): number[] {
  const [, said = ''] = /(?:×|reportée |postponed )(\d|une fois|once|twice)/.exec(line) ?? []
  return said ? [Number(said) || (said === 'twice' ? 2 : 1)] : []
}

const languages = ['fr', 'en'] as const
test.concurrent.for(languages)(
  'what was settled while a draft waited is told alike everywhere, in %s',
  { timeout: 400_000 },
  async (language, { expect }) => {
    const words = WORDS[language]
    const [roof, joiner, mason] = words.actions as [string, string, string]
    const site = await startWeeks(
      language,
      [
        ['ETA', 2, roof],
        ['MEX', 3, joiner],
        ['GO', 5, mason],
      ],
      expect,
    )
    const { app, page, mailbox, folder, t, on, stored, open, press, proposal, goTo, receive, ask, edit } = site

    const validate = (ref: string) => proposal(ref).getByText(t('dossier.proposal.validate')).click()

    async function meet(...said: string[]): Promise<void> {
      await open('reports')
      await press(t('report.list.new'))
      await page.getByRole('textbox', { name: t('report.source.paste') }).fill(said.join('\n'))
      await press(t('report.gate.generate'))
      await expect.poll(async () => (await stored()).reportDraft?.phase).toBe('sheet')
    }

    async function issue(): Promise<void> {
      const before = mailbox.sent.length
      await page.getByRole('button', { name: new RegExp(`^${t('report.gate.issueFromMailbox')}`) }).click()
      await expect.poll(() => mailbox.sent.length).toBe(before + 1)
      await press(t('common.close'))
    }

    /** What each action's day is, and how often it was put off: in the register, on the last paper, and on new worksheets. */
    async function agree(...expected: [due: number, times: number][]): Promise<void> {
      const { actions } = await stored()
      const told = actions.map((action) => [action.deadline, delaysOf(action).length])
      expect(told).toEqual(expected.map(([due, times]) => [day(due), times]))

      const reports = join(folder, 'Comptes-rendus')
      const pdf = join(reports, readdirSync(reports).toSorted().at(-1)!)
      const paper = execFileSync('pdftotext', ['-layout', pdf, '-'], { encoding: 'utf8' })
      await open('register')
      const register = await page.locator('.action-line').allInnerTexts()
      const sheets = [await ask('prepare'), await ask('reminders')].flatMap(({ text }) => text.split('\n'))
      for (const [i, [due, times]] of expected.entries()) {
        const ref = `A-00${i + 1}`
        expect(paper).toMatch(new RegExp(`${ref} .*${on(due)} +${times ? `×${times}` : '—'}\\n`))
        const counts = [...register, ...sheets].filter((text) => text.includes(ref)).flatMap(timesIn)
        expect(new Set(counts)).toEqual(new Set(times ? [times] : []))
      }
    }

    // The draft waits for a day. Then a mail and the user's own hand have given two of its actions other days.
    await goTo(0)
    await meet(words.defect, words.roof(on(8)), words.joiner(on(9)), words.mason(on(10)))
    await goTo(1)
    await receive('ETA', 1, words.roof(on(12)))
    await ask('delta')
    await validate('A-001')
    await edit('A-002', async (line) => {
      await line.getByLabel(t('register.field.deadline')).fill(on(6))
      await page.keyboard.press('Enter')
    })
    await open('reports')
    const heard = page.locator('.draft-noted')
    for (const [ref, due] of [
      ['A-001', 12],
      ['A-002', 6],
    ] as const) {
      await heard.filter({ hasText: ref }).getByText(on(due).slice(0, 5)).waitFor()
    }
    await heard.filter({ hasText: 'A-003' }).getByText(t('report.sheet.remove')).click()
    await issue()
    await agree([12, 1], [6, 1], [5, 0])

    // Of two worksheets that wait, the newer one is validated first.
    await goTo(3)
    await receive('ETA', 3, words.roof(on(14)))
    const older = await ask('delta')
    await goTo(4)
    await receive('ETA', 4, words.roof(on(16)))
    await ask('delta')
    await validate('A-001')
    await page.getByText(older.ref.replace('-', ''), { exact: true }).click()
    await validate('A-001')
    await page.getByRole('dialog').getByText(on(16)).waitFor()
    await press(t('common.cancel'))

    // One day is confirmed, another one is put off once more; nobody speaks of the defect.
    await goTo(7)
    await meet(words.joiner(on(11)), words.roof(on(16)))
    await issue()
    await agree([16, 2], [11, 2], [5, 0])

    await goTo(10)
    await meet(words.mason(on(14)))
    await issue()
    await agree([16, 2], [11, 2], [14, 1])
    expect((await ask('prepare')).text).toContain(wordingFor(language).sheet.prepare.noDefects(4))
    expect(await app.quit()).toBe(0)
  },
)
