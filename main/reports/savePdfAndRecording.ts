import { createHash, randomUUID } from 'node:crypto'
import { appendFile, lstat, open, readdir, readFile, rm, writeFile } from 'node:fs/promises'
import { basename, dirname, extname, join, relative } from 'node:path'
import { refuse } from '../../core/failureCodes.ts'
import { CONSENT_REGISTER, RECORDINGS_FOLDER, REPORTS_FOLDER } from '../../core/siteFolderNames.ts'
import type { Report } from '../../core/siteRecords.ts'
import { typeOfEntry } from '../../indexer/typeOfEntry.ts'
import type { Base } from '../app/database.ts'
import { makeFolder } from '../app/makeFolder.ts'
import { rename } from '../app/patientRename.ts'
import { fileNameOn } from '../app/safeFileName.ts'

// What a meeting leaves in its site's folder. Nothing there is written over, but a report's own earlier print.

/** The recordings that this run of the application has begun. They alone may grow. */
const begun = new Set<string>()

/**
 * Files a recording, or its beginning. A name that another one has gets a number. What is handed over again, with more
 * behind it perhaps, is filed once.
 */
export async function fileAudio(dir: string, name: string, bytes: Uint8Array): Promise<string> {
  const wanted = join(dir, RECORDINGS_FOLDER, fileNameOn(name))
  const there = begun.has(wanted) ? await readFile(wanted).catch(() => null) : null
  if (there?.equals(bytes.subarray(0, there.length))) {
    return continueAudio(dir, name, bytes.subarray(there.length), there.length)
  }
  const fits = async (path: string): Promise<boolean> => {
    const found = await lookAt(path)
    return !found || (found.size === bytes.length && (await readFile(path)).equals(bytes))
  }
  const path = await file(wanted, bytes, () => firstName(wanted, fits))
  begun.add(path)
  return path
}

/** Writes what follows in a recording whose beginning is filed. */
export async function continueAudio(dir: string, name: string, bytes: Uint8Array, from: number): Promise<string> {
  const path = join(dir, RECORDINGS_FOLDER, fileNameOn(name))
  if (!begun.has(path)) refuse('chemin_non_autorise')
  const recording = await open(path, 'r+')
  try {
    if ((await recording.stat()).size !== from) refuse('audio_format_invalide')
    // A disk that fills up takes a part of them, and refuses only the rest.
    for (let done = 0; done < bytes.length;) {
      done += (await recording.write(bytes, done, bytes.length - done, from + done)).bytesWritten
    }
    await recording.datasync()
  } finally {
    await recording.close()
  }
  return path
}

export async function fileConsent(dir: string, line: string): Promise<string> {
  const path = join(dir, RECORDINGS_FOLDER, CONSENT_REGISTER)
  await makeFolder(dirname(path))
  await appendFile(path, `${line.replace(/[\r\n]+/g, ' ')}\n`, { flush: true })
  return path
}

/** The files under a site's reports, by name or by "folder/name". None where there is no such folder. */
export async function filedReports(dir: string | null): Promise<string[]> {
  if (!dir) return []
  const folder = join(dir, REPORTS_FOLDER)
  // The folder that a report lies in may say whose it is.
  return (await filesBelow(folder)).map((path) => relative(folder, path))
}

async function filesBelow(folder: string): Promise<string[]> {
  const files: string[] = []
  for (const entry of await readdir(folder, { withFileTypes: true }).catch(() => [])) {
    const path = join(folder, entry.name)
    const type = await typeOfEntry(entry).catch(() => entry)
    if (type.isDirectory()) files.push(...(await filesBelow(path)))
    else if (type.isFile() && !entry.name.startsWith('.')) files.push(path)
  }
  return files
}

/** What a site has filed under one name: the issue, and the digests of its last prints. */
interface FiledPdf {
  issue: string | null
  digests: string[]
}

/**
 * A folder that is opened anew numbers its reports from 001 again, and a PDF may have been signed or annotated since.
 * What is not this report's own print is kept aside under the day on which it was written.
 */
export function filePdf(base: Base, dir: string, report: PrintedIssue, bytes: Uint8Array): Promise<string> {
  const name = fileNameOn(report.reference)
  const path = join(dir, REPORTS_FOLDER, `${name}.pdf`)
  const key = JSON.stringify([report.siteId, name])
  const issue = (report.status === 'issued' && report.integrityHash) || null
  return file(path, bytes, async () => {
    const filed = base.getDoc<FiledPdf>('cr_pdf', key)
    const found = await lookAt(path)
    const present = found && digestOf(await readFile(path))
    const own = present && filed?.issue === issue && filed.digests.includes(present) ? [present] : []
    if (found && own.length === 0) {
      const day = found.mtime.toISOString().slice(0, 10)
      await rename(path, await freeName(join(dirname(path), `${name} — ${day}.pdf`)))
    }
    // Noted before it is true, with the print that it replaces: after a crash either one is known.
    base.putDoc('cr_pdf', key, report.siteId, { issue, digests: [digestOf(bytes), ...own] } satisfies FiledPdf)
    return path
  })
}

type PrintedIssue = Pick<Report, 'siteId' | 'reference' | 'status' | 'integrityHash'>

/** The last filing into each folder: two at once could choose the same free name. */
const turns = new Map<string, Promise<unknown>>()

/** Writes under a hidden name first; `place` then says which name the whole file takes. */
function file(wanted: string, bytes: Uint8Array, place: () => Promise<string>): Promise<string> {
  const folder = dirname(wanted)
  const filing = (turns.get(folder) ?? Promise.resolve()).then(async () => {
    const beside = join(folder, `.${basename(wanted, extname(wanted))}.${randomUUID().slice(0, 8)}.tmp`)
    await makeFolder(folder)
    try {
      await writeFile(beside, bytes, { flag: 'wx', flush: true })
      const path = await place()
      await rename(beside, path)
      return path
    } catch (error) {
      await rm(beside, { force: true }).catch(() => {})
      throw error
    }
  })
  turns.set(
    folder,
    filing.catch(() => {}),
  )
  return filing
}

function freeName(wanted: string): Promise<string> {
  return firstName(wanted, async (path) => !(await lookAt(path)))
}

/** The name itself, else with " (2)", " (3)" and so on before its extension. */
async function firstName(wanted: string, fits: (path: string) => Promise<boolean>): Promise<string> {
  const extension = extname(wanted)
  const stem = wanted.slice(0, wanted.length - extension.length)
  let path = wanted
  for (let number = 2; !(await fits(path)); number++) path = `${stem} (${number})${extension}`
  return path
}

function lookAt(path: string) {
  return lstat(path).catch((error: NodeJS.ErrnoException) => {
    if (error.code !== 'ENOENT') throw error
    return null
  })
}

function digestOf(bytes: Uint8Array): string {
  return createHash('sha256').update(bytes).digest('hex')
}
