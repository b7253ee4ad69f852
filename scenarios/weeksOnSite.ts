import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterAll, type ExpectStatic } from 'vitest'
import { addDaysIso, formatDateShort, localDay } from '../core/dates.ts'
import { largeSite } from '../core/demo/largeSite.ts'
import { worksheetText } from '../core/worksheets/worksheetAsText.ts'
import type { ActionEntry, Language } from '../core/siteRecords.ts'
import { anAction, aReport, aStakeholder } from '../core/worksheets/testSite.ts'
import { translator } from '../locales/text.ts'
import { addSite, endApplications, newHome } from './scenarioApplication.ts'
import { type Mailbox, startMailbox } from './startMailbox.ts'
import { Providers, startConnected } from './startConnected.ts'
import { scriptedModel } from './scriptedModel.ts'

// Some weeks on one site, with a model that reads its mails and meetings, in either language.

const providers = await Providers.start()
providers.script = scriptedModel
const mailboxes: Mailbox[] = []
afterAll(async () => {
  await endApplications()
  for (const server of [providers, ...mailboxes]) server.stop()
})

/** So many days after the first of three Mondays. The last is today. */
export const day = (n: number) => addDaysIso(localDay(new Date()), n - 14)

const FIRMS = {
  ETA: ['Étanchéité Armoricaine', 'Sonia Belkacem', 's.belkacem@etanch.example'],
  MEX: ['Menuiserie Le Goff', 'Yann Le Goff', 'yann@legoff.example'],
  GO: ['Kerbrat Gros Œuvre', 'Erwan Kerbrat', 'e.kerbrat@kerbrat.example'],
  ELEC: ['Élec’Ouest', 'Thomas Riou', 't.riou@elec.example'],
} as const

/** Whose an action is, when it is due, and what is to be done. */
type Due = readonly [trade: keyof typeof FIRMS, due: number | undefined, description: string]

/** What the user does on a site of these actions, from A-001 on, which has had one report. */
export async function startWeeks(language: Language, register: readonly Due[], expect: ExpectStatic) {
  const t = translator(language)
  const { app, mailbox, folder } = await startSite(language, register)
  const { page } = app
  const on = (n: number) => formatDateShort(day(n), language)
  const stored = async () => (await app.ask('loadState', 'gqu'))!
  const rail = page.getByRole('navigation', { name: t('shell.rail.nav') })
  const open = (view: 'register' | 'dossier' | 'reports') =>
    rail.getByText(t(`shell.rail.${view}`), { exact: true }).click()
  const press = (name: string) =>
    page.getByRole('button', { name, exact: true }).filter({ visible: true }).last().click()
  const proposal = (text: string) => page.locator('.proposal', { hasText: text })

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
    return {
      ref: sheet.ref,
      text,
      proposed: sheet.proposals.map(({ kind }) => kind),
      chased: letters.map(({ refs }) => refs.join()),
    }
  }

  async function edit(ref: string, change: (line: ReturnType<typeof page.locator>) => Promise<void>): Promise<void> {
    await open('register')
    const line = page.locator(`#action-${ref}`)
    await line.getByRole('button', { name: t('common.edit') }).click()
    await change(line)
  }

  return { app, page, mailbox, folder, t, on, stored, rail, open, press, proposal, goTo, receive, ask, edit }
}

async function startSite(language: Language, register: readonly Due[]) {
  const home = newHome()
  const siteId = 'gqu'
  const site = largeSite({ pieces: 0, length: 0, actions: 0, journal: 0 }, siteId)
  const actions = register.map(([tradeCode, due, description], i): ActionEntry => {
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
