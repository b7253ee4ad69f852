import type { Treatment } from './treatments.ts'

// Pieces that wait to be asked about, a few at a time: what has just arrived first, then the backlog of a folder from its
// newest piece. One that got no answer because its connection is not in order keeps its place.

/** Asks about one piece. With "pending" the question has to be put again. */
type Question = () => Promise<unknown>

interface Waiting {
  /** One of the name of a question that waits or runs is not added. */
  name: string
  treatment: Treatment
  /** The date of a piece that is part of a backlog; null for a new arrival. */
  date: string | null
}

export interface ModelQueue {
  add(question: Question, waiting: Waiting): void
  /** Whether a new arrival, or a piece that is dated from a day on, still waits for its answer. */
  holds(since: string): boolean
  /** Lets nothing begin until this settles. */
  pause(until: Promise<unknown>): void
  /** Tries again what waits for its connection. */
  goOn(): void
  /** Drops what has not begun, and ends a pause. */
  clear(): void
}

interface Entry extends Waiting {
  question: Question
  priority: string
}

const ARRIVAL = '9999'

/** `turnOf` settles when a treatment's model may be asked again. */
export function createModelQueue(limit: number, turnOf: (treatment: Treatment) => Promise<unknown>): ModelQueue {
  let pending: Entry[] = []
  const names = new Set<string>()
  let running: Entry[] = []
  let paused: Promise<unknown> | undefined
  /** The treatments whose connection is not in order. */
  const unready = new Map<Treatment, Promise<unknown>>()
  /** What was put back since its model's last answer. Another piece is tried first: the fault may lie in this one. */
  const putBack = new Set<Entry>()
  /** What was begun before the queue was cleared is not put back. */
  let cleared = 0

  function next(): void {
    while (!paused && running.length < limit) {
      const first = firstOf(pending.filter(({ treatment }) => !unready.has(treatment)))
      if (!first) return
      pending = pending.filter((entry) => entry !== first)
      running.push(first)
      void run(first)
    }
  }

  function firstOf(open: Entry[]): Entry | undefined {
    const others = putBack.size > 0 ? open.filter((entry) => !putBack.has(entry)) : open
    const entries = others.length > 0 ? others : open
    return entries.length > 0
      ? entries.reduce((best, entry) => (entry.priority > best.priority ? entry : best))
      : undefined
  }

  /** A question tells of its own failures. */
  async function run(entry: Entry): Promise<void> {
    const begun = cleared
    const [asked] = await Promise.allSettled([entry.question()])
    running = running.filter((other) => other !== entry)
    if (begun === cleared && asked.status === 'fulfilled' && asked.value === 'pending') {
      putBack.add(entry)
      pending.push(entry)
      awaitTurn(entry.treatment)
    } else {
      names.delete(entry.name)
      for (const other of putBack) if (other.treatment === entry.treatment) putBack.delete(other)
    }
    next()
  }

  function awaitTurn(treatment: Treatment): void {
    if (unready.has(treatment)) return
    const turn = turnOf(treatment)
    unready.set(treatment, turn)
    const end = (): void => {
      if (unready.get(treatment) !== turn) return
      unready.delete(treatment)
      next()
    }
    // Whoever cannot say when has closed: `goOn` follows if anything does.
    turn.then(end, () => {})
  }

  function goOn(): void {
    unready.clear()
    next()
  }

  return {
    add(question, waiting) {
      if (names.has(waiting.name)) return
      names.add(waiting.name)
      pending.push({ ...waiting, question, priority: waiting.date ?? ARRIVAL })
      next()
    },
    holds: (since) => [...running, ...pending].some(({ priority }) => priority >= since),
    pause(until) {
      paused = until
      const end = (): void => {
        if (paused !== until) return
        paused = undefined
        next()
      }
      until.then(end, end)
    },
    goOn,
    clear() {
      for (const { name } of pending) names.delete(name)
      pending = []
      cleared += 1
      putBack.clear()
      paused = undefined
      goOn()
    },
  }
}
