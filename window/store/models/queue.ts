// Work for a model, two tasks at a time: what has just arrived first, then the backlog of a folder from its newest piece.

type Task = () => Promise<unknown>

export interface ModelQueue {
  /** With no date the task is a new arrival; a piece's date makes it a part of the backlog. */
  add(task: Task, date: string | null): void
  /** Drops what has not begun. */
  clear(): void
}

const ARRIVAL = '9999'

export function createModelQueue(limit: number): ModelQueue {
  let pending: { task: Task; priority: string }[] = []
  let running = 0

  function next(): void {
    while (running < limit && pending.length > 0) {
      const first = pending.reduce((best, entry) => (entry.priority > best.priority ? entry : best))
      pending = pending.filter((entry) => entry !== first)
      running += 1
      void run(first.task)
    }
  }

  /** A task tells of its own failures. */
  async function run(task: Task): Promise<void> {
    await Promise.allSettled([task()])
    running -= 1
    next()
  }

  return {
    add(task, date) {
      pending.push({ task, priority: date ?? ARRIVAL })
      next()
    },
    clear() {
      pending = []
    },
  }
}

export const modelQueue = createModelQueue(2)
