import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterAll, test } from 'vitest'
import { addDaysIso, formatDateShort, localDay } from '../core/dates.ts'
import { largeSite } from '../core/demo/large.ts'
import { worksheetText } from '../core/pieces.ts'
import type { ActionEntry, Language } from '../core/records.ts'
import { anAction, aReport, aStakeholder } from '../core/worksheets/aSite.ts'
import { translator } from '../locales/text.ts'
import { addSite, endApplications, newHome } from './application.ts'
import { type Mailbox, startMailbox } from './mailbox.ts'
import { Providers, startConnected } from './providers.ts'
import { scriptedModel } from './scriptedModel.ts'

// Three weeks on a site: what is settled in the first stays settled in the letters, agendas and sheets of the next two.

const providers = await Providers.start()
providers.script = scriptedModel
const mailboxes: Mailbox[] = []
afterAll(async () => {
  await endApplications()
  for (const server of [providers, ...mailboxes]) server.stop()
})

/** So many days after the first of the three Mondays. The last is today. */
const day = (n: number) => addDaysIso(localDay(new Date()), n - 14)

const FIRMS = {
  ETA: ['Étanchéité Armoricaine', 'Sonia Belkacem', 's.belkacem@etanch.example'],
  MEX: ['Menuiserie Le Goff', 'Yann Le Goff', 'yann@legoff.example'],
  GO: ['Kerbrat Gros Œuvre', 'Erwan Kerbrat', 'e.kerbrat@kerbrat.example'],
  ELEC: ['Élec’Ouest', 'Thomas Riou', 't.riou@elec.example'],
} as const

/** The register on the first day: from A-001 on, whose it is and when it is due. */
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

async function startSite(language: Language) {
  const home = newHome()
  const siteId = 'gqu'
  const site = largeSite({ pieces: 0, length: 0, actions: 0, journal: 0 }, siteId)
  const actions = ACTIONS.map(([tradeCode, due], i): ActionEntry => {
    const description = WORDS[language].actions[i]!
    const stakeholderId = `i-${tradeCode.toLowerCase()}`
    const owner = FIRMS[tradeCode][0]
    const deadline = due !== undefined && { deadline: day(due) }
    return anAction(`A-00${i + 1}`, { siteId, description, tradeCode, owner, stakeholderId, ...deadline })
  })
  addSite(home, {
    ...site,
    site: { ...site.site, coordinatorReferentId: 'opc' },
    actions,
    reports: [aReport(1, { siteId, date: day(-5) })],
    stakeholders: Object.entries(FIRMS).map(([trade, [company, contact, email]]) =>
      aStakeholder(trade, { siteId, company, contact, email }),
    ),
    lastRound: localDay(new Date()),
  })
  const { mailbox, env } = await startMailbox()
  mailboxes.push(mailbox)
  const app = await startConnected(providers, 'ollama', { home, env })
  await app.ask('saveSettings', { language, documentLanguage: language, coordinatorName: 'Claire Vidal' })
  return { app, mailbox, folder: join(home, site.site.name) }
}

const languages = ['fr', 'en'] as const
test.concurrent.for(languages)(
  'what is settled stays settled, in %s',
  { timeout: 400_000 },
  async (language, { expect }) => {
    const t = translator(language)
    const words = WORDS[language]
    const { app, mailbox, folder } = await startSite(language)
    const { page } = app
    const on = (n: number) => formatDateShort(day(n), language)
    const stored = async () => (await app.ask('loadState', 'gqu'))!
    const rail = page.getByRole('navigation', { name: t('shell.rail.nav') })
    const inbox = rail.getByRole('button', { name: t('shell.rail.inbox') })
    const open = (view: 'register' | 'dossier' | 'reports') =>
      rail.getByText(t(`shell.rail.${view}`), { exact: true }).click()
    const press = (name: string) =>
      page.getByRole('button', { name, exact: true }).filter({ visible: true }).last().click()
    const proposal = (text: string) => page.locator('.proposal', { hasText: text })
    const send = () => proposal('A-003').getByText(t('dossier.proposal.sendFromMailbox')).click()

    async function goTo(n: number): Promise<void> {
      await page.clock.setFixedTime(`${day(n)}T09:00`)
      await page.reload()
      await rail.waitFor()
    }

    async function receive(from: keyof typeof FIRMS, n: number, text: string): Promise<void> {
      const [, contact, email] = FIRMS[from]
      const title = `${contact} ${n}`
      const date = new Date(`${day(n)}T08:00:00Z`).toUTCString()
      const head = `From: ${contact} <${email}>\nSubject: ${title}\nDate: ${date}\nContent-Type: text/plain; charset=utf-8`
      writeFileSync(join(folder, `${title}.eml`), `${head}\n\n${text}\n`)
      const isRead = async () => (await stored()).pieces.some((piece) => piece.title === title && piece.commitments)
      await expect.poll(isRead).toBe(true)
    }

    /** Answers what the model has made of the worksheet: its text, what it proposes, and its letters. */
    async function ask(workflow: 'delta' | 'prepare' | 'reminders') {
      const before = new Set((await stored()).worksheets.map(({ id }) => id))
      await open('dossier')
      await press(t(`dossier.ask.workflowLabel.${workflow}`))
      const reviewed = async () =>
        (await stored()).worksheets.find(({ id, origin, model }) => !before.has(id) && !origin && model !== 'demo')
      await expect.poll(reviewed).toBeTruthy()
      const sheet = (await reviewed())!
      const letters = sheet.proposals.filter((each) => each.kind === 'reminder')
      const text = [worksheetText(sheet), ...letters.map(({ body }) => body)].join('\n')
      return { text, proposed: sheet.proposals.map(({ kind }) => kind), chased: letters.map(({ refs }) => refs.join()) }
    }

    async function edit(ref: string, change: (line: ReturnType<typeof page.locator>) => Promise<void>): Promise<void> {
      await open('register')
      const line = page.locator(`#action-${ref}`)
      await line.getByRole('button', { name: t('common.edit') }).click()
      await change(line)
    }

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
      [7, ['A-003', 'A-004', 'A-006,A-002']],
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
