const INTERVAL_MS = 5000

/**
 * What has left its place, until it is surely gone: office programs save a file by putting another one in its place, and
 * one that was moved may have to be read first where it is now.
 */
export class Departures {
  private readonly isBusy: () => boolean
  private readonly settle: (places: string[]) => Promise<void>
  private recent = new Set<string>()
  private earlier = new Set<string>()
  private timer: NodeJS.Timeout | undefined
  private isOver = false

  /** `settle` never rejects. Nothing is settled while `isBusy`. */
  constructor(isBusy: () => boolean, settle: (places: string[]) => Promise<void>) {
    this.isBusy = isBusy
    this.settle = settle
  }

  left(place: string): void {
    if (!this.earlier.has(place)) this.recent.add(place)
    this.timer ??= setTimeout(() => void this.look(), INTERVAL_MS)
  }

  end(): void {
    this.isOver = true
    clearTimeout(this.timer)
  }

  private async look(): Promise<void> {
    if (!this.isBusy()) {
      const due = [...this.earlier]
      ;[this.earlier, this.recent] = [this.recent, new Set()]
      if (due.length > 0) await this.settle(due)
    }
    const goesOn = !this.isOver && this.earlier.size + this.recent.size > 0
    this.timer = goesOn ? setTimeout(() => void this.look(), INTERVAL_MS) : undefined
  }
}
