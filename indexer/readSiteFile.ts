// One file of a site folder as the dossier takes it in.

import { readdir, stat } from 'node:fs/promises'
import { basename, dirname, extname } from 'node:path'
import { localDay } from '../core/dates.ts'
import { messageOf } from '../core/failureCodes.ts'
import { EXT_IMAGE, EXT_TEXT } from '../core/acceptedFiles.ts'
import { MESSAGE_FILE } from '../core/siteFolderNames.ts'
import { ERROR_TOO_HEAVY, MAX_INDEXING_SIZE } from '../core/fileSizeLimits.ts'
import type { IndexedFile } from '../core/intakeRecords.ts'
import type { Language } from '../core/siteRecords.ts'
import { fetchFromCloud } from './fetchFromCloud.ts'
import { guessKind } from './kindFromName.ts'
import { readPdf } from './pdfPages.ts'
import { readers } from './readerThreads.ts'
import { clamp } from './cleanText.ts'

type Reading = Partial<IndexedFile>

/**
 * Text from any reader is clamped here, in one place.
 */
export async function readFileEntry(path: string, language: Language = 'fr'): Promise<IndexedFile> {
  const entry = await readRawFile(path, language)
  return { ...entry, text: clamp(entry.text) }
}

async function readRawFile(path: string, language: Language): Promise<IndexedFile> {
  // Outside the try: a path that cannot be asked rejects the call, while a failed reading still
  // gives an entry with its error.
  const { size, mtime, blocks } = await stat(path)
  const name = basename(path)
  const ext = extname(name).toLowerCase()
  const date = mtime.toISOString().slice(0, 19)
  const entry: IndexedFile = { name, path, size, date, ext, kind: guessKind(name), text: '', pages: 1, toRead: false }

  // Comes before the photo case, so a photo over the limit gets the error and keeps toRead false.
  if (size > MAX_INDEXING_SIZE) return { ...entry, error: ERROR_TOO_HEAVY }
  if (EXT_IMAGE.has(ext)) return { ...entry, kind: 'photos', toRead: true }
  try {
    // A size without blocks is taken for content that is not on the disk yet, and it must be there
    // before a reader opens the path. An empty file has no blocks either, hence the test of the
    // size.
    if (size > 0 && blocks === 0) await fetchFromCloud(path)
    // The reading is spread last, so its fields replace the defaults of the entry.
    return { ...entry, ...(await readContent(path, ext, language, entry)) }
  } catch (error) {
    return { ...entry, toRead: true, error: messageOf(error) }
  }
}

async function readContent(path: string, ext: string, language: Language, entry: IndexedFile): Promise<Reading> {
  if (ext === '.pdf') {
    const { text, pages } = await readPdf(path, entry.size)
    // Blanks do not count. With 3 pages the bound is 120: 119 characters leave the file to be
    // read, 120 do not.
    return { text, pages, toRead: text.replace(/\s/g, '').length < 40 * pages }
  }
  if (ext === '.docx') return readers.run(ext, { path, language })
  if (ext === '.xlsx') {
    const workbook = {
      name: basename(path, extname(path)),
      today: localDay(new Date()),
      savedOn: entry.date.slice(0, 10),
    }
    return readers.run(ext, { path, language, ...workbook })
  }
  if (ext === '.eml' || ext === '.msg') {
    // The attachments of a fetched message are files of the site themselves. Those that it shows in its text are not.
    const beside = basename(path) === MESSAGE_FILE ? await readdir(dirname(path)) : []
    const message = await readers.run(ext, { path, language, beside })
    // The folder's names include the message itself, so fewer than two means that no attachment
    // lies beside it. Under any other file name the list is empty, and attachments alone set
    // toRead.
    const toRead = Boolean(message.error) || (message.attachments !== undefined && beside.length < 2)
    // An empty date also falls back to that of the file, which modified keeps in either case.
    return { ...message, date: message.date || entry.date, modified: entry.date, toRead }
  }
  if (EXT_TEXT.has(ext)) return readers.run('text', { path, language })
  // No reader takes this extension, so the entry keeps its empty text.
  return { toRead: true }
}
