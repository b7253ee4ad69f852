// Work for a model, two tasks at a time: what has just arrived first, then the backlog of a folder from its newest piece.

type Task = () => Promise<unknown>

export interface ModelQueue {
  /**
   * With no date the task is a new arrival; a piece's date makes it a part of the backlog. One with the `name` of a task
   * that waits or runs is not added.
   */
  add(task: Task, date: string | null, name?: string): void
  /** Whether a task for a new arrival, or for a piece that is dated from that day on, is not over yet. */
  holds(since: string): boolean
  /** Lets no task begin for so long. */
  pause(ms: number): void
  /** Drops what has not begun, and ends a pause. */
  clear(): void
}

interface Entry {
  task: Task
  priority: string
  name: string | undefined
}

const ARRIVAL = '9999'

export function createModelQueue(limit: number): ModelQueue {
  let pending: Entry[] = []
  const names = new Set<string | undefined>()
  let running: Entry[] = []
  let paused: ReturnType<typeof setTimeout> | undefined

  function next(): void {
    while (!paused && running.length < limit && pending.length > 0) {
      const first = pending.reduce((best, entry) => (entry.priority > best.priority ? entry : best))
      pending = pending.filter((entry) => entry !== first)
      running.push(first)
      void run(first)
    }
  }

  function goOn(): void {
    clearTimeout(paused)
    paused = undefined
    next()
  }

  /** A task tells of its own failures. */
  async function run(entry: Entry): Promise<void> {
    await Promise.allSettled([entry.task()])
    names.delete(entry.name)
    running = running.filter((other) => other !== entry)
    next()
  }

  return {
    add(task, date, name) {
      if (name !== undefined && names.has(name)) return
      names.add(name)
      pending.push({ task, priority: date ?? ARRIVAL, name })
      next()
    },
    holds(since) {
      return [...running, ...pending].some(({ priority }) => priority >= since)
    },
    pause(ms) {
      clearTimeout(paused)
      paused = setTimeout(goOn, ms)
    },
    clear() {
      for (const { name } of pending) names.delete(name)
      pending = []
      goOn()
    },
  }
}

export const modelQueue = createModelQueue(2)
