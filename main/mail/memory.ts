import { readdir } from 'node:fs/promises'
import { basename } from 'node:path'
import type { MailEntry } from '../../bridge/records.ts'
import type { Base } from '../app/database.ts'
import { markInName, messageMark, shortMark } from './names.ts'

const KIND = 'mail'

/**
 * The messages that came to a site. It is kept with the site, neither in its folder nor on its link: a message that the
 * user has since filed elsewhere, renamed or thrown away came all the same.
 */
export class MailMemory {
  private readonly base: Base
  private readonly siteId: string
  private readonly marks: Set<string>
  private readonly isNew: boolean
  private isStored: boolean

  constructor(base: Base, siteId: string) {
    const stored = base.getDoc<string[]>(KIND, siteId)
    this.base = base
    this.siteId = siteId
    this.marks = new Set(stored)
    this.isNew = stored === null
    this.isStored = !this.isNew
  }

  has(entry: MailEntry): boolean {
    const mark = messageMark(entry)
    return this.marks.has(mark) || this.marks.has(shortMark(mark))
  }

  add(entry: MailEntry): void {
    this.marks.add(messageMark(entry))
    this.isStored = false
  }

  /**
   * Takes in what came but was not stored before a crash: its folders are there. Where there is no memory yet, the folders
   * of earlier messages may lie anywhere in the site.
   */
  async learn(siteDir: string, mailFolders: string[]): Promise<void> {
    const anywhere = this.isNew ? await readdir(siteDir, { recursive: true }).catch(() => []) : []
    const known = new Set([...this.marks].map(shortMark))
    for (const name of [...mailFolders, ...anywhere.map((path) => basename(path))]) {
      const mark = markInName(name)
      if (!mark || known.has(mark)) continue
      this.marks.add(mark)
      this.isStored = false
    }
  }

  store(): void {
    if (this.isStored) return
    this.base.putDoc(KIND, this.siteId, this.siteId, [...this.marks])
    this.isStored = true
  }
}
