import { test } from 'vitest'
import { startWeeks } from './weeksOnSite.ts'

// Three weeks on a site: what is settled in the first stays settled in the letters, agendas and sheets of the next two.

/** Whose the actions are, from A-001 on, and when they are due. */
const ACTIONS = [
  ['ETA', -3],
  ['MEX', -2],
  ['GO', -4],
  ['ELEC', -1],
  ['ELEC', undefined],
  ['MEX', 4],
  ['ELEC', 2],
] as const

const WORDS = {
  fr: {
    actions: [
      'Reprendre le relevé de la terrasse',
      'Poser les châssis du préau',
      'Reprendre le seuil du réfectoire',
      'Transmettre le plan des tableaux',
      'Choisir les luminaires du hall',
      'Fermer les cloisons du niveau 1',
      'Remettre le PV des essais',
    ],
    roof: (on: string) => `Pour A-001, nous reprendrons le relevé le ${on}.`,
    joiner: (on: string) => `Pour A-002, nous poserons les châssis le ${on}.`,
    mason: 'Je conteste le point A-003 : le seuil du réfectoire a été repris par mon chef d’équipe.',
    power: 'A-004 est terminée : le plan des tableaux est livré.',
    notes: (first: string, same: string, next: string) => `Thomas Riou : Pour A-005, nous choisirons le ${first}.
Yann Le Goff : Pour A-006, nous fermerons les cloisons le ${same}.
Thomas Riou : Le PV des essais est remis, A-007 sera soldée.
Claire Vidal : Prochaine réunion le ${next}.`,
    postponed: /report[ée]e/,
    finding: 'Constat',
  },
  en: {
    actions: [
      'Rework the terrace upstand',
      'Fit the porch frames',
      'Redo the canteen threshold',
      'Send the switchboard drawing',
      'Choose the lobby lights',
      'Close the partitions on level 1',
      'Hand over the test certificate',
    ],
    roof: (on: string) => `For A-001, we will rework the upstand on ${on}.`,
    joiner: (on: string) => `For A-002, we will fit the frames on ${on}.`,
    mason: 'I dispute item A-003: my foreman has redone the canteen threshold.',
    power: 'A-004 is completed: the switchboard drawing was delivered.',
    notes: (first: string, same: string, next: string) => `Thomas Riou: For A-005, we will choose on ${first}.
Yann Le Goff: For A-006, we will close the partitions on ${same}.
Thomas Riou: The test certificate is handed over, A-007 will be closed.
Claire Vidal: Next meeting on ${next}.`,
    postponed: /postponed/,
    finding: 'On record',
  },
}

const languages = ['fr', 'en'] as const
test.concurrent.for(languages)(
  'what is settled stays settled, in %s',
  { timeout: 400_000 },
  async (language, { expect }) => {
    const words = WORDS[language]
    const register = ACTIONS.map(([trade, due], i) => [trade, due, words.actions[i]!] as const)
    const { app, page, mailbox, t, on, rail, open, press, proposal, goTo, receive, ask, edit } = await startWeeks(
      language,
      register,
      expect,
    )
    const inbox = rail.getByRole('button', { name: t('shell.rail.inbox') })
    const send = () => proposal('A-003').getByText(t('dossier.proposal.sendFromMailbox')).click()

    await goTo(0)
    await receive('ETA', 0, words.roof(on(9)))
    await goTo(1)
    await receive('ETA', 1, words.roof(on(12)))
    await receive('MEX', 1, words.joiner(on(10)))
    await receive('GO', 1, words.mason)
    await receive('ELEC', 1, words.power)

    expect((await ask('delta')).proposed).toEqual(['postpone', 'postpone', 'close'])
    await inbox.getByText('3').waitFor()
    await proposal('A-001').getByText(t('dossier.proposal.validate')).click()
    await proposal('A-004').getByText(t('dossier.proposal.ignore')).click()
    await edit('A-002', async (line) => {
      await line.getByLabel(t('register.field.deadline')).fill(on(10))
      await page.keyboard.press('Enter')
    })
    await inbox.getByText(/\d/).waitFor({ state: 'detached' })

    expect((await ask('reminders')).chased).toEqual(['A-003', 'A-004'])
    await send()
    await expect.poll(() => mailbox.sent.length).toBe(1)
    await ask('reminders')
    await send()
    await page.getByText(t('dossier.proposal.again')).waitFor()
    await press(t('common.cancel'))

    await goTo(2)
    await open('reports')
    await press(t('report.list.new'))
    await page.getByRole('textbox', { name: t('report.source.paste') }).fill(words.notes(on(12), on(4), on(9)))
    await press(t('report.gate.generate'))
    await page.getByText(t('report.document.postponedActions')).first().waitFor()
    await edit('A-007', (line) => line.getByRole('button', { name: t('register.closeAction'), exact: true }).click())
    await open('reports')
    await page.getByRole('button', { name: new RegExp(`^${t('report.gate.issueFromMailbox')}`) }).click()
    await expect.poll(() => mailbox.sent.length).toBe(2)

    for (const [monday, chased] of [
      [7, ['A-003', 'A-004', 'A-006']],
      [14, ['A-003', 'A-004,A-005', 'A-006,A-002', 'A-001']],
    ] as const) {
      await goTo(monday)
      const [changes, agenda, reminders] = [await ask('delta'), await ask('prepare'), await ask('reminders')]
      expect([changes.proposed, agenda.proposed, reminders.chased]).toEqual([[], ['archive'], chased])
      const lines = [changes, agenda, reminders].flatMap(({ text }) => text.split('\n'))
      const postponed = lines.filter((line) => words.postponed.test(line)).map((line) => /A-\d+/.exec(line)?.[0])
      expect(new Set(postponed)).toEqual(new Set(['A-001', 'A-002']))
      expect(lines.join()).not.toMatch(new RegExp(`A-007|${words.finding}`))
    }
    expect(await app.quit()).toBe(0)
  },
)
