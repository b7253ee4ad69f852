import { Sound } from './unsavedSound.ts'

export const PART_DURATION_MS = 600_000
/** What a power cut costs at most, with the second in which the browser gathers its sound. */
const HAND_OVER_MS = 4000
/** The next part has begun before the last one ends, so that no word falls between two. */
const OVERLAP_MS = 200
/** Providers refuse a sound this short: a stop right after a cut must not spoil the whole meeting. */
const SHORTEST_MS = 500
/** A recorder that does not say that it has stopped is not waited for longer. */
const STOP_LIMIT_MS = 5000

interface PartRecorderOptions {
  /** A new recorder on the microphone's stream. */
  create: () => MediaRecorder
  partDurationMs: number
  /** Takes a part's sound every few seconds, and once more when it is whole. The parts come in their order. */
  onSound: (sound: Sound) => Promise<void>
  /** Nothing is recorded any more, and nobody asked for that. */
  onBroken: () => void
}

/** Records a meeting as a series of files, each of which can be played by itself. */
export class PartRecorder {
  /** How many have ended. */
  parts = 0
  private readonly options: PartRecorderOptions
  private current: Take | null = null
  private timer: ReturnType<typeof setTimeout> | undefined
  private handingOver: ReturnType<typeof setInterval> | undefined
  /** Ends when all parts that were cut have been handed over. */
  private handedOver: Promise<void> = Promise.resolve()
  private readonly saves: Promise<void>[] = []

  constructor(options: PartRecorderOptions) {
    this.options = options
  }

  start(): void {
    if (this.current) return
    this.begin()
    this.handingOver = setInterval(() => {
      const sound = this.current?.sound
      if (sound?.size) void this.options.onSound(sound)
    }, HAND_OVER_MS)
  }

  /** Answers the number of parts, once the last one has been handed over and all are dealt with. */
  async stop(): Promise<number> {
    clearTimeout(this.timer)
    clearInterval(this.handingOver)
    if (this.current) this.end(this.current, 0)
    this.current = null
    await this.handedOver
    await Promise.all(this.saves)
    return this.parts
  }

  private begin(): void {
    const take = new Take(this.options.create())
    this.current = take
    void take.stopped.then(() => this.current === take && this.options.onBroken())
    this.timer = setTimeout(() => this.cut(take), this.options.partDurationMs)
  }

  private cut(take: Take): void {
    try {
      this.begin()
      this.end(take, OVERLAP_MS)
    } catch {
      this.options.onBroken()
    }
  }

  private end(take: Take, delay: number): void {
    const durationMs = Date.now() - take.began
    const ended = wait(delay).then(() => take.finish())
    this.handedOver = Promise.all([ended, this.handedOver]).then(() => {
      const { sound } = take
      if (sound.size === 0 || (this.parts > 0 && durationMs < SHORTEST_MS)) return
      this.parts += 1
      this.saves.push(this.options.onSound(sound))
    })
  }
}

/** One part while it is recorded. */
class Take {
  readonly began = Date.now()
  readonly sound = new Sound()
  readonly stopped: Promise<unknown>
  private readonly recorder: MediaRecorder

  constructor(recorder: MediaRecorder) {
    this.recorder = recorder
    this.stopped = new Promise((resolve) => recorder.addEventListener('stop', resolve))
    recorder.addEventListener('dataavailable', ({ data }) => data.size > 0 && this.sound.add(data))
    recorder.start(1000)
  }

  async finish(): Promise<void> {
    const stopped = Date.now()
    if (this.recorder.state !== 'inactive') this.recorder.stop()
    await Promise.race([this.stopped, wait(STOP_LIMIT_MS)])
    this.sound.end(stopped)
  }
}

function wait(ms: number): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, ms))
}
