import { OpusLength } from './recordingLength.ts'

/** The sound of one part, while it arrives and until it is written. */
export class Sound {
  size = 0
  /** Of the sound that arrived, when it was last measured. */
  seconds = 0
  /** Nothing more will come. */
  isWhole = false
  private readonly began = Date.now()
  private came = this.began
  private heardUntil = this.began
  private chunks: Blob[] = []
  private readonly length = new OpusLength()
  private measured = 0
  /** How many seconds it was behind the clock at the last two measures. */
  private behind: [number, number] = [0, 0]

  add(chunk: Blob): void {
    this.chunks.push(chunk)
    this.size += chunk.size
    this.came = Date.now()
  }

  end(at: number): void {
    this.isWhole = true
    this.came = at
  }

  /**
   * The seconds in which nothing was heard, because the machine slept for instance. What a busy page has not been given
   * yet comes with the next delivery.
   */
  get missing(): number {
    return this.isWhole ? this.behind[1] : Math.min(...this.behind)
  }

  async measure(): Promise<void> {
    const { size, came } = this
    if (came === this.heardUntil) return
    this.heardUntil = came
    const bytes = await new Blob(this.chunks).slice(this.measured, size).arrayBuffer()
    this.measured = size
    this.length.read(new Uint8Array(bytes))
    this.seconds = this.length.seconds
    this.behind = [this.behind[1], (came - this.began) / 1000 - this.seconds]
  }

  /** What has come behind the first so many bytes. */
  async after(bytes: number): Promise<Uint8Array<ArrayBuffer>> {
    return new Uint8Array(await new Blob(this.chunks).slice(bytes).arrayBuffer())
  }

  /** It is written: the memory is worth more. */
  forget(): void {
    this.chunks = []
  }
}
