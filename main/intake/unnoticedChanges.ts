/** The system has lost count when much arrives at once. By then the most of it is there. */
const LOST_MS = 3000
/** Of what colleagues write on a network drive, macOS and Linux are told nothing. */
const ROUND_MS = 10 * 60_000

/** Has a folder compared with its dossier now and again, for the changes of which nobody tells. */
export class UnnoticedChanges {
  private readonly compare: () => Promise<void>
  private timer: NodeJS.Timeout | undefined
  private hasLostCount = false
  private isOver = false

  /** `compare` never rejects. */
  constructor(compare: () => Promise<void>) {
    this.compare = compare
  }

  /** The folder and its dossier have just been brought in step: from now on they are compared. */
  inStep(): void {
    clearTimeout(this.timer)
    if (!this.isOver) this.timer = setTimeout(() => void this.look(), this.hasLostCount ? LOST_MS : ROUND_MS)
  }

  /** The system has not told of everything. While the two are being brought in step, this waits. */
  lostCount(): void {
    if (this.hasLostCount) return
    this.hasLostCount = true
    if (this.timer) this.inStep()
  }

  end(): void {
    this.isOver = true
    clearTimeout(this.timer)
  }

  private async look(): Promise<void> {
    this.timer = undefined
    this.hasLostCount = false
    await this.compare()
    this.inStep()
  }
}
