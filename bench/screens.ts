/*
 * Walks a running application through a fixed round of clicks on a generated large site and prints
 * how long each click takes to show its result. The rows run in order on one page, and a row may
 * need what an earlier one opened, so moving one can break those after it. Times are taken inside
 * the page, gathered per row over the rounds, and judged by their median; a missed aim is printed
 * and does not stop the run.
 */
import type { Page } from 'playwright-core'
import { largeSite } from '../core/demo/largeSite.ts'
import { addSite, endApplications, newHome, startApplication } from '../scenarios/scenarioApplication.ts'

/**
 * Odd, so that the sorted times have one true middle: with 5 rounds, index 2.
 */
const ROUNDS = 5
const SCREEN_MS = 200
const CLICK_MS = 100

/** What is clicked, what then has to be there, and within how many milliseconds. */
const clicks: [name: string, click: string, shown: string, aim: number][] = [
  ['the register', rail(2), '.action', SCREEN_MS],
  ['  the editor of one', '.action-edit', '.action-editor', CLICK_MS],
  ['  one closed', '.action-editor-foot .button:nth-child(2)', '.actions:not(:has(.action-editor))', CLICK_MS],
  ['  the closed ones', '.action-filters .choice:nth-child(3)', '.action.closed', CLICK_MS],
  ['  the open ones', '.action-filters .choice', '.action:not(.closed)', CLICK_MS],
  ['the journal', rail(5), '.journal-entry', SCREEN_MS],
  ['the reports', rail(3), '.report-line', SCREEN_MS],
  ['  another report', 'li:nth-child(9) .report-line', 'li:nth-child(9) .report-line.chosen', CLICK_MS],
  ['the mails', rail(4), '[aria-current=page]:nth-child(4)', SCREEN_MS],
  ['the settings', '.rail-end .rail-item:last-child', '#settings-model', SCREEN_MS],
  ['  connecting a model', '#settings-model .button', '.connect-way', SCREEN_MS],
  ['  a guide', '.connect-way:not(.band) .button', '.guide-step-body', CLICK_MS],
  ['the dossier', rail(1), '[aria-current=page]:nth-child(1)', SCREEN_MS],
  ['  a question', '.ask-chips .choice:nth-child(2)', '.reading', CLICK_MS],
  ['  its home', '.feed-site button', '.home', CLICK_MS],
  ['  a worksheet', '.feed-worksheets .row', 'article.worksheet', CLICK_MS],
  ['  a cited piece', '.citation-piece', 'article.piece', CLICK_MS],
  ['  back to the worksheet', '.piece-back', '.table-body:not(:has(article.piece))', CLICK_MS],
  ['  a proposal ignored', '.proposal-answers .plain', '.proposal-result', CLICK_MS],
  ['  the mails alone', '.feed-kinds .choice:nth-child(3)', '.feed-kinds [aria-pressed=true]:nth-child(3)', CLICK_MS],
  ['  every piece', '.feed-kinds .choice', '.feed-kinds [aria-pressed=true]:first-child', CLICK_MS],
  ['  another piece', '.feed-pieces .row', 'article.piece', CLICK_MS],
]

/**
 * The rank counts from 1, as nth-child does.
 */
function rail(rank: number): string {
  return `.rail-views button:nth-child(${rank})`
}

/** How long a user of a large site waits for each screen, and for what a click there changes. */
export async function run(): Promise<void> {
  const app = await startApplication({ home: homeWithLargeSite() })
  try {
    await app.page.getByText('Quartier du Grand-Quai').first().waitFor()
    const times = clicks.map((): number[] => [])
    for (let round = 0; round < ROUNDS; round++) {
      // The whole walk is repeated, not each click by itself: repeating a click at once would
      // measure a screen that already stands there.
      for (const [i, [, click, shown]] of clicks.entries()) times[i]!.push(await timeToShow(app.page, click, shown))
    }
    console.log('on a site of 2,000 pieces, 600 actions and 10,000 journal entries, until shown:')
    for (const [i, [name, , , aim]] of clicks.entries()) {
      const sorted = times[i]!.toSorted((a, b) => a - b)
      const [median, slowest] = [sorted[Math.floor(ROUNDS / 2)]!, sorted.at(-1)!]
      // Only the median is judged. A median of 120 ms against an aim of 100 prints ratio 1.2 and
      // OVER, however fast the best round was.
      const verdict = `ratio ${(median / aim).toFixed(1)}, ${median <= aim ? 'within' : 'OVER'} the aim of ${aim}`
      console.log(`  ${name}: ${median.toFixed(0)} ms, at most ${slowest.toFixed(0)} — ${verdict}`)
    }
  } finally {
    await endApplications()
  }
}

function homeWithLargeSite(): string {
  const home = newHome()
  addSite(home, largeSite({ pieces: 2000, length: 20_000, actions: 600, journal: 10_000 }))
  return home
}

/** From the click until the frame that shows what came of it has been drawn. */
function timeToShow(page: Page, click: string, shown: string): Promise<number> {
  // The function runs in the browser and cannot see this module's variables, so the selectors
  // travel as its argument. Clock and click are both in the page, which keeps the round trip to it
  // out of the time.
  return page.evaluate(
    async ([click, shown]) => {
      const drawn = () =>
        new Promise((resolve) => {
          // The callback runs before its frame is painted; the timeout inside it lets the browser
          // paint first.
          requestAnimationFrame(() => setTimeout(resolve))
        })
      // Work of the click before must not count here.
      do await new Promise((resolve) => setTimeout(resolve, 800))
      while (document.querySelector('.reading, .arriving'))
      const start = performance.now()
      document.querySelector<HTMLElement>(click)!.click()
      // At least one frame passes before the first look. An element that is missing or hidden
      // keeps the loop going, until the ten seconds are over and the error ends the run.
      do {
        await drawn()
        if (performance.now() - start > 10_000) throw new Error(`${shown} did not show`)
      } while (!document.querySelector(shown)?.checkVisibility())
      return performance.now() - start
    },
    [click, shown] as const,
  )
}
