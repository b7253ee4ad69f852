import { type ChildProcess, fork } from 'node:child_process'
import { chmodSync, mkdirSync, mkdtempSync, realpathSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import type { PayloadOf, SubscriptionName } from '../../../bridge/operations.ts'
import type { CatalogEntry } from '../../../bridge/bridgeRecords.ts'
import type { Page, Shell } from '../../../desktop/shell.ts'
import { Base, ENCRYPTION_REFUSED } from '../../app/database.ts'
import { setEngine, setWindow } from '../../app/engine.ts'
import { startJournal } from '../../app/log.ts'
import { setShell } from '../../app/runningShell.ts'
import { Sites } from '../../app/sites.ts'
import { stop, stopAll } from '../watchedFolders.ts'

/** The main part's work on folders, with the real process that reads files and a folder of its own on the disk. */
export interface MainPart {
  home: string
  base: Base
  sites: Sites
  journal: string
  /** The processes that were started to read files, the last one last. */
  readers: ChildProcess[]
  /** Ends when the window takes again what it is sent. */
  busy: Promise<void>
  /** What the user picks in the next dialog. */
  picks: string | null
  addSite(name: string): CatalogEntry & { dir: string }
  /** Writes a file below the home folder, and answers its path. */
  write(name: string, text?: string): string
  told<Name extends SubscriptionName>(event: Name): PayloadOf<Name>[]
  stop(): void
}

export function startMainPart(program?: string): MainPart {
  const home = realpathSync(mkdtempSync(join(tmpdir(), 'quillbeam-intake-')))
  const events: { name: string; payload: unknown }[] = []
  const send = (name: string, payload: unknown) => void events.push({ name, payload })
  const base = Base.open(':memory:', ENCRYPTION_REFUSED)
  const sites = new Sites(base, stop)
  const part: MainPart = {
    home,
    base,
    sites,
    journal: startJournal(join(home, 'logs')),
    readers: [],
    busy: Promise.resolve(),
    picks: null,
    addSite(name) {
      const dir = join(home, name)
      mkdirSync(dir, { recursive: true })
      return { ...sites.open(dir), dir }
    },
    write(name, text = name) {
      const path = join(home, name)
      mkdirSync(dirname(path), { recursive: true })
      writeFileSync(path, text)
      return path
    },
    told: (event) => events.filter(({ name }) => name === event).map(({ payload }) => payload as never),
    stop() {
      stopAll()
      setEngine(null)
      setWindow(() => null)
      base.close()
      rmSync(home, { recursive: true })
    },
  }
  // The superuser may read everything, so the reading process is somebody else.
  chmodSync(home, 0o755)
  const nobody = process.getuid?.() === 0 ? { uid: 65_534, gid: 65_534 } : {}
  setShell({
    locale: 'fr-FR',
    folder: (which: string) => join(home, which),
    desk: { vault: { available: () => false }, pick: async () => part.picks },
    service(_name: string, file: string) {
      const reader = fork(program ?? file, { serialization: 'advanced', ...nobody })
      part.readers.push(reader)
      return reader
    },
  } as unknown as Shell)
  setEngine({ base, sites })
  setWindow(() => ({ id: 1, send, taken: () => part.busy }) as unknown as Page)
  return part
}
