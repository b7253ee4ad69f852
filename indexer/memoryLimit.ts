// The memory that a thread may take, and that all threads share with the user's other programs.

/** A thread that uses more is ended. The engine's own limit lies higher: it may take the whole process with it. */
export const MEMORY_MB = 1024

/** Beyond this in all, no task begins beside another one. The heaviest add half a gigabyte to it. */
const CROWDED_MB = 950

export class Room {
  readonly #isCrowded: () => boolean
  #running = 0
  readonly #waiting: (() => void)[] = []

  constructor(isCrowded: () => boolean) {
    this.#isCrowded = isCrowded
  }

  get isCrowded(): boolean {
    return this.#isCrowded()
  }

  /** Runs a task at once while there is room, else when the others have made some or have all ended. */
  async run<Result>(task: () => Promise<Result>): Promise<Result> {
    await new Promise<void>((begin) => {
      this.#waiting.push(begin)
      this.#admit()
    })
    try {
      return await task()
    } finally {
      this.#running--
      this.#admit()
    }
  }

  #admit(): void {
    while (this.#waiting.length > 0 && (this.#running === 0 || !this.isCrowded)) {
      this.#running++
      this.#waiting.shift()!()
    }
  }
}

export const room = new Room(() => process.memoryUsage.rss() > CROWDED_MB * 1024 * 1024)
