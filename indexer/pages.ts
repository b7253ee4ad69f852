import { readFile, stat } from 'node:fs/promises'
import { extname } from 'node:path'
import { ERROR_TOO_HEAVY, MAX_PAGES_SIZE } from '../core/files.ts'
import type { PageImage } from '../core/intakeRecords.ts'
import { readBytes } from './fileEntry.ts'
import { rasterizePdf } from './pdfPages.ts'
import { heicToJpeg, uprightJpeg } from './photos.ts'

/** Pages rendered of a PDF when nothing else is asked. */
const MAX_PAGES = 6

/** Photos that are passed on as they are stored. */
const IMAGES: Record<string, string> = {
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.jpeg': 'image/jpeg',
  '.webp': 'image/webp',
}

/** A file's pages as images, for a model or for text recognition. A format without any gives none. */
export async function pagesImages(path: string, maxPages = MAX_PAGES): Promise<PageImage[]> {
  if ((await stat(path)).size > MAX_PAGES_SIZE) throw new Error(ERROR_TOO_HEAVY)
  const ext = extname(path).toLowerCase()
  const mime = IMAGES[ext]
  if (mime) {
    const bytes = await readFile(path)
    return [page(mime, mime === 'image/jpeg' ? await uprightJpeg(bytes) : bytes)]
  }
  if (ext === '.pdf') return rasterizePdf(await readBytes(path), maxPages)
  if (ext === '.heic' || ext === '.heif') return [page('image/jpeg', await heicToJpeg(await readFile(path)))]
  return []
}

function page(mime: string, bytes: Buffer): PageImage {
  return { mime, base64: bytes.toString('base64') }
}
