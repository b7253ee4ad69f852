import type { Page } from 'playwright-core'

/** The median time of a work in milliseconds, after one run that does not count. */
export async function median(runs: number, work: () => unknown): Promise<number> {
  await work()
  const times: number[] = []
  for (let run = 0; run < runs; run++) {
    const start = performance.now()
    await work()
    times.push(performance.now() - start)
  }
  return times.sort((a, b) => a - b)[Math.floor(runs / 2)]!
}

/** The longest time for which a work keeps everything else waiting. */
export async function longestBlock(work: () => unknown): Promise<number> {
  let longest = 0
  let last = performance.now()
  const beat = setInterval(() => {
    const now = performance.now()
    longest = Math.max(longest, now - last - 1)
    last = now
  }, 1)
  await work()
  await new Promise((resolve) => setTimeout(resolve, 5))
  clearInterval(beat)
  return longest
}

/** One line of the report: what was measured, against what, and the ratio that we hold ourselves to. */
export function report(what: string, ms: number, against: string, otherMs: number, aim: number): void {
  const ratio = ms / otherMs
  const verdict = ratio <= aim ? 'within' : 'OVER'
  console.log(`${what}: ${ms.toFixed(1)} ms · ${against}: ${otherMs.toFixed(1)} ms`)
  console.log(`  ratio ${ratio.toFixed(1)}, ${verdict} the aim of ${aim}`)
}

/** The least that anything can cost which looks at all the texts of a site. */
export function readThrough(pieces: readonly { text: string }[]): number {
  let sum = 0
  for (const { text } of pieces) {
    for (let at = 0; at < text.length; at++) sum += text.charCodeAt(at)
  }
  return sum
}

/** The longest time for which the window waits for a small request of its own while a work runs. */
export async function longestWait(page: Page, work: () => Promise<unknown>): Promise<number> {
  const asking = page.evaluate(async () => {
    const scope = Object.assign(globalThis, { measuring: true })
    let longest = 0
    while (scope.measuring) {
      const start = performance.now()
      await window.quillbeam?.listSites()
      longest = Math.max(longest, performance.now() - start)
      await new Promise((resolve) => setTimeout(resolve, 10))
    }
    return longest
  })
  await work()
  await page.evaluate(() => void Object.assign(globalThis, { measuring: false }))
  return asking
}

export function reportWait(ms: number, aim: number): void {
  console.log(
    `  another request waits at most ${ms.toFixed(0)} ms, ${ms <= aim ? 'within' : 'OVER'} the aim of ${aim} ms`,
  )
}
