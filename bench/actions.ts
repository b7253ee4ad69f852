/*
 * Starts the application twice, on a large site and on a busier copy of it, and measures in both
 * windows how long they stall after an action is closed, corrected or opened. The copy is derived
 * without changing the plain site, so one object serves both starts. For each change the rounds
 * alternate between the two windows, then the medians are reported as a ratio. The form is filled
 * in before the clock starts, so that only the last click and its consequences count.
 */
import { setTimeout as sleep } from 'node:timers/promises'
import type { Page } from 'playwright-core'
import { addDaysIso, localDay } from '../core/dates.ts'
import { largeSite } from '../core/demo/largeSite.ts'
import type { ActionEntry, Commitment, Piece, Stakeholder } from '../core/siteRecords.ts'
import type { SiteState } from '../core/siteState.ts'
import { addSite, endApplications, newHome, startApplication } from '../scenarios/scenarioApplication.ts'
import { report } from './tools/measure.ts'

const ROUNDS = 9
const FIRMS = 36
const PROMISES = 900

/** What is done to an action, and the button that does it once the form is filled in. */
const CHANGES = {
  closed: '.action-editor-foot .button:nth-child(2)',
  corrected: '.action-editor-foot .button',
  opened: '.new-action .button',
}
type Change = keyof typeof CHANGES

/** How long the window freezes when an action changes, where many firms lack an address and much was promised. */
export async function run(): Promise<void> {
  const plain = largeSite({ pieces: 2000, length: 20_000, actions: 600, journal: 0 })
  try {
    const pages = [await openRegister(withFirmsAndPromises(plain)), await openRegister(plain)]
    for (const change of Object.keys(CHANGES) as Change[]) {
      const freezes = pages.map((): number[] => [])
      // In turns, so that whatever else the machine does meets both.
      for (let round = 0; round < ROUNDS; round++) {
        for (const [at, page] of pages.entries()) freezes[at]!.push(await freezeOf(page, change, round))
      }
      // With nine rounds the median is at index 4 of the sorted times. The busy window was opened
      // first, so its figures come first here too.
      const [busy, quiet] = freezes.map((all) => all.toSorted((a, b) => a - b)[Math.floor(ROUNDS / 2)]!)
      const what = `an action ${change}, with ${FIRMS} firms without an address and ${PROMISES} promises`
      report(what, busy!, 'without them', quiet!, 1.5)
    }
  } finally {
    await endApplications()
  }
}

async function openRegister(site: SiteState): Promise<Page> {
  const home = newHome()
  addSite(home, site)
  const { page } = await startApplication({ home })
  await page.locator('.rail-views button:nth-child(2)').click()
  await page.locator('.stakeholder').first().waitFor()
  // After a start the window gets ready for questions.
  await sleep(5000)
  return page
}

/** The longest time for which the window answers nothing, from the click on. */
async function freezeOf(page: Page, change: Change, round: number): Promise<number> {
  if (change === 'opened') {
    const fields = page.locator('.new-action .field-control')
    const typed = [`Reprendre le joint de la baie ${round}`, firmName(round), '', '01/09/2030']
    // The empty third text is skipped but keeps its place in the list, so the date still lands in
    // the fourth field.
    for (const [at, text] of typed.entries()) if (text) await fields.nth(at).fill(text)
  } else {
    await page.locator('.action-edit').first().click()
    if (change === 'corrected')
      await page.locator('.action-editor .field-control').first().fill(`Poser la main courante ${round}`)
  }
  // This function runs inside the page and can't see the constants of this module, so the selector
  // is handed over as an argument.
  return page.evaluate(async (button) => {
    const pause = (ms?: number) => new Promise((resolve) => setTimeout(resolve, ms))
    // Work of what was typed must not count here.
    await pause(500)
    const start = performance.now()
    let [longest, last] = [0, start]
    document.querySelector<HTMLElement>(button)!.click()
    // The last reading starts out from before the click, so the first gap includes what the click
    // does at once. A stall that begins before 600 ms is counted in full, because the clock is
    // read only once the timer has had its turn.
    while (last < start + 600) {
      await pause()
      longest = Math.max(longest, performance.now() - last)
      last = performance.now()
    }
    return longest
  }, CHANGES[change])
}

const TRADES = ['Menuiserie', 'Plomberie', 'Peinture', 'Serrurerie', 'Maçonnerie', 'Carrelage']

/**
 * Rank 13 gives "Plomberie Pendano": 13 % 6 = 1 picks the trade and the ending, floor(13 / 6) = 2
 * the beginning. Ranks 0 to 35 give 36 different names, and higher ones start again.
 */
function firmName(rank: number): string {
  const at = rank % FIRMS
  return `${TRADES[at % 6]} ${familyName(at)}`
}

function familyName(at: number): string {
  return (
    ['Ker', 'Mor', 'Pen', 'Lan', 'Tre', 'Gue'][Math.floor(at / 6)]! +
    ['vel', 'dano', 'goat', 'ric', 'bihan', 'lou'][at % 6]!
  )
}

/** The same site with its actions in other hands, whose addresses only their mails tell, and with all that these promise. */
function withFirmsAndPromises(site: SiteState): SiteState {
  const firms = Array.from({ length: FIRMS }, (_, at): Stakeholder => {
    const company = firmName(at)
    const id = `i-${site.site.id}-${at}`
    return { id, siteId: site.site.id, tradeCode: 'TCE', company, contact: company, email: '', summoned: true }
  })
  const actions = site.actions.map((action, at): ActionEntry => {
    const { id, company } = firms[at % FIRMS]!
    return { ...action, stakeholderId: id, owner: company }
  })
  const open = actions.filter(({ status }) => status === 'open')
  let [mails, promises] = [0, 0]
  const pieces = site.pieces.map((piece): Piece => {
    const at = mails % FIRMS
    const name = `${['Anne', 'Yann', 'Maud'][mails % 3]} ${familyName(at)}`
    const author = `${name} <${name.replace(' ', '.').toLowerCase()}@${familyName(at).toLowerCase()}.example>`
    // The count grows only for mails, and only after the name was taken from it. The mail counted
    // as 7 comes from Yann Mordano, whose family name is also that of firm 7, "Plomberie Mordano".
    const isMail = piece.kind === 'email' && ++mails > 0
    const commitments = promises < PROMISES && piece.kind !== 'report' ? [aPromise(promises++, open)] : []
    return { ...piece, ...(isMail && { author }), commitments }
  })
  return { ...site, stakeholders: [...site.stakeholders, ...firms], actions, pieces }
}

/**
 * Needs at least one open action. Promise 10 falls due in 17 days, stays unprocessed because 10 is
 * even, and closes its action because 10 % 9 = 1; multiples of 3 propose a new action instead.
 */
function aPromise(at: number, open: readonly ActionEntry[]): Commitment {
  const { ref, description, owner } = open[at % open.length]!
  const deadline = addDaysIso(localDay(new Date()), 7 + (at % 30))
  const promise = { description, owner, deadline, ...(at % 2 && { processed: true }) }
  if (at % 3 === 0) return { ...promise, description: `Fournir la notice ${at}`, disposition: 'new-action' }
  return { ...promise, actionRef: ref, disposition: at % 9 === 1 ? 'close-action' : 'postpone-deadline' }
}
