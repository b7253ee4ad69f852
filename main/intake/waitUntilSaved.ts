import { isWorkbookPath } from '../../core/acceptedFiles.ts'

/** A program writes a file in several goes. It is read when it has been left alone for so long. */
const QUIET_MS = 1500
/** So that a folder copied into the site leaves room for what the user drops meanwhile. */
const AT_A_TIME = 2

/**
 * Hands on each changed file once it is quiet, and once however often it was changed before. Of a folder that is moved in the
 * workbooks come first, one right after the other: the states of a list are told by each other.
 */
export class QuietFiles {
  private readonly read: (path: string) => Promise<void>
  private readonly timers = new Map<string, NodeJS.Timeout>()
  private readonly quiet = new Set<string>()
  private reading = 0

  /** `read` never rejects. */
  constructor(read: (path: string) => Promise<void>) {
    this.read = read
  }

  changed(path: string): void {
    this.quiet.delete(path)
    const timer = this.timers.get(path)
    if (timer) timer.refresh()
    else
      this.timers.set(
        path,
        setTimeout(() => this.settle(path), QUIET_MS),
      )
  }

  /** Whether a file that is quiet by now has still to be read. One that never rests holds up nobody. */
  isBusy(): boolean {
    return this.quiet.size + this.reading > 0
  }

  clear(): void {
    for (const timer of this.timers.values()) clearTimeout(timer)
    this.timers.clear()
    this.quiet.clear()
  }

  private settle(path: string): void {
    this.timers.delete(path)
    this.quiet.add(path)
    void this.readNext()
  }

  private async readNext(): Promise<void> {
    if (this.reading === AT_A_TIME) return
    const paths = [...this.quiet]
    const path = paths.find(isWorkbookPath) ?? paths[0]
    if (path === undefined) return
    this.quiet.delete(path)
    this.reading++
    await this.read(path)
    this.reading--
    void this.readNext()
  }
}
