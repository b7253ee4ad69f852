import { mkdir, mkdtemp, open, readdir, readFile, rm, stat, writeFile } from 'node:fs/promises'
import { basename, join } from 'node:path'
import type { MailEntry } from '../../bridge/bridgeRecords.ts'
import { refuse } from '../../core/failureCodes.ts'
import { isCutOut, MAIL_FOLDER, MESSAGE_FILE } from '../../core/siteFolderNames.ts'
import { makeFolder } from '../app/makeFolder.ts'
import { rename } from '../app/patientRename.ts'
import type { Graph } from './microsoftGraph.ts'
import type { MailMemory } from './fetchedMessages.ts'
import { attachmentFileName, freeName, messageFolderName, withoutMark } from './mailFileNames.ts'

/** Hidden from the dossier, like every name that begins with a dot. */
const UNFINISHED = '.arrivee-'
const FULL: unknown[] = ['ENOSPC', 'EDQUOT']

interface Attachment {
  '@odata.type'?: string
  id: string
  name?: string | null
  contentType?: string | null
  isInline?: boolean
  contentBytes?: string | null
}

/** The files of one message by their names, the message itself first. */
type MessageFiles = Map<string, Buffer>

/** The message as it was sent, and the files that were attached to it, under names that fit into its folder. */
export async function download(
  graph: Graph,
  entry: MailEntry,
  folder: string,
  signal: AbortSignal,
): Promise<MessageFiles> {
  const path = `/me/messages/${encodeURIComponent(entry.id)}`
  const options = { signal, patient: true }
  const files: MessageFiles = new Map([[MESSAGE_FILE, await graph.bytes(`${path}/$value`, options)]])
  const attachments = entry.hasAttachments ? await graph.all<Attachment>(`${path}/attachments`, options) : []
  for (const [index, { id, name, contentBytes }] of attachments.filter(isFile).entries()) {
    const bytes =
      typeof contentBytes === 'string'
        ? Buffer.from(contentBytes, 'base64')
        : await graph.bytes(`${path}/attachments/${encodeURIComponent(id)}/$value`, options)
    files.set(freeName(attachmentFileName(name ?? '', index, folder), [...files.keys()]), bytes)
  }
  return files
}

function isFile({ '@odata.type': kind, name, contentType, isInline }: Attachment): boolean {
  // The message is read with the words that were cut out of it.
  const isText = isCutOut(name) && contentType?.startsWith('text/')
  return kind === '#microsoft.graph.fileAttachment' && !isInline && !isText
}

/** The folder "Emails" of a site: a folder for each message, there whole or not at all. */
export class MailShelf {
  private readonly siteDir: string
  private readonly dir: string
  /** The folders that were there when the fetch began. */
  private readonly found: string[]

  private constructor(siteDir: string, found: string[]) {
    this.siteDir = siteDir
    this.dir = join(siteDir, MAIL_FOLDER)
    this.found = found
  }

  /** Clears away what a crash left half written, and lets the memory take in what it left whole. */
  static async open(siteDir: string, memory: MailMemory): Promise<MailShelf> {
    await requireFolder(siteDir)
    const dir = join(siteDir, MAIL_FOLDER)
    const names = await readdir(dir).catch((error: NodeJS.ErrnoException) => {
      if (error.code === 'ENOENT') return []
      throw error
    })
    for (const name of names) if (name.startsWith(UNFINISHED)) await clearAway(join(dir, name))
    await memory.learn(siteDir, names)
    return new MailShelf(siteDir, names)
  }

  placeOf(entry: MailEntry): string {
    return join(this.dir, messageFolderName(entry))
  }

  /** Whether a colleague's mailbox has brought the same message: it has another id in each, and one Message-ID in all. */
  async holds(entry: MailEntry, files: MessageFiles): Promise<boolean> {
    const id = messageId(files.get(MESSAGE_FILE))
    if (!id) return false
    const alike = withoutMark(messageFolderName(entry))
    for (const name of this.found) {
      if (withoutMark(name) !== alike) continue
      const message = await readFile(join(this.dir, name, MESSAGE_FILE)).catch(() => undefined)
      if (messageId(message) === id) return true
    }
    return false
  }

  /**
   * Answers where the message lies. Null where the folder takes files, but not these: a path that is too long, a file that
   * a virus scanner holds.
   */
  async put(entry: MailEntry, files: MessageFiles): Promise<string | null> {
    const place = this.placeOf(entry)
    let unfinished: string | undefined
    try {
      await makeFolder(this.dir)
      unfinished = await mkdtemp(join(this.dir, UNFINISHED))
      const folder = join(unfinished, basename(place))
      await mkdir(folder)
      for (const [file, bytes] of files) await writeFile(join(folder, file), bytes, { flag: 'wx', flush: true })
      await rename(folder, place)
      await this.flush()
      return join(place, MESSAGE_FILE)
    } catch (error) {
      await requireFolder(this.siteDir)
      if (unfinished && !FULL.includes((error as NodeJS.ErrnoException).code)) return null
      throw error
    } finally {
      if (unfinished) await clearAway(unfinished)
    }
  }

  /** The mailbox names a message once: its folder has to outlast a power cut before anyone remembers that it came. */
  private async flush(): Promise<void> {
    try {
      const folder = await open(this.dir)
      await folder.sync().finally(() => folder.close())
    } catch {
      // Windows and some network drives flush no folder.
    }
  }
}

function messageId(message: Buffer | undefined): string | undefined {
  const head = message?.subarray(0, message.indexOf('\r\n\r\n')).toString('latin1')
  return /^message-id:\s*(<[^>]+>)/im.exec(head ?? '')?.[1]
}

/** What another program still holds waits for the next fetch. */
function clearAway(folder: string): Promise<void> {
  return rm(folder, { recursive: true, force: true }).catch(() => {})
}

async function requireFolder(dir: string): Promise<void> {
  const found = await stat(dir).catch(() => null)
  if (!found?.isDirectory()) refuse('dossier_absent')
}
