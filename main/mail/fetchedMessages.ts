import { readdir } from 'node:fs/promises'
import { basename } from 'node:path'
import type { MailEntry } from '../../bridge/bridgeRecords.ts'
import { markInName } from '../../core/siteFolderNames.ts'
import type { Base } from '../app/database.ts'
import { messageMark, shortMark } from './mailFileNames.ts'

const KIND = 'mail'

/**
 * The messages that came to a site. It is kept with the site, neither in its folder nor on its link: a message that the
 * user has since filed elsewhere, renamed or thrown away came all the same.
 */
export class MailMemory {
  private readonly base: Base
  private readonly siteId: string
  private readonly marks: Set<string>

  constructor(base: Base, siteId: string) {
    this.base = base
    this.siteId = siteId
    this.marks = new Set(base.idsAfter(KIND, `${siteId} `))
  }

  has(entry: MailEntry): boolean {
    const mark = messageMark(entry)
    return this.marks.has(mark) || this.marks.has(shortMark(mark))
  }

  add(entry: MailEntry): void {
    this.keep(messageMark(entry))
  }

  /**
   * Takes in what had come when the application was cut short: its folder is there. At the first fetch of a site, the
   * folders of earlier messages may lie anywhere in it.
   */
  async learn(siteDir: string, mailFolders: string[]): Promise<void> {
    const isNew = !this.marks.has('')
    const anywhere = isNew ? await readdir(siteDir, { recursive: true }).catch(() => []) : []
    const known = new Set([...this.marks].map(shortMark))
    const came = [...mailFolders, ...anywhere.map((path) => basename(path))].flatMap((name) => markInName(name) ?? [])
    this.base.transaction(() => {
      for (const mark of came) if (!known.has(mark)) this.keep(mark)
      if (isNew) this.keep('')
    })
  }

  private keep(mark: string): void {
    if (this.marks.has(mark)) return
    this.marks.add(mark)
    this.base.putDoc(KIND, `${this.siteId} ${mark}`, this.siteId, null)
  }
}
