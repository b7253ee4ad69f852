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
