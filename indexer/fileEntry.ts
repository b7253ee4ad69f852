// One file of a site folder as the dossier takes it in.

import { open, stat } from 'node:fs/promises'
import { basename, extname } from 'node:path'
import { ERROR_TOO_HEAVY, EXT_IMAGE, EXT_TEXT, MAX_INDEXING_SIZE } from '../core/files.ts'
import type { IndexedFile } from '../core/intakeRecords.ts'
import type { Language } from '../core/records.ts'
import { guessKind } from './kind.ts'
import { readPdf } from './pdfPages.ts'
import { readers } from './readerThreads.ts'
import { clamp } from './text.ts'

type Reading = Partial<IndexedFile>

export async function readFileEntry(path: string, language: Language = 'fr'): Promise<IndexedFile> {
  const entry = await readRawFile(path, language)
  return { ...entry, text: clamp(entry.text) }
}

async function readRawFile(path: string, language: Language): Promise<IndexedFile> {
  const { size, mtime } = await stat(path)
  const name = basename(path)
  const ext = extname(name).toLowerCase()
  const date = mtime.toISOString().slice(0, 19)
  const entry: IndexedFile = { name, path, size, date, ext, kind: guessKind(name), text: '', pages: 1, toRead: false }

  if (size > MAX_INDEXING_SIZE) return { ...entry, error: ERROR_TOO_HEAVY }
  if (EXT_IMAGE.has(ext)) return { ...entry, kind: 'photos', toRead: true }
  try {
    return { ...entry, ...(await readContent(path, ext, language, entry)) }
  } catch (error) {
    return { ...entry, toRead: true, error: error instanceof Error ? error.message : String(error) }
  }
}

async function readContent(path: string, ext: string, language: Language, entry: IndexedFile): Promise<Reading> {
  if (ext === '.pdf') {
    const { text, pages } = await readPdf(await readBytes(path))
    return { text, pages, toRead: text.replace(/\s/g, '').length < 40 * pages }
  }
  if (ext === '.docx' || ext === '.xlsx') {
    return readers.run(ext, { bytes: await readBytes(path), language, kind: entry.kind })
  }
  if (ext === '.eml' || ext === '.msg') {
    const message = await readers.run(ext, { bytes: await readBytes(path), language })
    return { ...message, date: message.date || entry.date }
  }
  if (EXT_TEXT.has(ext)) return readers.run('text', { bytes: await readBytes(path), language })
  return { toRead: true }
}

/** A file's content in memory that all threads see, so that handing it over copies nothing. */
export async function readBytes(path: string): Promise<Uint8Array> {
  const file = await open(path)
  try {
    const { size } = await file.stat()
    const bytes = new Uint8Array(new SharedArrayBuffer(size))
    let length = 0
    while (length < size) {
      const { bytesRead } = await file.read(bytes, length, size - length, length)
      if (bytesRead === 0) break
      length += bytesRead
    }
    return bytes.subarray(0, length)
  } finally {
    await file.close()
  }
}
