import { existsSync, readFileSync, renameSync, rmSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { syncFolder, writeWhole } from '../flushToDisk.ts'

// What users install is one folder:
//
//   quillbeam          the launcher: starts the version that `current` names, and is never updated
//   versions/0.6.0/    a whole application, with its runtime
//   incoming/          a version on its way, which nothing trusts
//   interrupted        which version's self-check was cut off, and how often
//   ready → next → current, or refused
//
// Each of the last four is a file that holds a version's number. A version moves on by the renaming of that file, so that
// it is in one state or the other, whenever the power fails.

type Mark = 'ready' | 'next' | 'current' | 'refused'

/** What the runtime is started with, by the launchers too. */
export const RUNTIME_OPTIONS = ['--disable-warning=ExperimentalWarning', '--disable-sigusr1']

export class Installation {
  /** The version that this process is. */
  readonly running: string
  readonly versions: string
  readonly incoming: string
  private readonly root: string

  constructor(application: string, running: string) {
    this.running = running
    this.versions = dirname(application)
    this.root = dirname(this.versions)
    this.incoming = join(this.root, 'incoming')
  }

  read(mark: Mark): string | null {
    const path = join(this.root, mark)
    return existsSync(path) ? readFileSync(path, 'utf8').trim() : null
  }

  write(mark: Mark, version: string): void {
    writeWhole(join(this.root, mark), `${version}\n`)
  }

  /** How often this version's self-check has been interrupted, this time included. */
  countInterruption(version: string): number {
    const path = join(this.root, 'interrupted')
    const [before, count] = existsSync(path) ? readFileSync(path, 'utf8').trim().split(' ') : []
    const next = before === version ? Number(count) + 1 : 1
    writeWhole(path, `${version} ${next}\n`)
    return next
  }

  /** Fails when another process has moved it first. */
  move(from: Mark, to: Mark): void {
    renameSync(join(this.root, from), join(this.root, to))
    syncFolder(this.root)
  }

  drop(mark: Mark): void {
    rmSync(join(this.root, mark), { force: true })
  }

  /** What users start on Windows. */
  get launcher(): string {
    return join(this.root, 'Quillbeam.exe')
  }

  /** What starts a version. */
  command(version: string, args: string[]): [program: string, args: string[]] {
    const folder = join(this.versions, version)
    const runtime = join(folder, process.platform === 'win32' ? 'node.exe' : 'node')
    return [runtime, [...RUNTIME_OPTIONS, join(folder, 'main', 'main.js'), ...args]]
  }
}
